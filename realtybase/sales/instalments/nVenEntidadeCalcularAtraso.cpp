#include "nVenEntidadeCalcularAtraso.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilitarios.h"

using namespace nVenTipos;

namespace nVenEntidadeCalcularAtraso {

TnVenCalcularAtraso &TnVenCalcularAtraso::GetInstance() { return TnSingleton<TnVenCalcularAtraso>::GetInstance(); }

double TnVenCalcularAtraso::Calcular(double taxaDaVenda, double taxaPadrao, TnTipoCalculo calculo) const
{
    constexpr double DiasDoMesMedio = 30.4375;
    const double taxa = taxaDaVenda > 0 ? taxaDaVenda : taxaPadrao;
    if (DataBaixa <= DataVcto || taxa <= 0)
        return 0;
    const double acrescimo = RoundValor(SaldoDevedor * taxa / 100);
    switch (taxaDaVenda > 0 ? TipoAcrescimo : calculo == caJuro ? arDia : arFixo) {
    case arMes: return RoundValor(int((DataBaixa - DataVcto) / DiasDoMesMedio) * acrescimo);
    case arDia: return RoundValor(DaysBetween(DataBaixa, DataVcto) * RoundValor(acrescimo / 30));
    case arFixo: return acrescimo;
    default: return 0;
    }
}

}
