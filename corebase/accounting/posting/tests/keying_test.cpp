/*
 * Tests how a person completes accounting entries and splits them among cost centres, first with
 * scripted windows and then with real ones. In the scripted tests TnPessoa runs one queued step
 * for each window that opens, so the steps must stand in the order of the windows. Rows are added
 * through p, changed through ctb and ger, and compared as text that is read back from the modules
 * or the database. KeyingWindow replaces the steps with key events, which a timer sends once the
 * expected window is active.
 */
#include "nContabilizacaoDeTeste.h"
#include "nContasPessoa.h"
#include "nFrmVisual.h"
#include "nProjeto.h"
#include <QApplication>
#include <QPointer>
#include <QTest>
#include <QTimer>

namespace {

/// Does the next of its steps in each window that opens.
struct TnPessoa : TnRespostas {
    using TnRespostas::TnRespostas;
    // A window that opens when no step is left raises, so an unexpected one fails the test.
    std::deque<std::function<void()>> Passos;
    bool ShowModal(TnDM &modulo) override
    {
        bool fechou = false;
        modulo.Form()->AoFechar = [&] { fechou = true; };
        if (Passos.empty())
            throw Exception("Janela inesperada: " + modulo.Caption());
        // Taken out of the queue before it runs, because a step may open a further window, which
        // then needs the step after it.
        const auto passo = std::move(Passos.front());
        Passos.pop_front();
        passo();
        return fechou;
    }
};

class Keying : public ContabilizacaoDeTeste {
protected:
    void SetUp() override
    {
        ContabilizacaoDeTeste::SetUp();
        Registrar<TnDMClientDataSet>("TnCtbDCPlanoEspec", "CommandText = 'select t_t.* from PLANOESPEC t_t'");
        Registrar<TnDMClientDataSet>("TnCtbDCCentroCusto", "CommandText = 'select t_t.* from CENTROCUSTO t_t'");
        ctb = &p->DMLcto();
        ger = &p->DMLctoGer();
    }
    /// Types the values and posts; answers the refusal.
    static std::string Gravar(TnDMClientDataSet *modulo, const std::map<QString, QString> &valores)
    {
        // Falha gives the text of the exception, and an empty text when the row was accepted.
        return Falha([&] {
            modulo->nClientDataSet.Edit();
            // The map goes by field name, not by the order in the call: ContaCtbCred is typed
            // before ContaCtbDeb, and both before ValorLctoCtb.
            for (const auto &[campo, texto] : valores)
                modulo->Campo(campo).SetText(texto);
            modulo->nClientDataSet.Post();
        });
    }
    /// The person does this in the form of the rows to be informed.
    bool Completar(std::function<void()> passo)
    {
        // Put in front, since the entries' window opens first; steps already queued are for the
        // windows opened from it.
        pessoa.Passos.push_front(std::move(passo));
        p->ExibirLcto(true);
        // A step left over means that a window the test counted on never opened.
        EXPECT_THAT(pessoa.Passos, testing::IsEmpty());
        return p->Contabilizar;
    }
    bool Fechar(TnDM *modulo, const char *resposta)
    {
        // Queues a single answer; the form may close if its close query raises nothing.
        pessoa.Fila = {resposta};
        return Falha(modulo->Form()->OnCloseQuery).empty();
    }
    void Clicar(const char *botao) { ctb->Form()->FindAction(botao)->Execute(); }

    TnPessoa pessoa;
    TnDMLctoCtb *ctb = nullptr;
    TnDMLctoGer *ger = nullptr;
};

}

