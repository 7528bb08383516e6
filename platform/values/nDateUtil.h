#pragma once
#include "nDateTime.h"
#include <vector>

/// The same day some months on or back, or the last day of a shorter month. The time stays.
TDateTime IncMonth(TDateTime data, int meses = 1);
/// The first day of the month, without time.
TDateTime StartOfTheMonth(TDateTime data);
/// The last moment of the month; its Data() is the last day.
TDateTime EndOfTheMonth(TDateTime data);

/// Whole days between two moments, in either order.
int DaysBetween(TDateTime a, TDateTime b);
/// Calendar months that two dates touch, in either order: January to March is 3.
int MonthsBetween(TDateTime a, TDateTime b);
/// Calendar months from one date to the other, as TIMESTAMPDIFF counts them between first days: 0 within a month, below 0
/// when it goes back.
int MesesEntreDataInicialEFinal(TDateTime de, TDateTime ate);

/// How often a tax is assessed, as the options store it.
enum TnPeriodicidade { nprDecendial = 1, nprQuinzenal = 2, nprMensal = 3, nprSemanal = 7 };
struct TnPeriodo {
    TDateTime DataInicial, DataFinal;
};
/// The periods that two dates span, both included; the first and the last one are cut to them.
std::vector<TnPeriodo> GerarDataPeriodo(TDateTime de, TDateTime ate, int periodicidade);
int GerarQtdePeriodo(TDateTime de, TDateTime ate, int periodicidade);

/// Quotations hold for a period (TIPOCOTACAO: 1 day, 2 to 7 one, two, three, four, six, twelve months) and are dated at its
/// start: the date for the period of the given day, and for the one after it.
TDateTime RetornaDataValidaCotacao(int tipoCotacao, TDateTime data);
TDateTime RetornaProximaDataCotacao(int tipoCotacao, TDateTime data);

/// A date by a mask of d, m, y, h, n, s, z in either case: "dd/mm/yyyy", "hh:nn" (or "hh:mm"), "dd 'de' mmmm 'de' yyyy".
/// An empty date is an empty text where people read it ("dd/mm/yyyy"); files have 18991230.
QString FormatDateTime(const QString &mascara, TDateTime data);
/// Reads a date by such a mask, of digits only; text behind it (a time zone) is left alone. Raises EConvertError.
TDateTime nStrToDateFmt(const QString &mascara, const QString &texto);
/// A text that is no date gives the default.
TDateTime StrToDateDef(const QString &texto, TDateTime padrao = {});
/// The date at the start of a bank file's "20241231120000[-3:BRT]"; none when it can't be read.
TDateTime RecuperarData(const QString &texto);

/// Durations: "%h" hours, as many as they are ("%hh" at least two digits), "%mm" minutes, "%ss" seconds.
QString ConverteSegundoEmHoraStr(int64_t segundos, const QString &formato = "%hh:%mm:%ss");
QString ConverteMinutoEmHoraStr(int64_t minutos, const QString &formato = "%hh:%mm");

/// The time that a process takes, for its last message: TempoFinal(inicio) → "00:03:12".
struct TnTempo {
    int64_t Nanossegundos;
};
TnTempo TempoInicio();
QString TempoFinal(TnTempo inicio);
