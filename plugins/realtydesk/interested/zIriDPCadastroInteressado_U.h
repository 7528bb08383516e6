#pragma once
#include "nDMPowerParamGrid.h"
#include "zIriDMCadastroInteressado_U.h"

namespace zIriDPCadastroInteressado_U {

/// The way from the menu to the registry of interests, which it has on a page: a run loads one interest into it, those of a
/// person, or all.
class TnMobDPCadastroInteressado : public TnDMPowerParamTab {
public:
    TnDMPtr<zIriDMCadastroInteressado_U::TnMobDMCadastroInteressado> FDMCadastro;

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ValidarDado() override;
    void Executar() override;
};

}
