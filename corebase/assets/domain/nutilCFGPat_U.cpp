/*
 * Keeps one company's fixed-asset settings in a single shared object. SetCodigoEmpresa reads the
 * row of CFGEMPRESAPAT when the company changes or a save of that table has cleared emDia, and
 * otherwise leaves the held values alone. Since the object is shared, a caller has to set its
 * company before reading.
 */
#include "nutilCFGPat_U.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nutilCFGPat_U {

TnUtilCFGPat &ControlePat() { return TnSingleton<TnUtilCFGPat>::GetInstance(); }

void TnUtilCFGPat::SetCodigoEmpresa(int64_t empresa)
{
    if (emDia && empresa == CodigoEmpresa)
        return;
    CodigoEmpresa = empresa;
    CarregarInformacoesEmpresa();
}

void TnUtilCFGPat::CarregarInformacoesEmpresa()
{
    // Kept aside because SetarValoresPadrao also zeroes CodigoEmpresa. It is put back when a row
    // is found; without one it stays 0, so asking for the same company again reads the table anew.
    const int64_t empresa = CodigoEmpresa;
    SetarValoresPadrao();
    if (empresa == 0)
        return;
    const auto linha = ExecutarSQL("select * from CFGEMPRESAPAT where CODIGOEMPRESA = :pCODIGOEMPRESA", {empresa});
    if (linha->IsEmpty())
        return;
    SetarValoresPeloDataSet(*linha);
    CodigoEmpresa = empresa;
    emDia = true;
}

void TnUtilCFGPat::SetarValoresPeloDataSet(const TnClientDataSet &linha)
{
    DataInicialExercicioSocial = linha["DATAINICIALEXERC"].AsDateTime();
    DataFinalExercicioSocial = linha["DATAFINALEXERC"].AsDateTime();
    UtilizaControleChapeira = linha["USACONTROLECHAPEIRA"].AsBoolean();
    UtilizaNumeracaoAutomaticaDeItens = linha["USANUMERACAOAUTO"].AsBoolean();
    UtilizaControleDeGarantia = linha["USACONTROLEGARANTIA"].AsBoolean();
    UtilizaControleGrupo = linha["USACONTROLEGRUPO"].AsBoolean();
    UtilizaCentroCusto = linha["UTILCENTROCUSTO"].AsBoolean();
    DataInicialCentroCusto = linha["INICIOUTILCENTROCUSTO"].AsDateTime();
    UtilizaLocalFisico = linha["UTILLOCALFISICO"].AsBoolean();
    DataInicialLocalFisico = linha["INICIOUTILLOCALFISICO"].AsDateTime();
    ContabilizarEncargos = linha["TIPOCONTABILIZACAO"].AsInteger();
    ContabilizarDACON = linha["TIPOCONTABILIZACAODACON"].AsInteger();
    ControleEncargo = linha["CONTROLEENCARGO"].AsInteger();
}

}
