#pragma once
#include <QString>

namespace nArqConvHtmlToXmlConversor_U {

/// Between a text and the escapes with which a page writes it. Tags stay as they are.
struct TJvStrToHtml {
    static QString TextToHtml(const QString &texto) { return texto.toHtmlEscaped(); }
    static QString HtmlToText(QString html);
};

/// Base of converters that make a document's XML of the page on which a portal shows it.
class TnArqConvHtmlToXmlConversor {
public:
    virtual ~TnArqConvHtmlToXmlConversor() = default;

    TJvStrToHtml JvStrToHtml;

    /// The page is the source that the browser gives.
    void ConverterHtml(const QString &html, const QString &chave)
    {
        LerHtml(html);
        GerarXml(chave);
    }

protected:
    virtual void LerHtml(const QString &html) = 0;
    virtual void GerarXml(const QString &chave) = 0;
};

}
