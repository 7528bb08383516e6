#include "nServidorDeTeste.h"
#include <QCoreApplication>
#include <QRegularExpression>
#include <QTcpServer>
#include <QTcpSocket>

namespace {

bool Completo(const QByteArray &pedido)
{
    const qsizetype corpo = pedido.indexOf("\r\n\r\n");
    static const QRegularExpression tamanho("content-length: (\\d+)", QRegularExpression::CaseInsensitiveOption);
    return corpo >= 0 && pedido.size() >= corpo + 4 + tamanho.match(QString::fromLatin1(pedido.left(corpo))).captured(1).toInt();
}

}

TnServidorDeTeste::TnServidorDeTeste()
{
    static char nome[] = "teste", *argumentos[] = {nome, nullptr};
    static int quantos = 1;
    if (!QCoreApplication::instance())
        aplicacao = std::make_unique<QCoreApplication>(quantos, argumentos);
    servidor = std::make_unique<QTcpServer>();
    servidor->listen(QHostAddress::LocalHost);
    QObject::connect(servidor.get(), &QTcpServer::newConnection, servidor.get(), [this] {
        QTcpSocket *cliente = servidor->nextPendingConnection();
        QObject::connect(cliente, &QTcpSocket::readyRead, cliente, [this, cliente, pedido = QByteArray()]() mutable {
            pedido += cliente->readAll();
            if (!Completo(pedido))
                return;
            Pedidos.push_back(pedido);
            pedido.clear();
            if (Respostas.empty())
                return;
            const TnResposta resposta = Respostas.front();
            if (Respostas.size() > 1)
                Respostas.pop_front();
            cliente->write("HTTP/1.1 " + QByteArray::number(resposta.Codigo) + " Resposta\r\nConnection: close\r\nContent-Length: "
                           + QByteArray::number(resposta.Corpo.size()) + "\r\n\r\n" + resposta.Corpo);
            cliente->disconnectFromHost();
        });
    });
}

TnServidorDeTeste::~TnServidorDeTeste() = default;

QString TnServidorDeTeste::Endereco() const { return QString("http://127.0.0.1:%1").arg(servidor->serverPort()); }

void TnServidorDeTeste::Fechar() { servidor->close(); }
