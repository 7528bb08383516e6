/*
 * Takes the posting process through its stages: numbering, pairing, checks, completion of open
 * accounts, parking in the LCTOTMP tables, writing to LCTOCTB and LCTOGER, and finally a run over
 * several establishments. Tests stage rows in memory, call a stage and compare the texts of
 * datasets or tables. The process remembers parameters, staged rows and what it has already
 * replaced, so the order of Executar, Refresh, LimparLcto and GravarLctoDB is part of what is
 * tested. PostingRun adds an outer process that creates the inner one by class name and gathers
 * its messages under each establishment.
 */
#include "DadosContabiliza.h"
#include "nContabilizacaoDeTeste.h"
#include "nDPContabilizarBase_U.h"
#include "nTransacao.h"
#include "nUtilArquivo.h"
#include <thread>

using Posting = ContabilizacaoDeTeste;

TEST_F(Posting, EntriesAreNumberedWithinTheirOriginAndGeneratorsHaveTheirMarks)
{
    std::vector<int64_t> numeros;
    // Going back to "A" after "B" continues with 4, so the counter belongs to the key and not to
    // the last change of key.
    for (const char *chave : {"A", "A", "A", "B", "B", "A"}) {
        p->Chave = chave;
        numeros.push_back(p->GetSeq());
    }
    EXPECT_THAT(numeros, testing::ElementsAre(1, 2, 3, 1, 2, 4));
    EXPECT_EQ(p->GetOrigemReg(), "T0");
    p->Param("pAnexo") = 7;
    EXPECT_EQ(p->GetOrigemReg(), "A7");
    // pAnexo is still 7 here, so this also shows that pComplementar takes precedence.
    p->Param("pComplementar") = 15;
    EXPECT_EQ(p->GetOrigemReg(), "O15");

    DadosContabiliza::TContabiliza folha;
    // The parameters are emptied. While payroll data is attached, Executar keeps company 1; once
    // it is detached, the emptied parameter is read and the company becomes 0.
    p->LimparParamsINI();
    p->DadosFolha = &folha;
    p->Executar();
    EXPECT_EQ(p->CodigoEmpresa, 1);
    p->DadosFolha = nullptr;
    p->Executar();
    EXPECT_EQ(p->CodigoEmpresa, 0);
}

TEST_F(Posting, ANegativeResultGoesToTheOtherSide)
{
    TnClientDataSet &tabela = p->DMControleContabil().cdsTabelaCtb;
    // A debit of -5 on account 10 becomes a credit of 5 on it. A credit of -5 without an account
    // becomes an open debit of 5.
    for (const auto &[natureza, conta, valor] : {std::tuple{ldDebito, Caixa, 5}, {ldDebito, Caixa, -5}, {ldCredito, int64_t(0), -5}}) {
        TnEdicao linha(tabela, TnEdicao::Nova);
        tabela["RegraValorLctoCtb"] = "vlrContabil";
        tabela["NaturLctoCtb"] = natureza;
        linha.Post();
        p->InserirDaTabela(tabela, conta, valor, "NF 7");
    }
    EXPECT_EQ(Linhas(), "10 - 5, - 10 5, - - 5");
    // With a known account both sides are fixed and nothing is asked. In the last row only the
    // credit is fixed, and Informar is 1 because the debit account is wanted.
    EXPECT_EQ(Linhas("ContaCtbDebFixo;ContaCtbCredFixo;Informar"), "1 1 0, 1 1 0, 0 1 1");
}

