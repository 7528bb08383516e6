#pragma once
#include "nFrmFotoAmpliada_U.h"
#include <QTimer>

namespace zIriDPAmpliarFotos_U {

/// The large photos that a statement of the caller selects, one at a time or as a slide show; after the last comes the first.
/// Each is read when its turn comes. AmpliarFoto opens it.
class TnMobDPAmpliarFotos : public TnDMPowerParam, public nFrmFotoAmpliada_U::IGaleria {
public:
    QTimer nTimer;
    TnClientDataSet FCdsFoto; ///< the rows, without the photos themselves

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void SetFrmFoto(nFrmFotoAmpliada_U::TnFrmFotoAmpliada &frm) override;
    void DoFormDestroy() override;
    void Executar() override;

    void DoExibirSlides() { nTimer.start(); }
    void DoPararSlides() { nTimer.stop(); }
    void DoFotoAnterior() { Avancar(-1); }
    void DoProximaFoto() { Avancar(1); }

private:
    void Avancar(int passo);
    void MostrarFoto();

    nFrmFotoAmpliada_U::TnFrmFotoAmpliada *frmFoto = nullptr;
};

}
