/*
 * Reads a certificate from the bytes of a PEM, DER or PKCS#12 file and describes it in plain
 * values. Ler picks the reader by the look of the bytes; either reader hands back the certificates
 * and the key, if there is one, as a TnConteudo. The certificate that fits the key is described,
 * and the others go into the chain as DER. A wrong password raises ESenhaCertificado, so that
 * callers can tell it from an unreadable file.
 */
#include "nCertificado.h"
#include "nLiberar.h"
#include <QDateTime>
#include <QScopeGuard>
#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/pkcs12.h>
#include <openssl/provider.h>

namespace {

using TnBio = TnDono<BIO, BIO_free>;
using TnX509 = TnDono<X509, X509_free>;

/// What a file holds.
struct TnConteudo {
    std::vector<TnX509> Certificados;
    // Empty when the file has no key, which is no error.
    TnDono<EVP_PKEY, EVP_PKEY_free> Chave;
};

// The BIO reads straight from these bytes without copying them, so they must outlive it.
TnBio Abrir(const QByteArray &bytes) { return TnBio(BIO_new_mem_buf(bytes.constData(), int(bytes.size()))); }

// Without a callback OpenSSL takes the last argument as the password, ending in a zero. Even an
// empty password is a valid pointer here; a null one would make it ask at the terminal.
TnConteudo LerPEM(const QByteArray &bytes, QByteArray senha)
{
    TnConteudo conteudo;
    const TnBio entrada = Abrir(bytes);
    // Ends when no further certificate is found. That leaves an error in OpenSSL's queue, which
    // Ler clears.
    while (X509 *certificado = PEM_read_bio_X509(entrada.get(), nullptr, nullptr, senha.data()))
        conteudo.Certificados.emplace_back(certificado);
    // Begins again from the start, because the key may stand before the certificates and the first
    // BIO has been read to its end.
    conteudo.Chave.reset(PEM_read_bio_PrivateKey(Abrir(bytes).get(), nullptr, nullptr, senha.data()));
    if (!conteudo.Chave && bytes.contains("ENCRYPTED"))
        throw ESenhaCertificado();
    return conteudo;
}

TnConteudo LerBinario(const QByteArray &bytes, const QByteArray &senha)
{
    TnConteudo conteudo;
    // Each attempt opens the bytes anew, since a failed one may have consumed some. Bytes that are
    // neither format give an empty result, and Ler raises for it.
    if (X509 *sozinho = d2i_X509_bio(Abrir(bytes).get(), nullptr)) {
        conteudo.Certificados.emplace_back(sozinho);
    } else if (const TnDono<PKCS12, PKCS12_free> pacote{d2i_PKCS12_bio(Abrir(bytes).get(), nullptr)}) {
        EVP_PKEY *chave = nullptr;
        X509 *proprio = nullptr;
        STACK_OF(X509) *outros = nullptr;
        if (!PKCS12_parse(pacote.get(), senha.constData(), &chave, &proprio, &outros)) {
            // A failed MAC check means a wrong password. A package without a MAC offers no such
            // check, so there any failure is put down to the password.
            if (ERR_GET_REASON(ERR_peek_last_error()) == PKCS12_R_MAC_VERIFY_FAILURE || !PKCS12_mac_present(pacote.get()))
                throw ESenhaCertificado();
            return {};
        }
        conteudo.Chave.reset(chave);
        if (proprio)
            conteudo.Certificados.emplace_back(proprio);
        // Shifting hands each certificate over to its new owner and ends on an empty or null
        // stack. After that only the stack itself is left to free.
        while (X509 *outro = sk_X509_shift(outros))
            conteudo.Certificados.emplace_back(outro);
        sk_X509_free(outros);
    }
    return conteudo;
}

// The 1 asks for the dotted number even where OpenSSL knows a name.
QString Numero(const ASN1_OBJECT *objeto)
{
    char texto[128] = {};
    OBJ_obj2txt(texto, sizeof texto, objeto, 1);
    return texto;
}

using TnPartes = std::vector<std::pair<QString, QString>>;

/// The most specific first, in whatever order the authority wrote them.
TnPartes PartesDoNome(const X509_NAME *nome)
{
    TnPartes partes;
    for (int i = X509_NAME_entry_count(nome) - 1; i >= 0; --i) {
        const X509_NAME_ENTRY *parte = X509_NAME_get_entry(nome, i);
        const ASN1_OBJECT *tipo = X509_NAME_ENTRY_get_object(parte);
        const int nid = OBJ_obj2nid(tipo);
        unsigned char *valor = nullptr;
        // A negative size means that the text couldn't be converted; the part then stays with an
        // empty value.
        const int tamanho = ASN1_STRING_to_UTF8(&valor, X509_NAME_ENTRY_get_data(parte));
        partes.emplace_back(nid == NID_pkcs9_emailAddress ? "E"
                                : nid == NID_undef        ? Numero(tipo)
                                                          : OBJ_nid2sn(nid),
                            QString::fromUtf8(reinterpret_cast<char *>(valor), std::max(tamanho, 0)));
        OPENSSL_free(valor);
    }
    // Readers take the number from the colon up to ", OU=", and a name without one up to ", E=".
    const bool comNumero = std::ranges::any_of(partes, [](const auto &parte) { return parte.first == "CN" && parte.second.contains(':'); });
    const QStringList ordem = comNumero ? QStringList{"CN", "OU", "", "O", "C", "E"} : QStringList{"CN", "E", "OU", "", "O", "C"};
    // Types outside the list take the place of the empty entry. The sort is stable, so several
    // parts of one type keep the reversed order from the loop above.
    std::ranges::stable_sort(partes, {}, [&](const auto &parte) { return ordem.indexOf(ordem.contains(parte.first) ? parte.first : ""); });
    return partes;
}

QString Juntar(const TnPartes &partes)
{
    QStringList textos;
    for (const auto &[tipo, valor] : partes)
        textos << tipo + '=' + valor;
    return textos.join(", ");
}

// Certificates keep their times in UTC; the result is in local time. In tm the years count from
// 1900 and the months from 0. A time that can't be read gives an empty date.
TDateTime Momento(const ASN1_TIME *tempo)
{
    tm utc{};
    if (!ASN1_TIME_to_tm(tempo, &utc))
        return {};
    const QDateTime local =
        QDateTime({utc.tm_year + 1900, utc.tm_mon + 1, utc.tm_mday}, {utc.tm_hour, utc.tm_min, utc.tm_sec}, Qt::UTC).toLocalTime();
    return EncodeDateTime(local.date().year(), local.date().month(), local.date().day(), local.time().hour(), local.time().minute(),
                          local.time().second());
}

// The bytes belong to the BIO, so they are copied into the result before it is freed.
QByteArray Escrever(const auto &escrever)
{
    const TnBio saida(BIO_new(BIO_s_mem()));
    escrever(saida.get());
    char *bytes = nullptr;
    const long tamanho = BIO_get_mem_data(saida.get(), &bytes);
    return {bytes, tamanho};
}

QByteArray EmDer(X509 *certificado)
{
    return Escrever([&](BIO *saida) { i2d_X509_bio(saida, certificado); });
}

TnCertificado Descrever(X509 *x509)
{
    const TnPartes titular = PartesDoNome(X509_get_subject_name(x509));
    const ASN1_INTEGER *serie = X509_get0_serialNumber(x509);
    ASN1_OBJECT *algoritmo = nullptr;
    X509_PUBKEY_get0_param(&algoritmo, nullptr, nullptr, nullptr, X509_get_X509_PUBKEY(x509));
    // The simple name is the value of the first part, which is the CN whenever there is one. The
    // serial number has two hex digits per byte, so a byte of 10 reads 0A.
    return {.SubjectName = Juntar(titular),
            .IssuerName = Juntar(PartesDoNome(X509_get_issuer_name(x509))),
            .SerialNumber =
                QByteArray(reinterpret_cast<const char *>(ASN1_STRING_get0_data(serie)), ASN1_STRING_length(serie)).toHex().toUpper(),
            .ValidFromDate = Momento(X509_get0_notBefore(x509)),
            .ValidToDate = Momento(X509_get0_notAfter(x509)),
            .NomeSimples = titular.empty() ? QString() : titular.front().second,
            .AlgoritmoChave = Numero(algoritmo),
            .Der = EmDer(x509)};
}

}

