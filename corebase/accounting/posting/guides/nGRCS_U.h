#pragma once
#include "nOrigemGuia.h"

namespace nGRCS_U {

/// The guide of union contributions. All its fields are texts, numbered as the boxes of the form.
class TnOrigemGRCS : public nOrigemGuia::TnOrigemGuia {
public:
    TnOrigemGRCS();
};

}
