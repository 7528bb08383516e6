#pragma once
#include "nFisDPGerarBaseCalculo_U.h"

namespace nFisDPGerarBaseCalculoProduto_U {

/// The items of entries and exits by establishment, CFOP and product, in the variables of product formulas. It takes the usual
/// parameters, of which only the company, the period, the two sides and the two filters count; configured CFOPs don't.
class TnFisDPGerarBaseCalculoProduto : public nFisDPGerarBaseCalculo_U::TnFisDPGerarBaseCalculo {
public:
    /// %1 is the origin as a literal, %2 the side, %3 further conditions.
    static QString GetSqlMovimento();

protected:
    void PrepararCDS() override;
    void GerarEntrada(int64_t empresa, TDateTime de, TDateTime ate) override { Somar("A", curMovEntrada, {empresa, de, ate.Data()}); }
    void GerarSaida(int64_t empresa, TDateTime de, TDateTime ate) override { Somar("B", curMovSaida, {empresa, de, ate.Data()}); }
    // Withheld taxes belong to no product.
    void GerarEntradaRetido(int64_t, TDateTime, TDateTime) override {}
    void GerarSaidaRetido(int64_t, TDateTime, TDateTime) override {}

private:
    void Somar(const QString &origem, TnCursor &cursor, const VariantList &valores);
};

}
