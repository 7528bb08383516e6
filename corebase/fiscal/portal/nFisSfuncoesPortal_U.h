#pragma once
#include <QString>

namespace nFisSfuncoes_U {

/// Turns the tax portal's page of an NF-e into the document's XML, as far as the page shows it; it has no signature. The page
/// is expected as a browser hands it out, with each cell on a line of its own. Two blanks stand before the XML declaration:
/// trim the text before it is parsed. A page that isn't one of an NF-e, or that ends too early, raises.
QString TranformarHtmlParaXml(const QString &html);

}
