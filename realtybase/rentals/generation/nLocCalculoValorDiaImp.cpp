/*
 * Works out how much of a monthly amount is due when a period covers part of a month. Both classes
 * turn the dates into a number of days through a helper, DiasNaoCobrados or DiasCobrados, and
 * apply it to the amount with CalcularValorDia. One helper counts the days to leave out and the
 * other the days to charge, so their results can't be exchanged. The comment texts use the same
 * helpers, which keeps them in step with the amounts.
 */
#include "nLocCalculoValorDiaImp.h"
#include "nDateUtil.h"
#include "nUtil.h"

namespace nLocCalculoValorDiaImp {

namespace {

constexpr int Mes = TBaseCalcularDias::getDiasMes();

bool MesmoMes(TDateTime a, TDateTime b) { return StartOfTheMonth(a) == StartOfTheMonth(b); }
int Tamanho(TDateTime mes) { return DayOf(EndOfTheMonth(mes)); }
bool UltimoDia(TDateTime data) { return DayOf(data) == Tamanho(data); }
bool Fevereiro(TDateTime data) { return MonthOf(data) == 2; }
/// The last days of the 30: the 31st and the end of February are the 30th.
int DiaFinal(TDateTime data) { return DayOf(data) == 31 || (MonthOf(data) == 2 && UltimoDia(data)) ? Mes : DayOf(data); }
int Entre(TDateTime a, TDateTime b) { return DaysBetween(a.Data(), b.Data()); }
QString Comentario(int dias) { return QString("Ref. à %1 dias").arg(dias); }

/// 30 for a period that runs through the whole month.
int DiasNaoCobrados(TDateTime base, TDateTime inicio, TDateTime fim)
{
    if (MesmoMes(inicio, base)) {
        // The 31st lies 30 days after the base, and 30 would give the whole amount; with 29, one
        // day is charged.
        if (DayOf(inicio) == 31 && DayOf(base) == 1)
            return Mes - 1;
        if (!MesmoMes(fim, base))
            return Entre(inicio, base);
        // Both ends are charged: from the 10th to the 20th, 30 - (20 - 10 + 1) = 19 days are left
        // out.
        return Mes - (DiaFinal(fim) - DayOf(inicio) + 1);
    }
    if (MesmoMes(fim, base))
        return DayOf(base) == 1 && UltimoDia(fim) ? 0 : Mes - (Entre(fim, base) + 1);
    return Mes;
}

int DiasCobrados(TDateTime rescisao, TDateTime inicio, TDateTime fim)
{
    rescisao = rescisao.Data();
    // Clips the period to the month of the termination: a contract since January that ends on 10
    // March is charged from 1 to 10 March, 10 days.
    inicio = MesmoMes(inicio, rescisao) ? inicio.Data() : StartOfTheMonth(rescisao);
    fim = MesmoMes(fim, rescisao) ? std::min(fim.Data(), rescisao) : rescisao;
    return fim < inicio ? 0 : TCalcularValorDiaResicao::CalcularDiasRescisao(inicio, fim);
}

}

double TBaseCalcularDias::CalcularValorDia(int dias, double valor) { return RoundValor(valor / Mes * (Mes - dias)); }

double TCalcularValorDiaRecibo::CalcularValor(int dias, double valor) const
{
    return dias > 0 && dias < Mes ? CalcularValorDia(dias, valor) : valor;
}

double TCalcularValorDiaRecibo::CalcularValor(TDateTime de, TDateTime ate, double valor) const
{
    return CalcularValor(MesmoMes(de, ate) ? Entre(de, ate) : Mes, valor);
}

double TCalcularValorDiaRecibo::CalcularValor(TDateTime base, TDateTime inicio, TDateTime fim, double valor) const
{
    return CalcularValor(DiasNaoCobrados(base, inicio, fim), valor);
}

QString TCalcularValorDiaRecibo::GerarComentario(TDateTime base, TDateTime inicio, TDateTime fim) const
{
    const int dias = Mes - DiasNaoCobrados(base, inicio, fim);
    if (dias == 0 || dias >= Mes)
        return {};
    return dias < Mes - 1 || Fevereiro(base) || inicio.Data() != base.Data() ? Comentario(dias) : QString();
}

int TCalcularValorDiaResicao::CalcularDiasRescisao(TDateTime de, TDateTime ate)
{
    return MesmoMes(de, ate) ? DiaFinal(std::max(de, ate)) - DayOf(std::min(de, ate)) + 1 : DiaFinal(de);
}

// Taken as a difference, so that the two parts add up after rounding: 10 days of 900 are 900 - 600
// = 300.
double TCalcularValorDiaResicao::CalcularValor(int dias, double valor) const { return RoundValor(valor - CalcularValorDia(dias, valor)); }

double TCalcularValorDiaResicao::CalcularValor(TDateTime de, TDateTime ate, double valor) const
{
    return CalcularValor(CalcularDiasRescisao(de, ate), valor);
}

double TCalcularValorDiaResicao::CalcularValor(TDateTime base, TDateTime inicio, TDateTime fim, double valor) const
{
    return CalcularValor(DiasCobrados(base, inicio, fim), valor);
}

QString TCalcularValorDiaResicao::GerarComentario(TDateTime base, TDateTime inicio, TDateTime fim) const
{
    const int dias = DiasCobrados(base, inicio, fim);
    return dias < Mes ? Comentario(dias) : QString();
}

}
