/*
 * Drives the movements of fixed assets through their windows, mostly by keystrokes, and then
 * checks what reached the tables. The fixture leaves asset 1 with its charges generated. Tests
 * reach a module by its class name, set its parameters or type into its window, run it, and
 * compare rows that Linhas joins into one text. Windows opened on the way are answered by whatever
 * respostas holds, so its answer has to be in place before the key or call that opens them.
 */
#include "nBensDeTeste.h"
#include "nDMPowerParamGrid.h"
#include "nLivrosNaTela.h"
#include "nPatServicos.h"
#include "nPrograma.h"
#include <QLabel>
#include <QTabWidget>
#include <QTimer>

namespace {

/// One asset of 1,000.00 with its charges; person 8 is its establishment.
struct AssetMovements : BensSobre<LivrosNaTela> {
    void SetUp() override
    {
        BensSobre::SetUp();
        Programa().Produto = 0;
        Programa().Modulo = npmnPAT;
        AbrirPacotes({"realtydict", "realtycore", "gemtools", "gemdesk", "ledgerhist", "ledgerdesk", "assetdesk"});
        // Account 200 is where the tests move things: a transfer, one part of a split and a fiscal
        // benefit all go to it.
        for (const int conta : {100, 200})
            Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {conta, QString::number(conta), 2, "Máquinas"});
        // The establishment and person 8 get the same federal number. That ties them together:
        // DigitarNota types no person, yet the invoices it posts are expected under person 8.
        Executar("update ESTAB set TIPOINSCR = 2, INSCRFEDERAL = '11.222.333/0001-81' where CODIGOESTAB = 1");
        Pessoa(8, 2, "11.222.333/0001-81");
        // Charges are generated here from the purchase date on, so each test starts with an asset
        // that already has them.
        nPatServicos::TnPatServicos::RegerarEncargos(CriarBem(), Compra);
        CriarDMNovo<TnDMPowerParamGrid>("TnPatDPListar")->LimparParamsINI(); // what another test has typed
    }
    // Sets only the parameters named in the call; the others keep what they held, since the tests
    // count on getting the same module back each time. The cast to a reference throws when the
    // class is not a TnDMPowerParamGrid, so a wrong name fails at once.
    static TnDMPowerParamGrid &Processo(const char *classe, std::initializer_list<std::pair<const char *, Variant>> valores = {})
    {
        auto &processo = dynamic_cast<TnDMPowerParamGrid &>(ExigirDM(classe));
        for (const auto &[nome, valor] : valores)
            processo.Param(nome) = valor;
        return processo;
    }
    static void Digitar(std::initializer_list<const char *> textos)
    {
        // This overload hides the single-text Digitar of the base, so the call has to name
        // LivrosNaTela.
        for (const char *texto : textos)
            LivrosNaTela::Digitar(texto);
    }
    static void DigitarNota(const char *numero)
    {
        // The invoice must be asked for before the movement opens its transaction, or the
        // transaction would stay open for as long as someone types.
        EXPECT_FALSE(nDMConexao.InTransaction());
        Digitar({numero, "nfe", "1", "", "10052021", "450"});
        Tecla(Qt::Key_S, Qt::ControlModifier);
    }
    static QString Documentos()
    {
        // Each row reads type, control, person, number, value, and a null leaves a gap:
        // "0,,7,5,2000" has no control. The inner join hides an invoice that no asset is linked
        // to, and shows one shared by two assets twice.
        return Linhas("select TIPODOCUMENTO, CODIGOCONTROLEOPERACAO, CODIGOPESSOA, NUMERONF, VALORCONTABIL from PATBEMDOCUMENTOFISCAL "
                      "join LCTODOCUMENTOFISCAL using (CODIGODOCUMENTOFISCAL) order by NUMERONF, CODIGOBEM");
    }
    // Stands in for the user in modal windows: Acao runs on the module being shown, Fila holds
    // answers to be used in turn, and Vezes counts the windows.
    NoModal respostas;
};

