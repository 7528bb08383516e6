/*
 * Exercises the option registries as a person would, by keys in a window or by posts to the
 * dataset, and then asks the tax controls whether they see the result. The fixture opens the
 * packages on a test database, creates company 7 with four taxes and selects it. A test points the
 * controls at that company and a date before anything is saved, and asks the same objects again
 * afterwards, so an answer kept from before the post makes it fail.
 */
#include "nBancoDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nFrmVisual.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtilCFGImpNFE_U.h"
#include "nUtilCfgEmpresaFis_U.h"
#include "nUtilContPatronal_U.h"
#include "nUtilDB.h"
#include "nUtilICMSRO_U.h"
#include "nUtilIPI_U.h"
#include "nUtilISSQN_U.h"
#include "nUtilLucroPresumido_U.h"
#include "nUtilLucroReal_U.h"
#include "nUtilOpcaoEFD_U.h"
#include "nUtilSSimplesFederal_U.h"
#include <QApplication>
#include <QTest>

namespace {

class FiscalOptions : public ComJanelas<BancoDeTeste, QApplication> {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacotes({"realtydict", "fiscaldesk"});
        CriarEmpresa(7);
        // Code 5 stands for both ISS and PIS and only the variation tells them apart, so a search
        // that brings the code alone is noticed.
        for (const auto &[codigo, variacao, nome] : {std::tuple{5123, 1, "IPI"}, {5, 1, "ISS"}, {5, 2, "PIS"}, {6, 1, "COFINS"}})
            Executar("insert into IMPOSTO (CODIGOIMPOSTO, VARIACAOIMPOSTO, DESCRIMPOSTO) values (?, ?, ?)", {codigo, variacao, nome});
        Selecao().SetParam("CodigoEmpresa", 7);
    }
    // The selection is reached through a global function and would otherwise carry company 7 into
    // the next test.
    ~FiscalOptions() override { Selecao().LimparSelecao(); }

    /// A registry in its window.
    struct TnJanela {
        explicit TnJanela(const QString &classe) : Modulo(ExigirDMNovo<TnDMClientDataSet>(classe))
        {
            Form->resize(1100, 750);
            Form->show();
            Form->activateWindow();
            // Keys are sent to the focused widget, and there is none until the window is active;
            // hence the wait before Iniciar.
            EXPECT_TRUE(QTest::qWaitForWindowActive(Form.get()));
            Form->Iniciar();
        }
        // Must stay above Form: members are initialised in this order and Form is built from
        // *Modulo. On destruction the window goes first, while its module still exists.
        TnDMPtr<TnDMClientDataSet> Modulo;
        decltype(CriarFrm(*Modulo)) Form = CriarFrm(*Modulo);
    };
    // Pending events are handled after each key, so that the focus has moved before the next key
    // looks for its widget.
    static void Tecla(Qt::Key tecla, Qt::KeyboardModifiers com = Qt::NoModifier)
    {
        QTest::keyClick(QApplication::focusWidget(), tecla, com);
        QCoreApplication::processEvents();
    }
    /// Fills in the next fields and saves.
    static void Gravar(const QStringList &textos)
    {
        // Return moves to the next field, so the texts follow the order of the fields. An empty
        // text passes over a field and leaves what it holds.
        for (const QString &texto : textos) {
            QTest::keyClicks(QApplication::focusWidget(), texto);
            Tecla(Qt::Key_Return);
        }
        Tecla(Qt::Key_S, Qt::ControlModifier);
    }
    // Sets the object it is given and returns that same object, so callers must bind the result to
    // a reference.
    template <class Cache> static Cache &DaMatriz(Cache &cache)
    {
        cache.CodigoEmpresa = 7;
        cache.CodigoEstab = 1;
        return cache;
    }
    // Later than the options keyed from January to March 2024, so these are in force on this day.
    const TDateTime junho = EncodeDate(2024, 6, 15);
};

}