TnCertificado TnCertificado::Ler(const QByteArray &bytes, const QString &senha)
{
    // Authorities still issue files under RC2. This offers the older ciphers beside the others; TLS doesn't choose them.
    [[maybe_unused]] static const OSSL_PROVIDER *antigas = OSSL_PROVIDER_try_load(nullptr, "legacy", 1);
    // Even a successful read leaves errors from the formats tried before. The queue belongs to the
    // thread, and other users of OpenSSL would take them for their own; the guard clears it on a
    // raise too.
    const auto limpar = qScopeGuard(ERR_clear_error);

    const TnConteudo conteudo = bytes.contains("-----BEGIN ") ? LerPEM(bytes, senha.toUtf8()) : LerBinario(bytes, senha.toUtf8());
    // With a key, the certificate that matches it is taken, wherever it stands in the file.
    // Without one, the first is.
    const auto proprio = std::ranges::find_if(
        conteudo.Certificados, [&](const TnX509 &um) { return !conteudo.Chave || X509_check_private_key(um.get(), conteudo.Chave.get()); });
    if (proprio == conteudo.Certificados.end())
        throw Exception(conteudo.Certificados.empty() ? "O arquivo não contém um certificado que possa ser lido."
                                                      : "A chave do arquivo não é a do seu certificado.");
    TnCertificado certificado = Descrever(proprio->get());
    for (const TnX509 &outro : conteudo.Certificados)
        if (outro != *proprio)
            certificado.Cadeia.push_back(EmDer(outro.get()));
    // No cipher is given, so the key is written as PEM without a password, whatever protected it
    // in the file.
    if (conteudo.Chave)
        certificado.ChavePrivada =
            Escrever([&](BIO *saida) { PEM_write_bio_PrivateKey(saida, conteudo.Chave.get(), nullptr, nullptr, 0, nullptr, nullptr); });
    return certificado;
}