TEST_F(Keying, ARowIsRefusedOnTheFieldThatIsWrong)
{
    p->Pedir(ldCredito, 0);
    EXPECT_FALSE(Completar([&] {
        // Each case types all three fields again, so none depends on what the one before left,
        // except where a refusal comes while typing.
        const std::array<const char *, 4> casos[] = {
            {"", "", "0", "ValorLctoCtb: O valor do lançamento contábil deve ser maior que zero.\r\nVerifique"},
            {"0", "000", "5", "ContaCtbDeb: Conta para débito e crédito inválida."},
            {"10", "cx", "5", "ContaCtbDeb: A conta para débito deve ser diferente"},
            {"99", "", "5", "ContaCtbDeb: Conta contábil do débito inválida!\n\rA conta"},
            {"10", "1", "5", "ContaCtbCred: Conta contábil do crédito inválida!"},
            {"10", "nada", "5", "ContaCtbCred: Não existe conta com este apelido!"},
        };
        for (const auto &[debito, credito, valor, recusa] : casos)
            EXPECT_THAT(Gravar(ctb, {{"ContaCtbDeb", debito}, {"ContaCtbCred", credito}, {"ValorLctoCtb", valor}}),
                        testing::StartsWith(recusa));
        // The unknown nickname was refused as it was typed, so the field still has the 1 of the
        // case before.
        EXPECT_EQ(ctb->Lcto.ContaCtbCred.AsInteger(), 1);
        ctb->Campo("ContaCtbCred").SetText("aurora");
        EXPECT_EQ(ctb->Lcto.ContaCtbCred.AsInteger(), Banco);
        // The row is still being edited, which is why the form won't close and Completar answers
        // false.
        EXPECT_EQ(Falha(ctb->Form()->OnCloseQuery), "É necessário gravar ou cancelar o registro antes de sair.");
    }));
    // The row is as it was requested: none of the refused values got into it.
    EXPECT_EQ(Linhas(), "- - 0");
}

TEST_F(Keying, WhatTheSidesStillLackGetsARowOfItsOwn)
{
    p->Lancar(Caixa, 0, 100);
    // The three requests add up to 80 against a debit of 100, which leaves 20 to be accounted for.
    p->Pedir(ldCredito, 30);
    p->Pedir(ldCredito, 40);
    p->Pedir(ldCredito, 10);
    ctb->ValorLcto = 100;
    EXPECT_TRUE(Completar([&] {
        EXPECT_FALSE(ctb->EdEnabledField("ContaCtbDeb"));
        // The values are met in turn without moving the cursor by hand, so posting one row has to
        // lead to the next.
        for (const double valor : {30, 40, 10}) {
            EXPECT_EQ(ctb->Lcto.ValorLctoCtb.AsFloat(), valor);
            EXPECT_EQ(Gravar(ctb, {{"ContaCtbCred", "20"}}), "");
        }
        // After the last request a new row is open by itself, for the 20 still lacking on the
        // credit side.
        ASSERT_EQ(ctb->nClientDataSet.State(), dsInsert);
        EXPECT_EQ(Texto(ctb->cdsTotais, "VALORLCTO;VALORLCTODEB;VALORLCTOCRED;DIFEDEBCRED"), "100 100 80 20");
        EXPECT_TRUE(ctb->EdEnabledField("ContaCtbCred") && !ctb->EdEnabledField("ContaCtbDeb") && !ctb->EdEnabledField("CodigoHistCtb"));
        ctb->Campo("ContaCtbCred").SetText("20");
        ctb->nClientDataSetValorLctoCtbDefIntEnter();
        EXPECT_EQ(ctb->Campo("ComplHist").Text(), "Compra conforme NF 7");
        // Nothing is typed here: the row must already have its value of 20, as the rows below
        // confirm.
        EXPECT_EQ(Gravar(ctb, {}), "");
    }));
    EXPECT_EQ(Linhas("Seq;ContaCtbDeb;ContaCtbCred;ValorLctoCtb;OrigemDado"),
              "1 10 - 100 0, 2 - 20 30 2, 3 - 20 40 2, 4 - 20 10 2, 5 - 20 20 2");
    EXPECT_THAT(pessoa.Perguntas, testing::IsEmpty());
}

