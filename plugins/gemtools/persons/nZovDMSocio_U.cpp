/*
 * Validates and formats the federal number of partners and accountants before a record is posted.
 * Both share TnComInscricao, and partners add the link between state and city and the check of
 * their shares.
 */
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nPartesDoTodo.h"
#include "nPorEscolha.h"
#include "nUtilInscr.h"
#include "nZovSMensagens.h"

namespace nZovDMSocio_U {

/// Partners and accountants. Their number is stored with its punctuation, or a search by CPF would miss them.
class TnComInscricao : public TnDMClientDataSet {
protected:
    void nClientDataSetNewRecord() override
    {
        // Looked up with FindField because not every table behind this class needs to have the
        // column.
        if (TField *fim = nClientDataSet.FindField("DATAFIMSOCIO"))
            *fim = DataFinalAberta();
    }
    void nClientDataSetBeforePost() override
    {
        TField &numero = Campo("INSCRFEDERAL");
        const TnTipoInscrFederal tipo = Campo("TIPOINSCR").AsInteger() == 1 ? nifCPF : nifCNPJ;
        // Imported numbers skip the check but are still formatted below.
        if (!Importacao() && !ValidarInscrFederal(tipo, numero.AsString()))
            throw EnField(numero, tipo == nifCPF ? nZovSCPFInvalido : nZovSCNPJInvalido);
        numero = FormatarInscrFederal(tipo, numero.AsString());
    }
};

class TnZovDMSocio : public TnComInscricao {
    TnPorEscolha porEstado{*this};

    void DataModuleCreate() override
    {
        TnComInscricao::DataModuleCreate();
        porEstado.Ligar("SIGLAESTADO", {"CODIGOMUNIC"});
    }
    void ValidarDado() override
    {
        TnComInscricao::ValidarDado();
        // Partners whose end date is today or earlier are left out. The SQL condition repeats this
        // test and must change with it.
        if (const TDateTime fim = Campo("DATAFIMSOCIO").AsDateTime(); !fim || fim > Date())
            ExigirPartesDoTodo(*this, "PERCENTCOTAS", "DATAFIMSOCIO is null or DATAFIMSOCIO > current_date");
    }
};
N_CLASSE(TnZovDMSocio);
N_CLASSE_COMO(TnZovDMContador, TnComInscricao);

}
