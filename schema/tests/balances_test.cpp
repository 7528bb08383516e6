/*
 * Tests the balances that the database keeps by itself while entries, implanted balances and
 * zeroings are inserted, changed and deleted. The tests write through plain SQL and mostly compare
 * whole balance tables as text, by day or month, by history and in currency. Several let stations
 * write at once and check that no amount is lost. SetUp supplies the accounts, history and
 * currency that the rows name.
 */
#include "nBancoDeTeste.h"

namespace {

class Saldos : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        for (const int conta : {10, 20, 30})
            Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) values (1, ?, ?)", {conta, QString::number(conta)});
        Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (5, 'Aluguel')");
        Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA) values (1)");
        Executar("insert into MOEDA (CODIGOMOEDA, NOMEMOEDA) values (3, 'Dólar')");
        Executar("insert into OPCAOMOEDAFUNCIONAL (CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL, CODIGOMOEDA) values (1, 1, '2024-01-01', 3)");
    }

    static void Lancar(int chave, const QString &data, int debito, int credito, double valor)
    {
        // An account of 0 becomes null, which makes an entry with one side only. The value in
        // currency is 1 whatever valor is, so balances in currency count entries.
        Executar("insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, CONTACTBDEB, CONTACTBCRED, "
                 "VALORLCTOCTB, VALORLCTOMOEDA, CODIGOHISTCTB, DATAHORALCTOCTB, ORIGEMDADO) "
                 "values (1, ?, 1, ?, nullif(?, 0), nullif(?, 0), ?, 1, 5, current_timestamp, 2)",
                 {chave, data, debito, credito, valor});
    }

    /// "account day debit credit" of each row that isn't at rest.
    static QString Linhas(const QString &tabela)
    {
        // A balance that went back to zero and one that never had a row look the same here.
        return Valor(QString("select list(CONTACTB || ' ' || DATASALDO || ' ' || VALORDEB || ' ' || VALORCRED, ', ') from "
                             "(select * from %1 where VALORDEB <> 0 or VALORCRED <> 0 order by CONTACTB, DATASALDO)")
                         .arg(tabela))
            .AsString();
    }
};

TEST_F(Saldos, FollowAnEntryThroughItsLife)
{
    Lancar(1, "2024-05-10", 10, 20, 100);
    Lancar(2, "2024-05-11", 10, 0, 7.5);
    // Entry 2 has no credit, so account 20 shows just the 100 of entry 1. By month the debits of
    // account 10 meet on the first day: 100 + 7.5 = 107.50, and in currency 1 + 1 = 2.00.
    EXPECT_EQ(Linhas("SALDOCTB"), "10 2024-05-10 100.00 0.00, 10 2024-05-11 7.50 0.00, 20 2024-05-10 0.00 100.00");
    EXPECT_EQ(Linhas("SALDOCTBMENSAL"), "10 2024-05-01 107.50 0.00, 20 2024-05-01 0.00 100.00");
    EXPECT_EQ(Linhas("SALDOCTBMENSALHIST"), "10 2024-05-01 107.50 0.00, 20 2024-05-01 0.00 100.00");
    EXPECT_EQ(Linhas("SALDOCTBMOEDAMENSAL"), "10 2024-05-01 2.00 0.00, 20 2024-05-01 0.00 1.00");

    // Account, date and value change at once, so the old amounts have to leave May and the new
    // ones arrive in June. Account 10 keeps 7.50 in May, 20 falls to zero and drops out of the
    // text, and 30 gets the 90.
    Executar("update LCTOCTB set CONTACTBCRED = 30, DATALCTOCTB = '2024-06-01', VALORLCTOCTB = 90 where CHAVELCTOCTB = 1");
    EXPECT_EQ(Linhas("SALDOCTBMENSAL"), "10 2024-05-01 7.50 0.00, 10 2024-06-01 90.00 0.00, 30 2024-06-01 0.00 90.00");
    EXPECT_EQ(Linhas("SALDOCTBMOEDA"), "10 2024-05-11 1.00 0.00, 10 2024-06-01 1.00 0.00, 30 2024-06-01 0.00 1.00");

    // Without a history only the balances by history change.
    Executar("update LCTOCTB set CODIGOHISTCTB = null where CHAVELCTOCTB = 1");
    EXPECT_EQ(Linhas("SALDOCTBMENSALHIST"), "10 2024-05-01 7.50 0.00");
    EXPECT_EQ(Linhas("SALDOCTBMENSAL"), "10 2024-05-01 7.50 0.00, 10 2024-06-01 90.00 0.00, 30 2024-06-01 0.00 90.00");

    Executar("delete from LCTOCTB");
    for (const char *tabela : {"SALDOCTB", "SALDOCTBMENSAL", "SALDOCTBMENSALHIST", "SALDOCTBMOEDA", "SALDOCTBMOEDAMENSAL"})
        EXPECT_EQ(Linhas(tabela), "") << tabela;
}

