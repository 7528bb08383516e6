/*
 * Drives the registry of ledger entries as a person at the form or an import would, and checks
 * what is refused, what is asked and what ends up in the tables. A test seeds rows, opens the
 * registry, acts on it through the fixture's methods or by leaving a field, and then compares
 * messages, questions or rows read back. Keys and transaction numbers are handed out as entries
 * are stored, so expected numbers depend on the steps before them. Queued answers are used up in
 * order as well, so one question more or less shifts the answers that follow.
 */
#include "nCampoNaTela.h"
#include "nCadastrosDeTeste.h"
#include "nContabilidade.h"
#include "nCtbDMLctoCtbAnexos_U.h"
#include "nDireitoModulo.h"
#include "nCtbServicoLctoCtbExcluido_U.h"
#include <QJsonArray>

using namespace nCtbDMLctoCtbAnexos_U;
using namespace nCtbDMLctoCtb_U;
using namespace nCtbServicoLctoCtbExcluido_U;

namespace {

class Entries : public Contabilidade {
protected:
    // Assigning a field does not run its exit handler; this does what leaving the field in the
    // form would do. It calls OnExit unchecked, so the field must have one.
    void Sair(const char *campo) { Dados()[campo].Definicao.OnExit(Dados()[campo]); }
    /// Entries 1 and 2 of transaction 9, whose debit has a split of each kind, and entry 3 of another one.
    void UmaTransacao()
    {
        UsarSPED();
        UsarCentros({});
        // Entry 1 credits 50 and entry 2 debits 50, so transaction 9 balances across two one-sided
        // entries. Entry 3 is on the same day but in transaction 10, to show what must not be
        // touched.
        Lancar(1, Lancamento(Dia(10), 0, Caixa, 50, {{"TRANSCTB", 9}}));
        Lancar(2, Lancamento(Dia(10), Luz, 0, 50, {{"TRANSCTB", 9}}));
        Lancar(3, Lancamento(Dia(10), Banco, Caixa, 5, {{"TRANSCTB", 10}}));
        // The split below refers to this activity; a later test removes it and then expects the
        // split's return to fail.
        Inserir("ATIVDIFERENC", {{"CODIGOATIVDIF", 1}});
        // These columns tie both splits to the debit side of entry 2; the two maps add just their
        // own code and amount.
        const Valores lado{{"CHAVELCTOCTB", 2}, {"NATURLCTOCTB", 1}, {"CONTACTB", Luz}, {"DATALCTOCTB", Dia(10)}, {"ORIGEMDADO", 2}};
        Valores centro{{"CODIGOCENTROCUSTO", 1}, {"VALORLCTOGER", 50}}, atividade{{"CODIGOATIVDIF", 1}, {"VALORLCTOATIV", 50}};
        centro.insert(lado.begin(), lado.end());
        atividade.insert(lado.begin(), lado.end());
        Inserir("LCTOGER", centro);
        Inserir("LCTOATIVDIFERENC", atividade);
    }
    /// The database refuses something from now on.
    static void Impedir(const QString &tabela, const QString &evento)
    {
        nDMConexao.EsquecerComandos();
        // Borrows an exception of the schema and gives it its own text, which the tests compare.
        // The trigger's name is fixed, so one test can call this once.
        Executar(QString("create trigger IMPEDIR for %1 %2 as begin exception MUNICIPIOUSADO 'Impedido'; end").arg(tabela, evento));
    }
};

TEST_F(Entries, AnEntryGetsItsAutomaticValuesAndMovesOnlyItsBalances)
{
    Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (5, 'Aluguel')");
    // Key 7 is taken by an entry that the selection hides, so the next entry has to become 8
    // although the dataset looks empty.
    Lancar(7, Lancamento(Dia(1, 6), Banco, Capital, 1));
    Abrir();
    EXPECT_TRUE(Dados().IsEmpty()); // June isn't chosen
    ASSERT_EQ(Gravar(Lancamento(Dia(10), Aluguel, Caixa, 100)), "");
    // TRANSCTB is null because neither SPED nor IFRS is switched on here.
    EXPECT_EQ(Texto(Dados(), "CHAVELCTOCTB;TIPOLANCAMENTO;CODIGOORIGLCTOCTB;LCTOCONCILDEB;ORIGEMDADO;TRANSCTB"), "8 LN CB 0 2 -");
    // The note under the credit field names the account above Caixa, which is Ativo, and the
    // balance after the entry.
    EXPECT_EQ(cadastro->Form()->Nota("CONTACTBCRED").Texto, "1 1 Ativo   Saldo: (100,00) C");
    EXPECT_EQ(cadastro->CheckSaldoPeriodo()[0].Valor, "R$ 100,00");
    // Giving a history to a stored entry has to bring its amount into the balance by history
    // without counting it again in the account's balance: both stay at 100.
    ASSERT_EQ(Alterar({{"CODIGOHISTCTB", 5}}), "");
    EXPECT_EQ(Ler("select H.VALORDEB, S.VALORDEB from SALDOCTBMENSALHIST H join SALDOCTB S using (CONTACTB) where CONTACTB = 41"),
              "100 100");
    // Date and amount change at once: the 100 leave the 10th and 80 arrive on the 11th. After the
    // deletion both days keep their row with 0, and the log holds the last amount, 80.
    ASSERT_EQ(Alterar({{"DATALCTOCTB", Dia(11)}, {"VALORLCTOCTB", 80}}), "");
    EXPECT_EQ(cadastro->ExibeSaldoDeb(), "80,00 D");
    ASSERT_EQ(Excluir(), "");
    EXPECT_EQ(Ler("select DATASALDO, VALORDEB from SALDOCTB where CONTACTB = 41 order by 1"), "10/05/2024 0, 11/05/2024 0");
    EXPECT_EQ(Ler("select CHAVELCTOCTB, VALORLCTOCTB from LCTOCTBEXCLUIDO"), "8 80");

    // August lies outside the selected period, but an import stores it without a question. The key
    // is 9, as 8 is not given out again after its deletion.
    Abrir(true);
    ASSERT_EQ(Gravar(Lancamento(Dia(10, 8), Aluguel, Caixa, 100)), "");
    cadastro->Automatico = true;
    // Key 7 belongs to the June entry, so the row is stored under 10 instead of failing.
    // Automatico shows in ORIGEMDADO, which turns from 3 to 1.
    ASSERT_EQ(Gravar(Lancamento(Dia(10, 8), Aluguel, Caixa, 100, {{"CHAVELCTOCTB", 7}})), "");
    EXPECT_EQ(Texto(Dados(), "CHAVELCTOCTB;CODIGOORIGLCTOCTB;ORIGEMDADO"), "9 IP 3, 10 IP 1");
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
}

TEST_F(Entries, AKeyViolatedInsideATriggerIsNoReasonForAnotherKey)
{
    // The insert into LCTOCTB fails with a key violation, but the key is that of VERSAO. A fresh
    // CHAVELCTOCTB could not cure it, so the error has to come out with the name of the
    // constraint.
    Executar("create trigger REPETIR for LCTOCTB after insert as begin insert into VERSAO (CHAVE, DADO) values ('1', 1); end");
    Abrir();
    EXPECT_THAT(Gravar(Lancamento(Dia(10), Aluguel, Caixa, 100)), Diz("PKVERSAO"));
}

TEST_F(Entries, RefusalsComeInTheirOrder)
{
    UsarIFRS();
    // The batch is closed and covers 5 to 15 May: the 16th has to fail for its date and the 15th
    // for the closed batch, which shows that the date is looked at first.
    Inserir("LOTECTB", {{"CODIGOLOTECTB", 1}, {"DATAINICIALLOTECTB", Dia(5)}, {"DATAFINALLOTECTB", Dia(15)}, {"SITUACAOLOTECTB", "1"}});
    // Situation 3 stands for the refusal "já fechados" on 20 and 21 May, situation 4 for
    // "Reelaborados" on the two days after.
    Inserir("STATUSEXERCSOCIALCTB", {{"DATAINICIAL", Dia(20)}, {"DATAFINAL", Dia(21)}, {"SITUACAO", 3}});
    Inserir("STATUSEXERCSOCIALCTB", {{"DATAINICIAL", Dia(22)}, {"DATAFINAL", Dia(23)}, {"SITUACAO", 4}});
    Executar("update PLANOESPEC set TIPOCONTROLECONTABIL = 'LF' where CONTACTB = 12");
    // Stretched to 2030 so that the case of 1 January 2025 is within the IFRS model and meets the
    // refusal about the financial year.
    Executar("update OPCAOIFRSMODELO set DATAFINAL = '2030-01-01'");
    Executar("insert into ORIGEMLCTOCTB values ('TF', 'Transferência')");
    // Several rows break more than one rule, and the text expected is that of the rule checked
    // first. Luz against Luz with amount 0 is told that the accounts must differ, not that the
    // amount must be above zero; with no account and amount 0 it is the accounts again.
    const std::pair<Valores, const char *> casos[] = {
        {Lancamento(Dia(1), Luz, Caixa, 1), "Modelo de Adoção"},
        {Lancamento(Dia(10), 99, Caixa, 1), "não está cadastrado"},
        {Lancamento(EncodeDate(2025, 1, 1), Luz, Caixa, 1), "exercício da empresa, de 01/01/2024 a 31/12/2024"},
        {Lancamento(Dia(1, 6), Luz, Caixa, 1), "período selecionado"},
        {Lancamento(Dia(10), Despesas, Ativo, 1), "débito é sintética"},
        {Lancamento(Dia(10), Luz, Ativo, 1), "crédito é sintética"},
        {Lancamento(Dia(10), 0, 0, 0), "ou as duas"},
        {Lancamento(Dia(10), Luz, Luz, 0), "diferentes"},
        {Lancamento(Dia(10), Luz, 0, 0), "maior que zero"},
        {Lancamento(Dia(16), Luz, Caixa, 1, {{"CODIGOLOTECTB", 1}}), "período do lote"},
        {Lancamento(Dia(15), Luz, Caixa, 1, {{"CODIGOLOTECTB", 1}}), "lote está fechado"},
        {Lancamento(Dia(10), Luz, Caixa, 1, {{"CODIGOORIGLCTOCTB", "TF"}}), "\"Lançamento Fiscal\""},
        {Lancamento(Dia(10), Luz, Caixa, 1, {{"CODIGOORIGLCTOCTB", "AI"}}), "data de opção do IFRS"},
        {Lancamento(Dia(20), Luz, Caixa, 1), "já fechados"},
        {Lancamento(Dia(22), Luz, Caixa, 1), "Reelaborados"},
        {Lancamento(Dia(10), Luz, Banco, 1, {{"TIPOLANCAMENTO", "LS"}}),
         "contas a Crédito com o tipo de controle contábil \"Ambos\" ou \"Societário\"!\r\nConta: 12 configurada com tipo de controle contábil igual a Fiscal."},
    };
    Abrir();
    for (const auto &[lancamento, recusa] : casos)
        EXPECT_THAT(Gravar(lancamento), Diz(recusa));
    // Banco was set to "LF" above, so the account that an "LS" entry was refused is accepted here.
    EXPECT_EQ(Gravar(Lancamento(Dia(10), Luz, Banco, 1, {{"TIPOLANCAMENTO", "LF"}})), "");

    // Leaving the date proposes the origin: "AA" on the 22nd, in the reworked period, "AI" on the
    // 2nd, the day of the IFRS option, and "CB" again on the 10th. An origin proposed for one date
    // must not stick when the date changes.
    Dados().Append();
    for (const auto &[dia, origem] : {std::pair(22, "AA"), {2, "AI"}}) {
        Dados()["DATALCTOCTB"] = Dia(dia);
        Sair("DATALCTOCTB");
        EXPECT_EQ(Dados()["CODIGOORIGLCTOCTB"].AsString(), origem);
    }
    Dados()["DATALCTOCTB"] = Dia(10);
    Sair("DATALCTOCTB");
    EXPECT_EQ(Dados()["CODIGOORIGLCTOCTB"].AsString(), "CB");
}

TEST_F(Entries, ADateOutsideThePeriodIsToldOnceAndMayChooseItsMonth)
{
    Abrir();
    Dados().Append();
    // 31 days after 10 May is 10 June, a month that is not chosen.
    Dados()["DATALCTOCTB"] = Dia(10) + 31;
    // Static, so that the lambda below can read it without a capture.
    static const TField *comFoco;
    // Replaces the lookup of the focused field for the loop; the old one is kept and has to be put
    // back, since it is not part of this fixture.
    const auto antes = std::exchange(ProcurarCampoComFoco, [] { return comFoco; });
    for (const char *campo : {"DATALCTOCTB", "COMPLHIST"}) { // stored from within it, which is refused then, and left
        comFoco = &Dados()[campo];
        respostas.Perguntas.clear();
        respostas.Fila = {"Não"};
        // While the focus is still in the date field, leaving it says nothing, as the store that
        // follows gives the refusal. With the focus gone to COMPLHIST it asks once, and "Não" ends
        // in a refusal.
        EXPECT_EQ(Recusa([&] { Sair("DATALCTOCTB"); }).isEmpty(), comFoco->FieldName == "DATALCTOCTB");
        EXPECT_EQ(respostas.Perguntas.size(), comFoco->FieldName == "COMPLHIST" ? 1 : 0);
    }
    ProcurarCampoComFoco = antes;
    Dados().Cancel();
    // The same entry is stored twice. "Não" refuses it; "Sim" moves the selection to June and
    // stores it.
    respostas.Fila = {"Não", "Sim"};
    EXPECT_THAT(Gravar(Lancamento(Dia(10, 6), Luz, Caixa, 1)), Diz("período selecionado"));
    EXPECT_EQ(Gravar(Lancamento(Dia(10, 6), Luz, Caixa, 1)), "");
    EXPECT_EQ(Selecao().Param("DataLctoCtb_MAIORIGUAL").AsDateTime(), Dia(1, 6));
    Dados().Append();
    // A lone day is completed from the chosen month, which is June by now, so "3" becomes 3 June.
    Dados()["DATALCTOCTB"].SetText("3");
    EXPECT_EQ(Dados()["DATALCTOCTB"].AsDateTime(), Dia(3, 6));
}

TEST_F(Entries, QuestionsBeforeAPost)
{
    EntrarSemDireitos({"DireitoLctoIgual"});
    Inserir("DEFPLANOESPEC", {{"CONTACTB", Ativo}, {"TIPOCONTA", 4}});
    Lancar(1, Lancamento(Dia(10), Banco, Capital, 5));
    Abrir();
    // Changed behind the open dataset, which still holds the old flag. The question has to rest on
    // what the database says now.
    Executar("update LCTOCTB set LCTOCONCILDEB = '2'"); // the statement is imported meanwhile
    respostas.Fila = {"Corrigir"};
    // The debit moves from Banco to Luz, and the question names account 12, the one whose
    // reconciliation would be lost.
    EXPECT_EQ(Alterar({{"CONTACTBDEB", Luz}}), "Operação cancelada.");
    EXPECT_THAT(std::exchange(respostas.Perguntas, {}).join(' '), Diz("extrato da conta 12. Ao gravar, esta conciliação será desfeita."));
    // Three answers for five attempts: the changed amount, the credit to Caixa and the repeated
    // entry are each asked about and given up. The first entry on Luz passes unasked, and so does
    // the one with amount 2, which equals no other.
    respostas.Fila = {"Corrigir", "Corrigir", "Não"};
    EXPECT_EQ(Alterar({{"VALORLCTOCTB", 6}}), "Operação cancelada.");
    EXPECT_EQ(Gravar(Lancamento(Dia(10), 0, Caixa, 1)), "Operação cancelada.");
    EXPECT_EQ(Gravar(Lancamento(Dia(10), Luz, 0, 1)), "");
    EXPECT_EQ(Gravar(Lancamento(Dia(10), Luz, 0, 1)), "Inclusão cancelada!");
    EXPECT_EQ(Gravar(Lancamento(Dia(10), Luz, 0, 2)), "");
    EXPECT_EQ(respostas.Perguntas.size(), 3);

    Executar("insert into GRUPOHISTCTB values (1, 'Bancos')");
    Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB, CODIGOGRUPOHISTCTB) values (5, 'Tarifa', 1)");
    // Luz now expects a history of group 1. History 5 belongs to it and passes in silence; an
    // entry without a history is asked about, yet stored.
    Inserir("PLESPGRHISTCTB", {{"CONTACTB", Luz}, {"CODIGOGRUPOHISTCTB", 1}});
    EXPECT_EQ(Gravar(Lancamento(Dia(10), Luz, 0, 3, {{"CODIGOHISTCTB", 5}})), "");
    EXPECT_EQ(respostas.Perguntas.size(), 3);
    EXPECT_EQ(Gravar(Lancamento(Dia(10), Luz, 0, 4)), "");
    EXPECT_THAT(respostas.Perguntas.back(), Diz("Grupo de Histórico"));
}

