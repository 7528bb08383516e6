/*
 * Signs XML and checks XML signatures, with xmlsec on the libxml2 tree under TXMLNode. To sign,
 * AssinarElementoXML builds an empty Signature for each chosen element, while AssinarModelosXML
 * uses those already in the text; both then go through Assinar, which fills them in and checks the
 * finished text again. To check, VerificarAssinaturasXML tries the certificates that each
 * signature carries. Both ways register the Id attributes first, accept only references within the
 * document, and use a new context from CriarContexto for every signature.
 */
#include "nAssinaturaXML.h"
#include "nLiberar.h"
#include "nXMLDocument.h"
#include <QScopeGuard>
#include <libxml/parser.h>
#include <openssl/err.h>
#include <xmlsec/crypto.h>
#include <xmlsec/errors.h>
#include <xmlsec/xmldsig.h>
#include <xmlsec/xmlsec.h>

namespace {

constexpr char DSig[] = "http://www.w3.org/2000/09/xmldsig#";

// Points into texto without copying, so the array must outlive the use.
const xmlChar *Xml(const QByteArray &texto) { return reinterpret_cast<const xmlChar *>(texto.constData()); }

void Iniciar()
{
    // Runs once, even with several threads. A failure is remembered, so every later call throws
    // too.
    static const bool pronto = [] {
        const bool certo = xmlSecInit() >= 0 && xmlSecCryptoAppInit(nullptr) >= 0 && xmlSecCryptoInit() >= 0;
        // Otherwise xmlsec prints its errors to the console; here the callers turn results into
        // exceptions.
        xmlSecErrorsDefaultCallbackEnableOutput(0);
        return certo;
    }();
    if (!pronto)
        throw Exception("A biblioteca de assinatura de XML não pôde ser iniciada.");
}

/// For one signature, made or checked with this key. It reads neither files nor the network, and runs no style sheets.
TnDono<xmlSecDSigCtx, xmlSecDSigCtxDestroy> CriarContexto(const QByteArray &chave, xmlSecKeyDataFormat formato)
{
    Iniciar();
    TnDono<xmlSecDSigCtx, xmlSecDSigCtxDestroy> contexto(xmlSecDSigCtxCreate(nullptr));
    // A reference may be empty, for the whole document, or "#id"; a file or web address makes the
    // operation fail.
    contexto->enabledReferenceUris = xmlSecTransformUriTypeEmpty | xmlSecTransformUriTypeSameDocument;
    contexto->flags |= XMLSEC_DSIG_FLAGS_IGNORE_MANIFESTS;
    // Once the list has an entry, whatever isn't on it is refused; XSLT and XPath are left out on
    // purpose of the list. Digests pass through the same list, so a new digest algorithm has to be
    // added here as well.
    for (const xmlSecTransformId permitida :
         {xmlSecTransformEnvelopedId, xmlSecTransformBase64Id, xmlSecTransformInclC14NId, xmlSecTransformInclC14NWithCommentsId,
          xmlSecTransformInclC14N11Id, xmlSecTransformExclC14NId, xmlSecTransformExclC14NWithCommentsId, xmlSecTransformXPointerId,
          xmlSecTransformSha1Id, xmlSecTransformSha256Id, xmlSecTransformSha384Id, xmlSecTransformSha512Id})
        xmlSecDSigCtxEnableReferenceTransform(contexto.get(), permitida);
    // The context owns the key and frees it. With a key already set, xmlsec doesn't look for
    // another in KeyInfo.
    contexto->signKey = xmlSecCryptoAppKeyLoadMemory(Xml(chave), static_cast<xmlSecSize>(chave.size()), formato, nullptr, nullptr, nullptr);
    if (!contexto->signKey)
        throw Exception("A chave do certificado não pôde ser lida.");
    return contexto;
}

// The path starts at the document, so the result has every Signature in document order, nested
// ones too. Assinar relies on that order.
std::vector<TXMLNode> Assinaturas(const TXMLNode &raiz)
{
    return raiz.SelectNodes(QString("//*[local-name()='Signature' and namespace-uri()='%1']").arg(DSig));
}

using TnIds = std::multimap<QString, TXMLNode>;

/// Without a DTD nobody else knows which attributes name their elements.
TnIds RegistrarIds(const TXMLNode &raiz)
{
    TnIds ids;
    for (const TXMLNode &id : raiz.SelectNodes("//@Id | //@id | //@ID | //@xml:id")) {
        xmlNode *atributo = id.Nativo();
        const QByteArray valor = id.Text().toUtf8();
        // An xml:id may be in the table already, and a repeated value is; neither is added again.
        if (!valor.isEmpty() && !xmlGetID(atributo->doc, Xml(valor)))
            xmlAddID(nullptr, atributo->doc, Xml(valor), reinterpret_cast<xmlAttr *>(atributo));
        ids.emplace(id.Text(), id.ParentNode());
    }
    return ids;
}

std::vector<TXMLNode> Referencias(const TXMLNode &assinatura)
{
    return assinatura.FindNode("SignedInfo").SelectNodes("*[local-name()='Reference']");
}

/// With two elements of one Id, a reader might take the other one for the signed.
void ExigirAlvos(const TXMLNode &assinatura, const TnIds &ids)
{
    for (const TXMLNode &referencia : Referencias(assinatura)) {
        // An empty URI passes, as it means the whole document. "#a" needs exactly one element with
        // that Id: none gives "não existe", two give "se repete". An address without '#' counts as
        // 0 and is refused too.
        const QString uri = referencia.Attribute("URI");
        if (const size_t quantos = uri.startsWith('#') ? ids.count(uri.mid(1)) : 0; !uri.isEmpty() && quantos != 1)
            throw Exception(QString("A assinatura refere-se a \"%1\", que %2 no XML.").arg(uri, quantos ? "se repete" : "não existe"));
    }
}

void Conferir(const TXMLNode &assinatura, const TnIds &ids, const TnCertificado &certificado)
{
    // Must come before the cryptographic check, which would be content with whichever element the
    // table holds.
    ExigirAlvos(assinatura, ids);
    const auto contexto = CriarContexto(certificado.Der, xmlSecKeyDataFormatCertDer);
    // OpenSSL keeps errors in a queue per thread, where later, unrelated calls would find them.
    // The guard empties it on every way out, exceptions included.
    const auto limpar = qScopeGuard(ERR_clear_error);
    // A negative result means that the signature couldn't be processed at all. A digest or value
    // that differs is no error to xmlsec and shows only in the status.
    if (xmlSecDSigCtxVerify(contexto.get(), assinatura.Nativo()) < 0)
        throw Exception("A assinatura está incompleta ou usa um algoritmo que não é aceito.");
    if (contexto->status != xmlSecDSigStatusSucceeded)
        throw Exception("A assinatura não confere com o conteúdo.");
}

TnAssinaturaXML Verificar(const TXMLNode &assinatura, const TnIds &ids)
{
    // The reason given if the loop finds no certificate to try; each failed attempt replaces it.
    TnAssinaturaXML resultado{.Referencia = assinatura.FindNode("SignedInfo").FindNode("Reference").Attribute("URI"),
                              .Motivo = "A assinatura não traz o seu certificado."};
    // Those of the authorities may come with it.
    for (const TXMLNode &incluido : assinatura.FindNode("KeyInfo").SelectNodes("*/*[local-name()='X509Certificate']"))
        try {
            resultado.Certificado = TnCertificado::Ler(QByteArray::fromBase64(incluido.Text().toLatin1()));
            Conferir(assinatura, ids, resultado.Certificado);
            return {resultado.Referencia, true, {}, resultado.Certificado};
        } catch (const Exception &erro) {
            resultado.Motivo = erro.Message();
        }
    return resultado;
}

/// Whatever the template had there gives way to the certificate.
void PreencherChave(const TXMLNode &assinatura, const TnCertificado &certificado, const TnOpcoesAssinatura &opcoes)
{
    // AddChild appends at the end, but KeyInfo belongs directly after SignatureValue, where the
    // schema expects it, so a new one is moved there.
    TXMLNode chave = assinatura.FindNode("KeyInfo");
    if (!chave) {
        chave = assinatura.AddChild("KeyInfo");
        if (const TXMLNode valor = assinatura.FindNode("SignatureValue"))
            xmlAddNextSibling(valor.Nativo(), chave.Nativo());
    }
    chave.SetText({});
    // Left empty on purpose: xmlsec fills it with the public key while signing.
    if (opcoes.RSAKeyValue)
        chave.AddChild("KeyValue");
    const TXMLNode dados = chave.AddChild("X509Data");
    if (opcoes.X509SubjectName)
        dados.AddChild("X509SubjectName").SetText(certificado.SubjectName);
    dados.AddChild("X509Certificate").SetText(certificado.Export());
}

/// Tax services refuse line breaks; these lie outside what is signed.
void TirarQuebras(const TXMLNode &assinatura)
{
    // xmlsec wraps its base64 in lines. SignedInfo, with its DigestValue, mustn't be touched here,
    // because the signature already covers it and one removed break would invalidate it.
    for (const TXMLNode &texto :
         assinatura.SelectNodes("*[local-name()='SignatureValue']/text() | *[local-name()='KeyInfo']/*[local-name()='KeyValue']//text()"))
        texto.SetText(texto.Text().remove('\n'));
}

QString Assinar(const TXMLDocument &documento, const std::vector<TXMLNode> &assinaturas, const TnCertificado &certificado,
                const TnOpcoesAssinatura &opcoes)
{
    if (!certificado.HasPrivateKey())
        throw Exception(QString("O certificado \"%1\" não tem a chave privada.").arg(certificado.NomeSimples));
    const auto limpar = qScopeGuard(ERR_clear_error);
    // Has to wait until the signatures are in the tree, so that the Ids belong to the tree being
    // signed.
    const TnIds ids = RegistrarIds(documento.DocumentElement());
    // In the order given, each signature covers the document as the previous ones left it. KeyInfo
    // is filled first, so xmlsec finds the empty KeyValue.
    for (const TXMLNode &assinatura : assinaturas) {
        ExigirAlvos(assinatura, ids);
        PreencherChave(assinatura, certificado, opcoes);
        // A context holds the state of one operation and can't be used for a second.
        const auto contexto = CriarContexto(certificado.ChavePrivada, xmlSecKeyDataFormatPem);
        if (xmlSecDSigCtxSign(contexto.get(), assinatura.Nativo()) < 0)
            throw Exception("O XML não pôde ser assinado: a assinatura está incompleta ou pede um algoritmo que não é aceito.");
        TirarQuebras(assinatura);
    }

    // What counts is the text. A later signature spoils an earlier one in whose element it lies.
    const QString assinado = documento.XML();
    // Both lists are in document order, one from the tree and one from its text, so the same index
    // means the same signature.
    const std::vector<TXMLNode> todas = Assinaturas(documento.DocumentElement());
    const std::vector<TnAssinaturaXML> conferidas = VerificarAssinaturasXML(assinado);
    // Only the signatures made now must hold; one that was in the document before may be invalid
    // without stopping this.
    for (size_t i = 0; i < todas.size(); ++i)
        if (std::ranges::count(assinaturas, todas[i]) && !conferidas.at(i).Valida)
            throw Exception(
                QString("O XML não pôde ser assinado: a assinatura de \"%1\" deixa de conferir.").arg(conferidas[i].Referencia));
    return assinado;
}

QString IdDe(const TXMLNode &elemento) { return elemento.SelectNode("@Id | @id | @ID").Text(); }

// Climbs from the node towards the root. An element contains itself, and passing the root without
// meeting it gives false.
bool Contem(const TXMLNode &elemento, TXMLNode no)
{
    while (no && no != elemento)
        no = no.ParentNode();
    return bool(no);
}

/// An empty Signature for the element, before the mark if there is one.
TXMLNode CriarModelo(const TXMLNode &elemento, const TXMLNode &marca, const TnOpcoesAssinatura &opcoes)
{
    const bool raiz = !elemento.ParentNode();
    // Without an Id only the root can be signed, by the empty URI that stands for the whole
    // document.
    const QString id = IdDe(elemento);
    if (id.isEmpty() && !raiz)
        throw Exception(QString("O elemento \"%1\" não tem o atributo Id.").arg(elemento.LocalName()));
    // Appended first, then moved: before the mark, or directly after the element. The signature of
    // the root stays inside it, as its last child, since nothing may follow the root. Several
    // signatures at one mark keep the order of their elements.
    const TXMLNode assinatura = (marca ? marca.ParentNode() : raiz ? elemento : elemento.ParentNode()).AddChild("Signature", DSig);
    if (marca)
        xmlAddPrevSibling(marca.Nativo(), assinatura.Nativo());
    else if (!raiz)
        xmlAddNextSibling(elemento.Nativo(), assinatura.Nativo());

    const auto algoritmo = [](const TXMLNode &em, const char *nome, const QString &endereco) {
        em.AddChild(nome).SetAttribute("Algorithm", endereco);
    };
    const TXMLNode dados = assinatura.AddChild("SignedInfo");
    algoritmo(dados, "CanonicalizationMethod", opcoes.Canonicalizacao);
    algoritmo(dados, "SignatureMethod", opcoes.Assinatura);
    const TXMLNode referencia = dados.AddChild("Reference");
    // An Id of "x1" gives "#x1"; ExigirAlvos later demands that it be unique.
    referencia.SetAttribute("URI", id.isEmpty() ? "" : '#' + id);
    QStringList transformacoes = opcoes.Transformacoes;
    // A signature inside the element it signs must leave itself out, or writing its value would
    // change the digest. removeAll tells whether it was asked for and drops repetitions; prepend
    // puts it before any canonicalization, so {c14n, enveloped} becomes {enveloped, c14n}.
    if (transformacoes.removeAll(AlgoritmoXML::EnvelopedSignature) || Contem(elemento, assinatura))
        transformacoes.prepend(AlgoritmoXML::EnvelopedSignature);
    // The subscript gives the same Transforms each time and makes it at first, so an empty list
    // leaves no empty element behind.
    for (const QString &transformacao : transformacoes)
        algoritmo(referencia.ChildNodes()["Transforms"], "Transform", transformacao);
    // After Transforms, as the schema orders it. DigestValue and SignatureValue stay empty until
    // xmlsec fills them.
    algoritmo(referencia, "DigestMethod", opcoes.Resumo);
    referencia.AddChild("DigestValue");
    assinatura.AddChild("SignatureValue");
    return assinatura;
}

}