TEST_F(AssetMovements, APartIsWrittenOffWithATypedInvoice)
{
    respostas.Acao = [](auto &) { DigitarNota("77"); };
    TnDMPowerParamGrid &baixar = Processo("TnPatDPBaixarBem");
    const auto form = Mostrar<TnFrmVisual>(baixar);
    // The short texts pick list entries by how they begin; "Per" is stored as write-off type 2.
    // The part written off is worth 400 of the asset's 1000, hence 1000 and 600 in the grid below.
    Digitar({"1", "10052021", "Per", "Par", "4", "400", "Incêndio", "Dig"});
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Linhas("select DATABAIXA, VALOR, TIPOBAIXA, SUMARIABAIXA from PATBAIXABEMCONTACONTABIL"), "10/05/2021,400,2,Incêndio");
    EXPECT_EQ(Documentos(), "2,1,8,77,450");
    EXPECT_EQ(GetFieldRecordValues(baixar.nClientDataSet, "VALOR"), (VariantList{1000, 600}));
    // The asset and person handed to the invoice window must not remain in the shared selection
    // once the movement is done.
    EXPECT_FALSE(Selecao().Tem("CODIGOBEM") || Selecao().Tem("CODIGOPESSOA"));
    for (const char *doBem : {"pCodigoBem", "pQuantidade", "pValor"})
        EXPECT_TRUE(baixar.Campo(doBem).IsNull()) << doBem << " would be taken for the next one's";

    // Giving the next invoice up must not take the first for it.
    respostas.Acao = [](auto &) { Tecla(Qt::Key_Escape); };
    // Escape gives up the invoice and not the write-off: the asset still ends in situation 2,
    // while the list of documents stays as it was.
    Processo("TnPatDPBaixarBem", {{"pCodigoBem", 1}, {"pDatabaixa", Dia}, {"pTipoBaixa", 3}, {"pBaixa", 1}}).Executar();
    EXPECT_EQ(Documentos(), "2,1,8,77,450");
    EXPECT_EQ(Linhas("select SITUACAO from PATBEM"), "2");
}

TEST_F(AssetMovements, OnlyATransferToAnotherEstablishmentAsksForAnInvoice)
{
    // Hides the fixture's respostas and shows the real modal window instead of answering for it,
    // so the invoice is typed and posted as a user would do it.
    struct NaJanela : TnRespostas {
        int Vezes = 0;
        bool ShowModal(TnDM &modulo) override
        {
            ++Vezes;
            // Queued before MostrarModal because that call blocks until the window closes; the
            // timer fires inside its event loop.
            QTimer::singleShot(0, [] { DigitarNota("78"); });
            return MostrarModal(modulo); // which the post closes
        }
    } respostas;
    const auto form = Mostrar<TnFrmVisual>(Processo("TnPatDPTransferirBem"));
    Digitar({"1", "10052021", "", "200", "", "", "S"});
    Tecla(Qt::Key_F9);
    // Moving from account 100 to 200 within establishment 1 asks for nothing. Only the move to
    // establishment 2 that follows opens the invoice window.
    EXPECT_EQ(respostas.Vezes, 0);
    Processo("TnPatDPTransferirBem", {{"pCodigoBem", 1}, {"pDataTransferencia", Dia}, {"pCodigoEstab", 2}}).Executar();
    // A transfer adds a row to the asset's history and leaves the earlier ones, so two transfers
    // make three rows.
    EXPECT_EQ(Linhas("select CODIGOESTAB, CONTACTB from PATBEMCONTACONTABIL order by DATAINICIAL"), "1,100; 1,200; 2,200");
    EXPECT_EQ(Documentos(), "3,2,8,78,450");
}

TEST_F(AssetMovements, AMovementThatIsRefusedAfterItsInvoiceLeavesNeitherLinkNorControl)
{
    respostas.Acao = [](auto &) {
        DigitarNota("79");
        // The period is closed while the invoice window is still open, so the movement is refused
        // only after the invoice has been posted.
        Linha("PATPERIODOCONTABILIZADO", "CODIGOESTAB, DATAINICIAL", {1, Inicio});
    };
    EXPECT_TRUE(Recusa([] {
                    Processo("TnPatDPBaixarBem", {{"pCodigoBem", 1}, {"pDatabaixa", Dia}, {"pDocumento", 0}}).Executar();
                }).contains("contabilizados"));
    // The invoice was posted on its own and stays. What the movement itself would have written,
    // the link to the asset and the operation's control, must be gone.
    EXPECT_EQ(PegarQtdRegistro("LCTODOCUMENTOFISCAL"), 1);
    EXPECT_EQ(PegarQtdRegistro("PATBEMDOCUMENTOFISCAL") + PegarQtdRegistro("PATCONTROLEOPERACAO"), 0);
}

