/*
 * Finds the addendum that holds in a month and the dates between which a contract runs.
 */
#include "nLocEntidadeContrato.h"
#include "nDateUtil.h"

namespace nLocEntidadeContrato {

const TAditamento *TContrato::BuscaAditivo(TDateTime referencia) const
{
    // Searched from the back because two can hold for one month: when one ends on 9 May and the
    // next starts on 10 May, 1 May gets the later entry.
    const auto achado =
        std::find_if(Aditamentos.rbegin(), Aditamentos.rend(), [&](const TAditamento &a) { return ValidaPeriodoLcto(referencia, a); });
    return achado == Aditamentos.rend() ? nullptr : &*achado;
}

bool TContrato::ValidaPeriodoLcto(TDateTime referencia, const TAditamento &aditamento)
{
    // Pass the first of a month: an end on 20 May is cut to 1 May, so 2 May already falls outside.
    return referencia >= StartOfTheMonth(aditamento.DataVigInicial) && referencia <= StartOfTheMonth(aditamento.DataVigFinal);
}

std::pair<TDateTime, TDateTime> TContrato::Vigencia() const
{
    if (Aditamentos.empty())
        return {};
    return {std::ranges::min(Aditamentos, {}, &TAditamento::DataVigInicial).DataVigInicial,
            std::max(DataFinalContrato, std::ranges::max(Aditamentos, {}, &TAditamento::DataVigFinal).DataVigFinal)};
}

bool TContrato::EncerradoEm(TDateTime mes) const { return DadosBaixa.Data && StartOfTheMonth(DadosBaixa.Data) <= StartOfTheMonth(mes); }

}
