/*
 * Merges companies, branches and persons through the application's own processes and checks that
 * what each owner had survives under new codes. The tests build accounts with Conta on top of the
 * base fixture, run a process through Rodar and read the database back. Saldos, Notas and Contatos
 * answer by name or note number instead of by account code, so a text taken before the merge can
 * be compared with one taken after it. Such readings therefore have to come before the run.
 */
#include "nDuasEmpresas.h"

using testing::EndsWith;
using testing::HasSubstr;

namespace {

/// Everybody has what they had before, under whatever code.
class Merging : public DuasEmpresas {
protected:
    void SetUp() override
    {
        // The base script opens an account for each person it finds in PESSOA. Persons 11, 12 and
        // 13 are added after it, so they start with none and each test decides what they get.
        DuasEmpresas::SetUp();
        for (const auto &[codigo, nome] : {std::pair{11, "Ana"}, {12, "Bruno"}, {13, "Caio"}})
            InsertRegistro("PESSOA", "CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, SIGLAESTADO, EMAIL",
                           {codigo, nome, 1, "SC", QString(nome) + "@example.org"});
        // With every amount at 0, and Conta posting 0 as well, the currency balances must come out
        // at zero whatever functional currency a merged company ends up with.
        Script("update LCTOCTB set VALORLCTOMOEDA = 0;\ndelete from OPCAOMOEDAFUNCIONAL;");
    }

    // Opens an account, reserves it for a customer unless the person is 0, and debits the value
    // against account 90 unless the value is 0. The base script opens 90 in both companies without
    // a description, so this counterpart stays out of Saldos.
    static void Conta(int empresa, int conta, const char *nome, int pessoa, int valor)
    {
        InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {empresa, conta, "1", 2, nome});
        if (pessoa)
            InsertRegistro("PESSOACONTACTB", "CODIGOEMPRESA, CODIGOPESSOA, CONTACTBCLI", {empresa, pessoa, conta});
        // Shared by both companies and all tests of a run, so no key comes twice. The first is
        // 101, clear of the 1 to 6 that the base script uses.
        static int chave = 100;
        if (valor)
            InsertRegistro(
                "LCTOCTB",
                "CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB, VALORLCTOMOEDA, DATALCTOCTB, "
                "DATAHORALCTOCTB, CODIGOHISTCTB, TRANSCTB",
                {empresa, ++chave, 1, conta, 90, valor, 0, EncodeDate(2024, 1, 5), EncodeDate(2024, 1, 5), 1, chave});
    }
    // Debits less credits, added up by description over both companies. An account that moves or
    // changes its code leaves the text as it was; one joined to an account of another name changes
    // it. Accounts without a description, such as 70, 80 and 90, are left out.
    static std::string Saldos()
    {
        return Ler(
            "select DESCRCONTA, cast(sum(VALORDEB - VALORCRED) as integer) from SALDOCTB join PLANOESPEC using (CODIGOEMPRESA, CONTACTB) "
            "where DESCRCONTA is not null group by 1 order by 1");
    }
    static std::string Notas()
    {
        return Ler("select CODIGOPESSOA, NUMERONF from LCTOFISENT union all select CODIGOPESSOA, NUMERONF from LCTOFISSAI order by 2");
    }
    // Both companies have a partner 1, so Rui still shows Sócio 1 after a merge only if his row
    // followed that partner to whatever code he got.
    static std::string Contatos()
    {
        return Ler("select NOMECONTATO, C.EMAIL, NOMESOCIO from CONTATO C join SOCIO using (CODIGOEMPRESA, CODIGOSOCIO) order by 1");
    }
    /// As the registry of accounts has it.
    static std::string Reservas(int empresa)
    {
        return Ler(
            QString("select NOMEPESSOA, DESCRCONTA from PESSOACONTACTB R join PESSOA using (CODIGOPESSOA) left join PLANOESPEC C on "
                    "C.CODIGOEMPRESA = R.CODIGOEMPRESA and C.CONTACTB = R.CONTACTBCLI where R.CODIGOEMPRESA = %1 and CODIGOPESSOA > 9 "
                    "order by 1")
                .arg(empresa));
    }
};

}

