#pragma once
#include "nDateTime.h"
#include <QStringList>
#include <functional>
#include <memory>

// The ways in which documents write numbers, amounts, dates and flags. Converters keep nothing between calls, so rules share them.
// A text that can't be read raises EConvertError unless the converter says what it gives instead. Signs are dropped where only
// digits are kept. Nothing depends on the machine's language.
namespace nXmlConversores_U {

/// An amount with at most four decimals.
using Currency = double;

template <class T> class TnConversor {
public:
    virtual ~TnConversor() = default;
    virtual T Converter(const QString &valor) const = 0;
};
template <class T> using InConversor = std::shared_ptr<const TnConversor<T>>;

template <class T> class TnConversorDelegate : public TnConversor<T> {
public:
    explicit TnConversorDelegate(std::function<T(const QString &)> funcao) : funcao(std::move(funcao)) {}
    T Converter(const QString &valor) const override { return funcao(valor); }

private:
    std::function<T(const QString &)> funcao;
};

// ---- texts

struct TnConversorString : TnConversor<QString> {
    QString Converter(const QString &valor) const override { return valor; }
};
using TnConversorStringPadrao = TnConversorString;

struct TnConversorStringSomenteDigitos : TnConversor<QString> {
    QString Converter(const QString &valor) const override;
};
struct TnConversorCEPComMascara : TnConversor<QString> {
    QString Converter(const QString &valor) const override;
};
/// "SC@Blumenau" gives the town's IBGE code, or nothing when it isn't known. A text without "@" stays.
struct TnConversorNomeMunicipioPorCodigo : TnConversor<QString> {
    QString Converter(const QString &valor) const override;
};

// ---- numbers

struct TnConversorIntegerPadrao : TnConversor<int64_t> {
    int64_t Converter(const QString &valor) const override;
};

/// Layouts count on its reading one character less than it is told, from the right, and on that count standing for what is no
/// number. 0 means 1000.
class TnConversorIntegerComMaxDigitos : public TnConversor<int64_t> {
public:
    explicit TnConversorIntegerComMaxDigitos(int maxDigitos) : digitos((maxDigitos ? maxDigitos : 1000) - 1) {}
    int64_t Converter(const QString &valor) const override;

private:
    int digitos;
};

/// Digits and the separator count, and an empty text is 0. Without a separator the last two digits are decimals.
class TnConversorDoublePadrao : public TnConversor<double> {
public:
    explicit TnConversorDoublePadrao(QChar separadorCasas = {}) : separador(separadorCasas) {}
    double Converter(const QString &valor) const override;

private:
    QChar separador;
};

/// A rate in per cent: up to 1 it was written as a fraction.
struct TnConversorPercentDecimal : TnConversorDoublePadrao {
    using TnConversorDoublePadrao::TnConversorDoublePadrao;
    double Converter(const QString &valor) const override;
};

// ---- flags

/// True for exactly these texts.
class TnConversorBooleanPadrao : public TnConversor<bool> {
public:
    explicit TnConversorBooleanPadrao(QStringList valoresTrue, bool inverterRetorno = false)
        : valoresTrue(std::move(valoresTrue)), inverter(inverterRetorno)
    {}
    bool Converter(const QString &valor) const override { return valoresTrue.contains(valor) != inverter; }

private:
    QStringList valoresTrue;
    bool inverter;
};

/// It has a digit other than zero, wherever the separator stands.
struct TnConversorBooleanMaiorQueZero : TnConversor<bool> {
    explicit TnConversorBooleanMaiorQueZero(const QString & /*separador*/ = {}) {}
    bool Converter(const QString &valor) const override;
};

/// 1 inverts.
class TnConversorBooleanValorMaiorZero : public TnConversor<bool> {
public:
    explicit TnConversorBooleanValorMaiorZero(InConversor<double> conversorDouble, int inverter = 0)
        : numero(std::move(conversorDouble)), inverter(inverter == 1)
    {}
    bool Converter(const QString &valor) const override { return (numero->Converter(valor) > 0) != inverter; }

private:
    InConversor<double> numero;
    bool inverter;
};

// ---- amounts

/// For amounts with at most two decimals and a digit before them; a text without digits is 0. Layouts count on the rest: the last
/// two of three or more digits are the cents, so that "12,345" is 123.45 and ".5" is 50.
class TnConversorValorMoedaPadrao : public TnConversor<Currency> {
public:
    explicit TnConversorValorMoedaPadrao(QString separador) : separador(std::move(separador)) {}
    Currency Converter(const QString &valor) const override;

protected:
    QString separador;
};
// These differ in name only: a single decimal and a blank text come out the same.
using TnConversorValorMoedaPadrao2 = TnConversorValorMoedaPadrao;
using TnConversorValorMoedaVYK = TnConversorValorMoedaPadrao2;

/// With all its decimals. The separator "SS" says that there is none, and the last two digits are the cents.
struct TnConversorValorMoedaPadrao3 : TnConversorValorMoedaPadrao2 {
    using TnConversorValorMoedaPadrao2::TnConversorValorMoedaPadrao2;
    Currency Converter(const QString &valor) const override;
};

/// Point or comma stand before the decimals, of which two are kept.
struct TnConversorValorMoedaPadraoTruncarDuasCasas : TnConversorValorMoedaPadrao2 {
    using TnConversorValorMoedaPadrao2::TnConversorValorMoedaPadrao2;
    Currency Converter(const QString &valor) const override;
};

/// The last characters are decimals. 0 for what is no number.
class TnConversorDecimalemValor : public TnConversor<Currency> {
public:
    explicit TnConversorDecimalemValor(int casasDecimais) : casas(casasDecimais) {}
    Currency Converter(const QString &valor) const override;

private:
    int casas;
};

// ---- dates

/// Day, month and year in the order of the mask, with one or two digits (the year two or four); a blank and a time may follow.
struct TFormatSettings {
    QString ShortDateFormat = "dd/mm/yyyy";
    QChar DateSeparator = '/', TimeSeparator = ':';
};

/// Letter by letter as the mask says; what follows is left alone.
class TnConversorDateTimePadrao : public TnConversor<TDateTime> {
public:
    explicit TnConversorDateTimePadrao(QString mascara) : mascara(std::move(mascara)) {}
    TDateTime Converter(const QString &valor) const override;

private:
    QString mascara;
};

class TnConversorDateTimeComFormatSettings : public TnConversor<TDateTime> {
public:
    explicit TnConversorDateTimeComFormatSettings(TFormatSettings formato) : formato(std::move(formato)) {}
    TDateTime Converter(const QString &valor) const override;

private:
    TFormatSettings formato;
};
struct TnConversorDateComMascara : TnConversorDateTimeComFormatSettings {
    TnConversorDateComMascara(const QString &mascara, QChar separador) : TnConversorDateTimeComFormatSettings({mascara, separador}) {}
};
/// Year, month and day, in spite of its name.
struct TnConversorDateDDMMYYYYHifen : TnConversorDateComMascara {
    TnConversorDateDDMMYYYYHifen() : TnConversorDateComMascara("yyyy-mm-dd", '-') {}
};
struct TnConversorDateVyk : TnConversorDateComMascara {
    TnConversorDateVyk() : TnConversorDateComMascara("dd/mm/yyyy hh:mm:ss", '/') {}
};

/// Without its time; no date for what is none.
struct TnConversorDateDDMMYYYYBarra : TnConversor<TDateTime> {
    TDateTime Converter(const QString &valor) const override;
};
struct TnConversorDateYYYYMMDD : TnConversor<TDateTime> {
    static InConversor<TDateTime> New() { return std::make_shared<TnConversorDateYYYYMMDD>(); }
    TDateTime Converter(const QString &valor) const override;
};
/// "2023-05-17T10:20:30-03:00", or the date alone. The zone is ignored.
struct TnConversorDateAbrasf : TnConversor<TDateTime> {
    TDateTime Converter(const QString &valor) const override;
};

/// The separator is that of the mask; without one it is "ddmmyyyy" or "yyyymmdd". A month stands for its first day, and what is no
/// date gives none.
class TnConversorDateComMascara2 : public TnConversor<TDateTime> {
public:
    explicit TnConversorDateComMascara2(QString mascara) : mascara(std::move(mascara)) {}
    TDateTime Converter(const QString &valor) const override;

private:
    TDateTime ParseData(QString valor) const;
    QString mascara;
};

/// Single conversions.
struct TnXmlConversores {
    static TDateTime DateAbrasf(const QString &valor) { return TnConversorDateAbrasf().Converter(valor); }
    static TDateTime DateComMascara(const QString &mascara, QChar separador, const QString &valor)
    {
        return TnConversorDateComMascara(mascara, separador).Converter(valor);
    }
    static TDateTime DateYYYYMMDD(const QString &valor) { return TnConversorDateYYYYMMDD().Converter(valor); }
    static TDateTime DateVyk(const QString &valor) { return TnConversorDateVyk().Converter(valor); }
    static int64_t IntegerComMaxDigitos(const QString &valor, int maxDigitos)
    {
        return TnConversorIntegerComMaxDigitos(maxDigitos).Converter(valor);
    }
    static double ValorMoedaVYK(const QString &valor, const QString &separador)
    {
        return TnConversorValorMoedaVYK(separador).Converter(valor);
    }
};
inline TnXmlConversores XmlConversores() { return {}; }

/// Answers its position.
int AdicionarStringArray(QStringList &lista, const QString &texto);

}
