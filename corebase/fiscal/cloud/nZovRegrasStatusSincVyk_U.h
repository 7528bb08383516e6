#pragma once
#include "nClientDataSet.h"

namespace nZovRegrasStatusSincVyk_U {

/// Marks a row that the portal has as one to be sent again when a column that it shows changes. A registry wires it once and
/// keeps it as long as its dataset:
///     regras = TnZovRegrasStatusSincVyk::New();
///     regras->SetDataSet(cds).SetCamposAVerificar({&nome, &email}).SetCampoStatusSincVyk(status);
class TnZovRegrasStatusSincVyk {
public:
    TnZovRegrasStatusSincVyk() = default;
    TnZovRegrasStatusSincVyk(const TnZovRegrasStatusSincVyk &) = delete;
    static std::unique_ptr<TnZovRegrasStatusSincVyk> New() { return std::make_unique<TnZovRegrasStatusSincVyk>(); }

    /// From now on the rules run before each post, after what ran there already.
    TnZovRegrasStatusSincVyk &SetDataSet(TnClientDataSet &dataSet);
    TnZovRegrasStatusSincVyk &SetCampoStatusSincVyk(TField &campo);
    TnZovRegrasStatusSincVyk &SetCamposAVerificar(std::vector<TField *> campos);

    static int64_t GetNovoValorStatusSincVyk(int64_t atual);

private:
    TField *status = nullptr;
    std::vector<TField *> verificados;
};
using IRegrasStatusSincVyk = std::unique_ptr<TnZovRegrasStatusSincVyk>;

}