TEST_F(Merging, MergedCompaniesKeepEachClientsDebtAndTheDestinationsRegime)
{
    // The codes clash: 1001 is Ana here and Bruno there, 1002 is Caio here and Ana there, while
    // 1003 and 5 bear the same name in both. Ana's 5000 has to land in an account that exists at
    // company 2 without entries.
    Conta(1, 1001, "Ana", 11, 5000);
    Conta(1, 1002, "Caio", 13, 700);
    Conta(1, 1003, "Banco", 0, 40);
    Conta(2, 1001, "Bruno", 12, 300);
    Conta(2, 1002, "Ana", 11, 0);
    Conta(2, 1003, "Banco", 0, 60);
    Conta(1, 5, "Caixa", 12, 900); // whoever pays in cash is Bruno
    Conta(2, 5, "Caixa", 0, 10);
    // Caio is a supplier too, whose account nothing was posted to yet; at the other company it is Bruno's.
    Script(R"(update PESSOACONTACTB set CONTACTBFOR = 1900 where CODIGOEMPRESA = 1 and CODIGOPESSOA = 13;
              update PESSOACONTACTB set CONTACTBFOR = 1900 where CODIGOEMPRESA = 2 and CODIGOPESSOA = 12;
              insert into CONTABANCARIA (CODIGOCONTABANCARIA) values (1);
              insert into BANCOCONTA (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA) values (1, 1, 5, 1);
              update CENTROCUSTO set DESCRCENTROCUSTO = iif(CODIGOEMPRESA = 1, 'Obra', 'Loja');
              insert into CENTROCUSTO (CODIGOEMPRESA, CODIGOCENTROCUSTO, DESCRCENTROCUSTO) values (1, 6, 'Salão');
              insert into CENTROCUSTO (CODIGOEMPRESA, CODIGOCENTROCUSTO, DESCRCENTROCUSTO) values (2, 6, 'SALAO');
              insert into OPCAOFUNRURAL (CODIGOEMPRESA, DATAFUNRURAL) values (1, '2023-01-01');
              insert into OPCAOSPEDCTB (CODIGOEMPRESA, DATAOPCAO) values (1, '2021-01-01');
              insert into OPCAOLUCROREAL (CODIGOEMPRESA, DATALUCROREAL) values (2, '2020-01-01');
              insert into OPCAOSSIMPLESFEDERAL (CODIGOEMPRESA, DATASSIMPLESFEDERAL) values (1, '2023-01-01');
              insert into OPCAOSSIMPLESFEDERALRED (CODIGOEMPRESA, DATASSIMPLESFEDERAL, CODIGOESTAB) values (1, '2023-01-01', 1);
              insert into OPCAOICMSSC (CODIGOEMPRESA, CODIGOESTAB, DATAICMSSC) values (1, 2, '2021-01-01');
              insert into CONTATO (CODIGOCONTATO, CODIGOEMPRESA, CODIGOSOCIO, NOMECONTATO, EMAIL) values (1, 1, 1, 'Rui', 'rui@a');
              insert into CONTATO (CODIGOCONTATO, CODIGOEMPRESA, CODIGOSOCIO, NOMECONTATO, EMAIL) values (2, 2, 1, 'Eva', 'eva@b');)");
    CriarEscritorio(7);
    Script(R"(update ESCRITORIO set CODIGOEMPRESA = 1, CODIGOESTAB = 1;
              insert into FPRCONTA (CODIGOCONTA, CONTACTB) values (1, 1001);
              insert into FPRCONTA (CODIGOCONTA) values (1002);)");
    const std::string saldos = Saldos(), notas = Notas(), contatos = Contatos();
    // Names are summed over both companies before anything is merged: Banco is 40 + 60 and Caixa
    // 900 + 10.
    EXPECT_EQ(saldos, "Ana,5000; Banco,100; Bruno,300; Caio,700; Caixa,910");
    EXPECT_EQ(contatos, "Eva,eva@b,Sócio 2; Rui,rui@a,Sócio 1");

    const auto agrupar = [&](const char *excluir) {
        return Rodar("TnZovDPAgruparEmpresa", {{"CodigoEmpresa", 1}, {"CodigoEmpresaDest", 2}, {"pExcluirOrigem", excluir}}, {"Sim"});
    };
    {
        // Nothing commits this transaction, and the second run needs company 1 as it stood before
        // the first. The source is kept here, so its reservations must still be there, with Bruno
        // on Caixa.
        const TnTransacao ensaio;
        EXPECT_THAT(agrupar("0"), testing::AllOf(HasSubstr("A origem continua cadastrada"), EndsWith("Processo concluído")));
        EXPECT_TRUE(respostas.Perguntas.join(' ').contains("em dobro"));
        EXPECT_EQ(Ler("select count(*) from OPCAOSSIMPLESFEDERAL"), "1");
        EXPECT_EQ(Reservas(1), "Ana,Ana; Bruno,Caixa; Caio,Caio");
    }
    EXPECT_THAT(agrupar("1"), HasSubstr("o código que receberam: 1002 » 1"));
    EXPECT_EQ(Saldos(), saldos);
    EXPECT_EQ(Notas(), notas);
    EXPECT_EQ(Contatos(), contatos);
    EXPECT_EQ(Reservas(2), "Ana,Ana; Bruno,Bruno; Caio,Caio");
    // Each company had reserved 1900, one for Caio and the other for Bruno. The destination's
    // holder keeps it.
    EXPECT_EQ(Ler("select CODIGOPESSOA from PESSOACONTACTB where CONTACTBFOR = 1900"), "12");
    Executar("update PESSOACONTACTB set CONTACTBFOR = null where CONTACTBFOR = 1900"); // it leads nowhere yet
    EXPECT_EQ(Ler("select count(*) from PLANOESPEC where DESCRCONTA is not null"), "5");
    // Centre 5 has a different name in each company, so both survive and each amount stays with
    // its own. Code 6 is Salão in one and SALAO in the other, which must become one centre, hence
    // the three counted below.
    EXPECT_EQ(
        Ler("select VALORLCTOGER, DESCRCENTROCUSTO from LCTOGER join CENTROCUSTO using (CODIGOEMPRESA, CODIGOCENTROCUSTO) order by 1"),
        "102,Obra; 202,Loja");
    EXPECT_EQ(Ler("select count(*) from CENTROCUSTO"), "3") << "two people wrote one of them";
    // A single row in the union means that company 1's OPCAOSSIMPLESFEDERAL was not carried over,
    // as company 2 had its OPCAOLUCROREAL.
    EXPECT_EQ(Ler("select CODIGOEMPRESA from OPCAOLUCROREAL union all select CODIGOEMPRESA from OPCAOSSIMPLESFEDERAL"), "2");
    EXPECT_EQ(Ler("select count(*) from OPCAOFUNRURAL"), "0") << "who has a regime pays by no option, too";
    EXPECT_EQ(Ler("select CODIGOEMPRESA from OPCAOSPEDCTB"), "2") << "it had none for its books";
    // The join goes by account code alone, which will do because company 1's chart is gone by now.
    // It would drop a row whose CONTACTB is null, so seeing Caio shows that the empty one was
    // filled in.
    EXPECT_EQ(Ler("select P.DESCRCONTA from FPRCONTA F join PLANOESPEC P on P.CONTACTB = F.CONTACTB order by CODIGOCONTA"), "Ana; Caio")
        << "the letting side follows";
    // The destination already had branches 1 and 2, so branch 2 of the source arrives as 4.
    EXPECT_EQ(Ler("select CODIGOEMPRESA, CODIGOESTAB from OPCAOICMSSC"), "2,4") << "a branch keeps its own options";
}

