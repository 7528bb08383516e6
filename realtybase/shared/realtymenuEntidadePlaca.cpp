#include "realtymenuEntidadePlaca.h"
#include "nUtil.h"
#include "nUtilitarios.h"
#include <algorithm>

namespace realtymenuEntidadePlaca {

void TnPlaca::AdicionarImovel(std::unique_ptr<TnPlacaImovel> imovel)
{
    if (BuscarImovel(imovel->CodigoImovel) < 0)
        Imoveis.push_back(std::move(imovel));
}

void TnPlaca::AdicionarImovel(const TnPlacaMovimento &movimento)
{
    auto imovel = std::make_unique<TnPlacaImovel>();
    imovel->CodigoImovel = movimento.CodigoImovel;
    AdicionarImovel(std::move(imovel));
}

int TnPlaca::BuscarImovel(int64_t codigoImovel) const
{
    const auto imovel = std::ranges::find(Imoveis, codigoImovel, &TnPlacaImovel::CodigoImovel);
    return imovel == Imoveis.end() ? -1 : int(imovel - Imoveis.begin());
}

void TnPlaca::RemoverImovel(int64_t codigoImovel)
{
    if (const int posicao = BuscarImovel(codigoImovel); posicao >= 0)
        Imoveis.erase(Imoveis.begin() + posicao);
}

QString TnPlaca::MontarDescricaoPlaca() const
{
    const QString separador = " | ", mascara = "#,##0.00";
    return separador + (Trim(Referencia).isEmpty() ? QString() : Referencia + separador) + DescrTipoPlaca + separador
        + FormatFloat(mascara, Altura) + " x " + FormatFloat(mascara, Comprimento);
}

TnListaPlaca &TnListaPlaca::GetInstance() { return TnSingleton<TnListaPlaca>::GetInstance(); }
void TnListaPlaca::Destruir() { TnSingleton<TnListaPlaca>::ReleaseInstance(); }

TnPlaca *TnListaPlaca::GetPlaca(int64_t codigoPlaca) const
{
    const auto placa = std::ranges::find(ListaPlacas, codigoPlaca, &TnPlaca::CodigoPlaca);
    return placa == ListaPlacas.end() ? nullptr : placa->get();
}

}
