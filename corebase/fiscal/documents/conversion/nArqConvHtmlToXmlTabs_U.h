#pragma once
#include "nNomeDaClasse.h"
#include <QStringList>
#include <functional>
#include <optional>
#include <vector>

namespace nArqConvHtmlToXmlTabs_U {

/// Tells what stands between pairs of tags, in any letter case and in the order of the page.
class TJvHTMLParser {
public:
    std::function<void(const QString &chave, const QString &resultado, const QString &linhaOriginal)> OnKeyFound;

    void ClearConditions() { condicoes.clear(); }
    void AddCondition(const QString &chave, const QString &tagInicial, const QString &tagFinal)
    {
        condicoes.push_back({chave, tagInicial, tagFinal});
    }
    void AnalyseString(const QString &html) const;

private:
    struct TnCondicao {
        QString Chave, Inicio, Fim;
    };
    std::vector<TnCondicao> condicoes;
};

/// Base of converters that go through the labels and values of a portal's page. They are made by Create<T>().
class TnArqConvHtmlToXmlTabs {
public:
    template <std::derived_from<TnArqConvHtmlToXmlTabs> T> static std::unique_ptr<T> Create()
    {
        auto conversor = std::make_unique<T>();
        static_cast<TnArqConvHtmlToXmlTabs &>(*conversor).Preparar();
        return conversor;
    }
    /// Writes the labels that weren't handled to a temporary file named after the class. It raises where the destructor, which does
    /// it otherwise, can only log.
    void Destroy();
    virtual ~TnArqConvHtmlToXmlTabs();

    TJvHTMLParser JvHTMLParser;
    QString LabelAtual;

    /// Without tags they are "<alias>" and "</alias>".
    void AdicionarCondicao(const QString &alias, const QString &tagInicial = {}, const QString &tagFinal = {});
    /// Only in the maker's own installation.
    void RegistrarLblNaoImplementado(const QString &grupo, const QString &label);

    /// "Data de Emissão" → "DATAEMISSAO"
    static QString PrepararLabel(const QString &label);
    static QString LimparPreposicaoLabel(QString label);
    /// Without its first tag.
    static QString PegarInfoTags(const QString &texto);

    /// Of "3106200 - Belo Horizonte - MG", with or without the code.
    static QString GetNomeMunicipio(const QString &texto);
    static bool TemCodigoRaisNaPrimeiraPosicaoArray(const QString &parte);
    static bool NomeDoMunicipioTemHifen(int partes, bool temCodigo) { return partes > (temCodigo ? 3 : 2); }
    static QString MontarNomeMunicipioComHifen(const QString &primeira, const QString &segunda);

    // "1.234,56" or "5,00 %"; 0 for what is no number.
    static double ValorToFloat(QString texto);
    static double ValorToCurrency(const QString &texto);

protected:
    TnArqConvHtmlToXmlTabs() = default;
    TnArqConvHtmlToXmlTabs(const TnArqConvHtmlToXmlTabs &) = delete;

    // Create calls the first two, in this order.
    virtual void AdicionarCondicoes() = 0;
    virtual void Inicializar() = 0;
    virtual void AoEncontrarChave(const QString &chave, const QString &resultado, const QString &linhaOriginal) = 0;

private:
    void Preparar();
    QString classe;
    std::optional<QStringList> naoImplementados;
};

}
