#pragma once
#include "nAviso.h"
#include "nGPS_U.h"

namespace nOrigemGPSCtr_U {

/// The guides of the debits in DEBITOGPS. Set npqPowerParam, and DMPower where the report wants the filters of its tasks.
///
/// What is printed depends on these parameters; one that the report doesn't have counts as empty.
///     lists of codes   pCodigoEmpresa, pCodigoEstab, pClassifOrgan, pCodigoOutEmp, pCodigoFuncContr, pCodigoTerc,
///                      pFiltroTipoGPS, pChaveDebitoGPS
///     further limits   pCodigoGrupoProc; pCodigoImposto with pVariacaoImposto; pDataInicial, pDataFinal; pImpGPSPaga (on unless
///                      said); pImpInferior (0 no debits below the minimum, 2 not those inside a guide of their own period)
///     order            pOrdenacao, or else pOrdenacaoUm for third parties and pOrdenacaoDois for the others
///     late payment     pCalcularMultaJuros and pImpValorTotal (on unless said), with pDataPgtoAtraso
///     on the guide     pImpCodEmp, pImpRemun, pOmiteObs ("0" prints the observation)
class TnOrigemGPSCtr : public nGPS_U::TnOrigemGPS {
public:
    nAviso::TnAviso Avisos; ///< of the debits that got no guide, since it would be void

    bool Gerar() override;
    /// False, with a notice, where the company pays through the DCTFWeb by then.
    bool VerificarValidadeGPS(const QString &empresa, TDateTime data);
    void AddAviso(const QString &empresa);

private:
    QString Texto(const QString &parametro) const;
    int64_t Numero(const QString &parametro, int64_t padrao = 0) const;
    TDateTime Data(const QString &parametro) const;
    QString Selecao() const;
    QString Ordem() const;

    void GerarGuia(const TnClientDataSet &debito);
    void PreencherAcumulados(const TnClientDataSet &debito);
    void PreencherContribuinte(const TnClientDataSet &debito);
    void Preencher(const TnClientDataSet &debito, const QString &quem, int partes);
    void PreencherValores(const TnClientDataSet &debito);
    void CalcularMultaJuros(const TnClientDataSet &debito);
    void PassarFiltro(const TnClientDataSet &debito) const;
};

}
