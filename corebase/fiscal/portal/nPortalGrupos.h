#pragma once
#include "nPortalPagina.h"

// The groups of an NF-e, from the sections of its page.
namespace nPortal {

/// With the tags that open the document before it.
QString MontarIde(const TnPagina &pagina);
QString MontarEmit(const TnPagina &pagina);
QString MontarDest(const TnPagina &pagina);
/// Of Retirada or Entrega; empty when the page has none.
QString MontarLocal(const TnPagina &pagina, TnSecao secao);

/// One for each item.
QString MontarDet(const TnPagina &pagina);

QString MontarTotal(const TnPagina &pagina);
QString MontarTransp(const TnPagina &pagina);
QString MontarCobr(const TnPagina &pagina);
QString MontarInfAdic(const TnPagina &pagina);

}