TEST_F(Merging, WhoHadAnAccountByAStandardGroupKeepsItOutsideThatGroup)
{
    // Conta enters no owner here: Ana's claim to 9001 comes from group 3, whose range is 9000 to
    // 9999. Company 1 uses such groups and company 2 does not, so the merge has to leave her a
    // reservation of her own.
    Conta(1, 9001, "Ana", 0, 5000);
    Conta(1, 50, "Energia", 0, 7);
    Conta(2, 50, "Água", 0, 8);
    Script(R"(update CFGEMPRESAGEM set USAGRUPESSOAPADRAO = '1' where CODIGOEMPRESA = 1;
              insert into GRUPESSOA (CODIGOGRUPESSOA, INTCONTACLIINI, INTCONTACLIFIM) values (3, 9000, 9999);
              insert into CFGPLANOESPEC (CODIGOEMPRESA, CODIGOGRUPESSOA) values (1, 3);
              insert into GRUPESSOACONTACTB (CODIGOGRUPESSOA, CODIGOPESSOA, CONTACTBCLI) values (3, 11, 9001);)");
    // Fazer joins messages with a bar. Finding it straight after Água shows that 50 is the one
    // pair in that list.
    EXPECT_THAT(Rodar("TnZovDPAgruparEmpresa", {{"CodigoEmpresa", 1}, {"CodigoEmpresaDest", 2}, {"pExcluirOrigem", "1"}}, {"Sim"}),
                testing::AllOf(HasSubstr("Confira se devem ser: 50 Energia » Água|"), EndsWith("Processo concluído")));
    EXPECT_EQ(Reservas(2), "Ana,Ana") << "her payments would go to another account";
}