TEST_F(AssetMovements, TwoAssetsShareTheInvoiceOfTheirPurchase)
{
    CriarBem();
    auto &bens = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnPatDMPatBem"));
    const auto form = Mostrar<TnFrmVisual>(bens);
    TnClientDataSet &notas = bens.GetDetalhes(bens.DetalheCount() - 1)->nClientDataSet;
    // The second asset gets the same person, number and kind of invoice but no value. It must find
    // the invoice already there and take its 2000, not create another.
    for (const Variant &valor : {Variant(2000), Variant()}) {
        notas.Append();
        for (const auto &[campo, dado] :
             {std::pair{"CODIGOPESSOA", Variant(7)}, {"NUMERONF", 5}, {"ESPECIENF", "NFE"}, {"DATALCTO", Compra}, {"VALORCONTABIL", valor}})
            notas[campo] = dado;
        notas.Post();
        // Moves on to the second asset, so that the next invoice appended belongs to that one.
        bens.nClientDataSet.Last();
    }
    EXPECT_EQ(Documentos(), "0,,7,5,2000; 0,,7,5,2000");
    // The value belongs to the shared invoice, the type to one asset's link. Editing both from the
    // second asset gives 2100 for the two of them, but type 3 only for the second.
    notas.Edit();
    notas["VALORCONTABIL"] = 2100;
    notas["TIPODOCUMENTO"] = 3;
    notas.Post();
    EXPECT_EQ(Documentos(), "0,,7,5,2100; 3,,7,5,2100");
    // Deleting here removes the link of the current asset only; the first asset still lists the
    // invoice.
    notas.Delete();
    EXPECT_EQ(Documentos(), "0,,7,5,2100");
}

TEST_F(AssetMovements, FurtherValuesAreTypedForTheInvoiceOfAPurchase)
{
    auto &valores = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnPatDMValorAdicional"));
    auto form = Mostrar<TnFrmVisual>(valores);
    Tecla(Qt::Key_F2);
    Digitar({"", "Frete"});
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Linhas("select CODIGOVALORADICIONAL, DESCRICAO from VALORADICIONAL"), "1,Frete");

    auto &bens = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnPatDMPatBem"));
    form = Mostrar<TnFrmVisual>(bens);
    // The invoices are the last detail. Their tab is brought to the front and pending events are
    // handled before the test looks at their form.
    form->findChild<QTabWidget *>()->setCurrentIndex(bens.DetalheCount() - 1);
    QCoreApplication::processEvents();
    TnDMClientDataSet &notas = *bens.GetDetalhes(bens.DetalheCount() - 1);
    ASSERT_EQ(notas.DetalheCount(), 1);
    notas.nClientDataSet.Append();
    for (const auto &[campo, dado] :
         {std::pair{"CODIGOPESSOA", Variant(7)}, {"NUMERONF", 5}, {"ESPECIENF", "NFE"}, {"DATALCTO", Compra}, {"VALORCONTABIL", 1000}})
        notas.Campo(campo) = dado;
    // The invoice is posted first because the further values are stored under its
    // CODIGODOCUMENTOFISCAL.
    notas.nClientDataSet.Post();
    TnDMClientDataSet &daNota = *notas.GetDetalhes(0);
    daNota.nClientDataSet.Append();
    daNota.Campo("CODIGOVALORADICIONAL") = 1;
    daNota.Campo("VALOR") = 35.5;
    daNota.nClientDataSet.Post();
    EXPECT_EQ(Linhas("select D.NUMERONF, V.CODIGOVALORADICIONAL, V.VALOR from DOCUMENTOVALORADICIONAL V "
                     "join LCTODOCUMENTOFISCAL D on D.CODIGODOCUMENTOFISCAL = V.CODIGODOCUMENTOFISCAL"),
              "5,1,35.5");
    EXPECT_TRUE(notas.Form()->Detalhes.front().Visible);
    notas.nClientDataSet.Edit();
    // Setting the type to 1 hides the further values at once, before any post; the edit is then
    // cancelled, so nothing of it is stored.
    notas.Campo("TIPODOCUMENTO") = 1;
    EXPECT_FALSE(notas.Form()->Detalhes.front().Visible);
    notas.nClientDataSet.Cancel();
}

