#pragma once
#include "ObserverControl_U.h"
#include "nFprTipos.h"

namespace nFprEntidadeObserver {

/// Tells whoever keeps rows in memory that they have changed in the database. An observer has Atualizar(const Sujeito &), and
/// leaves before it ends; attaching it again changes nothing.
template <class Sujeito> struct TnSujeitoObservado {
    int64_t CodigoEscrit = 0;
    ObserverControl_U::TObserverControl<Sujeito> ObserverControl{static_cast<Sujeito &>(*this)};

    template <class Observador> void Attach(Observador &observador)
    {
        ObserverControl.Attach(&observador, [&observador](Sujeito &sujeito, auto) { observador.Atualizar(sujeito); });
    }
    template <class Observador> void Detach(Observador &observador) { ObserverControl.Detach(&observador); }
    void Notify() { ObserverControl.Notify(ObserverControl_U::ntAtualizado); }
};

/// The receivables or the payables of an office.
struct TnSujeitoContaRecPag : TnSujeitoObservado<TnSujeitoContaRecPag> {
    nFprTipos::TFinalidadeAcerto FinalidadeAcerto = nFprTipos::faNenhuma;
};

/// The bank accounts of a person.
struct TnSujeitoContaBanc : TnSujeitoObservado<TnSujeitoContaBanc> {
    int64_t CodigoPessoaFin = 0;

    void Notificar(int64_t pessoa)
    {
        CodigoPessoaFin = pessoa;
        Notify();
    }
};
TnSujeitoContaBanc &SujeitoContaBanc();

}
