#include "nUtilDB.h"
#include "nDMClientDataSet.h"
#include "nDMConexao.h"
#include "nPrograma.h"

namespace nOrgDMContato_U {

/// The people whom an office calls at its clients, with their phones and, in the organiser, what was talked about.
class TnOrgDMContato : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        if (ModuloAtivo(npmnOrg))
            CriarDetalhe("TnOrgDMContatoHistorico", "CODIGOCONTATO");
        CriarDetalhe("TnOrgDMContatoFone", "CODIGOCONTATO");
    }
};

class TnOrgDMContatoHistorico : public TnDMClientDataSet {
protected:
    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        Campo("DATAHORACONTATO") = PegarDataServidor(false);
        Campo("CODIGOUSUARIO") = nDMConexao.CodigoUsuario;
    }
};

N_CLASSE(TnOrgDMContato);
N_CLASSE(TnOrgDMContatoHistorico);

}
