/*
 * Records the events of an establishment's life and keeps the pending eSocial closing records in
 * step with them. Validation holds the dates in order. After a row is written, the update hook
 * withdraws what the old version of the event had queued and queues records for the new one. The
 * Cadastros table decides which registries are queued, and SQLDe turns each of its entries into a
 * query.
 */
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nESocial.h"
#include "nFpaCodigos.h"
#include "nUtilDB.h"

namespace nZovDMHistoricoEmpresa_U {
namespace {

// Only these two values of TIPOEVENTO queue or withdraw closing records.
constexpr int Transferencia = 3, Encerramento = 4;

/// What eSocial has of a company. X is the company's row, CFG its configuration in force, P the event.
constexpr char DoEstab[] = "CFGESTABFPA F on F.CODIGOEMPRESA = X.CODIGOEMPRESA and F.CODIGOESTAB = X.CODIGOESTAB",
               ComEscala[] = "X.CODIGOESTAB = P.ESTAB and F.CODIGOTABFERESCALA is not null";
// Each entry supplies pieces of SQL that SQLDe pastes in, so they may use the aliases X, F, CFG
// and P. The default condition 1 = 1 keeps the "and" before it valid. Entries with DasFiliais run
// for any establishment, the others only for establishment 1: closing establishment 2 queues just
// ESTAB under S-1005 and LOTACAO under S-1020.
constexpr struct TnCadastroESocial {
    const char *Tabela, *Evento, *Condicao = "1 = 1", *Juncao = nullptr, *Colunas = "X.*";
    bool DasFiliais = false;
} Cadastros[] = {
    {"ESTAB", "S-1000", ComEscala, DoEstab},
    {"ESTAB", "S-1005", ComEscala, DoEstab, "X.*", true},
    {"OUTRAEMPEMP", "S-1005",
     "X.TIPOOUTEMP = 1 and X.TIPOOBRA in (1, 3, 4) and (X.DATAENCERATIV is null or X.DATAENCERATIV >= CFG.DATAINICIAL)"},
    {"EVENTOEMP", "S-1010", "E.CODIGOEVENTOESOCIAL is not null and X.STATUS = 1 and E.CODIGOEVENTO < 5000",
     "EVENTO E on E.CODIGOEVENTO = X.CODIGOEVENTO", "E.*, X.CODIGOEMPRESA, X.STATUS"},
    {"SERVICOTERCEMPRESA", "S-1010",
     "X.STATUS = 1 and X.DATAINICIAL <= P.HOJE and S.ORIGEMGPS not in (2, 4, 8, 10) and S.CODIGOSERVICO not in (9001, 9054, 9055, 9056)",
     "SERVICOTERC S on S.CODIGOSERVICO = X.CODIGOSERVICO",
     "distinct S.CODIGOSERVICO, S.CODIGOEVENTOESOCIAL, S.DESCRSERVICO, X.CODIGOEMPRESA"},
    {"LOTACAO", "S-1020", "X.TIPOLOTACAO <> '00' and (P.ESTAB = 1 and F.CODIGOESTAB = 1 or P.ESTAB > 1 and F.CODIGOESTAB > 1)",
     "CFGESTABFPA F on F.CODIGOEMPRESA = X.CODIGOEMPRESA", "X.*, F.CODIGOESTAB", true},
    {"CARGOEMPRESA", "S-1030", "X.STATUS = 1"},
    {"FUNCAOEMPRESA", "S-1040", "X.STATUS = 1 and X.CODIGOFUNCAO <> 0"},
    {"HORARIOEMPRESA", "S-1050", "X.STATUS = 1 and H.TIPOHORARIO = 1", "HORARIO H on H.CODIGOHORARIO = X.CODIGOHORARIO"},
    {"AMBIENTETRAB", "S-1060"},
    {"PROCESSOJUDADM", "S-1070"},
    {"OUTRAEMPEMP", "S-1080", "X.TIPOOUTEMP in (13, 15)"},
};

QString SQLDe(const TnCadastroESocial &cadastro)
{
    // RDB$DATABASE has a single row, so P is one row of parameters that conditions can name
    // repeatedly though each is bound once, in the order type, establishment, today, company. The
    // join on CFG takes the latest configuration begun by today; a company with none yields no
    // rows. TIPOEVENTO is selected along with the data because RetirarFinalizacaoESocial searches
    // for it later.
    return QString("select %1, P.TIPOEVENTO from (select cast(:TIPO as integer) TIPOEVENTO, cast(:ESTAB as integer) ESTAB, "
                   "cast(:HOJE as date) HOJE from RDB$DATABASE) P cross join %2 X %3 "
                   "join ESOCIALCFG CFG on CFG.CODIGOEMPRESA = X.CODIGOEMPRESA and CFG.DATAINICIAL = (select max(V.DATAINICIAL) "
                   "from ESOCIALCFG V where V.CODIGOEMPRESA = X.CODIGOEMPRESA and V.DATAINICIAL <= P.HOJE) "
                   "where X.CODIGOEMPRESA = :EMPRESA and %4")
        .arg(cadastro.Colunas, cadastro.Tabela, cadastro.Juncao ? QString("join ") + cadastro.Juncao : QString(), cadastro.Condicao);
}

// Queues one operation for each row that the applicable queries return. The text
// FINALIZACAO_EMPRESA must stay equal to the TRACK that RetirarFinalizacaoESocial filters on.
void RegistrarFinalizacaoESocial(int64_t empresa, int64_t estab, int64_t tipo)
{
    const bool EhMatriz = estab == 1;
    for (const TnCadastroESocial &cadastro : Cadastros)
        if (EhMatriz || cadastro.DasFiliais)
            for (const auto linhas = ExecutarSQL(SQLDe(cadastro), {tipo, estab, Date(), empresa}); !linhas->Eof(); linhas->Next())
                TnESocial().GravarOperacao(empresa, cadastro.Tabela, cadastro.Evento, "FINALIZACAO_EMPRESA", *linhas,
                                           TnESocial::Finalizacao, TnESocial::SobDemanda);
}

/// The event was a mistake, or gets another date: what eSocial wasn't told yet goes. Of several alike, an establishment's own.
void RetirarFinalizacaoESocial(int64_t empresa, int64_t estab, int64_t tipo, int64_t seq)
{
    // A template used up to twice: arg returns a new string, so the placeholders here stay free
    // for the next field and value.
    const QString dado = "exists (select 1 from ESOCIALDADOS D where D.CODIGOEMPRESA = ESOCIALTRANSACAO.CODIGOEMPRESA and "
                         "D.CODIGOESOCIALTRANSACAO = ESOCIALTRANSACAO.CODIGOESOCIALTRANSACAO and D.CAMPO = '%1' and D.VALOR = '%2')";
    QString condicao = "CODIGOEMPRESA = :EMPRESA and TRACK = 'FINALIZACAO_EMPRESA' and DATAENVIO is null and coalesce(STATUS, 0) in "
        + nFpaCodigos::NaoEnviadas() + " and " + dado.arg("TIPOEVENTO").arg(tipo);
    // Looks for another event of this type in the company, leaving out the one being withdrawn. If
    // there is none, the pending records of the type go for the whole company. If establishments 1
    // and 2 both have a type 4 event, withdrawing that of 2 removes only records whose CODIGOESTAB
    // is 2.
    if (PegarTemRegistro("HISTORICOEMPRESA", "CODIGOEMPRESA = ? and TIPOEVENTO = ? and (CODIGOESTAB <> ? or SEQ <> ?)",
                         {empresa, tipo, estab, seq}))
        condicao += " and " + dado.arg("CODIGOESTAB").arg(estab);
    LimpaRegistro("ESOCIALTRANSACAO", condicao, {empresa});
}

}

/// The events in the life of a company's establishments, in the order of their dates.
class TnZovDMHistoricoEmpresa : public TnDMClientDataSet {
public:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // TnZovDPBaixarEstab writes type 4 through this same module, so the refusal has to be
        // limited to entry by hand.
        if (PodeConfigurarVisual() && Campo("TIPOEVENTO").AsInteger() == Encerramento)
            throw EnField("TIPOEVENTO",
                          "O Histórico de \"Encerramento de Atividades - Baixa\" passa a ser feito automaticamente após executar o "
                          "Processo \"Baixar Matriz/Filiais\"");
        ExigirAPartirDe("ESTAB", "DATAREGIST", "A Data do Evento deve ser igual ou posterior à Data do Registro do Estabelecimento (%1)");
        ExigirAPartirDe("HISTORICOEMPRESA", "max(DATAEVENTO)",
                        "A Data do Evento não pode ser anterior à um evento já existente. A data do último evento é %1", true);
    }

protected:
    void nClientDataSetNewRecord() override
    {
        Campo("CODIGOUSUARIO") = nDMConexao.CodigoUsuario;
        Campo("DATAHORALCTO") = Now();
    }
    void nClientDataSetBeforePost() override
    {
        // Replaces the time set when the new row was begun, so the stored one is that of the save.
        // Edits keep it.
        if (nClientDataSet.State() == dsInsert)
            Campo("DATAHORALCTO") = Now();
    }
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        const auto finaliza = [](const Variant &tipo) { return tipo == Transferencia || tipo == Encerramento; };
        const auto velho = [&linha](const char *coluna) { return linha.OldValue(coluna).AsInteger(); };
        // An edit that touches neither type nor date leaves the queue alone.
        const bool outro = linha.Kind == ukModify && (linha.Mudou("TIPOEVENTO") || linha.Mudou("DATAEVENTO"));
        // Withdrawal uses the old values and must precede the registration below. When only the
        // date changes, the type stays the same, and withdrawing second would delete the records
        // just queued.
        if ((linha.Kind == ukDelete || outro) && finaliza(linha.OldValue("TIPOEVENTO")))
            RetirarFinalizacaoESocial(velho("CODIGOEMPRESA"), velho("CODIGOESTAB"), velho("TIPOEVENTO"), velho("SEQ"));
        if (const Variant tipo = linha.NewValue("TIPOEVENTO"); (linha.Kind == ukInsert || outro) && finaliza(tipo))
            RegistrarFinalizacaoESocial(linha.NewValue("CODIGOEMPRESA").AsInteger(), linha.NewValue("CODIGOESTAB").AsInteger(),
                                        tipo.AsInteger());
    }

private:
    // Reads a limit from the given table and refuses an earlier event date; an equal one passes.
    // With the last event on 10 May, 9 May is refused and 10 May accepted. The column may be an
    // aggregate such as max(DATAEVENTO), and %1 in the message receives the limit.
    void ExigirAPartirDe(const char *tabela, const char *coluna, const QString &recusa, bool outra = false) const
    {
        VariantList chave{Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOESTAB").AsInteger()};
        QString condicao = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB";
        if (outra) { // a row doesn't stand in its own way
            condicao += " and SEQ <> :SEQ";
            chave.push_back(nClientDataSet.State() == dsInsert ? -1 : Campo("SEQ").AsInteger());
        }
        const TDateTime limite = PegarValorCampo(tabela, coluna, condicao, chave).AsDateTime();
        if (Campo("DATAEVENTO").AsDateTime() < limite)
            throw EnField("DATAEVENTO", recusa.arg(FormatDateTime("dd/mm/yyyy", limite)));
    }
};

N_CLASSE(TnZovDMHistoricoEmpresa);

}