QString AssinarElementoXML(const QString &xml, const QString &elemento, const TnCertificado &certificado, const TnOpcoesAssinatura &opcoes)
{
    QString marcado = xml;
    // The place is given as text, such as a closing tag, and its first occurrence counts. A
    // processing instruction marks it through the parsing, because afterwards positions in the
    // text mean nothing.
    if (const qsizetype posicao = opcoes.Posicao.isEmpty() ? -1 : xml.indexOf(opcoes.Posicao); posicao >= 0)
        marcado.insert(posicao, "<?lugar-da-assinatura?>");
    const TXMLDocument documento(marcado);
    const TXMLNode raiz = documento.DocumentElement(), marca = raiz.SelectNode(".//processing-instruction('lugar-da-assinatura')");
    // Also raised if the text was found but lies outside the root element, where the mark isn't
    // searched.
    if (!opcoes.Posicao.isEmpty() && !marca)
        throw Exception(QString("O XML não tem lugar para a assinatura antes de \"%1\".").arg(opcoes.Posicao));

    std::vector<TXMLNode> assinaturas;
    // The candidates are gathered before the first model is added, so new Signature elements
    // aren't among them. A prefix in the name is ignored, so "ns:lote" finds every "lote";
    // otherwise the text may be an Id. An empty name matches nothing and ends in the exception
    // below.
    for (const TXMLNode &candidato : raiz.SelectNodes("//*"))
        if (!elemento.isEmpty() && (candidato.LocalName() == elemento.section(':', -1) || IdDe(candidato) == elemento))
            assinaturas.push_back(CriarModelo(candidato, marca, opcoes));
    if (assinaturas.empty())
        throw Exception(QString("O elemento \"%1\" não foi encontrado no XML.").arg(elemento));
    // Before signing, since the mark would otherwise be part of what is signed.
    marca.Remove();
    return Assinar(documento, assinaturas, certificado, opcoes);
}

