#pragma once
#include <QString>
#include <compare>
#include <cstdint>

/// A moment counted in days since 30/12/1899. Zero is "none": no date at all.
/// It is exact to a ten-thousandth of a second, as the database is.
class TDateTime {
public:
    static constexpr int64_t PartesPorDia = 864'000'000;

    constexpr TDateTime() = default;
    explicit TDateTime(double dias);
    static constexpr TDateTime DePartes(int64_t partes)
    {
        TDateTime d;
        d.partes = partes;
        return d;
    }
    static constexpr TDateTime DeDias(int64_t dias) { return DePartes(dias * PartesPorDia); }

    constexpr int64_t Partes() const { return partes; }
    constexpr double Dias() const { return double(partes) / PartesPorDia; }
    /// The day number without the time.
    constexpr int64_t Trunc() const { return partes >= 0 ? partes / PartesPorDia : -((PartesPorDia - 1 - partes) / PartesPorDia); }
    constexpr TDateTime Data() const { return DeDias(Trunc()); }
    constexpr TDateTime Hora() const { return DePartes(partes - Trunc() * PartesPorDia); }

    constexpr bool Vazia() const { return partes == 0; }
    constexpr explicit operator bool() const { return partes != 0; }
    constexpr auto operator<=>(const TDateTime &) const = default;

    constexpr TDateTime operator+(int dias) const { return DePartes(partes + dias * PartesPorDia); }
    constexpr TDateTime operator-(int dias) const { return DePartes(partes - dias * PartesPorDia); }
    TDateTime operator+(double dias) const { return DePartes(partes + TDateTime(dias).partes); }
    TDateTime operator-(double dias) const { return DePartes(partes - TDateTime(dias).partes); }
    constexpr double operator-(TDateTime outra) const { return double(partes - outra.partes) / PartesPorDia; }
    TDateTime &operator+=(int dias) { return *this = *this + dias; }
    TDateTime &operator-=(int dias) { return *this = *this - dias; }

private:
    int64_t partes = 0;
};

/// "Still open" in the end dates of contracts, options and ranges.
TDateTime DataFinalAberta();

/// Raises EConvertError for a day that the calendar doesn't have.
TDateTime EncodeDate(int ano, int mes, int dia);
TDateTime EncodeTime(int hora, int minuto, int segundo, int milesimo = 0);
TDateTime EncodeDateTime(int ano, int mes, int dia, int hora, int minuto, int segundo, int milesimo = 0);
bool TryEncodeDate(int ano, int mes, int dia, TDateTime &data);
void DecodeDate(TDateTime data, int &ano, int &mes, int &dia);
void DecodeTime(TDateTime data, int &hora, int &minuto, int &segundo, int &milesimo);
int YearOf(TDateTime data);
int MonthOf(TDateTime data);
int DayOf(TDateTime data);
/// 1 Sunday … 7 Saturday.
int DayOfWeek(TDateTime data);

/// The workstation's clock; tests may stop it. Business dates come from the server (PegarDataServidor).
TDateTime Now();
TDateTime Date();
/// An empty date gives the clock back.
void FixarRelogio(TDateTime momento);