TEST_F(Posting, ASingleSidedRowJoinsItsOnlyPartner)
{
    struct TnLinha {
        int64_t Debito, Credito;
        const char *Complemento = "NF 7";
        double Valor = 5;
    };
    // Rows join when amount and complement agree and the match is unambiguous: two debits facing
    // one credit stay as they are, and so do 5 and 5.01. Case is ignored, and a bar in the earlier
    // row's complement may be absent from the later one, but not the reverse. An account avoids
    // meeting itself if it can: debit 10 passes over credit 10 and takes 30, which leaves credit
    // 10 for debit 20.
    const std::pair<std::vector<TnLinha>, const char *> casos[] = {
        {{{10, 0}, {0, 20}}, "10 20"},
        {{{0, 20}, {10, 0}, {0, 20}, {10, 0}}, "10 20, 10 20"},
        {{{10, 0}, {10, 0}, {0, 20}}, "10 -, 10 -, - 20"},
        {{{10, 0}, {0, 20, "NF 7", 5.01}}, "10 -, - 20"},
        {{{10, 0, "nf|7"}, {0, 20, "NF|7"}}, "10 20"},
        {{{10, 0, "NF|7"}, {0, 20, "NF7"}}, "10 20"},
        {{{10, 0, "NF7"}, {0, 20, "NF|7"}}, "10 -, - 20"},
        {{{10, 0}, {0, 10}, {20, 0}, {0, 30}}, "10 30, 20 10"},
        {{{10, 0}, {0, 10}}, "10 10"},                                             // and nothing is posted
        {{{10, 0, "", 8}, {0, 20}, {20, 0}, {0, 30, "", 8}}, "10 30, - 20, 20 -"}, // a supplier who is paid on sight
        {{{10, 20}, {0, 0}}, "10 20"},
        {{{10, 20}, {10, 20}}, "10 20, 10 20"},
    };
    for (const auto &[linhas, esperado] : casos) {
        p->LimparLcto();
        for (const TnLinha &linha : linhas)
            p->Lancar(linha.Debito, linha.Credito, linha.Valor, linha.Complemento);
        p->AgruparLcto();
        EXPECT_EQ(Linhas("ContaCtbDeb;ContaCtbCred"), esperado);
    }
}

TEST_F(Posting, PairingTakesSplitsAndLocksAlongAndMayKeepToTheEstablishment)
{
    p->Lancar(Caixa, 0, 5);
    p->CodigoEstab = 2;
    // Built after CodigoEstab changed, so the credit belongs to establishment 2 while the debit
    // stays in 1.
    TnRecLctoCtb credito = p->Linha(0, Aluguel, 5);
    credito.ContaCtbCredFixo = 1;
    p->InserirLcto(credito);
    p->Ratear(ldCredito, 7, 5);
    // With this set the two rows stay apart. Without it they become row 1, and both the split of
    // row 2 and the mark on its credit account have to move along.
    p->ConsideraEstabAoAgrupar = true;
    p->AgruparLcto();
    EXPECT_EQ(Partes(), "2 -1 7 5");
    p->ConsideraEstabAoAgrupar = false;
    p->AgruparLcto();
    EXPECT_EQ(Linhas("Seq;ContaCtbDeb;ContaCtbCred;ContaCtbCredFixo"), "1 10 30 1");
    EXPECT_EQ(Partes(), "1 -1 7 5");
}

TEST_F(Posting, ChecksNameWhatIsWrong)
{
    p->Lancar(Caixa, Banco, 100);
    EXPECT_TRUE(p->ChecarContasContabeis() && p->ChecarHistoricoCtb() && p->ChecarDiferencaLcto());
    TnRecLctoCtb linha = p->Linha(0, Ativo, 50);
    linha.CodigoHistCtb = 6;
    p->InserirLcto(linha);
    p->Lancar(99, 0, 20);
    EXPECT_FALSE(p->ChecarContasContabeis());
    // The heading account 1 is named, not the unknown 99 that was added after it.
    EXPECT_EQ(p->Erro, "Empresa:1 Conta Crédito:1");
    EXPECT_FALSE(p->ChecarHistoricoCtb());
    EXPECT_FALSE(p->ChecarDiferencaLcto());
    // Debits of 100 and 20 less credits of 100 and 50 give -30.
    EXPECT_EQ(p->ValorDiferenca, -30);

    // The second message under the same key is dropped. A key one character shorter counts as
    // another, so the whole key is compared.
    p->RegistrarErro(QString(30, 'X'), "primeiro");
    p->RegistrarErro(QString(30, 'X'), "segundo");
    p->RegistrarErro(QString(29, 'X'), "outro");
    EXPECT_EQ(Texto(CriarDM<TnDMClientDataSet>("TnTstDMErro")->nClientDataSet, "Message"), "primeiro, outro");
}

