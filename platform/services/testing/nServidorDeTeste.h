#pragma once
#include <QByteArray>
#include <QStringList>
#include <deque>
#include <memory>
#include <string>
#include <vector>

class QCoreApplication;
class QTcpServer;
class QTcpSocket;
struct TnCertificado;

/// The network needs an application; programs without windows have none in their tests. Nothing when there is one.
std::unique_ptr<QCoreApplication> CriarAplicacaoDeTeste();
/// With which the servers of tests prove that they are 127.0.0.1.
const TnCertificado &CertificadoDoServidorDeTeste();

/// A service on this machine that answers as a test says.
///     TnServidorDeTeste servidor;
///     servidor.Respostas = {{200, "<html>…"}};
class TnServidorDeTeste {
public:
    /// The program trusts a server with HTTPS from then on. HttpsComCertificado takes any client certificate, and nobody without one.
    enum TnProtocolo { Http, Https, HttpsComCertificado };
    explicit TnServidorDeTeste(TnProtocolo protocolo = Http);
    ~TnServidorDeTeste();

    /// "http://127.0.0.1:40123"
    QString Endereco() const;
    struct TnResposta {
        int Codigo = 200;
        QByteArray Corpo;
    };
    std::deque<TnResposta> Respostas; ///< one for each request, the last one for all others; without any it stays silent
    std::vector<QByteArray> Pedidos;  ///< what came in, headers and body
    QStringList Certificados;         ///< serial numbers of the clients that showed one, for each request
    /// From now on nobody is at the address.
    void Fechar();

private:
    void Atender(QTcpSocket *cliente);

    TnProtocolo protocolo;
    std::unique_ptr<QCoreApplication> aplicacao = CriarAplicacaoDeTeste();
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
