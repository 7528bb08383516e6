/*
 * Parses an XML text and a style sheet, applies one to the other and returns the result as text.
 * TransformarXSL first forbids outside access and collects the libraries' messages in a local
 * string, then reads both documents with Ler, runs the transformation under a step limit and
 * serialises the result.
 */
#include "nXSL.h"
#include "nExcecoes.h"
#include "nLiberar.h"
#include <QScopeGuard>
#include <libxml/SAX2.h>
#include <libxslt/security.h>
#include <libxslt/transform.h>
#include <libxslt/xsltutils.h>
#include <memory>

namespace {

using TnDocumento = std::unique_ptr<xmlDoc, TnLiberar<xmlFreeDoc>>;

/// An endless style sheet ends here; real ones need some thousand.
constexpr unsigned long PassosMaximos = 1'000'000;

/// A text may name its own characters, such as &nbsp;. What would be read from elsewhere stays unknown.
void DeclararEntidade(void *leitor, const xmlChar *nome, int tipo, const xmlChar *publico, const xmlChar *endereco, xmlChar *conteudo)
{
    // An entity that the text defines itself has no system identifier, so only those are passed on
    // to libxml2.
    if (!endereco)
        xmlSAX2EntityDecl(leitor, nome, tipo, publico, endereco, conteudo);
}

TnDocumento Ler(const QString &texto, const QString &oQue)
{
    const std::unique_ptr<xmlParserCtxt, TnLiberar<xmlFreeParserCtxt>> leitor(xmlNewParserCtxt());
    leitor->sax->entityDecl = DeclararEntidade;
    // An XML declaration must be the very first thing in a document, hence the trimming. The bytes
    // are UTF-8 even if the text says ISO-8859-1, hence XML_PARSE_IGNORE_ENC.
    const QByteArray bytes = texto.trimmed().toUtf8(); // whatever encoding it declares
    TnDocumento documento(xmlCtxtReadMemory(leitor.get(), bytes.constData(), int(bytes.size()), nullptr, nullptr,
                                            XML_PARSE_NONET | XML_PARSE_NOENT | XML_PARSE_NOCDATA | XML_PARSE_IGNORE_ENC | XML_PARSE_NOERROR
                                                | XML_PARSE_NOWARNING));
    if (!documento)
        throw Exception(QString("%1 não pôde ser lido: linha %2, %3")
                            .arg(oQue)
                            .arg(leitor->lastError.line)
                            .arg(QString::fromUtf8(leitor->lastError.message).trimmed()));
    return documento;
}

void Anotar(void *erros, const char *formato, ...)
{
    va_list valores;
    va_start(valores, formato);
    static_cast<QString *>(erros)->append(QString::vasprintf(formato, valores));
    va_end(valores);
}

/// Also for what a style sheet includes while it is read.
void ProibirAcessos()
{
    static const xsltSecurityPrefsPtr proibicoes = [] {
        const xsltSecurityPrefsPtr novas = xsltNewSecurityPrefs();
        for (const xsltSecurityOption acesso : {XSLT_SECPREF_READ_FILE, XSLT_SECPREF_WRITE_FILE, XSLT_SECPREF_CREATE_DIRECTORY,
                                                XSLT_SECPREF_READ_NETWORK, XSLT_SECPREF_WRITE_NETWORK})
            xsltSetSecurityPrefs(novas, acesso, xsltSecurityForbid);
        return novas;
    }();
    // Includes are resolved while the style sheet is parsed, before a transform context exists, so
    // these must be the default preferences and be set first.
    xsltSetDefaultSecurityPrefs(proibicoes);
}

}

QString TransformarXSL(const QString &xml, const QString &xsl)
{
    ProibirAcessos();
    QString erros;
    xsltSetGenericErrorFunc(&erros, Anotar);
    xmlSetGenericErrorFunc(&erros, Anotar);
    // The handlers hold the address of a local string, so they must be reset on every way out,
    // exceptions included.
    const auto calar = qScopeGuard([] {
        xsltSetGenericErrorFunc(nullptr, nullptr);
        xmlSetGenericErrorFunc(nullptr, nullptr);
    });
    const auto exigir = [&](bool certo) {
        if (!certo)
            throw Exception(QString("O leiaute não pôde ser aplicado: %1").arg(erros.simplified().left(300)));
    };

    const TnDocumento dados = Ler(xml, "O documento");
    TnDocumento texto = Ler(xsl, "O leiaute");
    const std::unique_ptr<xsltStylesheet, TnLiberar<xsltFreeStylesheet>> leiaute(xsltParseStylesheetDoc(texto.get()));
    // Checked before the release: after a failed parse the document still belongs to texto, after
    // a good one leiaute frees it.
    exigir(leiaute != nullptr);
    texto.release(); // it belongs to the style sheet now
    // The page becomes a QString, whatever encoding the style sheet asks for.
    xmlFree(leiaute->encoding);
    // Allocated by libxml2, because freeing the style sheet frees this text with xmlFree.
    leiaute->encoding = xmlStrdup(BAD_CAST "UTF-8");

    const std::unique_ptr<xsltTransformContext, TnLiberar<xsltFreeTransformContext>> contexto(
        xsltNewTransformContext(leiaute.get(), dados.get()));
    contexto->opLimit = PassosMaximos;
    const TnDocumento resultado(xsltApplyStylesheetUser(leiaute.get(), dados.get(), nullptr, nullptr, nullptr, contexto.get()));
    // libxslt can return a tree although it stopped at the step limit or met an error, so the
    // state is checked too.
    exigir(resultado && contexto->state == XSLT_STATE_OK);
    xmlChar *pagina = nullptr;
    int tamanho = 0;
    // Captures by reference, as the pointer is set only in the next call. A result without nodes
    // leaves it null with length 0, which gives an empty string.
    const auto liberar = qScopeGuard([&] { xmlFree(pagina); });
    exigir(xsltSaveResultToString(&pagina, &tamanho, resultado.get(), leiaute.get()) == 0);
    return QString::fromUtf8(reinterpret_cast<const char *>(pagina), tamanho);
}
