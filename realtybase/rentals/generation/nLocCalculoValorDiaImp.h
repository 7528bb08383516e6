#pragma once
#include "nLocObjValor.h"

/// The two ways of paying for part of a month. They count opposite things.
namespace nLocCalculoValorDiaImp {

class TBaseCalcularDias : public nLocObjValor::ICalcularValorDia {
public:
    static constexpr int getDiasMes() { return 30; }
    /// The amount without so many days.
    static double CalcularValorDia(int dias, double valor);
};

/// For ordinary receipts: its days are those that are not charged. Anything but 1 to 29 of them gives the whole amount.
class TCalcularValorDiaRecibo : public TBaseCalcularDias {
public:
    double CalcularValor(int dias, double valor) const override;
    double CalcularValor(TDateTime de, TDateTime ate, double valor) const override;
    /// The base is the first day of the month.
    double CalcularValor(TDateTime base, TDateTime inicio, TDateTime fim, double valor) const override;
    QString GerarComentario(TDateTime base, TDateTime inicio, TDateTime fim) const override;
};

/// For the last receipt of a contract: its days are those that are charged.
class TCalcularValorDiaResicao : public TBaseCalcularDias {
public:
    double CalcularValor(int dias, double valor) const override;
    double CalcularValor(TDateTime de, TDateTime ate, double valor) const override;
    /// The base is the day on which the contract ends.
    double CalcularValor(TDateTime base, TDateTime inicio, TDateTime fim, double valor) const override;
    QString GerarComentario(TDateTime base, TDateTime inicio, TDateTime fim) const override;

    /// Both ends count. Across months, the days up to the first date.
    static int CalcularDiasRescisao(TDateTime de, TDateTime ate);
};

}
