/*
 * Fills the dataset from a constant list of texts whenever it opens, one row of code and
 * description for each, after emptying it so that reopening doesn't double the rows.
 */
#include "realtymenuDCCodigoCST_U.h"
#include "realtymenuSConsts.h"

namespace realtymenuDCCodigoCST_U {

void TnMobDCCodigoCST::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    IgnorarPrepararSQL = true;
}

void TnMobDCCodigoCST::nClientDataSetAfterOpen()
{
    TnDMClientDataSet::nClientDataSetAfterOpen();
    nClientDataSet.EmptyDataSet();
    for (const QStringView texto : realtymenuSConsts::LstCSTCxPIS) {
        // Only the first hyphen divides the text: "01 - A-B" would give 1 and "A-B".
        const qsizetype traco = texto.indexOf(u'-');
        nClientDataSet.AppendRecord({texto.left(traco).trimmed().toInt(), texto.mid(traco + 1).trimmed().toString()});
    }
    nClientDataSet.First();
}

N_CLASSE(TnMobDCCodigoCST);

}
