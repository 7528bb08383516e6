/*
 * Carries out the steps that changing, merging and deleting companies and establishments have in
 * common. A derived class plans its tables with help from SeguirAvisos or SepararTransacoes;
 * TrocarCodigo or Agrupar then runs that plan inside one transaction, together with what has to
 * change along with the tables. A place whose Estab is 0 stands for the whole company throughout,
 * which decides the keys, names and conditions used. What depends on the state before the run,
 * such as users' access and the earliest document, is taken before the tables are touched.
 */
#include "nZovDPComEmpresa.h"
#include "nCamposDoAviso.h"
#include "nEscolhaPerdida.h"
#include "nFisDMControleApuracao_U.h"
#include "nLogDB.h"
#include "nPrograma.h"
#include "nProximoCodigo.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nZovManutencao {

// A module qualifies when the leading fields that CamposDoAviso gives for it equal codigos, so
// with a single code the second field is not compared. LimparAvisosDoDestino relies on the
// condition set here.
void TnDPComEmpresa::SeguirAvisos(TnCopiarTabelas &tabelas, const QStringList &codigos)
{
    // The -1 keeps the list from being empty, as "in ()" is not valid SQL.
    VariantList modulos{-1};
    for (int modulo = FnPerModuloLow; modulo <= FnPerModuloHigh; ++modulo) {
        const auto [primeiro, segundo] = CamposDoAviso(modulo, modulo >= npmnMob && modulo <= npmnInc ? 2 : 0);
        // CODIGOMODULO is one above the loop's number: a match at 3 puts 4 into the list.
        if (QStringList{primeiro, segundo}.first(codigos.size()) == codigos)
            modulos.push_back(modulo + 1);
    }
    tabelas.AddEntity("AVISO", QStringList{"CODIGO1", "CODIGO2"}.first(codigos.size())).Condicao =
        QString("CODIGOMODULO in (%1)").arg(ValorParaSQL(modulos));
}

// Needs AVISO in the plan already, since the entity is used without a check for null. The filter
// joins the entity's module condition with the key columns of its last relation, so reminders of
// other modules under the same numbers stay.
void TnDPComEmpresa::LimparAvisosDoDestino()
{
    const TnCopiarTabelas::TnEntity &avisos = *Tabelas().ProcurarEntity("AVISO");
    const TnRelacao &relacao = avisos.Relacoes.back();
    TFieldsWhere onde{avisos.Condicao};
    for (qsizetype i = 0; i < relacao.Colunas.size(); ++i)
        onde.Add(relacao.Colunas[i], Tabelas().PegarValorFiltro(relacao.ColunasMestre[i]));
    LimpaRegistro("AVISO", onde.Condicao, onde.Valores);
}

// Commit comes last, so an exception in the tables, the filters or the log keys skips it.
void TnDPComEmpresa::TrocarCodigo(const TnLugar &origem, const TnLugar &destino)
{
    TnTransacao transacao;
    const TnAcessoDosUsuarios acessos;
    ExecutarTabelas(false);
    acessos.Seguir(origem, destino);
    if (origem.Estab)
        SeguirChavesNoLog("CODIGOEMPRESA;CODIGOESTAB", {{{origem.Empresa, origem.Estab}, {destino.Empresa, destino.Estab}}});
    else
        SeguirChavesNoLog("CODIGOEMPRESA", {{{origem.Empresa}, {destino.Empresa}}});
    transacao.Commit();
}

QString TnDPComEmpresa::NomeDe(const TnLugar &lugar)
{
    if (lugar.Estab == 0)
        return QString("%1 - %2")
            .arg(lugar.Empresa)
            .arg(PegarValorCampo("EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = :EMPRESA", {lugar.Empresa}).AsString());
    const QString nome =
        PegarValorCampo("ESTAB", "NOMEESTAB", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {lugar.Empresa, lugar.Estab}).AsString();
    return QString("%1/%2 - %3").arg(lugar.Empresa).arg(lugar.Estab).arg(nome);
}

bool TnDPComEmpresa::ConfirmaAgrupar(const TnLugar &origem, const TnLugar &destino) const
{
    // Both names go in through one call of arg, so that a "%2" inside a company's name is not
    // taken for a placeholder.
    return Confirma(
        QString("Tudo o que é de \"%1\" passará a \"%2\". Se isto já foi feito antes e a origem ficou, tudo o que ela tem ficará em "
                "dobro.\r\n\r\nEsta operação é irreversível. Confirma??")
            .arg(NomeDe(origem), NomeDe(destino)));
}

