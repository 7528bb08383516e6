#include "nDMClientDataSet.h"
#include "nDMRegraBaseCalculo_U.h"

namespace nCtrDMTabelas_U {

/// A tax with its due dates below it.
class TnZovDMImposto : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnZovDMImpostoVencimento", ChavePrimaria());
    }
};

/// A posting table with its lines below it; the button of a line's rule opens the editor of formulas.
class TnCtrDMTabelaCtbCtr : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnCtrDMTabelaCtbCtrLctoCtb", ChavePrimaria())->PegarDefinicao("REGRAVALORLCTOCTB").OnButtonClick = [](TField &regra) {
            const QString nova = nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo().MontarFormulaCTR(regra.AsString(), regra.Size);
            if (nova == regra.AsString())
                return;
            regra.DataSet().Edit();
            regra = nova;
        };
    }
};

N_CLASSE(TnZovDMImposto);
N_CLASSE(TnCtrDMTabelaCtbCtr);

}
