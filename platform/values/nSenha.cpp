/*
 * Keeps passwords as salted scrypt digests and checks typed ones against them. GuardarSenha writes
 * the mark and then salt and digest in Base64; SenhaConfere takes the salt out again and repeats
 * the computation. A value without the mark counts as the older form and is compared through
 * Cripto.
 */
#include "nSenha.h"
#include "nCripto.h"
#include "nExcecoes.h"
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace {

constexpr QLatin1String Marca("~S1~");
constexpr int TamanhoSal = 16, TamanhoResumo = 32;
constexpr auto Base64 = QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals;

// The costs are not stored with the digest, so changing one makes every password stored this way
// fail. They need 128 * 32768 * 8 bytes, 32 MB, within the limit of 64.
QByteArray Resumir(const QString &senha, const QByteArray &sal)
{
    // Some 32 MB and a twentieth of a second for each try.
    constexpr uint64_t Voltas = 1 << 15, Bloco = 8, Paralelos = 1, MaximoDeMemoria = 64 << 20;
    const QByteArray texto = senha.toUtf8();
    QByteArray resumo(TamanhoResumo, '\0');
    if (EVP_PBE_scrypt(texto.constData(), size_t(texto.size()), reinterpret_cast<const unsigned char *>(sal.constData()),
                       size_t(sal.size()), Voltas, Bloco, Paralelos, MaximoDeMemoria, reinterpret_cast<unsigned char *>(resumo.data()),
                       size_t(resumo.size()))
        != 1)
        throw Exception("A senha não pôde ser conferida: falta memória neste computador.");
    return resumo;
}

}

QString GuardarSenha(const QString &senha)
{
    if (senha.isEmpty())
        return {};
    QByteArray sal(TamanhoSal, Qt::Uninitialized);
    if (RAND_bytes(reinterpret_cast<unsigned char *>(sal.data()), TamanhoSal) != 1)
        throw Exception("O sistema não forneceu números aleatórios para guardar a senha.");
    // 48 bytes give 64 characters, 68 with the mark.
    return Marca + QString::fromLatin1((sal + Resumir(senha, sal)).toBase64(Base64));
}

bool SenhaConfere(const QString &senha, const QString &guardada)
{
    if (senha.isEmpty() || guardada.isEmpty())
        return false;
    if (SenhaDeAntes(guardada))
        return guardada == Cripto(senha);
    const QByteArray lido = QByteArray::fromBase64(guardada.mid(Marca.size()).toLatin1(), Base64);
    // The length is tested first, since the comparison reads 32 bytes behind the salt.
    // CRYPTO_memcmp takes equally long wherever the bytes differ.
    return lido.size() == TamanhoSal + TamanhoResumo
        && CRYPTO_memcmp(Resumir(senha, lido.left(TamanhoSal)).constData(), lido.constData() + TamanhoSal, TamanhoResumo) == 0;
}

bool SenhaDeAntes(const QString &guardada) { return !guardada.isEmpty() && !guardada.startsWith(Marca); }
