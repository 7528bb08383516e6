/*
 * Holds the templates that move rows of ESOCIALTRANSACAO from on demand to scheduled, read those
 * ready to be sent, and copy, link or mark them. Format fills a %N:s by its number, not by its
 * place in the text, so arguments can appear out of order. Names with a colon are query parameters
 * and are bound separately.
 */
#include "nSQLeSocialTransacao_U.h"
#include "nFpaCodigos.h"
#include "nUtil.h"

using namespace nFpaCodigos;

namespace nSQLeSocialTransacao_U {
namespace {

const QString Alterar = "update ESOCIALTRANSACAO set ";
// Takes %0 and %1, so a statement that ends with it starts its own values at %2.
const QString DaTransacao = " where CODIGOEMPRESA = %0:s and CODIGOESOCIALTRANSACAO = %1:s";

QString ComStatus(const char *alias, TneSocialStatusTrans status)
{
    return QString(
               "%1.CODIGOEMPRESA = :CODIGOEMPRESA and %1.TIPOAMBIENTE = :TIPOAMBIENTE and %1.ESCRITURACAO = :ESCRITURACAO and %1.STATUS = %2")
        .arg(alias)
        .arg(status);
}

/// A new row from another one: the columns that stay, and those with their new values.
QString Copiar(const QString &iguais, const QString &outras, const QString &valores, const QString &condicao)
{
    // The lists outras and valores pair up by position and must have the same length and order. A
    // column in neither list gets its default.
    return "insert into ESOCIALTRANSACAO (" + iguais + ", " + outras + ") select " + iguais + ", " + valores
        + " from ESOCIALTRANSACAO where " + condicao;
}

}

QString TSQLeSocialTransacao::PegarSqlAtualizarLote()
{
    return Alterar + "CODIGOESOCIALTRANSACAOLOTE = %2:s where CODIGOEMPRESA = %0:s and CODIGOESOCIALTRANSACAOLOTE = %1:s";
}

QString TSQLeSocialTransacao::PegarSqlAtualizarTransacaoStatus() { return Alterar + "STATUS = %2:s" + DaTransacao; }
QString TSQLeSocialTransacao::PegarSqlAtualizarTransacoesStatus()
{
    // %1 is a condition in plain SQL; its parentheses keep an "or" in it from reaching other
    // companies.
    return Alterar + "STATUS = %2:s where CODIGOEMPRESA = %0:s and (%1:s)";
}

QString TSQLeSocialTransacao::PegarSqleSocialPreced()
{
    return "select ESCRITURACAO, EVENTO, ORDEM, UTILIZANOVAESTRUTURADADOS, HORARIOINICIALDIAATUAL, DIAUTILMESSUBSEQUENTE "
           "from ESOCIALPRECED order by EVENTO";
}

QString TSQLeSocialTransacao::PegarSqlInserirEsocialXml()
{
    return "insert into ESOCIALXML (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO) values (%0:s, %1:s)";
}

QString TSQLeSocialTransacao::PegarSqlInserteSocialTransacaoRetorno()
{
    return "insert into ESOCIALTRANSACAORETORNO (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO, CODIGOOCORRENCIA, SEQ, MENSAGEMUSUARIO) "
           "values (%0:s, %1:s, 0, %2:s, %3:s)";
}

QString TSQLeSocialTransacao::PegarSqlInsertReplicarEsocialDados()
{
    return PegarSqlReplicarEsocialDadosUsaNovaTabela("ESOCIALDADOS", "COMPET, TABELA, CAMPO, VALOR");
}

QString TSQLeSocialTransacao::PegarSqlReplicarEsocialDadosUsaNovaTabela(const QString &tabela, const QString &campos)
{
    // One campos serves both column lists, so they can't drift apart; the company stays and %0
    // replaces the code.
    return "insert into " + tabela + " (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO, " + campos + ") select CODIGOEMPRESA, %0:s, " + campos
        + " from " + tabela + " where CODIGOEMPRESA = %1:s and CODIGOESOCIALTRANSACAO = %2:s";
}

QString TSQLeSocialTransacao::PegarSQLInsEsocialTransacaoRetif()
{
    // Copying 10 as 25 gives row 25 with 10 in CODIGOESOCIALTRANSACAORETIF, since that value is
    // the code of the row read. The new code is %1, the moment %0.
    return Copiar("CODIGOEMPRESA, ESCRITURACAO, DATA, EVENTO, TIPOENVIO, ORIGEMTRANSACAO, TIPOAMBIENTE, EVENTOLOTE, ORIGEMDADO",
                  "OPERACAO, STATUS, CODIGOESOCIALTRANSACAO, CODIGOUSUARIO, DATAHORALCTO, DATAENVIO, DATAINICIALENVIO, "
                  "CODIGOESOCIALTRANSACAORETIF, VERSAOLEIAUTEESOCIAL",
                  ValorParaSQL(VariantList{eaeRetificacao, estSobDemanda}) + ", %1:s, %2:s, %0:s, %5:s, %6:s, CODIGOESOCIALTRANSACAO, %7:s",
                  "CODIGOEMPRESA = %3:s and CODIGOESOCIALTRANSACAO = %4:s");
}

QString TSQLeSocialTransacao::PegarSqlLimpareSocialTransacaoRetif() { return Alterar + "CODIGOESOCIALTRANSACAORETIF = null" + DaTransacao; }

QString TSQLeSocialTransacao::PegarSqlUpdateeSocialTransacaoRetif()
{
    // Null and 0 both mean no link; one that is set stays, and the update then touches no row.
    return Alterar + "CODIGOESOCIALTRANSACAORETIF = %2:s" + DaTransacao
        + " and coalesce(CODIGOESOCIALTRANSACAORETIF, 0) = 0 and OPERACAO in " + Lista({eaeOriginal, eaeRetificacao});
}

QString TSQLeSocialTransacao::PegarSqlInsEsocialTransacaoReagendar()
{
    // Keeps operation, link, predecessor and layout of the old row, unlike the rectification, and
    // leaves that row as it is.
    return Copiar("CODIGOEMPRESA, ESCRITURACAO, DATA, OPERACAO, TRACK, EVENTO, TIPOENVIO, ORIGEMTRANSACAO, CODIGOESOCIALTRANSACAORETIF, "
                  "TIPOAMBIENTE, EVENTOLOTE, DATAINICIALENVIO, CODIGOESOCIALTRANSACAOPRECED, DATAINICIOVALIDADE, ORIGEMDADO, "
                  "VERSAOLEIAUTEESOCIAL",
                  "STATUS, CODIGOESOCIALTRANSACAO, CODIGOUSUARIO, DATAHORALCTO, DATAENVIO",
                  ValorParaSQL(estAgendada) + ", %1:s, %2:s, %0:s, %3:s", "CODIGOEMPRESA = %4:s and CODIGOESOCIALTRANSACAO = %5:s");
}

QString TSQLeSocialTransacao::PegarSqlUpdateSobDemandaParaAgendado()
{
    return Alterar + "STATUS = " + ValorParaSQL(estAgendada) + " where " + ComStatus("ESOCIALTRANSACAO", estSobDemanda);
}

QString TSQLeSocialTransacao::PegarSqlEventosAgendados()
{
    return "select T.EVENTO from ESOCIALTRANSACAO T where " + ComStatus("T", estAgendada) + " group by T.EVENTO";
}

QString TSQLeSocialTransacao::PegarSqlTransacoesNaoEnviadas()
{
    const auto primeiras = [](const QString &condicao) {
        // Order and limit sit in a derived table so that they apply to one half of the union; the
        // left join lets a transaction without XML through with null.
        return "select * from (select T.CODIGOEMPRESA, T.CODIGOESOCIALTRANSACAO, T.EVENTO, T.DATA, T.OPERACAO, X.XML, T.VERSAOLEIAUTEESOCIAL "
               "from ESOCIALTRANSACAO T left join ESOCIALXML X on X.CODIGOEMPRESA = T.CODIGOEMPRESA "
               "and X.CODIGOESOCIALTRANSACAO = T.CODIGOESOCIALTRANSACAO where "
            + ComStatus("T", estAgendada) + " and " + condicao + " order by 2 {LIMIT(50)}) L";
    };
    // Left open: whoever uses outra adds a condition on O and closes the parenthesis.
    const QString outra = "exists (select 1 from ESOCIALTRANSACAO O where " + ComStatus("O", estAgendada),
                  livre = " and not " + outra + " and O.CODIGOESOCIALTRANSACAO = T.CODIGOESOCIALTRANSACAOPRECED)";
    // Suppose 10 is of another event, 11 of :EVENTO waits for 10, and 12 of :EVENTO waits for
    // nothing, all scheduled. The first half gives 12 and the second 10; 11 comes once 10 is no
    // longer scheduled. A predecessor that itself waits for a scheduled one is left out too.
    return primeiras("T.EVENTO = :EVENTO" + livre) + " union all "
        + primeiras("T.EVENTO <> :EVENTO" + livre + " and " + outra
                    + " and O.EVENTO = :EVENTO and O.CODIGOESOCIALTRANSACAOPRECED = T.CODIGOESOCIALTRANSACAO)")
        + " order by 1";
}

QString TSQLeSocialTransacao::PegarMensagemTransacaoRetificadaAguardandoRetorno(int64_t transacao)
{
    // One argument fills all three places, as they share index 0.
    return Format("Foi localizada a transação %0:d que já foi enviada para o ambiente do eSocial, cuja seu processamento ainda está "
                  "pendente no ambiente, podendo assim gerar conflito com esta retificação. Solução: Aguarde o processamento da "
                  "transação %0:d e posteriormente reagende esta transação. Importante: Se, ao reagendar a transação, a mesma continue "
                  "com o status de pendente é provável que a transação %0:d ainda esteja pendente de processamento no ambiente.",
                  {transacao});
}

}
