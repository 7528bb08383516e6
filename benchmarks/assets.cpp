// Regenerating the charges of 1,000 assets over ten years, beside inserting the same rows. SUITE_BENS gives another count.
// Links: corebase_assets
#include "medir.h"
#include "nBancoNovo.h"
#include "nDateUtil.h"
#include "nPatServicos.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace {

const TDateTime Inicio = EncodeDate(2020, 1, 1);

// Gives each asset one account row and one depreciation rule. At 10 per cent a year the charges
// run for ten years, hence the 120 months that main checks for.
void CriarBens(int bens)
{
    TnTransacao transacao;
    InsertRegistro("EMPRESA", "CODIGOEMPRESA, NOMEEMPRESA", {1, "Primeira"});
    InsertRegistro("CFGEMPRESAPAT", "CODIGOEMPRESA, DATAINICIALEXERC, CONTROLEENCARGO", {1, Inicio, 2});
    for (int bem = 1; bem <= bens; ++bem) {
        InsertRegistro("PATBEM", "CODIGOBEM, CODIGOEMPRESA, DATAAQUISICAO, QUANTIDADE, VALOR", {bem, 1, Inicio, 1, 1000 + bem});
        InsertRegistro("PATBEMCONTACONTABIL",
                       "CODIGOBEMCONTACONTABIL, CODIGOBEM, CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATAINICIAL, QUANTIDADE, VALOR",
                       {bem, bem, 1, 1, 100, Inicio, 1, 1000 + bem});
        InsertRegistro("PATCFGBEM", "CODIGOCFGBEM, CODIGOBEM, TIPODEPRECIACAO, TIPOCONFIGURACAO, DATAINICIAL, PERCENTUALENCARGO",
                       {bem, bem, 1, 1, Inicio, 10});
    }
    transacao.Commit();
}

// Handles all assets in a single transaction, as MedirInsercao does, so that both times include
// one commit.
void Regerar(int bens)
{
    TnTransacao transacao;
    for (int bem = 1; bem <= bens; ++bem)
        nPatServicos::TnPatServicos::RegerarEncargos(bem, Inicio);
    transacao.Commit();
}

/// The rows are made beforehand and taken back afterwards.
double MedirInsercao(int bens)
{
    // Each asset gets 120 rows of a month each: mes 0 runs from 2020-01-01 to 2020-01-31, the day
    // before the next month begins.
    std::vector<VariantList> linhas;
    for (int bem = 1; bem <= bens; ++bem)
        for (int mes = 0; mes < 120; ++mes)
            linhas.push_back({bem, 1, 1, 100, 0, 0, IncMonth(Inicio, mes), IncMonth(Inicio, mes + 1) - 1, 8.33, 1, 1, 1});
    const double tempo = Medir("insert the charges alone", [&] {
        TnTransacao transacao;
        // Prepared once for all rows, so that the base holds little beyond the inserts themselves.
        TnSQLPreparado inserir = nDMConexao.Preparar(
            "insert into PATENCCONTACONTABIL values (next value for GEN_CODIGOENCCONTACONTABIL, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)");
        for (const VariantList &linha : linhas)
            inserir.Params(linha).Executar();
        transacao.Commit();
    });
    // The table must be empty again: the first regeneration is to find no charges, and main counts
    // 120 an asset with no others beside them.
    ExecutarSQLDireto("delete from PATENCCONTACONTABIL");
    PegarQtdRegistro("PATENCCONTACONTABIL"); // collects the garbage now
    return tempo;
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        const int bens = qEnvironmentVariableIsSet("SUITE_BENS") ? qEnvironmentVariableIntValue("SUITE_BENS") : 1000;
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        CriarBens(bens);
        const double base = MedirInsercao(bens);
        // Compares a regeneration with the plain inserts, then counts: a run that left old charges
        // beside the new ones would exceed 120 an asset.
        const auto medir = [&](const char *passo) {
            Razao(passo, Medir(passo, [&] { Regerar(bens); }), base, 2);
            if (PegarQtdRegistro("PATENCCONTACONTABIL") != 120 * bens)
                throw Exception("Resultado errado: cada bem deve ter 120 encargos.");
        };
        medir("generate for the first time");
        medir("regenerate unchanged assets");
        // Raises the value on which the charges rest, so that the third run meets stored charges
        // that no longer fit.
        ExecutarSQLDireto("update PATBEMCONTACONTABIL set VALOR = VALOR + 500");
        medir("regenerate with every charge changed");
    });
}
