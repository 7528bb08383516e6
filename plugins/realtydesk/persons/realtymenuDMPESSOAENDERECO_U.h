#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMPESSOAENDERECO_U {

/// The addresses of a person: at most one is the default, one gets the letters and one the bills.
class TnMobDMPESSOAENDERECO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ValidarDado() override;

    void ValidarEndereco();
    /// The kind of the person's registration number (TTipoInscFederal).
    int PegarTipoInscrPessoaFin() const;
    bool EstadoEnderecoEhBrasileiro() const;
    bool ExisteEnderecoCobranca() const;

protected:
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;
    void nClientDataSetNewRecord() override;

private:
    /// Whether another address of the person has "1" there.
    bool OutroTem(const char *campo) const;
    /// The first address that is left becomes what a deleted one was.
    void PassarAdiante(const TnDelta &excluida);
};

}
