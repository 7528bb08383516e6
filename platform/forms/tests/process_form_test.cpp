#include "nDBGrid.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFraControle.h"
#include "nFrmPowerParam.h"
#include "nPainelCampos.h"
#include "nPessoaNoForm.h"
#include <QTabWidget>
#include <QToolBar>

namespace {

const char *const Recibos = R"x(
Caption = "Gerar Recibos"
[Fields.pData]
Tipo     = "TnDateField"
Required = true
[Fields.pValor]
Tipo         = "TnFMTBCDField"
Precision    = 2
[Grid.CODIGO]
Tipo = "TnIntegerField"
[Grid.VALOR]
Tipo      = "TnFMTBCDField"
Precision = 2
)x";

/// Makes three receipts of the value that was asked for.
struct TnLocDPRecibos : TnDMPowerParamTab {
    void DataModuleCreate() override
    {
        TnDMPowerParamTab::DataModuleCreate();
        NaoGravarIniParams = ActionGravar = true;
        nDBGrid.ReadOnly = false;
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamTab::DepoisConfigurar(form);
        CriarTab("Recibos");
    }
    void Executar() override
    {
        TnDMPowerParamTab::Executar();
        if (Param("pValor").AsFloat() < 0)
            throw EnParam("pValor", "O valor não pode ser negativo.");
        nClientDataSet.EmptyDataSet();
        for (int i = 1; i <= 3; ++i)
            nClientDataSet.AppendRecord({i, Param("pValor").AsFloat()});
        nClientDataSet.First();
        SetTemAlteracao(true);
    }
    void actGravarExecute() override
    {
        nClientDataSet.CheckBrowseMode();
        Gravado = nClientDataSet.Agregar("SUM(VALOR)").AsFloat();
        SetTemAlteracao(false);
    }
    double Gravado = 0;
};

}

class FormProcesso : public PessoaNoForm {
protected:
    void TearDown() override
    {
        EsquecerClasses();
        BancoDeTeste::TearDown();
    }
};

TEST_F(FormProcesso, ParametersAreTypedTheRunBringsItsPageAndThatIsSaved)
{
    Registrar<TnLocDPRecibos>("TnLocDPRecibos", Recibos);
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    const auto controle = [&](const char *nome) { return form->Parametros().PegarFraControl(processo->Campo(nome)); };
    EXPECT_TRUE(controle("pData")->isAncestorOf(QApplication::focusWidget()));
    {
        TnRespostas respostas;
        Tecla(Qt::Key_F9);
        EXPECT_EQ(respostas.Perguntas.size(), 1) << "the date is missing";
        EXPECT_TRUE(controle("pData")->isAncestorOf(QApplication::focusWidget()));
        Digitar("050324");
        Letras("-1");
        Tecla(Qt::Key_Return, Qt::ControlModifier);
        EXPECT_EQ(respostas.Perguntas.last(), "O valor não pode ser negativo.");
        EXPECT_TRUE(controle("pValor")->isAncestorOf(QApplication::focusWidget()));
        EXPECT_EQ(controle("pValor")->GetAsString(), "-1,00");
    }
    controle("pValor")->SelecionarConteudo();
    Letras("100,5"); // the run takes what is still being typed
    Tecla(Qt::Key_F9);
    auto *abas = form->findChild<QTabWidget *>();
    EXPECT_EQ(abas->tabText(abas->currentIndex()), "Recibos");
    TnDBGrid *grid = form->Grid(processo->nDBGrid);
    ASSERT_TRUE(grid && grid->hasFocus());

    // The result is corrected in its cells and saved.
    grid->SetSelectedField(processo->nClientDataSet["VALOR"]);
    Letras("200");
    Tecla(Qt::Key_Return);
    {
        TnRespostas respostas{"Cancelar"};
        EXPECT_FALSE(form->PodeFechar());
    }
    Tecla(Qt::Key_F4);
    EXPECT_EQ(processo->Gravado, 401);
    EXPECT_TRUE(form->PodeFechar());
    form.reset();
}

TEST_F(FormProcesso, TheRowsOfAResultAreSearched)
{
    Registrar<TnLocDPRecibos>("TnLocDPRecibos", Recibos);
    auto processo = CriarDMNovo<TnLocDPRecibos>("TnLocDPRecibos");
    processo->Param("pData") = EncodeDate(2024, 3, 5);
    auto form = Mostrar<TnFrmPowerParam>(*processo);
    Tecla(Qt::Key_F9);
    TnDBGrid *grid = form->Grid(processo->nDBGrid);
    grid->SetSelectedField(processo->nClientDataSet["CODIGO"]);
    TnRespostas respostas{"3"};
    Tecla(Qt::Key_F, Qt::ControlModifier);
    EXPECT_EQ(processo->nClientDataSet["CODIGO"].AsInteger(), 3);
    Tecla(Qt::Key_F3); // there is no other one
    EXPECT_EQ(processo->nClientDataSet["CODIGO"].AsInteger(), 3);
    form.reset();
}
