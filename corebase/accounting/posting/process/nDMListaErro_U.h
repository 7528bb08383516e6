#pragma once
#include "nDMClientDataSet.h"

namespace nDMListaErro_U {

/// The origins that a posting run could not post, one a line: Message and ChaveOrigem. A module registers a descendant, which
/// fills "Origem" and "Nr Lcto" in nClientDataSetCalcFields and posts the current line's origin in actGerarContabil.
class TnDMListaErro : public TnDMClientDataSet {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;

    virtual void actGerarContabil() {}

    int PegarTipoObjeto() const override { return 2; }
    QString GetFormClass() const override { return "TnFrmConGrid"; }
    QString Caption() const override { return nClientDataSet.Caption; }
    void DepoisConfigurar(TnFormulario &form) override;

protected:
    void Iniciar() override;
};

}