TEST_F(Keying, LeavingAndDeletingAsk)
{
    p->Pedir(ldCredito, 30);
    ctb->ValorLcto = 30;
    EXPECT_TRUE(Completar([&] {
        // A "Não" keeps the form open and a "Sim" lets it close, with one question for each
        // attempt.
        EXPECT_FALSE(Fechar(ctb, "Não"));
        EXPECT_TRUE(Fechar(ctb, "Sim"));
    }));
    EXPECT_TRUE(pessoa.Perguntas.size() == 2 && pessoa.Perguntas[1].startsWith("Existem lançamentos incompletos"));
    p->Pedir(ldCredito, 30);
    EXPECT_FALSE(Completar([&] {
        // The first deletion is declined and aborts; the second is confirmed.
        pessoa.Fila = {"Não", "Sim"};
        EXPECT_THROW(Clicar("actExcluir"), EAbort);
        Clicar("actExcluir");
        // With its row gone the entry falls short of the 30 in ValorLcto, so leaving brings a
        // different question from the one above.
        EXPECT_FALSE(Fechar(ctb, "Não"));
        EXPECT_TRUE(pessoa.Perguntas.last().startsWith("Os valores contábeis lançados são inferiores"));
        EXPECT_FALSE(ctb->nClientDataSet.Filtered());
    }));
    EXPECT_EQ(Linhas(), "");
}

TEST_F(Keying, WhatThePersonIgnoresIsNotWritten)
{
    p->Lancar(Caixa, Banco, 100);
    for (const double valor : {30, 40, 0})
        p->Pedir(ldCredito, valor);
    EXPECT_TRUE(Completar([&] {
        // Only the request for 30 is completed; those for 40 and 0 are left as they are.
        EXPECT_EQ(Gravar(ctb, {{"ContaCtbCred", "20"}}), "");
        EXPECT_TRUE(Fechar(ctb, "Sim"));
    }));
    p->GravarTemp(); // where it may wait
    EXPECT_EQ(Valor("select count(*) from LCTOTMPCTB"), 2);
    p->GravarLctoDB();
    // The table has the entry of 100 and the completed 30, and nothing of the two requests that
    // were ignored.
    EXPECT_EQ(Tabela("LCTOCTB", "CONTACTBDEB;CONTACTBCRED;VALORLCTOCTB"), "- 20 30, 10 20 100");
}

TEST_F(Keying, ButtonsFreeTheFilterAndTheLocks)
{
    p->Lancar(Caixa, 0, 100);
    p->Pedir(ldCredito, 100);
    Completar([&] {
        // A switch: the filter hides the complete row, the first click shows both and the second
        // hides it again.
        Clicar("actLiberarFiltro");
        EXPECT_EQ(ctb->nClientDataSet.RecordCount(), 2);
        Clicar("actLiberarFiltro");
        EXPECT_EQ(ctb->nClientDataSet.RecordCount(), 1);
        // A side can't be split before it has an account.
        EXPECT_EQ(Falha([&] { Clicar("actGerDeb"); }), "É necessário informar a conta de débito!");
        Clicar("actLiberarDigitacao");
        // The debit of a row requested for the credit side is locked until this button frees it.
        EXPECT_TRUE(ctb->EdEnabledField("ContaCtbDeb"));
        ctb->Campo("ContaCtbCred") = Banco;
        EXPECT_THAT(Falha([&] { Clicar("actGerCred"); }), HasSubstr("A conta de crédito não esta configurada"));
    });
    EXPECT_EQ(pessoa.Perguntas.size(), 1);

    Executar("insert into DEFPLANOESPEC (CODIGOEMPRESA, CONTACTB, TIPOCONTA) values (1, 1, 4)");
    Executar("insert into DEFPLANOESPEC (CODIGOEMPRESA, CONTACTB, TIPOCONTA) values (1, 30, 6)");
    ctb->PegarConfigPlano();
    // The list is built again from the configuration, and neither of the two accounts just
    // inserted is in it.
    EXPECT_EQ(Texto(ctb->cdsContasDupla, "CONTACTB"), "10, 20");
}

