/*
 * Reads, searches, changes and writes XML through libxml2. Handles and documents share one tree,
 * which owns the parsed document and the nodes taken out of it, so a raw node pointer stays good
 * while something still holds the tree. Loading builds a new tree and swaps it in only after the
 * parse has succeeded; handles then walk the nodes directly, by name or by XPath. In memory all
 * text is UTF-8, and only saving to bytes converts it to the document's encoding.
 */
#include "nXMLDocument.h"
#include "nLiberar.h"
#include "nUtilArquivo.h"
#include <libxml/parser.h>
#include <libxml/xmlsave.h>
#include <libxml/xpath.h>
#include <libxml/xpathInternals.h>

// The order of the fields matters: they are destroyed from last to first, so the nodes in
// Retirados are freed while the document, whose name dictionary xmlFreeNode consults, still
// exists.
struct TXMLNode::TnArvore {
    explicit TnArvore(xmlDoc *documento) : Documento(documento)
    {
        // Without an encoding the accents of attributes would be written as numbers.
        xmlFree(const_cast<xmlChar *>(std::exchange(documento->encoding, xmlCharStrdup("UTF-8"))));
    }
    TnDono<xmlDoc, xmlFreeDoc> Documento;
    std::vector<TnDono<xmlNode, xmlFreeNode>> Retirados; ///< handles may still point at them
    // As they were when the text was read, so that OwnerDocument can hand them on. Setting the
    // fields of a TXMLDocument later doesn't reach these.
    QString Version, Encoding;
};

namespace {

// Null gives an empty string, which callers such as Text rely on for an empty handle.
QString Texto(const xmlChar *texto) { return QString::fromUtf8(reinterpret_cast<const char *>(texto)); }

/// A text for the library, while the expression lasts.
class TnUtf8 {
public:
    // Drops the control characters except tab, line feed and carriage return, and also U+FFFE and
    // U+FFFF: "a", U+0001, "b" becomes "ab".
    explicit TnUtf8(QString texto)
        : bytes(texto.removeIf([](QChar c) { return (c < ' ' && c != '\t' && c != '\n' && c != '\r') || c.unicode() >= 0xFFFE; }).toUtf8())
    {}
    operator const xmlChar *() const { return reinterpret_cast<const xmlChar *>(bytes.constData()); }

private:
    QByteArray bytes;
};

QString SemPrefixo(const QString &nome) { return nome.section(':', -1); }
bool EhTexto(const xmlNode *no) { return no->type == XML_TEXT_NODE || no->type == XML_CDATA_SECTION_NODE; }
// The type is checked before ns is read, because an XPath such as "/" can give a handle of the
// document, whose structure has other fields at that place.
bool TemEspacoNomes(const xmlNode *no) { return no && (no->type == XML_ELEMENT_NODE || no->type == XML_ATTRIBUTE_NODE) && no->ns; }

// "ide" and "ds:Signature" pass; an empty name, "1a" and "a:b:c" raise.
void ExigirNome(const QString &nome)
{
    if (xmlValidateQName(TnUtf8(nome), 0) != 0)
        throw EXMLDocError(QString("\"%1\" não é um nome válido em XML.").arg(nome));
}

// Gives the namespace that the prefix has at this node, declaring it here when it is missing or
// stands for another address. With an empty uri it only searches, and the result may be null.
xmlNs *Declarar(xmlNode *no, const QString &prefixo, const QString &uri)
{
    // Kept in a variable since qual points into its bytes until the last line.
    const TnUtf8 nome(prefixo);
    const xmlChar *qual = prefixo.isEmpty() ? nullptr : static_cast<const xmlChar *>(nome);
    xmlNs *vigente = xmlSearchNs(no->doc, no, qual);
    return uri.isEmpty() || (vigente && Texto(vigente->href) == uri) ? vigente : xmlNewNs(no, TnUtf8(uri), qual);
}

/// A prefix that nobody has declared yet stays part of the name, and the text is right once somebody does.
xmlNode *CriarElemento(xmlNode *pai, const QString &nome, const QString &uri)
{
    ExigirNome(nome);
    // The node joins the tree before its namespace is looked up, as the search climbs through its
    // ancestors. It carries the full name for now, in case no namespace is found.
    xmlNode *novo = xmlAddChild(pai, xmlNewDocNode(pai->doc, nullptr, TnUtf8(nome), nullptr));
    const QString prefixo = nome.contains(':') ? nome.section(':', 0, 0) : QString();
    // A plain name takes over the parent's namespace, prefix included: "KeyInfo" below
    // "ds:Signature" becomes "ds:KeyInfo". With a prefix or an address of its own, or a parent
    // without namespace, Declarar decides.
    if (xmlNs *espaco = prefixo.isEmpty() && uri.isEmpty() && TemEspacoNomes(pai) ? pai->ns : Declarar(novo, prefixo, uri)) {
        xmlNodeSetName(novo, TnUtf8(SemPrefixo(nome)));
        xmlSetNs(novo, espaco);
    }
    return novo;
}

QByteArray Serializar(xmlNode *no)
{
    const TnDono<xmlBuffer, xmlBufferFree> saida(xmlBufferCreate());
    xmlSaveCtxt *escrita = xmlSaveToBuffer(saida.get(), "UTF-8", XML_SAVE_NO_DECL | XML_SAVE_AS_XML | XML_SAVE_NO_XHTML);
    xmlSaveTree(escrita, no);
    // Closing flushes the output into the buffer, so it has to come before the content is read.
    xmlSaveClose(escrita);
    return {reinterpret_cast<const char *>(xmlBufferContent(saida.get())), xmlBufferLength(saida.get())};
}

QByteArray Declaracao(const QString &versao, const QByteArray &codificacao)
{
    return "<?xml version=\"" + versao.toUtf8() + "\" encoding=\"" + codificacao + "\"?>";
}

}

