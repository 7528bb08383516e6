/*
 * Plays a user at the keyboard and mouse in the real form of persons, and checks where the keys
 * go, what is saved and which questions appear. Keys and clicks pass through Qt's event loop, so
 * some steps wait a moment for deferred work before the next key. A modal window blocks the key
 * that opens it; what is to happen inside must therefore be scheduled beforehand with NaJanela.
 * Many tests end by asserting that no question was asked, because an unexpected one is itself the
 * failure they look for.
 */
#include "nCadastrosDeTeste.h"
#include "nDBGrid.h"
#include "nDialogos.h"
#include "nFraControle.h"
#include "nFrmCadastro.h"
#include "nLogDB.h"
#include "nPessoaNoForm.h"
#include "nProjeto.h"
#include "nUtilDB.h"
#include <QClipboard>
#include <QDialog>
#include <QLineEdit>
#include <QPointer>
#include <QTabBar>
#include <QTableView>

using testing::HasSubstr;

namespace {

/// A landlord with a phone, in the real form of persons.
struct Teclas : PessoaNoForm {
    void SetUp() override
    {
        PessoaNoForm::SetUp();
        AbrirPacotes({"realtydict", "realtycore", "realtyaddress", "realtydesk", "realtyparties"});
        CriarPessoa(1, "Ana Souza", 1, "529.982.247-25");
        CriarEndereco(1);
        CriarEndereco(2);
        Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (1, 1, 1, '(47) 3333-4444')");
        // The form comes last, so that it opens on Ana with her contact already stored.
        form = Mostrar<TnFrmCadScrollBox>(ExigirDM("TnMobDMPESSOA"));
    }
    void TearDown() override
    {
        // The form shows modules that the base takes down, so it has to go first.
        form.reset();
        PessoaNoForm::TearDown();
    }
    // Clicks the tab as a mouse does, so that the focus changes which come with it happen too. The
    // caption is compared from its start and without the "&" that marks its shortcut letter.
    static void Clicar(const QWidget &em, const QString &aba)
    {
        auto *abas = em.findChild<QTabBar *>();
        for (int i = 0; i < abas->count(); ++i)
            if (abas->tabText(i).remove('&').startsWith(aba))
                QTest::mouseClick(abas, Qt::LeftButton, {}, abas->tabRect(i).center());
        QTest::qWait(20);
    }
    /// What is done in the window that the next key opens.
    static void NaJanela(std::function<void(QWidget &)> acao)
    {
        // The timer fires in the event loop of the modal window, after the next key has opened it.
        // Called directly, the action would run before there is a window.
        QTimer::singleShot(0, [acao] {
            // The action may close and destroy the window, so it is held by a pointer that turns
            // null then.
            const QPointer janela = QApplication::activeModalWidget();
            ASSERT_TRUE(janela && QTest::qWaitFor([&] { return QApplication::activeWindow() == janela; }));
            acao(*janela);
            EXPECT_FALSE(janela && janela->isVisible()) << "the window stays open";
            // A window left open would keep its event loop running and hang the test, so it is
            // closed by force after the failure is noted.
            if (janela && janela->isVisible())
                static_cast<QDialog *>(janela.data())->done(0);
        });
    }
    static int64_t Quantos(const char *tabela) { return Valor(QString("select count(*) from ") + tabela).AsInteger(); }

    // Members are built in this order and destroyed in reverse. A Qt application keeps referring
    // to its argument count and array, so both must outlive it, and the form must be gone before
    // the application is.
    char nome[6] = "teste", *argumentos[2] = {nome, nullptr};
    int quantos = 1;
    TnAplicacao programa{quantos, argumentos};
    std::unique_ptr<TnFrmCadScrollBox> form;
};

}