TEST_F(Keying, ANewPersonsAccountGoesToTheSideThatIsOpen)
{
    struct TnContas : TnDM, IContasPessoa {
        // Keeps the account last checked, positive for ContaCli and negative for ContaFor, so one
        // number tells both the account and the kind. The offsets 1000 and 2000 do the same for
        // the accounts given out.
        int64_t Criada = 0;
        int64_t ContaCli(int64_t, int64_t, int64_t pessoa) override { return 1000 + pessoa; }
        int64_t ContaFor(int64_t, int64_t, int64_t pessoa) override { return 2000 + pessoa; }
        bool ChecarContaCli(int64_t, int64_t, int64_t conta) override { return Criada = conta; }
        bool ChecarContaFor(int64_t, int64_t, int64_t conta) override { return Criada = -conta; }
    };
    // While the registration class is missing, the action raises with its name.
    EXPECT_THAT(Falha([&] { ctb->actCadastrarPessoa(); }), HasSubstr("TnZovDMPessoa"));
    Registrar<TnDMClientDataSet>("TnZovDMPessoa", "[Fields.CodigoPessoa]\nTipo = 'TnIntegerField'");
    Registrar<TnContas>("TnFisDMControlePessoa");
    // The columns are the origin, the requested side or 0 for a row without accounts, whether the
    // person is registered, the accounts expected and the one checked. Person 7 becomes 2007 for
    // "ME1" and 1007 for "DR1". With no side requested these go to debit and credit; a requested
    // side takes the account instead. The cases that check nothing come first, while Criada still
    // has its initial 0.
    const std::tuple<const char *, int, bool, const char *, int64_t> casos[] = {{"ME1", 0, false, "- -", 0},
                                                                                {"XX1", 0, true, "- -", 0},
                                                                                {"ME1", 0, true, "2007 -", -2007},
                                                                                {"DR1", 0, true, "- 1007", 1007},
                                                                                {"ME1", ldCredito, true, "- 2007", -2007},
                                                                                {"DR1", ldDebito, true, "1007 -", 1007}};
    for (const auto &[origem, aberto, cadastra, contas, criada] : casos) {
        p->LimparLcto();
        p->Chave = origem;
        aberto == 0 ? p->Lancar(0, 0, 1) : p->Pedir(aberto, 1);
        pessoa.Passos = {[cadastra] {
            // The step gets no argument, so it looks for the registration window among the open
            // modules.
            const auto cadastro = std::ranges::find(DMsAbertos(), "TnZovDMPessoa", &TnDM::ClassName);
            if (cadastra)
                Gravar(dynamic_cast<TnDMClientDataSet *>(*cadastro), {{"CodigoPessoa", "7"}});
        }};
        ctb->actCadastrarPessoa();
        EXPECT_EQ(Linhas("ContaCtbDeb;ContaCtbCred"), contas);
        EXPECT_EQ(CriarDM<TnContas>("TnFisDMControlePessoa")->Criada, criada);
    }
}

// ---- transactions

