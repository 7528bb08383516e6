#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMIMOVELAREA_U {

/// The areas of a property. A unit of a development's structure has its total and useful area from there.
class TnMobDMIMOVELAREA : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    void ValidarDado() override;

protected:
    void nClientDataSetCalcFields() override;

private:
    VariantList Chave() const { return {Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOIMOVEL").AsInteger()}; }
};

}
