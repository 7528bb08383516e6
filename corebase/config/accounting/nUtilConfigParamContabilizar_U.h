#pragma once
#include "nConfigParam_U.h"

namespace nUtilConfigParamContabilizar_U {

/// Adjusts the parameters of a posting process on the desktop: a person may leave the company open, and a scheduled job always
/// posts as kind 2.
class TnUtilConfigParamContabilizar : public nConfigParam_U::TnConfigParam {
public:
    static TnUtilConfigParamContabilizar &GetInstance();
    void ConfiguraParam(TnpqPowerParam &params, TnpqParamItem item) override;
};

}
