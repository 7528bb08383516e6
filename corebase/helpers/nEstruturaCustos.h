#pragma once
#include <cstdint>

/// The registry of a development's cost structure, as the development's own knows it.
class IEstruturaCustos {
public:
    /// The development says now by which area its costs are shared out.
    virtual void AcompanharFormaRateio(int64_t escritorio, int64_t empreendimento) = 0;

protected:
    ~IEstruturaCustos() = default;
};
