#pragma once
#include "nUtilGetters_U.h"

namespace nUtilSefPE_U {

/// How an establishment imports Pernambuco's SEF file: which records, and the codes for what the file doesn't say.
class TnUtilSefPE : public nUtilGetters_U::TnGettersEstab {
public:
    TnUtilSefPE() : TnGettersEstab("CFGSEFPE") {}

    N_GETTER(bool, ImportaReg50);
    N_GETTER(bool, ImportaReg55);
    N_GETTER(bool, ImportaReg60);
    N_GETTER(bool, ImportaReg61);
    N_GETTER(bool, ImportaReg70);
    N_GETTER(bool, ImportaReg76);
    N_GETTER(int64_t, CodigoAntecipacao);
    N_GETTER(int64_t, CodigoOperacaoFis);
    N_GETTER(int64_t, CodigoPessoaECF);
    N_GETTER(int64_t, CodigoCFOPICMS);
    N_GETTER(int64_t, CodigoCFOPSubTribut);
    N_GETTER(int64_t, CodigoCFOPCombust);
    N_GETTER(int64_t, CodigoCFOPISS);
    N_GETTER(int64_t, CodigoPessoaBilhete);
    N_GETTER(int64_t, CodigoGrupoProduto);
};

TnUtilSefPE &ControleSefPE();
void ControleSefPEDestroy();

}
