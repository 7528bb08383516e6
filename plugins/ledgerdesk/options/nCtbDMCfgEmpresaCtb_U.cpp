#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"

namespace nCtbDMCfgEmpresaCtb_U {

class TnCtbDMCfgEmpresaCtb : public TnDMClientDataSet {
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        mudou = !(Campo("DATAINICIALEXERC").OldValue() == Campo("DATAINICIALEXERC").AsVariant()
                  && Campo("DATAFINALEXERC").OldValue() == Campo("DATAFINALEXERC").AsVariant());
    }
    /// Whoever moves on to the next year and changes only its end leaves the closed one open.
    void nClientDataSetAfterPost() override
    {
        TnDMClientDataSet::nClientDataSetAfterPost();
        const TDateTime inicio = Campo("DATAINICIALEXERC").AsDateTime(), fim = Campo("DATAFINALEXERC").AsDateTime();
        if (std::exchange(mudou, false) && Form() && fim >= IncMonth(inicio, 12))
            nShowMessage(QString("O exercício de %1 a %2 passa de doze meses, e todos aceitam lançamentos. Confira as datas.")
                             .arg(FormatDateTime("dd/mm/yyyy", inicio), FormatDateTime("dd/mm/yyyy", fim)));
    }
    bool mudou = false; ///< of the row that is being stored
};
N_CLASSE(TnCtbDMCfgEmpresaCtb);

}
