// Registries whose only code says what stands below them.
#include "nDMClientDataSet.h"

namespace nFisDMComDetalhes_U {

// The list is a reference template argument and so needs static storage, which namespace scope
// gives it. Each list yields a class of its own.
template <const auto &Detalhes> class TnComDetalhes : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        for (const char *detalhe : Detalhes)
            CriarDetalhe(detalhe, ChavePrimaria());
    }
};

constexpr const char *DoCFOP[] = {"TnFisDMCfgCFOP", "TnFisDMCFOPCompl", "TnFisDMCFOPRegra"};

N_CLASSE_COMO(TnFisDMCFOP, TnComDetalhes<DoCFOP>);

}
