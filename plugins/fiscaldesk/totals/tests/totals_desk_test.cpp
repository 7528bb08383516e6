/*
 * Drives the totals windows by keyboard against a small set of fiscal documents and reads the
 * results from the grid. The fixture opens the packages and inserts one outgoing document; each
 * test adds the rows it needs, presses F9 to run and compares cells or the messages that came up.
 * Rows inserted between two runs are how a test shows that the same window reacts to new data.
 */
#include "nDMPowerParamGrid.h"
#include "nLivrosNaTela.h"
#include "nPrograma.h"
#include <QTableView>

namespace {

class TotalsDesk : public LivrosNaTela {
protected:
    void SetUp() override
    {
        LivrosNaTela::SetUp();
        Programa().Produto = 0;
        AbrirPacotes({"realtydict", "gemdesk", "fiscaldesk"});
        // The expected values come from this one document of 1500 under CFOP 5102, with a base of
        // 1000 and an ICMS of 180, which is 18% of the base.
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, DESCRCFOP", {1, 5102, "Venda"});
        Documento("SAI", 1, 1500);
        PorCFOP("SAI", 1, 5102, 1, 1500, 1000, 180);
    }
    static void Em(TnDMCampos &modulo, const char *campo, const char *texto)
    {
        // The events are processed before typing so that a pending change of focus is done when
        // the first key arrives.
        modulo.EdFocusedField(campo);
        QCoreApplication::processEvents();
        Digitar(texto);
    }
    /// What the form's grid shows in a row, under a heading.
    static QString Celula(const QWidget &form, int linha, const QString &titulo)
    {
        const QAbstractItemModel &grade = *form.findChild<QTableView *>()->model();
        // The sorted column carries a mark in its heading, which is removed before comparing. A
        // heading that isn't there gives "sem coluna", so a test can tell a missing column from an
        // empty cell.
        for (int coluna = 0; coluna < grade.columnCount(); ++coluna)
            if (grade.headerData(coluna, Qt::Horizontal).toString().remove(" ▴") == titulo)
                return grade.index(linha, coluna).data().toString();
        return "sem coluna";
    }
    static TnDMCampos &Modulo(const char *classe) { return dynamic_cast<TnDMCampos &>(ExigirDM(classe)); }
};

TEST_F(TotalsDesk, ARuleWrittenInTheEditorGivesTheRevenueOfAYear)
{
    {
        // No rule exists yet, so the run must answer with a message that points to the rules.
        const auto form = Mostrar<TnFrmVisual>(Modulo("TnFisDPGerarFaturamento"));
        TnRespostas respostas{"Fechar"};
        Tecla(Qt::Key_F9);
        EXPECT_TRUE(respostas.Perguntas.value(0).contains("Regras dos Totais")) << "no amounts, rather than amounts of 0";
    }
    {
        TnDMCampos &cfops = Modulo("TnFisDMCFOP");
        const auto form = Mostrar<TnFrmVisual>(cfops);
        Tecla(Qt::Key_R, Qt::AltModifier);
        Tecla(Qt::Key_N, Qt::ControlModifier);
        Digitar("501");
        Letras("0");
        const TnRespostas editor{"pFormula=vlrContabil - vlrICMS"};
        Tecla(Qt::Key_F4);
        Tecla(Qt::Key_S, Qt::ControlModifier);
        // Stops the test on failure, since the revenue further down is computed with the rule
        // saved here.
        ASSERT_EQ(Linhas("select CODIGOCFOP, CODIGOOPERACAOFIS, REGRAOPERACAOFIS from CFOPREGRA"), "5102,501,vlrContabil - vlrICMS");
    }
    TnDMCampos &faturamento = Modulo("TnFisDPGerarFaturamento");
    const auto form = Mostrar<TnFrmVisual>(faturamento);
    Em(faturamento, "pDataInicial", "01012024");
    Digitar("31122024");
    Em(faturamento, "pTipoFaturamento", "Fed");
    Tecla(Qt::Key_F9);
    // The twelfth row is December, so the rows count the months and row 2 is March. The rule
    // vlrContabil - vlrICMS gives 1500 - 180 = 1320.
    EXPECT_EQ(Celula(*form, 2, "Faturamento"), "1.320,00");
    EXPECT_EQ(Celula(*form, 11, "Mês"), "12/2024");
    // Branch 2 sells under 5102 but gets a rule for 5405 only, so the run has to name it as a
    // branch without revenue rules for its sales.
    Documento("SAI", 2, 100, Dia, 2);
    PorCFOP("SAI", 2, 5102, 2, 100);
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP", {2, 5405});
    Linha("CFOPREGRA", "CODIGOESTAB, CODIGOCFOP, CODIGOOPERACAOFIS, REGRAOPERACAOFIS", {2, 5405, 501, "vlrContabil"});
    faturamento.Campo("pCodigoEstab") = "1;2";
    TnRespostas respostas;
    Tecla(Qt::Key_F9);
    EXPECT_TRUE(respostas.Perguntas.join('|').contains("filial(is) 2")) << respostas.Perguntas.join('|').toStdString();

    // Purchases likewise, once there is a rule for any; who only had a bill to pay has bought nothing.
    Documento("ENT", 1, 100);
    Documento("ENT", 2, 100, Dia, 2);
    PorCFOP("ENT", 1, 1102, 1, 100);
    PorCFOP("ENT", 2, 1253, 2, 100);
    // In the first pass no rule 504 exists and the messages must not mention purchases; the rule
    // is then inserted, and the second pass must warn. The colon right after the 1 matters: it
    // proves that branch 2, whose entry is under 1253, isn't listed as well.
    for (const char *aviso : {"", "entradas da(s) filial(is) 1:"}) {
        respostas.Perguntas.clear();
        Tecla(Qt::Key_F9);
        EXPECT_EQ(respostas.Perguntas.join('|').contains("entradas"), *aviso != 0);
        EXPECT_TRUE(respostas.Perguntas.join('|').contains(aviso));
        if (!*aviso)
            Linha("CFOPREGRA", "CODIGOESTAB, CODIGOCFOP, CODIGOOPERACAOFIS, REGRAOPERACAOFIS", {2, 5405, 504, "vlrContabil"});
    }
}

TEST_F(TotalsDesk, TheGridOfATaxBaseHasTheVariablesThatTheRunFilled)
{
    TnDMCampos &base = Modulo("TnFisDPGerarBaseCalculo");
    const auto form = Mostrar<TnFrmVisual>(base);
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Celula(*form, 0, "Valor ICMS"), "180,00");
    // Nothing has filled this variable yet, so its column must be absent, not zero. The service
    // row added next makes it appear.
    EXPECT_EQ(Celula(*form, 0, "Valor ISS"), "sem coluna");

