#pragma once
#include "nDateTime.h"
#include <QByteArray>
#include <QString>
#include <concepts>
#include <variant>
#include <vector>

class Variant;
using VariantList = std::vector<Variant>;

/// A value that may be missing: what fields, parameters and look-ups hand on.
/// A missing value reads as 0, false, "" or no date; a text is read as a number where a number is asked for.
class Variant {
public:
    enum Tipo { Nulo, Logico, Inteiro, Real, Data, Texto, Binario, Lista };

    Variant() = default;
    Variant(std::nullptr_t) {}
    template <std::same_as<bool> T> Variant(T valor) : valor(valor) {}
    template <std::integral T>
        requires(!std::same_as<T, bool>)
    Variant(T numero) : valor(int64_t(numero))
    {}
    template <class T>
        requires std::is_enum_v<T>
    Variant(T numero) : valor(int64_t(numero))
    {}
    template <std::floating_point T> Variant(T numero) : valor(double(numero)) {}
    Variant(TDateTime data) : valor(data) {}
    Variant(const char *texto) : valor(QString::fromUtf8(texto)) {}
    Variant(const QString &texto) : valor(texto) {}
    Variant(QString &&texto) : valor(std::move(texto)) {}
    Variant(const QByteArray &dados) : valor(dados) {}
    Variant(VariantList itens);

    Tipo Kind() const { return Tipo(valor.index()); }
    bool IsNull() const { return Kind() == Nulo; }
    bool IsNumeric() const { return Kind() == Logico || Kind() == Inteiro || Kind() == Real; }

    // A text that doesn't fit raises EConvertError.
    bool AsBoolean() const;
    int64_t AsInteger() const;
    double AsFloat() const;
    TDateTime AsDateTime() const;
    QString AsString() const;
    QByteArray AsBytes() const;

    /// The items of a list; any other value is a list of itself.
    VariantList AsList() const;
    /// One item of a list, missing when there is none.
    const Variant &operator[](size_t posicao) const;
    size_t Count() const;

private:
    std::variant<std::monostate, bool, int64_t, double, TDateTime, QString, QByteArray, VariantList> valor;
};

/// Below 0, 0 or above 0. A missing value comes first; a number and a text that holds one compare as numbers.
int CompareVariant(const Variant &a, const Variant &b);
inline bool operator==(const Variant &a, const Variant &b) { return CompareVariant(a, b) == 0; }

/// A missing value, or one that is no number, gives the default.
int64_t VarToIntDef(const Variant &valor, int64_t padrao = 0);
double VarToFloatDef(const Variant &valor, double padrao = 0);
QString nVarToStr(const Variant &valor);

// Texts read as numbers: "1234.56" or, with a comma, "1.234,56".
bool TryStrToInt(const QString &texto, int64_t &numero);
bool TryStrToFloat(const QString &texto, double &numero);
/// At most 15 significant digits, a point and no exponent, whatever the locale: for keys, files and statements.
QString NumeroParaTexto(double numero);

/// Lets a test failure show the value.
void PrintTo(const Variant &valor, std::ostream *saida);
