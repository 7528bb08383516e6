#pragma once
#include <cstdint>
#include <functional>

class TField;

namespace nFisFactoryCampoEventoISS {

/// How the fields of some municipal systems open and close each other, and the lists behind their buttons. The code is that of
/// CAMPOISS; most have no handler.
struct TnFisFactoryCampoEventoISS {
    using TnEvento = std::function<void(TField &)>;
    static TnEvento PegarEventoOnChange(int64_t codigo);
    static TnEvento PegarEventoOnEnter(int64_t codigo);
    static TnEvento PegarEventoOnButtonClick(int64_t codigo);
};

}