TEST_F(AssetMovements, OneCustomersPlacesHaveAccountsForCharges)
{
    Linha("LOCALFISICO", "CODIGOLOCALFISICO, CLASSIFLOCALFISICO, DESCRLOCALFISICO, TIPOLOCALFISICO", {8, "1", "Galpão", 2});
    for (const char *variante : {"0", "1"}) {
        CriarINIProduto().Gravar("Config", "Calvessa", variante);
        // A new module is created in each round, so that it is built under the setting just
        // written and not under the previous one.
        const auto locais = CriarDMNovo<TnDMClientDataSet>("TnPatDMLocalFisico");
        const auto form = Mostrar<TnFrmVisual>(*locais);
        // The setting's digit is also the number of details expected: none for "0", one for "1".
        ASSERT_EQ(locais->DetalheCount(), *variante - '0');
        if (*variante == '0')
            continue;
        TnDMClientDataSet &contas = *locais->GetDetalhes(0);
        contas.nClientDataSet.Append();
        contas.Campo("CONTACTBENCFISCAL") = 200;
        contas.nClientDataSet.Post();
    }
    // Takes the setting out again, so that later tests do not find the extra detail.
    CriarINIProduto().Apagar("Config", "Calvessa");
    EXPECT_EQ(Linhas("select CODIGOLOCALFISICO, CONTACTBENCFISCAL from PATINFOCTBADICCALVESSA"), "8,200");
}

TEST_F(AssetMovements, AnAssetIsSplitByKeys)
{
    Configurar(1, 3, 1, Compra, "VIDAUTIL, VALORSOCIETARIO", {60, 1000});
    const auto form = Mostrar<TnFrmVisual>(Processo("TnPatDPDesmembrarBem"));
    LivrosNaTela::Digitar("1", Qt::Key_Tab);
    Digitar({"4", "Fresa"});
    Tecla(Qt::Key_N, Qt::ControlModifier);
    // The parts are 4 and 6 out of 10, and the second goes to account 200. Charges of 2000 in all
    // therefore divide into 800 and 1200.
    Digitar({"6", "Broca", "200"});
    // The first F9 is answered "Não" and must leave the single asset untouched; the second is
    // answered "Sim" and splits it.
    respostas.Fila = {"Não", "Sim"};
    Tecla(Qt::Key_F9);
    EXPECT_EQ(PegarQtdRegistro("PATBEM"), 1);
    Tecla(Qt::Key_F9);
    EXPECT_EQ(
        Linhas(
            "select DESCRISAO, CONTACTB, cast(sum(E.VALOR) as numeric(9,2)) from PATBEM join PATENCCONTACONTABIL E using (CODIGOBEM) group by 1, 2"),
        "Broca,200,1200; Fresa,100,800");
}

TEST_F(AssetMovements, TheDetailsOfItsGroupAreTypedForAnAsset)
{
    InsertRegistro("PATGRUPO", "CODIGOGRUPO", {1});
    // The details get codes 1 to 3 in this order, which is the order in which they are typed and
    // read back below.
    for (int codigo = 1; const char *tipo : {"LISTA", "DICDATA", "DICTEXTO"})
        InsertRegistro("PATGRUPODETALHE", "CODIGOGRUPO, CODIGODETALHE, DESCRICAO, TIPODETALHE, VALORES",
                       {1, codigo++, "Dado", tipo, "Azul;Verde"});
    Executar("update PATBEM set CODIGOGRUPO = 1");
    const auto form = Mostrar<TnFrmVisual>(ExigirDM("TnPatDMPatBem"));
    // The second round types over values already stored: there must still be three rows, with only
    // the last one changed.
    for (const char *nota : {"Usado", "Novo"}) {
        ComFoco(); // it comes back from the window before
        QTimer::singleShot(0, [&] {
            Digitar({"V", "10052021"});
            Digitar({nota});
            // The last text should have closed the window. If it is still open, the test fails and
            // hides it, because F6 would otherwise never return.
            if (QWidget *aberta = QApplication::activeModalWidget()) {
                ADD_FAILURE();
                aberta->hide();
            }
        });
        Tecla(Qt::Key_F6);
        EXPECT_EQ(Linhas("select VALOR from PATBEMGRUPODETALHE order by CODIGODETALHE"), QString("Verde; 10/05/2021; ") + nota);
    }
}

