#pragma once
#include "nCertificadoStore.h"
#include <QTemporaryDir>

/// A self-signed certificate with its key, made on the spot. The subject lists its parts as TnCertificado shows them. Without
/// dates it is valid from yesterday for a year. It also serves a server at 127.0.0.1.
TnCertificado CriarCertificadoDeTeste(const QString &subject = "CN=AURORA LTDA:11222333000181, OU=Teste, O=ICP-Brasil, C=BR",
                                      TDateTime de = {}, TDateTime ate = {});
/// As a PEM file has it.
QByteArray CertificadoEmPEM(const TnCertificado &certificado, bool comChave = true);

/// While it exists, the store "My" is an empty one of the test's own.
class TnCertificadosDeTeste {
public:
    TnCertificadosDeTeste() : anterior(std::exchange(TnCertificadoStore::Raiz, pasta.path())) {}
    ~TnCertificadosDeTeste() { TnCertificadoStore::Raiz = anterior; }

    /// Puts it into the store: certificados.Adicionar(CriarCertificadoDeTeste()).
    TnCertificado Adicionar(const TnCertificado &certificado, bool comChave = true) const;

private:
    QTemporaryDir pasta;
    QString anterior;
};
