/*
 * Checks how the value of an accounting entry is divided among cost centres and activities, and
 * how those rows follow the entry when it is saved, changed, moved or deleted. The tests set up
 * shares and options, then work through the entry screen, a data module, a process or a batch, and
 * compare the resulting tables as one line of text. Questions and messages to the person collect
 * in respostas, whose Fila holds answers given in advance. Steps inside a test build on the rows
 * left by the earlier ones, so their order matters.
 */
#include "nContabilidade.h"
#include "nCtbDMLctoAtivDiferenc_U.h"
#include "nCtbDMLctoGer_U.h"
#include "nCtbServicoAtividade_U.h"
#include "nDMContabilizaContabil_U.h"
#include "nPowerPInsereLctoCtb_U.h"

using namespace nCtbDMLctoGer_U;
using namespace nCtbRateio;
using namespace nCtbServicoAtividade_U;

namespace {

// Expected tables read as text: a space parts the columns and a comma the rows, so "1 30.01, 2 30"
// is centre 1 with 30.01 and centre 2 with 30.
class Splits : public Contabilidade {
protected:
    // Rows come by entry key, then debit (1) before credit (-1), then centre. The text in outras
    // is pasted straight after the second column, so it has to begin with a comma.
    static QString Centros(const QString &outras = {})
    {
        return Ler("select CODIGOCENTROCUSTO, VALORLCTOGER" + outras + " from LCTOGER order by CHAVELCTOCTB, NATURLCTOCTB desc, 1");
    }
    static QString Atividades() { return Ler("select CONTACTB, CODIGOATIVDIF, VALORLCTOATIV from LCTOATIVDIFERENC order by 1, 2"); }
    // Gives the text of the refusal, or an empty string when the row is accepted. Both the field
    // assignments and the Post run inside Recusa, so a rule may refuse at either point.
    static QString Digitar(TnDMClientDataSet &rateio, const Valores &valores)
    {
        return Recusa([&] {
            TnEdicao edicao(rateio.nClientDataSet, TnEdicao::Nova);
            for (const auto &[campo, valor] : valores)
                rateio.Campo(campo) = valor;
            edicao.Post();
        });
    }
};

TEST(Shares, EachModeTreatsTheRestInItsOwnWay)
{
    using V = std::vector<double>;
    // 30% of 100.01 is 30.003 and 40% is 40.004; each share is rounded on its own and the odd cent
    // goes to nobody.
    EXPECT_EQ(Ratear(100.01, {30, 30, 40}, mrSemAjustePar), (V{30, 30, 40}));
    // Half of 0.25 is 0.125, a tie: this mode rounds it to the even cent, 0.12, while mrSemAjuste
    // rounds it up to 0.13. Neither makes the parts add up to 0.25.
    EXPECT_EQ(Ratear(0.25, {50, 50}, mrSemAjustePar), (V{0.12, 0.12}));
    EXPECT_EQ(Ratear(0.25, {50, 50}, mrSemAjuste), (V{0.13, 0.13}));
    // The last share takes the rest only when the percentages reach 100: here 100.01 - 60 = 40.01,
    // but with 30 and 30 the missing 40 stays out. mrUltimoResto has no such condition and gives
    // the last one 70.
    EXPECT_EQ(Ratear(100.01, {30, 30, 40}, mrUltimoRestoCem), (V{30, 30, 40.01}));
    EXPECT_EQ(Ratear(100, {30, 30}, mrUltimoRestoCem), (V{30, 30}));
    EXPECT_EQ(Ratear(100, {30, 30}, mrUltimoResto), (V{30, 70}));
    // 40% of 0.01 would round to zero, so the first share is raised to one cent; that uses up the
    // total and leaves nothing for the others.
    EXPECT_EQ(Ratear(0.01, {40, 30, 30}, mrCentavoMinimo), (V{0.01, 0, 0}));
    // The parts are corrected in place. Two missing cents go one each to the first two parts; an
    // excess is taken off without any part falling below zero, even when the total is negative.
    for (auto [partes, total, certas] :
         {std::tuple(V{30, 30, 40}, 100.02, V{30.01, 30.01, 40}), {V{0.01, 5}, 1.0, V{0, 1}}, {V{1, 2}, -1.0, V{0, 0}}}) {
        EspalharCentavos(partes, total);
        EXPECT_EQ(partes, certas);
    }
}

TEST_F(Splits, TheAutomaticSplitFollowsItsEntry)
{
    UsarCentros({30, 30, 40});
    Abrir();
    ASSERT_EQ(Gravar(Lancamento(Dia(4), Aluguel, Caixa, 10)), ""); // before the company began
    // The rounded shares make 100, and the cent left over goes to the first centre.
    ASSERT_EQ(Gravar(Lancamento(Dia(10), Aluguel, Caixa, 100.01)), "");
    EXPECT_EQ(Centros(), "1 30.01, 2 30, 3 40");
    EXPECT_TRUE(respostas.Perguntas.isEmpty()); // complete, and so not shown

    // ORIGEMDADO 2 marks a row as made by hand, 1 as automatic. The hand-made 100 survives the
    // change to 200, and the automatic rows share the other 100 as 50 and 50.
    Executar("update LCTOGER set ORIGEMDADO = 2, VALORLCTOGER = 100 where CODIGOCENTROCUSTO = 3");
    ASSERT_EQ(Alterar({{"VALORLCTOCTB", 200}, {"DATALCTOCTB", Dia(12)}}), "");
    EXPECT_EQ(Centros(", ORIGEMDADO, extract(day from DATALCTOCTB)"), "1 50 1 12, 2 50 1 12, 3 100 2 12");

    // Aluguel moves to the credit side, so its split is made anew with nature -1 from the full
    // 200: 60, 60 and 80. The hand-made row does not outlive the move.
    ASSERT_EQ(Alterar({{"CONTACTBDEB", Luz}, {"CONTACTBCRED", Aluguel}}), "");
    EXPECT_EQ(Centros(", NATURLCTOCTB"), "1 60 -1, 2 60 -1, 3 80 -1");
    EXPECT_EQ(respostas.Perguntas, QStringList{"Lançamentos Gerenciais"}); // the light has no shares
    // Moving the entry to a day before the company began removes its split; moving it back creates
    // it again from the shares.
    ASSERT_EQ(Alterar({{"DATALCTOCTB", Dia(4)}}), "");
    EXPECT_EQ(Centros(), "");
    ASSERT_EQ(Alterar({{"DATALCTOCTB", Dia(12)}}), "");
    EXPECT_EQ(Centros(), "1 60, 2 60, 3 80");
    ASSERT_EQ(Excluir(), "");
    EXPECT_EQ(Centros(), "");
}

TEST_F(Splits, AnIncompleteSplitIsShownCheckedAndRedone)
{
    // These shares add up to 99.6%, so an entry of 100 is left 0.40 short and the split window is
    // shown.
    UsarCentros({60, 39.6});
    Inserir("CENTROCUSTO", {{"CODIGOCENTROCUSTO", 8}, {"TIPOCENTROCUSTO", 1}, {"CLASSIFCENTROCUSTO", "1"}});
    Inserir("CENTROCUSTO", {{"CODIGOCENTROCUSTO", 9}, {"TIPOCENTROCUSTO", 2}, {"CLASSIFCENTROCUSTO", "2"}});
    // The link is made on the group Despesas, yet it governs Aluguel below it. Centre 9 fails this
    // link, while centre 8 satisfies it and is refused for its type instead.
    Inserir("PLESPECCENCUSRELAC", {{"CONTACTB", Despesas}, {"CODIGOCENTROCUSTO", 8}});
    Abrir();
    ASSERT_EQ(Gravar(Lancamento(Dia(10), Aluguel, Caixa, 100)), "");
    EXPECT_EQ(respostas.Perguntas.size(), 1);

    TnCtbDMLctoGer &rateio = cadastro->DMLctoGer();
    TnFormulario &form = rateio.CriarForm();
    bool fechou = false;
    form.AoFechar = [&] { fechou = true; };
    respostas.Fila = {"Não", "Sim"};
    // The window does not close while the split is incomplete: 60 + 39.60 - 100 = -0.40, the
    // difference named in the question.
    EXPECT_THROW(form.OnCloseQuery(), EAbort);
    EXPECT_THAT(respostas.Perguntas.back(), Diz("R$ -0,40"));
    EXPECT_THAT(Digitar(rateio, {{"CODIGOCENTROCUSTO", 9}}), Diz("diferente do configurado"));
    EXPECT_THAT(Digitar(rateio, {{"CODIGOCENTROCUSTO", 8}}), Diz("analítico"));
    EXPECT_THAT(Digitar(rateio, {{"CODIGOCENTROCUSTO", 3}, {"VALORLCTOGER", 0}}), Diz("maior que zero"));
    EXPECT_FALSE(fechou);
    // No value is typed: the row takes the missing 0.40, and posting it completes the split, which
    // closes the window.
    EXPECT_EQ(Digitar(rateio, {{"CODIGOCENTROCUSTO", 3}}), "");
    EXPECT_TRUE(fechou);

    // Redoing recalculates only the automatic rows, now 10 each, and keeps the typed 0.40. The
    // difference is 100 - 20.40 = 79.60.
    Executar("update RATCENTROCUSTO set PERCRATEIO = 10");
    rateio.actRefazLctoGerAutoExecute();
    EXPECT_EQ(Centros(", ORIGEMDADO"), "1 10 1, 2 10 1, 3 0.4 2");
    EXPECT_EQ(rateio.npqPowerParam.Param("pDiferenca").AsString(), "79,60");
    rateio.actConsultaPercAutoExecute();
    EXPECT_THAT(respostas.Perguntas.back(), Diz("Rateio Total: 20,00 %"));
}

TEST_F(Splits, CorrectingTheTextLeavesAHandMadeSplitAndANewValueShowsIt)
{
    UsarCentros({30, 30, 40});
    Abrir();
    ASSERT_EQ(Gravar(Lancamento(Dia(10), Aluguel, Caixa, 100)), "");
    // Leaves a split that the shares would never give, 70 and 30 without centre 2, so an unwanted
    // recalculation would show at once.
    Executar("delete from LCTOGER where CODIGOCENTROCUSTO = 2");
    Executar("update LCTOGER set ORIGEMDADO = 2, VALORLCTOGER = iif(CODIGOCENTROCUSTO = 1, 70, 30)");
    ASSERT_EQ(Alterar({{"COMPLHIST", "Maio"}}), "");
    EXPECT_EQ(Centros(), "1 70, 3 30");
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    // The hand-made rows still total 100 against an entry of 40. They are not cut down; the window
    // opens instead.
    ASSERT_EQ(Alterar({{"VALORLCTOCTB", 40}}), "");
    EXPECT_EQ(Centros(), "1 70, 3 30");
    EXPECT_EQ(respostas.Perguntas, QStringList{"Lançamentos Gerenciais"}); // for the person to lower it
    ASSERT_EQ(Gravar(Lancamento(Dia(4), Aluguel, Caixa, 10)), "");
    ASSERT_EQ(Alterar({{"DATALCTOCTB", Dia(11)}}), ""); // from now on it calls for a split
    EXPECT_EQ(Centros(), "1 70, 3 30, 1 3, 2 3, 3 4");
}

TEST_F(Splits, SharesThatAreRefusedLeaveTheSplitToThePerson)
{
    UsarCentros({100});
    // With this type the centre cannot receive values, so the automatic split fails. The entry
    // itself is still saved, and two messages follow: the warning and then the split window.
    Executar("update CENTROCUSTO set TIPOCENTROCUSTO = 1");
    Abrir();
    EXPECT_EQ(Gravar(Lancamento(Dia(10), Aluguel, Caixa, 100)), "");
    EXPECT_EQ(respostas.Perguntas.size(), 2);
    EXPECT_THAT(respostas.Perguntas.value(0), Diz("foi gravado, mas o rateio automático da conta 41 não"));
    EXPECT_EQ(respostas.Perguntas.value(1), "Lançamentos Gerenciais");
}

TEST_F(Splits, ARowFromTheMenuFitsItsEntry)
{
    UsarCentros({});
    Lancar(1, Lancamento(Dia(10), Luz, Caixa, 100));
    const auto rateio = ExigirDMNovo<TnCtbDMLctoGer>("TnCtbDMLctoGer");
    rateio->nClientDataSetOpen();
    // Cancel drops whatever a refused attempt left in edit, so the next one starts afresh. An
    // accepted row is already posted and counts in later sums.
    const auto tentar = [&](int centro, int conta, TDateTime data, double valor, int chave = 1) {
        const QString recusa = Digitar(*rateio,
                                       {{"CODIGOEMPRESA", 1},
                                        {"CHAVELCTOCTB", chave},
                                        {"NATURLCTOCTB", 1},
                                        {"CONTACTB", conta},
                                        {"DATALCTOCTB", data},
                                        {"CODIGOCENTROCUSTO", centro},
                                        {"VALORLCTOGER", valor}});
        rateio->nClientDataSet.Cancel();
        return recusa;
    };
    EXPECT_THAT(tentar(1, Luz, Dia(10), 60, 9), Diz("não existe"));
    EXPECT_THAT(tentar(1, Aluguel, Dia(10), 60), Diz("é 42"));
    EXPECT_THAT(tentar(1, Luz, Dia(11), 60), Diz("é de 10/05/2024"));
    EXPECT_EQ(tentar(1, Luz, Dia(10), 60), "");
    // The 60 accepted above counts: 60 + 41 = 101 exceeds the entry's 100, while 60 + 40 fills it
    // exactly.
    EXPECT_THAT(tentar(2, Luz, Dia(10), 41), Diz("somaria 101,00"));
    EXPECT_EQ(tentar(2, Luz, Dia(10), 40), "");
    // The rows are dated in May, so starting the financial year in June puts them outside it and
    // blocks their deletion.
    Executar("update CFGEMPRESACTB set DATAINICIALEXERC = '2024-06-01'");
    EXPECT_THAT(Recusa([&] { rateio->nClientDataSet.Delete(); }), Diz("exercício da empresa"));
}

TEST_F(Splits, OtherCodeInsertsMovesAndDeletesRows)
{
    UsarCentros({30, 30});
    UsarDolar(true);
    for (const int chave : {1, 2, 3, 4})
        Lancar(chave, Lancamento(Dia(10), Aluguel, Caixa, 100));
    const auto rateio = ExigirDMNovo<TnCtbDMLctoGer>("TnCtbDMLctoGer");
    rateio->ValorCotacaoMoeda = 5;
    rateio->CodigoEstab = 1;
    rateio->InserirLctoGer(1, 1, 2, 1, Aluguel, Dia(10), 10.0, 2);
    // Centre 2 already has 10 in this entry, so that row stays as it is and only centre 1 is
    // added, with 30. The problem is reported, not thrown.
    EXPECT_EQ(rateio->InserirLctoGer(1, 1, 1, Aluguel, Dia(10), 100.0), 60);
    EXPECT_THAT(respostas.Perguntas.value(0), Diz("Problema na geração do gerencial"));
    // With the value as first argument the last centre takes the whole rest, 70, although the
    // shares reach only 60%.
    rateio->InserirLctoGer(100.0, 1, 2, 1, Aluguel, Dia(10));
    rateio->ValorCotacaoMoeda = 0;
    rateio->SetImportacao(true);
    rateio->InserirLctoGer(1, 3, 4, 1, Aluguel, Dia(10), 10.0, 3);
    rateio->InserirLctoGer(1, 4, 1, Aluguel, Dia(10), 10.0);
    // The third column is the value divided by the rate: 30 / 5 = 6 and 70 / 5 = 14. Without a
    // rate, the row inserted directly gets 0 and the automatic ones get null.
    EXPECT_EQ(Centros(", VALORLCTOGERMOEDA"), "1 30 6, 2 10 2, 1 30 6, 2 70 14, 4 10 0, 1 3 -, 2 3 -");

    rateio->SetImportacao(false);
    rateio->CodigoEmpresa = rateio->ChaveLctoCtb = 1;
    // While updates are manual the new date stays in memory, so the table still shows none on the
    // 11th until AplicarAtualizacoesGerenciais writes it.
    rateio->ApplyUpdatesManual = true;
    rateio->TrocarDataLctoCtb(Dia(11));
    EXPECT_EQ(Ler("select count(*) from LCTOGER where DATALCTOCTB = '2024-05-11'"), "0");
    rateio->ApplyUpdatesManual = false;
    rateio->AplicarAtualizacoesGerenciais();
    // Entry 1 now lies on the 11th, outside the range, and survives. The row for centre 4 is on
    // the 10th but was not generated automatically, and it survives too.
    rateio->ExcluirLctoGer("1", Dia(10), Dia(10), "");
    EXPECT_EQ(Centros(), "1 30, 2 10, 4 10");
    rateio->ExcluirLctoGer(1, 1, 2);
    EXPECT_EQ(Centros(), "1 30, 4 10");
    rateio->ExcluirChaveLctoCtb();
    EXPECT_EQ(Centros(), "4 10");
}

TEST_F(Splits, ActivitiesComeFromTheAccountOrTheGroupAboveIt)
{
    UsarIFRS();
    for (const int atividade : {1, 2, 3, 4})
        Inserir("ATIVDIFERENC", {{"CODIGOATIVDIF", atividade}, {"DATAINICIAL", Dia(1)}, {"DATAFINAL", Dia(atividade == 3 ? 5 : 31)}});
    // Luz has its own share and uses it; Aluguel has none and takes those of Despesas. On the 10th
    // activity 3 has already ended and activity 4 has 0%, so neither gets a row and 33.34 stays
    // unassigned.
    for (const auto &[conta, atividade, percentual] :
         {std::tuple(Despesas, 1, 33.33), {Despesas, 2, 33.33}, {Despesas, 3, 33.34}, {Despesas, 4, 0}, {Luz, 2, 100}})
        Inserir("ATIVDIFERENCPLESPECRATEIO", {{"CONTACTB", conta}, {"CODIGOATIVDIF", atividade}, {"PERCENTUAL", percentual}});
    Abrir();
    ASSERT_EQ(Gravar(Lancamento(Dia(10), Aluguel, Luz, 100)), "");
    EXPECT_EQ(Atividades(), "41 1 33.33, 41 2 33.33, 42 2 100");

    cadastro->actLctoAtivDebExecute();
    auto &rateio = cadastro->DMLctoAtiv();
    EXPECT_THAT(Digitar(rateio, {{"CODIGOATIVDIF", 3}, {"VALORLCTOATIV", 1}}), Diz("descontinuada"));
    rateio.nClientDataSet.Append();
    rateio.Campo("CODIGOATIVDIF") = 4;
    // Entering the value field fills in what is still missing, 100 - 66.66 = 33.34, so the test
    // never types a value.
    rateio.PegarDefinicao("VALORLCTOATIV").OnEnter(rateio.Campo("VALORLCTOATIV"));
    rateio.nClientDataSet.Post();
    // Redoing puts activity 1 back to 33.33 and keeps the row typed for activity 4.
    Executar("update LCTOATIVDIFERENC set VALORLCTOATIV = 1 where CODIGOATIVDIF = 1");
    respostas.Fila = {"Sim"};
    rateio.actRefazLctoAtivAutoExecute();
    EXPECT_EQ(Atividades(), "41 1 33.33, 41 2 33.33, 41 4 33.34, 42 2 100");

    Executar("delete from LCTOATIVDIFERENC where CODIGOATIVDIF = 1");
    // Activity 1 could be inserted again, but activity 2 collides with its existing row. The
    // failure undoes the whole generation, so activity 1 is still absent afterwards.
    EXPECT_THROW(TServicoAtividade::GerarLancamentosAutomaticos(rateio.Lado()), EDatabaseError); // the second one is there
    EXPECT_EQ(Atividades(), "41 2 33.33, 41 4 33.34, 42 2 100");
    // Caixa has no activity shares, so the debit rows go, the typed one included, and the credit
    // side is recalculated to 50.
    ASSERT_EQ(Alterar({{"CONTACTBDEB", Caixa}, {"VALORLCTOCTB", 50}}), "");
    EXPECT_EQ(Atividades(), "42 2 50");

    Executar("update OPCAOIFRS set DATAINIATIVIDADE = '2024-05-05'");
    Abrir();
    for (const auto &[dia, atividades] : {std::pair{3, ""}, {12, "42 2 50"}}) {
        Dados().First();
        ASSERT_EQ(Alterar({{"DATALCTOCTB", Dia(dia)}}), "");
        EXPECT_EQ(Atividades(), atividades);
    }
}

// ---- entries of other modules

struct TnGerador : nPowerPInsereLctoCtb_U::TnPowerPInsereLctoCtb {
    // The body of the process, replaced before each run, so one generator with its parameters
    // serves several cases.
    std::function<void()> Trabalho;
    void ExecutarInterno() override { Trabalho(); }
    // The date is passed as the name of a parameter, pData, and not as a value. Account and amount
    // are Variants so that unconvertible text can reach the checks.
    void Lancar(const Variant &debito, const Variant &valor) { InserirLcto(1, {}, "doc", "pData", {}, {}, {}, debito, 11, valor); }
};

TEST_F(Splits, AProcessWritesAllItsEntriesOrNone)
{
    UsarCentros({100});
    TnProcesso<TnGerador> gerador;
    gerador.AddParam("pData") = "10/05/2024";
    const auto rodar = [&](std::function<void()> trabalho) {
        gerador.Trabalho = trabalho;
        gerador.Executar();
        return respostas.Perguntas.back();
    };
    // Conversion errors do not stop the run: both are gathered into one message, and the valid
    // first entry is discarded with them.
    EXPECT_EQ(
        rodar([&] { gerador.Lancar(Luz, 1), gerador.Lancar("x", 1), gerador.Lancar(Luz, "y"); }),
        "Nenhum lançamento foi feito.\r\n\r\nO parâmetro 'x' não pode ser convertido para inteiro!\r\nO parâmetro 'y' não pode ser convertido para numérico!");
    EXPECT_THAT(rodar([&] { gerador.Lancar(Luz, 1), gerador.Lancar(99, 1); }),
                Diz("Nenhum lançamento foi feito.\r\n\r\nErro no LANÇAMENTO: "));
    EXPECT_EQ(Ler("select count(*) from LCTOCTB"), "0");

    EXPECT_EQ(rodar([&] { gerador.Lancar(Aluguel, "7,50"); }), "Operação finalizada.");
    // From here the shares come from ConfigurarRateio and not from the account, and a run without
    // any is refused.
    gerador.LancGerencialAuto = false;
    EXPECT_THAT(rodar([&] { gerador.Lancar(Aluguel, 1); }), Diz("entre 0,01 e 100"));
    for (const auto &[centro, percentual] : {std::pair(1, 30), {2, 30}, {3, 40}})
        gerador.ConfigurarRateio(centro, percentual);
    EXPECT_EQ(rodar([&] { gerador.Lancar(Aluguel, 100.01); }), "Operação finalizada.");
    // The configured shares apply to both debit and credit, hence two equal groups for the one
    // entry. The odd cent of 100.01 goes to no centre.
    EXPECT_EQ(Centros(), "1 7.5, 1 30, 2 30, 3 40, 1 30, 2 30, 3 40");
}

TEST_F(Splits, SplitsFollowAnEntryWhoseKeyWasTakenMeanwhile)
{
    UsarCentros({});
    nDMContabilizaContabil_U::TnDMContabilizaContabil lote;
    for (const int chave : {1, 2}) {
        lote.cdsLctoCtb.AppendRecord({1, chave, 1, 0, Dia(10), "", Luz, Caixa, {}, "", 10 * chave});
        lote.cdsLctoGer.AppendRecord({1, chave, chave, 1, Luz, Dia(10), 10 * chave});
    }
    lote.cdsLctoCtb.AfterScroll = [](auto &&...) { // once the batch has its keys, somebody writes under the first
        // True only once the key counter has advanced while the table is still empty. The entry
        // written here ends that condition, so it happens a single time.
        if (PegarProximoCodigo("LCTOCTB", "CHAVELCTOCTB", "CODIGOEMPRESA = 1") > 1 && !PegarTemRegistro("LCTOCTB"))
            Lancar(1, Lancamento(Dia(1), Banco, Caixa, 7));
    };
    lote.Contabilizar();
    // The intruder holds key 1, so the batch entry of 10 moves to key 3 and its split goes with
    // it; the entry of 20 keeps key 2.
    EXPECT_EQ(Ler("select CHAVELCTOCTB, VALORLCTOCTB from LCTOCTB order by 1"), "1 7, 2 20, 3 10");
    EXPECT_EQ(Ler("select CHAVELCTOCTB, CODIGOCENTROCUSTO, VALORLCTOGER from LCTOGER order by 1"), "2 2 20, 3 1 10");
}

TEST_F(Splits, ABatchGoesOnPastItsProblemsAndCountsThem)
{
    UsarCentros({});
    UsarSPED();
    Lancar(1, Lancamento(Dia(1), Luz, Caixa, 1, {{"TRANSCTB", 40}}));
    nDMContabilizaContabil_U::TnDMContabilizaContabil lote;
    TnListaMensagem mensagens;
    lote.MsgLista = &mensagens;
    lote.MsgExibir = lote.ConciliarAuto = true;
    // Marks the batch's entries, so the query below can leave out the one written beforehand.
    const QString origem(30, 'X');
    const auto incluir = [&](int chave, int debito, int credito, double valor) {
        lote.cdsLctoCtb.AppendRecord({1, chave, 1, 0, Dia(10), "", debito, credito, {}, "", valor, origem});
    };
    incluir(1, Luz, Caixa, 5);
    incluir(2, Luz, 0, 100);
    incluir(3, 0, Caixa, 100);
    // Only one of these is stored: the first names Luz where the credit is Caixa, the two for
    // entry 2 are duplicates, and entry 3 has no debit side.
    for (const auto &[chave, natureza] : {std::pair(1, -1), {2, 1}, {2, 1}, {3, 1}})
        lote.cdsLctoGer.AppendRecord({1, chave, 2, natureza, Luz, Dia(10), 100});
    lote.Contabilizar();
    EXPECT_EQ(Texto(lote.cdsLctoCtb, "TransCTB"), "2, 1, 1");
    // Keys start at 2 because 1 is taken, and transactions continue after 40. The two one-sided
    // entries of 100 balance each other and share number 42; only a side that has an account is
    // reconciled.
    EXPECT_EQ(Ler("select CHAVELCTOCTB, TRANSCTB, LCTOCONCILDEB, LCTOCONCILCRED from LCTOCTB where CHAVEORIGEM = '" + origem + "'"),
              "2 41 1 1, 3 42 1 0, 4 42 0 1");
    EXPECT_EQ(Centros(", CHAVELCTOCTB, ORIGEMDADO"), "2 100 3 3");
    EXPECT_THAT(mensagens.Texto(), Diz("Conta Contábil = 11. Lançamento ignorado..."));
    EXPECT_THAT(mensagens.Texto(), Diz("sucesso"));

    lote.LimparCDS();
    incluir(1, Luz, Luz, 5);
    incluir(2, 99, Caixa, 5);
    incluir(3, Luz, Caixa, 5);
    lote.cdsLctoGer.AppendRecord({1, 3, 77, 1, Luz, Dia(10), 5});
    // The three problems are the same account on both sides, an unknown account and an unknown
    // centre. They are counted to the end and thrown once, and one entry still joins the four
    // already stored.
    EXPECT_EQ(Recusa([&] { lote.Contabilizar(); }), "Problemas encontrados: 3");
    EXPECT_THAT(mensagens.Texto(), Diz("Débito: 99  Crédito: 11  Valor: 5,00  Msg BD: "));
    EXPECT_EQ(Ler("select count(*) from LCTOCTB"), "5");
}

}
