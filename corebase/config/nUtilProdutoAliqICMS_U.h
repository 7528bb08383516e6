#pragma once
#include <cstdint>

namespace nUtilProdutoAliqICMS_U {

/// The ICMS rate of a product in the state of an establishment. It is read for each question, since the registry of
/// products changes it at any time.
class TnUtilProdutoAliqICMS {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    int64_t CodigoProduto = 0;

    /// The product's own rate when it has none there.
    double AliqICMS() const;
    bool ExisteAliquotaCadastrada() const;
    /// Gives the product a rate there; without a state or above 0 nothing is written.
    void InserirAliquota(int64_t codigoProduto, double aliquota) const;
};

TnUtilProdutoAliqICMS &ControleProdutoAliqIcms();
void ControleProdutoAliqIcmsDestroy();

}