TEST_F(Posting, GivenAccountsCompleteTheRowsWithoutAskingAnybody)
{
    // Records the questions put to the person; the last line of the test requires that there were
    // none.
    TnRespostas pessoa;
    RatearConta(Aluguel, {{5, 100}});
    p->Lancar(Caixa, 0, 100);
    p->Contabilizar = false;
    p->ExibirLcto(true);
    EXPECT_TRUE(p->Contabilizar);

    p->Param("pContaCtbCredInformar") = Aluguel;
    // The account is read from the parameter only when the process runs, so setting it is not
    // enough.
    p->Executar();
    p->Pedir(ldCredito, 60);
    p->Pedir(ldCredito, 40);
    EXPECT_TRUE(p->InformarLcto);
    p->ExibirLcto(true);
    EXPECT_EQ(Linhas(), "10 - 100, - 30 60, - 30 40");
    // All of each row goes to centre 5, as the 100 percent set for Aluguel demands.
    EXPECT_EQ(Partes(), "3 -1 5 40, 2 -1 5 60");

    // A row without a value takes the difference, and is the last one touched.
    p->LimparLcto();
    p->Lancar(Caixa, 0, 100);
    p->Pedir(ldCredito, 60);
    p->Pedir(ldCredito, 0);
    p->ExibirLcto(true);
    // The difference is the full 100 and not 40, since the row of 60 still has no account and does
    // not count.
    EXPECT_EQ(Linhas(), "10 - 100, - - 60, - 30 100");
    EXPECT_FALSE(p->DMLcto().nClientDataSet.Filtered());

    // Ativo is a heading account and is refused. The failed display must leave no open edit behind
    // and must not allow the posting to go on.
    p->Param("pContaCtbCredInformar") = Ativo;
    p->Executar();
    EXPECT_THAT(Falha([&] { p->ExibirLcto(true); }), HasSubstr("Conta contábil do crédito inválida!"));
    EXPECT_FALSE(p->Contabilizar || p->DMLcto().ForcarValidacaoConta || p->DMLcto().nClientDataSet.Editando());
    EXPECT_THAT(pessoa.Perguntas, testing::IsEmpty());
}

// ---- work tables

TEST_F(Posting, ParkedRowsBelongToTheirGeneratorAndComeBackWithTheirSplits)
{
    p->Param("pAnexo") = 7;
    for (int i = 0; i < 3; ++i)
        p->Lancar(Banco, 0, 1);
    p->GravarTemp();
    p->LimparLcto();
    // The mark goes back to T0, so the three rows parked under A7 are not offered to this
    // generator.
    p->Param("pAnexo") = 0;
    EXPECT_FALSE(p->CarregarTemp());
    p->Lancar(Aluguel, 0, 8);
    p->Ratear(ldDebito, 5, 8);
    p->CodigoEstab = 2;
    p->Lancar(0, Caixa, 8);
    p->GravarTemp();
    // Parking a second time replaces the generator's own rows instead of doubling them, and
    // numbers them behind the three of A7.
    p->GravarTemp();
    EXPECT_EQ(Tabela("LCTOTMPCTB", "SEQ;ORIGEMREG;CONTACTBDEB"), "1 A7 20, 2 A7 20, 3 A7 20, 4 T0 30, 5 T0 -");

    p->LimparLcto();
    p->CodigoEstab = 1;
    EXPECT_TRUE(p->CarregarTemp());
    // The rows keep their parked numbers 4 and 5, and the second one keeps establishment 2 and
    // names 1 as where it came from.
    EXPECT_EQ(Linhas("Seq;CodigoEstab;CodigoEstabOri;ContaCtbDeb;Informar;NumeroDcto"), "4 1 - 30 0 T0, 5 2 1 - 0 T0");
    EXPECT_EQ(Partes(), "4 1 5 8");
}

