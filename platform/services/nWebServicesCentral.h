#pragma once
#include "nSOAP.h"
#include <QStringList>

/// The users of an office at the maker's client central. Every call raises when the service fails.
struct TnWebServicesCentral {
    TnSOAP Servico;

    struct TnRetorno {
        int64_t Codigo = 0;
        bool Sucesso = false;
        QString Mensagem;
    };
    static constexpr int UsuarioDesconhecido = 1000; ///< as the code of a search
    static constexpr int MaximoPermissoes = 50;

    QString GerarToken(int64_t cliente, int validade) const;
    QStringList ListarPermissoes() const;
    TnRetorno AutenticarUsuario(const QString &token, const QString &email) const;
    TnRetorno BuscarUsuario(const QString &token, const QString &email) const;
    TnRetorno CriarUsuario(const QString &token, const QString &nome, const QString &email) const;
    /// The service always gets MaximoPermissoes entries.
    TnRetorno GravarPermissoes(const QString &token, const QString &email, const QStringList &permissoes) const;
};
TnWebServicesCentral GetWebServicesCentral();
