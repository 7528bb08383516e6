#pragma once
#include "nUtilGetters_U.h"

namespace nUtilCAT102_U {

/// How an establishment imports São Paulo's CAT 102 file.
class TnUtilCAT102 : public nUtilGetters_U::TnGettersEstab {
public:
    TnUtilCAT102() : TnGettersEstab("CFGCAT102") {}

    N_GETTER(bool, DetalharProduto);
    N_GETTER(int64_t, CodigoGrupoProduto);
    N_GETTER(int64_t, ImportarValores);
};

TnUtilCAT102 &ControleCAT102();
void ControleCAT102Destroy();

}
