#include "nFisDMOpcao_U.h"
#include "nUtilOpcaoECF_U.h"

namespace nFisDMOpcaoECF_U {

/// One of the tables of the ECF options. The engines see at once what is saved in it.
class TnTabelaECF : public nFisDMOpcao_U::TnFisDMOpcao {
protected:
    void nClientDataSetAfterPost() override
    {
        nUtilOpcaoECF_U::ControleOpcaoECF().LimparChave();
        TnFisDMOpcao::nClientDataSetAfterPost();
    }
    void nClientDataSetAfterDelete() override { nUtilOpcaoECF_U::ControleOpcaoECF().LimparChave(); }
};

/// An option, with the settings of each form of taxation below it.
class TnFisDMOpcaoECF : public TnTabelaECF {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnTabelaECF::DepoisConfigurar(form);
        for (const char *detalhe : {"TnFisDMOpcaoECFReal", "TnFisDMOpcaoECFPresumido", "TnFisDMOpcaoECFImuneIsentas"})
            CriarDetalhe(detalhe, ChavePrimaria());
    }
};

N_CLASSE(TnFisDMOpcaoECF);
N_CLASSE_COMO(TnFisDMOpcaoECFReal, TnTabelaECF);
N_CLASSE_COMO(TnFisDMOpcaoECFPresumido, TnTabelaECF);
N_CLASSE_COMO(TnFisDMOpcaoECFImuneIsentas, TnTabelaECF);

}
