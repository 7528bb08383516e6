/*
 * Expands one list of states twice, into the accessor of each state's cache and into the table
 * that EstadosICMS returns, so one entry in N_ESTADOS gives both. An entry needs its header
 * included above, with the class and the namespace named after its letters.
 */
#include "nUtilICMSAL_U.h"
#include "nUtilICMSAP_U.h"
#include "nUtilICMSBA_U.h"
#include "nUtilICMSCE_U.h"
#include "nUtilICMSDF_U.h"
#include "nUtilICMSES_U.h"
#include "nUtilICMSGO_U.h"
#include "nUtilICMSMA_U.h"
#include "nUtilICMSMG_U.h"
#include "nUtilICMSMS_U.h"
#include "nUtilICMSMT_U.h"
#include "nUtilICMSOutros_U.h"
#include "nUtilICMSPA_U.h"
#include "nUtilICMSPB_U.h"
#include "nUtilICMSPE_U.h"
#include "nUtilICMSPR_U.h"
#include "nUtilICMSRJ_U.h"
#include "nUtilICMSRN_U.h"
#include "nUtilICMSRO_U.h"
#include "nUtilICMSRS_U.h"
#include "nUtilICMSSC_U.h"
#include "nUtilICMSSE_U.h"

// clang-format off
#define N_ESTADOS(ESTADO) \
    ESTADO(AL, "Alagoas") \
    ESTADO(AP, "Amapá") \
    ESTADO(BA, "Bahia") \
    ESTADO(CE, "Ceará") \
    ESTADO(DF, "Distrito Federal") \
    ESTADO(ES, "Espírito Santo") \
    ESTADO(GO, "Goiás") \
    ESTADO(MA, "Maranhão") \
    ESTADO(MG, "Minas Gerais") \
    ESTADO(MS, "Mato Grosso do Sul") \
    ESTADO(MT, "Mato Grosso") \
    ESTADO(PA, "Pará") \
    ESTADO(PB, "Paraíba") \
    ESTADO(PE, "Pernambuco") \
    ESTADO(PR, "Paraná") \
    ESTADO(RJ, "Rio de Janeiro") \
    ESTADO(RN, "Rio Grande do Norte") \
    ESTADO(RO, "Rondônia") \
    ESTADO(RS, "Rio Grande do Sul") \
    ESTADO(SC, "Santa Catarina") \
    ESTADO(SE, "Sergipe") \
    ESTADO(Outros, "Outros Estados")
// clang-format on

#define N_CONTROLE_ESTADO(sigla, nome) \
    namespace nUtilICMS##sigla##_U { N_CONTROLE(TnUtilICMS##sigla, ControleICMS##sigla) }
// AL gives ControleICMSAL inside nUtilICMSAL_U. This stands at global scope because the macro
// opens the namespace itself.
N_ESTADOS(N_CONTROLE_ESTADO)

std::span<const nUtilICMS_U::TnEstadoICMS> nUtilICMS_U::EstadosICMS()
{
// The lambda is needed because ControleICMSAL returns its own class, and a pointer to it doesn't
// convert to one returning TnUtilICMS &.
#define N_LINHA_ESTADO(sigla, nome) {#sigla, nome, []() -> TnUtilICMS & { return nUtilICMS##sigla##_U::ControleICMS##sigla(); }},
    // Static, since the returned span only points to the array.
    static constexpr TnEstadoICMS estados[] = {N_ESTADOS(N_LINHA_ESTADO)};
    return estados;
}
