/*
 * Makes the monthly charges and credits of the chosen assets again from a given month, and lists
 * the new totals per asset. Before anything is changed, each branch concerned is checked for
 * posted months, and one of them is enough to refuse the whole run. Then each asset gets its
 * charges and, where these don't bring them, its credits. The marks of fully depreciated assets
 * are brought up to date last, from the finished charges.
 */
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nPatServicos.h"
#include "nPatServicosDACON.h"
#include "nUtil.h"
#include "nUtilControleContabilizacaoPat.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nPatServicos;
using namespace nPatServicosDACON;

namespace nPatDPRegerarEncargos_U {

/// For each asset, the monthly charges and the credits that it has from a month on.
constexpr const char *SQLResultado = R"(
select B.CODIGOBEM, B.NUMEROBEM, B.DESCRISAO, B.VALOR,
    sum(case when E.TIPODEPRECIACAO = 1 then E.VALOR end) FISCAL,
    sum(case when E.TIPODEPRECIACAO <> 1 and E.TIPOCONFIGURACAO = 1 then E.VALOR end) SOCIETARIO,
    sum(case when E.TIPODEPRECIACAO <> 1 and E.TIPOCONFIGURACAO <> 1 then E.VALOR end) VALORJUSTO,
    (select sum(C.VALORPIS) from PATCREDITODACON C where C.CODIGOBEM = B.CODIGOBEM and C.PERIODO >= :MES) PIS,
    (select sum(C.VALORCOFINS) from PATCREDITODACON C where C.CODIGOBEM = B.CODIGOBEM and C.PERIODO >= :MES) COFINS
from PATBEM B left join PATENCCONTACONTABIL E on E.CODIGOBEM = B.CODIGOBEM and E.TIPOENCARGO = 1 and E.DATAINICIAL >= :MES
where B.CODIGOEMPRESA = :EMPRESA %1 group by B.CODIGOBEM, B.NUMEROBEM, B.DESCRISAO, B.VALOR order by B.CODIGOBEM)";

class TnPatDPRegerarEncargos : public TnDMPowerParamGrid {
    /// What is in the books stays as it was posted.
    static void ValidarContabilizacao(int64_t empresa, TDateTime mes, const QString &escolhidos)
    {
        auto &meses = nUtilControleContabilizacaoPat::ControleContabilizacaoPat();
        meses.SetCodigoEmpresa(empresa);
        meses.Atualizar(); // another station may have posted
        // Branches count when an asset has an account row there that is open or ends in the month
        // or later. A branch that it left earlier doesn't stop the run.
        const auto estabs =
            ExecutarSQL("select distinct A.CODIGOESTAB from PATBEMCONTACONTABIL A join PATBEM B on B.CODIGOBEM = A.CODIGOBEM "
                        "where B.CODIGOEMPRESA = :EMPRESA and (A.DATAFINAL is null or A.DATAFINAL >= :MES) "
                            + escolhidos + " order by 1",
                        {empresa, mes});
        // The first branch with a posting after the date stops everything, while nothing has been
        // written yet.
        for (; !estabs->Eof(); estabs->Next())
            if (const int64_t estab = estabs->Fields(0).AsInteger(); meses.PossuiContabilizacaoAposData(estab, mes))
                throw EnParam("pRegerarDesde",
                              QString("A filial %1 está contabilizada até %2. Escolha um mês posterior, ou limpe antes a contabilização!")
                                  .arg(estab)
                                  .arg(FormatDateTime("mm/yyyy", meses.DataUltimaContabilizacao(estab))));
    }

public:
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        EmptyDataSetCDS(nClientDataSet);
        const int64_t empresa = Param("pCodigoEmpresa").AsInteger();
        // Charges are made by whole months: 15 March becomes 1 March.
        const TDateTime mes = StartOfTheMonth(Param("pRegerarDesde").AsDate());
        // The condition names the alias B, so each query that it is added to must call PATBEM by
        // that name.
        const QString escolhidos = FiltroInclusion("B.CODIGOBEM", Param("pCodigoBem").AsString());
        ValidarContabilizacao(empresa, mes, escolhidos);
        // The third column is 1 for an asset with a credit configuration, and also for one that
        // has only credits left from before, so that these are made again too.
        const auto bens = ExecutarSQL("select B.CODIGOBEM, D.TIPODACONCREDITO, case when D.CODIGOBEM is not null "
                                      "or exists (select 1 from PATCREDITODACON C where C.CODIGOBEM = B.CODIGOBEM) then 1 else 0 end "
                                      "from PATBEM B left join PATCFGDACON D on D.CODIGOBEM = B.CODIGOBEM "
                                      "where B.CODIGOEMPRESA = :EMPRESA "
                                          + escolhidos + " order by B.CODIGOBEM",
                                      {empresa});
        for (Progresso().ConfigurarProgressoTotal(*bens, "Regerando encargos..."); !bens->Eof(); bens->Next()) {
            const int64_t bem = bens->Fields(0).AsInteger();
            TnPatServicos::RegerarEncargos(bem, mes);
            const bool comCreditos = bens->Fields(2).AsBoolean();
            // Credits that follow the depreciation were already made by RegerarEncargos. The
            // others need a call of their own, after the charges.
            if (comCreditos && !TDacon{.TipoDaconCredito = bens->Fields(1).AsInteger()}.SegueDepreciacao()) // or they came with the charges
                TnPatServicosDACON::RegerarCreditosDaconBem(bem, mes);
            Progresso().IncProgressoTotal();
        }
        TnPatServicos::AtualizarTotalmenteDepreciados(empresa, Date());
        // The month is given first because MES comes before EMPRESA in the text; it is used three
        // times but passed once. Assets without charges from that month on still appear, with
        // empty sums.
        CopyDataCDS(*ExecutarSQL(QString(SQLResultado).arg(escolhidos), {mes, empresa}), nClientDataSet);
        nClientDataSet.First();
    }
};
N_CLASSE(TnPatDPRegerarEncargos);

}