TEST_F(Posting, ParkingGivesUpBehindTooManyRowsOfOthers)
{
    for (int i = 0; i < 11; ++i)
        p->Lancar(Banco, 0, 1);
    p->GravarTemp();
    p->Param("pAnexo") = 7;
    // The same eleven rows, now marked A7, would have to be numbered behind the eleven of T0.
    // Three foreign rows were passed in the test above; eleven make the save fail and stay
    // untouched.
    EXPECT_THAT(Falha([&] { p->GravarTemp(); }), HasSubstr("LCTOTMPCTB e LCTOTMPGER).\r\nImpossível gravar todos"));
    EXPECT_EQ(Valor("select count(*) from LCTOTMPCTB"), 11);
}

TEST_F(Posting, WhatThePersonTypedIsOfferedAgain)
{
    double total = 100;
    // Captures total by reference, so the later change to 80 shows up when the rows are generated
    // again.
    p->Gerar = [&] {
        p->Lancar(Caixa, 0, total);
        p->Pedir(ldCredito, 0);
    };
    const auto digitar = [&] {
        const nDMDigitacaoCtb::TnImportando importando(p->DMLcto());
        const auto &lcto = p->DMLcto().Lcto;
        TnEdicao edicao(p->DMLcto().nClientDataSet);
        lcto.ContaCtbCred.Field() = Aluguel;
        lcto.ValorLctoCtb.Field() = 60;
        // This mark makes the row count as typed; without it GuardarDigitados stores nothing, as
        // the check before has shown.
        lcto.OrigemDado.Field() = int(odDigitado);
        edicao.Post();
    };
    p->GerarERetomar();
    p->GuardarDigitados();
    EXPECT_EQ(Valor("select count(*) from LCTOTMPCTB"), 0); // nothing was typed
    digitar();
    p->Ratear(ldCredito, 7, 60);
    p->GuardarDigitados();
    p->LimparLcto();
    total = 80; // the document was changed meanwhile
    p->GerarERetomar();
    // The generated debit follows the document and is now 80, while the typed 60 comes back with
    // its account and split, still marked for informing.
    EXPECT_EQ(Linhas("ContaCtbDeb;ContaCtbCred;ValorLctoCtb;Informar"), "10 - 80 0, - 30 60 1");
    // Drops the row number, a single digit here, which does not matter for this check.
    EXPECT_EQ(Partes().substr(1), " -1 7 60");
    EXPECT_EQ(Valor("select count(*) from LCTOTMPCTB"), 0);
    p->GuardarDigitados(); // it is left unfinished once more
    EXPECT_EQ(Valor("select count(*) from LCTOTMPCTB"), 2);
}

// ---- writing

TEST_F(Posting, EntriesAreWrittenWithTheirSplitsAndLoadedAgain)
{
    std::vector<int64_t> chaves;
    p->Refresh();
    p->OnGravarRelacLctoCtb = [&](int64_t chave) { chaves.push_back(chave); };
    p->NumeroDcto = "77";
    p->Lote = 4;
    p->Lancar(Aluguel, 0, 10);
    p->Ratear(ldDebito, 5, 4);
    p->Ratear(ldDebito, 5, 6);
    p->Ratear(ldCredito, 7, 10); // the entry has no such side
    // A row without accounts and value is not written and uses up no key, so the next entry gets
    // key 2.
    p->Lancar(0, 0, 0);
    p->Lancar(0, Caixa, 10);
    EXPECT_FALSE(p->ChecarLctoBD());
    p->GravarLctoDB();
    EXPECT_TRUE(p->ChecarLctoBD());
    EXPECT_THAT(chaves, testing::ElementsAre(1, 2));
    // Two entries are written, but all three rows are counted, and so are all three splits as they
    // were entered, before the two for centre 5 merge into 10.
    EXPECT_EQ(std::tie(p->QtdeLctosGravados, p->QuantidadeRegistros, p->QuantidadeRegGer), std::tuple(2, 3, 3));
    EXPECT_EQ(Tabela("LCTOCTB", "CHAVELCTOCTB;CONTACTBDEB;CONTACTBCRED;LCTOCONCILDEB;LCTOCONCILCRED;NUMERODCTO;CODIGOLOTECTB;TRANSCTB"),
              "1 30 - 1 0 77 4 -, 2 - 10 0 1 77 4 -");
    EXPECT_EQ(Tabela("LCTOGER", "CHAVELCTOCTB;CONTACTB;CODIGOCENTROCUSTO;VALORLCTOGER;DATALCTOCTB"), "1 30 5 10 10/02/2024");

    p->LimparLcto();
    EXPECT_TRUE(p->CarregarLctoDB());
    // Loaded rows are numbered afresh without a gap for the empty row, and carry 2 in Informar.
    EXPECT_EQ(Linhas("Seq;ContaCtbDeb;Informar;NumeroDcto"), "1 30 2 77, 2 - 2 77");
    EXPECT_EQ(Partes(), "1 1 5 10");
}

