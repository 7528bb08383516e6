#pragma once
#include "nExcecoes.h"
#include <memory>
#include <vector>

struct _xmlDoc;
struct _xmlNode;
class TXMLDocument;
class TXMLNodeList;

/// A text that is no XML, or a path that is no XPath.
class EXMLDocError : public Exception {
public:
    using Exception::Exception;
};

/// A handle of an element, attribute or text; copies are the same node, and each keeps its document alive.
/// A search that finds nothing gives an empty handle: it is false, reads as "" and has no children, so searches can be chained:
///     nota.FindNode("ide").FindNode("nNF").Text()
/// Names are compared exactly, without their namespace.
class TXMLNode {
public:
    TXMLNode() = default;
    explicit operator bool() const { return no != nullptr; }
    bool operator==(const TXMLNode &outro) const { return no == outro.no; }

    QString NodeName() const; ///< with its prefix; "#text", "#cdata-section", "#comment"
    QString LocalName() const;
    QString NamespaceURI() const;
    bool IsElement() const;
    /// An element whose only content is text.
    bool IsTextElement() const;
    /// All the text in it, untrimmed.
    QString Text() const;
    /// The node as markup, with the namespaces that it uses.
    QString XML() const;

    TXMLNode ParentNode() const; ///< none above the root
    TXMLDocument OwnerDocument() const;
    /// Elements, texts and CDATA sections; not comments, nor the blanks between other nodes.
    TXMLNodeList ChildNodes() const;
    bool HasChildNodes() const;
    /// The first child element of this name.
    TXMLNode FindNode(const QString &nome) const;

    QString Attribute(const QString &nome) const;
    std::vector<TXMLNode> Attributes() const;

    // XPath 1.0, from this node. An element in a namespace is found by *[local-name()="nNF"], or by a prefix that is declared here.
    std::vector<TXMLNode> SelectNodes(const QString &xpath) const;
    TXMLNode SelectNode(const QString &xpath) const;

    // Changes; an empty handle raises. Texts are escaped, and lose the control characters that XML can't hold.
    /// A last child, in the namespace of its prefix or else of this element, unless another is given.
    TXMLNode AddChild(const QString &nome, const QString &espacoNomes = {}) const;
    /// A copy of a node of any document.
    TXMLNode AddChild(const TXMLNode &original) const;
    /// In the place of all that it holds.
    void SetText(const QString &texto) const;
    /// "xmlns" and "xmlns:prefix" declare namespaces.
    void SetAttribute(const QString &nome, const QString &valor) const;
    /// Takes it out of the document; its handles can still be read.
    void Remove() const;

    _xmlNode *Nativo() const { return no; } ///< for the signer

private:
    friend class TXMLDocument;
    struct TnArvore;
    TXMLNode(std::shared_ptr<TnArvore> arvore, _xmlNode *no) : arvore(std::move(arvore)), no(no) {}
    TXMLNode Outro(void *outro) const { return {arvore, static_cast<_xmlNode *>(outro)}; }
    _xmlNode *Elemento() const;

    std::shared_ptr<TnArvore> arvore;
    _xmlNode *no = nullptr;
};
using IXMLNode = TXMLNode;

/// The children that a node had when it was asked for them.
class TXMLNodeList {
public:
    int Count() const { return int(nos.size()); }
    /// From 0; an empty handle beyond the end.
    TXMLNode operator[](int posicao) const { return posicao >= 0 && posicao < Count() ? nos[size_t(posicao)] : TXMLNode(); }
    /// The child element of this name, which is created when it is missing. FindNode only looks.
    TXMLNode operator[](const QString &nome) const;
    TXMLNode FindNode(const QString &nome) const { return pai.FindNode(nome); }
    void Delete(int posicao);
    auto begin() const { return nos.begin(); }
    auto end() const { return nos.end(); }

private:
    friend class TXMLNode;
    TXMLNode pai;
    std::vector<TXMLNode> nos;
};
using IXMLNodeList = TXMLNodeList;

/// A whole document, kept with all its blanks; copies share it. It may come from outside: nothing is fetched for it, its DTD is
/// passed over, and an entity other than those of XML itself is an error.
class TXMLDocument {
public:
    /// Still without a root.
    TXMLDocument();
    explicit TXMLDocument(const QString &xml) { LoadFromXML(xml); }

    // Loading raises EXMLDocError with the line, and then changes nothing. Handles of the former content stay with that.
    /// The text is taken as it is, whatever encoding it declares. A mark or blanks before it don't count.
    void LoadFromXML(const QString &xml);
    /// In the encoding that they declare; where that is wrong, as Windows-1252.
    void LoadFromBytes(const QByteArray &bytes);
    void LoadFromFile(const QString &arquivo);

    TXMLNode DocumentElement() const;
    /// Makes the root.
    TXMLNode AddChild(const QString &nome, const QString &espacoNomes = {});

    /// Of the declaration, which is written when there is a version.
    QString Version, Encoding;
    /// The text, without added line breaks. Its declaration says UTF-8.
    QString XML() const;
    /// In the Encoding; UTF-8 without one.
    QByteArray SaveToBytes() const;
    /// The file is replaced at once or not at all.
    void SaveToFile(const QString &arquivo) const;

private:
    friend class TXMLNode;
    void Ler(const QByteArray &bytes, bool utf8);
    QByteArray Escrever(const QByteArray &codificacao) const;
    std::shared_ptr<TXMLNode::TnArvore> arvore;
};
using IXMLDocument = TXMLDocument;
using TnXMLDocument = TXMLDocument;

/// Removes the elements below it that have no text, attributes or children, and those that this leaves so.
void LimparNoVazio(const TXMLNode &no);