TEST_F(Saldos, ImplantedBalancesAndZeroings)
{
    // Currency 0 leads to the plain balances, 3 to those in currency. NATUREZASALDO picks the
    // side: 1 gives 50.00 debit, -1 gives 9.00 credit.
    Executar(
        "insert into IMPLSALDOCTB (CODIGOEMPRESA, CODIGOESTAB, CODIGOMOEDA, CONTACTB, DATASALDO, NATUREZASALDO, VALORSALDO, TIPOLANCAMENTO) "
        "values (1, 1, 0, 10, '2024-01-31', 1, 50, 'LN')");
    Executar(
        "insert into IMPLSALDOCTB (CODIGOEMPRESA, CODIGOESTAB, CODIGOMOEDA, CONTACTB, DATASALDO, NATUREZASALDO, VALORSALDO, TIPOLANCAMENTO) "
        "values (1, 1, 3, 20, '2024-01-31', -1, 9, 'LN')");
    EXPECT_EQ(Linhas("SALDOCTB"), "10 2024-01-31 50.00 0.00");
    EXPECT_EQ(Linhas("SALDOCTBMOEDA"), "20 2024-01-31 0.00 9.00");
    Executar("update IMPLSALDOCTB set NATUREZASALDO = -1, VALORSALDO = 40 where CONTACTB = 10");
    // The new figure replaces the old one, side included: no trace of the 50.00 debit is left.
    EXPECT_EQ(Linhas("SALDOCTB"), "10 2024-01-31 0.00 40.00");

    Executar(
        "insert into ZERAMENTOCTBMOEDA (CODIGOEMPRESA, CHAVEZERAMENTO, CODIGOESTAB, DATAZERAMENTO, TIPOLANCAMENTO, CONTACTBDEB, CONTACTBCRED, "
        "VALORZERAMENTO) values (1, 1, 1, '2024-01-31', 'LN', 20, 30, 9)");
    // Account 20 now has 9.00 on both sides. It nets to nothing but is still listed, since neither
    // column is zero.
    EXPECT_EQ(Linhas("SALDOCTBMOEDA"), "20 2024-01-31 9.00 9.00, 30 2024-01-31 0.00 9.00");
    Executar("delete from ZERAMENTOCTBMOEDA");
    EXPECT_EQ(Linhas("SALDOCTBMOEDA"), "20 2024-01-31 0.00 9.00");
}

TEST_F(Saldos, ABatchProcessLeavesThemAloneOnItsOwnConnectionOnly)
{
    // A USER_SESSION variable lives with its connection, so it doesn't reach the second one below.
    Valor("select rdb$set_context('USER_SESSION', 'GATILHOS', 'N') from RDB$DATABASE");
    Lancar(1, "2024-05-10", 10, 20, 100);
    EXPECT_EQ(Linhas("SALDOCTB"), "");

    TnDMConexao outra;
    outra.Conectar(nDMConexao.Config());
    outra.ExecutarSQLDireto("update LCTOCTB set CONTACTBDEB = 30, VALORLCTOCTB = 80 where CHAVELCTOCTB = 1");
    // The changed entry has to count in full. Mere differences would leave account 20 at 80 - 100
    // = -20, because the insert was never counted, and would give account 10 a row.
    EXPECT_EQ(Linhas("SALDOCTB"), "20 2024-05-10 0.00 80.00, 30 2024-05-10 80.00 0.00");
}