TEST_F(Posting, PostingAgainReplacesButAnotherGeneratorOrATaxAdds)
{
    const auto postar = [&](double valor) {
        p->Executar();
        p->LimparLcto();
        p->Lancar(Caixa, Banco, valor);
        p->GravarLctoDB();
        return Tabela("LCTOCTB", "VALORLCTOCTB");
    };
    p->Chave = "ME2";
    postar(9);
    p->Chave = "ME1";
    postar(1);
    // Same origin, generator and establishment: the 2 takes the place of the 1, and the 9 of ME2
    // stays.
    EXPECT_EQ(postar(2), "2, 9");
    p->Param("pAnexo") = 7;
    EXPECT_EQ(postar(3), "2, 3, 9");
    p->Refresh();
    // A tax adds to what the generator has already written, so the 3 stays beside the 4.
    p->Imposto = true;
    EXPECT_EQ(postar(4), "2, 3, 4, 9");
    p->Imposto = false;
    p->Param("pCodigoEstab") = 2;
    EXPECT_EQ(postar(5), "2, 3, 4, 5, 9");

    p->Refresh();
    p->LimparLcto();
    // An empty row writes nothing, yet the earlier posting of this origin, generator and
    // establishment, the 5, is still removed.
    p->Lancar(0, 0, 0);
    p->GravarLctoDB();
    EXPECT_EQ(Tabela("LCTOCTB", "VALORLCTOCTB"), "2, 3, 4, 9");
}

TEST_F(Posting, AfterARollbackTheEarlierEntriesAreDeletedAgain)
{
    const auto gravar = [&](int64_t credito, double valor) {
        p->LimparLcto();
        p->Lancar(Caixa, credito, valor);
        return Falha([&] { p->GravarLctoDB(); });
    };
    gravar(Banco, 1);
    p->Refresh();
    EXPECT_EQ(gravar(Caixa, 2), "Contabilização: A conta para débito deve ser diferente da conta de crédito!");
    p->Individual = true;
    EXPECT_THAT(gravar(Banco, 0), HasSubstr("LCTOCTB e LCTOGER).\r\nContabilização: O valor do lançamento deve ser maior que zero!"));
    // The failed attempts had to replace the 1, so their rollback must bring it back.
    EXPECT_EQ(Tabela("LCTOCTB", "VALORLCTOCTB"), "1");
    {
        // Never committed, so the end of the block undoes both the 3 and the deletion of the 1.
        const TnTransacao doChamador;
        EXPECT_EQ(gravar(Banco, 3), "");
    }
    // The process must not trust its memory that the 1 was already deleted, or it would remain
    // beside the 4.
    gravar(Banco, 4);
    EXPECT_EQ(Tabela("LCTOCTB", "VALORLCTOCTB"), "4");
}

TEST_F(Posting, EarlierEntriesOfAClosedYearStayAndReconciledOnesAreNamed)
{
    p->Lancar(Caixa, Banco, 5);
    p->GravarLctoDB();
    // The staged row survives GravarLctoDB, so after Refresh the same row is posted again over the
    // altered entry.
    const auto denovo = [&](const char *mudanca) {
        Executar(QString("update LCTOCTB set ") + mudanca);
        p->Refresh();
        return Falha([&] { p->GravarLctoDB(); });
    };
    // One day before the fiscal year begins; the refusal must come without deleting the earlier
    // entry.
    EXPECT_THAT(denovo("DATALCTOCTB = '2023-12-31'"), HasSubstr("O lançamento anterior, de 31/12/2023, está fora do exercício"));
    EXPECT_EQ(Tabela("LCTOCTB", "CHAVELCTOCTB"), "1");
    EXPECT_EQ(denovo("DATALCTOCTB = '2024-02-10', LCTOCONCILCRED = '2'"), "");
    EXPECT_THAT(p->Mensagens.Texto().toStdString(), HasSubstr("concilie-os de novo: lançamentos 1."));
    EXPECT_EQ(Valor("select count(*) from LCTOCTB"), 1);
}

