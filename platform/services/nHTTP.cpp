/*
 * Makes blocking HTTP requests with Qt's asynchronous network classes. Each call lets Pedido check
 * the address and build the request, sends it through a network manager of its own, and passes the
 * reply to Esperar, which runs an event loop until the end and turns failures into exceptions.
 * Esperar stores status and body before it raises, so both can be read after a refusal. If Pedido
 * raises, nothing was sent and they still belong to the previous call.
 */
#include "nHTTP.h"
#include "nExcecoes.h"
#include "nUtilArquivo.h"
#include <QEventLoop>
#include <QHttpMultiPart>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QStringDecoder>
#include <QSslKey>

namespace {

QSslConfiguration ComCertificado(const TnCertificado &certificado)
{
    // The own certificate comes first and its issuers follow, the order in which TLS presents a
    // chain.
    QList<QSslCertificate> cadeia{QSslCertificate(certificado.Der, QSsl::Der)};
    for (const QByteArray &autoridade : certificado.Cadeia)
        cadeia << QSslCertificate(autoridade, QSsl::Der);
    // The key is read with the algorithm of the own certificate, so the two have to be of the same
    // kind.
    const QSslKey chave(certificado.ChavePrivada, cadeia.first().publicKey().algorithm());
    if (chave.isNull())
        throw Exception("Não foi possível obter o certificado");
    QSslConfiguration tls = QSslConfiguration::defaultConfiguration();
    tls.setLocalCertificateChain(cadeia);
    tls.setPrivateKey(chave);
    return tls;
}

}

QNetworkRequest TnHTTP::Pedido(const QString &endereco) const
{
    if (endereco.isEmpty())
        throw Exception("O endereço do serviço não está configurado.");
    const QUrl url(endereco, QUrl::StrictMode);
    if (!url.isValid() || url.host().isEmpty() || (url.scheme() != "http" && url.scheme() != "https"))
        throw Exception(QString("O endereço do serviço não é válido: %1").arg(url.host()));
    QNetworkRequest pedido(url);
    // When this runs out Qt aborts the reply with OperationCanceledError, which Esperar reports as
    // silence.
    pedido.setTransferTimeout(TempoLimite);
    if (!tipoConteudo.isEmpty())
        pedido.setHeader(QNetworkRequest::ContentTypeHeader, tipoConteudo);
    // Set after the content type, and setRawHeader replaces: of two entries with the same name the
    // later one wins.
    for (const auto &[nome, valor] : cabecalho)
        pedido.setRawHeader(nome, valor);
    if (Certificado)
        pedido.setSslConfiguration(ComCertificado(*Certificado));
    return pedido;
}

QByteArray TnHTTP::GetHttps(const QString &endereco)
{
    QNetworkAccessManager rede;
    // Declared after the manager, so the reply is destroyed first and not a second time as the
    // manager's child. The manager keeps Qt's default policy, which follows redirections unless
    // they lead from https to http.
    const std::unique_ptr<QNetworkReply> pendente(rede.get(Pedido(endereco)));
    return Esperar(*pendente);
}

QByteArray TnHTTP::PostHttps(const QString &endereco, const QByteArray &corpo)
{
    QNetworkAccessManager rede;
    // The redirection itself becomes the answer, and its status of 300 or more makes Esperar
    // raise.
    rede.setRedirectPolicy(QNetworkRequest::ManualRedirectPolicy);
    const std::unique_ptr<QNetworkReply> pendente(rede.post(Pedido(endereco), corpo));
    return Esperar(*pendente);
}

QByteArray TnHTTP::PatchHttps(const QString &endereco, const QByteArray &corpo)
{
    QNetworkAccessManager rede;
    rede.setRedirectPolicy(QNetworkRequest::ManualRedirectPolicy);
    const std::unique_ptr<QNetworkReply> pendente(rede.sendCustomRequest(Pedido(endereco), "PATCH", corpo));
    return Esperar(*pendente);
}

QString TnHTTP::GetPaginaHTTPSViaPost(const QString &endereco, const QByteArray &corpo)
{
    return DecodificarPagina(PostHttps(endereco, corpo));
}

QByteArray TnHTTP::PostFileMultipart(const QString &endereco, const QString &arquivo)
{
    QHttpPart parte;
    // Percent-encoding keeps quotes and line breaks in a file name from ending the header; a space
    // becomes %20.
    parte.setRawHeader("Content-Disposition",
                       "form-data; name=\"file\"; filename=\"" + QUrl::toPercentEncoding(NomeArquivoSeguro(arquivo)) + '"');
    parte.setBody(LerBytesDoArquivo(arquivo));
    QHttpMultiPart corpo(QHttpMultiPart::FormDataType);
    corpo.append(parte);
    QNetworkRequest pedido = Pedido(endereco);
    // Replaces the type given to the constructor, which would lack the boundary that the server
    // needs to find the parts.
    pedido.setHeader(QNetworkRequest::ContentTypeHeader, "multipart/form-data; boundary=\"" + corpo.boundary() + '"');
    QNetworkAccessManager rede;
    rede.setRedirectPolicy(QNetworkRequest::ManualRedirectPolicy);
    const std::unique_ptr<QNetworkReply> pendente(rede.post(pedido, &corpo));
    return Esperar(*pendente);
}

void TnHTTP::Download(const QString &endereco, const QString &arquivo) { GravarBytesNoArquivo(GetHttps(endereco), arquivo); }

QByteArray TnHTTP::Esperar(QNetworkReply &pendente)
{
    // A reply that has already finished won't signal again, and the loop would never end.
    if (!pendente.isFinished()) {
        QEventLoop espera;
        QObject::connect(&pendente, &QNetworkReply::finished, &espera, &QEventLoop::quit);
        espera.exec(QEventLoop::ExcludeUserInputEvents);
    }
    // Without an HTTP answer the attribute is missing and this gives 0.
    codigo = pendente.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    resposta = pendente.isOpen() ? pendente.readAll() : QByteArray();
    // Addresses can hold tokens: messages name the host only.
    const QString servidor = pendente.url().host();
    // Tested before the status, because a server can send 200 and then fall silent halfway through
    // the body.
    if (pendente.error() == QNetworkReply::OperationCanceledError)
        throw Exception(QString("%1 não respondeu a tempo.").arg(servidor));
    // Qt sees no error in an unfollowed redirection, so the status decides. For a 404 it does
    // report one, and testing here first gives the message with code and reason.
    if (codigo >= 300)
        throw Exception(QString("%1 recusou o pedido: %2 %3")
                            .arg(servidor)
                            .arg(codigo)
                            .arg(pendente.attribute(QNetworkRequest::HttpReasonPhraseAttribute).toString()));
    if (pendente.error() != QNetworkReply::NoError)
        throw Exception(QString("Não foi possível falar com %1: %2").arg(servidor, pendente.errorString()));
    return resposta;
}

QString DecodificarPagina(const QByteArray &pagina)
{
    QStringDecoder utf8(QStringDecoder::Utf8);
    const QString texto = utf8(pagina);
    // The "á" of a Latin-1 "Olá!" is the byte E1, which can't stand before "!" in UTF-8; that
    // error makes the whole page be read again as Latin-1.
    return utf8.hasError() ? QString::fromLatin1(pagina) : texto;
}