    PorCFOP("SAI", 1, 5933, 2, 100, 100, 5);
    Em(base, "pCodigoCFOP", "5900..5999");
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Celula(*form, 0, "Valor ISS"), "5,00");
    dynamic_cast<TnDMPowerParam &>(base).LimparParamsINI();
}

TEST_F(TotalsDesk, TheOtherBasesShowColumnsOfTheirOwn)
{
    Linha("PRODUTO", "CODIGOPRODUTO, REFERENPRODUTO", {3, "A"});
    Filha("SAI", "PRODUTO", 1, "SEQ, CODIGOESTAB, CODIGOCFOP, CODIGOPRODUTO, VALORTOTAL", {1, 1, 5102, 3, 1500});
    for (const auto &[classe, titulo, valor] :
         {std::tuple{"TnFisDPGerarBaseCalculoProduto", "Produto", "3"}, {"TnFisDPGerarBaseCalculoContrPrevid", "Lançamento", "1"}}) {
        const auto form = Mostrar<TnFrmVisual>(Modulo(classe));
        Tecla(Qt::Key_F9);
        EXPECT_EQ(Celula(*form, 0, titulo), valor) << classe;
    }
}

TEST_F(TotalsDesk, TotalsChangeTheirColumnsWithTheGrouping)
{
    PorCFOP("SAI", 1, 5933, 2, 100, 100, 5); // a service
    TnDMCampos &listar = Modulo("TnFisDPListarLctoFisTotal");
    auto form = Mostrar<TnFrmVisual>(listar);
    Tecla(Qt::Key_F9);
    // The first four characters of two rows are joined, so this checks both codes and their order:
    // 5102, then 5933.
    EXPECT_EQ(Celula(*form, 0, "Natureza").left(4) + Celula(*form, 1, "Natureza").left(4), "51025933") << "as it opens";
    listar.Campo("pListarISS") = "0";
    Em(listar, "pSaida", "S");
    Digitar("Est");
    Digitar("S");
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Celula(*form, 0, "Estado"), "SC");
    Executar("update PESSOA set SIGLAESTADO = 'PR'");
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Celula(*form, 0, "Estado"), "PR") << "corrected while the window was open";
    QTest::qWait(QApplication::keyboardInputInterval() + 100); // or the list takes the letters for more of the same word
    Em(listar, "pTipoTotal", "Al");
    // Confirms that the typed letters chose the grouping by rate; with another grouping the next
    // check would fail for a misleading reason.
    ASSERT_EQ(listar.Campo("pTipoTotal").AsInteger(), 3);
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Celula(*form, 0, "Alíquota"), "18,00");
    TnRespostas respostas;
    listar.Campo("pTipoTotal") = 0;
    Tecla(Qt::Key_F9);
    EXPECT_TRUE(respostas.Perguntas.join(' ').contains("Tipo Totalização"));

    form = Mostrar<TnFrmVisual>(Modulo("TnFisDPGerarTotalCFOP"));
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Celula(*form, 2, "Total"), "180,00");
}

}
