/*
 * Adds to the set-up of a state's record a button on MASCINSCRESTAD that calls EditarMascara.
 */
#pragma once
#include "nDMClientDataSet.h"
#include "nMascaraDlg.h"

namespace realtymenuDMESTADO_U {

class TnMobDMESTADO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        PegarDefinicao("MASCINSCRESTAD").OnButtonClick = EditarMascara;
    }
};

}
