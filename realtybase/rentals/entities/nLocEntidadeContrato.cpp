#include "nLocEntidadeContrato.h"
#include "nDateUtil.h"

namespace nLocEntidadeContrato {

const TAditamento *TContrato::BuscaAditivo(TDateTime referencia) const
{
    const auto achado =
        std::find_if(Aditamentos.rbegin(), Aditamentos.rend(), [&](const TAditamento &a) { return ValidaPeriodoLcto(referencia, a); });
    return achado == Aditamentos.rend() ? nullptr : &*achado;
}

bool TContrato::ValidaPeriodoLcto(TDateTime referencia, const TAditamento &aditamento)
{
    return referencia >= StartOfTheMonth(aditamento.DataVigInicial) && referencia <= StartOfTheMonth(aditamento.DataVigFinal);
}

bool TContrato::EncerradoEm(TDateTime mes) const { return DadosBaixa.Data && StartOfTheMonth(DadosBaixa.Data) <= StartOfTheMonth(mes); }

}
