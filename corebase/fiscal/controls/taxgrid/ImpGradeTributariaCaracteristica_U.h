#pragma once
#include <QString>
#include <optional>

namespace ImpGradeTributariaCaracteristica_U {

/// The characteristics by which a product is taxed on its way from one state to another.
struct TGradeTributariaCaracteristica {
    std::optional<int64_t> CodigoEmpresa, CodigoProduto;
    QString SiglaEstadoOrigem, SiglaEstadoDestino, CodigoGTIN, CodigoNCM;
    std::optional<int64_t> CodigoCEST;
    QString CaracteristicaICMS, CaracteristicaPIS;
};

}