TEST_F(Posting, AFailureNeverLeavesHalfAnOrigin)
{
    const auto lancar = [&](const char *origem, int64_t estab, int quantos, int64_t credito = Banco) {
        p->Chave = origem;
        p->CodigoEstab = estab;
        for (int i = 0; i < quantos; ++i)
            p->Lancar(Caixa, credito, 1);
    };
    lancar("A", 1, 120);
    lancar("B", 1, 110);
    lancar("C", 1, 1);
    // Account 99 is not in the chart, so the database refuses this row. It belongs to B but comes
    // after C and in another establishment.
    lancar("B", 2, 1, 99);
    p->Imposto = true;
    EXPECT_THROW(p->GravarLctoDB(), EDatabaseError);
    // As a tax, the whole posting succeeds or fails together, so even the 120 entries of A are
    // gone.
    EXPECT_EQ(Valor("select count(*) from LCTOCTB"), 0);
    p->Imposto = false;
    {
        // Inside a caller's transaction nothing may be committed for A either, since the outcome
        // belongs to the caller.
        const TnTransacao doChamador;
        EXPECT_THROW(p->GravarLctoDB(), EDatabaseError);
    }
    EXPECT_EQ(Valor("select count(*) from LCTOCTB"), 0);
    EXPECT_THROW(p->GravarLctoDB(), EDatabaseError);
    // On its own the process keeps each finished origin: 120 entries with "A" as the highest key.
    // B vanishes whole, its 110 good rows included.
    EXPECT_EQ(Valor("select count(*) || max(CHAVEORIGEM) from LCTOCTB"), "120A");
    EXPECT_EQ(p->QtdeLctosGravados, 120);
    EXPECT_EQ(Texto(CriarDM<TnDMClientDataSet>("TnTstDMErro")->nClientDataSet, "ChaveOrigem"), "B");
}

// Debits 20 and credits 10, the reverse of the rows the tests stage, and goes past the process as
// another station's entry would.
constexpr char OutroLcto[] = "insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, CONTACTBDEB, CONTACTBCRED, "
                             "VALORLCTOCTB, DATAHORALCTOCTB) values (1, :CHAVE, 1, '2024-02-10', 20, 10, 1, current_timestamp)";

TEST_F(Posting, AKeyThatSomebodyTookIsPassedBy)
{
    p->Lancar(Caixa, Banco, 5);
    p->Lancar(Caixa, Banco, 6);
    // Key 2 is taken right after key 1 was written, so the second row has to move on to 3.
    p->OnGravarRelacLctoCtb = [](int64_t chave) {
        if (chave == 1)
            Executar(OutroLcto, {2});
    };
    p->GravarLctoDB();
    EXPECT_EQ(Tabela("LCTOCTB", "CHAVELCTOCTB;VALORLCTOCTB"), "1 5, 2 1, 3 6");
}