// ---- reading nodes

QString TXMLNode::LocalName() const
{
    if (!no)
        return {};
    switch (no->type) {
    case XML_TEXT_NODE: return "#text";
    case XML_CDATA_SECTION_NODE: return "#cdata-section";
    case XML_COMMENT_NODE: return "#comment";
    case XML_DOCUMENT_NODE: return "#document";
    default: return SemPrefixo(Texto(no->name));
    }
}

QString TXMLNode::NodeName() const
{
    if (TemEspacoNomes(no) && no->ns->prefix)
        return Texto(no->ns->prefix) + ':' + LocalName();
    // An element whose prefix was never declared has it in its stored name, so this gives "ds:X"
    // where LocalName gives "X".
    return IsElement() ? Texto(no->name) : LocalName();
}

QString TXMLNode::NamespaceURI() const { return TemEspacoNomes(no) ? Texto(no->ns->href) : QString(); }
bool TXMLNode::IsElement() const { return no && no->type == XML_ELEMENT_NODE; }

// An element without children counts too, and so does one with only comments, since ChildNodes
// leaves those out. LimparNoVazio depends on this.
bool TXMLNode::IsTextElement() const
{
    const TXMLNodeList filhos = ChildNodes();
    return IsElement() && std::ranges::none_of(filhos, &TXMLNode::IsElement);
}

QString TXMLNode::Text() const
{
    xmlChar *conteudo = xmlNodeGetContent(no);
    const QString texto = Texto(conteudo);
    xmlFree(conteudo);
    return texto;
}

QString TXMLNode::XML() const
{
    if (!IsElement())
        return no ? QString::fromUtf8(Serializar(no)) : QString();
    // A copy declares the namespaces that the original has from its ancestors.
    const TnDono<xmlNode, xmlFreeNode> copia(xmlDocCopyNode(no, no->doc, 1));
    return QString::fromUtf8(Serializar(copia.get()));
}

TXMLNode TXMLNode::ParentNode() const { return no && no->parent && no->parent->type == XML_ELEMENT_NODE ? Outro(no->parent) : TXMLNode(); }

TXMLDocument TXMLNode::OwnerDocument() const
{
    // An empty handle gives a new document without a root.
    TXMLDocument documento;
    if (arvore) {
        documento.arvore = arvore;
        documento.Version = arvore->Version;
        documento.Encoding = arvore->Encoding;
    }
    return documento;
}

TXMLNodeList TXMLNode::ChildNodes() const
{
    TXMLNodeList lista;
    lista.pai = *this;
    for (xmlNode *filho = IsElement() ? no->children : nullptr; filho; filho = filho->next) {
        // Blank text is indentation only if it has a neighbour. A line break before a child
        // element is skipped, but a single space that is all the content of its element stays in
        // the list.
        const bool recuo = filho->type == XML_TEXT_NODE && xmlIsBlankNode(filho) && (filho->prev || filho->next);
        if (filho->type == XML_ELEMENT_NODE || (EhTexto(filho) && !recuo))
            lista.nos.push_back(Outro(filho));
    }
    return lista;
}

bool TXMLNode::HasChildNodes() const { return ChildNodes().Count() > 0; }

