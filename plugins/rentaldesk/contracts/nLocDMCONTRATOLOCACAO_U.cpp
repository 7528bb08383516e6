#include "nDMClientDataSet.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nLocDMCONTRATOLOCACAO_U {

/// The periods of a rental contract. The office's usual fee is proposed with the rent of a new one.
class TnLocDMCONTRATOLOCACAO : public TnDMClientDataSet {
    void ConfigurarAutoValor(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarAutoValor(campo);
        if (!campo || !Trata(campo, "VLRALUGUEL") || Importacao() || nClientDataSet.State() != dsInsert)
            return;
        const double porcentagem =
            PegarValorCampo("EMPRESACONFIGURACAO", "PORCPADRTXADMIN", "CODIGOESCRIT = :ESCRIT", {Campo("CODIGOESCRIT").AsInteger()})
                .AsFloat();
        if (porcentagem == 0)
            return;
        if (Campo("VLRTAXADMIN").IsNull())
            Campo("VLRTAXADMIN") = RoundValor(Campo("VLRALUGUEL").AsFloat() * porcentagem / 100);
        if (Campo("PERTAXADMIN").IsNull())
            Campo("PERTAXADMIN") = porcentagem;
    }
};
N_CLASSE(TnLocDMCONTRATOLOCACAO);

}