TEST_F(FiscalOptions, EveryStateCanOptInAndLabelsItsFields)
{
    for (const nUtilICMS_U::TnEstadoICMS &estado : nUtilICMS_U::EstadosICMS()) {
        SCOPED_TRACE(estado.Sigla);
        auto &icms = DaMatriz(estado.Controle());
        // DataReferencia gives a reference, so one assignment serves the controls of all the
        // states.
        icms.DataReferencia() = junho;
        EXPECT_FALSE(icms.EhOptante());

        const auto opcoes = ExigirDMNovo<TnDMClientDataSet>(QString("TnFisDMOpcaoICMS") + estado.Sigla);
        opcoes->nClientDataSetOpen();
        // A caption equal to the column name means that no label was found for it.
        for (const auto &campo : opcoes->Declaracao().Fields)
            EXPECT_NE(opcoes->Campo(campo.Nome).Caption(), campo.Nome);
        // APURAICMS is deliberately not filled in: its default of yes has to be enough to opt in.
        TnEdicao nova(opcoes->nClientDataSet, TnEdicao::Nova);
        opcoes->Campo("CODIGOESTAB") = 1;
        opcoes->Campo(QString("DATAICMS") + estado.Sigla) = junho;
        nova.Post();
        EXPECT_TRUE(icms.EhOptante());
    }
}

TEST_F(FiscalOptions, WhatAPersonKeysCountsAtOnce)
{
    auto &icms = DaMatriz(nUtilICMSRO_U::ControleICMSRO());
    auto &ipi = DaMatriz(nUtilIPI_U::ControleIPI());
    auto &efd = DaMatriz(nUtilOpcaoEFD_U::ControleOpcaoEFD());
    auto &iss = DaMatriz(nUtilISSQN_U::ControleISSQN());
    auto &patronal = nUtilContPatronal_U::UtilControlePatronal();
    // The controls name their date differently; each must have it before the first question.
    icms.DataFinal = ipi.DataInicial = efd.DataOpcao = junho;
    auto &real = nUtilLucroReal_U::ControleLucroReal();
    auto &presumido = nUtilLucroPresumido_U::ControleLucroPresumido();
    patronal.CodigoEmpresa = real.CodigoEmpresa = presumido.CodigoEmpresa = 7;
    real.DataFinal = presumido.DataFinal = junho;
    patronal.SetDataFinal(junho);
    // Class, texts to key, and a condition that must turn from false to true. For ISSQN the texts
    // are establishment 1, the date, three fields passed over and "2,5", which must be read as
    // 2.5. In RO only the 4 is keyed for the size of the company; the "01" of the other condition
    // has to come from a default.
    const std::tuple<const char *, QStringList, std::function<bool()>> cadastros[] = {
        {"TnFisDMOpcaoICMSRO",
         {"1", "01012024", "", "", "4"},
         [&] { return icms.PorteEmpresa() == 4 && icms.RegimeRecolhimento() == "01"; }},
        {"TnFisDMOpcaoIPI", {"1", "01012024", "", "5123", "1"}, [&] { return ipi.CodigoImposto() == 5123; }},
        {"TnFisDMOpcaoEFD", {"", "01012024", "", "", "", "Cum", "Ca"}, [&] { return efd.DeveGerarF525(); }},
        {"TnFisDMOpcaoISSQN", {"1", "01012024", "", "", "", "2,5"}, [&] { return iss.GetAliqISSQN(junho) == 2.5; }},
        {"TnFisDMOpcaoContPatronal", {"01012024"}, [&] { return patronal.ApuraContPatronal(); }},
        {"TnFisDMOpcaoSSimplesFederal",
         {"01012024", "", "Micro"},
         [&] {
             bool noSimples = false;
             nUtilSSimplesFederal_U::TnUtilSSimplesFederal simples;
             simples.CodigoEmpresa = 7;
             simples.DataFinal = junho;
             simples.ProcurarDataOpcao(junho, noSimples);
             return noSimples;
         }},
        {"TnFisDMOpcaoLucroPresumido",
         {"01022024", "", "", "", "", "", "pis", "", "", "6", "1"},
         [&] { return presumido.ApuraPIS(presumido.ProcurarDataOpcao(junho)); }},
        {"TnFisDMOpcaoLucroReal", {"01032024", "", "Cum"}, [&] { return real.RegimeApuracao(real.ProcurarDataOpcao(junho)) == 3; }},
        {"TnFisDMCfgEmpresaFis", {"", "S"}, [] { return nUtilCfgEmpresaFis_U::UtilCfgEmpresaFis().GetUtilizaTransfFilial(7); }},
    };
    // The three regimes start on different days, 1 January, 1 February and 1 March, because two on
    // the same day would be refused.
    for (const auto &[classe, teclas, vale] : cadastros) {
        SCOPED_TRACE(classe);
        // Shows that the condition does not hold beforehand, so the change can only come from what
        // is keyed next.
        EXPECT_FALSE(vale());
        const TnJanela janela(classe);
        Gravar(teclas);
        EXPECT_TRUE(vale());
    }
    // Keying "pis" must bring 5/2 and not 5/1, which is ISS under the same code.
    EXPECT_TRUE(PegarTemRegistro("OPCAOLUCROPRESUMIDO", "CODIGOIMPOSTOPISFAT = 5 and VARIACAOIMPOSTOPISFAT = 2")) << "found by its name";

    const auto outra = ExigirDMNovo<TnDMClientDataSet>("TnFisDMOpcaoLucroReal");
    outra->nClientDataSetOpen();
    const auto adotar = [&](int mes, const char *sim) {
        TnEdicao edicao(outra->nClientDataSet, TnEdicao::Nova);
        outra->Campo("DATALUCROREAL") = EncodeDate(2024, mes, 1);
        outra->Campo("APURALUCROREAL") = sim;
        outra->Campo("REGIMEAPUPISCOFINS") = 1;
        edicao.Post();
    };
    // Lucro Presumido was keyed from 1 February, so Lucro Real of that day is refused if taken up.
    // With "0" the same day is accepted, as the check ends before it looks for other regimes.
    EXPECT_THROW(adotar(2, "1"), EnField) << "a second regime from the same day";
    EXPECT_NO_THROW(adotar(2, "0"));
}

