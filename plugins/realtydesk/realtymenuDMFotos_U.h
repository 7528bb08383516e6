#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMFotos_U {

/// A registry of photos. Each row keeps a small copy (FOTOPEQUENA) of its photo (FOTOGRANDE), and the button that loads a
/// picture takes several files at once.
class TnDMFotos : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void nSpeedButtonOnClick();

protected:
    void nClientDataSetBeforePost() override;
    void nClientDataSetAfterCancel() override;

private:
    bool fotoMudou = false;
};

}
