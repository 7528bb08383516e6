#pragma once
#include "nFisDPGerarBaseCalculoPrincipal_U.h"

namespace nFisDPGerarBaseCalculo_U {

/// The usual tax base: by establishment and CFOP, with pAgruparPorAliquota by rate too.
class TnFisDPGerarBaseCalculo : public nFisDPGerarBaseCalculoPrincipal_U::TnFisDPGerarBaseCalculoPrincipal {
public:
    void DataModuleCreate() override;
    void IniciarParams() override;
    void ValidarDado() override;
    /// pCampoProporcRegimeCaixa where it is given, such as "SUM(PG.VALORPAGO)"; it sees every payment. Being SQL, it is for
    /// code alone: no form shows it, and it is neither kept for the next time nor read back.
    QString GetSqlValorPago() const override;

private:
    bool peloParametro = false; ///< it was the parameter that asked for rows by rate
};

}
