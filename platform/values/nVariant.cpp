/*
 * Converts a Variant between its kinds, compares two of them, and reads and writes numbers and
 * dates as text. The As… methods switch on the kind held; kinds without a direct answer go through
 * AsFloat or AsString, and text that cannot be read raises EConvertError through NaoConverte.
 * Lists answer for their first item, and a single value behaves as a list of one. CompareVariant
 * builds on these conversions, testing whether a text can be read before it converts it.
 * TryStrToInt and TryStrToFloat report failure by their result, and the …Def functions turn the
 * exception into a default.
 */
#include "nVariant.h"
#include "nExcecoes.h"
#include <QLocale>
#include <charconv>
#include <cmath>
#include <ostream>

namespace {

[[noreturn]] void NaoConverte(const QString &texto, const char *oque)
{
    throw EConvertError(QString("\"%1\" não é %2.").arg(texto, QString::fromUtf8(oque)));
}

/// Dates are written as the screens do; a machine-readable one is accepted too, and so is a time alone.
bool LerData(const QString &texto, TDateTime &data)
{
    // The caller's date is written on success alone, so it keeps its value when this returns
    // false.
    const QString t = texto.trimmed();
    qsizetype lido = 0;
    // Reads exactly as many digits as asked and moves on; "1/2/2024" therefore fails for want of
    // two-digit days.
    const auto numero = [&](int tamanho, int &valor) {
        valor = 0;
        for (int i = 0; i < tamanho; ++i, ++lido) {
            if (lido >= t.size() || t[lido] < u'0' || t[lido] > u'9')
                return false;
            valor = valor * 10 + t[lido].unicode() - u'0';
        }
        return true;
    };
    // Steps over the character if it is there, and otherwise leaves the position alone, which lets
    // optional parts be tried.
    const auto sinal = [&](QChar c) { return lido < t.size() && t[lido] == c && ++lido; };

    int ano = 0, mes = 0, dia = 0, hora = 0, minuto = 0, segundo = 0;
    TDateTime lida;
    // A colon in the third place means a time alone, and the date part is skipped.
    if (t.size() < 3 || t[2] != u':') {
        const bool brasileira = numero(2, dia) && sinal(u'/') && numero(2, mes) && sinal(u'/') && numero(4, ano);
        if (!brasileira) {
            // The first attempt may have read some digits, so the second layout starts again from
            // the beginning.
            lido = 0;
            if (!(numero(4, ano) && sinal(u'-') && numero(2, mes) && sinal(u'-') && numero(2, dia)))
                return false;
        }
        if (!TryEncodeDate(ano, mes, dia, lida))
            return false;
        if (lido == t.size()) {
            data = lida;
            return true;
        }
        if (!sinal(u' ') && !sinal(u'T'))
            return false;
    }
    // Seconds may be missing, but a second colon demands them.
    if (!numero(2, hora) || !sinal(u':') || !numero(2, minuto) || (sinal(u':') && !numero(2, segundo)))
        return false;
    int fracao = 0; // of a second, down to the ten-thousandths that a date keeps
    // The places are worth 1000, 100, 10 and 1, then 0: ".5" adds 5000, ".12345" adds 1234.
    // Further digits are still checked to be digits.
    if (sinal(u'.'))
        for (int casa = 1000, digito; lido < t.size(); casa /= 10) {
            if (!numero(1, digito))
                return false;
            fracao += digito * casa;
        }
    if (lido != t.size() || hora > 23 || minuto > 59 || segundo > 59)
        return false;
    data = TDateTime::DePartes(lida.Partes() + EncodeTime(hora, minuto, segundo).Partes() + fracao);
    return true;
}

QString DataParaTexto(TDateTime data)
{
    if (data.Vazia())
        return {};
    int ano, mes, dia, hora, minuto, segundo, milesimo;
    DecodeDate(data, ano, mes, dia);
    DecodeTime(data, hora, minuto, segundo, milesimo);
    const QString dataTexto = QString::asprintf("%02d/%02d/%04d", dia, mes, ano);
    const QString horaTexto = QString::asprintf("%02d:%02d:%02d", hora, minuto, segundo);
    // Without a day the time stands alone, and below, a date at midnight goes without its time.
    // LerData reads both forms back; fractions of a second are not written.
    if (data.Trunc() == 0)
        return horaTexto;
    return data.Hora().Vazia() ? dataTexto : dataTexto + u' ' + horaTexto;
}

}

Variant::Variant(VariantList itens) : valor(std::move(itens)) {}

bool Variant::AsBoolean() const
{
    if (Kind() == Texto) {
        const QString texto = std::get<QString>(valor).trimmed();
        if (texto.isEmpty() || !texto.compare(u"false", Qt::CaseInsensitive))
            return false;
        if (!texto.compare(u"true", Qt::CaseInsensitive))
            return true;
    }
    // Other texts count as numbers: "0" is false, "2" is true, and a word raises the exception.
    return AsFloat() != 0;
}

