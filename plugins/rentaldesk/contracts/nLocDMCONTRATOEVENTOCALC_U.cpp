/*
 * Warns about receipts already made when a contract's formula charges change. Inserts and edits
 * count only if the event or the rule differs, deletions count regardless, and the warning waits
 * until the data is saved.
 */
#include "nDMClientDataSet.h"
#include "nLocRecibosGravados.h"

namespace nLocDMCONTRATOEVENTOCALC_U {

/// What a contract charges by formulas.
class TnLocDMCONTRATOEVENTOCALC : public TnDMClientDataSet {
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        const auto mudou = [this](const char *campo) { return !(Campo(campo).OldValue() == Campo(campo).AsVariant()); };
        if (mudou("CODIGOEVENTO") || mudou("REGRACALCULO"))
            Avisar(nClientDataSet.State() == dsEdit);
    }
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        Avisar(true);
    }
    void Avisar(bool correcao)
    {
        // Office and contract are copied now, because after a deletion the row is gone.
        if (Form())
            DepoisDeGravar([=, escritorio = Campo("CODIGOESCRIT").AsVariant(), contrato = Campo("CODIGOCONTRATO").AsVariant()] {
                nLocRecibosGravados::AvisarMesesDoContrato(escritorio, contrato, correcao);
            });
    }
};
N_CLASSE(TnLocDMCONTRATOEVENTOCALC);

}
