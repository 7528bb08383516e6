/*
 * Keeps the latest DRCST parameters in one static record, which constructing a TnDRCSTICMSSCParams
 * overwrites and from which new controllers take their copy.
 */
#include "nFisDRCSTICMSSCParams_U.h"

namespace nFisDRCSTICMSSCParams_U {

static TRecordParamsDRCSTICMSSC atuais;

// The base is filled in its own field order: last day before first, establishment before company.
TnDRCSTICMSSCParams::TnDRCSTICMSSCParams(int64_t empresa, int64_t estab, TDateTime inicio, TDateTime fim, int64_t produto, int visualizacao,
                                         int declaracao)
    : TRecordParamsDRCSTICMSSC{produto, fim, inicio, estab, empresa, visualizacao, declaracao}
{
    atuais = *this;
}

TRecordParamsDRCSTICMSSC ControleRecordParamsDRCSTICMSSC() { return atuais; }

}
