/*
 * Converts the chosen old items into assets at a date and lists the new assets, each beside the
 * number of the item it came from.
 */
#include "nDMPowerParamGrid.h"
#include "nPatConversor_U.h"
#include "nUtilDB.h"

namespace nPatDPConverter_U {

class TnPatDPConverter : public TnDMPowerParamGrid {
public:
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        EmptyDataSetCDS(nClientDataSet);
        const TDateTime data = Param("pDataConversao").AsDate();
        nPatConversor_U::TnPatConversor conversor(Param("pCodigoEmpresa").AsInteger(), Param("pItens").AsString(), data);
        conversor.Executar(data);
        // Only assets generated by this run are listed, so repeating it for the same items leaves
        // the grid empty and brings the message.
        for (const int64_t bem : conversor.BensGerados())
            CopyDataCDS(*ExecutarSQL("select H.CODIGOPATRIMONIOOBJCTB, B.* from PATBEM B join PATHISTORICOCONVERSAO H on H.CODIGOBEM = B.CODIGOBEM "
                                     "where B.CODIGOBEM = :BEM", {bem}),
                        nClientDataSet);
        nClientDataSet.First();
        if (nClientDataSet.IsEmpty())
            Msg(ntMsgAviso, "Estes itens já estavam convertidos.");
    }
};
N_CLASSE(TnPatDPConverter);

}
