#pragma once
#include "nXMLDocument.h"
#include <QStringList>
#include <functional>

// What all readers of fiscal documents share.
namespace nXmlUtils_U {

struct TnXmlUtils {
    // ---- XPath, from the given node; what isn't there is an empty handle, false or the default
    static IXMLNode SelectNode(const IXMLNode &raiz, const QString &xpath) { return raiz.SelectNode(xpath); }
    static std::vector<IXMLNode> SelectNodes(const IXMLNode &raiz, const QString &xpath) { return raiz.SelectNodes(xpath); }
    static IXMLNode selectSingleNode(const IXMLDocument &documento, const QString &xpath)
    {
        return documento.DocumentElement().SelectNode(xpath);
    }
    /// The text is trimmed, and stays as it is when nothing is found.
    static bool TrySelectNode(const IXMLNode &raiz, const QString &xpath, QString &valor);
    /// Untrimmed.
    static QString GetText(const IXMLNode &raiz, const QString &xpath, const QString &padrao = {});
    static QString GetTextTag(const QString &xml, const QString &xpath, const QString &padrao = {});
    static void ForEach(const IXMLNode &raiz, const QString &xpath, const std::function<void(const IXMLNode &)> &acao);
    /// Steps down "ide/nNF", and makes the elements that are missing.
    static IXMLNode Child(const IXMLNode &no, const QString &tags);

    /// One step to an element of this name in any namespace, or to an attribute.
    static QString X(const QString &nome, bool ehAtributo = false);
    /// A path over the names, each at any depth below the one before; only the last can be an attribute.
    static QString X(const QStringList &nomes, bool ehAtributo = false);
    static QString X(std::initializer_list<QString> nomes, bool ehAtributo = false) { return X(QStringList(nomes), ehAtributo); }

    // ---- documents and their texts
    static IXMLDocument CriarXmlDocument(const QString &xml) { return IXMLDocument(xml); }
    /// On the text as it stands, and so also in comments and CDATA sections.
    static QString SetarPrefixo(QString xml, const QString &prefixo, const QString &nomeTag);
    static QString SetarPrefixos(QString xml, const QString &prefixo, const QStringList &nomesTags);
    /// The document that an element carries, escaped or as CDATA. Raises when the element is missing or empty.
    static QString ParseEscapedOrCDataXml(const QString &xml, const QString &nomeTagParent);
    /// From the first "<" on.
    static QString RemoverBOMUTF16(const QString &xml);
    static void LimparXmlNodeVazio(const IXMLNode &no) { LimparNoVazio(no); }
    static QString LimparXmlNodeVazioText(const QString &xml);
    /// Makes one document of several roots; a declaration stays in front.
    static void MoverConteudoParaNovoElementoRaiz(QString &xml, const QString &nomeRaiz);
};

struct TnXmlDocumentHelpers {
    static QString GetText(const IXMLDocument &documento, const QString &xpath, const QString &padrao = {})
    {
        return TnXmlUtils::GetText(documento.DocumentElement(), xpath, padrao);
    }
};

struct TnUtils {
    /// The digits, and the characters that are named.
    static QString ExtractNumbers(QString texto, const QStringList &excecoes = {});
    /// Upper and lower case differ.
    static bool Tem(const QString &texto, const QStringList &lista) { return lista.contains(texto); }
    /// Halves away from zero; -2 places are hundreds.
    static double Round(double valor, int casas);
    /// Any other punctuation raises EConvertError.
    static double StrToFloatComSep(const QString &texto, QChar separador);
    /// At CR LF, CR or LF; a break at the end begins no line.
    static QStringList Linhas(const QString &texto);
    /// Without a byte-order mark; every line ends with CR LF.
    static void GravarArquivoUTF8(const QString &conteudo, const QString &arquivo);
};

}
