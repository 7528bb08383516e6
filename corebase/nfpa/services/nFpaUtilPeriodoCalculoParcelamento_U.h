#pragma once
#include "ObserverControl_U.h"
#include "nClientDataSet.h"

namespace nFpaUtilPeriodoCalculoParcelamento_U {

/// Checks the plan by which a period's pay is split: several instalments in one month, of which one pays the balance and each
/// other one its events.
class TnFpaUtilPeriodoCalculoParcelamento {
public:
    int64_t CodigoEmpresa = 0, PeriodoCalculo = 0;
    ObserverControl_U::TObserverControl<TnFpaUtilPeriodoCalculoParcelamento> ObserverControl{*this};

    /// The datasets stay the caller's. All have CODIGOEMPRESA, CODIGOPERCALCULO and DATAPGTO; the instalments GERARSALDO too.
    void ConfigurarParcelamento(int64_t empresa, int64_t periodo, TnClientDataSet *parcelas, TnClientDataSet *eventos,
                                TnClientDataSet *eventosDeFuncionarios);
    bool EstaConfigurado() const { return CodigoEmpresa && PeriodoCalculo && curParc && curEvento && curFuncEvento; }
    /// The first thing that is wrong with the plan; empty when nothing is.
    void ValidarParcelamentoPeriodoCalculo(QString &mensagem) const { mensagem = PrimeiraFalha(); }
    /// Somebody has been paid by it.
    bool VerificarUsoParcelamentoPeriodoCalculo() const;
    void DoAfterPost() { ObserverControl.Notify(ObserverControl_U::ntCdsPost); }

private:
    QString PrimeiraFalha() const;
    std::vector<TDateTime> Datas(TnClientDataSet &linhas, std::optional<int> gerarSaldo = {}) const;

    TnClientDataSet *curParc = nullptr, *curEvento = nullptr, *curFuncEvento = nullptr;
};

}