TEST_F(Entries, ALimitedUserStaysInsideTheWindow)
{
    EntrarSemDireitos({"DireitoLctoCtb"});
    // With no window set, the limited user is refused, and an import makes no exception.
    Abrir(true);
    EXPECT_THAT(Gravar(Lancamento(Dia(10), Luz, Caixa, 1)), Diz("não foi informado"));
    Executar("update CFGEMPRESACTB set DATAINICIALLCTOUSU = '2024-05-10', DATAFINALLCTOUSU = '2024-05-20'");
    // One day before the window opens, and stored past the registry because the user could not
    // enter it.
    Lancar(50, Lancamento(Dia(9), Luz, Caixa, 1));
    Abrir();
    EXPECT_THAT(Alterar({{"VALORLCTOCTB", 2}}),
                Diz("A data do lançamento está fora do período liberado ao usuário, de 10/05/2024 a 20/05/2024"));
    // The old date counts as well as the new one: an entry of the 9th may not be moved into the
    // window, and further down one of the 20th may not be moved out to the 21st.
    EXPECT_THAT(Alterar({{"DATALCTOCTB", Dia(12)}}), Diz("é de 09/05/2024"));
    EXPECT_THAT(Excluir(), Diz("período liberado"));
    // The last day belongs to the window.
    EXPECT_EQ(Gravar(Lancamento(Dia(20), Luz, Caixa, 1)), "");
    EXPECT_THAT(Alterar({{"DATALCTOCTB", Dia(21)}}), Diz("período liberado"));
    Dados().Append();
    Dados()["DATALCTOCTB"] = Dia(10, 6);
    EXPECT_THAT(Recusa([&] { Sair("DATALCTOCTB"); }), Diz("período liberado")) << "a closed month isn't offered";
    Dados().Cancel();
    // A window without its end counts as none, so even the 12th is refused.
    Executar("update CFGEMPRESACTB set DATAFINALLCTOUSU = null");
    EXPECT_THAT(Gravar(Lancamento(Dia(12), Luz, Caixa, 1)), Diz("não foi informado"));
}