TEST_F(Keying, RowsShareATransactionUntilItIsCompleteOrTheDateOrOriginChanges)
{
    OptarPeloSPED();
    const auto lancar = [&](int64_t debito, int64_t credito, int dias = 0, int64_t transacao = 0) {
        TnRecLctoCtb linha = p->Linha(debito, credito, 1);
        // A date counts in days, so this moves the row by that many.
        linha.DataLctoCtb += dias;
        linha.TransCtb = transacao;
        p->InserirLcto(linha);
    };
    lancar(Caixa, Banco, -20); // before the option
    EXPECT_FALSE(ctb->Lcto.TransCtb->Visible);
    lancar(Caixa, Banco);
    lancar(Caixa, 0);
    lancar(0, Banco);
    lancar(Caixa, 0, 1);
    p->Chave = "ME2";
    lancar(Caixa, 0, 1);
    lancar(Caixa, 0, 1, 50);
    lancar(Caixa, Banco, 1);
    lancar(Caixa, 0, 1);
    // From here a change of date no longer starts a transaction: the last row, a day later, stays
    // in 51.
    ctb->CtrlTransacaoManual = true;
    lancar(Caixa, 0, 2);
    // The complete row has 1 to itself and the two halves share 2. The next row opens 3, and the
    // new origin leaves that for 4. The row given 50 is joined by the next one, whose two accounts
    // complete it, so 51 follows.
    EXPECT_EQ(Linhas("TransCtb"), "-, 1, 2, 2, 3, 4, 50, 50, 51, 51");
    EXPECT_TRUE(ctb->Lcto.TransCtb->Visible);

    Executar("insert into LCTOTMPCTB (CODIGOEMPRESA, CHAVEORIGEM, SEQ, CONTACTBDEB, ORIGEMREG) values (1, 'ME2', 1, 10, 'T0')");
    p->LimparLcto();
    ctb->ControleTransacao = std::make_unique<TnControleTransacao>();
    p->CarregarTemp();
    lancar(Caixa, 0, 2);
    // The row put into the work table by SQL names neither a transaction nor an establishment, yet
    // both rows have them in the end.
    EXPECT_EQ(Linhas("TransCtb;CodigoEstab"), "52 1, 51 1");
}

TEST_F(Keying, ATransactionWithADifferenceOrAnotherDateIsAskedAbout)
{
    OptarPeloSPED();
    p->Lancar(Caixa, 0, 100);
    p->Pedir(ldCredito, 100);
    EXPECT_FALSE(Completar([&] {
        EXPECT_FALSE(Fechar(ctb, "Não"));
        EXPECT_TRUE(pessoa.Perguntas.last().startsWith("Atenção, está transação possui diferença"));
        ctb->nClientDataSet.Edit();
        ctb->Lcto.DataLctoCtb = EncodeDate(2024, 2, 11);
        // Both answers are given for the same changed date: "Continuar" keeps transaction 1 and
        // "Criar Nova" moves the row to 2.
        for (const auto &[resposta, transacao] : {std::pair{"Continuar", 1}, {"Criar Nova", 2}}) {
            pessoa.Fila = {resposta};
            ctb->nClientDataSetDataLctoCtbDefIntExit();
            EXPECT_EQ(ctb->Lcto.TransCtb.AsInteger(), transacao);
        }
    }));
}

// ---- splits

TEST_F(Keying, AutomaticSplitsAddUpOrLeaveTheRowToBeInformed)
{
    RatearConta(Aluguel, {{5, 33.33}, {7, 33.33}, {9, 33.34}});
    // These shares reach only 90 percent, so an entry on this account can't be split completely.
    RatearConta(Energia, {{5, 60}, {7, 30}});
    // Each share of 10 rounds to 3.33, together 9.99, and the missing cent goes to the first
    // centre, which gets 3.34.
    p->Lancar(Aluguel, Caixa, 10);
    // Each share of 0.02 rounds to 0.01, together 0.03, so the first centre gives up a cent and
    // ends at 0.
    p->Lancar(0, Aluguel, 0.02);
    EXPECT_FALSE(p->InformarLcto);
    p->Lancar(Energia, Aluguel, 100);
    EXPECT_TRUE(p->InformarLcto);
    // Run once more on rows that have their splits; the list below shows that none is added twice.
    ctb->InserirGerencialAuto();
    TnRecLctoCtb antiga = p->Linha(Aluguel, 0, 10);
    antiga.DataLctoCtb = EncodeDate(2024, 1, 31);
    p->InserirLcto(antiga, true);
    EXPECT_EQ(Partes(),
              "1 1 5 3.34, 1 1 7 3.33, 1 1 9 3.33, 2 -1 5 0, 2 -1 7 0.01, 2 -1 9 0.01, "
              "3 1 5 60, 3 1 7 30, 3 -1 5 33.33, 3 -1 7 33.33, 3 -1 9 33.34");
    EXPECT_EQ(Linhas("Informar"), "0, 0, 1, 0");
}

