/*
 * Offers fixed or plainly searched lists, the adjustment codes being filled from a constant
 * instead of a table.
 */
#include "nDMClientDataSetBasePesqVykWeb_U.h"
#include "nFisSConsts.h"

namespace nZovDCListas_U {

/// The adjustment codes of EFD-Reinf, which never change.
class TnZovDCAjusteReinf : public TnDMClientDataSet {
public:
    void Refresh() override {}

protected:
    void nClientDataSetAfterOpen() override
    {
        TnDMClientDataSet::nClientDataSetAfterOpen();
        // Rows are appended at each opening, so leftovers go first, or reopening could double the
        // list.
        nClientDataSet.EmptyDataSet();
        for (const auto &ajuste : nFisSConsts::LstAjusteEFDReinf)
            nClientDataSet.AppendRecord({ajuste.Codigo, ajuste.Descricao});
        nClientDataSet.First();
    }
};

N_CLASSE(TnZovDCAjusteReinf);
N_CLASSE_COMO(TnZovDCOrgaoEmissor, nDMClientDataSetBasePesqVykWeb_U::TnDMClientDataSetBasePesqVykWeb);

}
