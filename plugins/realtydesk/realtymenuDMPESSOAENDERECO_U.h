#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMPESSOAENDERECO_U {

/// The addresses of a person: at most one is the default, one gets the letters and one the bills.
class TnMobDMPESSOAENDERECO : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ValidarDado() override;

    void ValidarEndereco();
    /// The kind of the person's registration number (TTipoInscFederal).
    int PegarTipoInscrPessoaFin() const;
    bool EstadoEnderecoEhBrasileiro() const;
    bool ExisteEnderecoCobranca() const;

private:
    /// Whether another address of the person has "1" there.
    bool OutroTem(const char *campo) const;
};

}
