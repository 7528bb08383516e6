#pragma once
#include "nUtil.h"

// A contract's provision of one month for the 13th salary and for vacations, with their charges.
namespace DadosProvisao_U {

/// An amount that is rounded to cents when it is stored.
class TnCentavos {
public:
    TnCentavos(double valor = 0) : valor(RoundValor(valor)) {}
    operator double() const { return valor; }
    TnCentavos &operator+=(double mais) { return *this = valor + mais; }
    TnCentavos &operator-=(double menos) { return *this = valor - menos; }

private:
    double valor;
};

/// What a provision and its share of a cost centre have in common.
struct TnValoresProvisao {
    TnCentavos Ajuste, AjusteFGTS, AjusteINSS, AjustePIS;
    TnCentavos DiferPgto, DiferPgtoFGTS, DiferPgtoINSS, DiferPgtoPIS;
    TnCentavos Mes, MesFGTS, MesINSS, MesPIS;
    double PagoDifMes12 = 0, PagoFGTSDifMes12 = 0, PagoINSSDifMes12 = 0, PagoPISDifMes12 = 0;
};

class TDadosProvisao : public TnValoresProvisao {
public:
    virtual ~TDadosProvisao() = default;

    TnCentavos SalBase, Adicional, MediaHoraExtra, MediaValorVar;

    double Pago() const { return pago; }
    double PagoFGTS() const { return pagoFGTS; }
    double PagoINSS() const { return pagoINSS; }
    double PagoPIS() const { return pagoPIS; }
    virtual void SetPago(double valor) { pago = valor; }
    virtual void SetPagoFGTS(double valor) { pagoFGTS = valor; }
    virtual void SetPagoINSS(double valor) { pagoINSS = valor; }
    virtual void SetPagoPIS(double valor) { pagoPIS = valor; }

    // A new balance moves the one before it to …Old.
    double Saldo() const { return saldo; }
    double SaldoFGTS() const { return saldoFGTS; }
    double SaldoINSS() const { return saldoINSS; }
    double SaldoPIS() const { return saldoPIS; }
    void SetSaldo(double valor) { SaldoOld = std::exchange(saldo, valor); }
    void SetSaldoFGTS(double valor) { SaldoFGTSOld = std::exchange(saldoFGTS, valor); }
    void SetSaldoINSS(double valor) { SaldoINSSOld = std::exchange(saldoINSS, valor); }
    void SetSaldoPIS(double valor) { SaldoPISOld = std::exchange(saldoPIS, valor); }
    double SaldoOld = 0, SaldoFGTSOld = 0, SaldoINSSOld = 0, SaldoPISOld = 0;

    /// The structures of the events that make up each part, joined by ";".
    QString EstrutsAdicional, EstrutsFGTS, EstrtusINSS, EstrutsMediaHoraExtra, EstrutsMediaValVar, EstrutsPIS, EstrutsSalarioNormal,
        EstrutsSalarioResc, EstrutsSalBase, EstrutsUmTerc, EstrutsUmTercResc, EstrutsBaseINSSEmpFerias;
    bool ProporcPagoINSSRat = false;               ///< the INSS that was paid comes as the month's share already
    bool PegarValorMensalPelaFeriasEvDcto = false; ///< all paid amounts do

protected:
    QString EstrutsDoSalario() const;

private:
    TnCentavos pago, pagoFGTS, pagoINSS, pagoPIS, saldo, saldoFGTS, saldoINSS, saldoPIS;
};

class TDadosProvisao13 : public TDadosProvisao {
public:
    TDadosProvisao13();

    TnCentavos Adiant, AdiantFGTS, Indeniz, IndenizFGTS, IndenizPIS;
    QString EstrutsAdiant, EstrutsAdiantFGTS, EstrutsIndeniz, EstrutsIndenizFGTS, EstrutsIndenizPIS, EstrutsFGTSResc;
};

/// A vacation is paid once and provisioned month by month: SetPago… takes the whole amount and keeps the month's share,
/// DiasFeriasNoMes of TotalDiasFeriasNoMes. Set AtualizarTotais for the first month and FecharTotais for the last one, and
/// the shares add up to the amount.
class TDadosProvisaoFerias : public TDadosProvisao {
public:
    TDadosProvisaoFerias();

    TnCentavos AjusteUmTerc, DiferPgtoUmTerc, MesUmTerc;
    TnCentavos PagoAnt, PagoAntINSS, PagoAntFGTS, PagoAntPIS, PagoAntUmTerc;
    TnCentavos EstJaPago, EstJaPagoINSS, EstJaPagoFGTS, EstJaPagoPIS, EstJaPagoUmTerc;
    TnCentavos DiasPgtoCompetAnt, DiasPgtoCompet;
    double DiasPagos = 0, DiasFeriasNoMes = 0, TotalDiasFeriasNoMes = 0;
    bool FecharTotais = false, AtualizarTotais = false;

    void SetPago(double valor) override { TDadosProvisao::SetPago(Parte(valor, resta)); }
    /// This share is cut, the others are rounded.
    void SetPagoFGTS(double valor) override { TDadosProvisao::SetPagoFGTS(Parte(valor, restaFGTS, TruncateValor)); }
    void SetPagoINSS(double valor) override { TDadosProvisao::SetPagoINSS(ProporcPagoINSSRat ? valor : Parte(valor, restaINSS)); }
    void SetPagoPIS(double valor) override { TDadosProvisao::SetPagoPIS(Parte(valor, restaPIS)); }
    void SetPagoUmTerc(double valor) { pagoUmTerc = Parte(valor, restaUmTerc); }
    double PagoUmTerc() const { return pagoUmTerc; }

    double SaldoUmTerc() const { return saldoUmTerc; }
    void SetSaldoUmTerc(double valor) { SaldoUmTercOld = std::exchange(saldoUmTerc, valor); }
    double SaldoUmTercOld = 0;

private:
    double Parte(double valor, TnCentavos &restante, double (*emCentavos)(double, int) = RoundValor) const;

    TnCentavos pagoUmTerc, saldoUmTerc;
    TnCentavos resta, restaFGTS, restaINSS, restaPIS, restaUmTerc; ///< for the months to come
};

/// The share of one cost centre and other company.
struct TDadosProvisaoRateada : TnValoresProvisao {
    int64_t CodigoCentroCusto = 0, CodigoOutEmp = 0;
    TnCentavos Pago, PagoFGTS, PagoINSS, PagoPIS;
};
struct TDadosProvisaoRateada13 : TDadosProvisaoRateada {};
struct TDadosProvisaoRateadaFerias : TDadosProvisaoRateada {
    TnCentavos AjusteUmTerc, DiferPgtoUmTerc, MesUmTerc, PagoUmTerc;
};

}