TEST_F(Keying, SplitsFollowTheValueAndTheAccount)
{
    // These add up to 99.9999 and still count as complete; for 100, the first centre takes the
    // cent that rounding loses.
    RatearConta(Aluguel, {{5, 33.3333}, {7, 33.3333}, {9, 33.3333}});
    RatearConta(Energia, {{9, 100}});
    // A value of zero gives no splits; they appear once the value is typed.
    p->Lancar(Aluguel, Caixa, 0);
    EXPECT_EQ(Partes(), "");
    ctb->ForcarValidacaoConta = true;
    const auto mudar = [&](const char *campo, const char *texto) {
        EXPECT_EQ(Gravar(ctb, {{campo, texto}}), "");
        return Partes();
    };
    EXPECT_EQ(mudar("ValorLctoCtb", "100"), "1 1 5 33.34, 1 1 7 33.33, 1 1 9 33.33");
    EXPECT_EQ(mudar("ValorLctoCtb", "30"), "1 1 5 10, 1 1 7 10, 1 1 9 10");
    // Another account replaces the splits by its own, and an account without shares, as in the
    // next line, removes them.
    EXPECT_EQ(mudar("ContaCtbDeb", "31"), "1 1 9 30");
    EXPECT_EQ(mudar("ContaCtbDeb", "20"), "");
    // A split marked as typed is kept: it stays at 20 when the entry goes from 30 to 40, where
    // automatic ones are worked out again.
    ger->Inserir({1, p->Chave, 1, 7, ldCredito, 20, odDigitado});
    EXPECT_EQ(mudar("ValorLctoCtb", "40"), "1 -1 7 20");
}

TEST_F(Keying, ARowIsDoneOnceBothSidesAreSplit)
{
    TnRecLctoCtb linha = p->Linha(Aluguel, Energia, 10);
    linha.Informar = ifInformar;
    p->InserirLcto(linha);
    const auto dividir = [&] { EXPECT_EQ(Gravar(ger, {{"CodigoCentroCusto", "9"}}), ""); };
    // One step for each side's window; Completar puts its own step before them.
    pessoa.Passos = {dividir, dividir};
    Completar([&] {
        Clicar("actGerDeb");
        // One side alone isn't enough: the row is to be informed until the credit is split too.
        EXPECT_EQ(Linhas("Informar"), "1");
        Clicar("actGerCred");
        EXPECT_EQ(Linhas("Informar"), "0");
    });
    EXPECT_EQ(Partes(), "1 1 9 10, 1 -1 9 10");
}

TEST_F(Keying, SplitsComeFromTheWorkTableOrTheGeneralApportionment)
{
    p->Lancar(Aluguel, 0, 10);
    p->Ratear(ldDebito, 7, 4);
    p->GravarTemp();
    // The entry and its split are now only in the work table, from where the next row takes the
    // split.
    p->LimparLcto();
    p->Lancar(0, Energia, 50);
    const auto comTabela = [&](int64_t conta) {
        TnRecLctoCtb linha = p->Linha(conta, 0, 8);
        linha.CodigoTabelaCtb = 1;
        p->InserirLcto(linha, true);
    };
    RatearConta(Aluguel, {{5, 100}});
    comTabela(Energia);
    comTabela(Aluguel);
    ctb->LancaGerencialGeral = true;
    comTabela(Aluguel);
    p->Lancar(Aluguel, 0, 8);
    // New rows count from 2, after the one in the work table. Row 2 gets that one's 4 for centre
    // 7, short of its 50, so it is still to be informed. Rows 3 to 5 have a table code: the
    // account without shares gets centre 9, the one with shares its own centre 5, and with
    // LancaGerencialGeral that account gets 9 too. The last row has no code and gets no split.
    EXPECT_EQ(Partes(), "2 -1 7 4, 3 1 9 8, 4 1 5 8, 5 1 9 8");
    EXPECT_EQ(Linhas("Informar"), "1, 0, 0, 0, 1");
}

