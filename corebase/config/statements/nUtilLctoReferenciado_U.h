#pragma once
#include "nUtilCache_U.h"

namespace nUtilLctoReferenciado_U {

/// Whether a fiscal entry refers to other documents (SPED records C112 to C114). All such entries of an establishment's period
/// are read at the first question; one outside it has none.
class TnUtilLctoReferenciado {
public:
    TnUtilLctoReferenciado();

    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataInicial, DataFinal;
    int64_t TipoMovimento = 0; ///< 0 entry, 1 exit
    int64_t ChaveLcto = 0;

    bool PossuiLctoRef();
    void LimparChave() { curLctoRef.LimparChave(); }

private:
    nUtilCache_U::TnDadosChave<int64_t, int64_t, TDateTime, TDateTime> curLctoRef;
};

TnUtilLctoReferenciado &ControleLctoRefer();
void ControleLctoReferDestroy();

}