TEST_F(FiscalOptions, ANewOptionAsksForTheDueDatesOfItsTaxesAndForFormulasThatCanBeRead)
{
    // Answers the question about due dates with no, and keeps the questions for the checks below.
    TnRespostas respostas{"Não"};
    const auto iss = ExigirDMNovo<TnDMClientDataSet>("TnFisDMOpcaoISSQN");
    iss->nClientDataSetOpen();
    const auto nova = [&](int mes, const QString &regra) {
        TnEdicao edicao(iss->nClientDataSet, TnEdicao::Nova);
        iss->Campo("CODIGOESTAB") = 1;
        iss->Campo("DATAISSQN") = EncodeDate(2024, mes, 1);
        // Both pairs of columns hold the same tax, 5/1, which the list of taxes names once.
        iss->Campo("CODIGOIMPOSTO") = iss->Campo("CODIGOIMPOSTOENTRET") = 5;
        iss->Campo("VARIACAOIMPOSTO") = iss->Campo("VARIACAOIMPOSTOENTRET") = 1;
        iss->Campo("REGRAQTDEFUNC") = regra;
        edicao.Post();
    };
    // The parenthesis is left open, so the formula cannot be read. The post must fail before
    // anything is asked; otherwise a person would answer for an option that is not saved.
    EXPECT_THROW(nova(1, "saldo(1101 -"), Exception);
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    // The same day can be used again because the first attempt left no row.
    nova(1, "fpaQtdFun");
    ASSERT_EQ(respostas.Perguntas.size(), 1);
    EXPECT_TRUE(respostas.Perguntas[0].contains("Imposto: 5/1"));
}

TEST_F(FiscalOptions, APersonMakesAnImportSetAndGivesItToTheEstablishment)
{
    auto &nfe = DaMatriz(nUtilCFGImpNFE_U::nUtilCFGImpNFE());
    // No import set has been given to the establishment yet, and the control reports that by an
    // exception rather than by a default.
    EXPECT_THROW(nfe.DetalharProduto(), Exception);
    {
        // The establishment is given set 1 before that set exists; the first set made below gets
        // this number. The blocks close each window before the next one opens.
        const TnJanela filiais("TnFisDMCfgEstabFis");
        Gravar({"1", "", "", "1"});
    }
    {
        const TnJanela cte("TnFisDMCfgIMPCTE");
        Gravar({"S"});
        EXPECT_EQ(PegarQtdRegistro("CFGIMPCTEOUTROS", "SEQCFGIMPCTE = 1 and DETALHARPRODUTO = 1"), 1);
    }
    const TnJanela conjuntos("TnFisDMCfgIMPNFE");
    Gravar({"S"});
    ASSERT_TRUE(nfe.DetalharProduto());
    // These shortcuts lead from the set to a new row of its ICMS detail, which takes the three
    // texts.
    Tecla(Qt::Key_I, Qt::AltModifier);
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Gravar({"20", "1", "Outras"});
    // The CST keyed as 20 must be found as "020", with its leading zero.
    EXPECT_EQ(nfe.GetCstICMSEnt("020", "1"), 1);

    // Deleting the set must clear its detail table through the hook that runs after the delete,
    // and the control must notice that the set is gone.
    conjuntos.Modulo->nClientDataSet.Delete();
    EXPECT_EQ(PegarQtdRegistro("CFGIMPNFEICMS"), 0);
    EXPECT_THROW(nfe.DetalharProduto(), Exception);
}