TEST_F(AssetMovements, EachListingShowsItsOwnColumns)
{
    DarCredito(1, 4, Compra, EncodeDate(2023, 12, 31));
    // The credit was granted after the fixture generated the charges, so they are generated again
    // from the purchase on.
    Processo("TnPatDPRegerarEncargos", {{"pRegerarDesde", Compra}}).Executar();
    TnDMPowerParamGrid &listar = Processo("TnPatDPListar");
    const TnClientDataSet &grade = listar.nClientDataSet;
    const auto form = Mostrar<TnFrmVisual>(listar);
    Digitar({"", "29022020", "1"});
    Tecla(Qt::Key_F9);
    EXPECT_EQ(grade["ENCARGOFISCAL"].AsFloat(), 16.67);

    // Listing number, a column it must show, and that column's value in the current row; an empty
    // Variant expects the column to be shown without a value.
    const std::tuple<int, const char *, Variant> casos[] = {
        {2, "NUMERONF", {}}, {3, "DATAFINAL", {}},        {4, "SALDO", 16.67},        {5, "SALDO", {}},
        {6, "SALDO", {}},    {7, "ENCARGOFISCAL", 16.67}, {8, "ENCARGOFISCAL", 8.33}, {9, "QUOTAMENSAL", 20.83}};
    for (const auto &[listagem, coluna, valor] : casos) {
        // Only the listing and its first date change from round to round, and the rest stays as
        // typed above. The grid is the same one throughout, so this also checks that columns are
        // hidden and shown again.
        Processo("TnPatDPListar", {{"pListagem", listagem}, {"pDe", EncodeDate(2020, 2, 1)}}).Executar();
        EXPECT_TRUE(grade[coluna].Visible && !grade["SITUACAO"].Visible) << listagem;
        EXPECT_EQ(grade[coluna].AsVariant(), valor) << listagem;
    }
}

TEST_F(AssetMovements, AListingIsLimitedToAGroupAndItsDetails)
{
    InsertRegistro("PATGRUPO", "CODIGOGRUPO", {1});
    InsertRegistro("PATGRUPODETALHE", "CODIGOGRUPO, CODIGODETALHE, DESCRICAO, TIPODETALHE, VALORES", {1, 3, "Cor", "LISTA", "Azul;Verde"});
    const int64_t azul = CriarBem(), verde = CriarBem();
    // Leaves the fixture's asset out of the group. The filters then narrow step by step: three
    // assets, two in the group, one whose detail is "Verde".
    Executar("update PATBEM set CODIGOGRUPO = 1 where CODIGOBEM >= ?", {azul});
    for (const auto &[bem, cor] : {std::pair{azul, "Azul"}, {verde, "Verde"}})
        InsertRegistro("PATBEMGRUPODETALHE", "CODIGOBEM, CODIGODETALHE, VALOR", {bem, 3, cor});

    TnDMPowerParamGrid &listar = Processo("TnPatDPListar", {{"pListagem", 1}, {"pAte", Dia}});
    const auto form = Mostrar<TnFrmVisual>(listar);
    const auto listados = [&] {
        Tecla(Qt::Key_F9);
        return GetFieldRecordValues(listar.nClientDataSet, "CODIGOBEM");
    };
    EXPECT_EQ(listados().size(), 3u);
    listar.Param("pGrupo") = 1;
    EXPECT_EQ(listados(), (VariantList{azul, verde}));
    // The field in the filter window is named after the detail's code, 3, and not after its
    // description.
    respostas.Fila = {"Field_3=Verde"};
    Tecla(Qt::Key_F6);
    EXPECT_EQ(listados(), VariantList{verde});
    EXPECT_EQ(listar.Form()->Nota("pGrupo").Texto, "Cor: Verde");
    listar.Param("pListagem") = 4;
    Tecla(Qt::Key_F9);
    EXPECT_EQ(listar.nClientDataSet.RecordCount(), 1);
    listar.Param("pListagem") = 1;
    // Clearing the group must drop the filter on its details as well, or "Verde" would still hold
    // the list down to one asset.
    listar.Param("pGrupo") = Variant();
    EXPECT_EQ(listados().size(), 3u);
}

