#pragma once
#include "nCertificado.h"
#include <optional>

namespace AssinadorXML_U {

/// Signs a file that has its Signature templates already; they say what is signed and how. All of them are signed and checked, or
/// an error is raised and the document stays as it was.
class TAssinadorXML {
public:
    /// The key information gives way to the certificate. It is the only form that the tax services take, and the only one written.
    static constexpr int CertificadosEPurge = 6;

    /// The three steps below at once; answers the signed text.
    QString AssinarXML(const QString &arquivo, const TnCertificado &certificado);

    bool InitObjects();
    /// Lines lose the blanks at their ends, and empty ones go.
    bool LoadXML(const QString &arquivo);
    bool SignXML(int fwWriteKeyInfo, const TnCertificado &certificado);
    QString XML() const { return documento.value_or(QString()); }
    void CleanObjects() { documento.reset(); }

    // Let the person choose one of their own that has its key, whatever store is named. Nothing when they give up.
    static std::optional<TnCertificado> PegarCertificado(const QString &local = "My");
    static std::optional<TnCertificado> PegarCertificadoDataValida(const QString &local = "My");

private:
    std::optional<QString> documento; ///< from InitObjects on
};

}
