#pragma once
#include "ImpGradeTributaria_U.h"

namespace ImpGradeTributariaLegislacao_U {

/// The law on which a rule rests, for one tax.
struct TGradeTributariaLegislacao : ImpGradeTributaria_U::TChaveGradeTributaria {
    std::optional<int64_t> Seq;
    int TipoImposto = 0;
    QString CodigoImposto, Fundamento, Alerta;
};

}
