/*
 * Finds the EFD option that holds for an establishment at a date, and looks up what that row alone
 * can't tell: the SCPs active in a period, the accounting table of a tax and the last month with
 * SCP balances. Callers set company, establishment and date before they ask.
 */
#include "nUtilOpcaoEFD_U.h"
#include "nDateUtil.h"
#include "nListaEstabAtiva.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nUtilOpcaoEFD_U {

N_CONTROLE(TnUtilOpcaoEFD, ControleOpcaoEFD)

const std::vector<int64_t> &TListaEstabSCP::Codigos(int64_t empresa, TDateTime dataInicial, TDateTime dataFinal)
{
    if (const std::tuple chave(empresa, dataInicial, dataFinal); lida != chave) {
        // The key goes before the query and comes back after the loop, so a failure halfway can't
        // leave a partial list that passes for complete.
        lida.reset();
        codigos.clear();
        for (const auto estabs = CriarListaEstabAtiva(QString::number(empresa), "", dataInicial, dataFinal); !estabs->Eof(); estabs->Next())
            if (estabs->FieldByName("SOCIEDADECONTAPARTICIPACAO").AsBoolean())
                codigos.push_back(estabs->FieldByName("CODIGOESTAB").AsInteger());
        lida = chave;
    }
    return codigos;
}

TnUtilOpcaoEFD::TnUtilOpcaoEFD() : TnGettersOpcao("EFD", nUtilGetters_U::DoEstab)
{
    // The inner max gives the establishment asked for only if it is an SCP with rows of its own;
    // otherwise it is null and coalesce gives 1. So branch 2 reads establishment 1 even when it
    // has rows itself, and EHSCP tells of the establishment read, not of the one asked for.
    opcoes.CommandText = R"(
        select O.*, E.SOCIEDADECONTAPARTICIPACAO EHSCP from OPCAOEFD O
        join ESTAB E on E.CODIGOEMPRESA = O.CODIGOEMPRESA and E.CODIGOESTAB = O.CODIGOESTAB
        where O.CODIGOEMPRESA = :EMPRESA
          and O.CODIGOESTAB = (select coalesce(max(S.CODIGOESTAB), 1) from OPCAOEFD S
                               join ESTAB SE on SE.CODIGOEMPRESA = S.CODIGOEMPRESA and SE.CODIGOESTAB = S.CODIGOESTAB
                               where S.CODIGOEMPRESA = :EMPRESA and S.CODIGOESTAB = :ESTAB and SE.SOCIEDADECONTAPARTICIPACAO = '1')
        order by O.DATAEFD)";
}

void TnUtilOpcaoEFD::LimparChave()
{
    TnGettersOpcao::LimparChave();
    // The list keeps a key of its own, which the base class doesn't know.
    listaEstabSCP.LimparChave();
}

std::vector<TOrdemComp> TnUtilOpcaoEFD::OrdemCompensacao() { return StrToIntArray(ordemCompensacao(), ";"); }

TFormaRecDebitosSCP TnUtilOpcaoEFD::FormaRecDebitoSCP()
{
    // Also false for an SCP without an option of its own: the row read is then already that of
    // establishment 1.
    if (!ehSCP())
        return formaPropria();
    return TFormaRecDebitosSCP(
        PegarValorCampo("OPCAOEFD", "FORMARECDEBITOSCP",
                        "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = 1 and DATAEFD = (select max(U.DATAEFD) from OPCAOEFD U "
                        "where U.CODIGOEMPRESA = :EMPRESA and U.CODIGOESTAB = 1 and U.DATAEFD <= :DIA)",
                        {CodigoEmpresa, DataOpcao})
            .AsInteger());
}

int64_t TnUtilOpcaoEFD::TabelaCtb(bool apura, int64_t imposto, int64_t variacao) const
{
    if (!apura)
        return 0;
    return PegarValorCampo("TABELACTBFISIMPOSTO", "CODIGOTABCTBFIS",
                           "CODIGOEMPRESA = :EMPRESA and CODIGOIMPOSTO = :IMPOSTO and VARIACAOIMPOSTO = :VARIACAO",
                           {CodigoEmpresa, imposto, variacao})
        .AsInteger();
}

TDateTime TnUtilOpcaoEFD::GetUltimoPeriodoApuradoComSldSCPNaOstensiva() const
{
    const TDateTime ultimo =
        PegarValorCampo("TOTALEFDOPERACAOFIS", "MAX(DATATOTAL)", "CODIGOEMPRESA = :EMPRESA and CODIGOOPERACAOFIS = 51999", {CodigoEmpresa})
            .AsDateTime();
    // Without totals MAX is null, and the result must stay an empty date; 10/03/2021 becomes
    // 31/03/2021.
    return ultimo ? EndOfTheMonth(ultimo).Data() : TDateTime();
}

bool TnUtilOpcaoEFD::GetTemEstabSCPAtivo(TDateTime dataInicial, TDateTime dataFinal)
{
    return !listaEstabSCP.Codigos(CodigoEmpresa, dataInicial, dataFinal).empty();
}

QString TnUtilOpcaoEFD::GetFiltroListaEstabSCP(TDateTime dataInicial, TDateTime dataFinal, const QString &alias)
{
    return FilterInterval(alias + "CODIGOESTAB", MontarInclusao(listaEstabSCP.Codigos(CodigoEmpresa, dataInicial, dataFinal)));
}

}
