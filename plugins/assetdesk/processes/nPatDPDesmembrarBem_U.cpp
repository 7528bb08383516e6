/*
 * Splits one asset into the new assets typed in the grid, and deletes the old one. Choosing an
 * asset empties the grid, each new row is proposed from that asset, and the rows are checked
 * before anything runs. After a confirmation, the split and the new charges of each part run in
 * one transaction.
 */
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nPatServicos.h"
#include "nPatServicosDesmembramento.h"
#include "nTransacao.h"
#include "nUtilDB.h"

using namespace nPatServicos;
using namespace nPatServicosDesmembramento;

namespace nPatDPDesmembrarBem_U {

/// The person types the new assets into the grid, which shows their codes afterwards.
class TnPatDPDesmembrarBem : public TnDMPowerParamGrid {
public:
    void DataModuleCreate() override
    {
        TnDMPowerParamGrid::DataModuleCreate();
        nDBGrid.ReadOnly = nDBGrid.Ordenar = nDBGrid.ConfirmaExclusao = false;
        nDBGrid.Incluir = true;
        // Runs for each new row, and proposes the company, description and account of the asset
        // being split. The person may change them.
        nClientDataSet.OnNewRecord = [this](TnClientDataSet &linha) {
            const Variant bem = Bem("P.DESCRISAO, C.CONTACTB");
            linha["CODIGOEMPRESA"] = Param("pCodigoEmpresa").AsInteger();
            linha["Descrisao"] = bem[0];
            linha["ContaContabil"] = bem[1];
        };
    }

    void npqPowerParamParamChange(TnpqParamItem item) override
    {
        if (&item.Campo != &Campo("pCodigoBem") || item.Campo.IsNull())
            return;
        // The rows were proposed from the asset chosen before. A row still being edited is dropped
        // first, so that it doesn't come back into the emptied grid.
        nClientDataSet.Cancel();
        EmptyDataSetCDS(nClientDataSet);
    }

    void ValidarDado() override
    {
        TnDMPowerParamGrid::ValidarDado();
        // A row still being typed must be finished before the rows are counted and walked.
        nClientDataSet.CheckBrowseMode();
        if (nClientDataSet.IsEmpty())
            throw Exception("Informe na grade os novos bens, um em cada linha!");
        for (nClientDataSet.First(); !nClientDataSet.Eof(); nClientDataSet.Next()) {
            if (const TField &quantidade = nClientDataSet["Quantidade"]; quantidade.AsInteger() < 1)
                throw Exception(QString("Informe a quantidade da linha %1!").arg(nClientDataSet.RecNo()));
            if (TnLinkCampo(nClientDataSet["ContaContabil"]).Ler({}).IsNull())
                throw Exception(QString("Informe uma conta contábil cadastrada na linha %1!").arg(nClientDataSet.RecNo()));
        }
    }

    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        // Read before the split, which removes the asset: its acquisition date is needed again in
        // the loop below.
        const Variant bem = Bem("P.QUANTIDADE, P.DATAAQUISICAO");
        const QString pergunta = QString("O bem, de %1 unidades, será excluído e dará lugar a %2 bens, com %3 unidades ao todo. "
                                         "O valor e os encargos são divididos por estas quantidades.\n\nDeseja desmembrar o bem?")
                                     .arg(bem[0].AsString())
                                     .arg(nClientDataSet.RecordCount())
                                     .arg(nClientDataSet.Agregar("SUM(Quantidade)").AsString());
        // The answer is the position of the button, so anything but "Sim" (0) stops here, before
        // the transaction.
        if (nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não"}, 1) != 0)
            Abort();

        TnTransacao transacao;
        TnPatServicosDesmembramento::DesmembrarBemsAutomaticamente(Param("pCodigoBem").AsInteger(), nClientDataSet);
        nClientDataSet.ForEach([&] {
            const int64_t novo = nClientDataSet["NovoCodigo"].AsInteger();
            const TDateTime contabilizado = nClientDataSet["DataUltimoEnc"].AsDateTime();
            TnPatServicos::AtualizarDataFinalCFGs(novo);
            // The charges restart on the day after the last one posted for the part. With 31 March
            // in DataUltimoEnc they restart on 1 April; with no date there, on the acquisition
            // date of the old asset.
            TnPatServicos::RegerarEncargos(novo, contabilizado ? contabilizado + 1 : bem[1].AsDateTime());
        });
        transacao.Commit();
        nClientDataSet.First();
        Param("pCodigoBem") = Variant();
        AtualizarDM("TnPatDCPatBem");
    }

private:
    // The values come back in the order of the columns asked for. The left join still finds an
    // asset without an account row, whose account is then null.
    Variant Bem(const char *colunas) const
    {
        return PegarValorCampo("PATBEM P left join PATBEMCONTACONTABIL C on C.CODIGOBEM = P.CODIGOBEM", colunas, "P.CODIGOBEM = :BEM",
                               {Param("pCodigoBem").AsInteger()});
    }
};
N_CLASSE(TnPatDPDesmembrarBem);

}
