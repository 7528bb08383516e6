/*
 * Drives the assessment's modules and forms as a user would, with typed keys, answered questions
 * and posted rows, and then looks at the database, the messages or the refusals. The fixture opens
 * the packages the modules come from, and Abrir registers a small test class under a name that
 * TearDown removes again. TnRespostas supplies the answers to questions and keeps the questions
 * asked, so a test can also prove that none was put. Parameters are either typed into a form or
 * set on the module before Executar.
 */
#include "nLivrosNaTela.h"
#include "nDMPowerParamGrid.h"
#include "nFisDMOpcaoBase_U.h"
#include "nFisDMOutraOperacaoFis_U.h"
#include "nDialogosQt.h"
#include "nFisFraGerarDASN_U.h"
#include "nFisProporcaoCredito_U.h"
#include "nPrograma.h"
#include <QScopeGuard>
#include <QScopedValueRollback>
#include <QTimer>
#include <QGroupBox>
#include <QTabWidget>

namespace {

// The tax is static because the module is created through its registered class name, which leaves
// a test no instance to set up beforehand. A test that changes it has to put it back.
struct Ajustes : nFisDMOutraOperacaoFis_U::TnFisDMOutraOperacaoFis {
    inline static int64_t Imposto = 1;
    int64_t GetTipoImposto() const override { return Imposto; }
};
// Supplies the names of the fields the base works on. The tax in GetValorImposto begins with 5/1,
// the code and variation that the test of the due dates inserts into IMPOSTO.
struct Opcoes : nFisDMOpcaoBase_U::TnFisDMOpcaoBase {
    QString GetCampoDataOpcao() const override { return "DATAFUNRURAL"; }
    QString GetCampoApura() const override { return "APURAFUNRURAL"; }
    QString GetValorImposto() const override { return "5/1;;4"; }
};

class AssessmentWindows : public LivrosNaTela {
protected:
    void SetUp() override
    {
        LivrosNaTela::SetUp();
        AbrirPacotes({"realtydict", "fiscaldesk"});
    }
    void TearDown() override
    {
        // Not every test calls Abrir, so the class may not be registered. It goes before the base
        // fixture is torn down.
        if (ProcurarClasse("TnTeste"))
            nUnRegisterClass("TnTeste");
        LivrosNaTela::TearDown();
    }
    // Registers T with the properties in the text, creates the module and opens its dataset. The
    // class name is fixed, so a test can have only one such class at a time.
    template <class T> static TnDMPtr<T> Abrir(const char *toml)
    {
        Registrar<T>("TnTeste", toml);
        auto cadastro = ExigirDMNovo<T>("TnTeste");
        cadastro->nClientDataSetOpen();
        return cadastro;
    }
};

TEST_F(AssessmentWindows, TheRatesOfARevenueAreShown)
{
    const auto processo = ExigirDMNovo<TnDMPowerParamGrid>("TnFisDPAliquotasSimples");
    processo->NaoGravarIniParams = true;
    const auto form = Mostrar<TnFrmVisual>(*processo);
    // The first parameter is passed over with an empty text. The 5.32 expected below is the rate
    // of annex 1 for 300,000.
    for (const char *texto : {"", "01032024", "300000"})
        Digitar(texto);
    Tecla(Qt::Key_F9);
    EXPECT_NEAR(processo->nClientDataSet["ALIQUOTA"].AsFloat(), 5.32, 1e-9);
    const struct {
        int Anexo, Ano, Tributo;
        double Receita, Total;
    } casos[] = {{1, 2024, 0, 5'000'000, 11.125}, {3, 2017, 0, 100'000, 6}, {3, 2017, 1, 100'000, 5.25}, {2, 2017, 0, 100'000, 4.5}};
    // The same module runs again for each row, so a result must replace the one before it. The two
    // rows of annex 3 differ only in pTributo, which lowers 6 to 5.25.
    for (const auto &caso : casos) {
        processo->Param("pAnexo") = caso.Anexo;
        processo->Param("pData") = EncodeDate(caso.Ano, 6, 1);
        processo->Param("pTributo") = caso.Tributo;
        processo->Param("pReceita") = caso.Receita;
        processo->Executar();
        EXPECT_NEAR(processo->nClientDataSet["ALIQUOTA"].AsFloat(), caso.Total, 1e-9) << caso.Anexo << ' ' << caso.Ano;
    }
    // Annex 6 has no table in 2024. The other parameters keep the values of the last row, which
    // were accepted, so the refusal is due to the annex and its date.
    processo->Param("pAnexo") = 6;
    processo->Param("pData") = EncodeDate(2024, 6, 1);
    EXPECT_THROW(processo->Executar(), EnParam);
}

TEST_F(AssessmentWindows, RevenueWithoutAKindIsMissedInTheSharesOfCredits)
{
    Documento("SAI", 1);
    // The rows are worth 700 and 1400. The warning must name 700,00 alone, the revenue under
    // 4.3.05.00.
    for (const auto &[seq, debito] : {std::pair{1, "4.3.05.00"}, {2, "4.3.05.01"}})
        Filha("SAI", "PISCOFINS", 1, "SEQ, CODIGOESTAB, DATALCTOFIS, CDSITUATRIBUTPIS, TIPODEBITOPIS, RECEITAPISCOFINS",
              {seq, 1, Dia, 1, debito, 700 * seq});
    const auto processo = ExigirDMNovo<TnDMPowerParamGrid>("TnFisDPProporcaoCreditos");
    // The pair type is spelled out so that numbers and dates can share the list as Variants.
    for (const auto &[nome, valor] : {std::pair<const char *, Variant>{"pCodigoEmpresa", 1}, {"pDataInicial", Inicio}, {"pDataFinal", Fim}})
        processo->Param(nome) = valor;
    processo->Executar();
    EXPECT_TRUE(processo->Mensagens.Texto().contains("Receitas de 700,00 ficaram fora")) << processo->Mensagens.Texto().toStdString();
    EXPECT_FALSE(processo->Mensagens.Texto().contains("não têm itens"));
    Documento("SAI", 2); // keyed
    // The second document has no child rows, so this run must report it where the first one had
    // nothing of the kind to say.
    processo->Executar();
    EXPECT_TRUE(processo->Mensagens.Texto().contains("1 saída(s) do período ficaram fora: não têm itens"));
}

TEST_F(AssessmentWindows, TheHolidaysThatATableLacksAreOfferedBeforeTaxesFallDueOnThem)
{
    Executar("update ESTAB set CODIGOTABFERIADO = 1");
    Executar("delete from FERIADO");
    // A local holiday on the 24th, next to Christmas, makes an earlier due date step back twice.
    Executar("insert into FERIADO values (1, '2026-12-24', 'Padroeira')");
    InsertRegistro("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAO, NUMERODIAS", {9, 1, 5, 25});
    TnRespostas respostas;
    const auto gerar = ExigirDMNovo<TnDMPowerParam>("TnZovDPGerarVencImp");
    // Generates the due date for November 2026 and reads it back. As pSubstituir is on, a run
    // replaces the row of the previous one and the query yields a single date.
    const auto vencimento = [&](const char *controle) {
        for (const auto &[nome, valor] : std::map<QString, Variant>{{"pCodigoImposto", 9},
                                                                    {"pVariacaoImposto", 1},
                                                                    {"pDataInicial", "01/11/2026"},
                                                                    {"pDataFinal", "30/11/2026"},
                                                                    {"pControleFeriados", controle},
                                                                    {"pSubstituir", "1"}})
            gerar->Param(nome) = valor;
        gerar->Executar();
        return Linhas("select VENCIMENTOQUOTA1 from IMPOSTOVENCIMENTO where CODIGOIMPOSTO = 9");
    };
    // 25 December 2026 is a Friday and isn't in the holiday table yet, so the date stays. Without
    // a form the process can't ask whether to add the national holidays.
    EXPECT_EQ(vencimento("1"), "25/12/2026") << "nobody is there to answer";
    // From here on the process has a form, so questions can be asked. Control "0" leaves holidays
    // alone and must not ask.
    gerar->CriarForm();
    EXPECT_EQ(vencimento("0"), "25/12/2026");
    EXPECT_EQ(respostas.Perguntas, QStringList());
    // "Não" leaves the table as it is and the date on the 25th. "Sim" fills it, and control "1"
    // goes back over the 25th and the 24th to Wednesday the 23rd. Control "2" goes forward over
    // the weekend to Monday the 28th, with no third question because the table now has the
    // holidays.
    respostas.Fila = {"Não", "Sim"};
    EXPECT_EQ(vencimento("1"), "25/12/2026");
    EXPECT_EQ(vencimento("1"), "23/12/2026");
    EXPECT_EQ(vencimento("2"), "28/12/2026");
    EXPECT_EQ(respostas.Perguntas.size(), 2);
    // value(0) gives an empty string when nothing was asked, so the test fails with a message
    // instead of reading past the end.
    EXPECT_TRUE(respostas.Perguntas.value(0).contains("\"Feriados nacionais\" não tem os feriados nacionais de 2026,"))
        << respostas.Perguntas.join('\n').toStdString();
}

TEST_F(AssessmentWindows, AnAssessedPeriodKeepsItsOtherOperations)
{
    InsertRegistro("OPERACAOFIS", "CODIGOOPERACAOFIS, LANCAOUTRAOPE", {9, "1"});
    Linha("OUTRAOPERACAOFIS", "CODIGOESTAB, DATALCTOFIS, CODIGOOPERACAOFIS, VALOROUTRAOPERACAOFIS", {1, Dia, 9, 4});
    const auto cadastro = Abrir<Ajustes>("PodeAlterarChave = true\nCommandText = 'select t_t.* from OUTRAOPERACAOFIS t_t'");
    TnClientDataSet &linha = cadastro->nClientDataSet;
    // Tries one change and returns the refusal, or an empty string if it was posted. A refused
    // Post leaves the row in edit, and Cancel drops the change so that the next call starts from
    // the stored values.
    const auto alterar = [&](const char *campo, const Variant &valor) {
        linha.Edit();
        linha[campo] = valor;
        const QString recusa = Recusa([&] { linha.Post(); });
        linha.Cancel();
        return recusa;
    };
    EXPECT_EQ(alterar("VALOROUTRAOPERACAOFIS", 6), "");
    // The period is assessed after the module has opened, so the check has to be made at the time
    // of posting.
    Apurado(1, 1); // from another station
    EXPECT_EQ(alterar("OBSERVOUTRAOPERACAOFIS", "Estorno"), "");
    // The zero is refused for its own reason even in an assessed period, so that check comes
    // first.
    EXPECT_EQ(alterar("VALOROUTRAOPERACAOFIS", 0), "O valor deve ser diferente de ZERO!");
    EXPECT_TRUE(alterar("VALOROUTRAOPERACAOFIS", 5).startsWith("Não é possível alterar o valor"));
    // The new date lies outside the assessed period, but the row would leave it, and that changes
    // its total too.
    EXPECT_TRUE(alterar("DATALCTOFIS", Fim + 1).contains("períodos já apurados"));
    EXPECT_TRUE(Recusa([&] { linha.Delete(); }).startsWith("Não é possível excluir"));

    // A tax of the whole company is assessed at its head office.
    const QScopedValueRollback<int64_t> presumido(Ajustes::Imposto, 39);
    // Tax 39 isn't assessed yet, so the row may move to branch 2. Assessing it at branch 1 then
    // locks the row there as well.
    EXPECT_EQ(alterar("CODIGOESTAB", 2), "");
    Apurado(1, 39);
    EXPECT_TRUE(alterar("VALOROUTRAOPERACAOFIS", 5).startsWith("Não é possível alterar o valor"));
}

TEST_F(AssessmentWindows, AnOtherOperationIsKeyedWithinTheChosenPeriodOrChoosesItsMonth)
{
    InsertRegistro("OPERACAOFIS", "CODIGOOPERACAOFIS, DESCROPERACAOFIS, LANCAOUTRAOPE", {9, "Estorno", "1"});
    TnRespostas respostas{"Não"};
    const auto cadastro = Abrir<Ajustes>("CommandText = 'select t_t.CODIGOEMPRESA, t_t.CODIGOESTAB, t_t.DATALCTOFIS, "
                                         "t_t.CODIGOOPERACAOFIS, t_t.VALOROUTRAOPERACAOFIS from OUTRAOPERACAOFIS t_t'");
    const auto form = Mostrar<TnFrmVisual>(*cadastro);
    // April is outside the selected period, and the "Não" queued above declines to move the
    // selection, so the form shows the warning.
    for (const char *texto : {"1", "1", "01042024"})
        Digitar(texto);
    EXPECT_TRUE(Aviso(*form).contains("fora do período selecionado"));
    for (const char *texto : {"10032024", "estor"}) // the refused date is typed over
        Digitar(texto);
    // The comma is the decimal separator of the form: the row is stored with 12.5.
    Letras("12,5");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Linhas("select DATALCTOFIS, CODIGOOPERACAOFIS, VALOROUTRAOPERACAOFIS from OUTRAOPERACAOFIS"), "10/03/2024,9,12.5");
    // With "Sim" the same date is accepted and the selection widens to its month, which ends on 30
    // April.
    respostas.Fila = {"Sim"};
    TnClientDataSet &linha = cadastro->nClientDataSet;
    linha.Edit();
    linha["DATALCTOFIS"] = "01/04/2024";
    EXPECT_NO_THROW(linha.Post());
    EXPECT_EQ(Selecao().Param("DataLctoFis_MENORIGUAL").AsString(), "30/04/2024");
}

TEST_F(AssessmentWindows, FormulasOfTheBooksAndThePayrollMustBeWellFormed)
{
    TnClientDataSet opcao;
    // The reference stays bound to the field, so the assignments below write to the record that
    // Append opened.
    TField &regra = opcao.AddField("REGRA", ftString, 100);
    opcao.CreateDataSet();
    opcao.Append();
    for (const TnPerModulo modulo : {npmnCtb, npmnFpa}) {
        regra = "saldo(1101) - fpaQtdFunAnt";
        EXPECT_NO_THROW(Opcoes::ValidarRegra(regra, modulo));
        regra = "saldo(1101 -";
        EXPECT_TRUE(Recusa([&] { Opcoes::ValidarRegra(regra, modulo); }).startsWith("Problema na fórmula da regra do campo"));
    }
    // The field still holds the broken formula from the loop. For npmnFis it is let through, so
    // only the other two modules check it here.
    EXPECT_NO_THROW(Opcoes::ValidarRegra(regra, npmnFis));
    // The answer fills the parameter pFormula of the dialog, whose text then replaces the broken
    // formula in the field.
    TnRespostas respostas{"pFormula=fpaQtdFun + fpaEstagiarios"};
    Opcoes::DoRegraMontarFormulaFpaArq(regra);
    EXPECT_EQ(regra.AsString(), "fpaQtdFun + fpaEstagiarios");
}

TEST_F(AssessmentWindows, ReviewedRevenueGivesTheShares)
{
    CriarINIProduto().Gravar("Config", "UsoInterno", "1");
    InstalarDialogos();
    // Undoes the global settings on every way out, so that later tests don't meet these dialogs or
    // this configuration.
    const auto desfazer = qScopeGuard([] {
        SetInterlocutor(nullptr);
        SetFabricaProgresso(nullptr);
        CriarINIProduto().Apagar("Config", "UsoInterno");
    });
    nFisProporcaoCredito_U::TnFisProporcaoCreditos creditos;
    creditos.ProporcaoCreditoParans = {.CodigoEmpresa = 1, .DataInicial = Inicio, .DataFinal = Fim, .EfetuarManuRec = true};
    // Queued before the call because the dialog blocks it: the keys are typed from the dialog's
    // own event loop. The second Return is sent only if a dialog is still open.
    QTimer::singleShot(0, [] {
        for (const char *valor : {"750", "250", ""})
            Digitar(valor);
        Tecla(Qt::Key_Return);
        if (const QWidget *dialogo = QApplication::activeModalWidget(); dialogo && dialogo->isVisible())
            Tecla(Qt::Key_Return); // on its button
    });
    creditos.ExecutarProporcaoCreditos();
    // There are no documents in this test, so the shares come from the typed amounts: 250 / (750 +
    // 250) = 25%.
    EXPECT_EQ(creditos.GetValorCreditoCst(50, nFisProporcaoCreditoModelo_U::TcCstPercCumulativo), 25);
}

TEST_F(AssessmentWindows, ANewOptionOffersTheDueDatesOfItsYear)
{
    InsertRegistro("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAO, NUMERODIAS", {5, 1, 5, 20});
    struct Gerando : TnRespostas {
        using TnRespostas::TnRespostas;
        // Shows the generating form and presses F9 in place of a user. Returning true tells the
        // caller that the dialog was accepted.
        bool ShowModal(TnDM &modulo) override
        {
            const auto form = Mostrar<TnFrmVisual>(modulo);
            Tecla(Qt::Key_F9);
            return true;
        }
    } respostas{"Sim"};
    const auto cadastro =
        Abrir<Opcoes>("CommandText = 'select t_t.CODIGOEMPRESA, t_t.DATAFUNRURAL, t_t.APURAFUNRURAL from OPCAOFUNRURAL t_t'");
    cadastro->nClientDataSet.AppendRecord({1, Dia, "1"});
    cadastro->nClientDataSet.AppendRecord({1, Fim, "1"});
    // Both options fall in the same year. The first has its due dates generated, so the second has
    // nothing to offer.
    EXPECT_EQ(respostas.Perguntas.size(), 1);
    // One due date for each month, the last being that of December, on the 20th of the following
    // January.
    EXPECT_EQ(Linhas("select count(*), max(VENCIMENTOQUOTA1) from IMPOSTOVENCIMENTO"), "12,20/01/2025");
}

TEST_F(AssessmentWindows, TheDeclarationTurnsItsPagesAndSharesItsRoom)
{
    TnClientDataSet socios;
    socios.FieldDefs = {{"NomeSoc", ftString, 30}, {"CPFSoc", ftString, 14}};
    socios.CreateDataSet();
    socios.AppendRecord({"Ana", "111"});
    nFisFraGerarDASN_U::TnFisFraGerarDASN quadro;
    quadro.nDBGridQ022->SetDataSet(&socios);
    quadro.resize(1000, 600);
    quadro.show();
    // Keys reach only the active window, so the test stops here if it doesn't become active.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&quadro));
    quadro.Configurar();
    Tecla(Qt::Key_Left, Qt::ControlModifier);
    EXPECT_EQ(quadro.nPageControl->currentIndex(), 3);
    quadro.nPageControl->setCurrentIndex(1);
    const int metade = quadro.nJvgGroupBoxQ022->height();
    quadro.nJvgGroupBoxQ021->setChecked(false);
    // Unchecking the first group must hand its room to the second. One 200 high, for instance, has
    // to grow beyond 300.
    EXPECT_GT(quadro.nJvgGroupBoxQ022->height(), metade * 3 / 2);
}

}
