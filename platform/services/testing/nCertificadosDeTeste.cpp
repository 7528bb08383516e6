/*
 * Makes self-signed RSA certificates with OpenSSL and hands them over as TnCertificado, as PEM
 * text or as entries of the store. Creation goes through PEM in memory, so the certificate is read
 * by the same TnCertificado::Ler that reads others. The OpenSSL objects belong to TnDono, which
 * frees them on every way out.
 */
#include "nCertificadosDeTeste.h"
#include "nLiberar.h"
#include "nUtilArquivo.h"
#include <QDateTime>
#include <QRandomGenerator>
#include <QSslCertificate>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

namespace {

time_t Segundos(TDateTime momento)
{
    const QDate dia(YearOf(momento), MonthOf(momento), DayOf(momento));
    // Dividing Partes by 10 gives milliseconds. Without a time zone QDateTime takes the moment as
    // local time.
    return QDateTime(dia, QTime::fromMSecsSinceStartOfDay(int(momento.Hora().Partes() / 10))).toSecsSinceEpoch();
}

}

TnCertificado CriarCertificadoDeTeste(const QString &subject, TDateTime de, TDateTime ate)
{
    const TnDono<EVP_PKEY, EVP_PKEY_free> chave(EVP_RSA_gen(2048));
    const TnDono<X509, X509_free> x509(X509_new());
    X509_set_version(x509.get(), X509_VERSION_3);
    // The random lower 32 bits tell certificates of one subject apart; the fixed upper part keeps
    // the number positive and its length the same.
    ASN1_INTEGER_set_uint64(X509_get_serialNumber(x509.get()), 0x7A00'0000'0000'0000 | QRandomGenerator::global()->generate());
    ASN1_TIME_set(X509_getm_notBefore(x509.get()), de ? Segundos(de) : time(nullptr) - 86400);
    ASN1_TIME_set(X509_getm_notAfter(x509.get()), ate ? Segundos(ate) : time(nullptr) + 365 * 86400);
    X509_NAME *nome = X509_get_subject_name(x509.get());
    for (const QString &parte : subject.split(", ")) {
        // Only the first '=' separates, so a value may contain others, but not ", ". OpenSSL knows
        // E only by its long name.
        const QByteArray tipo = parte.section('=', 0, 0).toLatin1(), valor = parte.section('=', 1).toUtf8();
        // Position 0 puts each part before the earlier ones, so C=BR, listed last, comes first in
        // the certificate.
        X509_NAME_add_entry_by_txt(nome, tipo == "E" ? "emailAddress" : tipo.constData(), MBSTRING_UTF8,
                                   reinterpret_cast<const unsigned char *>(valor.constData()), -1, 0, 0);
    }
    // Issuer and subject are the same, which makes it self-signed; the subject must be complete by
    // now.
    X509_set_issuer_name(x509.get(), nome);
    X509_set_pubkey(x509.get(), chave.get());
    const TnDono<X509_EXTENSION, X509_EXTENSION_free> endereco(X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1"));
    X509_add_ext(x509.get(), endereco.get(), -1);
    // The signature covers every field above, so nothing may be set after it.
    X509_sign(x509.get(), chave.get(), EVP_sha256());

    const TnDono<BIO, BIO_free> pem(BIO_new(BIO_s_mem()));
    PEM_write_bio_X509(pem.get(), x509.get());
    PEM_write_bio_PrivateKey(pem.get(), chave.get(), nullptr, nullptr, 0, nullptr, nullptr);
    char *bytes = nullptr;
    const long tamanho = BIO_get_mem_data(pem.get(), &bytes);
    // The bytes belong to pem, which lives until Ler has returned.
    return TnCertificado::Ler({bytes, tamanho});
}

QByteArray CertificadoEmPEM(const TnCertificado &certificado, bool comChave)
{
    return QSslCertificate(certificado.Der, QSsl::Der).toPem() + (comChave ? certificado.ChavePrivada : QByteArray());
}

TnCertificado TnCertificadosDeTeste::Adicionar(const TnCertificado &certificado, bool comChave) const
{
    // Each call overwrites the same file, so the store has to take what it needs before Adicionar
    // returns.
    GravarBytesNoArquivo(CertificadoEmPEM(certificado, comChave), pasta.filePath("novo.pem"));
    return TnCertificadoStore().Adicionar(pasta.filePath("novo.pem"));
}
