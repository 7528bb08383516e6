#include "nDMPowerParamGrid.h"
#include "nIncEntidadeGerarNotaEntrada.h"
#include "nLinkCampo.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nIncEntidadeGerarNotaEntrada;

namespace nIncDPGerarNotas_U {

/// Many invoices at once, as they lie on the table: a row for each item.
class TnIncDPGerarNotas : public TnDMPowerParamTab {
public:
    void DataModuleCreate() override
    {
        TnDMPowerParamTab::DataModuleCreate();
        ActionGravar = ActionCancelar = true;
        nDBGrid.ReadOnly = false;
        nDBGrid.Incluir = true;
        nClientDataSet.AfterPost = nClientDataSet.AfterDelete = [this](TnClientDataSet &) { SetTemAlteracao(!nClientDataSet.IsEmpty()); };
        AddFieldLookup(nClientDataSet);
        Param("pDataEntrada") = PegarDataServidor(true);
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamTab::DepoisConfigurar(form);
        CriarTab("Notas");
    }
    void actCancelarExecute() override
    {
        EmptyDataSetCDS(nClientDataSet);
        SetTemAlteracao(false);
    }
    void actGravarExecute() override
    {
        nClientDataSet.CheckBrowseMode();
        const int64_t escritorio = Param("pCodigoEscrit").AsInteger();
        TnGerarNotaEntrada gerar(
            escritorio, PegarValorCampo("FPRCFGFINANCEIRO", "DATAINICIOUTILFPR", "CODIGOESCRIT = :ESCRIT", {escritorio}).AsDateTime());
        nClientDataSet.ForEach([&] { Juntar(gerar); });
        for (TnNotaEntrada &nota : gerar.NotaEntradaGerar)
            nota.Parcelas.front().ValorParcela = nota.Parcelas.front().SaldoPagarParc = nota.ValorTotalNota;
        gerar.GravaNotaEntradaDB();
        actCancelarExecute();
        Msg(ntMsgConfirmacao, QString("Notas gravadas: %1. Lance-as agora no estoque.").arg(gerar.NotaEntradaGerar.size()));
        ContarMensagens();
    }

private:
    /// Adds the item of the row to its invoice.
    void Juntar(TnGerarNotaEntrada &gerar) const
    {
        const TnClientDataSet &linha = nClientDataSet;
        const int64_t fornecedor = linha["CODIGOPESSOAFIN"].AsInteger(), numero = linha["NUMERONOTA"].AsInteger();
        const QString serie = linha["SERIENOTA"].AsString();
        auto nota = std::ranges::find_if(gerar.NotaEntradaGerar, [&](const TnNotaEntrada &n) {
            return n.CodigoFornecedor == fornecedor && n.NumeroNF == numero && n.SerieNF == serie;
        });
        if (nota == gerar.NotaEntradaGerar.end()) {
            SubstituirAnterior(gerar, fornecedor, numero, serie);
            nota = gerar.NotaEntradaGerar.insert(nota, Nova(fornecedor, numero, serie));
        }
        const int64_t insumo = linha["CODIGOINSUMO"].AsInteger();
        const double quantidade = linha["QUANTIDADE"].AsFloat(), unitario = linha["VALORUNITARIO"].AsFloat();
        const double total = RoundValor(quantidade * unitario);
        nota->Itens.push_back({insumo, PegarValorCampo("INSUMO", "CODIGOUNIDADEMEDIDA", "CODIGOINSUMO = :INSUMO", {insumo}).AsInteger(),
                               quantidade, unitario, total});
        nota->ValorTotalNota = RoundValor(nota->ValorTotalNota + total);
    }

    TnNotaEntrada Nova(int64_t fornecedor, int64_t numero, const QString &serie) const
    {
        TnNotaEntrada nota{.CodigoFornecedor = fornecedor, .NumeroNF = numero, .SerieNF = serie};
        nota.DataEmissao = nClientDataSet["DATAEMISSAONOTA"].AsDateTime();
        nota.DataEntrada = Param("pDataEntrada").AsDate();
        nota.CodigoConta = Param("pCodigoConta").AsInteger();
        nota.CodigoContaCaixa = Param("pCodigoContaCaixa").AsInteger();
        nota.FormaPagamento = nota.CodigoContaCaixa > 0 ? nIncTipos::fpAVista : nIncTipos::fpParcelado;
        nota.QuantidadeParc = 1;
        nota.DataPrimerioVcto = nClientDataSet["DATAVENCIMENTOPARC"].AsDateTime();
        nota.Parcelas = {{nota.DataPrimerioVcto}};
        return nota;
    }

    void SubstituirAnterior(TnGerarNotaEntrada &gerar, int64_t fornecedor, int64_t numero, const QString &serie) const
    {
        const Variant anterior = PegarValorCampo("NOTAENTRADA", "CODIGONOTAENT",
                                                 "CODIGOESCRIT = :ESCRIT and CODIGOPESSOAFIN = :FORNECEDOR and NUMERONOTA = :NUMERO "
                                                 "and coalesce(SERIENOTA, '') = :SERIE",
                                                 {Param("pCodigoEscrit").AsInteger(), fornecedor, numero, serie});
        if (anterior.IsNull())
            return;
        if (!Param("pSubstituir").AsBoolean())
            throw Exception(QString("A nota %1 do fornecedor %2 já foi lançada, com o código %3.")
                                .arg(numero)
                                .arg(fornecedor)
                                .arg(anterior.AsInteger()));
        gerar.NotaEntradaExcluir.push_back(anterior.AsInteger());
    }
};
N_CLASSE(TnIncDPGerarNotas);

}
