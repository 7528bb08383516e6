#pragma once
#include <QString>
#include <optional>

namespace ImpProdutoGradeTributaria_U {

/// How far the tax-analysis service has come with a product in a state.
struct TProdutoGradeTributaria {
    std::optional<int64_t> CodigoEmpresa, CodigoEstab, CodigoProduto;
    QString SiglaEstado;
    std::optional<int64_t> StatusProduto;
};

}
