#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nLocRecibosGravados.h"

using namespace nLocRecibosGravados;

namespace nLocDMLCTOFIXO_U {

class TnLocDMLCTOFIXO : public TnDMClientDataSet {
    void nClientDataSetAfterPost() override
    {
        TnDMClientDataSet::nClientDataSetAfterPost();
        if (!Form() || !Campo("CODIGORECIBO").IsNull())
            return;
        const TDateTime mes = Campo("DTREFERENCIA").AsDateTime();
        const QString gravado = RecibosGravados(Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOIMOVEL").AsVariant(), mes, mes);
        if (!gravado.isEmpty())
            nShowMessage(gravado + " e não terá este lançamento. Mude a competência dele, ou exclua o recibo e gere-o de novo.");
    }
};
N_CLASSE(TnLocDMLCTOFIXO);

class TnLocDMLCTOPROGRAMADO : public TnDMClientDataSet {
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        novo = nClientDataSet.State() == dsInsert;
    }
    void nClientDataSetAfterPost() override
    {
        TnDMClientDataSet::nClientDataSetAfterPost();
        if (Form() && novo)
            AvisarMesesJaCobrados(Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOIMOVEL").AsVariant(), Campo("DTINICIO").AsDateTime(),
                                  Campo("DTFIM").AsDateTime());
    }
    bool novo = false; ///< the row that is being stored
};
N_CLASSE(TnLocDMLCTOPROGRAMADO);

}
