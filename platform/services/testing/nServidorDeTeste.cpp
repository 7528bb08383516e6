/*
 * A small HTTP or HTTPS server on a free local port, driven by Qt signals. It lives on the thread
 * of the test and answers only while that thread handles events, as a waiting client does. Each
 * connection collects its bytes until the request is complete, records it, and sends the next
 * prepared answer. All secure servers share one certificate, which is also the one that clients
 * are made to trust.
 */
#include "nServidorDeTeste.h"
#include "nCertificadosDeTeste.h"
#include <QCoreApplication>
#include <QRegularExpression>
#include <QTcpServer>
#include <QTcpSocket>
#include <QSslKey>
#include <QSslServer>
#include <QSslSocket>

namespace {

// A request may arrive in pieces. It is complete at the blank line plus the announced body: with a
// head of 50 bytes and Content-Length 10, at 64. Without that header the number reads as 0, so a
// GET ends at its blank line.
bool Completo(const QByteArray &pedido)
{
    const qsizetype corpo = pedido.indexOf("\r\n\r\n");
    static const QRegularExpression tamanho("content-length: (\\d+)", QRegularExpression::CaseInsensitiveOption);
    return corpo >= 0 && pedido.size() >= corpo + 4 + tamanho.match(QString::fromLatin1(pedido.left(corpo))).captured(1).toInt();
}

std::unique_ptr<QTcpServer> CriarServidorSeguro(bool pedeCertificado)
{
    const QSslCertificate certificado(CertificadoDoServidorDeTeste().Der, QSsl::Der);
    QSslConfiguration tls = QSslConfiguration::defaultConfiguration();
    // This replaces the list of authorities for the whole process, and nothing puts the old one
    // back.
    tls.setCaCertificates({certificado});
    QSslConfiguration::setDefaultConfiguration(tls);

    // The defaults were set before this, so the server's key stays out of the configuration that
    // clients use.
    tls.setLocalCertificate(certificado);
    tls.setPrivateKey(QSslKey(CertificadoDoServidorDeTeste().ChavePrivada, QSsl::Rsa));
    // QueryPeer asks for a certificate but lets the handshake succeed without one; Atender then
    // turns such a client away.
    tls.setPeerVerifyMode(pedeCertificado ? QSslSocket::QueryPeer : QSslSocket::VerifyNone);
    auto servidor = std::make_unique<QSslServer>();
    servidor->setSslConfiguration(tls);
    return servidor;
}

}

std::unique_ptr<QCoreApplication> CriarAplicacaoDeTeste()
{
    // QCoreApplication keeps references to both arguments, so they must outlive it.
    static char nome[] = "teste", *argumentos[] = {nome, nullptr};
    static int quantos = 1;
    return QCoreApplication::instance() ? nullptr : std::make_unique<QCoreApplication>(quantos, argumentos);
}

const TnCertificado &CertificadoDoServidorDeTeste()
{
    static const TnCertificado certificado = CriarCertificadoDeTeste("CN=Servidor de teste");
    return certificado;
}

TnServidorDeTeste::TnServidorDeTeste(TnProtocolo protocolo) : protocolo(protocolo)
{
    servidor = protocolo == Http ? std::make_unique<QTcpServer>() : CriarServidorSeguro(protocolo == HttpsComCertificado);
    servidor->listen(QHostAddress::LocalHost);
    // A secure server announces a connection after its handshake, so Atender can already read the
    // client's certificate.
    QObject::connect(servidor.get(), &QTcpServer::pendingConnectionAvailable, servidor.get(),
                     [this] { Atender(servidor->nextPendingConnection()); });
}

void TnServidorDeTeste::Atender(QTcpSocket *cliente)
{
    const QByteArray mostrado = protocolo == Http ? QByteArray() : static_cast<QSslSocket *>(cliente)->peerCertificate().toDer();
    if (protocolo == HttpsComCertificado && mostrado.isEmpty())
        return cliente->disconnectFromHost();
    // The lambda is mutable and owns pedido, so every connection gathers its own bytes.
    QObject::connect(cliente, &QTcpSocket::readyRead, cliente, [this, cliente, mostrado, pedido = QByteArray()]() mutable {
        pedido += cliente->readAll();
        if (!Completo(pedido))
            return;
        // Recorded before the answer is chosen, so requests that stay unanswered can be examined
        // too.
        Pedidos.push_back(pedido);
        pedido.clear();
        if (!mostrado.isEmpty())
            Certificados << TnCertificado::Ler(mostrado).SerialNumber;
        // The connection stays open without a word, which is what lets a client run into its time
        // limit.
        if (Respostas.empty())
            return;
        // A copy, since the front may be removed before it is written.
        const TnResposta resposta = Respostas.front();
        if (Respostas.size() > 1)
            Respostas.pop_front();
        cliente->write("HTTP/1.1 " + QByteArray::number(resposta.Codigo) + " Resposta\r\nConnection: close\r\nContent-Length: "
                       + QByteArray::number(resposta.Corpo.size()) + "\r\n\r\n" + resposta.Corpo);
        // Pending bytes are still sent before the connection closes.
        cliente->disconnectFromHost();
    });
}

// Defined here because the header only declares the Qt classes that the unique_ptrs delete.
TnServidorDeTeste::~TnServidorDeTeste() = default;

QString TnServidorDeTeste::Endereco() const
{
    return QString("%1://127.0.0.1:%2").arg(protocolo == Http ? "http" : "https").arg(servidor->serverPort());
}

// serverPort() is 0 once nothing listens, so Endereco() must be taken before.
void TnServidorDeTeste::Fechar() { servidor->close(); }
