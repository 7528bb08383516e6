/*
 * Gives three operation codes their fixed wording by a plain switch; being static, it needs no
 * option loaded, and any other code gets a null string.
 */
#include "nUtilICMSDF_U.h"

namespace nUtilICMSDF_U {

QString TnUtilICMSDF::GetDescricaoNormaOpeFis(int64_t codigoOperacaoFis)
{
    switch (codigoOperacaoFis) {
    case 38150: return "ESTORNO DE CREDITO ICMS CONF. REGIME ESPECIAL DE ICMS DE BARES E RESTAURANTES";
    case 38315: return "ESTORNO DE DEBITO ICMS CONF. REGIME ESPECIAL DE ICMS DE BARES E RESTAURANTES";
    case 38520: return "ICMS REGIME ESPECIAL 2% DE BARES E RESTAURANTES CONF. LEI 3.168/2003";
    default: return {};
    }
}

}
