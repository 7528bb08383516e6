/*
 * Hands the base splash window a list of one item.
 */
#pragma once
#include "nFrmSplash.h"

namespace realtymenuSSplash_U {

class TnMobSSplash : public TnFrmSplashMirvane {
public:
    QStringList GetListaSplashItens() const override { return {QString()}; }
};

}
