#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMINDICEREAJUST_U {

/// An index by which rents are adjusted; its form has the months.
class TnMobDMINDICEREAJUST : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;
};

}
