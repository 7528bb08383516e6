/*
 * Puts an editor behind the button of the rule column: a click opens the current formula with only
 * the variables that the CFOP totals offer, and a changed formula goes back into the record.
 */
#include "nDMClientDataSet.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nFisDPGerarTotalCFOP_U.h"
#include "nUtil.h"

using nFisDPGerarTotalCFOP_U::TnFisDPGerarTotalCFOP;

namespace nFisDMCFOPRegra_U {

/// The formulas that give a CFOP's further totals, such as its revenue. Their button opens the editor.
class TnFisDMCFOPRegra : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        PegarDefinicao("REGRAOPERACAOFIS").OnButtonClick = [](TField &regra) {
            const QString atual = regra.AsString();
            nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo editor;
            const QStringList oferecidas = TnFisDPGerarTotalCFOP::VariaveisDasRegras();
            for (int i = 0; i < editor.cdsVarFis.FieldCount(); ++i)
                if (!InStrArray(editor.cdsVarFis.Fields(i).FieldName, oferecidas))
                    editor.DeixarFieldOculto(editor.cdsVarFis.Fields(i));
            const QString nova = editor.MontarFormulaFIS(atual, regra.Size);
            // Leaving before Edit keeps the record out of edit state when the formula comes back
            // as it was.
            if (nova == atual)
                return;
            regra.DataSet().Edit();
            regra.SetText(nova);
        };
    }
};

N_CLASSE(TnFisDMCFOPRegra);

}
