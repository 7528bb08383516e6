#include "nDMPowerParamGrid.h"
#include "nSelecao.h"
#include "nUtilDB.h"

namespace nCtbDPBalancete_U {

/// Shows the chosen company's balance table in the order of its chart.
class TnCtbDPBalancete : public TnDMPowerParamGrid {
public:
    void DataModuleCreate() override
    {
        TnDMPowerParamGrid::DataModuleCreate();
        Param("pDataInicial") = Selecao().Param("DataLctoCtb_MAIORIGUAL");
        Param("pDataFinal") = Selecao().Param("DataLctoCtb_MENORIGUAL");
        nDBGrid.AutoSizeField = "DESCRCONTA";
        nDBGrid.OnDrawColumnCell = [this](const TField &, TnEstiloCelula &estilo) {
            estilo.Negrito = nClientDataSet["TIPOCONTA"].AsInteger() == 1;
        };
    }

    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        if (Param("pDataInicial").AsDate() > Param("pDataFinal").AsDate())
            throw EnParam("pDataFinal", "A data final não pode ser anterior à data inicial!");
        if (!PegarTemRegistro("CFGPLANOESPEC", "CODIGOEMPRESA = ?", {Param("pCodigoEmpresa").AsInteger()}))
            throw EnLinkDM("A empresa ainda não tem os Grupos do Plano de Contas.", "TnCtbDMCfgPlanoEspec");
        const auto saldos = ExigirDMNovo<TnDMPowerParamGrid>("TnCtbDPGerarSaldoCtbIndividual");
        saldos->Param("pCodigoEstab") = Variant(); // the whole company, whichever establishment is chosen
        for (int i = 0; i < GetCount(); ++i)
            saldos->Param(GetParams(i).Alias()) = GetParams(i);
        saldos->Executar();
        if (saldos->Param("pUsouValorCotacaoInvalida").AsBoolean())
            Msg(ntMsgAviso, "Faltam cotações de alguns dias; foi usada a última anterior.");
        if (saldos->Param("pImplSaldoMoedaInvalida").AsBoolean())
            Msg(ntMsgAviso, "Há saldos implantados apenas em reais; foram convertidos na data da implantação.");

        saldos->nClientDataSet.SetFilter("SEMSALDOMOV = 0");
        saldos->nClientDataSet.SetFiltered(true);
        LimparCDS(nClientDataSet);
        CopyDataCDS(*CloneCDS(saldos->nClientDataSet, true), nClientDataSet);
        nClientDataSet.SetIndexFieldNames("CLASSIFCONTA;TIPOCONTA;CONTACTB;CODIGOESTAB;DATASALDO");
        nClientDataSet.First();
    }
};

N_CLASSE(TnCtbDPBalancete);

}
