/*
 * Tells how an establishment controls its CIAP credits and totals them, either by running a
 * process created by class name or by summing rows of LCTOBEMOUTROCREDITO. Both totals overwrite
 * the key of the object they are called on, so a caller who had set another one must set it again
 * before asking further.
 */
#include "nUtilCIAP_U.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nProcessoTotal.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

namespace nUtilCIAP_U {

N_CONTROLE(TnUtilCIAP, ControleCIAP)

TFormaControleCiap TnUtilCIAP::FORMACONTROLE() const
{
    if (!optante())
        return tfcNenhuma;
    // The stored number isn't that of the enum: a stored 0 gives tfcAutomatico, whose value is 2,
    // so it can't be cast.
    return formaControle() == 0 ? tfcAutomatico : tfcNota;
}

double TnUtilCIAP::GerarTotalCIAP(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal,
                                  const QString &periodoApuracao)
{
    std::tie(CodigoEmpresa, CodigoEstab, DataOpcao) = std::tie(empresa, estab, dataInicial);
    // EhOptanteCIAP goes first because it finds the row that FORMACONTROLE reads.
    if (!EhOptanteCIAP() || FORMACONTROLE() != tfcAutomatico)
        return 0;

    const QString classe = "TnFisDPLctoBemCreditoPrevia", instancia = "Apuracao";
    // Set up before the creation, so that the instance is also destroyed when Executar throws.
    const auto liberar = qScopeGuard([&] { DestruirDM(classe, instancia); });
    auto *previa = CriarDM<TnDMPowerParam>(classe, instancia);
    if (!previa)
        FaltaDM(classe);
    previa->Param("pCodigoEmpresa") = empresa;
    previa->Param("pCodigoEstab") = estab;
    previa->Param("pDataInicial") = dataInicial;
    previa->Param("pDataFinal") = dataFinal;
    previa->Param("pPeriodoApuracao") = periodoApuracao;
    previa->Executar();
    const auto *total = dynamic_cast<TnProcessoTotal *>(previa);
    return total ? total->cdsTotal["ValorCredito"].AsFloat() : 0;
}

double TnUtilCIAP::GerarTotalOutrosCreditosCIAP(int64_t empresa, int64_t estab, TDateTime data)
{
    std::tie(CodigoEmpresa, CodigoEstab, DataOpcao) = std::tie(empresa, estab, data);
    const auto creditos = ExecutarSQL("select VALOR, VALORSAIDASTRIBUTADAS, VALORGERALSAIDAS from LCTOBEMOUTROCREDITO "
                                      "where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATALCTOFIS between :DE and :ATE",
                                      {empresa, estab, data.Data(), EndOfTheMonth(data).Data()});
    double total = 0;
    // A credit of 100 with taxed exits of 800 out of 1000 adds 80.
    for (; !creditos->Eof(); creditos->Next())
        total += creditos->Fields(0).AsFloat() * Dividir(creditos->Fields(1).AsFloat(), creditos->Fields(2).AsFloat());
    return total;
}

}
