#include "nDMClientDataSet.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

namespace nLocDMCONTRATO_U {

class TnLocDMCONTRATO : public TnDMClientDataSet {
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnLocDMCONTRATOLOCACAO", ChavePrimaria(), "Vigências e Valores");
        if (TnDMClientDataSet *dias = CriarDetalhe("TnLocDMCONTRATOCONFIGURACAO", ChavePrimaria(), "Vencimentos e IRRF"))
            zIriUtils::DesabilitaActionCadastrosUnico(*dias);
        CriarDetalhe("TnLocDMCONTRATOEVENTOCALC", ChavePrimaria(), "Eventos Calculados");
    }

    /// Receipts are made only for contracts that have their due days: a new one gets a proposal.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        using namespace zIriTipos;
        if (linha.Kind == ukInsert)
            InsertRegistro(
                "CONTRATOCONFIGURACAO",
                "CODIGOESCRIT, CODIGOCONTRATO, DTVENCBONIF, DTVENCIMENTO, DTVENCMULTA, DTREPASSE, VENCIMENTO, REPASSE, CONSIDERA",
                {linha.NewValue("CODIGOESCRIT"), linha.NewValue("CODIGOCONTRATO"), 5, 10, 11, 15, mcMesSeguinte, mcMesSeguinte,
                 tdInformado});
    }
};
N_CLASSE(TnLocDMCONTRATO);

}
