#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilInscr.h"
#include "nZovSMensagens.h"

namespace nZovDMSocio_U {

/// Partners and accountants. Their number is stored with its punctuation, or a search by CPF would miss them.
class TnComInscricao : public TnDMClientDataSet {
protected:
    void nClientDataSetNewRecord() override
    {
        if (TField *fim = nClientDataSet.FindField("DATAFIMSOCIO"))
            *fim = DataFinalAberta();
    }
    void nClientDataSetBeforePost() override
    {
        TField &numero = Campo("INSCRFEDERAL");
        const TnTipoInscrFederal tipo = Campo("TIPOINSCR").AsInteger() == 1 ? nifCPF : nifCNPJ;
        if (!Importacao() && !ValidarInscrFederal(tipo, numero.AsString()))
            throw EnField(numero, tipo == nifCPF ? nZovSCPFInvalido : nZovSCNPJInvalido);
        numero = FormatarInscrFederal(tipo, numero.AsString());
    }
};

N_CLASSE_COMO(TnZovDMSocio, TnComInscricao);
N_CLASSE_COMO(TnZovDMContador, TnComInscricao);

}
