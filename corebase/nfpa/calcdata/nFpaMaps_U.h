#pragma once
#include "nClientDataSet.h"

namespace nFpaMaps_U {

/// A month's revenue, and the part of it that pays INSS in the payroll's place.
struct TnFpaMapINSSReceita : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(CodigoEstab);
    N_CAMPO(Compet);
    N_CAMPO(ReceitaBaseCalcINSS);
    N_CAMPO(ReceitaTotal);
};

/// That of a Simples company with activities of annex IV and of others.
struct TnFpaMapINSSReceitaConcomitante : TnMapa {
    N_CAMPO(Compet);
    N_CAMPO(ReceitaAnexo);
    N_CAMPO(ReceitaAnexoIV);
};

struct TMapTerceiroPgtoServico : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(CodigoTerc);
    N_CAMPO(Compet);
    N_CAMPO(Seq);
    N_CAMPO(CodigoServico);
    N_CAMPO(CodigoProcessoJudAdm);
    N_CAMPO(Valor);
    N_CAMPO(ValorRetido);
};

}
