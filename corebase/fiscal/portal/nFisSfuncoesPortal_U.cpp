/*
 * Reads the page once, joins the groups in the order of the NF-e's layout and closes the two
 * elements that MontarIde opened.
 */
#include "nFisSfuncoesPortal_U.h"
#include "nPortalGrupos.h"
#include <QRegularExpression>

using namespace nPortal;

namespace nFisSfuncoes_U {

QString TranformarHtmlParaXml(const QString &html)
{
    const TnPagina pagina(html);
    QString xml = R"(  <?xml version="1.0" encoding="UTF-8" ?>)" + MontarIde(pagina) + MontarEmit(pagina) + MontarDest(pagina)
        + MontarLocal(pagina, Retirada) + MontarLocal(pagina, Entrega) + MontarDet(pagina) + MontarTotal(pagina) + MontarTransp(pagina)
        + MontarCobr(pagina) + MontarInfAdic(pagina) + "</infNFe></NFe>";
    // Known entities are dropped, not decoded, and a bare "&" too, so "P&D" ends as "PD".
    static const QRegularExpression escapes("&((amp|lt|gt|quot|nbsp);)?", QRegularExpression::CaseInsensitiveOption);
    return xml.remove(escapes);
}

}