int64_t Variant::AsInteger() const
{
    switch (Kind()) {
    case Logico: return std::get<bool>(valor);
    case Inteiro: return std::get<int64_t>(valor);
    case Texto: {
        const QString &texto = std::get<QString>(valor);
        int64_t inteiro;
        if (texto.trimmed().isEmpty())
            return 0;
        // Whole numbers are read directly, since a double would lose digits beyond 2^53. Texts
        // such as "1,5" go on to AsFloat.
        if (TryStrToInt(texto, inteiro))
            return inteiro;
        break;
    }
    default: break;
    }
    // The range test below is negated so that NaN, which fails every comparison, is refused too.
    const double numero = AsFloat();
    // 2^63 itself is a double, and the first one that no longer fits.
    if (!(numero >= -9223372036854775808.0 && numero < 9223372036854775808.0))
        NaoConverte(AsString(), "um número inteiro válido");
    // In the usual rounding mode halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
    return int64_t(std::nearbyint(numero));
}

double Variant::AsFloat() const
{
    switch (Kind()) {
    case Nulo: return 0;
    case Logico: return std::get<bool>(valor);
    case Inteiro: return double(std::get<int64_t>(valor));
    case Real: return std::get<double>(valor);
    case Data: return std::get<TDateTime>(valor).Dias();
    // An empty list has the shared null in this place and gives 0.
    case Lista: return (*this)[0].AsFloat();
    case Texto:
    case Binario: break;
    }
    const QString texto = AsString();
    double numero = 0;
    // Blank text is 0, not an error.
    if (!texto.trimmed().isEmpty() && !TryStrToFloat(texto, numero))
        NaoConverte(texto, "um número válido");
    return numero;
}

TDateTime Variant::AsDateTime() const
{
    switch (Kind()) {
    case Data: return std::get<TDateTime>(valor);
    case Texto: {
        const QString &texto = std::get<QString>(valor);
        TDateTime data;
        if (!texto.trimmed().isEmpty() && !LerData(texto, data))
            NaoConverte(texto, "uma data válida");
        return data;
    }
    // Other kinds are taken as a number of days, the counterpart of Dias() in AsFloat.
    default: return TDateTime(AsFloat());
    }
}

QString Variant::AsString() const
{
    switch (Kind()) {
    case Nulo: return {};
    case Logico: return std::get<bool>(valor) ? "1" : "0";
    case Inteiro: return QString::number(std::get<int64_t>(valor));
    case Real: return NumeroParaTexto(std::get<double>(valor));
    case Data: return DataParaTexto(std::get<TDateTime>(valor));
    case Texto: return std::get<QString>(valor);
    case Binario: return QString::fromUtf8(std::get<QByteArray>(valor));
    case Lista: return (*this)[0].AsString();
    }
    return {};
}

QByteArray Variant::AsBytes() const { return Kind() == Binario ? std::get<QByteArray>(valor) : AsString().toUtf8(); }

VariantList Variant::AsList() const
{
    if (Kind() == Lista)
        return std::get<VariantList>(valor);
    // Null becomes an empty list, in step with Count(), which is 0 for it.
    return IsNull() ? VariantList{} : VariantList{*this};
}

const Variant &Variant::operator[](size_t posicao) const
{
    // A reference has to point at something, so every missing position shares this one null.
    static const Variant nulo;
    if (Kind() != Lista)
        return posicao == 0 ? *this : nulo;
    const auto &itens = std::get<VariantList>(valor);
    return posicao < itens.size() ? itens[posicao] : nulo;
}

size_t Variant::Count() const { return Kind() == Lista ? std::get<VariantList>(valor).size() : !IsNull(); }

int CompareVariant(const Variant &a, const Variant &b)
{
    const auto sinal = [](auto x, auto y) { return x < y ? -1 : x > y ? 1 : 0; };
    // Null comes before any value, and two nulls are equal.
    if (a.IsNull() || b.IsNull())
        return sinal(!a.IsNull(), !b.IsNull());
    if (a.Kind() == Variant::Lista || b.Kind() == Variant::Lista) {
        // Positions that one side lacks compare as null. The counts decide afterwards, so a list
        // with an extra null at its end comes behind the one without it.
        for (size_t i = 0; i < std::max(a.Count(), b.Count()); ++i)
            if (const int ordem = CompareVariant(a[i], b[i]))
                return ordem;
        return sinal(a.Count(), b.Count());
    }
    if (a.Kind() == Variant::Data || b.Kind() == Variant::Data) {
        const Variant &outro = a.Kind() == Variant::Data ? b : a;
        TDateTime data;
        // A text that is no date would make AsDateTime throw, so that pair goes on to the
        // comparisons below.
        if (outro.Kind() != Variant::Texto || LerData(outro.AsString(), data))
            return sinal(a.AsDateTime(), b.AsDateTime());
    }
    if (a.Kind() == Variant::Binario && b.Kind() == Variant::Binario)
        return sinal(a.AsBytes(), b.AsBytes());
    if (a.IsNumeric() && b.IsNumeric()) {
        // Without a Real on either side the comparison stays in integers, where large neighbours
        // remain distinct.
        if (a.Kind() != Variant::Real && b.Kind() != Variant::Real)
            return sinal(a.AsInteger(), b.AsInteger());
        return sinal(a.AsFloat(), b.AsFloat());
    }
    if (a.IsNumeric() || b.IsNumeric()) {
        double numero;
        // The text is tried first because AsFloat would throw on a word; if it is no number, both
        // sides compare as text.
        if (TryStrToFloat((a.IsNumeric() ? b : a).AsString(), numero))
            return sinal(a.AsFloat(), b.AsFloat());
    }
    return sinal(a.AsString().compare(b.AsString()), 0);
}

