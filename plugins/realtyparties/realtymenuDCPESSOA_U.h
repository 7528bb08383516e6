#pragma once
#include "nDMClientDataSet.h"
#include "nPrograma.h"
#include "nUtilDB.h"

namespace realtymenuDCPESSOA_U {

/// Support and service orders keep the names of persons enciphered.
inline void CifrarNomes(const TnDMClientDataSet &pessoas)
{
    const bool cifrado = PegarModuloAtual() == npmnVKD || PegarModuloAtual() == npmnCat;
    pessoas.PegarDefinicao("NOME").Criptografar = pessoas.PegarDefinicao("APELIDO").Criptografar = cifrado;
}

/// The list of persons, with their place and e-mail addresses. Those that were written off are shown on request.
class TnMobDCPESSOA : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        CifrarNomes(*this);
    }
    void AntesConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::AntesConfigurar(form);
        form.Inativo = {.Tipo = 1, .Campo = "DATABAIXA"};
        // Resellers are the business of the maker's own database, where users belong to one.
        const bool revendas = PegarModuloAtual() != npmnOrg && TabelaCampoExiste("USUARIO", "CODIGOREVENDA");
        for (const char *campo : {"CODIGOREVENDA", "NOMEREVENDA"})
            EdVisibleField(QString(campo), revendas);
    }
};

}