TEST_F(Entries, WhatIsClosedNeitherChangesNorGoesNorMoves)
{
    Lancar(1, Lancamento(EncodeDate(2023, 12, 31), Luz, Caixa, 1));
    // The selection is widened back to December so that the entry of 2023 is in the dataset; the
    // financial year still begins on 1 January 2024.
    Selecao().SetParam("DataLctoCtb_MAIORIGUAL", EncodeDate(2023, 12, 1));
    Abrir();
    // The list runs all three attempts, from left to right, before the first is compared. Moving
    // the entry to an open date is refused too, as it would take it out of a closed year.
    for (const QString &recusa : {Alterar({{"DATALCTOCTB", Dia(10)}}), Alterar({{"COMPLHIST", "x"}}), Excluir()})
        EXPECT_THAT(recusa, Diz("exercício da empresa"));

    UsarIFRS();
    Executar("update OPCAOIFRSMODELO set DATAFINAL = '2030-01-01'");
    Inserir("STATUSEXERCSOCIALCTB", {{"DATAINICIAL", Dia(20)}, {"DATAFINAL", Dia(21)}, {"SITUACAO", 3}});
    Lancar(2, Lancamento(Dia(20), Luz, Caixa, 1));
    Abrir();
    // Entry 1 is still selected and comes first by date; the entry in the closed days is the last
    // row.
    Dados().Last();
    for (const QString &recusa : {Alterar({{"DATALCTOCTB", Dia(10)}}), Excluir()})
        EXPECT_THAT(recusa, Diz("já fechados"));
}

TEST_F(Entries, WhatGoesAlongIsAsProtectedAsTheEntry)
{
    UmaTransacao();
    Inserir("LOTECTB", {{"CODIGOLOTECTB", 1}, {"SITUACAOLOTECTB", "1"}});
    // Each change is made to entry 2 while the test acts on entry 1 of the same transaction. The
    // last one moves entry 2 out of the selected period, so its protection cannot be judged from
    // the open rows alone.
    const std::pair<const char *, const char *> casos[] = {
        {"CODIGOLOTECTB = 1", "lote está fechado"},
        {"CHAVEORIGEM = 'MS0000000001'", "pertence a outro módulo"},
        {"CODIGOORIGLCTOCTB = 'IM'", "pertence a outro módulo"},
        {"DATALCTOCTB = '2023-12-31'", "exercício da empresa"},
    };
    for (const auto &[mudanca, recusa] : casos) {
        // Undoes the change of the round before, so that a refusal comes from one cause at a time.
        Executar(
            QString("update LCTOCTB set CODIGOLOTECTB = null, CHAVEORIGEM = null, CODIGOORIGLCTOCTB = 'CB', DATALCTOCTB = '2024-05-10'"));
        Executar(QString("update LCTOCTB set %1 where CHAVELCTOCTB = 2").arg(mudanca));
        Abrir();
        Dados().First();
        respostas.Fila = {"Sim", "Sim"};
        EXPECT_THAT(Alterar({{"DATALCTOCTB", Dia(12)}}), Diz(recusa));
        // Queued afresh, because the refused change may have used up some of the answers.
        respostas.Fila = {"Sim", "Sim"};
        EXPECT_THAT(Excluir(), Diz(recusa));
    }
    // No refused attempt may have taken a part of the transaction with it.
    EXPECT_EQ(Ler("select count(*) from LCTOCTB"), "3");
}

TEST_F(Entries, ABatchBelongsToItsCompany)
{
    CriarEmpresa(2);
    Inserir("CFGEMPRESACTB", {{"CODIGOEMPRESA", 2}, {"DATAINICIALEXERC", Dia(1, 1)}, {"DATAFINALEXERC", Dia(31, 12)}});
    // Company 2 needs an account of its own under the same number before an entry can use it.
    Inserir("PLANOESPEC", {{"CODIGOEMPRESA", 2}, {"CONTACTB", Luz}, {"CLASSIFCONTA", "4.2"}, {"TIPOCONTA", 2}});
    // Both companies have a batch 1, but with different days and origins; looking it up by number
    // alone would mix them.
    for (const int empresa : {1, 2})
        Inserir("LOTECTB",
                {{"CODIGOEMPRESA", empresa},
                 {"CODIGOLOTECTB", 1},
                 {"DATAINICIALLOTECTB", Dia(empresa)},
                 {"DATAFINALLOTECTB", Dia(empresa)},
                 {"SITUACAOLOTECTB", "1"},
                 {"CODIGOORIGLCTOCTB", empresa == 1 ? "FI" : "FP"}});
    Abrir(true);
    // No date is given, so the entry takes it from the batch of its own company: 1 May and "FI"
    // for the first, 2 May and "FP" for the second. The import stores into the closed batch, while
    // deleting from it is refused.
    for (const int empresa : {1, 2})
        ASSERT_EQ(Gravar(Lancamento({}, Luz, 0, 1, {{"CODIGOEMPRESA", empresa}, {"CODIGOLOTECTB", 1}})), "");
    EXPECT_EQ(Texto(Dados(), "DATALCTOCTB;CODIGOORIGLCTOCTB"), "01/05/2024 FI, 02/05/2024 FP");
    EXPECT_THAT(Excluir(), Diz("lote está fechado"));
    Abrir();
    // Date and origin come from the batch, so they can't be edited.
    EXPECT_FALSE(cadastro->EdEnabledField("DATALCTOCTB") || cadastro->EdEnabledField("CODIGOORIGLCTOCTB"));
    // Emptying the batch number must not be a way out of a closed batch.
    EXPECT_THAT(Alterar({{"CODIGOLOTECTB", {}}}), Diz("lote está fechado"));
}

TEST_F(Entries, AnotherModulesEntryIsTakenOverOnlyAfterAQuestion)
{
    for (const int chave : {1, 2})
        Lancar(chave, Lancamento(Dia(10), Luz, Caixa, 1, {{"CODIGOORIGLCTOCTB", "FP"}, {"CHAVEORIGEM", "FPA00012"}}));
    Abrir();
    // In turn for the change, the deletion and the second change; the last is let through.
    respostas.Fila = {"Não", "Não", "Sim"};
    EXPECT_EQ(Alterar({{"VALORLCTOCTB", 2}}), "Alteração cancelada, registro automático!");
    EXPECT_EQ(Excluir(), "Exclusão cancelada!");
    EXPECT_EQ(Alterar({{"VALORLCTOCTB", 2}}), "");
    // Taking an entry over clears its key of origin, here just in the first one, so the other
    // module's link remains on the second.
    EXPECT_EQ(Ler("select CHAVEORIGEM from LCTOCTB"), "-, FPA00012");
    // Without the right there is no question to answer, just a refusal.
    EntrarSemDireitos({"DireitoAlterarLctoOutroModulo"});
    Dados().Last();
    EXPECT_THAT(Excluir(), Diz("não autorizado"));

    // Origin and key together choose the text, and leading zeros are dropped:
    // "CE0000000012-000003" reads 12-3. In the CP keys the last character is no part of the
    // number: with an X at the end the tail reads 123, without it 12. A key that fits no pattern
    // gives an empty text.
    const char *chaves[][3] = {{"FI", "IMP032", "Lucro Real (PIS e COFINS)"},
                               {"FI", "IMP7", ""},
                               {"FI", "RS0000000045X", "Saída Ret. (Nr. Lcto: 45)"},
                               {"CP", "01234567890000000077123X", "Dup. Paga (77-123)"},
                               {"CP", "01234567890000000077123", "Dup. Paga (77-12)"},
                               {"CR", "012345000000007712 X", "Dup. Recebida (77-12)"},
                               {"CT", "DFC0012", "Débito FGTS. (Nr. Lcto 12)"},
                               {"CT", "CE0000000012-000003", "Crédito Est. (Nr. Lcto 12-3)"},
                               {"FP", "FPA000129", "Período Cálculo (12)"},
                               {"VK", "1_LDS_17", "Tesouraria Saída (17)"},
                               {"VK", "1_ABC_17", "Outros (17)"},
                               {"VK", "1_17", ""},
                               {"CB", "X", ""}};
    for (const auto &[origem, chave, texto] : chaves)
        EXPECT_EQ(TextoChaveOrigem(origem, chave), texto);
}

