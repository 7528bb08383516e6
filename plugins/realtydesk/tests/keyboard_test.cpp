/*
 * Types into real windows and checks what reaches the database, the labels and the reports.
 * Mostrar opens a registry, Teclar sends text and Tecla a single key, so the tests depend on the
 * order in which Enter walks through the fields. Dialogs are answered from respostas->Fila, which
 * has to be filled before the key that opens them. What they asked is kept in
 * respostas->Perguntas, and an empty list there proves that nothing interrupted the typing.
 */
#include "nFrmVisual.h"
#include "nImpressao.h"
#include "nNoCadastro.h"
#include "nPessoaNoBalcao.h"
#include <QLabel>
#include <QLineEdit>
#include <QSplitter>
#include <QTabWidget>
#include <QTest>

namespace {

/// A person types into the real windows.
class NoTeclado : public PessoaNoBalcao<NoCadastro> {
protected:
    void SetUp() override
    {
        PessoaNoBalcao::SetUp();
        AbrirPacotes({"paydesk", "rentaldesk", "builddesk"});
    }

    // Switching the tab isn't enough for typing: the first pane of its splitter has to be started
    // too, and the pending events handled. A pane of another type makes the cast throw, which
    // fails the test.
    void IrParaAba(int posicao) const
    {
        QTabWidget *abas = form->findChild<QTabWidget *>();
        abas->setCurrentIndex(posicao);
        dynamic_cast<TnFrmVisual &>(*abas->currentWidget()->findChild<QSplitter *>()->widget(0)).Iniciar();
        QCoreApplication::processEvents();
    }
    // The shortcut letter is the one behind the first "&": "Da&dos" gives "D". Tabs without a
    // shortcut are left out.
    static QStringList Letras(const QTabWidget &abas)
    {
        QStringList letras;
        for (int i = 0; i < abas.count(); ++i)
            if (const QString letra = abas.tabText(i).section(u'&', 1, 1).left(1).toUpper(); !letra.isEmpty())
                letras << letra;
        return letras;
    }
    // The label must be visible and match the whole text, including its leading spaces. Pending
    // events run first, since a label may be updated by one.
    bool Mostra(const QString &texto) const
    {
        QCoreApplication::processEvents();
        return std::ranges::any_of(form->findChildren<QLabel *>(),
                                   [&](const QLabel *rotulo) { return rotulo->isVisible() && rotulo->text() == texto; });
    }
};

}

TEST_F(NoTeclado, APropertyIsKeyedWithItsRoomsAndItsOwner)
{
    CriarImovel(1, 1);
    CriarPessoa(2, "Bia");
    Executar("insert into COMODOS values (1, 3, 'Quarto')");
    TnDMClientDataSet &imoveis = Mostrar("TnMobDMIMOVEL");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    // Each \n is an Enter that goes on to the next field, so a run of them passes over fields that
    // aren't typed. The 25 lands in NRENDERECO, and the single L picks Locação.
    Teclar("\n\n\nCasa\nXV de\n25\n\n\n\n\n\nL\n");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    ASSERT_EQ(Linhas(imoveis, "REF;NRENDERECO;NEGOCIACAO"), "|10|Locação; 2|25|Locação") << respostas->Perguntas.join('\n').toStdString();
    // Each tab is started once, so that the inner tabs are there when their letters are compared
    // below.
    for (int aba = 0; aba < 13; ++aba)
        IrParaAba(aba);
    const QTabWidget *fora = form->findChild<QTabWidget *>();
    const QStringList letras = Letras(*fora);
    ASSERT_GT(letras.size(), 8);
    // findChildren gives only the widgets inside, not the outer one, which would otherwise collide
    // with itself.
    for (const QTabWidget *dentro : fora->findChildren<QTabWidget *>())
        for (const QString &letra : Letras(*dentro))
            EXPECT_FALSE(letras.contains(letra)) << "the key leads to the tab around it: " << letra.toStdString();
    IrParaAba(3);
    Teclar("Quarto\n");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_TRUE(Mostra(" 1 Quarto(s)."));
    IrParaAba(8);
    Teclar("Bia\n60\n");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Valor("select PORCENTAGEM from IMOVELPESSOA where CODIGOIMOVEL = 2 and CODIGOPESSOAFIN = 2"), Variant(60));
    // The warning about 60 of 100 is a label on the form. The share is saved all the same, and no
    // dialog appears.
    EXPECT_TRUE(Mostra("Atenção. A soma da porcentagem está menor que 100%."));
    EXPECT_EQ(respostas->Perguntas, QStringList());
}

