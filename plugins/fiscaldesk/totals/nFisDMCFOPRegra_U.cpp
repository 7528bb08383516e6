#include "nDMClientDataSet.h"
#include "nDMRegraBaseCalculo_U.h"

namespace nFisDMCFOPRegra_U {

/// The formulas that give a CFOP's further totals, such as its revenue. Their button opens the editor.
class TnFisDMCFOPRegra : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        PegarDefinicao("REGRAOPERACAOFIS").OnButtonClick = [](TField &regra) {
            const QString atual = regra.AsString();
            const QString nova = nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo().MontarFormulaFIS(atual, regra.Size);
            if (nova == atual)
                return;
            regra.DataSet().Edit();
            regra.SetText(nova);
        };
    }
};

N_CLASSE(TnFisDMCFOPRegra);

}