TEST_F(AssetMovements, AFindingOpensItsAsset)
{
    const int64_t segundo = CriarBem();
    TnDMPowerParamGrid &listar = Processo("TnPatDPListar", {{"pListagem", 10}});
    const auto form = Mostrar<TnFrmVisual>(listar);
    Tecla(Qt::Key_F9);
    ASSERT_EQ(listar.nClientDataSet.RecordCount(), 3);
    // The window must open on the asset of the chosen finding alone.
    respostas.Acao = [&](TnDMClientDataSet &bens) {
        EXPECT_EQ(GetFieldRecordValues(bens.nClientDataSet, "CODIGOBEM"), VariantList{segundo});
    };
    listar.nClientDataSet.Last();
    Tecla(Qt::Key_Return);
    EXPECT_EQ(respostas.Vezes, 1);
    // That restriction must end with the window: a module created afterwards sees both assets
    // again.
    EXPECT_EQ(CriarDM<TnDMClientDataSet>("TnPatDMPatBem", "Auditor")->nClientDataSet.RecordCount(), 2);
}

TEST_F(AssetMovements, AnAccountWithoutATableIsMendedFromItsFinding)
{
    // Gives account 200 its table, so that account 100 is the only one to be mended.
    Linha("PATTABELACTB", "CONTACTB", {200});
    TnDMPowerParamGrid &listar = Processo("TnPatDPListar", {{"pListagem", 10}});
    const auto form = Mostrar<TnFrmVisual>(listar);
    Tecla(Qt::Key_F9);
    ASSERT_EQ(listar.nClientDataSet.RecordCount(), 2);
    respostas.Acao = [](auto &) { Digitar({"100"}); }; // the window goes with half a row
    listar.nDBGrid.OnDblClick();
    respostas.Acao = [](TnDMClientDataSet &tabelas) {
        // The half-typed row of the first visit must not have been kept, so the second visit
        // starts empty.
        EXPECT_EQ(tabelas.nClientDataSet.RecordCount(), 0);
        Digitar({"100", "Máquinas"});
        Tecla(Qt::Key_S, Qt::ControlModifier);
    };
    listar.nDBGrid.OnDblClick();
    EXPECT_EQ(Linhas("select CONTACTB from PATTABELACTB order by 1"), "100; 200");
    listar.Executar();
    EXPECT_EQ(listar.nClientDataSet.RecordCount(), 1);
}

TEST_F(AssetMovements, AListingComesBackWithItsFiltersAndNoComplaint)
{
    {
        // Window and module are destroyed at the end of this block, so the listing below can only
        // get its filters from where they were saved.
        const auto listar = CriarDMNovo<TnDMPowerParamGrid>("TnPatDPListar");
        const auto form = Mostrar<TnFrmVisual>(*listar);
        Digitar({"", "29022020", "", "100..200"});
        Tecla(Qt::Key_F9);
    }
    TnDMPowerParamGrid &listar = Processo("TnPatDPListar");
    const auto form = Mostrar<TnFrmVisual>(listar);
    EXPECT_EQ(listar.Param("pContas").AsString(), "100..200");
    EXPECT_TRUE(listar.Campo("pEstabs").IsNull());
    // A range is not one account's code. The label beside the field must neither report it as
    // missing nor repeat it as a description.
    for (const QLabel *texto : form->findChildren<QLabel *>())
        EXPECT_FALSE(texto->text().contains("cadastrado") || texto->text().contains("100..200")) << texto->text().toStdString();
}

}