int64_t VarToIntDef(const Variant &valor, int64_t padrao)
{
    // AsInteger would turn null and blank text into 0, so the default has to be chosen before it
    // is called.
    if (valor.IsNull() || (valor.Kind() == Variant::Texto && valor.AsString().trimmed().isEmpty()))
        return padrao;
    try {
        return valor.AsInteger();
    } catch (const EConvertError &) {
        return padrao;
    }
}

double VarToFloatDef(const Variant &valor, double padrao)
{
    // The same reason as in VarToIntDef: AsFloat gives 0 for these.
    if (valor.IsNull() || (valor.Kind() == Variant::Texto && valor.AsString().trimmed().isEmpty()))
        return padrao;
    try {
        return valor.AsFloat();
    } catch (const EConvertError &) {
        return padrao;
    }
}

QString nVarToStr(const Variant &valor) { return valor.AsString(); }

bool TryStrToInt(const QString &texto, int64_t &numero)
{
    const QByteArray bytes = texto.trimmed().toUtf8();
    // from_chars accepts a minus but no plus, so a plus is stepped over.
    const char *inicio = bytes.constData() + bytes.startsWith('+');
    const char *fim = bytes.constData() + bytes.size();
    const auto lido = std::from_chars(inicio, fim, numero);
    // The whole text must be used up. On false the number may still have changed: "12x" leaves 12
    // in it.
    return inicio != fim && lido.ec == std::errc() && lido.ptr == fim;
}

bool TryStrToFloat(const QString &texto, double &numero)
{
    QString t = texto.trimmed();
    if (t.contains(u',')) {
        // With a comma, points are thousands and must begin before it: "1.234,56" is 1234.56,
        // "1,234.56" is refused. Without a comma the point is the decimal sign, so "1.234" is less
        // than two.
        if (t.count(u',') > 1 || t.indexOf(u'.') > t.indexOf(u','))
            return false;
        t.remove(u'.').replace(u',', u'.');
    }
    for (const QChar c : std::as_const(t)) // no hexadecimals, "inf" or "nan"
        if (!(c >= u'0' && c <= u'9') && c != u'.' && c != u'-' && c != u'+' && c != u'e' && c != u'E')
            return false;
    bool ok = false;
    const double lido = QLocale::c().toDouble(t, &ok);
    // Unlike TryStrToInt, this leaves the caller's number alone on failure, and AsFloat relies on
    // its own 0 for blank text.
    if (ok && std::isfinite(lido))
        numero = lido;
    return ok && std::isfinite(lido);
}

QString NumeroParaTexto(double numero)
{
    if (!std::isfinite(numero))
        throw EConvertError("O resultado do cálculo não é um número válido.");
    // "-1.23450000000000e+03": the digits that count are laid out around the point by hand.
    const QByteArray cientifico = QByteArray::number(numero, 'e', 14);
    const int marca = int(cientifico.indexOf('e'));
    const int expoente = cientifico.mid(marca + 1).toInt();
    QByteArray digitos = cientifico.left(marca).replace('.', "").replace('-', "");
    // Fifteen digits were asked for, which hides the noise of binary fractions: 0.1 + 0.2 is
    // written "0.3". Zero loses all its digits here and is caught below, without a sign.
    while (digitos.endsWith('0'))
        digitos.chop(1);
    if (digitos.isEmpty())
        return "0";
    // The count of digits before the point. 0.00123 has -2 and gets two zeros behind "0.", 1234.5
    // has 4 and gets its point inside, 1500 keeps "15" and is filled up to four digits.
    const int inteiros = expoente + 1;
    if (inteiros <= 0)
        digitos = "0." + QByteArray(-inteiros, '0') + digitos;
    else if (digitos.size() > inteiros)
        digitos.insert(inteiros, '.');
    else
        digitos = digitos.leftJustified(inteiros, '0');
    return QString::fromLatin1(numero < 0 ? "-" + digitos : digitos);
}

void PrintTo(const Variant &valor, std::ostream *saida)
{
    *saida << (valor.IsNull() ? "nulo" : "\"" + valor.AsString().toStdString() + "\"");
}
