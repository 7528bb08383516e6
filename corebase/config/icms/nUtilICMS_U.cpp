/*
 * Builds a state's option rule from its letters and finds the row in force at the reference date.
 */
#include "nUtilICMS_U.h"

using namespace nUtilCache_U;

namespace nUtilICMS_U {

TnUtilICMS::TnUtilICMS(const char *sigla, TnRegraOpcao::TnSaida saida)
    : TnGettersOpcao(("ICMS" + QByteArray(sigla).toUpper()).constData(), nUtilGetters_U::DoEstab,
                     {.Saida = saida, .Unica = TnRegraOpcao::Comum})
{}

bool TnUtilICMS::Posicionar()
{
    // Clearing the key makes Procurar read the rows again even though company and establishment
    // are unchanged.
    if (Reler())
        LimparChave();
    return Procurar(referencia, CodigoEmpresa, CodigoEstab);
}

void TnUtilICMSOperacoes::Abrir(int64_t empresa, int64_t estab, TDateTime data)
{
    CodigoEmpresa = empresa;
    CodigoEstab = estab;
    DataOpcao = data;
    CarregarDadosOpcao();
}

}