// ---- transactions

TEST_F(Entries, ATransactionStaysOpenUntilItBalances)
{
    UsarIFRS();
    Abrir();
    // A single debit of 70 opens transaction 1, and both lists of differences show the missing 70.
    ASSERT_EQ(Gravar(Lancamento(Dia(10), Luz, 0, 70)), "");
    EXPECT_EQ(Texto(cadastro->Diferencas.Periodo), "10/05/2024 1 70 0 70");
    EXPECT_EQ(Texto(cadastro->Diferencas.Transacoes, "TRANSCTB;DIFERENCA"), "1 70");
    // The answer keeps transaction 1 open, so the row filled in below joins it instead of starting
    // another.
    respostas.Fila = {"Não"};
    cadastro->actCriarTransacao();
    // This row differs from the first of its transaction in date and in type. The date is refused
    // first, then the type, and the row stays in edit so that each can be corrected before the
    // next Post.
    for (const auto &[campo, valor] : Lancamento(Dia(11), 0, Caixa, 70, {{"TIPOLANCAMENTO", "LS"}}))
        Dados()[campo] = valor;
    EXPECT_THAT(Recusa([&] { Dados().Post(); }), Diz("Data inicial da transação: 10/05/2024"));
    Dados()["DATALCTOCTB"] = Dia(10);
    EXPECT_THAT(Recusa([&] { Dados().Post(); }), Diz("inicial da transação: Normal"));
    Dados()["TIPOLANCAMENTO"] = "LN";
    Dados().Post();
    // The credit of 70 evens out the debit, which closes the transaction and empties both lists.
    EXPECT_EQ(cadastro->TransacaoAtual(), 0);
    EXPECT_TRUE(cadastro->Diferencas.Periodo.IsEmpty() && cadastro->Diferencas.Transacoes.IsEmpty());

    // Debit and credit in one entry balance at once, so it gets transaction 2 for itself.
    ASSERT_EQ(Gravar(Lancamento(Dia(12), Luz, Caixa, 5, {{"TIPOLANCAMENTO", "LS"}})), "");
    Dados().First();
    // Goes back to transaction 1 by way of its first entry. Alterar then fills the row that is
    // already open, and entry 4 gets number 1 although 2 was given out in between.
    cadastro->actContinuarTransacao();
    ASSERT_EQ(Alterar(Lancamento(Dia(10), Aluguel, Caixa, 5)), "");
    EXPECT_EQ(Ler("select TRANSCTB from LCTOCTB order by CHAVELCTOCTB"), "1, 1, 2, 1");
    EXPECT_EQ(respostas.Perguntas.size(), 1);

    Dados().Edit();
    // A number typed here searches instead of changing the entry: transaction 2 leads to entry 3.
    // The key field does the same, and 77 is not found.
    Dados()["TRANSCTB"].SetText("2");
    EXPECT_EQ(Dados()["CHAVELCTOCTB"].AsInteger(), 3);
    Dados().Edit();
    Dados()["CHAVELCTOCTB"].SetText("77");
    EXPECT_THAT(respostas.Perguntas.back(), Diz("ou não existe"));
}

TEST_F(Entries, CorrectingAnotherEntryLeavesTheTransactionOpen)
{
    UsarSPED();
    // Takes number 1, so the transaction opened next is 2.
    Lancar(1, Lancamento(Dia(3), Luz, Caixa, 5, {{"TRANSCTB", 1}}));
    Abrir();
    ASSERT_EQ(Gravar(Lancamento(Dia(10), Luz, 0, 70)), "");
    const int64_t aberta = cadastro->TransacaoAtual();
    ASSERT_EQ(aberta, 2);
    // Correcting an entry of transaction 1 must leave 2 as the open one; otherwise the credit of
    // 70 would land in the wrong transaction and 2 would never balance.
    Dados().First();
    ASSERT_EQ(Alterar({{"COMPLHIST", "Abril"}}), "");
    EXPECT_EQ(cadastro->TransacaoAtual(), aberta);
    ASSERT_EQ(Gravar(Lancamento(Dia(10), 0, Caixa, 70)), "");
    EXPECT_EQ(Ler("select TRANSCTB from LCTOCTB order by CHAVELCTOCTB"), "1, 2, 2");
    EXPECT_EQ(cadastro->TransacaoAtual(), 0);
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
}

TEST_F(Entries, ImportsNumberTheirTransactionsAndCheckTheirDays)
{
    UsarSPED();
    TnListaMensagem mensagens;
    Abrir(true).ConferirSaldoDoDia = true;
    cadastro->MsgImportacao = &mensagens;
    // The debit of 5 opens 1, the entry of 9 is complete in itself and becomes 2, and the credit
    // of 5 returns to 1. The 1000 open 3 and stay alone. The last two bring number 1 from their
    // source; they stay together but get 4, since 1 is taken.
    for (const Valores &linha : {Lancamento(Dia(1), Luz, 0, 5), Lancamento(Dia(1), Luz, Caixa, 9), Lancamento(Dia(1), 0, Caixa, 5),
                                 Lancamento(Dia(2), Luz, 0, 1000), Lancamento(Dia(3), Luz, 0, 2, {{"TRANSCTB", 1}}),
                                 Lancamento(Dia(3), 0, Caixa, 2, {{"TRANSCTB", 1}})})
        ASSERT_EQ(Gravar(linha), "");
    EXPECT_EQ(Texto(Dados(), "TRANSCTB"), "1, 2, 1, 3, 4, 4");
    // Just 2 May is reported, as the other days balance.
    EXPECT_FALSE(cadastro->ValidarImportacao());
    EXPECT_EQ(mensagens.Texto().trimmed(),
              "Diferença em: 02/05/2024 débito 1.000,00 crédito 0,00 diferença: 1.000,00 empresa: 1 filial: 1");
    // The second call finds nothing, since a difference is forgotten once it has been told.
    EXPECT_TRUE(cadastro->ValidarImportacao());
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
}

TEST_F(Entries, ANewDateGoesToTheWholeTransactionOrNowhere)
{
    UmaTransacao();
    // Reads the three entries first, then the centre split and the activity split, so the five
    // days are in a known order.
    const QString datas =
        "select extract(day from DATALCTOCTB) from (select DATALCTOCTB from LCTOCTB union all select DATALCTOCTB from LCTOGER "
        "union all select DATALCTOCTB from LCTOATIVDIFERENC)";
    Abrir();
    respostas.Fila = {"Sim", "Sim", "Sim", "Sim"};
    ASSERT_EQ(Alterar({{"DATALCTOCTB", Dia(12)}}), "");
    // Both entries of transaction 9 and both splits move to the 12th; entry 3 keeps the 10th.
    EXPECT_EQ(Ler(datas), "12, 12, 10, 12, 12");
    EXPECT_EQ(Texto(Dados(), "DATALCTOCTB"), "12/05/2024, 12/05/2024, 10/05/2024");
    // Blocks the table of the activity splits, so the move fails after it has begun. The same five
    // days as before show that entries and centre splits went back as well.
    Impedir("LCTOATIVDIFERENC", "before update");
    EXPECT_EQ(Alterar({{"DATALCTOCTB", Dia(13)}}), "Impedido");
    EXPECT_EQ(Ler(datas), "12, 12, 10, 12, 12");
}

