#pragma once
#include <QString>

/// A user as a person of the help desk.
struct TRecordUsuarioMovidesk {
    QString Id; ///< there; empty while it isn't known
    QString Nome, Email;
    bool Ativo = true;
};

/// The help desk Movidesk. Its address is a setting, its token one of the general options.
class TnIntegracaoMovidesk {
public:
    /// Both are there.
    bool DeveIntegrarMoviDesk() const;
    /// The identification of the person with this e-mail address; empty when there is none. Raises when the service fails.
    QString BuscarUsuario(const TRecordUsuarioMovidesk &usuario) const;
    /// An active user has this address. The help desk has one person for it, who must not be switched off with another user.
    bool EmailEmUso(const QString &email) const;
    // They answer what went wrong; empty when nothing did.
    QString CriarUsuario(const TRecordUsuarioMovidesk &usuario) const;
    QString AtualizarUsuario(const TRecordUsuarioMovidesk &usuario) const;

    /// Its chat has an address of its own in the settings, and is off without one.
    static bool HabilitarMovidesk();
    void AbrirChatBrowserCriptografado() const;
};
inline TnIntegracaoMovidesk IntegracaoMovidesk() { return {}; }
