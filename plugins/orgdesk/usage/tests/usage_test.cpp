/*
 * Checks how time of use and printed pages are counted per company and activity, and how
 * activities and form types are given to menu entries by keys. Time gathers in memory and reaches
 * TEMPOUSO only on a delivery, so a test must deliver, destroy the module or let enough time pass
 * before it expects rows. Answers to dialogs are queued in respostas.Fila before the keys that ask
 * for them, and what was asked is read from respostas.Perguntas.
 */
#include "nNoOrganizador.h"
#include "nArvoreMenu.h"
#include "nFrmMenu.h"
#include "nGerenteTempo.h"
#include "nImpressao.h"
#include "nOrgDPControlesTempoImpressao_U.h"
#include "nTransacao.h"
#include <QMenu>

using namespace nOrgDPControlesTempoImpressao_U;

namespace {

const QString Controles = "TnOrgDPControlesTempoImpressao";

class Usage : public NoOrganizador {
protected:
    void SetUp() override
    {
        NoOrganizador::SetUp();
        Executar("update OPCAOSISTEMA set TEMPOOCIOSIDADE = 3");
        Executar("insert into ATIVIDADE values (7, 'Atendimento', 1)");
    }
    void TearDown() override
    {
        CriarINIProduto().Apagar("Config", "TempoUso");
        NoOrganizador::TearDown();
    }
    static void Usar(int empresa, int64_t milissegundos)
    {
        Selecao().SetParam("CodigoEmpresa", empresa);
        GerenteTempo().Passar(milissegundos, true);
    }
    static std::string Tempos() { return Linhas("select CODIGOEMPRESA, CODIGOATIVIDADE, TEMPOUSO from TEMPOUSO order by 1, 2"); }
    static void Atribuir(const char *tabela, const char *classe, int codigo)
    {
        Executar(QString("insert into %1 values (5, ?, ?)").arg(tabela),
                 {TnAction{.Name = QString("act") + classe}.CodigoObjeto(), codigo});
    }
};

}

// Half seconds go to the even neighbour: 500 ms gives 0, while 1500 and 2500 both give 2. The 0
// writes no row but is kept, so 500 + 400 ms later make 1 second for company 1. A written entry
// starts anew: company 2 ends with 2 + 1 = 3.
TEST_F(Usage, SecondsAreRoundedToEvenAndAddedBesideTheUsersTransaction)
{
    CriarDM(Controles);
    Usar(1, 500);
    Usar(2, 1500);
    Usar(3, 2500);
    {
        // Undone at the end of the block, as it is never committed; the rows expected afterwards
        // show that the delivery does not depend on it.
        const TnTransacao desfeita;
        GerenteTempo().Entregar();
    }
    EXPECT_EQ(Tempos(), "2|0|2\n3|0|2");
    Usar(1, 400);
    Usar(2, 1000);
    DestruirDM(Controles);
    EXPECT_EQ(Tempos(), "1|0|1\n2|0|3\n3|0|2");
    EXPECT_FALSE(npqDBXDataModel.AfterPrint);
}

TEST_F(Usage, ARefusedEntryIsDroppedButAFailedCommitLosesNothing)
{
    CriarDM(Controles);
    Executar("alter table TEMPOUSO add check (CODIGOEMPRESA <> 9)");
    Executar("create exception CAIU 'Caiu'");
    // Breaks a commit while TEMPOUSO has rows and activity 8 is absent, so the inserts pass and
    // only the commit fails. Inserting activity 8 lifts this.
    Executar("create trigger CAI on transaction commit as begin if (exists (select 1 from TEMPOUSO)) then "
             "if (not exists (select 1 from ATIVIDADE where CODIGOATIVIDADE = 8)) then exception CAIU; end");
    Usar(1, 4000);
    Usar(9, 1000);
    EXPECT_THROW(GerenteTempo().Entregar(), Exception);
    EXPECT_EQ(Tempos(), "");
    Executar("insert into ATIVIDADE values (8, 'Voltou', 1)");
    GerenteTempo().Entregar();
    EXPECT_EQ(Tempos(), "1|0|4");
    // One question after two deliveries: the refused entry of company 9 was not tried again, while
    // the 4 seconds of company 1 were kept for the second.
    ASSERT_EQ(respostas.Perguntas.size(), 1);
    EXPECT_TRUE(respostas.Perguntas[0].startsWith(
        "Problema na atualização do tempo de uso.\r\nCódigo empresa: 9\r\nCódigo atividade: 0\r\nErro na inserção: "));
    EXPECT_EQ(GerenteTempo().GetTempoCount(), 0);
}

