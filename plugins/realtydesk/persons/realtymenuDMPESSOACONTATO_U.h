#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMPESSOACONTATO_U {

/// A telephone with its extension, as it is stored: "(47) 3333.4444 / Ramal: 25". Raises for a text that is none.
QString FormatarTelefone(const QString &texto);
/// Raises for a text (in lower case) that is no e-mail address.
void ValidarEmail(const QString &texto);

/// Telephones, e-mail addresses and messenger accounts of a person.
class TnMobDMPESSOACONTATO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void AntesConfigurar(TnFormulario &form) override;
    void ValidarDado() override;

protected:
    void nClientDataSetNewRecord() override;

private:
    void FormatarValorContato();
    bool EhEmail() const;
    /// The enterprise product has contacts of its own for the same client.
    void AtualizarEmailContatoCliente();
};

/// Their list.
class TnMobDCPESSOACONTATO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
};

}
