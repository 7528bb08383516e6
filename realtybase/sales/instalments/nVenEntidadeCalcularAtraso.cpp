/*
 * Works out the interest or fine of a late instalment from the dates, balance and kind of charge
 * set on the shared object.
 */
#include "nVenEntidadeCalcularAtraso.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilitarios.h"
#include "zIriUtils.h"

using namespace nVenTipos;

namespace nVenEntidadeCalcularAtraso {

TnVenCalcularAtraso &TnVenCalcularAtraso::GetInstance() { return TnSingleton<TnVenCalcularAtraso>::GetInstance(); }

namespace {

/// A month is over on the day of the same number, or on the last day of a shorter month.
int MesesCompletos(TDateTime de, TDateTime ate)
{
    const int meses = 12 * (YearOf(ate) - YearOf(de)) + MonthOf(ate) - MonthOf(de);
    // From 31 January to 28 February is one month, since IncMonth stops at the 28th; from 20
    // January to 19 March is one, not two.
    return IncMonth(de.Data(), meses) > ate ? meses - 1 : meses;
}

}

double TnVenCalcularAtraso::Calcular(double taxaDaVenda, double taxaPadrao, TnTipoCalculo calculo) const
{
    const double taxa = taxaDaVenda > 0 ? taxaDaVenda : taxaPadrao;
    const int dias = zIriUtils::DiasDeAtraso(DataVcto, DataBaixa);
    if (dias == 0 || taxa <= 0)
        return 0;
    const double acrescimo = RoundValor(SaldoDevedor * taxa / 100);
    switch (taxaDaVenda > 0 ? TipoAcrescimo : calculo == caJuro ? arDia : arFixo) {
    case arMes: return RoundValor(MesesCompletos(DataVcto, DataBaixa) * acrescimo);
    // The amount of a day is rounded before it is multiplied: 1500 at 2 per cent gives 30, so 1 a
    // day and 10 for ten days.
    case arDia: return RoundValor(dias * RoundValor(acrescimo / 30));
    case arFixo: return acrescimo;
    default: return 0;
    }
}

}