TEST_F(Merging, EveryGroupOfAMergedChartHasOneTitleAndNothingIsPostedToIt)
{
    // Code 301 is a different customer in each company. Code 310 takes postings in company 1 but
    // is a title in company 2, and 320 is the reverse, so going by code alone would put Banco's 40
    // on Clientes.
    Conta(1, 300, "Clientes", 0, 0);
    Conta(1, 301, "Ana", 0, 5000); // nobody is entered as their owner
    Conta(1, 310, "Banco", 0, 40);
    Conta(1, 320, "Estoques", 0, 0);
    Conta(2, 301, "Bruno", 0, 300);
    Conta(2, 310, "Clientes", 0, 0);
    Conta(2, 320, "Veículos", 0, 70);
    Script(R"(update PLANOESPEC set CLASSIFCONTA = '1.2', TIPOCONTA = 1 where DESCRCONTA = 'Clientes';
              update PLANOESPEC set CLASSIFCONTA = '1.3', TIPOCONTA = 1 where DESCRCONTA = 'Estoques';
              update PLANOESPEC set CLASSIFCONTA = '1.2.1' where CONTACTB = 301;
              insert into CFGPLANOESPEC (CODIGOEMPRESA, CLASSIFCLIENTE) values (2, '1.2');)");
    const std::string saldos = Saldos();
    EXPECT_THAT(Rodar("TnZovDPAgruparEmpresa", {{"CodigoEmpresa", 1}, {"CodigoEmpresaDest", 2}, {"pExcluirOrigem", "1"}}, {"Sim"}),
                EndsWith("Processo concluído"));
    EXPECT_EQ(Saldos(), saldos);
    EXPECT_EQ(Ler("select CLASSIFCONTA, DESCRCONTA from PLANOESPEC where TIPOCONTA = 1 order by 1"), "1.2,Clientes; 1.3,Estoques");
}

TEST_F(Merging, MergedBranchesAddUpAndKeepTheRegimeOfTheOneThatStays)
{
    Conta(1, 1001, "Ana", 11, 5000);
    for (const auto &[estab, valor] : {std::pair{1, 100}, {2, 40}}) {
        // The second value is null for branch 1 and 40 for branch 2; their sum must be 40, not
        // null.
        InsertRegistro("OUTRAOPERACAOFIS",
                       "CODIGOEMPRESA, CODIGOESTAB, DATALCTOFIS, CODIGOOPERACAOFIS, VALOROUTRAOPERACAOFIS, VALOROUTRAOPERACAOFIS2",
                       {1, estab, EncodeDate(2024, 1, 31), 1, valor, estab == 1 ? Variant() : Variant(valor)});
        InsertRegistro("PRODUTOESTOQUE", "CODIGOEMPRESA, CODIGOESTAB, CODIGOPRODUTO, QTDEESTOQUEINICIAL", {1, estab, 1, valor});
        InsertRegistro("PERIODOAPURADOFIS", "CODIGOEMPRESA, CODIGOESTAB, TIPOIMPOSTO, DATAINICIAL, DATAFINAL, ATUALIZADO, TIPOAPURACAO",
                       {1, estab, 1, EncodeDate(2024, 1, 1), EncodeDate(2024, 1, 31), "1", 1});
    }
    Script(R"(insert into OPCAOICMSSC (CODIGOEMPRESA, CODIGOESTAB, DATAICMSSC, APURAICMSSC) values (1, 1, '2020-01-01', '1');
              insert into OPCAOICMSSC (CODIGOEMPRESA, CODIGOESTAB, DATAICMSSC, APURAICMSSC) values (1, 2, '2024-02-01', '0');
              insert into OPCAOECF (CODIGOEMPRESA, CODIGOESTAB, DATAECF) values (1, 1, '2020-01-01');
              insert into OPCAOECF (CODIGOEMPRESA, CODIGOESTAB, DATAECF) values (1, 2, '2022-01-01');
              insert into OPCAOECFREAL (CODIGOEMPRESA, CODIGOESTAB, DATAECF) values (1, 2, '2022-01-01');)");
    const std::string saldos = Saldos(), notas = Notas();
    const auto agrupar = [&](int origem, int destino, std::initializer_list<QString> ditas) {
        return Rodar("TnZovDPAgruparEstab",
                     {{"CodigoEmpresa", 1}, {"CodigoEstab", origem}, {"CodigoEstabDest", destino}, {"pExcluirOrigem", "1"}}, ditas);
    };
    // Fazer puts the exclamation mark before an exception's text, so this is a refusal and not a
    // mere message. No answer is queued for it.
    EXPECT_THAT(agrupar(1, 2, {}), HasSubstr("!A matriz não pode ser excluída"));
    EXPECT_THAT(Rodar("TnZovDPExcluirEstab", {{"CodigoEmpresa", 1}, {"CodigoEstab", 1}}), HasSubstr("!A matriz não pode ser excluída"));
    EXPECT_THAT(agrupar(2, 1, {"Sim"}), EndsWith("Processo concluído"));
    EXPECT_EQ(Saldos(), saldos);
    EXPECT_EQ(Notas(), notas);
    // The tables are crossed without a condition, so one line of result means that each has a
    // single row left, with 100 + 40 in it.
    EXPECT_EQ(Ler("select VALOROUTRAOPERACAOFIS, VALOROUTRAOPERACAOFIS2, QTDEESTOQUEINICIAL from OUTRAOPERACAOFIS, PRODUTOESTOQUE"),
              "140,40,140");
    EXPECT_EQ(Ler("select CODIGOESTAB, APURAICMSSC, (select count(*) from OPCAOECF), (select count(*) from OPCAOECFREAL) from OPCAOICMSSC"),
              "1,1,1,0");
    EXPECT_EQ(Ler("select CODIGOESTAB, ATUALIZADO from PERIODOAPURADOFIS"), "1,0") << "January lacks the notes that came in";
}