void TnDPComEmpresa::Agrupar(const TnLugar &origem, const TnLugar &destino, bool manterOrigem)
{
    // Has to be asked before the run, while origin and destination still differ in the users'
    // filters.
    const QStringList nomes = TnAcessoDosUsuarios().ComAcessoDiferente(origem, destino);
    Variant primeiro;
    // Finds the earliest document of the origin among entries and exits: with 5 March in one and
    // 10 February in the other, 10 February counts. An ESTAB of 0 matches every establishment. It
    // is read now because a merge that removes the origin leaves no documents under its code, and
    // it stays null when there are none.
    for (const char *documentos : {"LCTOFISENT", "LCTOFISSAI"})
        if (const Variant data = PegarValorCampo(documentos, "min(DATALCTOFIS)", "CODIGOEMPRESA = :EMPRESA and :ESTAB in (0, CODIGOESTAB)",
                                                 {origem.Empresa, origem.Estab});
            !data.IsNull() && (primeiro.IsNull() || data.AsDateTime() < primeiro.AsDateTime()))
            primeiro = data;
    TnTransacao transacao;
    ExecutarTabelas(false, manterOrigem);
    if (!primeiro.IsNull())
        nFisDMControleApuracao_U::ControleApuracao().MarcarDesatualizadas(destino.Empresa, destino.Estab, primeiro.AsDateTime());
    transacao.Commit();
    if (!manterOrigem)
        AposentarCodigo(origem);
    if (!nomes.isEmpty())
        Msg(ntMsgAviso, "Confira o filtro de acesso destes usuários, que tinham acesso só à origem ou só ao destino: " + nomes.join(", "));
}

void TnDPComEmpresa::AvisarQueOrigemFica(const char *exclusao)
{
    Msg(ntMsgAviso,
        QString("A origem continua cadastrada, com tudo o que tem. Para retirá-la, use \"%1\"; agrupá-la outra vez deixaria tudo em dobro.")
            .arg(exclusao));
}

// Shifts the origin's numbers as one block. With 40 as its highest and a reserved run that starts
// at 101, antes is 100, so 1 becomes 101 and 40 becomes 140. Rows that share a number still share
// one afterwards; zero, negative and null values stay as they are.
void TnDPComEmpresa::SepararTransacoes(TnCopiarTabelas &tabelas, int64_t origem, int64_t destino)
{
    const QString daEmpresa = "CODIGOEMPRESA = :CODIGOEMPRESA";
    for (const auto &[tabela, coluna] : {std::pair{"LCTOCTB", "TRANSCTB"}, {"ZERAMENTOCTBMOEDA", "TRANSCTBMOEDA"}}) {
        const int64_t quantas = PegarValorCampo(tabela, QString("max(%1)").arg(coluna), daEmpresa, {origem}).AsInteger();
        const int64_t antes = quantas > 0 ? ReservarCodigos(tabela, coluna, daEmpresa, {destino}, quantas) - 1 : 0;
        tabelas.ProcurarEntity(tabela)->Valores[coluna] = QString("case when %1 > 0 then %1 + %2 else %1 end").arg(coluna).arg(antes);
    }
}

void TnDPComEmpresa::AposentarCodigo(const TnLugar &lugar)
{
    constexpr int Maximo = 9999;
    const auto aposentar = [](const QString &tabela, const QString &coluna, const QString &condicao, const VariantList &valores,
                              int64_t codigo) {
        // A code above the next one to be given is left alone: when 51 is next, 50 and 51 are
        // retired, but 60 is not.
        if (codigo <= PegarProximoCodigo(tabela, coluna, condicao, valores, Maximo))
            ::AposentarCodigo(tabela, coluna, condicao, valores, codigo);
    };
    if (lugar.Estab)
        aposentar("ESTAB", "CODIGOESTAB", "CODIGOEMPRESA = :CODIGOEMPRESA", {lugar.Empresa}, lugar.Estab);
    else
        aposentar("EMPRESA", "CODIGOEMPRESA", {}, {}, lugar.Empresa);
}

// Does nothing unless the program's choice is the very company, and the very establishment if one
// is given. A null estab means that the whole company is gone, so both choices are dropped.
void TnDPComEmpresa::Esquecer(int64_t empresa, const Variant &estab) const
{
    if (Selecao().Param("CodigoEmpresa") != empresa || (!estab.IsNull() && Selecao().Param("CodigoEstab") != estab))
        return;
    for (const QString &escolha : estab.IsNull() ? QStringList{"CodigoEmpresa", "CodigoEstab"} : QStringList{"CodigoEstab"}) {
        PerderEscolha(escolha, *this);
        Selecao().Remover(escolha + "Ativa");
    }
    if (Selecao().ConfigurarVisual)
        Selecao().ConfigurarVisual();
}

QString DosBensDaEmpresa(int64_t empresa)
{
    // The number is written into the text, so this can be put into any statement without adding a
    // parameter to it.
    return QString("CODIGOBEM in (select CODIGOBEM from PATBEM where CODIGOEMPRESA = %1)").arg(empresa);
}

}
