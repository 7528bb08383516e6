/*
 * Loads the row of the company asked for and reads one column from it.
 */
#include "nUtilCfgEmpresaFis_U.h"

namespace nUtilCfgEmpresaFis_U {

TnUtilCfgEmpresaFis &UtilCfgEmpresaFis() { return TnSingleton<TnUtilCfgEmpresaFis>::GetInstance(); }

Variant TnUtilCfgEmpresaFis::Valor(int64_t empresa, const QString &coluna)
{
    cfg.Carregar(empresa);
    return cfg[coluna].AsVariant();
}

}
