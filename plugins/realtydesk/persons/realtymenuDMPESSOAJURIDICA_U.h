#pragma once
#include "nDMClientDataSet.h"
#include <map>

namespace realtymenuDMPESSOAJURIDICA_U {

/// What only companies have: activities, legal nature, registrations. A person has one row at most.
class TnMobDMPESSOAJURIDICA : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    /// Registrations are written as the municipality and the state of the person's current address prescribe.
    void ConfigurarCampo(TField *campo) override;

private:
    struct TnMascaras {
        QString Municipal, Estadual;
    };
    TnMascaras PegarMascaras(int64_t municipio);
    void Mascarar(const char *inscricao, const QString &mascara);
    std::map<int64_t, TnMascaras> lidas; ///< by municipality
};

}
