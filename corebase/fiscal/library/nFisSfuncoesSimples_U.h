#pragma once
#include "nDateTime.h"
#include <memory>
#include <vector>

class TField;

namespace nFisSfuncoes_U {

class InGeradorLabelsPercentuaisSimplesNacional {
public:
    virtual ~InGeradorLabelsPercentuaisSimplesNacional() = default;
    virtual void Gerar(const std::vector<const TField *> &campos) const = 0;
};

/// Writes beside each amount on a form its share of a total: "12,5000%".
class TnGeradorLabelsPercentuaisSimplesNacional : public InGeradorLabelsPercentuaisSimplesNacional {
public:
    explicit TnGeradorLabelsPercentuaisSimplesNacional(double total) : FValorTotal(total) {}
    static std::unique_ptr<InGeradorLabelsPercentuaisSimplesNacional> New(double total);

    void Gerar(const std::vector<const TField *> &campos) const override;
    /// Nothing while no form shows the field.
    void AddPercent(const TField &campo) const;
    double CalcularPercentual(double valor) const;

private:
    double FValorTotal;
};

/// The fixed ISS of a professional firm, which is paid with the municipal slip (DARM).
struct TDetalheValorDARM {
    int64_t Profissionais = 0;
    double Valor = 0;
};
/// At the end of the date's month. The professionals are the partners; in the Federal District, the registered employees.
TDetalheValorDARM GerarDetalheValorDARM(int64_t empresa, int64_t estab, TDateTime data);

/// For municipalities that charge professionals in three bands.
struct TDarmValueRecord {
    int QTDFaixa1 = 0, QTDFaixa2 = 0, QTDFaixa3 = 0;
    double ValorFaixa1 = 0, ValorFaixa2 = 0, ValorFaixa3 = 0;
    double ValorTotalFaixa1 = 0, ValorTotalFaixa2 = 0, ValorTotalFaixa3 = 0;
};

}
