#pragma once
#include <QByteArray>
#include <QString>
#include <deque>
#include <memory>
#include <string>
#include <vector>

class QCoreApplication;
class QTcpServer;

/// A service on this machine that answers as a test says.
///     TnServidorDeTeste servidor;
///     servidor.Respostas = {{200, "<html>…"}};
class TnServidorDeTeste {
public:
    TnServidorDeTeste();
    ~TnServidorDeTeste();

    /// "http://127.0.0.1:40123"
    QString Endereco() const;
    struct TnResposta {
        int Codigo = 200;
        QByteArray Corpo;
    };
    std::deque<TnResposta> Respostas; ///< one for each request, the last one for all others; without any it stays silent
    std::vector<QByteArray> Pedidos;  ///< what came in, headers and body
    /// From now on nobody is at the address.
    void Fechar();

private:
    std::unique_ptr<QCoreApplication> aplicacao; ///< the network needs one; programs without windows have none in their tests
    std::unique_ptr<QTcpServer> servidor;
};

/// What a call raised.
template <class Acao> std::string ErroDe(Acao acao)
{
    try {
        acao();
    } catch (const std::exception &erro) {
        return erro.what();
    }
    return "nothing was raised";
}
