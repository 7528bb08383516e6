#pragma once
#include "Plano.h"

/// Items of the financial chart of accounts and of the cost centres, with debits, credits and a balance.
namespace nPlanoSaldo {

/// What every item of these trees is besides an IPlanoItem.
class IPlanoItemSaldo {
public:
    virtual double ValorDebito() const = 0;
    virtual double ValorCredito() const = 0;
    virtual double Saldo() const = 0;
    virtual int64_t CodigoEmpresa() const = 0;
    int64_t CodigoEscrit() const { return CodigoEmpresa(); }
    /// That of its group of the chart, 1 where debits add; 0 for a synthetic item.
    virtual int NaturezaSaldo() const = 0;

protected:
    ~IPlanoItemSaldo() = default;
};
inline const IPlanoItemSaldo &ComSaldo(const Plano::IPlanoItem &item) { return dynamic_cast<const IPlanoItemSaldo &>(item); }

class TnPlanoItemAnaliticoSaldo : public Plano::TPlanoItemAnalitico, public IPlanoItemSaldo {
public:
    using TPlanoItemAnalitico::TPlanoItemAnalitico;

    void AdicionarValores(const Plano::TRecInfoValorPlano &valor) override;
    double ValorDebito() const override { return debito; }
    double ValorCredito() const override { return credito; }
    double Saldo() const override { return saldoAnterior + movimento; }
    int64_t CodigoEmpresa() const override { return empresa; }
    int NaturezaSaldo() const override { return natureza; }

private:
    double debito = 0, credito = 0;
    int natureza = 0;
};

class TnPlanoItemSinteticoSaldo : public Plano::TPlanoItemSintetico, public IPlanoItemSaldo {
public:
    using TPlanoItemSintetico::TPlanoItemSintetico;

    double ValorDebito() const override { return SomarItens(&IPlanoItemSaldo::ValorDebito); }
    double ValorCredito() const override { return SomarItens(&IPlanoItemSaldo::ValorCredito); }
    double Saldo() const override { return SomarItens(&IPlanoItemSaldo::Saldo); }
    int64_t CodigoEmpresa() const override { return empresa; }
    int NaturezaSaldo() const override { return 0; }

private:
    double SomarItens(double (IPlanoItemSaldo::*valor)() const) const;
};

using ICustoItemSaldo = IPlanoItemSaldo;
using TnCustoItemAnaliticoSaldo = TnPlanoItemAnaliticoSaldo;
using TnCustoItemSinteticoSaldo = TnPlanoItemSinteticoSaldo;

}
