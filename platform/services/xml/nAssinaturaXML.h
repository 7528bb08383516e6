#pragma once
#include "nCertificado.h"
#include <QStringList>

// XML signatures. Signing answers the whole signed text and has checked it; a failure raises, so there is never a
// half-signed document. The certificate always goes into the signature. A signature refers to its own document alone: to all of
// it, or to the one element with that Id (also "id" or "ID").

/// Addresses of the algorithms.
namespace AlgoritmoXML {
inline constexpr char C14N[] = "http://www.w3.org/TR/2001/REC-xml-c14n-20010315";
inline constexpr char C14NWithComments[] = "http://www.w3.org/TR/2001/REC-xml-c14n-20010315#WithComments";
inline constexpr char ExcC14N[] = "http://www.w3.org/2001/10/xml-exc-c14n#";
inline constexpr char ExcC14NWithComments[] = "http://www.w3.org/2001/10/xml-exc-c14n#WithComments";
inline constexpr char EnvelopedSignature[] = "http://www.w3.org/2000/09/xmldsig#enveloped-signature";
inline constexpr char Base64[] = "http://www.w3.org/2000/09/xmldsig#base64";
inline constexpr char RsaSha1[] = "http://www.w3.org/2000/09/xmldsig#rsa-sha1";
inline constexpr char RsaSha256[] = "http://www.w3.org/2001/04/xmldsig-more#rsa-sha256";
inline constexpr char Sha1[] = "http://www.w3.org/2000/09/xmldsig#sha1";
inline constexpr char Sha256[] = "http://www.w3.org/2001/04/xmlenc#sha256";
}

struct TnOpcoesAssinatura {
    QString Canonicalizacao = AlgoritmoXML::C14N;
    QString Assinatura = AlgoritmoXML::RsaSha1;
    QString Resumo = AlgoritmoXML::Sha1;
    /// In order; any other than those above is an error. EnvelopedSignature comes first, and is added where the signature
    /// lies in what it signs.
    QStringList Transformacoes{AlgoritmoXML::EnvelopedSignature, AlgoritmoXML::C14N};
    // What the key information has beside the certificate.
    bool RSAKeyValue = false, X509SubjectName = false;
    /// The signature stands before the first occurrence of this piece of the text: "</Rps>". Without one it follows the signed
    /// element; in the root it is the last child.
    QString Posicao;
};

/// Creates a signature for each element of this name, or for the one with this Id. Only the root may lack an Id.
QString AssinarElementoXML(const QString &xml, const QString &elemento, const TnCertificado &certificado,
                           const TnOpcoesAssinatura &opcoes = {});
/// Fills every Signature that the document has, in document order, with the algorithms that it names.
QString AssinarModelosXML(const QString &xml, const TnCertificado &certificado);

struct TnAssinaturaXML {
    QString Referencia; ///< "#NFe3521…"; empty for the whole document
    /// Content and signature agree with the certificate that it carries. Whether that one is to be trusted isn't looked at.
    bool Valida = false;
    QString Motivo; ///< why not
    TnCertificado Certificado;
};
/// All signatures of a document, in its order.
std::vector<TnAssinaturaXML> VerificarAssinaturasXML(const QString &xml);
/// It has some, and all are valid.
bool AssinaturasXMLValidas(const QString &xml);
