#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nLocDMLCTOFIXO_U {

class TnLocDMLCTOFIXO : public TnDMClientDataSet {
    /// The month's run passes over a property that has its receipt.
    void nClientDataSetAfterPost() override
    {
        TnDMClientDataSet::nClientDataSetAfterPost();
        const auto valor = [this](const char *campo) { return Campo(campo).AsVariant(); };
        if (Form() && valor("CODIGORECIBO").IsNull()
            && PegarTemRegistro("RECIBO", "CODIGOESCRIT = ? and CODIGOIMOVEL = ? and DTREFERENCIA = ? and coalesce(RESCISAO, 0) = 0",
                                {valor("CODIGOESCRIT"), valor("CODIGOIMOVEL"), valor("DTREFERENCIA")}))
            nShowMessage(
                QString("O recibo de %1 deste imóvel já foi gravado e não terá este lançamento. Mude a competência dele, ou exclua "
                        "o recibo e gere-o de novo.")
                    .arg(FormatDateTime("mm/yyyy", valor("DTREFERENCIA").AsDateTime())));
    }
};
N_CLASSE(TnLocDMLCTOFIXO);

}