TEST_F(Keying, AnAccountTakesOnlyTheCentresRelatedToItOrToItsGroup)
{
    Executar("insert into PLESPECCENCUSRELAC values (1, 3, 1)");
    Executar("insert into PLESPECCENCUSRELAC values (1, 30, 9)");
    const auto tentar = [&](const char *centro, const char *valor = "10") {
        return Gravar(ger, {{"CodigoCentroCusto", centro}, {"ValorLctoGer", valor}});
    };
    p->Lancar(Aluguel, Energia, 10);
    // The first step meets the debit side, where only centre 9 is accepted; the second meets the
    // credit side, which refuses 9 but takes 5 and 7.
    pessoa.Passos = {[&] {
                         EXPECT_THAT(tentar(""), HasSubstr("informar um centro de custo"));
                         EXPECT_THAT(tentar("9", "0"), HasSubstr("maior que zero"));
                         EXPECT_THAT(tentar("1"), HasSubstr("do tipo analítico"));
                         EXPECT_THAT(tentar("5"), HasSubstr("diferente do configurado"));
                         EXPECT_EQ(tentar("9"), "");
                     },
                     [&] {
                         EXPECT_THAT(tentar("9"), HasSubstr("diferente do configurado"));
                         // Typed with a decimal comma, 9.99 leaves a cent of the 10 open, and
                         // leaving the window asks about it.
                         EXPECT_EQ(tentar("5", "9,99"), "");
                         EXPECT_FALSE(Fechar(ger, "Não"));
                         EXPECT_THAT(pessoa.Perguntas.last().toStdString(), HasSubstr("R$ -0,01"));
                         EXPECT_THAT(Gravar(ger, {{"ValorLctoGer", "6"}}), "");
                         // Lowering the split to 6 leads to a new row that already has the
                         // remaining 4.
                         EXPECT_EQ(ger->Lcto.ValorLctoGer.AsFloat(), 4);
                         EXPECT_THAT(tentar("5", "4"), HasSubstr("com o mesmo centro de custo"));
                         EXPECT_EQ(tentar("7", "4"), "");
                     }};
    // Leaving the value field is what opens the split windows, one after the other.
    EXPECT_TRUE(Completar([&] { ctb->nClientDataSetValorLctoCtbDefIntExit(); }));
    EXPECT_EQ(Partes(), "1 1 9 10, 1 -1 5 6, 1 -1 7 4");
    EXPECT_EQ(Linhas("Informar"), "0");
}

// ---- the windows

namespace {

class KeyingWindow : public Keying {
protected:
    /// Types in the next window that opens: "\n" is Enter. Once it is typed, the window has to be gone.
    void NaJanela(const QString &titulo, const QString &teclas, std::function<void()> antes = {})
    {
        // Has to be called before the window is opened, as showing it blocks the test; the timer
        // fires inside the window's own event loop and tries again until the title fits.
        QTimer::singleShot(20, [=, this] {
            // A key may close the window and destroy it; the guarded pointer then turns null
            // instead of dangling.
            const QPointer<QWidget> janela = QApplication::activeModalWidget();
            if (!janela || !janela->windowTitle().endsWith(titulo))
                return NaJanela(titulo, teclas, antes);
            EXPECT_TRUE(TemFoco(janela));
            if (antes)
                antes();
            for (const QChar tecla : teclas) {
                // Stops as soon as the window is gone, so the remaining keys don't reach another
                // one.
                if (!TemFoco(janela))
                    break;
                // Printable characters are sent as text with no key code, so they don't depend on
                // a keyboard layout; anything else counts as Enter.
                if (tecla.isPrint())
                    QTest::sendKeyEvent(QTest::Click, QApplication::focusWidget(), Qt::Key_unknown, tecla, Qt::NoModifier);
                else
                    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
                // Lets the focus move on before the next key looks for it.
                QCoreApplication::processEvents();
            }
            if (janela && janela->isVisible()) {
                ADD_FAILURE() << qPrintable(titulo) << " ficou aberta";
                // Without this the blocked call would never return, and the test would hang
                // instead of failing.
                janela->hide();
            }
        });
    }
    static bool TemFoco(QWidget *janela)
    {
        janela->activateWindow();
        // Activation takes effect only after some events, so this waits until a widget of the
        // window has the focus.
        return janela->isVisible() && QTest::qWaitFor([=] { return janela->isAncestorOf(QApplication::focusWidget()); });
    }
    struct TnNaTela : TnRespostas {
        // The active window becomes the parent, so a split window opens above the entries' one.
        bool ShowModal(TnDM &modulo) override { return MostrarModal(modulo, QApplication::activeModalWidget()); }
    };

