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
    valor = RoundValor(soma, 4);
    return true;
}

bool TnRegraCalcularPercent::GetValor(const IXMLNode &no, double &valor) const
{
    double parte = 0, todo = 0;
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
    valor = RoundValor(taxa * todo / 100, 4);
    return true;
}

static InConversor<bool> MaiorQueZero(QChar separador, int inverter)
{
    return std::make_shared<TnConversorBooleanValorMaiorZero>(std::make_shared<TnConversorDoublePadrao>(separador), inverter);
}

TnRegraBooleanValorMaiorZero::TnRegraBooleanValorMaiorZero(const QString &xpath, QChar separador)
    : TnRegraConvXPath(xpath, MaiorQueZero(separador, 0))
{}
TnRegraBooleanValorIgualZero::TnRegraBooleanValorIgualZero(const QString &xpath, QChar separador)
    : TnRegraConvXPath(xpath, MaiorQueZero(separador, 1))
{}

bool TnRegraBooleanExisteXPath::GetValor(const IXMLNode &no, bool &valor) const
{
    valor = bool(no.SelectNode(xpath));
    return valor != inverter;
}

std::optional<QString> CampoDaLinha(QString linha, const QString &separador, int campo)
{
    if (linha.startsWith('"'))
        linha.remove(0, 1);
    if (linha.endsWith('"'))
        linha.chop(1);
    const QStringList campos = linha.replace('"' + separador, separador).replace(separador + '"', separador).split(separador);
    return campo >= 0 && campo < campos.size() ? std::optional(campos[campo]) : std::nullopt;
}

TnRegraTxtCsvString::TnRegraTxtCsvString(const QString &separador, int campo, std::optional<int> linhaFixa)
    : TnRegraTxtCsvPadrao(separador, campo, std::make_shared<TnConversorString>(), linhaFixa)
{}
TnRegraTxtPosString::TnRegraTxtPosString(int posIni, int tamanho, std::optional<int> linhaFixa)
    : TnRegraTxtPos(posIni, tamanho, std::make_shared<TnConversorString>(), linhaFixa)
{}

}
