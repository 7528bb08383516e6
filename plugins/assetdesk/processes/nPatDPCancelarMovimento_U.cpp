/*
 * Cancels one write-off or transfer of an asset, named by its operation control, through the
 * service that made it. Afterwards the asset's account rows are read into the grid.
 */
#include "nDMPowerParamGrid.h"
#include "nPatServicosBaixa.h"
#include "nPatServicosTransferencia.h"
#include "nUtilDB.h"

namespace nPatDPCancelarMovimento_U {

/// Takes a write-off or a transfer back, and shows where the asset stands then.
class TnPatDPCancelarMovimento : public TnDMPowerParamGrid {
public:
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        EmptyDataSetCDS(nClientDataSet);
        const int64_t bem = Param("pCodigoBem").AsInteger(), controle = Param("pCodigoControleOperacao").AsInteger();
        // A control that has no write-off row is treated as that of a transfer.
        if (PegarTemRegistro("PATBAIXABEMCONTACONTABIL", "CODIGOCONTROLEBAIXA = :CONTROLE", {controle}))
            nPatServicosBaixa::TnPatServicosBaixa::CancelarBaixa(bem, controle);
        else
            nPatServicosTransferencia::TnPatServicosTransferencia::CancelarTransferencia(bem, controle);
        CopyDataCDS(*ExecutarSQL("select * from PATBEMCONTACONTABIL where CODIGOBEM = :BEM order by CODIGOBEMCONTACONTABIL", {bem}),
                    nClientDataSet);
        // Reached only when the cancelling didn't throw, so a failed try keeps its control for
        // another one.
        Param("pCodigoControleOperacao") = Variant();
    }
};
N_CLASSE(TnPatDPCancelarMovimento);

}
