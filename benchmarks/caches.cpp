// How long the engines wait for a company's configuration; prints each step and its milliseconds.
// Links: corebase_config
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nUtilLucroReal_U.h"
#include "nUtilProduto_U.h"
#include <QFile>

using namespace nUtilLucroReal_U;
using namespace nUtilProduto_U;

namespace {

constexpr int Perguntas = 1'000'000, Produtos = 10'000;

void MedirGetters()
{
    nDMConexao.ExecutarSQLDireto("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (1, 'Primeira')");
    // Ten options, one from each 1 January of 2010 to 2019; none stands in 2024, so a question
    // about June 2024 must go back to an earlier one.
    for (int ano = 2010; ano < 2020; ++ano)
        nDMConexao.ExecutarSQLDireto(
            "insert into OPCAOLUCROREAL (CODIGOEMPRESA, DATALUCROREAL, APURALUCROREAL, REGIMEAPUPISCOFINS) values (1, ?, '1', 3)",
            {EncodeDate(ano, 1, 1)});
    auto &lucroReal = ControleLucroReal();
    lucroReal.CodigoEmpresa = 1;
    lucroReal.DataFinal = EncodeDate(2024, 12, 31);
    const TDateTime data = EncodeDate(2024, 6, 15);
    // Keeps the first answer, which the repeated questions are compared with and which is the key
    // given to the getter.
    TDateTime opcao;
    Medir("first question about a company", [&] { opcao = lucroReal.ProcurarDataOpcao(data); });
    int64_t soma = 0;
    Medir("option in force, 1000000 times", [&] {
        for (int i = 0; i < Perguntas; ++i)
            soma += lucroReal.ProcurarDataOpcao(data) == opcao;
    });
    Medir("getter with an unchanged key, 1000000 times", [&] {
        for (int i = 0; i < Perguntas; ++i)
            soma += lucroReal.RegimeApuracao(opcao);
    });
    // Each round adds 1 for the same option and 3 for REGIMEAPUPISCOFINS, 4,000,000 in all.
    if (soma != 4 * int64_t(Perguntas))
        throw Exception(QString("Resultado errado: %1").arg(soma));
}

void MedirProdutos()
{
    // Written before the company is set and its products are asked for, so that the setting is
    // there whenever it is read.
    nDMConexao.ExecutarSQLDireto("insert into CFGEMPRESAGEM (CODIGOEMPRESA, USAREFERENCIAPROD) values (1, '1')");
    auto &produtos = ControleProduto();
    produtos.SetCodigoEmpresa(1);
    // 7919 shares no factor with 10,000, so each reference from R0 to R9999 comes once, but out of
    // order: R0, R7919, R5838.
    Medir("add 10000 products", [&] {
        for (int i = 0; i < Produtos; ++i)
            produtos.InserirProduto({.REFERENPRODUTO = QString("R%1").arg(i * 7919 % Produtos),
                                     .DESCRPRODUTO = QString("Produto %1").arg(i),
                                     .UNIDADEMEDIDA = "UN",
                                     .CSTENTRADA = 50});
    });
    Medir("write 10000 pending products", [&] { produtos.Gravar(); });
    int64_t soma = 0;
    Medir("find 10000 products by reference and read a column", [&] {
        // A reference that is not found adds 0, which leaves the sum short of the 500,000 expected
        // from 10,000 products with 50 in CSTENTRADA.
        for (int i = 0; i < Produtos; ++i)
            soma += produtos.EncontrarProduto(QString("R%1").arg(i)) ? produtos.Produto().CSTENTRADA.AsInteger() : 0;
    });
    if (soma != 50 * Produtos || produtos.TotalRegistrosGravados != Produtos)
        throw Exception(QString("Resultado errado: %1, %2 gravados").arg(soma).arg(produtos.TotalRegistrosGravados));
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        MedirGetters();
        MedirProdutos();
        // Runs last, when neither measurement holds a reference to the shared objects any more.
        LiberarUtilitarios();
    });
}
