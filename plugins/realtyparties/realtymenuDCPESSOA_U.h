#pragma once
#include "nDMClientDataSet.h"
#include "nPrograma.h"
#include "nUtilDB.h"

namespace realtymenuDCPESSOA_U {

/// The list of persons, with their place and e-mail addresses. Those that were written off are shown on request.
class TnMobDCPESSOA : public TnDMClientDataSet {
public:
    void AntesConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::AntesConfigurar(form);
        form.Inativo = {.Tipo = 1, .Campo = QStringLiteral("DATABAIXA")};
        // Resellers are the business of the maker's own database, where users belong to one.
        const bool revendas = PegarModuloAtual() != npmnOrg && TabelaCampoExiste(QStringLiteral("USUARIO"), QStringLiteral("CODIGOREVENDA"));
        for (const char *campo : {"CODIGOREVENDA", "NOMEREVENDA"})
            EdVisibleField(QLatin1String(campo), revendas);
    }
};

}
