#pragma once
#include "nServidorDeTeste.h"
#include <QStringList>
#include <QTemporaryDir>

/// A mail server on this machine. While it exists the product's settings trust it, so the test needs settings of its own, as
/// BancoDeTeste gives. It answers during AguardarEmails().
class TnServidorEmailDeTeste {
public:
    TnServidorEmailDeTeste();
    ~TnServidorEmailDeTeste();

    int Porta() const;
    bool OfereceTLS = true;
    QString Senha = "segredo"; ///< of any user

    struct TnMensagem {
        QString Usuario, De;
        QStringList Para;
        QByteArray Dados; ///< as they came
        /// Decoded.
        QString Cabecalho(const QString &nome) const;
        QString Texto() const;
    };
    std::vector<TnMensagem> Mensagens;
    QByteArray SemTLS; ///< all that came in the clear

private:
    class TnConversa;
    std::unique_ptr<QCoreApplication> aplicacao = CriarAplicacaoDeTeste();
    std::unique_ptr<QTcpServer> servidor;
    QTemporaryDir pasta;
};