QString AssinarModelosXML(const QString &xml, const TnCertificado &certificado)
{
    const TXMLDocument documento(xml);
    const std::vector<TXMLNode> assinaturas = Assinaturas(documento.DocumentElement());
    if (assinaturas.empty())
        throw Exception("A Tag Signature não foi encontrada no XML.");
    // Default options touch only KeyInfo here; algorithms and references are those that the
    // templates ask for.
    return Assinar(documento, assinaturas, certificado, {});
}

std::vector<TnAssinaturaXML> VerificarAssinaturasXML(const QString &xml)
{
    // The document object is gone after this line, so the node itself has to keep the tree alive.
    const TXMLNode raiz = TXMLDocument(xml).DocumentElement();
    const TnIds ids = RegistrarIds(raiz);
    std::vector<TnAssinaturaXML> resultados;
    // One result for each signature, in document order, whether it holds or not; a bad signature
    // gives a reason instead of an exception.
    for (const TXMLNode &assinatura : Assinaturas(raiz))
        resultados.push_back(Verificar(assinatura, ids));
    return resultados;
}

bool AssinaturasXMLValidas(const QString &xml)
{
    const std::vector<TnAssinaturaXML> assinaturas = VerificarAssinaturasXML(xml);
    // all_of is true for an empty list, so XML without any signature has to be ruled out first.
    return !assinaturas.empty() && std::ranges::all_of(assinaturas, &TnAssinaturaXML::Valida);
}
