#include "nUtilLucroReal_U.h"
#include "nUtilOperacaoFis_U.h"

using namespace nUtilOperacaoFis_U;

namespace nUtilLucroReal_U {

TnUtilLucroReal &ControleLucroReal() { return TnSingleton<TnUtilLucroReal>::GetInstance(); }
void ControleLucroRealDestroy() { TnSingleton<TnUtilLucroReal>::ReleaseInstance(); }

QString GerarFiltroOutraOperacaoLucroRealPIS()
{
    return QString("(%1 or %2)").arg(GerarFiltroOutraOperacaoFis(2000, 2282), GerarFiltroOutraOperacaoFis(8000, 8044));
}

QString GerarFiltroOutraOperacaoLucroRealCOFINS()
{
    return QString("(%1 or %2)").arg(GerarFiltroOutraOperacaoFis(2300, 2582), GerarFiltroOutraOperacaoFis(8126, 8174));
}

}
