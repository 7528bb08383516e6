#pragma once
#include "nDMPowerParamGrid.h"
#include <array>

namespace nZovDPSincronizarEmpresas_U {

/// Companies, their establishments, the levels of these and their employees; what the person ticks goes to the portal.
class TnZovDPSincronizarEmpresas : public TnDMPowerParam {
public:
    /// Each shows the rows of the current one before it.
    TnClientDataSet Empresas, Filiais, Organogramas, Funcionarios;
    std::array<TnClientDataSet *, 4> Niveis() { return {&Empresas, &Filiais, &Organogramas, &Funcionarios}; }

    void DataModuleCreate() override;
    void DataModuleDestroy() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;

private:
    void CriarColunas(TnClientDataSet &nivel, const char *caption, const QString &visiveis, const QString &ocultas = {});
    void Carregar(TnClientDataSet &nivel, const char *texto, const QString &sql, const VariantList &valores = {});
    void MarcarFiliais();
    void Sincronizar();
    void EnviarSocios(TnClientDataSet &empresas);
    void AbrirFuncContrato();
};

}
