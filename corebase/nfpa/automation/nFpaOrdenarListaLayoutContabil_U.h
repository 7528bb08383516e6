#pragma once
#include "nFpaClasses_U.h"
#include "nFpaOrdem.h"

namespace nFpaOrdenarListaLayoutContabil_U {

/// Record by record, each in the order of its fields. An object of it serves std::sort.
struct TOrdernarListaLayoutContabil {
    using TCampo = nFpaClasses_U::TConfigCampoLayoutContabil;
    static int Compare(const TCampo &a, const TCampo &b) { return Ordem(std::pair(a.Registro, a.Seq), std::pair(b.Registro, b.Seq)); }
    bool operator()(const TCampo &a, const TCampo &b) const { return Compare(a, b) < 0; }
};

}
