/*
 * Carries out the rules that combine, compare or cut values. XML rules fetch a text by its path
 * and pass it to a converter; those for amounts and percentages calculate with the results. For
 * lines of text, TnRegraTxtCsvPadrao calls CampoDaLinha to cut out a field before the converter
 * sees it.
 */
#include "nXmlRegras_U.h"
#include "nUtil.h"

using namespace nXmlConversores_U;

namespace nXmlRegras_U {

TnRegraSoma &TnRegraSoma::AddXPathCampo(const QString &xpath)
{
    xpaths << xpath;
    return *this;
}

Currency TnRegraSoma::CalcularValor(const IXMLNode &no, const QString &xpath) const
{
    // Has to start at 0, because GetValor leaves it alone when the path finds nothing; a missing
    // field thus adds nothing.
    Currency valor = 0;
    TnRegraConvXPath<Currency>(xpath, conversor).GetValor(no, valor);
    return valor;
}

bool TnRegraSoma::GetValor(const IXMLNode &no, Currency &valor) const
{
    if (xpaths.isEmpty())
        return false;
    Currency soma = 0;
    for (const QString &xpath : xpaths)
        soma += CalcularValor(no, xpath);
    // Rounding clears the binary noise of adding doubles, such as that of 0.1 + 0.2.
    valor = RoundValor(soma, 4);
    return true;
}

bool TnRegraCalcularPercent::GetValor(const IXMLNode &no, double &valor) const
{
    double parte = 0, todo = 0;
    // The caller's value is written only after both fields are found and the divisor isn't 0: 5 of
    // 200 gives 2.5.
    if (!dividendo.GetValor(no, parte) || !divisor.GetValor(no, todo) || todo == 0)
        return false;
    valor = parte / todo * 100;
    return true;
}

bool TnRegraAplicarPercent::GetValor(const IXMLNode &no, Currency &valor) const
{
    double todo = 0, taxa = 0;
    if (!base.GetValor(no, todo) || !percent.GetValor(no, taxa))
        return false;
    // The rate counts in per cent: 5 on 200 gives 10.
    valor = RoundValor(taxa * todo / 100, 4);
    return true;
}

// With 1 the answer is inverted to "not above zero". As the number converter drops signs, that
// means equal to zero.
static InConversor<bool> MaiorQueZero(QChar separador, int inverter)
{
    return std::make_shared<TnConversorBooleanValorMaiorZero>(std::make_shared<TnConversorDoublePadrao>(separador), inverter);
}

TnRegraBooleanValorMaiorZero::TnRegraBooleanValorMaiorZero(const QString &xpath, QChar separador)
    : TnRegraConvXPath(xpath, MaiorQueZero(separador, 0))
{}
// A missing node gives no value, not true.
TnRegraBooleanValorIgualZero::TnRegraBooleanValorIgualZero(const QString &xpath, QChar separador)
    : TnRegraConvXPath(xpath, MaiorQueZero(separador, 1))
{}

bool TnRegraBooleanExisteXPath::GetValor(const IXMLNode &no, bool &valor) const
{
    valor = bool(no.SelectNode(xpath));
    return valor != inverter;
}

/// The quote that ends a field which began with one: before a separator or the line's end. "" is a quote of the text.
static qsizetype FimDasAspas(const QString &linha, const QString &separador, qsizetype de)
{
    // The search starts behind the opening quote. A single quote with other text after it belongs
    // to the field, and the search goes on.
    for (qsizetype i = linha.indexOf('"', de); i >= 0; i = linha.indexOf('"', i + 1)) {
        if (linha.mid(i + 1, 1) == "\"") {
            ++i;
            continue;
        }
        if (i + 1 == linha.size() || linha.mid(i + 1, separador.size()) == separador)
            return i;
    }
    return -1;
}

std::optional<QString> CampoDaLinha(const QString &linha, const QString &separador, int campo)
{
    // Here "a;b;c" in one pair of quotes counts as three fields. Without the pair no quote is
    // left, so the call repeats only once.
    if (linha.size() > 1 && linha.startsWith('"') && linha.endsWith('"') && linha.count('"') == 2) // around the whole line
        return CampoDaLinha(linha.mid(1, linha.size() - 2), separador, campo);
    for (qsizetype inicio = 0; campo >= 0; --campo) {
        const bool comAspas = linha.mid(inicio, 1) == "\"";
        // The separator is sought from the closing quote on, which skips those inside: in "a;b";c
        // the first field is a;b.
        const qsizetype aspas = comAspas ? FimDasAspas(linha, separador, inicio + 1) : -1,
                        fim = separador.isEmpty() ? -1 : linha.indexOf(separador, std::max(aspas, inicio));
        if (campo == 0) {
            if (aspas >= 0)
                return linha.mid(inicio + 1, aspas - inicio - 1).replace("\"\"", "\"");
            // An opening quote that is never closed is dropped, and the field ends at the next
            // separator or with the line.
            QString texto = linha.mid(inicio + comAspas, fim < 0 ? -1 : fim - inicio - comAspas);
            if (texto.endsWith('"'))
                texto.chop(1);
            return texto;
        }
        // No separator follows, so the wanted field lies beyond the last. A line ending in a
        // separator still has an empty field behind it.
        if (fim < 0)
            break;
        inicio = fim + separador.size();
    }
    return {};
}

TnRegraTxtCsvString::TnRegraTxtCsvString(const QString &separador, int campo, std::optional<int> linhaFixa)
    : TnRegraTxtCsvPadrao(separador, campo, std::make_shared<TnConversorString>(), linhaFixa)
{}
TnRegraTxtPosString::TnRegraTxtPosString(int posIni, int tamanho, std::optional<int> linhaFixa)
    : TnRegraTxtPos(posIni, tamanho, std::make_shared<TnConversorString>(), linhaFixa)
{}

}
