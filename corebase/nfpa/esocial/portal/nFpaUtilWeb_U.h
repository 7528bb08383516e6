#pragma once
#include "nNavegador.h"
#include <QStringList>
#include <memory>
#include <optional>

// For processes that fill in and read pages of the web. Each call waits for the page's answer. What isn't there is found as
// nothing, or as an empty text.
namespace nFpaUtilWeb_U {

enum TTag { tgAref, tgInput, tgSelect, tgSpan, tgFieldSet, tgOption, tgClass };

/// An element or another object of a page, as the script that finds it: {&navegador, "window"}.
struct TnElemento {
    TnNavegador *Documento;
    QString Expressao;

    Variant operator[](const QString &propriedade) const { return Documento->Avaliar(Expressao + u'[' + ValorParaJS(propriedade) + u']'); }
    void click() const { Documento->Avaliar(Expressao + ".click()"); }
};
using TnAchado = std::optional<TnElemento>;

/// Positions count from 0.
struct UtilHtml {
    static QString TagtoName(TTag tag);
    static TnAchado getElementById(const QString &id, TnNavegador &documento);
    static TnAchado getElement(TTag tag, int posicao, TnNavegador &documento);
    /// The first of them that the page has.
    static TnAchado FindElementByIdList(const QStringList &ids, TnNavegador &documento);
    static int NumberOfForms(TnNavegador &documento);
    static TnAchado GetFormByNumber(TnNavegador &documento, int posicao);

    // Of "input" elements only.
    static TnAchado getInputField(const QString &id, TnNavegador &documento);
    static QString GetValueInputField(const QString &id, TnNavegador &documento);
    static QString getValueElementById(const QString &id, TnNavegador &documento) { return GetValueInputField(id, documento); }
    static QString getValueInput(int posicao, TnNavegador &documento);
    // Whether the value stayed. They try so many times more, a tenth of a second apart.
    static bool setValueInput(int posicao, TnNavegador &documento, const QString &valor, int tentativas);
    static bool SetValueInputField(const QString &id, TnNavegador &documento, const QString &valor, int tentativas);

    /// As a person would, so that the page hears of it. "checked" ticks a box, anything else clears it.
    static void SetFieldValue(const TnElemento &formulario, const QString &campo, const QString &valor, int ocorrencia = 0);
    /// The first link with exactly this text inside the element.
    static void ClickLink(const QString &id, const QString &texto, TnNavegador &documento);
    /// Counts the elements of a class up to the first with this content, which it clicks. Letter case is ignored.
    static int GetInnersByClass(TnNavegador &documento, const QString &classe, const QString &conteudo);

    /// Errors of the script are ignored.
    static void ChamaJavaScript(const QString &script, TnNavegador &documento);
    /// They are raised. The only language is JavaScript.
    static void ExecuteScript(TnNavegador &documento, const QString &script, const QString &linguagem = "JavaScript");
    /// Calls a method of the object, or reads a property. The values are numbers, texts, dates, yes or no.
    static Variant WBExecScript(const TnElemento &objeto, const QString &metodo, const VariantList &valores);

    /// Raises when it fails.
    static bool DownloadArq(const QString &endereco, const QString &nomeArquivo, const QString &pasta);
};

/// Hears of the clicks on an element.
class TEventSink;
using THTMLElementOnClick = std::function<void(TEventSink &)>;
class IEventSink {
public:
    virtual ~IEventSink() = default;
    virtual THTMLElementOnClick GetOnClick() const = 0;
    virtual void SetOnClick(THTMLElementOnClick acao) = 0;
};
class TEventSink : public IEventSink {
public:
    THTMLElementOnClick GetOnClick() const override { return onClick; }
    void SetOnClick(THTMLElementOnClick acao) override { onClick = std::move(acao); }
    void Invoke()
    {
        if (const THTMLElementOnClick acao = onClick)
            acao(*this);
    }

private:
    THTMLElementOnClick onClick;
};

/// Answers the number that ends the connection; 0 when the element is gone.
int ConnectEvSink(const TnElemento &elemento, std::shared_ptr<TEventSink> ouvinte);
void DisconnectEvSink(const TnElemento &elemento, int conexao);

}