TEST_F(NoTeclado, AClassificationGetsItsPointsWhileItIsTyped)
{
    Executar("update OPCAOSISTEMA set MASCEVENTO = '9.99.99'");
    TnDMClientDataSet &eventos = Mostrar("TnMobDMEVENTO");
    eventos.EdFocusedField("CLASSIFICACAO");
    QCoreApplication::processEvents();
    const auto &caixa = dynamic_cast<QLineEdit &>(*QApplication::focusWidget());
    Teclar("1");
    // The mask adds a point after the 1, and Backspace takes it away without its coming back. The
    // comma then counts as a point, and "02" completes the second level: "1.02.". Leaving the
    // field drops the last point.
    Tecla(Qt::Key_Backspace);
    EXPECT_EQ(caixa.text(), "1");
    Teclar(",02");
    EXPECT_EQ(caixa.text(), "1.02.");
    Teclar("\n");
    EXPECT_EQ(eventos.Campo("CLASSIFICACAO").AsString(), "1.02");
    eventos.Campo("CLASSIFICACAO") = "1";
    eventos.EdFocusedField("CLASSIFICACAO");
    QCoreApplication::processEvents();
    Teclar("teste");
    Tecla(Qt::Key_Escape);
    EXPECT_EQ(caixa.text(), "1") << "nobody has typed it";
}

TEST_F(NoTeclado, ATypedRateIsAccumulatedAtOnce)
{
    Mostrar("TnMobDMINDICEREAJUST");
    Teclar("IGP-M\n01/2025\n1\n");
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Teclar("02/2025\n2\n");
    // The rates are compounded, not added: 1.01 * 1.02 = 1.0302, which gives 3.02 for the two
    // months.
    EXPECT_EQ(Valor("select BIMESTRAL from INDICEVALOR where MES = '2025-02-01'"), Variant(3.02));
    EXPECT_EQ(respostas->Perguntas, QStringList());
}

TEST_F(NoTeclado, AParameterGoesIntoTheClauseAtTheCursor)
{
    Mostrar("TnMobDMDOCCONTRCLAUSULA");
    Teclar("L\n\nPartes\nLocador: .");
    // Moves the cursor in front of the full stop, so the parameter must land inside the text and
    // not at its end.
    Tecla(Qt::Key_Left);
    respostas->Fila = {"Empresa - Nome [pNomeEmpresa]"};
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_TRUE(Valor("select TEXTO from DOCCONTRCLAUSULA").AsString().contains("Locador: [pNomeEmpresa]."));
}

TEST_F(NoTeclado, AWrongFeeLeadsFromTheEventToWhereItCanBeMended)
{
    TnDMClientDataSet &empresa = Mostrar("TnMobDMEMPRESACONFIGURACAO");
    empresa.Campo("PORCMINTXADMIN") = 5;
    Teclar("\n");
    QCoreApplication::processEvents();
    EXPECT_EQ(respostas->Perguntas, QStringList{"O porcentagem padrão está menor que o minimo."});
    // The field isn't chosen here: the 8 arrives in PORCPADRTXADMIN only if the refusal moved the
    // focus there.
    Teclar("8\n");
    EXPECT_EQ(empresa.Campo("PORCPADRTXADMIN").AsFloat(), 8);
}

TEST_F(NoTeclado, TheLettersOfAnAdvertisementAreCounted)
{
    Mostrar("TnMobDMANUNCIO").EdFocusedField("TEXTOANUNCIO");
    Teclar("Vende-se");
    // The hyphen counts too: seven letters and one sign.
    EXPECT_TRUE(Mostra(" 8"));
}

TEST_F(NoTeclado, AnInspectionIsPrintedWithoutTheMarksOfItsEditor)
{
    CriarImovel(1, 1);
    TnDMClientDataSet &vistorias = Mostrar("TnMobDMIMOVELVISTORIA");
    Teclar("1\n\nI\n10/03/2025\n");
    vistorias.EdFocusedField("DESCRICAO");
    Teclar("Sala & copa");
    // Has to exist before Ctrl+S, because saving asks about printing and "Sim" shows the report at
    // once.
    const TnRelatoriosMostrados relatorios;
    respostas->Fila = {"Sim"};
    Tecla(Qt::Key_S, Qt::ControlModifier);
    ASSERT_EQ(relatorios.Relatorios.size(), 1u) << respostas->Perguntas.join('\n').toStdString();
    // The description is the last column. Its "&" would show up changed if the editor's own
    // notation were printed.
    EXPECT_EQ(relatorios.Linhas().value(0).section('|', -1), "Sala & copa");
}