    // Declared before programa, and so destroyed after it, because a Qt application goes on using
    // the argument count and list it was given.
    char nome[6] = "teste", *argumentos[2] = {nome, nullptr};
    int quantos = 1;
    TnAplicacao programa{quantos, argumentos};
    TnNaTela tela;
};

}

TEST_F(KeyingWindow, AnEntryIsFinishedAndSplitByKeyboard)
{
    OptarPeloSPED();
    // The shares cover 80 percent: of the 80 they give 40 and 24, and the 16 left over is typed
    // for centre 9.
    RatearConta(Aluguel, {{5, 50}, {7, 30}});
    p->Lancar(0, Banco, 100);
    p->Pedir(ldDebito, 80);
    ctb->ValorLcto = 100;
    // The transaction stays; then the account by its name, and in the row for the difference by its nickname.
    NaJanela("Contábeis",
             "\nalug\n\n\n\n"
             "\ncx\n\n\n");
    // Both timers run at once, and each waits for the title of its own window.
    NaJanela("Gerenciais", "9\n\n");
    p->ExibirLcto(true);
    EXPECT_TRUE(p->Contabilizar);
    EXPECT_EQ(tela.Perguntas.join('|').toStdString(), "");
    p->GravarLctoDB();
    EXPECT_EQ(Tabela("LCTOCTB", "VALORLCTOCTB;CONTACTBDEB;CONTACTBCRED;TRANSCTB"), "20 10 - 1, 80 30 - 1, 100 - 20 1");
    EXPECT_EQ(Tabela("LCTOGER", "CODIGOCENTROCUSTO;VALORLCTOGER"), "5 40, 7 24, 9 16");
}

TEST_F(KeyingWindow, ChangingOneSplitLeadsToTheNext)
{
    RatearConta(Aluguel, {{5, 50}, {7, 50}});
    p->Lancar(Aluguel, Banco, 100);
    // In each row the first Enter passes the centre, then the value is typed; 60 on the first
    // leaves 40 for the second.
    NaJanela("Gerenciais", "\n60\n\n40\n");
    ctb->ExibirGerencial();
    EXPECT_EQ(Partes(), "1 1 5 60, 1 1 7 40");
}

TEST_F(KeyingWindow, TheErrorListPostsTheOriginUnderTheCursor)
{
    struct TnErros : nDMListaErro_U::TnDMListaErro {
        QString Gerada;
        // The number is the origin without its first two characters: "ME2" gives "2".
        void nClientDataSetCalcFields() override { Campo("Nr Lcto") = Campo("ChaveOrigem").AsString().mid(2); }
        void actGerarContabil() override
        {
            Gerada = Campo("Nr Lcto").AsString();
            Form()->Fechar();
        }
    };
    // The registered class has to go first, as the test's own one takes over its name.
    nUnRegisterClass("TnTstDMErro");
    Registrar<TnErros>("TnTstDMErro");
    p->RegistrarErro("ME2", "Conta inválida");
    p->RegistrarErro("ME1", "Diferença");
    auto *erros = CriarDM<TnErros>("TnTstDMErro");
    // No text is typed here: the function sends the arrow key and Ctrl+Enter itself, and the
    // action closes the form.
    NaJanela("Erros", "", [] {
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return, Qt::ControlModifier);
    });
    ShowModal(*erros);
    // "ME2" was registered first but is reached with one step down, so the list is in the order of
    // the origins.
    EXPECT_EQ(erros->Gerada, "2");
}
