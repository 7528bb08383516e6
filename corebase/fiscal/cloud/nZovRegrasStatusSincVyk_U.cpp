/*
 * Hooks into a dataset's BeforePost to update the status field when a watched column changes.
 */
#include "nZovRegrasStatusSincVyk_U.h"
#include "nZovTipos.h"

using namespace nZovTipos;

namespace nZovRegrasStatusSincVyk_U {

TnZovRegrasStatusSincVyk &TnZovRegrasStatusSincVyk::SetDataSet(TnClientDataSet &dataSet)
{
    // The fields are read at each post, so the three setters may be called in any order.
    dataSet.BeforePost = [this, anterior = dataSet.BeforePost](TnClientDataSet &dados) {
        if (anterior)
            anterior(dados);
        if (status && std::ranges::any_of(verificados, [](const TField *campo) { return campo->OldValue() != campo->NewValue(); }))
            *status = GetNovoValorStatusSincVyk(status->AsInteger());
    };
    return *this;
}

TnZovRegrasStatusSincVyk &TnZovRegrasStatusSincVyk::SetCampoStatusSincVyk(TField &campo)
{
    status = &campo;
    return *this;
}

TnZovRegrasStatusSincVyk &TnZovRegrasStatusSincVyk::SetCamposAVerificar(std::vector<TField *> campos)
{
    verificados = std::move(campos);
    return *this;
}

int64_t TnZovRegrasStatusSincVyk::GetNovoValorStatusSincVyk(int64_t atual)
{
    // A synchronised row becomes pending and a pending one stays so; any other status gives
    // ssvNaoSincronizado, as the portal has nothing to renew.
    return atual == ssvSincronizado || atual == ssvRessincronizacaoPendente ? ssvRessincronizacaoPendente : ssvNaoSincronizado;
}

}
