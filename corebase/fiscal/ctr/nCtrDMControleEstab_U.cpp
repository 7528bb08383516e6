/*
 * Gathers the tax-payment options of an establishment into one row, in up to three steps: its own
 * settings, then, if it posts, the company's accounting, then the company's group of persons. The
 * last step is tried only if the accounting was found. The first query also puts in neutral values
 * for what the later ones may supply, and the constructor declares the columns for all three.
 */
#include "nCtrDMControleEstab_U.h"
#include "nModuloDeControle.h"

namespace nCtrDMControleEstab_U {
namespace {

// The constants stand for a company without accounting. The left join keeps the establishment when
// ESTAB has no row for it, with holiday table 0.
constexpr char SQLEstab[] =
    "select C.CONTABILIZA, C.DATAINICIALCONTABILIZA, C.CONTABILIZAGER, coalesce(E.CODIGOTABFERIADO, 0) CODIGOTABFERIADO, "
    "'0' USACONTABILIDADE, 0 CODIGOPADRAO, '0' USACENTROCUSTO, 0 CODIGOGRUPESSOA from CFGESTABCTR C "
    "left join ESTAB E on E.CODIGOEMPRESA = C.CODIGOEMPRESA and E.CODIGOESTAB = C.CODIGOESTAB "
    "where C.CODIGOEMPRESA = :EMPRESA and C.CODIGOESTAB = :ESTAB";
// The cost centre's start date stays null unless cost centres are in use.
constexpr char SQLContabil[] =
    "select '1' USACONTABILIDADE, CODIGOPADRAO, DATAINICIALEXERC, DATAFINALEXERC, UTILCENTROCUSTO USACENTROCUSTO, "
    "case UTILCENTROCUSTO when '1' then INICIOUTILCENTROCUSTO end DATAINICIALCENTROCUSTO from CFGEMPRESACTB where CODIGOEMPRESA = :EMPRESA";
constexpr char SQLPessoas[] = "select P.CODIGOGRUPESSOA from CFGEMPRESAGEM G join CFGPLANOESPEC P on P.CODIGOEMPRESA = G.CODIGOEMPRESA "
                              "where G.CODIGOEMPRESA = :EMPRESA and G.USAGRUPESSOAPADRAO = '1'";

TnModuloDeControle<TnCtrDMControleEstab> controle("TnCtrDMControleEstab",
                                                  "Controle das Configurações da Matriz/Filial no Controle de Tributos");

}

TnCtrDMControleEstab &ControleEstab() { return controle.Modulo(); }
void RegistrarControleEstab() { controle.Registrar(); }

TnCtrDMControleEstab::TnCtrDMControleEstab()
{
    DeclararConfig({{"Contabiliza", ftSmallint},
                    {"DataInicialContabiliza", ftDate},
                    {"UsaContabilidade", ftString, 1},
                    {"CodigoPadrao", ftInteger},
                    {"DataInicialExerc", ftDate},
                    {"DataFinalExerc", ftDate},
                    {"UsaCentroCusto", ftString, 1},
                    {"DataInicialCentroCusto", ftDate},
                    {"CodigoGruPessoa", ftInteger},
                    {"ContabilizaGer", ftString, 1},
                    {"CodigoTabFeriado", ftInteger}});
}

bool TnCtrDMControleEstab::CarregarEstab(int64_t empresa, int64_t estab)
{
    TnDMControleEstab::CarregarEstab(empresa, estab);
    if (!IncluirConfig(empresa, estab, SQLEstab))
        return false;
    // Posting switched off or no accounting is no failure: the row stays with its neutral values
    // and the result is still true.
    if (cdsConfig["Contabiliza"].AsInteger() != 0 && CompletarConfig(SQLContabil))
        CompletarConfig(SQLPessoas);
    return true;
}

}
