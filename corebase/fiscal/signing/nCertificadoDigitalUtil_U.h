#pragma once
#include "nCertificado.h"
#include <optional>

namespace nCertificadoDigitalUtil_U {

/// Finds the user's certificates, and reads whose the current one is from its subject: "CN=NAME:NUMBER, OU=…".
class TnCertificadoDigitalUtil {
public:
    /// None when the store can't be read.
    static ICertificates2 CarregarCertificados();
    /// In any letter case.
    static std::optional<ICertificate2> CarregarCertificadoPeloSerial(const QString &serial);

    void SetCertificado(const ICertificate2 &certificado) { subjectName = certificado.SubjectName; }
    /// Raises while no certificate is the current one; so do the questions about it.
    void ValidarCertificado() const;
    bool CertificadoTemInscricaoFederalVinculada() const { return subjectName && subjectName->contains(u':'); }
    /// With its signs; empty when it has none.
    QString PegarInscricaoFederalCertificado() const;
    QString PegarNomeEmpresaCertificado() const;

private:
    std::optional<QString> subjectName;
};

TnCertificadoDigitalUtil &ControleCertificadoDigitalUtil();
void ControleCertificadoDigitalUtilDestroy();

}
