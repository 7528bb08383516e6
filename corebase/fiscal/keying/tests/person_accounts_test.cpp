/*
 * Tests how a person gets a customer or supplier account number and how that account enters the
 * chart. Numbers come from the next free one, from the range of a person group or from a
 * reservation made by hand, depending on the company settings that each test writes with SQL.
 * Those settings are held in memory, so Configurar refreshes them after writing. The last tests
 * cover rollback, a second station and accounts chosen by hand.
 */
#include "nLivrosDeTeste.h"
#include "nFisDMControleEstab_U.h"
#include "nFisDMControlePessoa_U.h"
#include "nTransacao.h"
#include <QThread>
#include <future>

using nFisDMControlePessoa_U::ControlePessoa;

namespace {

class PersonAccounts : public Livros {
protected:
    void SetUp() override
    {
        Livros::SetUp();
        Linha("CFGPLANOESPEC", "CLASSIFCLIENTE, CLASSIFFORNEC", {"1.1.02", "2.1.01"});
        // The highest account is 998, so the first automatic number is 999.
        Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA", {998, "1"});
        Executar("update or insert into CFGEMPRESAGEM (CODIGOEMPRESA, USAPESSOACONTACTBAUTO, USAGRUPESSOAPADRAO) values (1, '1', '0')");
        // Group 1 has 1000 to 1002 for customers and 2000 to 2999 for suppliers. The small
        // customer range lets a test fill it.
        Executar("insert into GRUPESSOA values (1, 1000, 1002, 2000, 2999)");
    }
    static void Configurar(const QString &sql)
    {
        Executar(sql);
        nFisDMControleEstab_U::ControleEstab().Refresh();
    }
    // Switches from automatic numbering to the group's ranges; the refresh comes with the second
    // statement, after both settings are written.
    static void UsarGrupo()
    {
        Executar("update CFGPLANOESPEC set CODIGOGRUPESSOA = 1");
        Configurar("update CFGEMPRESAGEM set USAGRUPESSOAPADRAO = '1', USAPESSOACONTACTBAUTO = '0'");
    }
    static int64_t Cliente(int pessoa) { return ControlePessoa().ContaCli(1, 1, pessoa); }
    static int64_t Fornecedor(int pessoa) { return ControlePessoa().ContaFor(1, 1, pessoa); }
};

TEST_F(PersonAccounts, NoNumberIsGivenTwiceOrFromAGroupsRange)
{
    Executar("update CFGPLANOESPEC set CODIGOGRUPESSOA = 1");
    // 2500 lies in the supplier range and must not push the next automatic number up to 2501.
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA", {2500, "2"});
    Pessoa(8, 2, "");
    Pessoa(9, 2, "");
    EXPECT_EQ(Cliente(7), 999);
    // After 999 the next number would be 1000, but 1000 to 1002 belong to the group, so 1003 is
    // given.
    EXPECT_EQ(Fornecedor(7), 1003);
    EXPECT_EQ(Cliente(8), 1004);
    EXPECT_EQ(Cliente(9), 1005);
    // An unknown person gets 0 and no reservation.
    EXPECT_EQ(Cliente(99), 0);
    // Emptying the memory shows that 999 was stored and is not handed out anew.
    ControlePessoa().Refresh();
    EXPECT_EQ(Cliente(7), 999);
}

TEST_F(PersonAccounts, BranchesShareTheHeadOfficesAccountButKeepTheirOwn)
{
    Executar("insert into CFGPLANOPADRAO (CODIGOPADRAO, CONTAFINAL) values (1, 3000)");
    Configurar("update or insert into CFGEMPRESACTB (CODIGOEMPRESA, CODIGOPADRAO) values (1, 1)");
    // Numbering starts after CONTAFINAL, at 3001. Persons 10 and 11 share the first eight digits
    // of their registration and so one account; 12 and 13 have identical numbers, while 14 differs
    // in the last digit. For type 4 equal text doesn't join them.
    const std::tuple<int, int, const char *, int> pessoas[] = {{10, 2, "11.222.333/0001-81", 3001},
                                                               {11, 2, "11.222.333/0002-62", 3001},
                                                               {12, 1, "111.444.777-35", 3002},
                                                               {13, 1, "111.444.777-35", 3002},
                                                               {14, 1, "111.444.777-36", 3003},
                                                               {15, 4, "X1", 3004},
                                                               {16, 4, "X1", 3005}};
    for (const auto &[pessoa, tipo, inscricao, conta] : pessoas) {
        Pessoa(pessoa, tipo, inscricao);
        EXPECT_EQ(Cliente(pessoa), conta) << pessoa;
    }
    // Branch 11 now has a customer account of its own. Sharing the new supplier account 3006 must
    // not overwrite it.
    Executar("update PESSOACONTACTB set CONTACTBCLI = 50 where CODIGOPESSOA = 11");
    EXPECT_EQ(Fornecedor(10), 3006);
    EXPECT_EQ(Fornecedor(11), 3006);
    EXPECT_EQ(Valor("select CONTACTBCLI from PESSOACONTACTB where CODIGOPESSOA = 11"), 50);

    Executar("update OPCAOSISTEMA set USAMESMACONTACTBMATFIL = '0'");
    Pessoa(17, 2, "11.222.333/0003-43");
    // With sharing switched off, a further branch of the same company gets a new number.
    EXPECT_EQ(Cliente(17), 3007);
}

TEST_F(PersonAccounts, AGroupReservesBothUntilItsRangeIsFull)
{
    UsarGrupo();
    for (const int pessoa : {8, 9, 10})
        Pessoa(pessoa);
    // Person 8 already has 1002 for customers and lacks just the supplier account.
    Executar("insert into GRUPESSOACONTACTB values (1, 8, 1002, null)");
    EXPECT_EQ(Fornecedor(8), 2000);
    // Asking for one account reserves the other too: person 7 gets 1000 and, at once, 2001.
    EXPECT_EQ(Cliente(7), 1000);
    EXPECT_EQ(Cliente(9), 1001);
    // 1000, 1001 and 1002 are taken, so person 10 is refused and leaves no row behind.
    EXPECT_TRUE(
        Recusa([] { Cliente(10); }).startsWith("Não foi possível incluir a reserva de conta no Grupo: 1 para o Cliente/Fornecedor: 10"));
    EXPECT_EQ(Linhas("select CODIGOPESSOA, CONTACTBCLI, CONTACTBFOR from GRUPESSOACONTACTB order by 1"),
              "7,1000,2001; 8,1002,2000; 9,1001,2002");
}

TEST_F(PersonAccounts, AGroupPassesByAccountsThatACompanyHadBefore)
{
    UsarGrupo();
    Pessoa(8);
    for (const int conta : {1000, 2000, 2001})
        Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, DESCRCONTA", {conta, "1", "Bruno antigo"});
    CriarEmpresa(2);
    // Company 2 doesn't use the group, so its account 2002 doesn't stop person 7 from getting that
    // number.
    InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA", {2, 2002, "1"}); // of no group
    EXPECT_EQ(Cliente(7), 1001);
    EXPECT_EQ(Fornecedor(7), 2002);
    EXPECT_EQ(Cliente(8), 1002);
}

TEST_F(PersonAccounts, NothingIsReservedWhereTheCompanyDoesItByHand)
{
    Configurar("update CFGEMPRESAGEM set USAPESSOACONTACTBAUTO = '0'");
    EXPECT_TRUE(Recusa([] { Fornecedor(7); }).endsWith("Verifique a reserva da conta contábil para o Fornecedor: 7"));
    Linha("PESSOACONTACTB", "CODIGOPESSOA, CONTACTBFOR", {7, 40});
    EXPECT_EQ(Fornecedor(7), 40);
}

TEST_F(PersonAccounts, AReservationThatWasTakenBackIsForgotten)
{
    Pessoa(8);
    {
        // The transaction ends without a commit, so the reservation is undone. Person 8 then gets
        // 999, and person 7 must not be answered from memory. Here 1000 is free to use, as this
        // chart names no group.
        TnTransacao desfeita;
        EXPECT_EQ(Cliente(7), 999);
    }
    EXPECT_EQ(Cliente(8), 999);
    EXPECT_EQ(Cliente(7), 1000);
}

TEST_F(PersonAccounts, TheChartGetsTheAccountUnderItsClassification)
{
    Pessoa(8, 2, {}, "PR");
    Linha("CFGPLANOESPECPESSOA", "TIPOPESSOA, FORMAPESSOA, CLASSIFCONTA", {2, 4, "2.1.09"});
    ControlePessoa().ChecarContaFor(1, 7, 1001);
    ControlePessoa().ChecarContaFor(1, 8, 1002);
    ControlePessoa().ChecarContaCli(1, 99, 1003);
    // 1001 exists already as a supplier account, so this call leaves its classification and name
    // alone.
    ControlePessoa().ChecarContaCli(1, 8, 1001);
    EXPECT_EQ(
        Linhas("select CLASSIFCONTA, DESCRCONTA, NATURSALDO, APELIDOCONTA from PLANOESPEC where CONTACTB > 1000 order by CONTACTB"),
        QString(
            "2.1.01,Comercial Boreal 7,-1,COMERCIALB; 2.1.09,Comercial Boreal 8,-1,COMERCIALB; 1.1.02,Cliente não encontrado,1,CLIENTENAO"));
}

TEST_F(PersonAccounts, ANewAccountOfAnotherStationWaitsForTheSuppliersThatAreBeingPosted)
{
    const auto colega = [this] {
        EmParalelo(1, 1,
                   "execute block as begin insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA) "
                   "values (1, 999, '4.1', 'Viagens'); when gdscode unique_key_violation do begin end end");
    };
    TnTransacao lancando;
    ASSERT_EQ(Fornecedor(7), 999);
    const auto gravando = std::async(std::launch::async, colega);
    QThread::msleep(1000); // the other one has come to the lock
    EXPECT_EQ(Recusa([] { ControlePessoa().ChecarContaFor(1, 7, 999); }), "");
    lancando.Commit();
    gravando.wait();
    EXPECT_EQ(Linhas("select DESCRCONTA from PLANOESPEC where CONTACTB = 999"), "Comercial Boreal 7");
}

TEST_F(PersonAccounts, AnAccountThatWasChosenByHandMayBeAnExpense)
{
    Executar("update CFGPLANOESPEC set TIPOGRUPO4 = 4");
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, DESCRCONTA", {40, "4.1", "Energia elétrica"});
    // Account 40 sits under 4.1, outside the supplier classification, yet it is accepted because
    // this reservation was entered by hand.
    Linha("PESSOACONTACTB", "CODIGOPESSOA, CONTACTBFOR", {7, 40});
    EXPECT_EQ(Fornecedor(7), 40);
    EXPECT_TRUE(ControlePessoa().ChecarContaFor(1, 7, 40));
}

}
