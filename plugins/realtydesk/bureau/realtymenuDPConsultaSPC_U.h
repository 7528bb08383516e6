#pragma once
#include "nDMPowerParamGrid.h"
#include "nNavegador.h"
#include "zIriEntidadeSpc.h"

namespace realtymenuDPConsultaSPC_U {

/// Asks the credit bureau about the person whom TnConsultaSPC names, and shows the answers as pages, one below the other.
/// When TnConsultaSPC holds a stored answer to be seen, it shows that one at once.
class TnMobDPConsultaSPC : public TnDMPowerParamTab {
public:
    TnNavegador Navegador;

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    bool PegarOcultarParametros() const override { return Visualizando(); }
    void npqPowerParamParamChange(TnpqParamItem param) override;
    void ValidarDado() override;
    void Executar() override;

private:
    bool Visualizando() const { return Param("pVisualizar").AsBoolean(); }
    QStringList Servicos() const { return Param("pServicoConsultar").AsString().split(u';', Qt::SkipEmptyParts); }
    void PassarParametros();
    QString Pagina(const zIriEntidadeSpc::TnServicoSerasa *servico) const;

    zIriEntidadeSpc::TnConsultaSPC &consulta = zIriEntidadeSpc::TnConsultaSPC::GetInstance();
    TnAcaoForm *botaoImprimir = nullptr;
};

}
