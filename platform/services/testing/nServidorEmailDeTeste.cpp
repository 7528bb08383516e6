/*
 * An SMTP server for tests that keeps the messages it receives. TnOuvinte passes each raw
 * connection to a TnConversa, which reads line by line, answers from a small state held in espera,
 * and can switch to TLS in the middle of the conversation. A finished message goes into Mensagens
 * of the owner, where Cabecalho and Texto decode it. The constructor also writes the port and the
 * trusted certificate into the product's settings, and the destructor removes them.
 */
#include "nServidorEmailDeTeste.h"
#include "nCertificadosDeTeste.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include <QCoreApplication>
#include <QRegularExpression>
#include <QSslKey>
#include <QSslSocket>
#include <QTcpServer>

namespace {

// The base class would make a plain QTcpSocket of the connection; the descriptor is needed to make
// a QSslSocket that starts in the clear. AoChegar must be set before listening, since calling an
// empty function throws.
struct TnOuvinte : QTcpServer {
    std::function<void(qintptr)> AoChegar;
    void incomingConnection(qintptr conexao) override { AoChegar(conexao); }
};

}

class TnServidorEmailDeTeste::TnConversa : public QSslSocket {
public:
    // The server is the parent and deletes the conversation with itself, so dono is still there
    // for as long as lines come in.
    TnConversa(TnServidorEmailDeTeste &dono, qintptr conexao) : QSslSocket(dono.servidor.get()), dono(dono)
    {
        setSocketDescriptor(conexao);
        setLocalCertificate(QSslCertificate(CertificadoDoServidorDeTeste().Der, QSsl::Der));
        setPrivateKey(QSslKey(CertificadoDoServidorDeTeste().ChavePrivada, QSsl::Rsa));
        setPeerVerifyMode(VerifyNone);
        connect(this, &QSslSocket::readyRead, this, [this] {
            // One signal may bring several lines or half of one; the half stays in the buffer
            // until its end arrives.
            while (canReadLine())
                Ouvir(readLine());
        });
        write("220 pronto\r\n");
    }

private:
    void Ouvir(const QByteArray &linha)
    {
        // Noted before anything is answered, so a password sent without TLS would be found here.
        if (!isEncrypted())
            dono.SemTLS += linha;
        // An empty answer means silence, as for the lines inside a message.
        if (const QByteArray resposta = Responder(linha); !resposta.isEmpty())
            write(resposta + "\r\n");
        // The 220 has to leave in the clear before the handshake starts, hence the flush.
        if (linha == "STARTTLS\r\n") {
            flush();
            startServerEncryption();
        }
    }

    QByteArray Responder(const QByteArray &linha)
    {
        // Taking espera also clears it, so a line belongs to the previous command only once,
        // unless DATA renews it below.
        const QByteArray esperado = std::exchange(espera, {}), comando = linha.left(4);
        const QString endereco = QString(linha).section('<', 1).section('>', 0, 0);
        if (esperado == "AUTH") {
            // AUTH PLAIN sends, in base64, an identity, the user and the password with a zero byte
            // between them; parts 1 and 2 count. value() gives an empty text if one is lacking.
            const QByteArrayList partes = QByteArray::fromBase64(linha).split('\0');
            mensagem.Usuario = partes.value(1);
            return partes.value(2) == dono.Senha ? "235 entre" : "535 recusado";
        }
        // Until the line with a single dot, everything is content, even if it looks like a
        // command.
        if (esperado == "DATA" && linha != ".\r\n") {
            mensagem.Dados += linha;
            espera = esperado;
            return {};
        }
        // While TLS is on offer and not yet in use, EHLO names STARTTLS instead of AUTH PLAIN, so
        // a client has to encrypt before it is invited to log in.
        if (esperado == "DATA")
            dono.Mensagens.push_back(mensagem);
        else if (comando == "EHLO")
            return dono.OfereceTLS && !isEncrypted() ? "250-teste\r\n250 STARTTLS" : "250-teste\r\n250 AUTH PLAIN";
        else if (comando == "STAR")
            return "220 comece";
        else if (comando == "AUTH" || comando == "DATA")
            return (espera = comando) == "AUTH" ? "334 " : "354 mande";
        else if (comando == "MAIL")
            mensagem.De = endereco;
        else if (comando == "RCPT")
            mensagem.Para << endereco;
        // Also the answer to MAIL, RCPT and the end of a message.
        return comando == "QUIT" ? "221 adeus" : "250 certo";
    }

    TnServidorEmailDeTeste &dono;
    TnMensagem mensagem;
    QByteArray espera; ///< the command that the next line belongs to
};

TnServidorEmailDeTeste::TnServidorEmailDeTeste()
{
    auto ouvinte = std::make_unique<TnOuvinte>();
    // Runs only after listen, when servidor already holds the listener that becomes the parent.
    ouvinte->AoChegar = [this](qintptr conexao) { new TnConversa(*this, conexao); };
    servidor = std::move(ouvinte);
    servidor->listen(QHostAddress::LocalHost);
    // Without the key, since a client needs only the certificate to trust the server.
    GravarBytesNoArquivo(CertificadoEmPEM(CertificadoDoServidorDeTeste(), false), pasta.filePath("autoridade.pem"));
    TnINI ini = CriarINIProduto();
    ini.Gravar("Email", "Autoridades", pasta.filePath("autoridade.pem"));
    // The system chooses the port in listen, so it can't be written earlier.
    ini.Gravar("Email", "Porta", QString::number(Porta()));
}

TnServidorEmailDeTeste::~TnServidorEmailDeTeste()
{
    TnINI ini = CriarINIProduto();
    ini.Apagar("Email", "Autoridades");
    ini.Apagar("Email", "Porta");
}

int TnServidorEmailDeTeste::Porta() const { return servidor->serverPort(); }

QString TnServidorEmailDeTeste::TnMensagem::Cabecalho(const QString &nome) const
{
    // Long headers are folded. Between two encoded words the fold isn't part of the text and
    // vanishes; elsewhere it stands for one blank.
    const QString cabecalhos = QString(Dados.left(Dados.indexOf("\r\n\r\n"))).replace("?=\r\n =?", "?==?").replace("\r\n ", " ");
    QString valor = QRegularExpression("^" + nome + ": ([^\r]*)", QRegularExpression::MultilineOption).match(cabecalhos).captured(1);
    static const QRegularExpression palavra(R"(=\?UTF-8\?B\?([^?]*)\?=)");
    // Each pass decodes the first encoded word left, so =?UTF-8?B?U8Ojbw==?= becomes "São". A
    // header that isn't there gives an empty text.
    for (QRegularExpressionMatch achada; (achada = palavra.match(valor)).hasMatch();)
        valor.replace(achada.capturedStart(), achada.capturedLength(),
                      QString::fromUtf8(QByteArray::fromBase64(achada.captured(1).toLatin1())));
    return valor;
}

QString TnServidorEmailDeTeste::TnMensagem::Texto() const
{
    // The decoder skips characters outside base64, so the blank line and the line breaks do no
    // harm. It fits messages whose whole body is one base64 text.
    return QString::fromUtf8(QByteArray::fromBase64(Dados.mid(Dados.indexOf("\r\n\r\n"))));
}
