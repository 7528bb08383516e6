#pragma once
#include "nDMPowerParamGrid.h"

namespace nLocEntidadeIntegracao {
class TnIntegracaoLocFpr;
}

namespace nLocDPRevisao_U {

/// A process whose run only proposes: the person looks at the rows, and "Gravar" does the work. Other parameters drop the rows.
/// Where the grid has a column GRAVAR, the person marks the rows to work on.
class TnLocDPRevisao : public TnDMPowerParamTab {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void npqPowerParamParamChange(TnpqParamItem) override { Descartar(); }
    void Executar() override;
    void actGravarExecute() override;
    void actCancelarExecute() override { Descartar(); }

protected:
    /// Fills the empty grid, and answers whether there is something to store.
    virtual bool Propor() = 0;
    virtual void Gravar() = 0;
    virtual void Descartar();

    int64_t Escritorio() const { return Param("pCodigoEscrit").AsInteger(); }
    /// Raises when none is marked.
    void ParaCadaMarcada(const std::function<void()> &acao);
    /// No other station settles or reverses for the office until the transaction ends.
    void TravarEscritorio() const;
    /// Runs an operation of the integration and tells its messages; raises with them when it failed.
    void Integrar(nLocEntidadeIntegracao::TnIntegracaoLocFpr &integracao, void (nLocEntidadeIntegracao::TnIntegracaoLocFpr::*operacao)());
};

}
