/*
 * Lets a stock be saved only if nIncMesmoEmpreendimento::Exigir accepts it against RATEIO, after
 * the base validation.
 */
#include "nIncMesmoEmpreendimento.h"

namespace nIncDMEstoque_U {

class TnIncDMEstoque : public TnDMClientDataSet {
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        nIncMesmoEmpreendimento::Exigir(*this, "RATEIO", "CODIGOESTOQUE", "Crie outro estoque e transfira o material para ele.");
    }
};
N_CLASSE(TnIncDMEstoque);

}