TEST_F(Posting, AStationThatPostsTheOtherWayRoundGetsInBetweenTwoOrigins)
{
    constexpr int Total = 2500, Vezes = 10;
    // A second connection is needed because transactions only compete when they are separate.
    TnDMConexao outra;
    outra.Conectar(nDMConexao.Config());
    int64_t vistos = Total;
    // A busy machine may wake the station too late for the moment that a run leaves it: then it waits for the next one.
    for (int vez = 0; vistos == Total && vez < Vezes; ++vez) {
        p->LimparLcto();
        for (int i = vez * Total; i < (vez + 1) * Total; ++i) {
            // Ten rows for each origin, with new keys in each round, so nothing written earlier is
            // replaced.
            p->Chave = QString::number(i / 10);
            p->InserirLcto(p->Linha(Caixa, Banco, 1));
        }
        std::jthread estacao;
        p->OnGravarRelacLctoCtb = [&](int64_t) {
            // The callback comes for each entry, but the station may start only once in a round.
            if (!estacao.joinable())
                estacao = std::jthread([&] {
                    // The negative key is unique to the round and stays out of the count of
                    // positive keys. Subtracting the earlier rounds leaves what the station sees
                    // of the current one.
                    EXPECT_NO_THROW({
                        TnTransacao transacao(outra);
                        outra.ExecutarSQLDireto(OutroLcto, {-1 - vez});
                        vistos = PegarQtdRegistro("LCTOCTB", "CHAVELCTOCTB > 0", {}, outra) - vez * Total;
                        transacao.Commit();
                    });
                });
        };
        p->GravarLctoDB();
        // Must come before vistos and the table are read, as the station writes both.
        estacao.join();
        EXPECT_EQ(Valor("select count(*) from LCTOCTB"), (vez + 1) * (Total + 1));
    }
    // A multiple of ten means that the station saw whole origins only; a value between 0 and Total
    // means that it got in during the run and not after it.
    EXPECT_TRUE(vistos > 0 && vistos < Total && vistos % 10 == 0) << vistos;
}

// ---- over the establishments

namespace {

struct TnTstDPContabilizar : nDPContabilizarBase_U::TnDPContabilizarBase {
    // 0 matches no establishment, so by default none is refused.
    int64_t Bloqueado = 0;
    int Depois = 0, Limpezas = 0;
    QString GetClassDPContabilizacao() override { return "TnTstDPContabiliza"; }
    QString GetClassDMCtb() override { return "TnTstDMLctoCtb"; }
    QString GetClassDMGer() override { return "TnTstDMLctoGer"; }
    nDMControleEstab_U::TnDMControleEstab *GetControleEstab() override { return &nFisDMControleEstab_U::ControleEstab(); }
    bool ValidarPeriodoContabilizado() override { return CodigoEstab != Bloqueado; }
    void DepoisContabilizar() override { ++Depois; }
    void LimparLctoContabilizacao() override { ++Limpezas; }
};

class PostingRun : public ContabilizacaoDeTeste {
protected:
    void SetUp() override
    {
        ContabilizacaoDeTeste::SetUp();
        Registrar<TnTstDPContabilizar>("TnTstDPContabilizar",
                                       Parametros("pCodigoEmpresa;pCodigoEstab;pTipoContabilizar;pArquivo;pOrigem;pContabilizar"));
        run = CriarDM<TnTstDPContabilizar>("TnTstDPContabilizar");
        run->Param("pCodigoEmpresa") = 1;
        run->DataInicial = EncodeDate(2024, 2, 1);
        // The hour on the last day must not push the period beyond a fiscal year that ends on that
        // date.
        run->DataFinal = EncodeDateTime(2024, 12, 31, 23, 0, 0);
        TnTstDPContabiliza::Trabalho = [](TnTstDPContabiliza &interno) {
            interno.Lancar(Aluguel, 0, 1234.5, "NF \"7\"");
            interno.Ratear(ldDebito, 5, 1234.5);
            interno.Msg(ntMsgAviso, "Do interno");
            // When the inner process may write, it stores its rows, clears them and hands the
            // count back through the parameter. Otherwise the rows stay staged for the export.
            if (interno.GravarLctoCtb) {
                interno.GravarLctoDB();
                interno.LimparLcto();
                interno.Param("pQtdeLctosGravados") = interno.QtdeLctosGravados;
            }
        };
    }
    std::string Sob(size_t estab) const
    {
        QStringList textos;
        // Uses the establishment number as a position, which holds only for runs that cover
        // establishments 1 and 2 in order.
        for (const auto &mensagem : run->Mensagens.Itens().at(estab - 1)->Itens)
            textos << mensagem->Texto;
        return textos.join('|').toStdString();
    }
    TnTstDPContabilizar *run = nullptr;
};

}