TEST_F(Merging, MergedPersonsLeaveTheCashAccountToItself)
{
    Conta(1, 5, "Caixa", 11, 1000);
    Conta(1, 200, "Consumidor", 12, 300);
    Conta(1, 201, "Caio", 13, 70);
    Script(R"(insert into CONTABANCARIA (CODIGOCONTABANCARIA) values (1);
              insert into BANCOCONTA (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA) values (1, 1, 5, 1);
              update LCTOFISSAI set CODIGOPESSOA = 11 where CODIGOEMPRESA = 1;
              update PESSOA set DDDFONE = 47, NUMEROFONE = 33221100 where CODIGOPESSOA = 11;)");
    CriarEscritorio(7);
    Script(R"(update ESCRITORIO set CODIGOEMPRESA = 1, CODIGOESTAB = 1;
              insert into FPRCONTA (CODIGOCONTA, CONTACTB) values (1, 201);
              insert into FPRCONTA (CODIGOCONTA) values (201);)");
    const auto agrupar = [&](int origem, int destino) {
        return Rodar("TnZovDPAgruparPessoas", {{"pCodigoOrigem", origem}, {"pCodigoDestino", destino}});
    };
    EXPECT_EQ(agrupar(11, 12), "A conta 5 do Fornecedor/Cliente 11 também é usada por outros e não foi agrupada.");
    EXPECT_EQ(Saldos(), "Caio,70; Caixa,1000; Consumidor,300");
    EXPECT_EQ(Reservas(1), "Bruno,Consumidor; Caio,Caio");
    EXPECT_EQ(Ler("select NUMERONF from LCTOFISSAI where CODIGOPESSOA = 12 order by 1"), "103; 104");
    EXPECT_EQ(Ler("select EMAIL, DDDFONE, NUMEROFONE from PESSOA where CODIGOPESSOA = 12"), "Bruno@example.org,47,33221100");

    // Caio's account is used by nobody else, so its 70 joins the 300 of Consumidor and there is
    // nothing to report. The FPRCONTA row without CONTACTB stood for 201 by its own code and must
    // now name 200.
    EXPECT_EQ(agrupar(13, 12), "");
    EXPECT_EQ(Saldos(), "Caixa,1000; Consumidor,370");
    EXPECT_EQ(Ler("select CONTACTB from FPRCONTA order by CODIGOCONTA"), "200; 200") << "the letting side posts to it, too";
}
