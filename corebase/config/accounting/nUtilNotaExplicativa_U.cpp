/*
 * Finds explanatory notes in one company's cached rows, which are dropped when another company is
 * set.
 */
#include "nUtilNotaExplicativa_U.h"
#include "nLerRegistro.h"

namespace nUtilNotaExplicativa_U {

TnUtilNotaExplicativa &ControleNotaExplicativa() { return TnSingleton<TnUtilNotaExplicativa>::GetInstance(); }

void TnUtilNotaExplicativa::SetCodigoEmpresa(int64_t codigo)
{
    if (std::exchange(empresa, codigo) != codigo)
        LimparControle();
}

TNotaExplicativa TnUtilNotaExplicativa::PegarNotaExplicativa(int64_t codigo)
{
    VerificaCarregarDados();
    TNotaExplicativa nota;
    // Without a match the record keeps its defaults, and code 0 tells the caller so.
    if (notas.Locate("CODIGONOTAEXPLICA", codigo))
        nUtilCache_U::LerRegistro(notas, nota);
    return nota;
}

}