TEST_F(Entries, AWholeTransactionIsDeletedLoggedAndPutBack)
{
    UmaTransacao();
    // A line of the bank statement that is marked as reconciled through entry 2.
    Inserir("CONCBANCLCTO",
            {{"CODIGOESTAB", 1}, {"CONTACTB", Caixa}, {"DATALCTOBANC", Dia(10)}, {"SEQLCTOBANC", 1}, {"CONCILLCTOCTB", "1"}});
    Inserir("CONCBANCLCTOBANC",
            {{"CODIGOESTAB", 1}, {"CONTACTB", Caixa}, {"DATALCTOBANC", Dia(10)}, {"SEQLCTOBANC", 1}, {"CHAVELCTOCTB", 2}});
    // Refuses to let entry 1 go while it has no document number, which makes the deletion of the
    // whole transaction fail partway.
    Executar(
        "create trigger SO_O_PRIMEIRO for LCTOCTB after delete as begin if (old.CHAVELCTOCTB = 1 and old.NUMERODCTO is null) then exception MUNICIPIOUSADO 'Impedido'; end");
    Abrir();
    respostas.Fila = {"Sim", "Sim"};
    EXPECT_EQ(Excluir(), "Impedido");
    // All three entries are still there and the log is empty: deletion and log succeed or fail
    // together.
    EXPECT_EQ(Ler("select count(*) from LCTOCTB union all select count(*) from LCTOCTBEXCLUIDO"), "3, 0");
    // A document number lifts the trigger's objection, so the same deletion can be tried again.
    Executar("update LCTOCTB set NUMERODCTO = '1'");
    EXPECT_EQ(Excluir(), "");
    EXPECT_EQ(Texto(Dados(), "CHAVELCTOCTB"), "3");
    // With entry 2 gone, the statement line must count as open again.
    EXPECT_EQ(Ler("select CONCILLCTOCTB from CONCBANCLCTO"), "0");

    const TnServicoLctoCtbExcluido servico{};
    const int64_t id = Valor("select IDLCTOCTBEXCL from LCTOCTBEXCLUIDO where CHAVELCTOCTB = 2").AsInteger();
    // The activity split can't be put back without its activity. The restore fails, and the count
    // of 1 shows that the entry did not come back without its split.
    Executar("delete from ATIVDIFERENC");
    EXPECT_THROW(servico.RestaurarLctoCtbExclIndividual(id, 20, true, true), EDatabaseError);
    EXPECT_EQ(Ler("select count(*) from LCTOCTB"), "1");
    // Leaving the activity splits out lets the restore succeed. The entry returns under the new
    // key 20 with its centre split of 50, its account's balance is 50 again, and its line leaves
    // the log.
    servico.RestaurarLctoCtbExclIndividual(id, 20, true, false);
    EXPECT_EQ(Ler("select CHAVELCTOCTB, VALORLCTOGER, VALORDEB from LCTOGER join SALDOCTB using (CONTACTB)"), "20 50 50");
    EXPECT_EQ(Ler("select CHAVELCTOCTB from LCTOCTBEXCLUIDO"), "1");
}

TEST_F(Entries, ASelectionIsLoggedWithItsSplits)
{
    UmaTransacao();
    // Entries 2 and 3 get a text with an apostrophe; entry 1 gets none.
    Executar("update LCTOCTB set COMPLHIST = 'Conta d''água' where CHAVELCTOCTB > 1");
    TnServicoLctoCtbExcluido servico;
    servico.CodigoEmpresa = 1;
    // The filters add up: entry 1 has no matching text and entry 3 is in transaction 10, above 9,
    // so entry 2 remains. The search also has to cope with the apostrophe and with upper case.
    servico.InserirLctoCtbExclColetivo({.DataFinal = Dia(10), .ContaCtb = "11;42", .TransCtbFinal = 9, .ComplementoHist = "D'ÁG"});
    EXPECT_EQ(
        Ler("select L.CHAVELCTOCTB, G.VALORLCTOGER, A.VALORLCTOATIV from LCTOCTBEXCLUIDO L left join LCTOGEREXCLUIDO G using (IDLCTOCTBEXCL) "
            "left join LCTOATIVDIFERENCEXCL A using (IDLCTOCTBEXCL)"),
        "2 50 50");
    // With cost centres switched off and no filter, all three entries are logged on top of the
    // first one, which makes 4.
    Executar("update CFGEMPRESACTB set UTILCENTROCUSTO = '0'");
    servico.InserirLctoCtbExclColetivo({});
    EXPECT_EQ(Ler("select count(*) from LCTOCTBEXCLUIDO"), "4");
}

TEST_F(Entries, ADetailOfTheCashBookTakesItsMasterAndSiblings)
{
    for (const int chave : {1, 2, 3, 4})
        Lancar(chave, Lancamento(Dia(10), Luz, Caixa, 1));
    // Entry 2 is the master of 1 and 3; entry 4 stands apart.
    for (const int detalhe : {1, 3})
        Inserir("LCTOCTBRELACLCDPR", {{"CHAVELCTOCTB", 2}, {"CODIGOEMPRESADET", 1}, {"CHAVELCTOCTBDET", detalhe}});
    Abrir();
    // The current row is entry 1, a detail. "Não" leaves everything; "Sim" takes its master 2 and
    // the other detail 3 along.
    respostas.Fila = {"Não", "Sim"};
    EXPECT_EQ(Excluir(), "Operação cancelada.");
    EXPECT_EQ(Excluir(), "");
    EXPECT_EQ(Texto(Dados(), "CHAVELCTOCTB"), "4");
}

// ---- fields

TEST_F(Entries, AccountsAreTypedInManyWaysAndFillTheComplement)
{
    Executar("update PLANOESPEC set APELIDOCONTA = 'cx' where CONTACTB = 11");
    Executar("update PLANOESPEC set CLASSIFCONTA = '1.1.01.001.0034' where CONTACTB = 12"); // the digits of a CPF
    Executar("insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, INSCRFEDERAL) values (8, 'Ana', '529.982.247-25')");
    Inserir("PESSOACONTACTB", {{"CODIGOPESSOA", 8}, {"CONTACTBFOR", Capital}});
    Executar(
        "insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (5, 'Pago a [DicTextoContaCredUpper] NF [Nota] de [DICDATAMESANOANTERIOR]')");
    Abrir();
    Dados().Append();
    TField &credito = Dados()["CONTACTBCRED"], &complemento = Dados()["COMPLHIST"];
    // In order: the number, 0 to clear the field, the digits of a person's CPF, which lead to that
    // person's account 21, a classification, a classification with as many digits as a CPF, and a
    // nickname in other case. The fifth must still be read as a classification.
    for (const auto &[texto, conta] :
         {std::pair("12", "12"), {"0", ""}, {"52998224725", "21"}, {"4.2", "42"}, {"1.1.01.001.0034", "12"}, {"CX", "11"}}) {
        credito.SetText(texto);
        EXPECT_EQ(credito.AsString(), conta) << texto;
    }
    // A text that leads to no account is an error, and so are mere blanks; neither may clear the
    // field in silence.
    for (const char *texto : {"nada", "  "})
        EXPECT_THROW(credito.SetText(texto), EnField);

    Dados()["DATALCTOCTB"] = Dia(10);
    Dados()["CODIGOHISTCTB"].SetText("5");
    // The complement keeps one slot for each placeholder, closed by a bar: the credit account in
    // upper case, the note still empty, and the month before May.
    EXPECT_EQ(complemento.AsString(), "CAIXA||04/2024|");
    complemento = "Caixa 2|77|em 04/2024|";
    // The history mentions the credit account alone, so a new debit leaves the typed text as it
    // is. A new credit replaces the first slot and keeps "77" and "em 04/2024".
    Dados()["CONTACTBDEB"] = Luz;
    EXPECT_EQ(complemento.AsString(), "Caixa 2|77|em 04/2024|");
    credito = Banco;
    EXPECT_EQ(complemento.AsString(), "BANCO|77|em 04/2024|");
    // A text without a bar goes into the slot that has to be typed, with the others worked out
    // afresh. A text with bars of its own stays as typed, and an emptied one stays empty.
    for (const auto &[digitado, fica] : {std::pair("123", "BANCO|123|04/2024|"), {"Caixa|123", "Caixa|123"}, {"", ""}}) {
        complemento = digitado;
        Sair("COMPLHIST");
        EXPECT_EQ(complemento.AsString(), fica) << digitado;
    }

    Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (6, 'Aluguel de [DICDATAMESANOATUAL]')");
    // Another history brings its own slots: the three of history 5 give way to the single month of
    // May. What somebody added behind the month, "sala 2", is kept.
    for (const auto &[antes, fica] : {std::pair("BANCO|123|04/2024|", "05/2024|"), {"04/2024|sala 2", "05/2024|sala 2"}}) {
        Dados()["CODIGOHISTCTB"] = 5;
        complemento = antes;
        Dados()["CODIGOHISTCTB"] = 6;
        EXPECT_EQ(complemento.AsString(), fica);
    }

    // What is stored stays so until somebody types.
    for (const char *gravado : {"Sem nomes", "|77||"}) {
        Dados().Cancel();
        Executar("delete from LCTOCTB");
        Lancar(1, Lancamento(Dia(10), Luz, Banco, 5, {{"CODIGOHISTCTB", 5}, {"COMPLHIST", gravado}}));
        Abrir();
        // Editing and leaving the fields types nothing, so even a text whose slots don't fit the
        // history has to survive.
        Dados().Edit();
        for (const char *campo : {"DATALCTOCTB", "COMPLHIST"})
            Sair(campo);
        EXPECT_EQ(Dados()["COMPLHIST"].AsString(), gravado);
    }
}