TEST_F(Usage, TheMenuSwitchesHowTimeIsCounted)
{
    CriarINIProduto().Gravar("Config", "TempoUso", "1");
    Atribuir("ATIVIDADEOBJETO", "TnOrgDCContato", 7);
    TnFrmMenuMirvane menu;
    menu.FormActivate();
    const auto marcado = [&] {
        for (const QAction *item : menu.ProcurarMenuItem("Tempo de Uso", menu.ProcurarMenuItem("Utilitários"))->menu()->actions())
            if (item->isChecked())
                return item->text().remove('&').section('\t', 0, 0);
        return QString();
    };
    EXPECT_EQ(marcado(), "Automático");
    // With the idle limit of 3 minutes, 200 seconds count as 180. The key press ends the idleness,
    // the next 5 seconds make 185, and those passed with false add nothing.
    Usar(1, 200'000);
    QTest::keyClick(&menu, Qt::Key_Shift);
    Usar(1, 5000);
    GerenteTempo().Passar(5000, false);
    QTest::keyClick(&menu, Qt::Key_2, Qt::ControlModifier);
    EXPECT_EQ(marcado(), "Parar Contagem");
    Usar(2, 5000);
    QTest::keyClick(&menu, Qt::Key_3, Qt::ControlModifier);
    // All 190 seconds count in this mode, beyond the idle limit. The clock has now moved 200 + 5 +
    // 5 + 5 + 190 = 405 seconds.
    Usar(3, 190'000);
    EXPECT_EQ(Tempos(), "") << "ten minutes haven't passed";
    MainAction("actTnOrgDCContato")->Execute();
    // From here the company and activity of the moment are held: the next 200 seconds go to
    // company 3 and activity 7, though the module is destroyed and company 4 selected. They also
    // take the clock past ten minutes, which writes the rows.
    QTest::keyClick(&menu, Qt::Key_4, Qt::ControlModifier);
    DestruirDM("TnOrgDCContato");
    Usar(4, 200'000);
    EXPECT_EQ(Tempos(), "1|0|185\n3|0|190\n3|7|200");
    QTest::keyClick(&menu, Qt::Key_0, Qt::ControlModifier);
    EXPECT_EQ(menu.findChildren<QLabel *>().last()->text(), "Tempo de uso: 00:09:35");
}

TEST_F(Usage, PagesOnPaperAreAddedUp)
{
    CriarDM(Controles);
    TnRelatorio relatorio("Contatos");
    relatorio.Nome = "nOrgDCContato";
    const auto imprimir = [&](const char *impressora, const char *porta = "", const char *empresa = "1") {
        // The 2 multiplies the pages: each run adds 2 × 3 = 6 pages and 2 printings to the company
        // given. The entry without a company goes to company 0.
        npqDBXDataModel.AfterPrint({relatorio, impressora, porta, 2, 1, 3, {{empresa, 3}, {"", 0}}});
        return Linhas(
            "select CODIGOEMPRESA, NOMERELAT, CODIGOTIPOFORM, CODIGOATIVIDADE, QTDEPAGINA, NUMEROVEZIMPRESSO from IMPRESSAORELAT order by 3, 1");
    };
    for (const auto &[impressora, porta] :
         {std::pair{"Laser", "file:"}, {"Laser", "XPSPort:"}, {"Meu PDF", ""}, {"Laser", "Pdf:"}, {"XPS Document Writer", ""}})
        EXPECT_EQ(imprimir(impressora, porta), "");
    imprimir("Laser");
    // The name is stored as its last ten characters.
    EXPECT_EQ(imprimir("Laser"), "0|gDCContato|1|0|4|4\n1|gDCContato|1|0|12|4");
    relatorio.TipoFormulario = "Timbrado";
    EXPECT_THROW(imprimir("Laser"), Exception);

    Executar("delete from IMPRESSAORELAT");
    Executar("insert into TIPOFORMULARIO (CODIGOTIPOFORM, DESCRTIPOFORM) values (5, 'Timbrado')");
    EXPECT_EQ(imprimir("Laser", "", "x"), "0|gDCContato|5|0|8|4");
    EXPECT_EQ(respostas.Perguntas.size(), 1);
    Executar("delete from IMPRESSAORELAT");
    relatorio.Modulo = CriarDM("TnOrgDCContato");
    // What is assigned to the module wins over the report's own Timbrado: the last rows have form
    // type 1, not 5.
    Atribuir("ATIVIDADEOBJETO", "TnOrgDCContato", 7);
    Atribuir("TIPOFORMULARIOOBJETO", "TnOrgDCContato", 1);
    npqDBXDataModelAfterPrint({relatorio, "Matricial", "", 1, 1, 1, {{"1", 1}}}, true);
    EXPECT_EQ(imprimir("Laser"), "0|gDCContato|1|7|2|2\n1|gDCContato|1|7|6|2\n1|gDCContato|2|7|1|1");
}

TEST_F(Usage, TheFormTypeChosenForAReportIsThatOfItsPages)
{
    Executar("insert into TIPOFORMULARIO (CODIGOTIPOFORM, DESCRTIPOFORM) values (5, 'Timbrado')");
    Registrar<TnDMPowerParam>("TnOrgRRLista",
                              "Caption = 'Lista'\n[[Menus]]\nCategory = '04 Relatórios'\nCaption = 'Lista'\nModulo = 'npmnOrg'");
    const auto form = Mostrar<TnFrmVisual>(ExigirDM(Controles));
    auto &arvore = dynamic_cast<TnArvoreMenu &>(*ComFoco());
    // Selects the group above the report, so the form type set there must reach the report through
    // its parent.
    for (QTreeWidgetItemIterator no(&arvore); *no; ++no)
        if (const TnAction *acao = arvore.Acao(*no); acao && acao->Classe == "TnOrgRRLista")
            arvore.setCurrentItem((*no)->parent());
    respostas.Fila = {"5 - Timbrado"};
    Tecla(Qt::Key_F3);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(arvore.currentItem()->text(2), "5 - Timbrado");
    TnRelatorio relatorio("Lista");
    relatorio.Modulo = CriarDM("TnOrgRRLista");
    npqDBXDataModel.AfterPrint({relatorio, "Laser", "", 1, 1, 1, {{"1", 1}}});
    EXPECT_EQ(Linhas("select CODIGOTIPOFORM from IMPRESSAORELAT"), "5");
    DestruirDM("TnOrgRRLista");
    nUnRegisterClass("TnOrgRRLista");
}

TEST_F(Usage, ActivitiesAreAssignedInTheTreeByKeys)
{
    const QStringList abertos = PacotesAbertos();
    const auto form = Mostrar<TnFrmVisual>(ExigirDM(Controles));
    EXPECT_EQ(PacotesAbertos(), abertos);
    auto &arvore = dynamic_cast<TnArvoreMenu &>(*ComFoco());
    for (QTreeWidgetItemIterator no(arvore.currentItem()); *no; ++no)
        if (const TnAction *acao = arvore.Acao(*no); acao && acao->Classe == "TnOrgDCContato") {
            arvore.setCurrentItem(*no);
            break;
        }
    const QString gravadas = "select CODIGOMODULO, CODIGOATIVIDADE from ATIVIDADEOBJETO";
    // F3 leaves this answer in the queue for a later key, and the table stays empty until F4.
    respostas.Fila = {"7 - Atendimento"};
    Tecla(Qt::Key_F3); // it is no report
    Tecla(Qt::Key_Return);
    EXPECT_EQ(Linhas(gravadas), "");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Linhas(gravadas), "0|7");
    EXPECT_EQ(arvore.currentItem()->text(1), "7 - Atendimento");
    respostas.Fila = {"(sem)", "Sim"};
    Tecla(Qt::Key_F2);
    EXPECT_TRUE(form->PodeFechar());
    EXPECT_EQ(Linhas(gravadas), "");
}