// Ten entries to a transaction, odd stations through the accounts upwards and even ones downwards.
TEST_F(Saldos, StationsThatPostWholeTransactionsTakeTurns)
{
    for (int conta = 101; conta <= 110; ++conta)
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) values (1, ?, '1')", {conta});
    // Station, round and account make the key unique: 2, 3 and 101 give 2003101. The filter leaves
    // out the accounts of SetUp. Opposite orders over the same ten balances could end in a
    // deadlock if the stations didn't take turns.
    EmParalelo(6, 50,
               "insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, CONTACTBDEB, VALORLCTOCTB, DATAHORALCTOCTB) "
               "select 1, E * 1000000 + V * 1000 + CONTACTB, 1, date '2024-05-01', CONTACTB, 1, current_timestamp from PLANOESPEC "
               "cross join (select cast(:ESTACAO as integer) E, cast(:VEZ as integer) V from RDB$DATABASE) "
               "where CONTACTB > 100 order by iif(mod(E, 2) = 0, CONTACTB, -CONTACTB)");
    // 6 stations, 50 rounds and 10 accounts make 3,000 entries. Each account gets 6 * 50 = 300 of
    // them at 1 each, all on one day and so in one row.
    EXPECT_EQ(Valor("select count(*) from LCTOCTB").AsInteger(), 3000);
    EXPECT_EQ(Valor("select count(*) from SALDOCTB where VALORDEB = 300").AsInteger(), 10);
}

// Each station moves its own entries to and fro between two accounts, all in one statement.
TEST_F(Saldos, StationsThatChangeEntriesTakeTurnsToo)
{
    // Keys 0, 3 and 6 start on account 20, the other five on 10.
    for (int chave = 0; chave < 8; ++chave)
        Lancar(chave, "2024-05-10", chave % 3 ? 10 : 20, 0, 1);
    // 30 - 10 = 20 and 30 - 20 = 10, so each round swaps the accounts. Station 1 has keys 0 and 4,
    // station 2 has 1 and 5, and so on. The number of rounds has to be odd: after 41 the five and
    // the three have changed places, while an even number would end where it began.
    EmParalelo(4, 41, "update LCTOCTB set CONTACTBDEB = 30 - CONTACTBDEB where mod(CHAVELCTOCTB, 4) + 1 = :ESTACAO");
    EXPECT_EQ(Linhas("SALDOCTB"), "10 2024-05-10 3.00 0.00, 20 2024-05-10 5.00 0.00");
}

TEST_F(Saldos, BankLinesOfADeletedEntryAreOpenAgain)
{
    Lancar(1, "2024-05-10", 10, 20, 100);
    Lancar(2, "2024-05-10", 10, 20, 100);
    for (const int linha : {1, 2, 3, 4})
        Executar("insert into CONCBANCLCTO (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATALCTOBANC, SEQLCTOBANC, CONCILLCTOCTB, CHAVELCTOCTB) "
                 "values (1, 1, 10, '2024-05-10', ?, '1', ?)",
                 {linha, linha == 1 ? Variant(1) : Variant()});
    for (const auto &[chave, linha] : {std::pair(1, 2), {1, 3}, {2, 4}})
        Executar("insert into CONCBANCLCTOBANC (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOCTB, CONTACTB, DATALCTOBANC, SEQLCTOBANC) "
                 "values (1, 1, ?, 10, '2024-05-10', ?)",
                 {chave, linha});
    Executar("delete from LCTOCTB where CHAVELCTOCTB = 1");
    EXPECT_EQ(Valor("select list(SEQLCTOBANC) from CONCBANCLCTO where CONCILLCTOCTB = '1'").AsString(), "4");
}

// Into rows that don't exist yet, each station against the others' order of accounts.
TEST_F(Saldos, SeveralStationsPostAtOnce)
{
    // The sides depend on station plus round, so in each round two stations debit account 10 and
    // two debit 20. V / 5 is a whole-number division, which puts up to five rounds on a day and
    // keeps all 60 within May.
    EmParalelo(
        4, 60,
        "insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB, "
        "DATAHORALCTOCTB, ORIGEMDADO) "
        "select 1, E * 1000 + V, 1, date '2024-05-01' + V / 5, iif(mod(E + V, 2) = 0, 10, 20), iif(mod(E + V, 2) = 0, 20, 10), 1.01, "
        "current_timestamp, 2 from (select cast(:ESTACAO as integer) E, cast(:VEZ as integer) V from RDB$DATABASE)");
    // 4 * 60 = 240 entries, of which each account is debited by half and credited by half: 120 *
    // 1.01 = 121.20. The daily debits of both add up to 242.40.
    EXPECT_EQ(Linhas("SALDOCTBMENSAL"), "10 2024-05-01 121.20 121.20, 20 2024-05-01 121.20 121.20");
    EXPECT_EQ(Valor("select sum(VALORDEB) from SALDOCTB").AsFloat(), 242.40);
}

}
