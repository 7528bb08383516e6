/*
 * Turns a date into the name or number of its month, quarter, half-year, fortnight, ten-day period
 * or week, and tells which layout applies on it. The functions keep no state, and the names for
 * columns and descriptions are built from the numbers given further down.
 */
#include "nFisSfuncoesPeriodos_U.h"
#include "nDateUtil.h"
#include "nNomesValores.h"

namespace nFisSfuncoes_U {

QString MesExtenso(TDateTime data)
{
    constexpr const char *Meses[] = {"Janeiro", "Fevereiro", "Março",    "Abril",   "Maio",     "Junho",
                                     "Julho",   "Agosto",    "Setembro", "Outubro", "Novembro", "Dezembro"};
    return Meses[MonthOf(data) - 1];
}

QString NomeFieldMesAno(TDateTime data) { return MesExtenso(data).left(3) + FormatDateTime("yyyy", data); }
QString NomeFieldTrimestreAno(TDateTime data)
{
    return QString("%1Trimestre").arg(GetNumeroTrimestre(data)) + FormatDateTime("yyyy", data);
}
QString PegarDescricaoTrimestre(TDateTime data) { return QString("%1º Trimestre").arg(GetNumeroTrimestre(data)); }
QString PegarDescricaoSemestre(TDateTime data) { return MonthOf(data) <= 6 ? "1º Semestre" : "2º Semestre"; }

QString GetDescrPeriodoApuracao(int64_t periodo)
{
    constexpr TnNomeValor Periodos[] = {{u"Decendial", nprDecendial}, {u"Quinzenal", nprQuinzenal}, {u"Mensal", nprMensal}};
    return NomeDoValor(Periodos, periodo);
}

TDateTime PegarDataApuracaoAnterior(TDateTime data) { return IncMonth(StartOfTheMonth(data), -1); }

int GetNumeroQuinzena(TDateTime data) { return DayOf(data) <= 15 ? 1 : 2; }
// Day 10 gives 19 / 10 = 1 and day 11 gives 2. Day 31 would give 4 and is held at 3.
int GetNumeroDecendio(TDateTime data) { return std::min((DayOf(data) + 9) / 10, 3); }
// March gives 5 / 3 = 1, April 6 / 3 = 2.
int GetNumeroTrimestre(TDateTime data) { return (MonthOf(data) + 2) / 3; }
// DayOfWeek counts from Sunday as 1. In a month that begins on a Saturday, day 1 gives 13 / 7 = 1
// and day 2, a Sunday, 14 / 7 = 2.
int GetNumeroSemanaDoMes(TDateTime data) { return (DayOf(data) + DayOfWeek(StartOfTheMonth(data)) + 5) / 7; }

// The time is dropped, so the whole of 2 August 2018 still has "3.10".
QString GetVersaoNFE(TDateTime data) { return data.Data() <= EncodeDate(2018, 8, 2) ? "3.10" : "4.00"; }
bool EhLeiauteICMSMG902(TDateTime data) { return data >= EncodeDate(2020, 1, 1); }
bool EhPeriodoNovaApuracaoDIFALFCP(TDateTime data) { return data >= EncodeDate(2018, 7, 1); }
QString PegarVersaoECF(TDateTime) { return "ECFv0.08.008_Beta"; }
TDateTime PegarCompetenciaECF(TDateTime) { return EncodeDate(2015, 1, 1); }

}
