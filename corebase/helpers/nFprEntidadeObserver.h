#pragma once
#include "ObserverControl_U.h"
#include <cstdint>

namespace nFprEntidadeObserver {

/// Tells whoever keeps bank accounts in memory that those of a person have changed in the database.
struct TnSujeitoContaBanc {
    int64_t CodigoPessoaFin = 0;
    ObserverControl_U::TObserverControl<TnSujeitoContaBanc> ObserverControl{*this};

    void Notificar(int64_t pessoa)
    {
        CodigoPessoaFin = pessoa;
        ObserverControl.Notify(ObserverControl_U::ntAtualizado);
    }
};
TnSujeitoContaBanc &SujeitoContaBanc();

}