TEST_F(Entries, QuoteCurrencyAndReaisFollowEachOther)
{
    UsarDolar(true);
    // No quote exists for the 10th itself, so the entry has to fall back on that of the 9th.
    Cotar(Dia(9), 5.25);
    // Banco gets another kind of quote than the other accounts. With Banco as credit none is
    // suggested; with Caixa it is 5.25.
    Executar("update PLANOESPEC set TIPOCOTACAO = iif(CONTACTB = 12, 3, 2)");
    const TMapLctoCtb &lcto = Abrir().Lcto;
    Dados().Append();
    for (const auto &[campo, valor] : Lancamento(Dia(10), Luz, Banco, 1050))
        Dados()[campo] = valor;
    EXPECT_TRUE(lcto.VALORLCTOMOEDA->Visible && lcto.VALORLCTOMOEDA->Caption() == "Valor US$");
    cadastro->SugerirCotacaoMoeda();
    EXPECT_TRUE(lcto.COTACAOMOEDA.IsNull());
    Dados()["CONTACTBCRED"] = Caixa;
    cadastro->SugerirCotacaoMoeda();
    Sair("COTACAOMOEDA");
    // 1050 divided by 5.25 is 200.
    EXPECT_EQ(lcto.VALORLCTOMOEDA.AsFloat(), 200);
    Dados()["VALORLCTOMOEDA"] = 210;
    Sair("VALORLCTOMOEDA");
    // Typing the dollars turns the sum round: 210 times 5.25 is 1102.5.
    EXPECT_EQ(lcto.VALORLCTOCTB.AsFloat(), 1102.5);
    // 1100 no longer agrees with 210 times 5.25, which is asked about and not corrected. The
    // balance in the currency takes the 210 as typed.
    Dados()["VALORLCTOCTB"] = 1100;
    Sair("VALORLCTOCTB");
    EXPECT_THAT(respostas.Perguntas.value(0), Diz("não esta fechando"));
    Dados().Post();
    EXPECT_EQ(Ler("select VALORDEB from SALDOCTBMOEDA where CONTACTB = 42"), "210");

    // What the exchange rate alone has changed is keyed in reais, with a 0 beside them.
    Dados().Edit();
    // A 0 in the currency must not be multiplied out, or the 1100 would be lost.
    Dados()["VALORLCTOMOEDA"] = 0;
    for (const char *campo : {"VALORLCTOMOEDA", "VALORLCTOCTB"})
        Sair(campo);
    EXPECT_EQ(Texto(Dados(), "VALORLCTOMOEDA;VALORLCTOCTB"), "0 1100");

    // A standard entry brings its reais, and may be stored from its date.
    ASSERT_EQ(Gravar(Lancamento(Dia(10), Luz, Caixa, 525)), "");
    // No field was left here, so Post itself has to divide 525 by 5.25.
    EXPECT_EQ(Dados()["VALORLCTOMOEDA"].AsFloat(), 100);
}

TEST_F(Entries, WhoOnlyPassesThroughTheCurrencyFieldsChangesNoAmount)
{
    UsarDolar(true);
    Cotar(Dia(9), 6);
    Executar("update PLANOESPEC set TIPOCOTACAO = 2");
    // The reais were typed, and the dollars follow from them; the reais were corrected on purpose; there was no quote.
    for (int chave = 1;
         const auto &[cotacao, moeda, reais] : {std::tuple(Variant(5.1234), 195.18, 1000.0), {5, 200, 2000}, {{}, 200, 1000}}) {
        Lancar(chave, Lancamento(Dia(10), Luz, Caixa, reais, {{"COTACAOMOEDA", cotacao}, {"VALORLCTOMOEDA", moeda}}));
        Abrir();
        Dados().Locate("CHAVELCTOCTB", chave++);
        Dados().Edit();
        // Entering comes before leaving, as it would at the form, so that the handlers can tell a
        // changed quote from one that was just passed.
        Dados()["COTACAOMOEDA"].Definicao.OnEnter(Dados()["COTACAOMOEDA"]);
        for (const char *campo : {"COTACAOMOEDA", "VALORLCTOMOEDA", "VALORLCTOCTB"})
            Sair(campo);
        EXPECT_EQ(Dados()["VALORLCTOCTB"].AsFloat(), reais);
        // A quote that was really typed does count: 4 times 200 gives 800, whatever the reais were
        // before.
        Dados()["COTACAOMOEDA"] = 4;
        Sair("COTACAOMOEDA");
        EXPECT_EQ(Dados()["VALORLCTOCTB"].AsFloat(), 4 * moeda);
        Dados().Cancel();
    }
    EXPECT_EQ(respostas.Perguntas, QStringList());
}

TEST_F(Entries, ACorrectedDateBringsItsOwnQuote)
{
    UsarDolar(true);
    // The quote is 5 from the 2nd and 6 from the 9th on, so an entry of the 10th uses 6 and one of
    // the 3rd uses 5.
    Cotar(Dia(2), 5);
    Cotar(Dia(9), 6);
    Executar("update PLANOESPEC set TIPOCOTACAO = 2");
    Abrir();
    // Types like a person: enter the field, change it, leave it. Not all fields have an entry
    // handler, hence the check.
    const auto em = [this](const char *campo, const Variant &valor) {
        if (const auto &entrar = Dados()[campo].Definicao.OnEnter)
            entrar(Dados()[campo]);
        Dados()[campo] = valor;
        Sair(campo);
    };
    // Walks through the three fields without typing and returns quote, dollars and reais.
    const auto passar = [this] {
        Dados()["COTACAOMOEDA"].Definicao.OnEnter(Dados()["COTACAOMOEDA"]);
        for (const char *campo : {"COTACAOMOEDA", "VALORLCTOMOEDA", "VALORLCTOCTB"})
            Sair(campo);
        return QString("%1 %2 %3")
            .arg(Dados()["COTACAOMOEDA"].AsFloat())
            .arg(Dados()["VALORLCTOMOEDA"].AsFloat())
            .arg(Dados()["VALORLCTOCTB"].AsFloat());
    };
    struct TnCaso {
        std::vector<std::pair<const char *, Variant>> Digitados;
        const char *Antes, *Depois; ///< on the 10th, and corrected to the 3rd
    };
    // The amount typed last is the one that holds, and the other follows the new quote: 100
    // dollars become 500 reais, but 600 typed reais become 120 dollars. A typed quote of 7
    // survives the new date; once it is erased, the suggested one is back.
    const TnCaso casos[] = {
        {{{"VALORLCTOMOEDA", 100}}, "6 100 600", "5 100 500"},
        {{{"VALORLCTOCTB", 600}}, "6 100 600", "5 120 600"},
        {{{"COTACAOMOEDA", 7}, {"VALORLCTOMOEDA", 100}}, "7 100 700", "7 100 700"},
        {{{"COTACAOMOEDA", 7}, {"VALORLCTOMOEDA", 100}, {"COTACAOMOEDA", {}}}, "6 100 600", "5 100 500"},
        {{{"VALORLCTOCTB", 600}, {"VALORLCTOMOEDA", 90}}, "6 90 540", "5 90 450"},
    };
    for (const auto &caso : casos) {
        Dados().Append();
        // The amount is left out, since even a 0 would count as set before the typing starts.
        for (const auto &[campo, valor] : Lancamento(Dia(10), Luz, Caixa, 0))
            if (campo != "VALORLCTOCTB")
                Dados()[campo] = valor;
        passar();
        for (const auto &[campo, valor] : caso.Digitados)
            em(campo, valor);
        EXPECT_EQ(passar(), caso.Antes);
        em("DATALCTOCTB", Dia(3));
        EXPECT_EQ(passar(), caso.Depois) << caso.Antes;
        Dados().Cancel();
    }
    EXPECT_EQ(respostas.Perguntas, QStringList());

    ASSERT_EQ(Gravar(Lancamento(Dia(10), Luz, Caixa, 600, {{"COTACAOMOEDA", 6}, {"VALORLCTOMOEDA", 100}})), "");
    // A stored entry is asked about when its date changes. "Não" keeps 6 100 600, and "Sim" gives
    // 5 100 500.
    for (const auto &[resposta, esperado] : {std::pair{"Não", "6 100 600"}, {"Sim", "5 100 500"}}) {
        respostas.Fila = {resposta};
        ASSERT_EQ(Alterar({{"DATALCTOCTB", Dia(3)}}), "");
        EXPECT_EQ(Texto(Dados(), "COTACAOMOEDA;VALORLCTOMOEDA;VALORLCTOCTB"), esperado);
        EXPECT_THAT(respostas.Perguntas.value(0), Diz("Calcular de novo \"Cotação\" e \"Valor R$\"?"));
        // Back to the 10th without a new calculation. The second round ends at 5 100 500, which
        // the split below builds on.
        respostas.Fila = {"Não"};
        ASSERT_EQ(Alterar({{"DATALCTOCTB", Dia(10)}}), "");
        respostas.Perguntas.clear();
    }

    // The quote alone: its splits have shares in the currency, too.
    Inserir("CENTROCUSTO", {{"CODIGOCENTROCUSTO", 1}, {"TIPOCENTROCUSTO", 2}, {"CLASSIFCENTROCUSTO", "1"}});
    Inserir("LCTOGER",
            {{"CHAVELCTOCTB", 1},
             {"NATURLCTOCTB", 1},
             {"CODIGOCENTROCUSTO", 1},
             {"CONTACTB", Luz},
             {"DATALCTOCTB", Dia(10)},
             {"VALORLCTOGER", 250},
             {"VALORLCTOGERMOEDA", 50}});
    // 4 times 125 is 500 again, so the reais stay and just the dollars move. The split holds half
    // of the entry, 250 of 500, and has to follow from 50 to 62.5.
    ASSERT_EQ(Alterar({{"COTACAOMOEDA", 4}, {"VALORLCTOMOEDA", 125}}), "");
    EXPECT_EQ(Ler("select VALORLCTOGER, VALORLCTOGERMOEDA from LCTOGER"), "250 62.5");
}

