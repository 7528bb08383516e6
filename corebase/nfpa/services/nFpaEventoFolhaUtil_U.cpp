/*
 * Tells earnings, advantages and deductions from the other kinds of event, and hands out a shared
 * instance that can be released.
 */
#include "nFpaEventoFolhaUtil_U.h"
#include "nUtilitarios.h"

using namespace DadosEventos;

namespace nFpaEventoFolhaUtil_U {

bool TnFpaEventoFolhaUtil::EhProventoDesconto(TTipoEvento tipo) { return tipo == teProvento || tipo == teVantagem || tipo == teDesconto; }

TnFpaEventoFolhaUtil &ControleEventoFolhaUtil() { return TnSingleton<TnFpaEventoFolhaUtil>::GetInstance(); }
void ControleEventoFolhaUtilDestroy() { TnSingleton<TnFpaEventoFolhaUtil>::ReleaseInstance(); }

}
