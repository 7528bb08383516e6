/*
 * Enciphers stored secrets with AES-SIV under one key per installation, kept in a file. Cripto and
 * DeCripto add and check a mark, handle the Base64 text and get the key from ChaveInstalacao,
 * which reads the file once and keeps it in memory. Enciphering may create a missing key file;
 * deciphering never does. CifrarSIV and DecifrarSIV work with a key of the caller's and don't
 * touch the file.
 */
#include "nCripto.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include <QDir>
#include <QMutex>
#include <QTemporaryFile>
#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <unistd.h>

namespace {

// Tells an enciphered value from a plain one: DeCripto hands back whatever doesn't start with it.
constexpr QLatin1String Marca("~C1~");
// SIV splits its key into two halves, so 64 bytes mean AES-256.
constexpr int TamanhoChave = 64;
constexpr int TamanhoSelo = 16;
constexpr auto Base64 = QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals;

/// The seal comes out when enciphering and goes in when deciphering.
bool ExecutarSIV(bool cifrar, const QByteArray &chave, const QByteArray &associado, const QByteArray &entrada, QByteArray &saida,
                 char *selo)
{
    const auto bytes = [](const QByteArray &dados) { return reinterpret_cast<const unsigned char *>(dados.constData()); };
    // The name follows from the key length: 64 bytes * 4 gives AES-256-SIV and 32 bytes give
    // AES-128-SIV. For a length without such a cipher the fetch returns null and the function
    // false.
    const std::unique_ptr<EVP_CIPHER, decltype(&EVP_CIPHER_free)> cifra(
        EVP_CIPHER_fetch(nullptr, ("AES-" + QByteArray::number(chave.size() * 4) + "-SIV").constData(), nullptr), EVP_CIPHER_free);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> contexto(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // SIV adds no padding, so input and output are equally long.
    saida.resize(entrada.size());
    int tamanho = 0;
    // The order matters: the expected seal is set before deciphering, the associated data go in
    // before the text, and a new seal can be read only after the final step. The chain stops at
    // the first failure, and saida must then be discarded.
    return cifra && contexto && EVP_CipherInit_ex2(contexto.get(), cifra.get(), bytes(chave), nullptr, cifrar, nullptr) == 1
        && (cifrar || EVP_CIPHER_CTX_ctrl(contexto.get(), EVP_CTRL_AEAD_SET_TAG, TamanhoSelo, selo) == 1)
        && (associado.isEmpty() || EVP_CipherUpdate(contexto.get(), nullptr, &tamanho, bytes(associado), int(associado.size())) == 1)
        && EVP_CipherUpdate(contexto.get(), reinterpret_cast<unsigned char *>(saida.data()), &tamanho, bytes(entrada), int(entrada.size()))
        == 1
        && EVP_CipherFinal_ex(contexto.get(), nullptr, &tamanho) == 1
        && (!cifrar || EVP_CIPHER_CTX_ctrl(contexto.get(), EVP_CTRL_AEAD_GET_TAG, TamanhoSelo, selo) == 1);
}

[[noreturn]] void FalharChave(const QString &arquivo, const QString &motivo)
{
    throw Exception(QString("A chave das senhas guardadas não está disponível em \"%1\": %2").arg(arquivo, motivo));
}

void CriarChave(const QString &arquivo)
{
    QByteArray chave(TamanhoChave, Qt::Uninitialized);
    if (RAND_priv_bytes(reinterpret_cast<unsigned char *>(chave.data()), TamanhoChave) != 1)
        FalharChave(arquivo, "o sistema não forneceu números aleatórios.");
    QDir().mkpath(QFileInfo(arquivo).path());
    // It is created beside the final file because a hard link can't cross file systems. When the
    // temporary name is removed at the end, the linked one keeps the contents.
    QTemporaryFile novo(arquivo + ".XXXXXX"); // readable by its owner only
    // The bytes are forced to disk before the file gets its final name, so no reader finds half a
    // key there.
    if (!novo.open() || novo.write(chave.toBase64(Base64)) < 0 || !novo.flush() || fsync(novo.handle()) != 0)
        FalharChave(arquivo, novo.errorString());
    // A link never replaces a file. Of several programs that start together, one decides and all read its key.
    if (link(QFile::encodeName(novo.fileName()).constData(), QFile::encodeName(arquivo).constData()) != 0 && errno != EEXIST)
        FalharChave(arquivo, qt_error_string(errno));
}

QByteArray LerChave(const QString &arquivo, bool criar)
{
    // A new key could not read secrets enciphered with the old one, so without criar a missing
    // file is an error.
    if (!QFile::exists(arquivo))
        criar ? CriarChave(arquivo) : FalharChave(arquivo, "copie o arquivo da estação que guardou as senhas.");
    QFile existente(arquivo);
    if (!existente.open(QFile::ReadOnly))
        FalharChave(arquivo, existente.errorString());
    // Trimming allows for a line break at the end of the file. Decoding skips foreign characters,
    // so the size check below is what detects damage.
    const QByteArray chave = QByteArray::fromBase64(existente.readAll().trimmed(), Base64);
    if (chave.size() != TamanhoChave)
        FalharChave(arquivo, "o arquivo está danificado.");
    return chave;
}

// ChaveInstalacao and DefinirPastaChave hold this lock while they use the two variables below. It
// isn't recursive, so neither may be called by code that already holds it.
QMutex trava;
QString pastaChave;
// Empty means not read yet. If reading raises, it stays empty and the next call tries again.
QByteArray chaveLida;

QByteArray ChaveInstalacao(bool criar)
{
    const QMutexLocker posse(&trava);
    if (chaveLida.isEmpty())
        chaveLida = LerChave(ArquivoDaChave(), criar);
    return chaveLida;
}

}

QByteArray CifrarSIV(const QByteArray &chave, const QByteArray &associado, const QByteArray &texto)
{
    QByteArray selo(TamanhoSelo, '\0'), cifrado;
    if (!ExecutarSIV(true, chave, associado, texto, cifrado, selo.data()))
        throw Exception("A cifra AES-SIV não está disponível neste computador.");
    // The seal goes first, where DecifrarSIV expects it.
    return selo + cifrado;
}

std::optional<QByteArray> DecifrarSIV(const QByteArray &chave, const QByteArray &associado, const QByteArray &cifrado)
{
    QByteArray selo = cifrado.left(TamanhoSelo), texto;
    // A value no longer than the seal has no text in it and is refused before the cipher runs.
    if (cifrado.size() <= TamanhoSelo || !ExecutarSIV(false, chave, associado, cifrado.mid(TamanhoSelo), texto, selo.data()))
        return {};
    return texto;
}

QString Cripto(const QString &texto, int, const QString &chave)
{
    if (texto.isEmpty())
        return {};
    // Three bytes become 19 with the seal, then 26 characters of Base64, and 30 with the mark.
    return Marca + QString::fromLatin1(CifrarSIV(ChaveInstalacao(true), chave.toUtf8(), texto.toUtf8()).toBase64(Base64));
}

QString DeCripto(const QString &texto, int, const QString &chave)
{
    if (!texto.startsWith(Marca))
        return texto;
    // Here a foreign character makes decoding fail, so damage is reported and not skipped over.
    const auto cifrado =
        QByteArray::fromBase64Encoding(texto.mid(Marca.size()).toLatin1(), Base64 | QByteArray::AbortOnBase64DecodingErrors);
    const auto lido = cifrado ? DecifrarSIV(ChaveInstalacao(false), chave.toUtf8(), *cifrado) : std::nullopt;
    if (!lido)
        throw Exception("Um valor cifrado não pôde ser lido: está danificado ou foi gravado com outra chave.");
    return QString::fromUtf8(*lido);
}

void DefinirPastaChave(const QString &pasta)
{
    const QMutexLocker posse(&trava);
    pastaChave = pasta;
    // Forgetting the key makes the next use read it from the new folder.
    chaveLida.clear();
}

// Only pastaChave gets a slash added; PegarDirInis() has to end in one already.
QString ArquivoDaChave() { return (pastaChave.isEmpty() ? PegarDirInis() : pastaChave + '/') + "secrets.key"; }

QString ImpressaoDaChave(bool criar)
{
    // Setting the same folder again clears the key in memory, so the file is read afresh.
    DefinirPastaChave(QString(pastaChave)); // somebody may have put another file there meanwhile
    if (!criar && !QFile::exists(ArquivoDaChave()))
        return {};
    // The text is fixed and the cipher deterministic, so equal keys give equal results.
    return CifrarSIV(ChaveInstalacao(criar), "impressão", "mirvane").toHex();
}