// Looks only at direct children and ignores the prefix on both sides: "nfe:ide" also finds "ide".
TXMLNode TXMLNode::FindNode(const QString &nome) const
{
    const QString local = SemPrefixo(nome);
    for (xmlNode *filho = IsElement() ? xmlFirstElementChild(no) : nullptr; filho; filho = xmlNextElementSibling(filho))
        if (SemPrefixo(Texto(filho->name)) == local)
            return Outro(filho);
    return {};
}

std::vector<TXMLNode> TXMLNode::Attributes() const
{
    std::vector<TXMLNode> atributos;
    // libxml2 keeps namespace declarations apart from the properties, so "xmlns" never appears
    // here. An xmlAttr begins with the same fields as an xmlNode, which lets one handle type serve
    // both.
    for (xmlAttr *atributo = IsElement() ? no->properties : nullptr; atributo; atributo = atributo->next)
        atributos.push_back(Outro(atributo));
    return atributos;
}

QString TXMLNode::Attribute(const QString &nome) const
{
    const std::vector<TXMLNode> atributos = Attributes();
    const auto achado = std::ranges::find(atributos, SemPrefixo(nome), &TXMLNode::LocalName);
    return achado == atributos.end() ? QString() : achado->Text();
}

/// "//*[…]//*[…]" gathers all nodes below each one found, which takes minutes in a large document. By the descendants' own axis
/// it finds the same at once, unless a position follows, which would then be counted otherwise.
static QString PorDescendentes(QString xpath)
{
    static const QRegularExpression porNome(R"(//(?=\*\[local-name\(\)\s*=\s*("[^"]*"|'[^']*')\](?!\s*\[)))");
    return xpath.replace(porNome, "/descendant::");
}

std::vector<TXMLNode> TXMLNode::SelectNodes(const QString &xpath) const
{
    if (!no)
        return {};
    const TnDono<xmlXPathContext, xmlXPathFreeContext> contexto(xmlXPathNewContext(no->doc));
    contexto->error = [](void *, auto) {};
    contexto->node = no;
    // Prefixes in scope at this node can be used in the path. A default namespace has none, so its
    // elements need local-name(). The array is ours to free, while its entries belong to the tree.
    xmlNs **espacos = xmlGetNsList(no->doc, no);
    for (xmlNs **espaco = espacos; espaco && *espaco; ++espaco)
        if ((*espaco)->prefix)
            xmlXPathRegisterNs(contexto.get(), (*espaco)->prefix, (*espaco)->href);
    xmlFree(espacos);

    const TnDono<xmlXPathObject, xmlXPathFreeObject> resultado(xmlXPathEval(TnUtf8(PorDescendentes(xpath)), contexto.get()));
    if (!resultado || resultado->type != XPATH_NODESET)
        throw EXMLDocError(QString("\"%1\" não é um caminho XPath válido.").arg(xpath));
    std::vector<TXMLNode> achados;
    for (int i = 0; resultado->nodesetval && i < resultado->nodesetval->nodeNr; ++i)
        if (xmlNode *achado = resultado->nodesetval->nodeTab[i]; achado->type != XML_NAMESPACE_DECL) // those go with the result
            achados.push_back(Outro(achado));
    return achados;
}

TXMLNode TXMLNode::SelectNode(const QString &xpath) const
{
    const std::vector<TXMLNode> achados = SelectNodes(xpath);
    return achados.empty() ? TXMLNode() : achados.front();
}

// ---- changing nodes

xmlNode *TXMLNode::Elemento() const
{
    // Changes pass through here before touching an element, so an empty handle, or one of a text,
    // raises instead of reaching libxml2.
    if (!IsElement())
        throw EXMLDocError("O elemento não existe no XML.");
    return no;
}

TXMLNode TXMLNode::AddChild(const QString &nome, const QString &espacoNomes) const
{
    return Outro(CriarElemento(Elemento(), nome, espacoNomes));
}

TXMLNode TXMLNode::AddChild(const TXMLNode &original) const
{
    xmlNode *pai = Elemento();
    // The copy is deep and belongs to the receiving document; the original stays where it is.
    return Outro(xmlAddChild(pai, xmlDocCopyNode(original.Elemento(), pai->doc, 1)));
}

void TXMLNode::SetText(const QString &texto) const
{
    if (no && EhTexto(no))
        return xmlNodeSetContent(no, TnUtf8(texto));
    xmlNode *dono = no && no->type == XML_ATTRIBUTE_NODE ? no : Elemento();
    // Old children go through Remove rather than being freed, so handles to them remain readable.
    // Each call unlinks the first child, which ends the loop.
    while (dono->children)
        Outro(dono->children).Remove();
    // xmlNewDocText takes the text literally, whereas xmlNodeSetContent on an element would read
    // "&" as the start of a reference.
    if (!texto.isEmpty())
        xmlAddChild(dono, xmlNewDocText(dono->doc, TnUtf8(texto)));
}

void TXMLNode::SetAttribute(const QString &nome, const QString &valor) const
{
    ExigirNome(nome);
    if (nome.section(':', 0, 0) != "xmlns") {
        // An attribute that exists keeps its node and place; just its value is replaced.
        if (xmlAttr *antigo = xmlHasNsProp(Elemento(), TnUtf8(nome), nullptr))
            return Outro(antigo).SetText(valor);
        xmlSetProp(no, TnUtf8(nome), TnUtf8(valor));
    } else if (xmlNs *espaco = Declarar(Elemento(), nome.section(':', 1), valor); nome == "xmlns" && !NodeName().contains(':')) {
        // "xmlns" on an element without a prefix also moves the element into that namespace.
        // Existing children aren't moved, so set it before adding them; later ones inherit it.
        xmlSetNs(no, espaco);
    }
}

void TXMLNode::Remove() const
{
    // Without a parent it is the document itself or has already been taken out. Going on would put
    // the node into Retirados twice and free it twice.
    if (!no || !no->parent)
        return;
    xmlUnlinkNode(no);
    arvore->Retirados.emplace_back(no);
}

TXMLNode TXMLNodeList::operator[](const QString &nome) const
{
    // Searches the parent as it is now, not the stored list. A created child isn't added to that
    // list, so Count stays the same.
    const TXMLNode achado = pai.FindNode(nome);
    return achado ? achado : pai.AddChild(nome);
}

void TXMLNodeList::Delete(int posicao)
{
    if (const TXMLNode no = (*this)[posicao]) {
        no.Remove();
        // Later positions move down by one: after Delete(0) the former 1 is 0, so a loop that
        // deletes should run from the end.
        nos.erase(nos.begin() + posicao);
    }
}

void LimparNoVazio(const TXMLNode &no)
{
    // ChildNodes gives a separate list, so removing nodes doesn't disturb the loop. Children are
    // cleaned first: if b holds only an empty c, c goes and then b does, but the node passed in
    // stays.
    for (const TXMLNode &filho : no.ChildNodes()) {
        LimparNoVazio(filho);
        if (filho.IsTextElement() && filho.Attributes().empty() && filho.Text().trimmed().isEmpty())
            filho.Remove();
    }
}

// ---- documents

TXMLDocument::TXMLDocument() : arvore(std::make_shared<TXMLNode::TnArvore>(xmlNewDoc(TnUtf8("1.0")))) {}

// With utf8 the bytes come from a QString and a declared encoding is ignored; otherwise the
// declaration decides. The members are assigned after the last check, so a failure leaves the
// document as it was.
void TXMLDocument::Ler(const QByteArray &bytes, bool utf8)
{
    const TnDono<xmlParserCtxt, xmlFreeParserCtxt> leitor(xmlNewParserCtxt());
    QString motivo;
    // The error callback captures nothing and finds the message through this pointer.
    leitor->_private = &motivo;
    xmlSAXHandler &sax = *leitor->sax;
    // Without these handlers nothing from a DTD is stored. The entities of XML itself still work,
    // as the parser knows them without a lookup.
    sax.internalSubset = nullptr;
    sax.externalSubset = nullptr;
    sax.elementDecl = nullptr;
    sax.notationDecl = nullptr;
    sax.unparsedEntityDecl = nullptr;
    sax.attributeDecl = nullptr;
    sax.entityDecl = nullptr;
    sax.getEntity = nullptr;
    sax.getParameterEntity = nullptr;
    sax.serror = [](void *contexto, auto erro) {
        QString &primeiro = *static_cast<QString *>(static_cast<xmlParserCtxt *>(contexto)->_private);
        // Keeps the first message. The entity code is tested separately because, in a document
        // with an external DTD, libxml2 reports an undeclared entity as less than fatal and parses
        // on.
        if (primeiro.isEmpty() && (erro->level == XML_ERR_FATAL || erro->code == XML_WAR_UNDECLARED_ENTITY))
            primeiro = QString("linha %1, %2").arg(erro->line).arg(QString::fromUtf8(erro->message).simplified());
    };
    TnDono<xmlDoc, xmlFreeDoc> documento(xmlCtxtReadMemory(leitor.get(), bytes.constData(), int(bytes.size()), nullptr, nullptr,
                                                           XML_PARSE_NONET | (utf8 ? XML_PARSE_IGNORE_ENC : 0)));
    if (!documento || !motivo.isEmpty())
        throw EXMLDocError(QString("O XML não pôde ser lido: %1").arg(motivo.isEmpty() ? "está vazio." : motivo));
    Version = documento->standalone == -1 ? QString() : Texto(documento->version); // -1: it has no declaration
    // Must be read before the tree is made, whose constructor sets the encoding to UTF-8.
    Encoding = utf8 ? QString() : Texto(documento->encoding);
    arvore = std::make_shared<TXMLNode::TnArvore>(documento.release());
    arvore->Version = Version;
    arvore->Encoding = Encoding;
}

void TXMLDocument::LoadFromXML(const QString &xml)
{
    // A declaration is only allowed at the very start, hence the mark and the blanks are cut off.
    Ler((xml.startsWith(QChar::ByteOrderMark) ? xml.mid(1) : xml).trimmed().toUtf8(), true);
}

void TXMLDocument::LoadFromBytes(const QByteArray &bytes)
{
    try {
        Ler(bytes, false);
    } catch (const EXMLDocError &) {
        // Any failure leads here, not just a wrong encoding. If the text itself is malformed, this
        // second reading raises and its message reaches the caller. On success Encoding is empty,
        // so saving gives UTF-8.
        LoadFromXML(DecodificarTexto(bytes));
    }
}

void TXMLDocument::LoadFromFile(const QString &arquivo) { LoadFromBytes(LerBytesDoArquivo(arquivo)); }

TXMLNode TXMLDocument::DocumentElement() const { return {arvore, xmlDocGetRootElement(arvore->Documento.get())}; }

TXMLNode TXMLDocument::AddChild(const QString &nome, const QString &espacoNomes)
{
    if (DocumentElement())
        throw EXMLDocError("O XML já tem um elemento raiz.");
    // The cast works because xmlDoc and xmlNode begin with the same fields.
    return {arvore, CriarElemento(reinterpret_cast<xmlNode *>(arvore->Documento.get()), nome, espacoNomes)};
}

QByteArray TXMLDocument::Escrever(const QByteArray &codificacao) const
{
    // Without a declaration readers assume UTF-8, so any other encoding forces one: an empty
    // Version with ISO-8859-1 is written as version 1.0. The bytes returned are UTF-8 even then;
    // SaveToBytes converts them.
    const bool declara = !Version.isEmpty() || codificacao.toUpper() != "UTF-8";
    QByteArray bytes = declara ? Declaracao(Version.isEmpty() ? "1.0" : Version, codificacao) : QByteArray();
    // Goes over all top-level nodes, so comments beside the root are written too.
    for (xmlNode *no = arvore->Documento->children; no; no = no->next)
        bytes += Serializar(no);
    return bytes;
}

QString TXMLDocument::XML() const { return QString::fromUtf8(Escrever("UTF-8")); }

QByteArray TXMLDocument::SaveToBytes() const
{
    const QByteArray codificacao = Encoding.isEmpty() ? "UTF-8" : Encoding.toLatin1(), texto = Escrever(codificacao);
    xmlCharEncodingHandler *conversor = xmlFindCharEncodingHandler(codificacao.constData());
    if (!conversor)
        throw EXMLDocError(QString("A codificação \"%1\" não é conhecida.").arg(Encoding));
    // What the encoding doesn't have is written as a number.
    const TnDono<xmlBuffer, xmlBufferFree> convertido(xmlBufferCreate());
    xmlOutputBuffer *saida = xmlOutputBufferCreateBuffer(convertido.get(), conversor);
    // In ISO-8859-1 "ã" becomes one byte, and "€", which it lacks, becomes a reference to 8364.
    xmlOutputBufferWrite(saida, int(texto.size()), texto.constData());
    // Closing flushes the rest and reports conversion errors, so the buffer is read only
    // afterwards.
    if (xmlOutputBufferClose(saida) < 0)
        throw EXMLDocError(QString("O XML não pôde ser escrito em %1.").arg(Encoding));
    return {reinterpret_cast<const char *>(xmlBufferContent(convertido.get())), xmlBufferLength(convertido.get())};
}

// The bytes are complete before the file is touched, so an unknown encoding raises without
// changing it.
void TXMLDocument::SaveToFile(const QString &arquivo) const { GravarBytesNoArquivo(SaveToBytes(), arquivo); }
