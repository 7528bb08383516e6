/*
 * Exposes the columns of CFGCAT52 for one establishment as typed getters, on top of the loading
 * done by TnGettersEstab.
 */
#pragma once
#include "nUtilGetters_U.h"

namespace nUtilCAT52_U {

/// How an establishment imports São Paulo's file of fiscal printers (CAT 52).
class TnUtilCAT52 : public nUtilGetters_U::TnGettersEstab {
public:
    TnUtilCAT52() : TnGettersEstab("CFGCAT52") {}

    N_GETTER(int64_t, CodigoPessoa);
    N_GETTER(int64_t, CodigoCFOPICMS);
    N_GETTER(int64_t, CodigoCFOPISS);
    // The column is named differently from the getter here and in the next one, hence .Coluna.
    N_GETTER(int64_t, CodigoCFOPSubTribut, .Coluna = "CODIGOCFOPST");
    N_GETTER(int64_t, CodigoCFOPCombust, .Coluna = "CODIGOCFOPCOMB");
    N_GETTER(int64_t, CodigoGrupoProduto);
    N_GETTER(int64_t, ValorTribSSimples);
};

TnUtilCAT52 &ControleCAT52();
void ControleCAT52Destroy();

}
