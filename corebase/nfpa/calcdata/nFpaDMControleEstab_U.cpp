/*
 * Builds one configuration row per establishment from the payroll, establishment and accounting
 * tables, each query filling in or replacing what the earlier ones gave.
 */
#include "nFpaDMControleEstab_U.h"
#include "nUtilitarios.h"

namespace nFpaDMControleEstab_U {

TnFpaDMControleEstab &ControleEstab() { return TnSingleton<TnFpaDMControleEstab>::GetInstance(); }

TnFpaDMControleEstab::TnFpaDMControleEstab()
{
    DeclararConfig({{"Contabiliza", ftSmallint},
                    {"UsaContabilidade", ftSmallint},
                    {"DataInicialExerc", ftDate},
                    {"DataFinalExerc", ftDate},
                    {"CodigoTabFeriado", ftInteger}});
}

bool TnFpaDMControleEstab::CarregarEstab(int64_t empresa, int64_t estab)
{
    TnDMControleEstab::CarregarEstab(empresa, estab);
    // The zeros in this select stand as defaults for when the later queries find nothing; without
    // a payroll row for the company the load ends here with false.
    if (!IncluirConfig(empresa, estab,
                       "select CONTABILIZA, 0 USACONTABILIDADE, 0 CODIGOTABFERIADO from CFGEMPRESAFPA where CODIGOEMPRESA = :EMPRESA"))
        return false;
    CompletarConfig("select CODIGOTABFERIADO from ESTAB where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB");
    // Accounting dates are read only for a payroll that is posted, so otherwise UsaContabilidade
    // stays 0.
    if (cdsConfig["Contabiliza"].AsInteger() != 0)
        CompletarConfig("select 1 USACONTABILIDADE, DATAINICIALEXERC, DATAFINALEXERC from CFGEMPRESACTB where CODIGOEMPRESA = :EMPRESA");
    return true;
}

N_CLASSE(TnFpaDMControleEstab);

}
