/*
 * Builds a MIME message and sends it over SMTP with libcurl on a background thread. On the
 * caller's thread, Preparar checks server and addresses, reads the settings and copies everything
 * into a TnEnvio, so bad input raises before anything is queued. Enviar works from that copy alone
 * and answers an error text, empty on success. All jobs share the single-threaded pool fila, made
 * on first use; failures return as queued calls to the thread that the pool object belongs to, and
 * AguardarEmails lets these run while it waits.
 */
#include "nEmail.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nLiberar.h"
#include "nPrograma.h"
#include <QCoreApplication>
#include <QDateTime>
#include <QPointer>
#include <QRegularExpression>
#include <QThreadPool>
#include <QUrl>
#include <QUuid>
#include <curl/curl.h>

namespace {

struct TnEndereco {
    QString Nome, Caixa;
};

TnEndereco LerEndereco(const QString &texto)
{
    // The anchors make the whole text count, so leftovers around an address refuse it. The mailbox
    // admits no space or line break, and the dot of the name stops at a line break; neither can
    // therefore start a new SMTP command or header line.
    static const QRegularExpression forma(R"(\A\s*(?:(.*)<)?([^\s<>@,;"]+@[^\s<>@,;"]+)>?\s*\z)");
    const QRegularExpressionMatch partes = forma.match(texto);
    if (!partes.hasMatch())
        throw Exception(QString("\"%1\" não é um endereço de e-mail.").arg(texto.simplified()));
    return {partes.captured(1).remove('"').trimmed(), partes.captured(2)};
}

/// A comma parts addresses only behind one, since names have commas too.
std::vector<TnEndereco> LerEnderecos(const QString &lista)
{
    std::vector<TnEndereco> enderecos;
    for (const QString &grupo : lista.split(';')) {
        QString texto;
        for (const QString &parte : grupo.split(','))
            if ((texto += (texto.isEmpty() ? "" : ",") + parte).contains('@'))
                enderecos.push_back(LerEndereco(std::exchange(texto, {})));
        // A rest without "@" goes to LerEndereco only to be refused there; a blank one, as after a
        // final ";", is skipped.
        if (!texto.trimmed().isEmpty())
            enderecos.push_back(LerEndereco(texto));
    }
    return enderecos;
}

/// Encoded words of RFC 2047: nothing in the text can begin another header.
QByteArray Codificar(const QString &texto)
{
    // Whole code points, not UTF-16 units, so that no character is split between two encoded
    // words.
    const QList<uint> letras = texto.simplified().toUcs4();
    QByteArrayList palavras;
    for (qsizetype i = 0; i < letras.size();) {
        QByteArray bytes;
        // The size is tested before each character of up to 4 bytes, so a word holds at most 39
        // bytes: 52 characters in Base64, 64 with its frame, within the 75 that RFC 2047 allows.
        for (; i < letras.size() && bytes.size() < 36; ++i)
            bytes += QStringView(QChar::fromUcs4(letras[i])).toUtf8();
        palavras << "=?UTF-8?B?" + bytes.toBase64() + "?=";
    }
    return palavras.join("\r\n ");
}

// Without a name only "<caixa>" remains after trimming. An empty list gives no line at all, so an
// unused Cc or Reply-To leaves no empty header.
QByteArray Linha(const QByteArray &nome, const std::vector<TnEndereco> &enderecos)
{
    QByteArrayList textos;
    for (const auto &[quem, caixa] : enderecos)
        textos << (Codificar(quem) + " <" + caixa.toUtf8() + '>').trimmed();
    return textos.isEmpty() ? QByteArray() : nome + ": " + textos.join(",\r\n ") + "\r\n";
}

/// All that the other thread needs.
struct TnEnvio {
    QByteArray Url, Usuario, Senha, Autoridades, Remetente, Mensagem;
    QByteArrayList Destinatarios;
};

QByteArray UrlDoServidor(const QString &servidor, int portaPadrao)
{
    if (servidor.trimmed().isEmpty())
        throw Exception("O servidor de e-mail não está configurado.");
    QUrl url("smtp://" + servidor.trimmed(), QUrl::StrictMode);
    // The text is parsed behind a fixed scheme, so a path or user info typed into the setting
    // shows up here and is refused.
    if (!url.isValid() || url.host().isEmpty() || !url.path().isEmpty() || !url.userInfo().isEmpty())
        throw Exception(QString("\"%1\" não é um servidor de e-mail.").arg(servidor));
    url.setPort(url.port(portaPadrao));
    // The scheme smtps starts TLS with the connection; on other ports the scheme stays smtp and
    // Enviar demands STARTTLS.
    if (url.port() == 465)
        url.setScheme("smtps");
    return url.toEncoded();
}

TnEnvio Preparar(const TnEmail &email)
{
    const TnINI ini = CriarINIProduto();
    TnEnvio envio{UrlDoServidor(email.Servidor, ini.Ler("Email", "Porta", "587").toInt()), email.Usuario.toUtf8(), email.Senha.toUtf8(),
                  ini.Ler("Email", "Autoridades").toUtf8()};
    const TnEndereco de = LerEndereco(email.De);
    envio.Remetente = '<' + de.Caixa.toUtf8() + '>';
    // Blind copies enter the envelope here and get no header below, so the other recipients don't
    // see them.
    for (const QString &lista : {email.Para, email.Copia, email.CopiaOculta})
        for (const TnEndereco &para : LerEnderecos(lista))
            envio.Destinatarios << '<' + para.Caixa.toUtf8() + '>';
    if (envio.Destinatarios.isEmpty())
        throw Exception("O e-mail não tem destinatário.");

    QByteArray &mensagem = envio.Mensagem;
    mensagem = "Date: " + QDateTime::currentDateTime().toString(Qt::RFC2822Date).toUtf8() + "\r\n";
    mensagem += "Message-ID: <" + QUuid::createUuid().toByteArray(QUuid::Id128) + '@' + de.Caixa.section('@', 1).toUtf8() + ">\r\n";
    mensagem += Linha("From", {de}) + Linha("To", LerEnderecos(email.Para)) + Linha("Cc", LerEnderecos(email.Copia))
        + Linha("Reply-To", LerEnderecos(email.ResponderPara));
    mensagem += "Subject: " + Codificar(email.Assunto) + "\r\nMIME-Version: 1.0\r\n";
    mensagem +=
        "Content-Type: " + email.TipoConteudo.simplified().toUtf8() + "; charset=UTF-8\r\nContent-Transfer-Encoding: base64\r\n\r\n";
    // Line ends are first reduced to "\n", else an existing "\r\n" would become "\r\r\n".
    const QByteArray corpo = email.Texto.toUtf8().replace("\r\n", "\n").replace("\n", "\r\n").toBase64();
    for (qsizetype i = 0; i < corpo.size(); i += 76)
        mensagem += corpo.mid(i, 76) + "\r\n";
    return envio;
}

// Read callback of libcurl: each call copies what fits and moves the view past it. Once the view
// is empty it returns 0, which ends the upload.
size_t Entregar(char *destino, size_t tamanho, size_t quantos, void *origem)
{
    auto &resto = *static_cast<QByteArrayView *>(origem);
    const size_t bytes = std::min(tamanho * quantos, size_t(resto.size()));
    memcpy(destino, resto.data(), bytes);
    resto = resto.sliced(qsizetype(bytes));
    return bytes;
}

/// Answers what went wrong.
QString Enviar(const TnEnvio &envio)
{
    TnDono<curl_slist, curl_slist_free_all> destinatarios;
    // Ownership is released before the append because the list's head usually comes back
    // unchanged, and reset would otherwise free the very list it is given.
    for (const QByteArray &para : envio.Destinatarios)
        destinatarios.reset(curl_slist_append(destinatarios.release(), para.constData()));
    QByteArrayView resto = envio.Mensagem;
    char motivo[CURL_ERROR_SIZE] = {};

    // Declared after the list, the view and the error buffer, so the handle that points to them is
    // destroyed first.
    const TnDono<CURL, curl_easy_cleanup> conexao(curl_easy_init());
    // curl_easy_setopt is variadic and reads numeric options as long, hence 1L and the cast below.
    const auto opcao = [&](CURLoption qual, auto valor) { curl_easy_setopt(conexao.get(), qual, valor); };
    opcao(CURLOPT_URL, envio.Url.constData());
    // The transfer fails if TLS can't be had, instead of going on in plain text with the password.
    opcao(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    if (!envio.Autoridades.isEmpty())
        opcao(CURLOPT_CAINFO, envio.Autoridades.constData());
    if (!envio.Usuario.isEmpty()) {
        opcao(CURLOPT_USERNAME, envio.Usuario.constData());
        opcao(CURLOPT_PASSWORD, envio.Senha.constData());
    }
    opcao(CURLOPT_MAIL_FROM, envio.Remetente.constData());
    opcao(CURLOPT_MAIL_RCPT, destinatarios.get());
    opcao(CURLOPT_UPLOAD, 1L);
    opcao(CURLOPT_READFUNCTION, &Entregar);
    opcao(CURLOPT_READDATA, &resto);
    // Timeouts must not use signals, since this runs outside the main thread.
    opcao(CURLOPT_NOSIGNAL, 1L);
    opcao(CURLOPT_CONNECTTIMEOUT, 30L);
    // Bounds the whole transfer in seconds; a stalled server would otherwise block every message
    // queued behind it.
    opcao(CURLOPT_TIMEOUT, 120L);
    opcao(CURLOPT_ERRORBUFFER, &motivo[0]);
    switch (const CURLcode resultado = curl_easy_perform(conexao.get()); resultado) {
    case CURLE_OK: return {};
    case CURLE_LOGIN_DENIED: return "o servidor recusou o usuário ou a senha.";
    case CURLE_USE_SSL_FAILED: return "o servidor não oferece uma conexão segura (TLS).";
    case CURLE_PEER_FAILED_VERIFICATION: return QString("o servidor não provou quem é (%1).").arg(motivo);
    default: return *motivo ? motivo : curl_easy_strerror(resultado);
    }
}

/// One message after the other. It goes with the application, and sends the rest first.
QPointer<QThreadPool> fila;

}

void EnviarEmailDiretoEmSegundoPlano(const TnEmail &email, std::function<void(const QString &)> aoFalhar)
{
    // A static local, so libcurl is set up once, before a pool thread can use it.
    [[maybe_unused]] static const CURLcode iniciado = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (!aoFalhar)
        aoFalhar = [](const QString &erro) { nMessageDlg(erro, mtError); };
    const TnEnvio envio = Preparar(email);
    const QString falha = QString("O e-mail \"%1\" para %2 não foi enviado: ").arg(email.Assunto, email.Para);
    if (!QCoreApplication::instance()) { // nothing would bring the failure back
        if (const QString erro = Enviar(envio); !erro.isEmpty())
            aoFalhar(falha + erro);
        return;
    }
    if (!fila) {
        fila = new QThreadPool(QCoreApplication::instance());
        fila->setMaxThreadCount(1);
    }
    // Everything is captured by value, as the caller's message may be gone when the job runs.
    fila->start([envio, falha, aoFalhar, destino = fila.data()] {
        if (const QString erro = Enviar(envio); !erro.isEmpty()) {
            qWarning("%s", qUtf8Printable(falha + erro)); // the program may be ending
            QMetaObject::invokeMethod(destino, [aoFalhar, texto = falha + erro] { aoFalhar(texto); }, Qt::QueuedConnection);
        }
    });
}

void AguardarEmails()
{
    // Waits in steps of 5 ms and handles events after each, also after the step that finds the
    // pool idle; so a failure queued by the last message is still delivered before the return.
    for (bool fim = !fila; !fim; QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents))
        fim = fila->waitForDone(5);
}
