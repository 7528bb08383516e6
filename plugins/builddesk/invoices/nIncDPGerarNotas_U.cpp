/*
 * Turns typed rows, one for each item, into entry invoices and stores them together. On saving,
 * Juntar takes the rows in order, finds the invoice of each by supplier, number and series or
 * starts it with Nova, and adds the item and its value. Before an invoice is started,
 * SubstituirAnterior deals with one already in the database. Only when all rows are joined does
 * the single instalment get the total, and the grid is emptied after the invoices are stored.
 */
#include "nConfirma.h"
#include "nDMPowerParamGrid.h"
#include "nIncEntidadeGerarNotaEntrada.h"
#include "nIncNotaRepetida.h"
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
        nClientDataSet.AfterInsert = nClientDataSet.AfterEdit = [this](TnClientDataSet &) { SetTemAlteracao(true); };
        // After a row is posted, deleted or cancelled, the grid still counts as changed while any
        // row is left, because rows live only here until they are saved.
        nClientDataSet.AfterPost = nClientDataSet.AfterDelete =
            nClientDataSet.AfterCancel = [this](TnClientDataSet &) { SetTemAlteracao(!nClientDataSet.IsEmpty()); };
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
        // Ends a pending edit first, so that a row still being typed is seen by the test for
        // emptiness and by the loop.
        nClientDataSet.CheckBrowseMode();
        if (nClientDataSet.IsEmpty())
            throw Exception("Não há notas para gravar.");
        const int64_t escritorio = Param("pCodigoEscrit").AsInteger();
        TnGerarNotaEntrada gerar(
            escritorio, PegarValorCampo("FPRCFGFINANCEIRO", "DATAINICIOUTILFPR", "CODIGOESCRIT = :ESCRIT", {escritorio}).AsDateTime());
        nClientDataSet.ForEach([&] { Juntar(gerar); });
        // The total is complete only now. Rows of 2 x 10.00 and 3 x 5.50 make 36.50, which becomes
        // both the value and the open balance of the one instalment that Nova created.
        for (TnNotaEntrada &nota : gerar.NotaEntradaGerar)
            nota.Parcelas.front().ValorParcela = nota.Parcelas.front().SaldoPagarParc = nota.ValorTotalNota;
        gerar.GravaNotaEntradaDB();
        // Comes after the storing, so an exception there leaves the typed rows in the grid.
        actCancelarExecute();
        for (const char *classe : {"TnIncDMNotaEntrada", "TnIncDMNotaEntradaParcela"}) // an open invoice may have been replaced
            AtualizarDM(classe);
        Msg(ntMsgConfirmacao, QString("Notas gravadas: %1. Lance-as agora no estoque.").arg(gerar.NotaEntradaGerar.size()));
        for (const QString &nota : gerar.SemPagamento)
            Msg(ntMsgAviso, "A nota está gravada, mas não foi paga: acerte isto e pague-a em \"Pagar Parcelas\".\n" + nota);
        ContarMensagens();
    }

private:
    /// Adds the item of the row to its invoice.
    void Juntar(TnGerarNotaEntrada &gerar) const
    {
        const TnClientDataSet &linha = nClientDataSet;
        const int64_t fornecedor = linha["CODIGOPESSOAFIN"].AsInteger(), numero = linha["NUMERONOTA"].AsInteger();
        const QString serie = linha["SERIENOTA"].AsString();
        // A blank series matches any other here, so that rows of one invoice typed with and
        // without it meet and are refused below instead of becoming two invoices.
        auto nota = std::ranges::find_if(gerar.NotaEntradaGerar, [&](const TnNotaEntrada &n) {
            return n.CodigoFornecedor == fornecedor && n.NumeroNF == numero
                && (n.SerieNF == serie || n.SerieNF.isEmpty() || serie.isEmpty());
        });
        if (nota != gerar.NotaEntradaGerar.end() && nota->SerieNF != serie)
            throw Exception(QString("A nota %1 do fornecedor %2 está na lista com série e sem ela. Informe-a em todas as suas linhas.")
                                .arg(numero)
                                .arg(fornecedor));
        if (nota == gerar.NotaEntradaGerar.end()) {
            // Runs before the invoice is added, and only for its first row, so the user is asked
            // once for each invoice.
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
        // Issue and due dates come from the row that starts the invoice; those of its later rows
        // aren't read.
        nota.DataEmissao = nClientDataSet["DATAEMISSAONOTA"].AsDateTime();
        nota.DataEntrada = Param("pDataEntrada").AsDate();
        nota.CodigoConta = Param("pCodigoConta").AsInteger();
        nota.CodigoContaCaixa = Param("pCodigoContaCaixa").AsInteger();
        // A cash account makes it a payment at sight; without one it is left as an instalment.
        nota.FormaPagamento = nota.CodigoContaCaixa > 0 ? nIncTipos::fpAVista : nIncTipos::fpParcelado;
        nota.QuantidadeParc = 1;
        nota.DataPrimerioVcto = nClientDataSet["DATAVENCIMENTOPARC"].AsDateTime();
        nota.Parcelas = {{nota.DataPrimerioVcto}};
        return nota;
    }

    void SubstituirAnterior(TnGerarNotaEntrada &gerar, int64_t fornecedor, int64_t numero, const QString &serie) const
    {
        // The grid has no species, so the empty option lets the series alone decide.
        const auto anterior = nIncNotaRepetida::Procurar(Param("pCodigoEscrit").AsInteger(), fornecedor, numero, serie, {});
        if (anterior.Codigo == 0)
            return;
        // Yes means another invoice, and the stored one is kept. No treats it as the same one,
        // which needs pSubstituir.
        if (!anterior.Certa
            && ConfirmaSemVolta(QString("A nota %1 do fornecedor %2 já foi lançada, com o código %3. Só uma das duas tem a série. É mesmo "
                                        "outra nota?")
                                    .arg(numero)
                                    .arg(fornecedor)
                                    .arg(anterior.Codigo)))
            return;
        if (!Param("pSubstituir").AsBoolean())
            throw Exception(
                QString("A nota %1 do fornecedor %2 já foi lançada, com o código %3.").arg(numero).arg(fornecedor).arg(anterior.Codigo));
        // The code is only queued here; joining the rows changes nothing in the database.
        gerar.NotaEntradaExcluir.push_back(anterior.Codigo);
    }
};
N_CLASSE(TnIncDPGerarNotas);

}
