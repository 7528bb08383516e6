#pragma once
#include "nCertificado.h"
#include <optional>
#include <vector>

class QNetworkReply;
class QNetworkRequest;

/// Speaks with a service over http or https, and waits for its answer; meanwhile windows are painted but take no input.
/// Every failure raises a readable exception: no connection, a peer that can't prove who it is, a refusal, silence.
class TnHTTP {
public:
    /// The kind of content that is sent.
    explicit TnHTTP(const QString &tipoConteudo = {}) : tipoConteudo(tipoConteudo) {}

    std::optional<TnCertificado> Certificado; ///< shown to servers that ask who calls

    void AddToHeader(const QByteArray &nome, const QByteArray &valor) { cabecalho.push_back({nome, valor}); }
    QByteArray GetHttps(const QString &endereco);
    /// What is sent goes to this address only: a redirection counts as a refusal.
    QByteArray PostHttps(const QString &endereco, const QByteArray &corpo);
    QByteArray PatchHttps(const QString &endereco, const QByteArray &corpo);
    /// The same for a page, as its text.
    QString GetPaginaHTTPSViaPost(const QString &endereco, const QByteArray &corpo = {});
    /// Sends a file as the field "file" of a form.
    QByteArray PostFileMultipart(const QString &endereco, const QString &arquivo);
    /// The file is replaced once the whole answer is here, and stays as it is after a failure.
    void Download(const QString &endereco, const QString &arquivo);

    /// Status of the last answer; 0 when there was none.
    int GetResponseCode() const { return codigo; }
    /// Its body, also when it was a refusal.
    const QByteArray &ReplyText() const { return resposta; }

    static inline int TempoLimite = 30'000; ///< of silence, in milliseconds

private:
    QNetworkRequest Pedido(const QString &endereco) const;
    QByteArray Esperar(QNetworkReply &resposta);

    QString tipoConteudo;
    std::vector<std::pair<QByteArray, QByteArray>> cabecalho;
    int codigo = 0;
    QByteArray resposta;
};

/// A page's text. Pages that aren't UTF-8 are taken for Latin-1, whatever they say.
QString DecodificarPagina(const QByteArray &pagina);
