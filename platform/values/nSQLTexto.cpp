/*
 * Writes values as SQL literals and builds conditions from them. ValorParaSQL settles the type,
 * from the caller or else from the kind of value, then sorts out missing values and picks the form
 * for that type. The overload with a column and FiltroDoGrupo build on it, so texts are quoted in
 * one place, Entre. SqlNoGrupo inserts its arguments as they stand and therefore takes
 * expressions, not values.
 */
#include "nSQLTexto.h"
#include "nExcecoes.h"
#include <cmath>

namespace {

QString Nulo() { return "NULL"; }

QString Entre(QString texto) { return u'\'' + texto.replace(u'\'', "''") + u'\''; }

/// Keys of more than 15 digits travel as doubles too.
QString Numero(const Variant &valor)
{
    int64_t inteiro;
    // A double holds whole numbers exactly only up to 2^53, so integers, and texts that read as
    // one, are written without passing through it.
    if (valor.Kind() == Variant::Inteiro || (valor.Kind() == Variant::Texto && TryStrToInt(valor.AsString(), inteiro)))
        return QString::number(valor.AsInteger());
    const double numero = valor.AsFloat();
    if (std::fabs(numero) < 0x1p53 && numero == std::trunc(numero))
        return QString::number(int64_t(numero));
    // Firebird compares an amount with all decimals of an exact literal and overflows; with an exponent it is a double.
    const QString texto = NumeroParaTexto(numero);
    // The length counts the point too, so seven decimals are the first to get the exponent:
    // 0.123456 stays, 0.1234567 becomes 0.1234567e0.
    const qsizetype ponto = texto.indexOf(u'.');
    return ponto >= 0 && texto.size() - ponto > 7 ? texto + "e0" : texto;
}

/// Behind a minus of the statement, that of the number would begin a comment.
QString Afastar(const QString &numero) { return numero.startsWith('-') ? ' ' + numero : numero; }

QString Hora(TDateTime data)
{
    int hora, minuto, segundo, milesimo;
    DecodeTime(data, hora, minuto, segundo, milesimo);
    // The part of a second in ten-thousandths, which is why the format has four digits.
    const int fracao = int(data.Hora().Partes() % 10'000);
    return QString::asprintf(fracao ? "%02d:%02d:%02d.%04d" : "%02d:%02d:%02d", hora, minuto, segundo, fracao);
}

QString Data(TDateTime data, TnFieldType tipo)
{
    // Comes before the test for an empty date, so that an empty value wanted as a time still gives
    // a TIME literal.
    if (tipo == ftTime)
        return "TIME '" + Hora(data) + u'\'';
    if (data.Vazia())
        return Nulo();
    int ano, mes, dia;
    DecodeDate(data, ano, mes, dia);
    const QString texto = QString::asprintf("%04d-%02d-%02d", ano, mes, dia);
    return tipo == ftDate ? "DATE '" + texto + u'\'' : "TIMESTAMP '" + texto + u' ' + Hora(data) + u'\'';
}

TnFieldType TipoDe(const Variant &valor)
{
    switch (valor.Kind()) {
    case Variant::Logico: return ftBoolean;
    case Variant::Inteiro:
    case Variant::Real: return ftFloat;
    case Variant::Data: {
        const TDateTime data = valor.AsDateTime();
        // No time of day makes it a date, no day makes it a time, and both together a timestamp.
        return data.Hora().Vazia() ? ftDate : data.Trunc() == 0 ? ftTime : ftTimeStamp;
    }
    case Variant::Binario: return ftBlob;
    default: return ftString;
    }
}

}

QString ValorParaSQL(const Variant &valor, TnFieldType tipo)
{
    // Each item goes through the whole function; without a given type, each one settles its own.
    if (valor.Kind() == Variant::Lista) {
        QStringList literais;
        for (const Variant &item : valor.AsList())
            literais << ValorParaSQL(item, tipo);
        return literais.join(", ");
    }
    if (tipo == ftUnknown)
        tipo = TipoDe(valor);
    // Relies on the order of TnFieldType: numbers, yes/no and dates stand before ftString. A blank
    // text is missing for those, but stays a text for ftString and ftMemo.
    if (valor.IsNull() || (tipo < ftString && valor.Kind() == Variant::Texto && valor.AsString().trimmed().isEmpty()))
        return Nulo();
    switch (tipo) {
    case ftSmallint:
    case ftInteger:
    case ftLargeint: return Afastar(QString::number(valor.AsInteger()));
    case ftFMTBcd:
    case ftFloat: return Afastar(Numero(valor));
    case ftBoolean: return valor.AsBoolean() ? "1" : "0";
    case ftDate:
    case ftTime:
    case ftTimeStamp: return Data(valor.AsDateTime(), tipo);
    case ftBlob: return "X'" + QString::fromLatin1(valor.AsBytes().toHex()) + u'\'';
    case ftString:
    case ftMemo:
    case ftUnknown: break;
    }
    return Entre(valor.AsString());
}

QString ValorParaSQL(const QString &coluna, const QString &operador, const Variant &valor, TnFieldType tipo)
{
    const QString literal = ValorParaSQL(valor, tipo);
    // The text NULL arrives here in quotes, so it isn't taken for a missing value.
    if (literal == Nulo() && operador == "=")
        return coluna + " is null";
    if (literal == Nulo() && operador == "<>")
        return coluna + " is not null";
    return coluna + u' ' + operador + u' ' + literal;
}

QString SqlNoGrupo(const QString &classificacao, const QString &grupo)
{
    return QString("(%1 = %2 or %1 like %2 || '.%')").arg(classificacao, grupo);
}

QString FiltroDoGrupo(const QString &classificacao, QString grupo)
{
    // "1.2." becomes "1.2", which then finds 1.2 itself and 1.2.5, but not 1.20.
    while (grupo.endsWith(u'.'))
        grupo.chop(1);
    return u'(' + ValorParaSQL(classificacao, "=", grupo) + " or " + ValorParaSQL(classificacao, "like", grupo + ".%") + u')';
}
