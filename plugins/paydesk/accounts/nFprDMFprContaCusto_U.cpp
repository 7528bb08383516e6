/*
 * Checks the rows that give a cost centre its percentage of an account: both must be analytic, not
 * groups, and the percentages are checked together as parts of one whole. A posted row also puts
 * its account on the list of those to split.
 */
#include "nDMClientDataSet.h"
#include "nPartesDoTodo.h"
#include "nUtilDB.h"
#include "zIriSFuncoes_U.h"

namespace nFprDMFprContaCusto_U {

class TnFprDMFprContaCusto : public TnDMClientDataSet {
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        zIriSFuncoes_U::ValidarContaAnalitica(Campo("CODIGOCONTA").AsInteger());
        if (PegarTemRegistro("FPRCENTROCUSTO", "CODIGOCENTROCUSTO = ? and TIPOCENTROCUSTO = 1", {Campo("CODIGOCENTROCUSTO").AsVariant()}))
            throw EnField("CODIGOCENTROCUSTO", "Este centro de custo é um grupo: escolha um analítico.");
        ExigirPartesDoTodo(*this, "PERCENTUALCC");
    }
    /// Only listed accounts are split as they are posted.
    void nClientDataSetAfterPost() override
    {
        // An account has several such rows, so the second one must find it listed without failing.
        ExecutarSQLDireto("update or insert into FPRCONTARATEIOAUTOR (CODIGOCONTA) values (?)", {Campo("CODIGOCONTA").AsVariant()});
    }
};
N_CLASSE(TnFprDMFprContaCusto);

}
