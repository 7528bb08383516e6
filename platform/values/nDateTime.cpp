/*
 * Converts between the count of parts inside TDateTime and calendar dates or clock times, with
 * std::chrono doing the calendar work. Encoding checks its values and raises EConvertError, except
 * TryEncodeDate, which returns false. Decoding splits a value into whole days and the time since
 * midnight. Now and Date read the local clock unless FixarRelogio has set a fixed moment, which is
 * shared by the whole program and has no lock.
 */
#include "nDateTime.h"
#include "nExcecoes.h"
#include <chrono>
#include <cmath>
#include <ctime>

using namespace std::chrono;

namespace {

// Day zero of TDateTime; every conversion to or from the calendar counts from here.
constexpr sys_days Inicio{year{1899} / December / 30};
// Times the 86,400 seconds of a day this gives PartesPorDia, so the two must change together.
constexpr int64_t PartesPorSegundo = 10'000;

TDateTime relogioFixo;

// Trunc rounds down, also below zero: -0.25 is 18:00 of day -1, hence 29/12/1899.
year_month_day Calendario(TDateTime data) { return year_month_day{Inicio + days{data.Trunc()}}; }

}

TDateTime::TDateTime(double dias) : partes(std::llround(dias * PartesPorDia))
{
    constexpr double Antes = -693'594, Depois = 2'958'466; // the years 1 to 9999
    // The negated form also catches NaN, for which both comparisons are false.
    if (!(dias > Antes && dias < Depois))
        throw EConvertError(QString("O número %1 não é uma data.").arg(dias));
}

TDateTime DataFinalAberta() { return EncodeDate(2100, 12, 31); }

bool TryEncodeDate(int ano, int mes, int dia, TDateTime &data)
{
    if (ano < 1 || ano > 9999 || mes < 1 || mes > 12 || dia < 1 || dia > 31) // "day" keeps one byte
        return false;
    const year_month_day ymd{year{ano}, month{unsigned(mes)}, day{unsigned(dia)}};
    // Refuses days such as 30/02 that pass the simple ranges above. On failure data keeps its old
    // value.
    if (!ymd.ok())
        return false;
    data = TDateTime::DeDias((sys_days{ymd} - Inicio).count());
    return true;
}

TDateTime EncodeDate(int ano, int mes, int dia)
{
    TDateTime data;
    if (!TryEncodeDate(ano, mes, dia, data))
        throw EConvertError(QString("%1/%2/%3 não é uma data válida.")
                                .arg(dia, 2, 10, QLatin1Char('0'))
                                .arg(mes, 2, 10, QLatin1Char('0'))
                                .arg(ano, 4, 10, QLatin1Char('0')));
    return data;
}

TDateTime EncodeTime(int hora, int minuto, int segundo, int milesimo)
{
    if (hora < 0 || hora > 23 || minuto < 0 || minuto > 59 || segundo < 0 || segundo > 59 || milesimo < 0 || milesimo > 999)
        throw EConvertError(QString("%1:%2:%3 não é uma hora válida.")
                                .arg(hora, 2, 10, QLatin1Char('0'))
                                .arg(minuto, 2, 10, QLatin1Char('0'))
                                .arg(segundo, 2, 10, QLatin1Char('0')));
    // A millisecond is ten parts, so 23:59:59.999 gives 863,999,990, just below a full day.
    return TDateTime::DePartes(((hora * 60 + minuto) * 60 + segundo) * PartesPorSegundo + milesimo * 10);
}

TDateTime EncodeDateTime(int ano, int mes, int dia, int hora, int minuto, int segundo, int milesimo)
{
    // A plain sum is right before 1899 too, because the time always counts forward from midnight.
    return TDateTime::DePartes(EncodeDate(ano, mes, dia).Partes() + EncodeTime(hora, minuto, segundo, milesimo).Partes());
}

void DecodeDate(TDateTime data, int &ano, int &mes, int &dia)
{
    const auto ymd = Calendario(data);
    ano = int(ymd.year());
    mes = int(unsigned(ymd.month()));
    dia = int(unsigned(ymd.day()));
}

void DecodeTime(TDateTime data, int &hora, int &minuto, int &segundo, int &milesimo)
{
    // Hora() is never negative, so the remainders below aren't either.
    int64_t resto = data.Hora().Partes();
    // Parts below a millisecond are cut off, not rounded.
    milesimo = int(resto % PartesPorSegundo / 10);
    resto /= PartesPorSegundo;
    segundo = int(resto % 60);
    minuto = int(resto / 60 % 60);
    hora = int(resto / 3600);
}

int YearOf(TDateTime data) { return int(Calendario(data).year()); }
int MonthOf(TDateTime data) { return int(unsigned(Calendario(data).month())); }
int DayOf(TDateTime data) { return int(unsigned(Calendario(data).day())); }
// c_encoding counts Sunday as 0, hence the 1 added. Day zero was a Saturday and gives 7.
int DayOfWeek(TDateTime data) { return int(weekday{Inicio + days{data.Trunc()}}.c_encoding()) + 1; }

TDateTime Now()
{
    if (relogioFixo)
        return relogioFixo;
    const auto agora = system_clock::now();
    const std::time_t segundos = system_clock::to_time_t(agora);
    std::tm local{};
    localtime_r(&segundos, &local);
    const auto milesimos = duration_cast<milliseconds>(agora.time_since_epoch()).count() % 1000;
    // tm_sec may be 60 in a leap second, which EncodeTime would refuse.
    return EncodeDateTime(local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, std::min(local.tm_sec, 59),
                          int(milesimos));
}

// Goes through Now, so a fixed clock also fixes the date.
TDateTime Date() { return Now().Data(); }

void FixarRelogio(TDateTime momento) { relogioFixo = momento; }
