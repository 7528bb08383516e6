/*
 * Maintains the category tree and shows it as a chart of titles and items. The maintenance class
 * puts the configured mask on the classification and has nClassification check each post and
 * delete. The listing class stores nothing of its own and only changes how a description reads.
 */
#include "nClassification.h"
#include "nDMClientDataSet.h"
#include "nPontuarCampo.h"
#include "nUtilDB.h"

namespace nZovDMCategoriaEmpresaCliente_U {

/// The tree of categories of client companies.
class TnZovDMCategoriaEmpresaCliente : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        // The mask is read once and kept by value, so a change in OPCAOSISTEMA reaches only
        // modules created afterwards.
        PontuarClassificacao(*this, "CLASSIFCATEGORIA",
                             [mascara = PegarValorCampo("OPCAOSISTEMA", "MASCCLASSIFEMPCLI").AsString()] { return mascara; });
    }

protected:
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        nClassification.Validar(nClientDataSet);
    }
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        nClassification.ValidarExclusao(nClientDataSet);
    }

private:
    const TnClassification nClassification{.NomeTabela = "CATEGORIAEMPRESACLIENTE",
                                           .Classificacao = "CLASSIFCATEGORIA",
                                           .TipoConta = "TIPOCATEGORIA",
                                           .ChaveLocal = "CODIGOCATEGEMPRESACLIENTE"};
};

class TnZovDCCategoriaEmpresaCliente : public TnDMClientDataSet {
public:
    void AntesConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::AntesConfigurar(form);
        form.Plano = {.CampoClassif = "CLASSIFCATEGORIA", .CampoTipo = "TIPOCATEGORIA"};
        // The point only sorts an analytic item behind the title of its classification.
        Campo("DESCRCATEGORIA").OnGetText = [this](TField &descricao, QString &texto, bool) {
            // In "1.1  .  X" the marker starts at 3, so the point at 5 becomes a blank and the
            // length stays. The points inside the classification have no blanks around them and
            // remain.
            texto = descricao.AsString();
            if (const qsizetype marca = texto.indexOf("  .  "); marca >= 0 && Campo("TIPOCATEGORIA").AsInteger() == 2)
                texto[marca + 2] = u' ';
        };
    }
};

N_CLASSE(TnZovDMCategoriaEmpresaCliente);
N_CLASSE(TnZovDCCategoriaEmpresaCliente);

}
