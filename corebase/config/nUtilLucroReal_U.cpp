/*
 * Gives access to the one shared TnUtilLucroReal and builds the conditions that pick the PIS and
 * COFINS operations, each from two separate code ranges.
 */
#include "nUtilLucroReal_U.h"
#include "nUtilOperacaoFis_U.h"

using namespace nUtilOperacaoFis_U;

namespace nUtilLucroReal_U {

TnUtilLucroReal &ControleLucroReal() { return TnSingleton<TnUtilLucroReal>::GetInstance(); }
void ControleLucroRealDestroy() { TnSingleton<TnUtilLucroReal>::ReleaseInstance(); }

QString GerarFiltroOutraOperacaoLucroReal(int64_t primeira, int64_t ultima) { return GerarFiltroOutraOperacaoFis(primeira, ultima); }

QString GerarFiltroOutraOperacaoLucroRealPIS()
{
    // The outer parentheses hold the "or" together when a caller appends further conditions with
    // "and".
    return QString("(%1 or %2)").arg(GerarFiltroOutraOperacaoLucroReal(2000, 2282), GerarFiltroOutraOperacaoLucroReal(8000, 8044));
}

QString GerarFiltroOutraOperacaoLucroRealCOFINS()
{
    return QString("(%1 or %2)").arg(GerarFiltroOutraOperacaoLucroReal(2300, 2582), GerarFiltroOutraOperacaoLucroReal(8126, 8174));
}

}
