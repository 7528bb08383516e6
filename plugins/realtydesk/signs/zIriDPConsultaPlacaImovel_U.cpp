/*
 * Fills the grid from a TnBalancetePlacaImovel, which gets the property and sign filters before it
 * works out the balances of one office for the date asked.
 */
#include "realtymenuDPGrade_U.h"
#include "realtymenuEntidadeBalancetePlaca.h"

namespace zIriDPConsultaPlacaImovel_U {

/// Where the sign boards were on a day: a row for each sign and each property that it was placed on.
class TnMobDPConsultaPlacaImovel : public TnDMPowerParamGrid {
public:
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        realtymenuEntidadeBalancetePlaca::TnBalancetePlacaImovel balancete;
        balancete.CodigoImovel = Param("pCodigoImovel").AsString().trimmed();
        balancete.CodigoPlaca = Param("pCodigoPlaca").AsString().trimmed();
        const auto &lista = balancete.GerarLancamentos(Param("pCodigoEscrit").AsInteger(), Param("pDataBase").AsDate());

        const TnSemControles semControles(nClientDataSet);
        nClientDataSet.EmptyDataSet();
        // The values must follow the order of the grid's columns. The last one is what is still at
        // the property: 5 sent out and 2 returned give 3.
        for (const auto &placa : lista.ListaPlacas)
            for (const auto &imovel : placa->Imoveis)
                nClientDataSet.AppendRecord({placa->CodigoPlaca, placa->Referencia, placa->NumeroSerie, placa->TipoPlaca,
                                             placa->DescrTipoPlaca, imovel->CodigoImovel, imovel->DescrImovel,
                                             imovel->SaldoSaida - imovel->SaldoEntrada});
        nClientDataSet.First();
    }
};

N_CLASSE(TnMobDPConsultaPlacaImovel);

}
