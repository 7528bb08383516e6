/*
 * Reads and works web pages by sending scripts to the browser. An element is kept as the
 * expression that finds it, not as a handle, so each use looks it up again in the page of that
 * moment. Achar tests such an expression, Com runs a function body on its element, and the methods
 * of UtilHtml are built on these two.
 */
#include "nFpaUtilWeb_U.h"
#include "nHTTP.h"
#include "nUtilArquivo.h"
#include <QDir>
#include <QThread>

namespace nFpaUtilWeb_U {
namespace {

TnAchado Achar(TnNavegador &documento, const QString &expressao)
{
    // The double negation brings back a plain yes or no instead of the element itself. An element
    // found here may be gone by its next use.
    if (!documento.Visivel() || !documento.Avaliar("!!(" + expressao + u')').AsBoolean())
        return {};
    return TnElemento{&documento, expressao};
}

QString PorId(const QString &id) { return "document.getElementById(" + ValorParaJS(id) + u')'; }
QString Valor(const TnAchado &campo) { return campo ? (*campo)["value"].AsString() : QString(); }

/// Runs the body of a function in which "alvo" is the element, and "valores" are these.
Variant Com(const TnElemento &alvo, const VariantList &valores, const QString &corpo)
{
    // The list is spread into arguments and gathered again: {"a", 2} arrives as valores[0] = "a"
    // and valores[1] = 2. A body without a return gives no value.
    return alvo.Documento->Avaliar("((alvo, ...valores) => {" + corpo + "})(" + alvo.Expressao + ", ..." + ValorParaJS(valores) + u')');
}

bool Insistir(const std::function<TnAchado()> &achar, const QString &valor, int tentativas)
{
    // The pause comes only between tries. With tentativas = 2 there are three tries and two
    // pauses; with 0 there is still one try.
    for (;; QThread::msleep(100)) {
        if (const TnAchado campo = achar()) {
            // Setting the value from a script raises no change event; SetFieldValue is the one
            // that tells the page.
            Com(*campo, {valor}, "alvo.value = valores[0];");
            // The field is looked up anew and must read back exactly the same text. A number field
            // given "abc" reads back empty, so it never counts as filled.
            if (Valor(achar()) == valor)
                return true;
        }
        if (tentativas-- <= 0)
            return false;
    }
}

}

// ---- finding

QString UtilHtml::TagtoName(TTag tag) { return QStringList{"A", "INPUT", "SELECT", "SPAN", "FIELDSET", "option", "class"}.value(tag); }
TnAchado UtilHtml::getElementById(const QString &id, TnNavegador &documento) { return Achar(documento, PorId(id)); }

TnAchado UtilHtml::getElement(TTag tag, int posicao, TnNavegador &documento)
{
    // A position past the last element gives undefined, which Achar turns into nothing.
    return Achar(documento, QString("document.getElementsByTagName('%1')[%2]").arg(TagtoName(tag)).arg(posicao));
}

TnAchado UtilHtml::FindElementByIdList(const QStringList &ids, TnNavegador &documento)
{
    // The order of the list decides, not the order on the page.
    for (const QString &id : ids)
        if (const TnAchado elemento = getElementById(id, documento))
            return elemento;
    return {};
}

int UtilHtml::NumberOfForms(TnNavegador &documento)
{
    return documento.Visivel() ? int(documento.Avaliar("document.forms.length").AsInteger()) : 0;
}
TnAchado UtilHtml::GetFormByNumber(TnNavegador &documento, int posicao)
{
    return Achar(documento, QString("document.forms[%1]").arg(posicao));
}

TnAchado UtilHtml::getInputField(const QString &id, TnNavegador &documento)
{
    const TnAchado elemento = getElementById(id, documento);
    // HTML pages give tagName in capitals. A select or a textarea with this id counts as not
    // found.
    return elemento && (*elemento)["tagName"].AsString() == "INPUT" ? elemento : TnAchado();
}

QString UtilHtml::GetValueInputField(const QString &id, TnNavegador &documento) { return Valor(getInputField(id, documento)); }
QString UtilHtml::getValueInput(int posicao, TnNavegador &documento) { return Valor(getElement(tgInput, posicao, documento)); }

// ---- filling in

bool UtilHtml::setValueInput(int posicao, TnNavegador &documento, const QString &valor, int tentativas)
{
    return Insistir([&] { return getElement(tgInput, posicao, documento); }, valor, tentativas);
}

bool UtilHtml::SetValueInputField(const QString &id, TnNavegador &documento, const QString &valor, int tentativas)
{
    return Insistir([&] { return getInputField(id, documento); }, valor, tentativas);
}

// The field is matched by name or id, and ocorrencia picks among equals: 1 is the second radio
// button of a group. The value is set before the events go out, so that handlers see the new one.
// A field that isn't there is passed over silently.
void UtilHtml::SetFieldValue(const TnElemento &formulario, const QString &campo, const QString &valor, int ocorrencia)
{
    // Plain events: a mouse's click would tick the box once more.
    Com(formulario, {campo, valor, ocorrencia}, R"(
        const [nome, valor, ocorrencia] = valores;
        const campo = [...alvo.elements].filter(e => e.name === nome || e.id === nome)[ocorrencia];
        if (!campo) return;
        if (campo.type === 'radio' || campo.type === 'checkbox') campo.checked = valor === 'checked';
        else if (['INPUT', 'SELECT', 'TEXTAREA'].includes(campo.tagName)) campo.value = valor;
        for (const evento of ['change', 'click', 'blur', 'keyup']) campo.dispatchEvent(new Event(evento, {bubbles: true}));)");
}

void UtilHtml::ClickLink(const QString &id, const QString &texto, TnNavegador &documento)
{
    // The id is that of the element around the link. Without a link of this text nothing is
    // clicked.
    if (const TnAchado dentro = getElementById(id, documento))
        Com(*dentro, {texto}, "[...alvo.getElementsByTagName('A')].find(link => link.innerText === valores[0])?.click();");
}

int UtilHtml::GetInnersByClass(TnNavegador &documento, const QString &classe, const QString &conteudo)
{
    if (!documento.Visivel())
        throw Exception("Invalid HTML document");
    const TnAchado corpo = Achar(documento, "document.body");
    if (!corpo)
        throw Exception("Can't find <body> element");
    // The whole class attribute is compared, so "btn" doesn't match "btn btn-primary", and the
    // content is the inner HTML, markup included. With three of the class, a match on the second
    // answers 2; no match answers 3, as a match on the last does.
    return int(Com(*corpo, {classe.toLower(), conteudo.toLower()}, R"(
        const daClasse = [...alvo.querySelectorAll('*')].filter(e => (e.getAttribute('class') ?? '').toLowerCase() === valores[0]);
        const posicao = daClasse.findIndex(e => e.innerHTML.toLowerCase() === valores[1]);
        daClasse[posicao]?.click();
        return posicao < 0 ? daClasse.length : posicao + 1;)")
                   .AsInteger());
}

// ---- scripts

void UtilHtml::ChamaJavaScript(const QString &script, TnNavegador &documento)
{
    // Only errors of the script are swallowed; other exceptions still reach the caller.
    try {
        ExecuteScript(documento, script);
    } catch (const EScript &) {
    }
}

// The "true" added at the end gives a script that ran a result, so null can only mean one that
// couldn't be read. The line break before it keeps a closing comment from hiding it. A page that
// isn't visible runs nothing and raises nothing.
void UtilHtml::ExecuteScript(TnNavegador &documento, const QString &script, const QString &linguagem)
{
    if (linguagem.compare("JavaScript", Qt::CaseInsensitive) != 0 && linguagem.compare("JScript", Qt::CaseInsensitive) != 0)
        throw Exception(QString("O navegador não executa scripts em %1.").arg(linguagem));
    // One that can't be read has no result at all.
    if (documento.Visivel() && documento.Avaliar(script + "\n;true").IsNull())
        throw EScript("O script não pôde ser lido.", "SyntaxError");
}

Variant UtilHtml::WBExecScript(const TnElemento &objeto, const QString &metodo, const VariantList &valores)
{
    if (!Com(objeto, {metodo}, "return valores[0] in alvo;").AsBoolean())
        throw Exception("This object does not support this method");
    // The index in the message counts from the end: of three values, 0 is the third.
    for (size_t doFim = 0; doFim < valores.size(); ++doFim)
        if (const Variant::Tipo tipo = valores.rbegin()[ptrdiff_t(doFim)].Kind(); tipo == Variant::Binario || tipo == Variant::Lista)
            throw Exception(QString("Unsupported type for Parameter with Index %1").arg(doFim));
    try {
        // The function is called through the object, so that "this" is the object inside it. For a
        // property the values are ignored.
        return Com(objeto, valores,
                   QString("return typeof alvo[%1] === 'function' ? alvo[%1](...valores) : alvo[%1];").arg(ValorParaJS(metodo)));
    } catch (const EScript &erro) {
        throw Exception(QString("Method call unsuccessful. %1 (%2).").arg(erro.Message(), erro.Origem));
    }
}

bool UtilHtml::DownloadArq(const QString &endereco, const QString &nomeArquivo, const QString &pasta)
{
    try {
        // One closing backslash is dropped, since filePath puts in its own separator.
        const QDir destino(pasta.endsWith(u'\\') ? pasta.chopped(1) : pasta);
        // The download ends before the writing starts, so no file is touched when GetHttps raises.
        GravarBytesNoArquivo(TnHTTP().GetHttps(endereco), destino.filePath(NomeArquivoSeguro(nomeArquivo)));
    } catch (const Exception &) {
        // Failures of the download and of the writing end in the same message; the original one is
        // lost.
        throw Exception(
            "Não foi possível Salvar o arquivo.\r\nVerifique se o site ativo ou \r\nVerifique se o usuário tem permissão de \r\n"
            "gravação neste diretório");
    }
    return true;
}

// ---- clicks

int ConnectEvSink(const TnElemento &elemento, std::shared_ptr<TEventSink> ouvinte)
{
    if (!ouvinte || !Achar(*elemento.Documento, elemento.Expressao))
        return 0;
    // The callback holds its own share of the listener, which therefore lives on after the caller
    // lets go of it.
    return elemento.Documento->Ouvir(elemento.Expressao, "click", [ouvinte] { ouvinte->Invoke(); });
}

// The number alone tells which connection ends; the element only leads to its browser.
void DisconnectEvSink(const TnElemento &elemento, int conexao) { elemento.Documento->DeixarDeOuvir(conexao); }

}
