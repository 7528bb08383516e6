/*
 * Builds the first 34 characters of an access key, compares them with a given key, and checks a
 * whole key's form and check digit. The Saida and Entrada variants differ only in where they look
 * up the issuer, ESTAB or PESSOA; both end in GerarChaveAcesso. Printing goes through two global
 * hooks that start out empty.
 */
#include "nFisSfuncoesChaveAcesso_U.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <ranges>

namespace nFisSfuncoes_U {

TonImprimirDANFE FonImprimirDANFE;
TonImprimirDACTE FonImprimirDACTE;

QString GerarChaveAcesso(int64_t codigoUF, TDateTime emissao, const QString &cnpj, const QString &modelo, const QString &serie,
                         const QString &numero)
{
    // The widths 2 + 4 + 14 + 2 + 3 + 9 add up to the 34 characters that the comparisons below
    // take from a key. Changing one means changing them too.
    return PreencherEsquerda(QString::number(codigoUF), 2) + FormatDateTime("yymm", emissao)
        + PreencherEsquerda(LimparStrToAlphaNumeric(cnpj).toUpper(), 14) + PreencherEsquerda(modelo, 2) + PreencherEsquerda(serie, 3)
        + PreencherEsquerda(numero, 9);
}

QString GerarChaveAcessoSaida(int64_t empresa, int64_t estab, TDateTime emissao, const QString &modelo, const QString &serie,
                              const QString &numero)
{
    // The order of the two columns matters: index 0 is read as the state's code and index 1 as the
    // registration.
    const Variant emitente = PegarValorCampo("ESTAB E join ESTADO UF on E.SIGLAESTADO = UF.SIGLAESTADO", "UF.CODIGOIBGE, E.INSCRFEDERAL",
                                             "E.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB", {empresa, estab});
    return GerarChaveAcesso(emitente[0].AsInteger(), emissao, emitente[1].AsString(), modelo, serie, numero);
}

QString GerarChaveAcessoEntrada(int64_t pessoa, TDateTime emissao, const QString &modelo, const QString &serie, const QString &numero)
{
    const Variant emitente = PegarValorCampo("PESSOA P join ESTADO UF on UF.SIGLAESTADO = P.SIGLAESTADO", "UF.CODIGOIBGE, P.INSCRFEDERAL",
                                             "P.CODIGOPESSOA = :PESSOA", {pessoa});
    return GerarChaveAcesso(emitente[0].AsInteger(), emissao, emitente[1].AsString(), modelo, serie, numero);
}

bool ValidarChaveAcessoSaida(int64_t empresa, int64_t estab, TDateTime emissao, const QString &modelo, const QString &serie,
                             const QString &numero, const QString &chave)
{
    // The last ten characters aren't compared; the check digit among them is the business of
    // ValidarChaveNFe.
    return chave.left(34) == GerarChaveAcessoSaida(empresa, estab, emissao, modelo, serie, numero);
}

bool ValidarChaveAcessoEntrada(int64_t pessoa, TDateTime emissao, const QString &modelo, const QString &serie, const QString &numero,
                               const QString &chave)
{
    return chave.left(34) == GerarChaveAcessoEntrada(pessoa, emissao, modelo, serie, numero);
}

bool ValidarChaveNFe(const QString &chave)
{
    // A wrong length or a space gives false before the characters are examined, so the exception
    // concerns only keys of 44 characters.
    if (chave.size() != 44 || chave.contains(' '))
        return false;
    // A CNPJ may have letters among its first twelve characters.
    constexpr int InicioCNPJ = 6, FimDasLetras = 18;
    // Capital letters pass only at indexes 6 to 17; lower-case ones pass nowhere.
    const auto vale = [&](int i) {
        const QChar c = chave[i];
        return (c >= '0' && c <= '9') || (i >= InicioCNPJ && i < FimDasLetras && c >= 'A' && c <= 'Z');
    };
    if (!std::ranges::all_of(std::views::iota(0, 44), vale))
        throw EConvertError(QString("A chave de acesso \"%1\" deve conter somente números.").arg(chave));
    int soma = 0;
    // Weights run from 2 to 9 and start again, from the character before the check digit
    // leftwards. A letter counts as its character code less that of '0', so 'A' is 17.
    for (int i = 0; i < 43; ++i)
        soma += (chave[42 - i].unicode() - '0') * (2 + i % 8);
    // A sum of 120 leaves 10, so the digit must be 1; remainders 0 and 1 give 0. A sum of 0 is
    // refused, although its remainder would allow a 0.
    return soma != 0 && chave[43].digitValue() == (soma % 11 < 2 ? 0 : 11 - soma % 11);
}

bool ModeloHabilitaMeioPagamento(const QString &modelo) { return InStrArray(modelo, {"55", "59", "65"}); }

void ImprimirDANFE(const QString &chave, int64_t empresa, int64_t estab)
{
    // Calling an empty std::function throws, hence the test.
    if (FonImprimirDANFE)
        FonImprimirDANFE(chave, empresa, estab);
}

void ImprimirDACTE(const QString &chave, const QString &outraChave, int64_t empresa, int64_t estab)
{
    if (FonImprimirDACTE)
        FonImprimirDACTE(chave, outraChave, empresa, estab);
}

}
