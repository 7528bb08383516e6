/*
 * Extends the base class's tax base run with three parameters. DataModuleCreate declares them,
 * IniciarParams resets two of them before a run, and ValidarDado carries the choice by rate over
 * to the property AgruparPorAliquota.
 */
#include "nFisDPGerarBaseCalculo_U.h"

namespace nFisDPGerarBaseCalculo_U {

void TnFisDPGerarBaseCalculo::DataModuleCreate()
{
    TnFisDPGerarBaseCalculoPrincipal::DataModuleCreate();
    Declarar("pCampoProporcRegimeCaixa", {{"Visible", false}, {"DefaultExpression", "''"}});
    DeclararOpcao("pAgruparPorAliquota", "Agrupar por Alíquota");
    DeclararOpcao("pIgnorarVendaConsumidorFinal", "Ignorar Venda a Consumidor Final");
}

void TnFisDPGerarBaseCalculo::IniciarParams()
{
    TnFisDPGerarBaseCalculoPrincipal::IniciarParams();
    Param("pCampoProporcRegimeCaixa") = "";
    Param("pAgruparPorAliquota") = "0";
}

void TnFisDPGerarBaseCalculo::ValidarDado()
{
    TnFisDPGerarBaseCalculoPrincipal::ValidarDado();
    // Every run is validated: the property that a caller has set itself must outlast that.
    const bool pedido = Ligado("pAgruparPorAliquota");
    // Writes the property when the parameter is on now or was on in the run before. A run with "1"
    // followed by one with "0" thus clears it again.
    if (std::exchange(peloParametro, pedido) || pedido)
        AgruparPorAliquota = pedido;
}

QString TnFisDPGerarBaseCalculo::GetSqlValorPago() const
{
    const QString proprio = Param("pCampoProporcRegimeCaixa").AsString();
    return proprio.trimmed().isEmpty() ? TnFisDPGerarBaseCalculoPrincipal::GetSqlValorPago() : proprio;
}

N_CLASSE(TnFisDPGerarBaseCalculo);

}
