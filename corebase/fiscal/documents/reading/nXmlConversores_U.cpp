/*
 * Turns the texts of documents into numbers, amounts, flags and dates. Several numeric converters
 * reduce the text to its digits, and ComCentavos puts the point back before the last two. All date
 * converters but TnConversorDateTimePadrao end in LerData, which answers nothing for a text that
 * doesn't fit separator, order and calendar. Some rearrange their text for it first; then they
 * either raise through Exigir or settle for an empty date.
 */
#include "nXmlConversores_U.h"
#include "nDateUtil.h"
#include "nLogDebug.h"
#include "nUtil.h"
#include "nUtilInscr.h"
#include "nUtilMunicipio_U.h"
#include "nXmlUtils_U.h"
#include <QRegularExpression>

using nXmlUtils_U::TnUtils;

namespace nXmlConversores_U {
namespace {

constexpr int CasasDaMoeda = 4;

// Padding to three places keeps a digit before the point: "5" becomes "005" and so 0.05, "12345"
// becomes 123.45.
double ComCentavos(const QString &digitos)
{
    QString numero = PreencherEsquerda(digitos, 3);
    return TnUtils::StrToFloatComSep(numero.insert(numero.size() - 2, '.'), '.');
}

std::optional<TDateTime> LerHora(QString texto, QChar separador)
{
    // Every part after the hour is optional, but each needs the one before it. Digits of the
    // fraction beyond the third are matched and dropped.
    static const QRegularExpression forma(R"(^([01]?\d|2[0-3])(?::([0-5]?\d)(?::([0-5]?\d)(?:[.,](\d{1,3})\d*)?)?)?$)");
    const auto partes = forma.match(texto.replace(separador, ':'));
    if (!partes.hasMatch())
        return {};
    // Parts that are missing are captured as empty texts, which toInt reads as 0. The fraction is
    // filled up on the right because it counts in milliseconds: ".5" is 500, not 5.
    return EncodeTime(partes.captured(1).toInt(), partes.captured(2).toInt(), partes.captured(3).toInt(),
                      PreencherDireita(partes.captured(4), 3, '0').toInt());
}

/// The letters of day, month and year as the mask has them: "ymd".
QString OrdemDaData(const QString &mascara)
{
    // Only the first occurrence of a letter counts, so the minutes in "dd/mm/yyyy hh:mm:ss" don't
    // disturb the order "dmy".
    QString ordem;
    for (const QChar letra : mascara.toLower())
        if (QString("dmy").contains(letra) && !ordem.contains(letra))
            ordem += letra;
    // The first letter decides where the mask is that of a month.
    return ordem.size() == 3 ? ordem : ordem.startsWith('y') ? "ymd" : "dmy";
}

std::optional<TDateTime> LerData(const QString &texto, const TFormatSettings &formato = {})
{
    // The \2 demands the same separator in both places, so "17/05-2023" is refused.
    static const QRegularExpression forma(R"(^(\d{1,4})(\D)(\d{1,4})\2(\d{1,4})(?: +(.+))?$)");
    const auto partes = forma.match(Trim(texto));
    if (!partes.hasMatch() || partes.captured(2) != formato.DateSeparator)
        return {};
    const QString ordem = OrdemDaData(formato.ShortDateFormat);
    const QStringList numeros{partes.captured(1), partes.captured(3), partes.captured(4)};
    const QString dia = numeros[ordem.indexOf('d')], mes = numeros[ordem.indexOf('m')], ano = numeros[ordem.indexOf('y')];
    // Years of two digits up to 49 belong to 2000 and the others to 1900: "49" is 2049, "50" is
    // 1950.
    const int seculo = ano.size() == 4 ? 0 : ano.toInt() < 50 ? 2000 : 1900;
    // A missing time adds nothing to the date, but one that is there and can't be read makes the
    // whole text fail below.
    const auto hora = partes.hasCaptured(5) ? LerHora(partes.captured(5), formato.TimeSeparator) : TDateTime();
    TDateTime data;
    // The odd lengths refused here are years of one or three digits. TryEncodeDate comes last and
    // fills the date only once the lengths and the time have passed.
    if (dia.size() > 2 || mes.size() > 2 || ano.size() % 2 || !hora || !TryEncodeDate(seculo + ano.toInt(), mes.toInt(), dia.toInt(), data))
        return {};
    return TDateTime::DePartes(data.Partes() + hora->Partes());
}

TDateTime Exigir(const std::optional<TDateTime> &data, const QString &texto)
{
    if (!data)
        throw EConvertError(QString("\"%1\" não é uma data válida.").arg(texto));
    return *data;
}

}

QString TnConversorStringSomenteDigitos::Converter(const QString &valor) const { return LimparStrToInteger(valor); }
QString TnConversorCEPComMascara::Converter(const QString &valor) const { return FormatarMascaraCepStr(LimparStrToInteger(valor)); }

QString TnConversorNomeMunicipioPorCodigo::Converter(const QString &valor) const
{
    // State first, then town; further parts are ignored. The search has to precede GetValorCampo,
    // which reads from the town found.
    const QStringList partes = StrToStrArray(valor, "@");
    if (partes.size() < 2)
        return valor;
    auto &municipios = nUtilMunicipio_U::ControleMunicipio();
    return municipios.EncontrarMunicipioSiglaEstadoNomeMunic(partes[0], partes[1]) ? municipios.GetValorCampo("CODIGORAIS").AsString()
                                                                                   : QString();
}

int64_t TnConversorIntegerPadrao::Converter(const QString &valor) const
{
    bool lido = false;
    const int64_t numero = valor.toLongLong(&lido);
    if (!lido)
        throw EConvertError(QString("\"%1\" não é um número inteiro válido.").arg(valor));
    return numero;
}

int64_t TnConversorIntegerComMaxDigitos::Converter(const QString &valor) const
{
    bool lido = false;
    // Told 5, it keeps 4 characters: "123456" gives 3456, and "abc" gives 4.
    const int64_t numero = valor.right(digitos).toLongLong(&lido);
    return lido ? numero : digitos;
}

double TnConversorDoublePadrao::Converter(const QString &valor) const
{
    if (separador.isNull())
        return ComCentavos(LimparStrToInteger(valor));
    // The zero in front makes an empty text 0 and ".5" 0.5; the one added behind completes "12."
    // to "12.0". With a comma as separator, "1.234,56" loses its point and gives 1234.56.
    QString numero = '0' + TnUtils::ExtractNumbers(valor, {separador});
    if (numero.endsWith(separador))
        numero += '0';
    return TnUtils::StrToFloatComSep(numero, separador);
}

double TnConversorPercentDecimal::Converter(const QString &valor) const
{
    const double numero = TnConversorDoublePadrao::Converter(valor);
    // 0.05 becomes 5 and 1 becomes 100, while 1.5 stays. Rounding removes the noise of the
    // product, as 0.07 * 100 is slightly more than 7 in binary.
    return numero <= 1 ? RoundValor(numero * 100, 12) : numero;
}

// No number is built, so length doesn't matter: "0,00" leaves nothing and is false, "0,01" leaves
// "1".
bool TnConversorBooleanMaiorQueZero::Converter(const QString &valor) const { return !LimparStrToInteger(valor).remove('0').isEmpty(); }

Currency TnConversorValorMoedaPadrao::Converter(const QString &valor) const
{
    QString texto = Trim(valor);
    const qsizetype posicao = separador.isEmpty() ? -1 : texto.indexOf(separador);
    // Brings the text to two decimals before the separator is lost: "12" becomes "1200", and
    // "12.5" becomes "12.50" where the point separates.
    if (posicao < 0)
        texto += "00";
    else if (texto.size() - posicao - separador.size() == 1)
        texto += '0';
    const QString digitos = TnUtils::ExtractNumbers(texto);
    // One or two digits are taken as whole units: "12." is 12, and a blank text, by now "00", is
    // 0.
    return digitos.size() < 3 ? digitos.toInt() : ComCentavos(digitos);
}

Currency TnConversorValorMoedaPadrao3::Converter(const QString &valor) const
{
    // Must come before separador[0], which needs a first character.
    if (separador.isEmpty())
        throw EConvertError("O conversor de valores não tem separador.");
    // "SS" becomes a null separator, which sends TnConversorDoublePadrao to ComCentavos. Otherwise
    // only the first character counts, and "1.23456" read with a point is rounded to 1.2346.
    return RoundValor(TnConversorDoublePadrao(separador == "SS" ? QChar() : separador[0]).Converter(valor), CasasDaMoeda);
}

Currency TnConversorValorMoedaPadraoTruncarDuasCasas::Converter(const QString &valor) const
{
    // Cuts instead of rounding, and drops the sign: "-12.349" gives 12.34.
    return TruncateValor(std::abs(TnUtils::StrToFloatComSep(QString(valor).replace('.', ','), ',')), 2);
}

Currency TnConversorDecimalemValor::Converter(const QString &valor) const
{
    // Padding keeps the comma's position from falling before the start of a short text. With two
    // places "12345" becomes "123,45".
    QString numero = PreencherEsquerda(valor, casas);
    return RoundValor(StrToFloatDef(numero.insert(numero.size() - casas, ',')), CasasDaMoeda);
}

TDateTime TnConversorDateTimePadrao::Converter(const QString &valor) const { return nStrToDateFmt(mascara, valor); }
TDateTime TnConversorDateTimeComFormatSettings::Converter(const QString &valor) const { return Exigir(LerData(valor, formato), valor); }

TDateTime TnConversorDateDDMMYYYYBarra::Converter(const QString &valor) const
{
    // The time is cut off before LerData sees it, so a malformed one can't cost the date.
    return LerData(PegarAnteriorToken(Trim(valor), " ")).value_or(TDateTime());
}

TDateTime TnConversorDateYYYYMMDD::Converter(const QString &valor) const
{
    // "20230517" becomes "17/05/2023", the default form of LerData. What follows the eighth
    // character is ignored; a shorter text leaves a part empty and raises.
    return Exigir(LerData(valor.mid(6, 2) + '/' + valor.mid(4, 2) + '/' + valor.left(4)), valor);
}

TDateTime TnConversorDateAbrasf::Converter(const QString &valor) const
{
    // The zone is split like the rest and lands behind the sixth part, where nobody reads it. A
    // point doesn't split, so "30.123" stays whole and LerHora reads its fraction.
    static const QRegularExpression separadores("[-:T +Z]");
    const QStringList partes = valor.split(separadores);
    QString texto = partes.value(2) + '/' + partes.value(1) + '/' + partes.value(0);
    if (partes.size() > 3)
        texto += ' ' + partes[3] + ':' + partes.value(4) + ':' + partes.value(5);
    return Exigir(LerData(texto), valor);
}

TDateTime TnConversorDateComMascara2::Converter(const QString &valor) const
{
    const TDateTime data = ParseData(valor);
    LogDebug("fim");
    return data;
}

// Tries the text as it is, then as a month completed by day 01. Each attempt is logged, and the
// first that gives a date wins.
TDateTime TnConversorDateComMascara2::ParseData(QString valor) const
{
    // The separator starts as null, which further down means that the mask has none.
    TFormatSettings formato{mascara, {}};
    const auto tentar = [&](const char *passo, const QString &texto) {
        const TDateTime data = LerData(texto, formato).value_or(TDateTime());
        LogDebugV({"nfselayout", passo, QString(formato.DateSeparator), texto, data});
        return data;
    };
    LogDebugV({"nfselayout", "#1", mascara, valor});
    // The search doesn't stop at a hit, so with several separators in the mask the last of this
    // list applies.
    for (const char separador : {'.', '/', '-'})
        if (mascara.contains(separador))
            formato.DateSeparator = separador;
    if (formato.DateSeparator.isNull()) {
        if (valor.size() != 8 || (mascara != "ddmmyyyy" && mascara != "yyyymmdd"))
            return {};
        const int primeiro = mascara == "ddmmyyyy" ? 2 : 4;
        // The later position is filled first so that the earlier one stays valid: "17052023"
        // becomes "17-05-2023".
        valor.insert(primeiro + 2, '-').insert(primeiro, '-');
        formato.DateSeparator = '-';
        LogDebugV({"nfselayout", "#1.2", valor});
    }
    if (const TDateTime data = tentar("#2", valor))
        return data;
    // Step 3 serves masks with the year first, "2023-05" becoming "2023-05-01"; step 4 serves the
    // others, "05/2023" becoming "01/05/2023". Attempts whose separator isn't the mask's are
    // refused by LerData. The blank, trimmed away in step 3, completes a text that already ends in
    // its separator.
    for (const QString separador : {".", "/", "-", " "}) {
        if (const TDateTime data = tentar("#3", valor + Trim(separador) + "01"))
            return data;
        if (const TDateTime data = tentar("#4", "01" + separador + valor))
            return data;
    }
    return {};
}

int AdicionarStringArray(QStringList &lista, const QString &texto)
{
    lista << texto;
    return int(lista.size()) - 1;
}

}
