#pragma once
#include "ImpGradeTributaria_U.h"

namespace ImpGradeTributariaExcecao_U {

/// How a product with a characteristic is taxed instead. A rate that is missing, or -1 or less, is not given.
struct TGradeTributariaExcecao : ImpGradeTributaria_U::TChaveGradeTributaria {
    std::optional<int64_t> CodigoCaracteristica;
    QString ValorCaracteristica;
    std::optional<int64_t> CSTICMS;
    std::optional<double> AliquotaICMS, BaseICMS, ValorICMS, ReducaoICMS, DiferimentoICMS;
    std::optional<int64_t> CSTPIS;
    std::optional<double> AliquotaPIS, BasePIS, ValorPIS;
    std::optional<int64_t> CSTCOFINS;
    std::optional<double> AliquotaCOFINS, BaseCOFINS, ValorCOFINS;
};

}