TEST_F(Entries, AStandardEntryFillsOneRowAfterTheOther)
{
    Inserir("TABLCTOCTBPROGESPEC", {{"CODIGOLCTOPROG", 1}, {"DESCRLCTOPROG", "Mês"}});
    // Account, sequence and amount share one number, so the rows expected later, "41 41" and "42
    // 42", show at once which one was used.
    for (const int conta : {Aluguel, Luz})
        Inserir("TABLCTOCTBPROGESPECDET",
                {{"CODIGOLCTOPROG", 1},
                 {"SEQUENCIA", conta},
                 {"TIPOCODIGOESTAB", 3},
                 {"CODIGOESTAB", 1},
                 {"CONTACTBDEB", conta},
                 {"VALORLCTOCTB", conta}});
    Inserir("TABLCTOCTBPROGESPEC", {{"CODIGOLCTOPROG", 2}, {"DESCRLCTOPROG", "Outro"}});
    Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (5, 'Aluguel de [DICDATAMESANOATUAL]')");
    Inserir("TABLCTOCTBPROGESPECDET",
            {{"CODIGOLCTOPROG", 2},
             {"SEQUENCIA", 1},
             {"TIPOCODIGOESTAB", 3},
             {"CODIGOESTAB", 1},
             {"CONTACTBDEB", Capital},
             {"CODIGOHISTCTB", 5}});
    EntrarSemDireitos({"DireitoAlteraDadoFixoLancamentoProg"});
    Abrir(false, "TnCtbDMLctoCtbProgramado");
    Dados().Append();
    // Leaving the programme field empty is an error.
    EXPECT_THROW(Sair("CODIGOLCTOPROG"), EnField);
    // Programme 2 fills in account 21 and a history whose month is known once the date is there.
    // Programme 1 then has to replace all of it.
    Dados()["CODIGOLCTOPROG"] = 2;
    Sair("CODIGOLCTOPROG");
    Dados()["DATALCTOCTB"] = Dia(10);
    Sair("DATALCTOCTB");
    EXPECT_EQ(Dados()["CONTACTBDEB"].AsString() + ' ' + Dados()["COMPLHIST"].AsString(), "21 05/2024|");
    Dados()["CODIGOLCTOPROG"] = 1;
    Sair("CODIGOLCTOPROG");
    // What the programme leaves open, such as the credit, can be typed; what it fixes can't, since
    // the user lacks the right to alter it.
    EXPECT_TRUE(cadastro->EdEnabledField("CONTACTBCRED") && !cadastro->EdEnabledField("CONTACTBDEB")
                && !cadastro->EdEnabledField("COMPLHIST"));
    const Valores resto{{"DATALCTOCTB", Dia(10)}, {"CONTACTBCRED", Caixa}};
    // The first store uses the row for 41 that is already open; the next new row is filled with 42
    // without choosing the programme again.
    ASSERT_EQ(Alterar(resto), "");
    ASSERT_EQ(Gravar(resto), "");
    EXPECT_FALSE(cadastro->EdEnabledField("CONTACTBCRED"));
    EXPECT_EQ(Texto(cadastro->Programados, "CONTACTBDEB;VALORLCTOCTB"), "41 41, 42 42");
    // What is stored is corrected, not filled in again: entries of the programme, and ordinary ones.
    Lancar(9, Lancamento(Dia(10), Capital, Caixa, 5));
    cadastro->Refresh();
    QStringList contas;
    // Leaving the programme field of a stored row must not fill it in again, or the accounts would
    // no longer be 41, 42 and 21.
    Dados().ForEach([&] {
        Dados().Edit();
        Sair("CODIGOLCTOPROG");
        contas << Dados()["CONTACTBDEB"].AsString();
        Dados().Cancel();
    });
    EXPECT_EQ(contas.join(' '), "41 42 21");
    // The programme has run through its rows, so a new row starts empty and open.
    Dados().Append();
    EXPECT_TRUE(Dados()["CODIGOLCTOPROG"].IsNull() && cadastro->EdEnabledField("CONTACTBDEB"));
    EXPECT_TRUE(cadastro->PegarJsonConfigExtra()["DireitoAlteraDadoFixoLancamentoProg"].toBool());
}

TEST_F(Entries, AStandardEntryLeavesTheBranchToThePerson)
{
    Inserir("TABLCTOCTBPROGESPEC", {{"CODIGOLCTOPROG", 1}, {"DESCRLCTOPROG", "Mês"}});
    for (const int conta : {Aluguel, Luz})
        Inserir("TABLCTOCTBPROGESPECDET",
                {{"CODIGOLCTOPROG", 1}, {"SEQUENCIA", conta}, {"TIPOCODIGOESTAB", 1}, {"CONTACTBDEB", conta}, {"VALORLCTOCTB", 5}});
    // With no branch selected and none in the programme, the field has to stay empty and open to
    // typing.
    Selecao().SetParam("CodigoEstab", {});
    Abrir(false, "TnCtbDMLctoCtbProgramado");
    Dados().Append();
    Dados()["CODIGOLCTOPROG"] = 1;
    Sair("CODIGOLCTOPROG");
    EXPECT_TRUE(Dados()["CODIGOESTAB"].IsNull() && cadastro->EdEnabledField("CODIGOESTAB"));
    ASSERT_EQ(Alterar({{"DATALCTOCTB", Dia(10)}, {"CONTACTBCRED", Caixa}, {"CODIGOESTAB", 1}}), "");
    Dados().Append();
    EXPECT_EQ(Dados()["CODIGOESTAB"].AsInteger(), 1) << "as in the row before";
}

TEST_F(Entries, WhatOneStandardEntryHasOfItsOwnGoesWithIt)
{
    CriarEstabelecimento(1, 2);
    // Both rows name branch 2, but just kind 3 imposes it; with kind 1 the person's choice stands.
    for (const auto &[programa, tipo] : {std::pair{1, 3}, {2, 1}}) {
        Inserir("TABLCTOCTBPROGESPEC", {{"CODIGOLCTOPROG", programa}, {"DESCRLCTOPROG", "Mês"}});
        Inserir("TABLCTOCTBPROGESPECDET",
                {{"CODIGOLCTOPROG", programa}, {"SEQUENCIA", 1}, {"TIPOCODIGOESTAB", tipo}, {"CODIGOESTAB", 2}, {"CONTACTBDEB", Luz}});
    }
    Abrir(false, "TnCtbDMLctoCtbProgramado");
    for (const Variant &escolhida : {Variant(1), Variant()}) {
        Dados().Append();
        Dados()["CODIGOESTAB"] = escolhida;
        // Switches back and forth: the 2 that programme 1 brings must go with it, and the branch
        // chosen before, or its absence, must come back.
        for (const auto &[programa, estab] : {std::pair(1, Variant(2)), {2, escolhida}, {1, 2}, {2, escolhida}}) {
            Dados()["CODIGOLCTOPROG"] = programa;
            Sair("CODIGOLCTOPROG");
            EXPECT_EQ(Dados()["CODIGOESTAB"].AsString(), estab.AsString()) << programa;
        }
        Dados().Cancel();
    }

    // The same with a batch and the origin that it imposes.
    for (const int lote : {1, 2})
        Inserir("LOTECTB", {{"CODIGOLOTECTB", lote}, {"CODIGOORIGLCTOCTB", lote == 1 ? Variant("TF") : Variant()}});
    Abrir();
    Dados().Append();
    for (const auto &[lote, origem] : {std::pair{1, "TF"}, {2, "CB"}}) {
        Dados()["CODIGOLOTECTB"] = lote;
        EXPECT_EQ(Dados()["CODIGOORIGLCTOCTB"].AsString(), origem);
    }
}

TEST_F(Entries, TheMonthInATextIsThatOfTheEntry)
{
    Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (5, 'Aluguel de [DICDATAMESANOATUAL]')");
    // Without a history the placeholder is replaced once, and the result is plain text that a
    // later date leaves alone. With history 5 the month follows the date from May to June, while
    // the word "maio" was given by hand and stays.
    static const struct {
        Variant Historico;
        const char *Complemento, *Esperado, *Corrigido;
    } Casos[] = {{{}, "Aluguel de [DicDataMesAnoAtual]", "Aluguel de 05/2024", "Aluguel de 05/2024"},
                 {5, "[DICDATAMESANOATUAL]", "05/2024|", "06/2024|"},
                 {5, "", "05/2024|", "06/2024|"},
                 {5, "maio", "maio|", "maio|"}};
    // The selection reaches to the end of June, or the second date would be refused.
    Selecao().SetParam("DataLctoCtb_MENORIGUAL", Dia(30, 6));
    for (int codigo = 1; const auto &caso : Casos) {
        Inserir("TABLCTOCTBPROGESPEC", {{"CODIGOLCTOPROG", codigo}, {"DESCRLCTOPROG", "Mês"}});
        Inserir("TABLCTOCTBPROGESPECDET",
                {{"CODIGOLCTOPROG", codigo},
                 {"SEQUENCIA", 1},
                 {"TIPOCODIGOESTAB", 3},
                 {"CODIGOESTAB", 1},
                 {"CONTACTBDEB", Luz},
                 {"CODIGOHISTCTB", caso.Historico},
                 {"COMPLHIST", caso.Complemento}});
        Abrir(false, "TnCtbDMLctoCtbProgramado");
        Dados().Append();
        Dados()["CODIGOLCTOPROG"] = codigo++;
        Sair("CODIGOLCTOPROG");
        for (const auto &[dia, esperado] : {std::pair(Dia(10), caso.Esperado), {Dia(10) + 31, caso.Corrigido}}) {
            Dados()["DATALCTOCTB"] = dia;
            Sair("DATALCTOCTB");
            EXPECT_EQ(Dados()["COMPLHIST"].AsString(), esperado) << caso.Complemento;
        }
        Dados().Cancel();
    }
}

