/*
 * Gives the product registry two more detail tables and formats the codes of product groups with a
 * mask read from the company's settings.
 */
#include "nDMClientDataSet.h"
#include "nPontuarCampo.h"
#include "nPrograma.h"
#include "nUtilDB.h"

namespace nZovDMProduto_U {

/// An accounting office also keeps what the statements of the ICMS ask about a product.
class TnZovDMProduto : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        // The details hang on the primary key and are created only where PegarProduto() gives 0.
        if (PegarProduto() == 0)
            for (const char *detalhe : {"TnZovDMProdutoAliqICMS", "TnZovDMProdutoConversao"})
                CriarDetalhe(detalhe, ChavePrimaria());
    }
};

class TnZovDMGrupoProduto : public TnDMClientDataSet {
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        // The lambda reads the company when it is called, so the mask follows the current row.
        PontuarComoOGrupo(*this, "CLASSIFGRUPOPRODUTO", "GRUPOPRODUTO", [this](const QString &) {
            return PegarValorCampo("CFGEMPRESAGEM", "MASCGRUPOPRODUTO", "CODIGOEMPRESA = ?", {Campo("CODIGOEMPRESA").AsVariant()})
                .AsString();
        });
    }
};

N_CLASSE(TnZovDMProduto);
N_CLASSE(TnZovDMGrupoProduto);

}