TEST_F(Teclas, AClickOnATabTakesTheKeysThereAndTheQuestionNamesTheRecord)
{
    // "Não" keeps the person when her deletion is asked, and "Sim" lets the contact go.
    TnRespostas respostas{"Não", "Sim"};
    QTest::mouseClick(form->PegarFraControl(form->Cadastro().Campo("NOME"))->focusProxy(), Qt::LeftButton);
    // Only the form's own actions are looked at, not those belonging to widgets inside it.
    for (QAction *acao : form->findChildren<QAction *>(QString(), Qt::FindDirectChildrenOnly))
        if (acao->text() == "Excluir")
            acao->trigger();
    EXPECT_THAT(respostas.Perguntas.value(0).toStdString(), testing::AllOf(HasSubstr("Ana Souza"), HasSubstr("Com ele vão: Contato")));
    Clicar(*form, "Contato");
    // The click on the tab alone must have moved the keys to the contacts. If they still went to
    // the person, the question would name Ana and she would be deleted.
    Tecla(Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_THAT(respostas.Perguntas.value(1).toStdString(), HasSubstr("3333-4444"));
    EXPECT_EQ(Quantos("PESSOACONTATO"), 0);
    EXPECT_EQ(Quantos("PESSOAFINANCEIRO"), 1);
}

TEST_F(Teclas, NoKeyOverwritesTheRecordOnWhichARegistryOpens)
{
    // A letter typed on a freshly opened registry must not start an edit; it takes a deliberate
    // key such as Ctrl+N.
    Letras("x");
    EXPECT_FALSE(form->Cadastro().nClientDataSet.Editando());
    Tecla(Qt::Key_N, Qt::ControlModifier);
    EXPECT_EQ(form->Cadastro().nClientDataSet.State(), dsInsert);
}

TEST_F(Teclas, AWindowForANewRecordClosesWhenThatIsGivenUpAndStaysForItsDetails)
{
    TnRespostas respostas;
    // Opens a window of its own for a new person and returns once it is closed. Each round gets a
    // new module, so nothing pending passes from one to the next; the action may refer to locals
    // because MostrarModal blocks until it has run.
    const auto abrir = [&](std::function<void(QWidget &, TnDMClientDataSet &)> acao) {
        const auto pessoas = CriarDMNovo<TnDMClientDataSet>("TnMobDMPESSOA");
        TnFormulario &novo = pessoas->CriarForm();
        novo.FormInsercao = novo.FecharAfterPost = true;
        NaJanela([&](QWidget &janela) { acao(janela, *pessoas); });
        MostrarModal(*pessoas, form.get());
    };
    // Nothing was typed, so Escape gives up the record and closes the window without asking.
    abrir([](QWidget &, TnDMClientDataSet &) { Tecla(Qt::Key_Escape); });
    abrir([](QWidget &janela, TnDMClientDataSet &pessoas) {
        pessoas.Campo("NOME") = "Bia";
        pessoas.Campo("TIPOINSCFEDERAL") = 1;
        pessoas.Campo("INSCFEDERAL") = "111.444.777-35";
        // Going to the contacts stores the person, hence two rows with Ana. FecharAfterPost would
        // close the window at that point, but it has to stay so that the details can be entered.
        Clicar(janela, "Contato");
        EXPECT_TRUE(janela.isVisible());
        EXPECT_EQ(Quantos("PESSOAFINANCEIRO"), 2);
        Tecla(Qt::Key_Escape);
    });
    EXPECT_EQ(respostas.Perguntas, QStringList());
}

TEST_F(Teclas, SavingTakesWhatIsPendingInAnotherTabAndASecondAddressNeedsNoCorrection)
{
    TnRespostas respostas;
    // The number serves twice: as the code of the address chosen, and as the count expected after
    // that round.
    for (const int endereco : {1, 2}) {
        Clicar(*form, "Endereço");
        Tecla(Qt::Key_N, Qt::ControlModifier);
        for (const TnDetalhe &detalhe : form->Formulario().Detalhes)
            if (detalhe.Modulo->ClassName() == "TnMobDMPESSOAENDERECO")
                detalhe.Modulo->Campo("CODIGOENDERECO") = endereco;
        Clicar(*form, "Contato");
        // The address is still pending in the tab that was left; saving from the contacts must
        // store it as well.
        Tecla(Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(Quantos("PESSOAENDERECO"), endereco);
    }
    EXPECT_EQ(respostas.Perguntas, QStringList());
}

TEST_F(Teclas, WhatIsTypedAfterASearchReplacesTheChosenCode)
{
    Clicar(*form, "Endereço");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    for (const TnDetalhe &detalhe : form->Formulario().Detalhes)
        if (detalhe.Modulo->ClassName() == "TnMobDMPESSOAENDERECO")
            detalhe.Modulo->EdFocusedField("CODIGOENDERECO");
    QTest::qWait(20);
    // Return takes the row on which the search window stands. It is arranged before F4, which
    // opens that window and doesn't come back until it closes.
    NaJanela([](QWidget &) { Tecla(Qt::Key_Return); });
    Tecla(Qt::Key_F4);
    form->activateWindow();
    Letras("2");
    // The chosen code comes back selected, so the typed "2" replaces it. Put behind it, the field
    // would hold more than one character.
    EXPECT_EQ(static_cast<QLineEdit *>(ComFoco())->text(), "2");
}

TEST_F(Teclas, ADistrictIsRegisteredFromTheAddressThatNeedsIt)
{
    auto &enderecos = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnMobDMENDERECO"));
    // The form of persons is destroyed before the one of addresses is built, so that two forms
    // don't compete for the keys.
    form.reset();
    form = Mostrar<TnFrmCadScrollBox>(enderecos);
    TnRespostas respostas;
    Tecla(Qt::Key_N, Qt::ControlModifier);
    enderecos.EdFocusedField("CODIGOBAIRRO");
    QTest::qWait(20);
    NaJanela([](QWidget &) {
        Letras("Velha");
        Tecla(Qt::Key_S, Qt::ControlModifier);
    });
    // Shift+F4 opens the district's registry from the field. When it has saved, the new code must
    // have been carried back into the address, which the last comparison checks.
    Tecla(Qt::Key_F4, Qt::ShiftModifier);
    EXPECT_EQ(respostas.Perguntas, QStringList());
    EXPECT_EQ(Valor("select CODIGOBAIRRO from BAIRRO where NOMEBAIRRO = 'Velha'"), enderecos.Campo("CODIGOBAIRRO").AsVariant());
}

TEST_F(Teclas, AGridGoesOnAfterARefusalAndBeginsANewRowFromAnOpenCell)
{
    Clicar(*form, "Contato");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Digitar("e");
    // Not an e-mail address, so saving is refused with a notice in the form and not with a
    // question.
    Letras("maria");
    TnRespostas respostas;
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_NE(Aviso(*form), "");
    // Typing after the refusal replaces the cell's text; added to it, the stored value would begin
    // with "mariamaria".
    Letras("maria@exemplo.com.br");
    // Ctrl+N is pressed while the cell is still open: it stores this row, number 2 after the phone
    // from SetUp, and begins the next.
    Tecla(Qt::Key_N, Qt::ControlModifier);
    QTest::qWait(20);
    EXPECT_EQ(Valor("select VALOR from PESSOACONTATO where CODIGOPESSOACONTATO = 2").AsString(), "maria@exemplo.com.br");
    EXPECT_EQ(respostas.Perguntas, QStringList());
}

TEST_F(Teclas, APageInPlaceOfAnotherDoesNotCallTheKeysToItsOpenCell)
{
    TnRespostas respostas;
    Clicar(*form, "Contato");
    // Leaves a new row with an open cell behind in the contacts.
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Clicar(*form, "Pessoa Física");
    Tecla(Qt::Key_N, Qt::ControlModifier); // nobody knows yet whether that is a person
    QTest::qWait(20);
    // The letters must reach the name of the new person, although the grid of the hidden page had
    // an open cell.
    Letras("Carlos");
    EXPECT_EQ(static_cast<QLineEdit *>(form->PegarFraControl(form->Cadastro().Campo("NOME"))->focusProxy())->text(), "Carlos");
    EXPECT_EQ(respostas.Perguntas, QStringList());
}

TEST_F(Teclas, ADocumentComesFromATypedPathAndGoesToAFileAgain)
{
    const QTemporaryDir pasta;
    QFile original(pasta.filePath("rg.pdf"));
    // The file stays open here, so it is flushed; otherwise the form could read an empty one by
    // its path.
    ASSERT_TRUE(original.open(QIODevice::WriteOnly) && original.write("%PDF") && original.flush());
    // These answer the menu of Shift+F4 and then the name of the file to write.
    TnRespostas respostas{"Salvar como", pasta.filePath("copia.pdf")};
    Clicar(*form, "Documentos");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Letras(qPrintable(original.fileName()));
    Tecla(Qt::Key_F4, Qt::ShiftModifier);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Valor("select NOMEARQUIVOBLOB from PESSOAFINANCEIRODOC").AsString(), "rg.pdf");
    // The four bytes of "%PDF" went into the record and came out again.
    EXPECT_EQ(QFileInfo(pasta.filePath("copia.pdf")).size(), 4);
}

TEST_F(Teclas, ARefusedDeletionNamesTheRegistryThatUsesTheRecord)
{
    Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, TIPOENDERECO) values (1, 1, 1, 1)");
    TnRespostas respostas;
    // The address is held by Ana's link to it, the municipality by the addresses. The first
    // refusal gets a general text naming the registry, the second a text of its own.
    for (const char *tabela : {"ENDERECO", "MUNICIPIO"})
        try {
            Executar(QString("delete from ") + tabela);
        } catch (const std::exception &erro) {
            nShowException(erro);
        }
    ASSERT_EQ(respostas.Perguntas.size(), 2);
    // What follows the mark is technical detail; only the part before it is compared.
    EXPECT_THAT(respostas.Perguntas[0].section(MarcaDeDetalhes, 0, 0).toStdString(), testing::EndsWith("usado em \"Endereços\"."));
    EXPECT_EQ(respostas.Perguntas[1], "O município é usado por endereços e não pode ser excluído.");
}

