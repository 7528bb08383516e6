#pragma once
#include "nXmlConversores_U.h"
#include "nXmlUtils_U.h"
#include <optional>

// A rule knows where a value lies in a document and how it is read. GetValor answers whether it is there; when it isn't, the
// caller's value stays as it is. What a converter raises goes on to the caller.
namespace nXmlRegras_U {

using nXmlConversores_U::Currency;
using nXmlConversores_U::InConversor;

class TnRegraException : public Exception {
public:
    using Exception::Exception;
};

template <class Fonte, class T> class TnRegraBase {
public:
    virtual ~TnRegraBase() = default;
    /// The index says which of the source's notes is meant, from 0.
    virtual bool GetValor(const Fonte &fonte, int indice, T &valor) const = 0;
};

// ---- XML: the source is the note's own node, and paths start there

template <class T> class TnRegra : public TnRegraBase<IXMLNode, T> {
public:
    virtual bool GetValor(const IXMLNode &no, T &valor) const = 0;
    bool GetValor(const IXMLNode &no, int, T &valor) const final { return GetValor(no, valor); }
};
template <class T> using TnRegraPtr = std::shared_ptr<const TnRegra<T>>;

/// The text of the first node, trimmed.
class TnRegraXPath : public TnRegra<QString> {
public:
    explicit TnRegraXPath(QString xpath) : xpath(std::move(xpath)) {}
    bool GetValor(const IXMLNode &no, QString &valor) const override { return nXmlUtils_U::TnXmlUtils::TrySelectNode(no, xpath, valor); }

private:
    QString xpath;
};

template <class T> class TnRegraConv : public TnRegra<T> {
public:
    TnRegraConv(TnRegraPtr<QString> regra, InConversor<T> conversor) : regra(std::move(regra)), conversor(std::move(conversor)) {}
    bool GetValor(const IXMLNode &no, T &valor) const override
    {
        QString texto;
        if (!regra->GetValor(no, texto))
            return false;
        valor = conversor->Converter(texto);
        return true;
    }

private:
    TnRegraPtr<QString> regra;
    InConversor<T> conversor;
};

template <class T> class TnRegraConvXPath : public TnRegraConv<T> {
public:
    TnRegraConvXPath(const QString &xpath, InConversor<T> conversor)
        : TnRegraConv<T>(std::make_shared<TnRegraXPath>(xpath), std::move(conversor))
    {}
    TnRegraConvXPath(const QString &xpath, std::function<T(const QString &)> funcao)
        : TnRegraConvXPath(xpath, std::make_shared<nXmlConversores_U::TnConversorDelegate<T>>(std::move(funcao)))
    {}
};

/// The sum of several fields, of which any may be missing. It has no value only while no field is named.
class TnRegraSoma : public TnRegra<Currency> {
public:
    explicit TnRegraSoma(InConversor<Currency> conversor) : conversor(std::move(conversor)) {}
    TnRegraSoma &AddXPathCampo(const QString &xpath);
    Currency CalcularValor(const IXMLNode &no, const QString &xpath) const;
    bool GetValor(const IXMLNode &no, Currency &valor) const override;

private:
    QStringList xpaths;
    InConversor<Currency> conversor;
};

/// One field in per cent of another; no value when that is 0.
class TnRegraCalcularPercent : public TnRegra<double> {
public:
    TnRegraCalcularPercent(const QString &xpathDividendo, const QString &xpathDivisor, const InConversor<double> &conversor)
        : dividendo(xpathDividendo, conversor), divisor(xpathDivisor, conversor)
    {}
    bool GetValor(const IXMLNode &no, double &valor) const override;

private:
    TnRegraConvXPath<double> dividendo, divisor;
};

class TnRegraAplicarPercent : public TnRegra<Currency> {
public:
    TnRegraAplicarPercent(const QString &xpathBase, const QString &xpathPercent, const InConversor<double> &conversor)
        : base(xpathBase, conversor), percent(xpathPercent, conversor)
    {}
    bool GetValor(const IXMLNode &no, Currency &valor) const override;

private:
    TnRegraConvXPath<double> base, percent;
};

struct TnRegraBooleanValorMaiorZero : TnRegraConvXPath<bool> {
    TnRegraBooleanValorMaiorZero(const QString &xpath, QChar separador);
};
struct TnRegraBooleanValorIgualZero : TnRegraConvXPath<bool> {
    TnRegraBooleanValorIgualZero(const QString &xpath, QChar separador);
};

/// Always writes whether the path finds something. Its answer is the same, or on request the opposite.
class TnRegraBooleanExisteXPath : public TnRegra<bool> {
public:
    explicit TnRegraBooleanExisteXPath(QString xpath, bool inverterRetorno = false) : xpath(std::move(xpath)), inverter(inverterRetorno) {}
    bool GetValor(const IXMLNode &no, bool &valor) const override;

private:
    QString xpath;
    bool inverter;
};
/// At any depth.
struct TnRegraBooleanExisteTag : TnRegraBooleanExisteXPath {
    explicit TnRegraBooleanExisteTag(const QString &nomeTag) : TnRegraBooleanExisteXPath(nXmlUtils_U::TnXmlUtils::X({nomeTag})) {}
};

// ---- texts: the source is all lines of the file

/// Reads from the note's line, or always from one line, such as the header. An empty line has no value.
template <class T> class TnRegraTxt : public TnRegraBase<QStringList, T> {
public:
    bool GetValor(const QStringList &linhas, int indice, T &valor) const override
    {
        const QString linha = linhas.value(linhaFixa.value_or(indice));
        const std::optional<QString> texto = linha.isEmpty() ? std::nullopt : Recortar(linha);
        if (texto)
            valor = conversor->Converter(*texto);
        return texto.has_value();
    }

protected:
    TnRegraTxt(InConversor<T> conversor, std::optional<int> linhaFixa) : conversor(std::move(conversor)), linhaFixa(linhaFixa) {}
    virtual std::optional<QString> Recortar(const QString &linha) const = 0;

private:
    InConversor<T> conversor;
    std::optional<int> linhaFixa;
};

/// From 0, without the quotes around it, in which a separator is text; nothing beyond the last one.
std::optional<QString> CampoDaLinha(const QString &linha, const QString &separador, int campo);

template <class T> class TnRegraTxtCsvPadrao : public TnRegraTxt<T> {
public:
    TnRegraTxtCsvPadrao(QString separador, int campo, InConversor<T> conversor, std::optional<int> linhaFixa = {})
        : TnRegraTxt<T>(std::move(conversor), linhaFixa), separador(std::move(separador)), campo(campo)
    {}

private:
    std::optional<QString> Recortar(const QString &linha) const override { return CampoDaLinha(linha, separador, campo); }
    QString separador;
    int campo;
};
struct TnRegraTxtCsvString : TnRegraTxtCsvPadrao<QString> {
    TnRegraTxtCsvString(const QString &separador, int campo, std::optional<int> linhaFixa = {});
};

/// Positions count from 1; a short line gives what it has.
template <class T> class TnRegraTxtPos : public TnRegraTxt<T> {
public:
    TnRegraTxtPos(int posIni, int tamanho, InConversor<T> conversor, std::optional<int> linhaFixa = {})
        : TnRegraTxt<T>(std::move(conversor), linhaFixa), posIni(posIni), tamanho(tamanho)
    {}

private:
    std::optional<QString> Recortar(const QString &linha) const override { return linha.mid(posIni - 1, tamanho); }
    int posIni, tamanho;
};
struct TnRegraTxtPosString : TnRegraTxtPos<QString> {
    TnRegraTxtPosString(int posIni, int tamanho, std::optional<int> linhaFixa = {});
};

}
