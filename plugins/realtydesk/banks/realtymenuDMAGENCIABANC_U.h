/*
 * Bank branches whose telephone is checked and masked on exit and on saving.
 */
#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMAGENCIABANC_U {

class TnMobDMAGENCIABANC : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void ValidarDado() override;

private:
    void FormatarTelefone();
};

}
