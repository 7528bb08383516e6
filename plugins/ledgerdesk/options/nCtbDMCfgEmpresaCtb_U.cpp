/*
 * Warns, once a company's accounting settings are stored, that the exercise dates just changed
 * span more than twelve months; nothing here refuses the post.
 */
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"

namespace nCtbDMCfgEmpresaCtb_U {

class TnCtbDMCfgEmpresaCtb : public TnDMClientDataSet {
    /// Whoever moves on to the next year and changes only its end leaves the closed one open.
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        const TField &inicio = Campo("DATAINICIALEXERC"), &fim = Campo("DATAFINALEXERC");
        const bool mudou = !(inicio.OldValue() == inicio.AsVariant() && fim.OldValue() == fim.AsVariant());
        // With a start of 01/01/2024, an end of 31/12/2024 lies before 01/01/2025 and passes,
        // while an end of 01/01/2025 already warns.
        if (!mudou || !Form() || fim.AsDateTime() < IncMonth(inicio.AsDateTime(), 12))
            return;
        DepoisDeGravar([aviso = QString("O exercício de %1 a %2 passa de doze meses, e todos aceitam lançamentos. Confira as datas.")
                                    .arg(FormatDateTime("dd/mm/yyyy", inicio.AsDateTime()),
                                         FormatDateTime("dd/mm/yyyy", fim.AsDateTime()))] { nShowMessage(aviso); });
    }
};
N_CLASSE(TnCtbDMCfgEmpresaCtb);

}
