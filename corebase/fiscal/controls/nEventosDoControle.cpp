/*
 * Ties a control's routines to a field's button and exit through lambdas that test a weak pointer
 * first; on leaving, the field's earlier handler runs even after the control has gone.
 */
#include "nEventosDoControle.h"
#include "nControleConsulta_U.h"

void TnEventosDoControle::AoClicar(TField &campo, std::function<void()> acao) const
{
    campo.Definicao.OnButtonClick = [acao = std::move(acao), vivo = Vivo()](TField &clicado) {
        if (!vivo.expired() && nControleConsulta_U::PodeAlterar(clicado))
            acao();
    };
}

void TnEventosDoControle::AoSair(TField &campo, std::function<void()> acao) const
{
    // The earlier handler is copied before the assignment replaces it, so repeated calls chain.
    campo.Definicao.OnExit = [acao = std::move(acao), vivo = Vivo(), anterior = campo.Definicao.OnExit](TField &deixado) {
        if (!vivo.expired())
            acao();
        if (anterior)
            anterior(deixado);
    };
}
