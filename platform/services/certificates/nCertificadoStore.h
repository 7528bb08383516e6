#pragma once
#include "nCertificado.h"
#include <functional>
#include <optional>

/// The certificates of this user: a folder of PKCS#12 and PEM files among the settings, with their passwords enciphered.
///     if (const auto certificado = TnCertificadoStore().PeloSerial(serial))
///         http.Certificado = *certificado;
class TnCertificadoStore {
public:
    /// The name is the same in any letter case.
    explicit TnCertificadoStore(const QString &nome = "My");

    /// By subject, the one that lasts longest first. A file that can't be opened is left out.
    ICertificates2 Certificates() const;
    // In any letter case.
    std::optional<TnCertificado> PeloSerial(const QString &serial) const;
    /// Of a certificate that was renewed, the newest.
    std::optional<TnCertificado> PeloSubject(const QString &subject) const;

    /// Keeps a copy of the file. Raises, and keeps nothing, when it doesn't open with this password.
    TnCertificado Adicionar(const QString &arquivo, const QString &senha = {}) const;

    using TnFiltro = std::function<bool(const TnCertificado &)>;
    /// Lets the person choose among those that pass the filter, or add a file. Nothing when they give up. Without a title it is
    /// "Certificado disponível" or "Certificados disponíveis".
    std::optional<TnCertificado> Select(const TnFiltro &filtro = {}, const QString &titulo = {},
                                        const QString &texto = "Selecione o Certificado Digital para uso") const;
    /// Lets the person add a file, and asks for its password.
    std::optional<TnCertificado> PedirArquivo() const;
    /// How the choice shows it.
    static QString Descrever(const TnCertificado &certificado);

    const QString &Pasta() const { return pasta; }
    /// Where the stores lie instead of among the settings; empty gives those back.
    static inline QString Raiz;

private:
    std::optional<TnCertificado> Procurar(QString TnCertificado::*campo, const QString &valor) const;
    QString pasta;
};