TEST_F(Teclas, ANewRecordHasNotTheHistoryOfADeletedOneWithItsCode)
{
    auto &bairros = *CriarDM<TnDMClientDataSet>("TnMobDMBairro");
    bairros.nClientDataSetOpen();
    // The first round inserts district 2 and deletes it, the second inserts it again and leaves
    // it.
    for (const bool excluir : {true, false}) {
        bairros.nClientDataSet.Append();
        bairros.Campo("CODIGOBAIRRO") = 2; // typed: by itself it isn't given again
        bairros.Campo("NOMEBAIRRO") = "Velha";
        bairros.nClientDataSet.Post();
        if (excluir)
            bairros.nClientDataSet.Delete();
    }
    // Just the second insertion counts as history of the district that exists now; what was logged
    // for the deleted one with the same code is left out.
    EXPECT_EQ(Valor("select count(*) from LOGGERAL t_t where " + FiltroLogRegistro("TnMobDMBairro", "CODIGOBAIRRO", {2})).AsInteger(), 1);
}

TEST_F(Teclas, TheHistoryNamesEveryFieldByItsLabel)
{
    Tecla(Qt::Key_F2);
    Digitar("Ana Lima");
    Letras("Aninha");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    QStringList celulas;
    // Collects the cells of the first history row. The list can be read right after Ctrl+H,
    // because that key returns only when the window has closed.
    NaJanela([&](QWidget &janela) {
        const QAbstractItemModel &linhas = *janela.findChild<QTableView *>()->model();
        for (int i = 0; i < linhas.columnCount(); ++i)
            celulas << linhas.index(0, i).data().toString();
        Tecla(Qt::Key_Escape);
    });
    Tecla(Qt::Key_H, Qt::ControlModifier);
    // The nickname was empty before, so nothing stands between its label and the arrow.
    EXPECT_THAT(celulas.join('|').toStdString(),
                HasSubstr("Pessoa: 1; Nome / Razão Social: Ana Souza » Ana Lima; Apelido / Nome Fantasia:  » Aninha"));
}

TEST_F(Teclas, APasteBecomesOneLineAndSaysThatItWasCut)
{
    // With the line break turned into one space this makes 209 characters, well over the 100 that
    // the name holds.
    QApplication::clipboard()->setText("Ana\r\nLima " + QString(200, 'x'));
    Tecla(Qt::Key_F2);
    Tecla(Qt::Key_V, Qt::ControlModifier);
    QTest::qWait(20);
    EXPECT_THAT(static_cast<QLineEdit *>(ComFoco())->text().toStdString(), testing::StartsWith("Ana Lima x"));
    EXPECT_THAT(Aviso(*form).toStdString(), HasSubstr("Cabem 100 caracteres"));
}