TEST_F(PostingRun, ARefusedEstablishmentGetsNoConfirmationAndTheOthersGoOn)
{
    // Only establishment 2 is set to post, so establishment 1 gets an explanation instead of
    // entries.
    Executar("insert into CFGESTABFIS (CODIGOEMPRESA, CODIGOESTAB, CONTABILIZA) values (1, 2, 1)");
    run->Param("pTipoContabilizar") = 2;
    run->Bloqueado = 2;
    run->Executar();
    EXPECT_TRUE(run->Mensagens.Texto().startsWith("Processo cancelado pelo usuário"));
    run->Bloqueado = 0;
    run->Executar();
    EXPECT_EQ(Sob(1), "O módulo da Contabilidade não está disponível ou esta filial não utiliza contabilização.");
    EXPECT_EQ(Sob(2), "Do interno|Contabilização efetuada com sucesso|Lançamentos contábeis gerados:  1");
    EXPECT_EQ(Tabela("LCTOCTB", "CODIGOESTAB;LCTOCONCILDEB"), "2 1");

    // Lets establishment 1 take part despite its lack of configuration. The exception is then
    // reported under the establishment and does not end the run.
    run->PermitirIntegracaoSempre = true;
    TnTstDPContabiliza::Trabalho = [](auto &) { throw Exception("Falhou"); };
    run->Executar();
    EXPECT_EQ(Sob(1), "Falhou");
    EXPECT_EQ(run->Depois, 3);
    // One day before the fiscal year, which is enough for the period to be refused.
    run->DataInicial = EncodeDate(2023, 12, 31);
    run->Executar();
    EXPECT_THAT(Sob(2), HasSubstr("O período selecionado está fora do exercício social da empresa/filial. Para abrir"));

    run->Param("pCodigoEstab") = "7..9";
    run->Executar();
    EXPECT_EQ(run->Mensagens.Texto().trimmed(), "Nenhuma Empresa/Filial encontrada.");
    // Five runs up to here, and as many clearings expected.
    EXPECT_EQ(run->Limpezas, 5);
    run->Param("pCodigoEmpresa") = "x";
    EXPECT_EQ(Falha([&] { run->Executar(); }), "pCodigoEmpresa: Código da empresa inválido.");
}

TEST_F(PostingRun, TheExportHasEachEstablishmentOnce)
{
    const QTemporaryDir pasta;
    // Given without an extension; the export adds ".txt".
    run->Param("pArquivo") = pasta.filePath("fevereiro");
    run->Executar();
    // The absent credit is written as 0 and the date as day, month and year. Each split follows
    // its entry on an "XX" line with side, centre and amount.
    EXPECT_EQ(LerArquivo(pasta.filePath("fevereiro.txt")).toStdString(),
              "1, 10022024, 30, 0, 1234.50, 5, \"NF \"7\"\"\r\nXX; D, 5, 1234.50\r\n"
              "2, 10022024, 30, 0, 1234.50, 5, \"NF \"7\"\"\r\nXX; D, 5, 1234.50\r\n");
    EXPECT_EQ(Sob(2), "Do interno|Lançamentos contábeis gerados: 1");

    run->SomentePartidasMensais = true;
    run->Param("pOrigem") = "1";
    run->Param("pCodigoEstab") = "2";
    run->Executar();
    // Monthly entries move from 10 February to the last day of the month, the 29th in 2024.
    // pOrigem adds the origin key as a last column, and the earlier file is overwritten, so the
    // text now begins with establishment 2.
    EXPECT_TRUE(LerArquivo(pasta.filePath("fevereiro.txt")).startsWith("2, 29022024, 30, 0, 1234.50, 5, \"NF \"7\"\", \"ME1\"\r\n"));
    EXPECT_EQ(Valor("select count(*) from LCTOCTB"), 0);

    run->Param("pContabilizar") = "Entradas;Saidas";
    // Options are compared as whole names without regard to case, so "Saida" does not match
    // "Saidas".
    EXPECT_TRUE(run->VerificarOpcao("SAIDAS"));
    EXPECT_FALSE(run->VerificarOpcao("Saida"));
}
