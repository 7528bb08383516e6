#include "nDMClientDataSet.h"
#include "nPrograma.h"

namespace nZovDMProduto_U {

/// An accounting office also keeps what the statements of the ICMS ask about a product.
class TnZovDMProduto : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        if (PegarProduto() == 0)
            for (const char *detalhe : {"TnZovDMProdutoAliqICMS", "TnZovDMProdutoConversao"})
                CriarDetalhe(detalhe, ChavePrimaria());
    }
};

N_CLASSE(TnZovDMProduto);

}
