#pragma once
#include "nDateTime.h"
#include "nExcecoes.h"
#include <QByteArray>
#include <QString>
#include <vector>

/// A digital certificate, with its private key where the file has it.
struct TnCertificado {
    /// "CN=NAME:NUMBER, OU=…, O=…, C=BR". An e-mail address is "E=": at the end, or behind a name that has no number.
    QString SubjectName;
    QString IssuerName;
    QString SerialNumber;                 ///< hexadecimal, in upper case
    TDateTime ValidFromDate, ValidToDate; ///< by the workstation's clock
    QString NomeSimples;                  ///< what follows "CN="
    QString AlgoritmoChave;               ///< its number: "1.2.840.113549.1.1.1" is RSA

    QByteArray Der;
    std::vector<QByteArray> Cadeia; ///< of the authorities that came with it
    QByteArray ChavePrivada;        ///< PEM, in clear: for the signer and TLS alone

    bool HasPrivateKey() const { return !ChavePrivada.isEmpty(); }
    bool ValidoEm(TDateTime momento) const { return ValidFromDate <= momento && momento <= ValidToDate; }
    /// The certificate without its key, in Base64 on one line.
    QString Export() const { return QString::fromLatin1(Der.toBase64()); }

    /// From the content of a PKCS#12, PEM or DER file. Raises ESenhaCertificado for a wrong password, else Exception.
    static TnCertificado Ler(const QByteArray &conteudo, const QString &senha = {});
};
using ICertificate2 = TnCertificado;
using ICertificates2 = std::vector<TnCertificado>;

class ESenhaCertificado : public Exception {
public:
    ESenhaCertificado() : Exception("A senha do certificado não confere.") {}
};
