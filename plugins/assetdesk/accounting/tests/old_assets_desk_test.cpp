/*
 * Exercises the windows for old assets: their conversion, the dialog that spreads one item over
 * several destinations, and the header shown above an item's rows. The dialog gets a quantity and
 * a value to share out, keeps the rest in cdsResumo, and confirms only when nothing is left over.
 * Most tests feed it through keys or appended rows and then look at the rest, the refusal or
 * Confirmado. One test opens the real modal window, and the others have their questions answered
 * by the fixture.
 */
#include "nBensAntigosDeTeste.h"
#include "nDMPowerParamGrid.h"
#include "nDialogosQt.h"
#include "nLivrosNaTela.h"
#include "nPatDMTransfMult_U.h"
#include "nPrograma.h"
#include <QTimer>

using nPatDMObjetoCabecalho_U::TnPatDMObjetoCabecalho;
using nPatDMTransfMult_U::TnPatDMTransfMult;

namespace {

struct OldAssetsDesk : BensAntigosSobre<LivrosNaTela> {
    void SetUp() override
    {
        BensAntigosSobre::SetUp();
        Programa().Produto = 0;
        Programa().Modulo = npmnPAT;
        AbrirPacotes({"realtydict", "realtycore", "gemtools", "gemdesk", "ledgerhist", "ledgerdesk", "assetdesk"});
        Antigo(1);
        // Code 1 gets type 1, the synthetic kind that the dialog refuses as a destination. Codes 2
        // and 3 are analytic and can be used.
        for (const QString tabela : {"LOCALFISICO", "CENTROCUSTO"})
            for (const int codigo : {1, 2, 3})
                Linha(tabela, QString("CODIGO%1, TIPO%1, DESCR%1").arg(tabela), {codigo, codigo == 1 ? 1 : 2, "Oficina"});
    }
    // Gives a new dialog with 10 units worth 1000 to share out. The earlier one is destroyed
    // first, so that neither its rows nor its confirmation reach the next case.
    static TnPatDMTransfMult &Dialogo(TnPatDMTransfMult::TnTipoLocal tipo)
    {
        DestruirDM("TnPatDMTransfMult");
        auto &dialogo = dynamic_cast<TnPatDMTransfMult &>(ExigirDM("TnPatDMTransfMult"));
        std::tie(dialogo.CodigoEmpresa, dialogo.CodigoPatrimonioObjCtb, dialogo.Quantidade, dialogo.ValorPatrimonio, dialogo.TipoLocal) =
            std::tuple(1, 1, 10, 1000, tipo);
        return dialogo;
    }
    NoModal respostas;
};

TEST_F(OldAssetsDesk, AssetsAreConvertedByKeys)
{
    auto &converter = dynamic_cast<TnDMPowerParamGrid &>(ExigirDM("TnPatDPConverter"));
    // Added after the module was created. Only item 2 is typed below, so item 1 must not be in the
    // result.
    Antigo(2);
    const auto form = Mostrar<TnFrmVisual>(converter);
    Digitar("01032024");
    Digitar("2", Qt::Key_F9);
    EXPECT_EQ(GetFieldRecordValues(converter.nClientDataSet, "CODIGOPATRIMONIOOBJCTB;DESCRISAO"), (VariantList{2, "Prensa"}));
    // Running again for the same item generates nothing and only brings the message.
    converter.ExecutarPeloUsuario();
    EXPECT_EQ(respostas.Perguntas, QStringList{"Estes itens já estavam convertidos."});
}

TEST_F(OldAssetsDesk, TheLastDestinationIsProposedTheRestAndConfirms)
{
    TnPatDMTransfMult &dialogo = Dialogo(TnPatDMTransfMult::LocalFisico);
    dialogo.cdsHistorico.AppendRecord({3, {}, "Oficina", 10, 1000});
    const auto form = Mostrar<TnFrmVisual>(dialogo);
    int fechou = 0;
    form->AoFechar = [&] { ++fechou; };
    EXPECT_EQ(form->windowTitle(), "Transferências Múltiplas - Local Físico");
    EXPECT_EQ(dialogo.GetDetalhes(0)->Campo("Descricao").AsString(), "Oficina");
    // The empty text passes over a cell without changing it. With 4 units and 400 given to
    // destination 3, the rest is 6 units and 600.
    for (const char *texto : {"3", "", "4", "400"})
        Digitar(texto);
    EXPECT_EQ(GetFieldRecordValues(dialogo.cdsResumo, "Quantidade;ValorPatrimonio"), (VariantList{6, 600}));
    // Confirming with 6 units left is refused, and the window stays open.
    Tecla(Qt::Key_Return, Qt::ControlModifier);
    EXPECT_TRUE(respostas.Perguntas.value(0).startsWith("A quantidade restante não pode ser positiva!"));
    EXPECT_EQ(fechou, 0);

    Tecla(Qt::Key_N, Qt::ControlModifier);
    // Quantity and value are left as proposed, 6 and 600, which uses up the rest. Leaving the last
    // cell then confirms and closes without another key.
    for (const char *texto : {"2", "", "", ""})
        Digitar(texto);
    EXPECT_TRUE(fechou == 1 && dialogo.Confirmado());
    dialogo.nClientDataSet.Cancel();
    // Destination 2 comes first although it was typed last.
    EXPECT_EQ(GetFieldRecordValues(dialogo.nClientDataSet, "CodigoEmpresa;CodigoLocalFisico;Quantidade;ValorPatrimonio"),
              (VariantList{1, 2, 6, 600, 1, 3, 4, 400}));

    dialogo.nClientDataSet.First();
    // Deleting the row of destination 2 gives its 600 back to the rest, which was zero.
    Tecla(Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_EQ(dialogo.cdsResumo["ValorPatrimonio"].AsFloat(), 600);
    // Escape closes the window too, but it must also undo the earlier confirmation.
    Tecla(Qt::Key_Escape);
    EXPECT_TRUE(fechou == 2 && !dialogo.Confirmado());
}

TEST_F(OldAssetsDesk, TheCallerLearnsWhetherTheRowsWereConfirmed)
{
    TnPatDMTransfMult &dialogo = Dialogo(TnPatDMTransfMult::CentroCusto);
    // Stands in for the user while the window would be open: it leaves one row that covers all 10
    // units and the whole 1000.
    respostas.Acao = [](TnDMClientDataSet &linhas) {
        linhas.nClientDataSet.Cancel();
        linhas.nClientDataSet.AppendRecord({{}, 2, 10, 1000});
    };
    EXPECT_TRUE(dialogo.ShowModal());
    EXPECT_EQ(dialogo.nClientDataSet.RecordCount(), 1);
    // Nothing is done this time. The confirmed row is still there, but the answer must be about
    // this showing and not the previous one.
    respostas.Acao = [](auto &) {};
    EXPECT_FALSE(dialogo.ShowModal());
}

TEST_F(OldAssetsDesk, TheModalWindowEndsByItsLastRowOrByEscape)
{
    // This test needs real windows, as it checks that ShowModal comes back by itself.
    InstalarDialogos();
    for (const bool confirma : {true, false}) {
        TnPatDMTransfMult &dialogo = Dialogo(TnPatDMTransfMult::LocalFisico);
        // Should the window stay open, ShowModal would never return and the whole run would hang.
        // After 20 seconds this timer records the failure and hides the window.
        QTimer preso;
        QObject::connect(&preso, &QTimer::timeout, [confirma] {
            ADD_FAILURE() << "the window stays open " << confirma;
            if (QWidget *janela = QApplication::activeModalWidget())
                janela->hide();
        });
        preso.start(20'000);
        // ShowModal blocks, so the keys are queued beforehand and are sent from inside the
        // window's own event loop.
        QTimer::singleShot(0, &preso, [&] {
            for (const char *texto : {"3", "", "4", "400"})
                Digitar(texto);
            Tecla(Qt::Key_N, Qt::ControlModifier);
            Digitar("2");
            // The first Esc only leaves the cell.
            for (int vez = 0; vez < (confirma ? 3 : 2); ++vez)
                Tecla(confirma ? Qt::Key_Return : Qt::Key_Escape);
        });
        EXPECT_EQ(dialogo.ShowModal(), confirma);
        // After the confirmation both rows remain. After Escape the second row, which was never
        // finished, is gone.
        EXPECT_EQ(dialogo.nClientDataSet.RecordCount(), confirma ? 2 : 1);
    }
}

TEST_F(OldAssetsDesk, OnlyAnExactSpreadOverAnalyticDestinationsIsConfirmed)
{
    using enum TnPatDMTransfMult::TnTipoLocal;
    // The second row; the first one has 9 units for 999.70.
    const struct {
        TnPatDMTransfMult::TnTipoLocal Tipo;
        // A destination of 0 stands for an empty one, turned into a null below. It must be refused
        // like a synthetic one.
        int Destino, Quantidade;
        // The rest to be used up is 1 unit and 0.30. The sum 0.1 + 0.2 isn't exactly 0.3 in a
        // double, yet it must be accepted, while 0.31 and 0.29 are a cent off and must be refused.
        double Valor;
        // The refusal up to its first exclamation mark; empty when the spread must be confirmed.
        const char *Recusa;
    } casos[] = {{CentroCusto, 3, 1, 0.1 + 0.2, ""},
                 {CentroCusto, 3, 2, 0.2, "A quantidade restante não pode ser negativa"},
                 {CentroCusto, 3, 0, 0.31, "O Valor do item restante não pode ser negativo"},
                 {CentroCusto, 3, 1, 0.29, "O Valor do item restante não pode ser positivo"},
                 {CentroCusto, 1, 1, 0.3, "O Centro de Custo não pode ser Sintético"},
                 {LocalFisico, 1, 1, 0.3, "O Local Físico não pode ser Sintético"},
                 {LocalFisico, 0, 1, 0.3, "O Local Físico não pode ser Sintético"}};
    for (const auto &caso : casos) {
        TnPatDMTransfMult &dialogo = Dialogo(caso.Tipo);
        dialogo.nClientDataSetOpen();
        dialogo.nClientDataSet.AppendRecord({2, 2, 9, 999.7});
        const Variant destino = caso.Destino ? Variant(caso.Destino) : Variant();
        // The row may already be refused when it is appended, or only at the confirmation, so both
        // are inside.
        const QString recusa = Recusa([&] {
            dialogo.nClientDataSet.AppendRecord({destino, destino, caso.Quantidade, caso.Valor});
            dialogo.actClicarOK();
        });
        EXPECT_EQ(recusa.section('!', 0, 0), caso.Recusa);
        EXPECT_EQ(dialogo.Confirmado(), recusa.isEmpty());
    }
    for (const auto &[quantidade, valor, recusa] :
         {std::tuple{0, 1, "A quantidade informada não pode ser zero!"}, {1, 0, "O valor do item informado não pode ser zero!"}}) {
        TnPatDMTransfMult &dialogo = Dialogo(CentroCusto);
        dialogo.nClientDataSetOpen();
        dialogo.nClientDataSet.AppendRecord({{}, 2, quantidade, valor});
        dialogo.nClientDataSet.Edit();
        dialogo.Campo("Quantidade") = 7;
        // The 7 is only being edited and doesn't count: with 1 unit saved, 9 are still left.
        EXPECT_EQ(dialogo.SomarQuantidade(), 10 - quantidade);
        dialogo.nClientDataSet.Cancel();
        // This row brings the totals to exactly 10 and 1000, so the zero in the first row is the
        // only reason left for a refusal.
        EXPECT_EQ(Recusa([&] { dialogo.nClientDataSet.AppendRecord({{}, 3, 10 - quantidade, 1000 - valor}); }), recusa);
        // After the refusal the dataset stands on the row that caused it, ready to be corrected.
        EXPECT_EQ(dialogo.Campo("CodigoCentroCusto").AsInteger(), 2);
    }
}

TEST_F(OldAssetsDesk, AHeaderIsReadOnceForEachAsset)
{
    Antigo(2, {{"QUANTIDADE", 20}});
    for (const int bem : {1, 2})
        Linha("PATRIMONIOOBJCCUSTO", "CODIGOPATRIMONIOOBJCTB, DATALCTOPAT, CODIGOCENTROCUSTO", {bem, Compra, 2});
    // The module exists only for this test: it is registered here with its key and query, and
    // removed again at the end.
    Registrar<TnPatDMObjetoCabecalho>("TnPatDMCentrosDoItem", R"(
ChavePrimaria = "CODIGOEMPRESA;CODIGOPATRIMONIOOBJCTB;DATALCTOPAT;CODIGOCENTROCUSTO"
CommandText   = "select t_t.* from PATRIMONIOOBJCCUSTO t_t order by t_t.CODIGOPATRIMONIOOBJCTB"
)");
    auto &centros = dynamic_cast<TnPatDMObjetoCabecalho &>(ExigirDM("TnPatDMCentrosDoItem"));
    const auto mostrada = [&] { return centros.cdsDadosObj["Quantidade"].AsInteger(); };
    auto form = Mostrar<TnFrmVisual>(centros);
    EXPECT_EQ(mostrada(), 10);
    // Tells a kept header from one read again. Asset 2 wasn't shown yet and gives the new 21,
    // while asset 1 still gives the 10 read before.
    Executar("update PATRIMONIOOBJCTB set QUANTIDADE = QUANTIDADE + 1");
    centros.nClientDataSet.Last();
    EXPECT_EQ(mostrada(), 21);
    centros.nClientDataSet.First();
    EXPECT_EQ(mostrada(), 10);
    // A new row has no asset yet, so there is no header until both key fields are filled in.
    centros.nClientDataSet.Append();
    EXPECT_TRUE(centros.cdsDadosObj.IsEmpty());
    centros.Campo("CODIGOEMPRESA") = 1;
    centros.Campo("CODIGOPATRIMONIOOBJCTB") = 2;
    EXPECT_EQ(mostrada(), 21);
    centros.nClientDataSet.Cancel();

    // From here the module works as if another window had opened it for asset 1 on a given date.
    // AtualizarCabecalho reads the header again, hence 11, and new rows take that date.
    std::tie(centros.AcessoMenu, centros.CodigoEmpresa, centros.CodigoPatrimonioObjCtb, centros.DataLctoPat) = std::tuple(false, 1, 1, Dia);
    centros.AtualizarCabecalho();
    centros.nClientDataSet.Append();
    EXPECT_EQ(std::pair(mostrada(), centros.Campo("DATALCTOPAT").AsDateTime()), std::pair(int64_t(11), Dia));
    // The asset is given by the caller, so Tab passes over its field.
    EXPECT_FALSE(centros.PegarDefinicao("CODIGOPATRIMONIOOBJCTB").TabStop);
    centros.nClientDataSet.Cancel();
    Executar("update PATRIMONIOOBJCTB set QUANTIDADE = 5");
    // Refresh must also drop the kept headers, or the old 11 would still be shown.
    centros.Refresh();
    EXPECT_EQ(mostrada(), 5);
    // The form shows the module's data, so it goes before the module does.
    form.reset();
    DestruirDM(&centros);
    nUnRegisterClass("TnPatDMCentrosDoItem");
}

}
