#pragma once
#include "nXmlRegras_U.h"
#include <map>

namespace nXmlLeitor_U {

using nXmlConversores_U::Currency;
using nXmlConversores_U::InConversor;
using nXmlRegras_U::TnRegraPtr;

/// The rules of one type by their names, in which upper and lower case differ. A name that is taken raises, and keeps its rule.
template <class T> class TnXmlLeitorMapTipo {
public:
    using TnLeitura = std::function<bool(const IXMLNode &, T &)>;

    /// The default converter is asked for whenever a rule needs it.
    explicit TnXmlLeitorMapTipo(std::function<InConversor<T>()> conversorPadrao) : conversorPadrao(std::move(conversorPadrao)) {}

    void Map(const QString &nome, const QString &xpath) { Map(nome, xpath, conversorPadrao()); }
    void Map(const QString &nome, const QString &xpath, InConversor<T> conversor)
    {
        Map(nome, std::make_shared<nXmlRegras_U::TnRegraConvXPath<T>>(xpath, std::move(conversor)));
    }
    void Map(const QString &nome, const QString &xpath, std::function<T(const QString &)> conversor)
    {
        Map(nome, std::make_shared<nXmlRegras_U::TnRegraConvXPath<T>>(xpath, std::move(conversor)));
    }
    void Map(const QString &nome, TnLeitura leitura) { Map(nome, std::make_shared<TnRegraDaFuncao>(std::move(leitura))); }
    void Map(const QString &nome, TnRegraPtr<T> regra)
    {
        if (!regras.try_emplace(nome, std::move(regra)).second)
            throw Exception(QString("O campo \"%1\" já tem uma regra.").arg(nome));
    }

    /// Nothing for a name that has none.
    TnRegraPtr<T> Regra(const QString &nome) const { return regras.contains(nome) ? regras.at(nome) : nullptr; }

private:
    struct TnRegraDaFuncao : nXmlRegras_U::TnRegra<T> {
        explicit TnRegraDaFuncao(TnLeitura leitura) : Leitura(std::move(leitura)) {}
        bool GetValor(const IXMLNode &no, T &valor) const override { return Leitura(no, valor); }
        TnLeitura Leitura;
    };
    std::function<InConversor<T>()> conversorPadrao;
    std::map<QString, TnRegraPtr<T>> regras;
};

/// Named rules of all types. By default values are read as XML Schema writes them.
class TnXmlLeitorMap {
public:
    TnXmlLeitorMap() = default;
    TnXmlLeitorMap(const TnXmlLeitorMap &) = delete;
    virtual ~TnXmlLeitorMap() = default;

    TnXmlLeitorMapTipo<int64_t> MapInteger{[this] { return GetConversorPadraoInteger(); }};
    TnXmlLeitorMapTipo<double> MapDouble{[this] { return GetConversorPadraoDouble(); }};
    TnXmlLeitorMapTipo<QString> MapString{[this] { return GetConversorPadraoString(); }};
    TnXmlLeitorMapTipo<bool> MapBoolean{[this] { return GetConversorPadraoBoolean(); }};
    TnXmlLeitorMapTipo<Currency> MapCurrency{[this] { return GetConversorPadraoCurrency(); }};
    TnXmlLeitorMapTipo<TDateTime> MapDateTime{[this] { return GetConversorPadraoDateTime(); }};

    /// Reads nothing: the map has no place for values. Callers ask its rules.
    bool Ler(const IXMLNode & /*no*/, const QString & /*xpathItems*/) const { return false; }

protected:
    virtual InConversor<int64_t> GetConversorPadraoInteger() const;
    virtual InConversor<double> GetConversorPadraoDouble() const;
    virtual InConversor<QString> GetConversorPadraoString() const;
    virtual InConversor<bool> GetConversorPadraoBoolean() const;
    virtual InConversor<Currency> GetConversorPadraoCurrency() const;
    virtual InConversor<TDateTime> GetConversorPadraoDateTime() const;
};

}