TEST_F(Entries, AStandardEntryLeavesTheRegistryBesideItAlone)
{
    Inserir("TABLCTOCTBPROGESPEC", {{"CODIGOLCTOPROG", 1}, {"DESCRLCTOPROG", "Mês"}});
    for (const int conta : {Aluguel, Luz})
        Inserir("TABLCTOCTBPROGESPECDET",
                {{"CODIGOLCTOPROG", 1},
                 {"SEQUENCIA", conta},
                 {"TIPOCODIGOESTAB", 3},
                 {"CODIGOESTAB", 1},
                 {"CONTACTBDEB", conta},
                 {"VALORLCTOCTB", 5}});
    Abrir(false, "TnCtbDMLctoCtbProgramado");
    Dados().Append();
    Dados()["CODIGOLCTOPROG"] = 1;
    Sair("CODIGOLCTOPROG");
    const Valores resto{{"DATALCTOCTB", Dia(10)}, {"CONTACTBCRED", Caixa}};
    ASSERT_EQ(Alterar(resto), "");

    // A second registry is opened while the first is halfway through its programme. It must show
    // neither the programme field nor the account of the next row.
    const auto comum = ExigirDMNovo<TnCtbDMLctoCtb>("TnCtbDMLctoCtb");
    comum->nClientDataSetOpen();
    comum->CriarForm();
    comum->nClientDataSet.Append();
    EXPECT_FALSE(comum->Lcto.CODIGOLCTOPROG->Visible);
    EXPECT_TRUE(comum->Lcto.CONTACTBDEB.IsNull());
    comum->nClientDataSet.Cancel();

    // The first registry goes on where it was and takes 42.
    ASSERT_EQ(Gravar(resto), "");
    EXPECT_EQ(Texto(cadastro->Programados, "CONTACTBDEB"), "41, 42");
}

TEST_F(Entries, StandardEntriesAreNoWayAroundTheRightsOfEntries)
{
    EntrarSemDireitos({"actTnCtbDMLctoCtb"});
    Lancar(1, Lancamento(Dia(10), Luz, Caixa, 1));
    Abrir(false, "TnCtbDMLctoCtbProgramado");
    // The derived registry is judged by the right to ordinary entries, so without that right it
    // can't even be read.
    EXPECT_FALSE(UsuarioPode(*cadastro, ndLer));

    auto direitos = TnDMDireitoUsuario::Ler(7, PegarModuloAtual());
    // Raises the right to including and no further; Atualizar below makes it count. The user can
    // now store an entry but neither delete nor change one, and the amounts stay 1 and 2.
    direitos[TnAction{.Name = "actTnCtbDMLctoCtb"}.CodigoObjeto()] = ndIncluir;
    TnDMDireitoUsuario::Gravar(7, PegarModuloAtual(), direitos);
    DireitoUsuario().Atualizar();
    EXPECT_EQ(Gravar(Lancamento(Dia(10), Luz, Caixa, 2)), "");
    EXPECT_THROW(Dados().Delete(), Exception);
    EXPECT_THAT(Alterar({{"VALORLCTOCTB", 3}}), Diz("direito"));
    EXPECT_EQ(Ler("select VALORLCTOCTB from LCTOCTB order by CHAVELCTOCTB"), "1, 2");
}

// ---- companions

TEST_F(Entries, CompanionsOpenAfterAPostWhereTheyAreDue)
{
    Executar("update CFGEMPRESACTB set UTILLISTAULTIMOSLCTOCTB = '1'");
    Abrir();
    // Nothing opens after this store; the two companions come once ESTAB carries CAEPF 2 and the
    // entry has origin "XX".
    ASSERT_EQ(Gravar(Lancamento(Dia(10), Luz, Caixa, 1)), "");
    Executar("update ESTAB set CAEPF = 2");
    ASSERT_EQ(Gravar(Lancamento(Dia(10), Luz, Caixa, 2, {{"CODIGOORIGLCTOCTB", "XX"}})), "");
    EXPECT_EQ(respostas.Perguntas.join('/').trimmed(), "Data da Ocorrência do Lançamento Extemporâneo/Lançamento Contábil - Registro Q100");
    // The list of last entries starts with the newest, which is key 2.
    EXPECT_EQ(cadastro->PegarJsonConteudo()["grids"][0]["Últimos Lançamentos"][0]["CHAVELCTOCTB"].toString(), "2");

    const auto extemporaneo = ExigirDMNovo<TnCtbDMLctoCtbExtemp>("TnCtbDMLctoCtbExtemp");
    extemporaneo->CodigoEmpresa = extemporaneo->CodigoEstab = 1;
    extemporaneo->ChaveLcto = 2;
    extemporaneo->CarregarLctoCtb();
    extemporaneo->Campo("DATAEXTEMP") = EncodeDate(2019, 12, 31);
    // 31 December 2019 is refused until the option row below sets the beginning to 1 January 2020,
    // the day after it. The row stays in edit, so the same Post works then.
    EXPECT_THROW(extemporaneo->nClientDataSet.Post(), EnField);
    UsarSPED();
    Inserir("OPCAOSPEDCTBDET", {{"DATAOPCAO", Dia(1, 1)}, {"CODIGOESTAB", 1}, {"DATAINIGER", EncodeDate(2020, 1, 1)}});
    extemporaneo->nClientDataSet.Post();
    extemporaneo->CarregarLctoCtb();
    // The companion row exists by now, so loading has to edit it instead of adding a second.
    EXPECT_EQ(extemporaneo->nClientDataSet.State(), dsEdit);

    const auto q100 = ExigirDMNovo<TnCtbDMLctoCtbQ100>("TnCtbDMLctoCtbQ100");
    q100->Editar(1, 2);
    // "111" makes the bank account a required field; "000" clears and locks it, so no account is
    // left over from the former choice.
    q100->Campo("ORIGEMRECURSO") = "111";
    q100->Campo("CODIGOCONTABANCARIA") = 1;
    EXPECT_TRUE(q100->Campo("CODIGOCONTABANCARIA").Required);
    q100->Campo("ORIGEMRECURSO") = "000";
    EXPECT_TRUE(q100->Campo("CODIGOCONTABANCARIA").IsNull() && !q100->EdEnabledField("CODIGOCONTABANCARIA"));
}

TEST_F(Entries, ParticipantsBelongToTheirAccounts)
{
    for (const int participante : {1, 2})
        Inserir("PARTICIPANTE", {{"CODIGOPART", participante}, {"NOME", "Ana"}, {"SIGLAESTADO", "SC"}, {"DATAINICIAL", Dia(1)}});
    // Luz accepts participant 1 alone, while Caixa has no list.
    Inserir("PLANOESPECPARTICIPANTE", {{"CONTACTB", Luz}, {"CODIGOPART", 1}});
    Lancar(1, Lancamento(Dia(10), Luz, Caixa, 1));
    const auto participantes = ExigirDMNovo<TnCtbDMLctoCtbParticipante>("TnCtbDMLctoCtbParticipante");
    participantes->CodigoEmpresa = participantes->ChaveLctoCtb = 1;
    participantes->ContaDebito = Luz;
    participantes->ContaCredito = Caixa;
    participantes->FiltrarChaveLctoCtb();
    participantes->Campo("CODIGOPARTDEB") = participantes->Campo("CODIGOPARTCRED") = 2;
    // The refusal is due to the debit. Participant 2 stays on the credit side, where no list rules
    // it out.
    EXPECT_EQ(Recusa([&] { participantes->nClientDataSet.Post(); }), "Código do  Participante inválido!");
    participantes->Campo("CODIGOPARTDEB") = 1;
    participantes->nClientDataSet.Post();
    Abrir();
    // The participant belonged to the old debit account, so it is cleared with it; the credit side
    // keeps its 2.
    ASSERT_EQ(Alterar({{"CONTACTBDEB", Aluguel}}), "");
    EXPECT_EQ(Ler("select CODIGOPARTDEB, CODIGOPARTCRED from LCTOCTBPARTICIPANTE"), "- 2");
}

}
