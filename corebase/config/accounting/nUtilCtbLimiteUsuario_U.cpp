/*
 * Tells whether a date lies within the days stored for the company, and leaves both limits in the
 * shared instance.
 */
#include "nUtilCtbLimiteUsuario_U.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nUtilCtbLimiteUsuario_U {

TnUtilCtbLimiteUsuario &ControleCtbLimiteUsuario() { return TnSingleton<TnUtilCtbLimiteUsuario>::GetInstance(); }

bool TnUtilCtbLimiteUsuario::VerificarLimiteUsuario(int64_t codigoEmpresa, int64_t, TDateTime data)
{
    const Variant limites =
        PegarValorCampo("CFGEMPRESACTB", "DATAINICIALLCTOUSU, DATAFINALLCTOUSU", "CODIGOEMPRESA = :EMPRESA", {codigoEmpresa});
    DataInicialLctoUsu = limites[0].AsDateTime();
    DataFinalLctoUsu = limites[1].AsDateTime();
    // The time of day is dropped, so 18:00 on the last day still passes.
    return DataFinalLctoUsu && data.Data() >= DataInicialLctoUsu && data.Data() <= DataFinalLctoUsu;
}

}
