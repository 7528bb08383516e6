/*
 * Turns a description that looks like HTML into plain text when it is shown, leaving the stored
 * value and ordinary text untouched.
 */
#include "realtymenuRRVistoria_U.h"
#include <QTextDocument>
#include <QTextDocumentFragment>

namespace realtymenuRRVistoria_U {

void TnMobRRVistoria::DataModuleCreate()
{
    TnDMReport::DataModuleCreate();
    nClientDataSet["DESCRICAO"].OnGetText = [](TField &campo, QString &texto, bool) {
        texto = campo.AsString();
        if (Qt::mightBeRichText(texto))
            texto = QTextDocumentFragment::fromHtml(texto).toPlainText();
    };
}

N_CLASSE(TnMobRRVistoria);

}
