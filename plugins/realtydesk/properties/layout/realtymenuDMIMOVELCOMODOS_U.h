#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMIMOVELCOMODOS_U {

/// The rooms of a property. A line below them counts them by kind.
class TnMobDMIMOVELCOMODOS : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;

protected:
    void nClientDataSetAfterPost() override;
    void nClientDataSetAfterScroll() override;
    void nClientDataSetAfterClose() override;

private:
    void MostrarResumo();
};

}
