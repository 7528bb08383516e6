#pragma once
#include "nUtilGetters_U.h"

namespace nUtilOpcaoFunrural_U {

/// Whether a company pays the rural producers' contribution at a date, and how.
class TnUtilOpcaoFunrural : public nUtilGetters_U::TnGettersOpcao<int64_t> {
public:
    TnUtilOpcaoFunrural() : TnGettersOpcao("FUNRURAL", nUtilGetters_U::DaEmpresa) {}

    int64_t CodigoEmpresa = 0;
    TDateTime DataOpcao;

    bool EhOptanteFunrural() { return Avaliar(); }
    N_GETTER(int64_t, CodigoImposto);
    N_GETTER(int64_t, VariacaoImposto);
    N_GETTER(double, Aliquota);

private:
    bool Posicionar() override { return Procurar(DataOpcao, CodigoEmpresa); }
};

TnUtilOpcaoFunrural &ControleOpcaoFunrural();
void ControleOpcaoFunruralDestroy();

}
