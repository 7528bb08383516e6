/*
 * Runs the maintenance processes by class name on the two-company database of DuasEmpresas, then
 * compares the text they answer and the rows they leave behind. A test prepares rows by SQL, hands
 * Rodar the parameters and the answers to the questions in the order they come, and reads tables
 * back with Ler, which joins columns with a comma and rows with a semicolon. Merging, renumbering
 * and purging are covered, each with its refusals, and several tests check that company 2 stays as
 * it was when only company 1 is worked on.
 */
#include "nComandosDoGrid.h"
#include "nDuasEmpresas.h"
#include "nFisSfuncoesDuplicatas_U.h"
#include "nFisSfuncoesContabilizacao_U.h"

using testing::HasSubstr;

namespace {

class Persons : public DuasEmpresas {
protected:
    // Returns what the process said, which is empty when the merge had nothing to report.
    std::string Agrupar(int origem, int destino)
    {
        return Rodar("TnZovDPAgruparPessoas", {{"pCodigoOrigem", origem}, {"pCodigoDestino", destino}});
    }
    /// Posting tables name some of them.
    static void ContasSaoDosFornecedores()
    {
        // The old rows go first, so that each company ends up with exactly one row.
        Executar("delete from CFGPLANOESPEC");
        Executar("insert into CFGPLANOESPEC (CODIGOEMPRESA, CLASSIFFORNEC) select CODIGOEMPRESA, '1' from EMPRESA");
    }
    // Codes up to 9 belong to the fixture's own persons and are left out, so expected lists name
    // just what a test added.
    static std::string Codigos() { return Ler("select CODIGOPESSOA from PESSOA where CODIGOPESSOA > 9 order by 1"); }
    static std::string Contas(int empresa)
    {
        return Ler(QString("select CONTACTB from PLANOESPEC where CODIGOEMPRESA = %1 order by 1").arg(empresa));
    }
};

}

TEST_F(Persons, OpeningBalancesOfMergedAccountsAreNetted)
{
    // The destination account 70 starts with 100 of nature 1, and the balance of account 80 is
    // netted into it: 100 + 30 = 130, 100 - 30 = 70, 100 - 130 = -30, stored as nature -1 with
    // value 30. When the two cancel out, the row stays with value 0 and nature -1.
    const struct {
        int natureza, valor;
        const char *saldo;
    } casos[] = {{1, 30, "1,130"}, {-1, 30, "1,70"}, {-1, 130, "-1,30"}, {-1, 100, "-1,0"}};
    for (const auto &caso : casos) {
        // A case that isn't committed has to be undone when this leaves its scope, because the
        // next one inserts the same balance and merges account 80 again.
        TnTransacao transacao;
        Executar("insert into IMPLSALDOCTB values (1, 1, 0, 80, '2023-12-31', ?, ?, 'LN')", {caso.natureza, caso.valor});
        EXPECT_EQ(Rodar("TnZovDPAgruparContas", {{"pCodigoEmpresa", 1}, {"pContaOrigCtb", 80}, {"pContaDesCtb", 70}}), "");
        EXPECT_EQ(Ler("select NATUREZASALDO, VALORSALDO from IMPLSALDOCTB where CODIGOEMPRESA = 1 and CODIGOESTAB = 1"), caso.saldo);
        // Compares addresses, so caso must stay a reference; a copy would never be the last
        // element. Only the last merge is kept, for the checks after the loop.
        if (&caso == std::end(casos) - 1)
            transacao.Commit();
    }
    EXPECT_EQ(Contas(1), "70; 90");
    EXPECT_EQ(Contas(2), "70; 80; 90");
}

TEST_F(Persons, AccountsThatAreKeptAsTextsFollowAndCountAsUsed)
{
    // The values are chosen to catch partial matches: 800 begins with 80, and 1.1.80 ends with it,
    // but neither is account 80. Account 800 is named by a PIS/COFINS row alone and 900 by
    // nothing, which matters for the purge at the end.
    Script(R"(update PRODUTO set CONTACTBEFDDES = '80', CONTACTBEFDREC = '1.1.80' where CODIGOPRODUTO = 1;
              insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) values (1, 800, '1');
              insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) values (1, 900, '1');
              insert into LCTOFISENTPISCOFINS (CODIGOEMPRESA, CHAVELCTOFISENT, SEQ, CONTACTBEFD)
                  select CODIGOEMPRESA, CHAVELCTOFISENT, SEQ, iif(CODIGOEMPRESA = 1 and CHAVELCTOFISENT = 2, 800, 80) from LCTOFISENTPRODUTO;)");
    EXPECT_EQ(Rodar("TnZovDPAgruparContas", {{"pCodigoEmpresa", 1}, {"pContaOrigCtb", 80}, {"pContaDesCtb", 70}}), "");
    // The script changed the product in both companies, yet only company 1 follows the merge, and
    // only where the whole text is 80.
    EXPECT_EQ(Ler("select CONTACTBEFDDES, CONTACTBEFDREC from PRODUTO where CODIGOPRODUTO = 1 order by CODIGOEMPRESA"),
              "70,1.1.80; 80,1.1.80");
    EXPECT_EQ(Ler("select CONTACTBEFD from LCTOFISENTPISCOFINS order by CODIGOEMPRESA, CHAVELCTOFISENT"), "70; 800; 80; 80");
    EXPECT_EQ(Ler("select CONTACTB from PATTABELACTBLCTO order by CODIGOEMPRESA"), "70; 80");
    // Account 800 survives because a text column names it, while 900 goes.
    Rodar("TnZovDPExcluirRegistrosNaoUtilizados", {{"pTabelas", "PLANOESPEC"}}, {"Sim excluir ", "Confirmar"});
    EXPECT_EQ(Contas(1), "70; 90; 800");
}

TEST_F(Persons, AMergedSupplierTakesBillsPostingsAndAccountsAlong)
{
    EXPECT_EQ(Agrupar(7, 7), "!O Fornecedor/Cliente de origem e destino devem ser diferentes!");
    EXPECT_THAT(Rodar("TnZovDPAgruparPessoas", {{"pCodigoOrigem", 8}, {"pCodigoDestino", 7}}, {"Não excluir"}, true),
                HasSubstr("Cancelada pelo usuário"));
    // Must come before the script and the merge, since the accounts are merged along with the
    // persons only as far as this setup marks them as suppliers' accounts.
    ContasSaoDosFornecedores();
    // Gives person 8 a customer account to hand over, and makes person 9 share supplier account 80
    // in company 2 only.
    Script(R"(update PESSOACONTACTB set CONTACTBCLI = 90 where CODIGOEMPRESA = 1 and CODIGOPESSOA = 8;
              insert into PESSOACONTACTB (CODIGOEMPRESA, CODIGOPESSOA, CONTACTBFOR) values (2, 9, 80);)");
    // Account 80 is merged into 70 in company 1. In company 2 person 9 still uses it, so it stays
    // there and the message says so.
    EXPECT_EQ(Agrupar(8, 7), "A conta 80 do Fornecedor/Cliente 8 também é usada por outros e não foi agrupada.");
    EXPECT_EQ(Ler("select CODIGOPESSOA from PESSOA order by 1"), "7; 9");
    EXPECT_EQ(Contas(1), "70; 90");
    EXPECT_EQ(Contas(2), "70; 80; 90");
    // One row is left for the pair: 7 has its supplier account 70 and the customer account 90 that
    // 8 had.
    EXPECT_EQ(Ler("select CODIGOPESSOA, CONTACTBCLI, CONTACTBFOR from PESSOACONTACTB where CODIGOEMPRESA = 1"), "7,90,70");
    EXPECT_EQ(Ler("select CHAVEDUPLICATAENT, VALORPAGO from DUPLICATAENTPGTO where CODIGOEMPRESA = 1 order by 1"), "1,107; 2,108");
    // The eight digits after DP are the person's code, here 00000007, so a merge has to rewrite
    // the key as well as the code columns.
    EXPECT_EQ(Ler("select distinct CHAVEORIGEM from LCTOCTB where CHAVELCTOCTB = 3"), "DP000000070000000002011");

    // What the deletion of the paid instalment does with its posting.
    nFisSfuncoes_U::ExcluirLctosContabilizados(1, nFisSfuncoes_U::InicioChaveOrigemDup("E", 2, 2, 7) + "01%", true, true);
    // The pattern searched for starts with the key of person 7 and finds the posting only because
    // the merge rewrote it. Company 2 keeps its posting with the same number, as the call names
    // company 1.
    EXPECT_EQ(Ler("select CODIGOEMPRESA from LCTOCTB where CHAVELCTOCTB = 3"), "2");
}

TEST_F(Persons, CompaniesWithStandardGroupsMergeTheGroupsAccounts)
{
    // Must run before the script, which updates the CFGPLANOESPEC rows made here; run afterwards,
    // it would wipe group 3 from them.
    ContasSaoDosFornecedores();
    // Both companies arrive at group 3, company 1 through its own plan and company 2 through
    // standard plan 4. In that group the supplier accounts are 70 for person 7 and 90 for person
    // 8.
    Script(R"(update CFGEMPRESAGEM set USAGRUPESSOAPADRAO = '1';
              insert into CFGPLANOPADRAO (CODIGOPADRAO, CODIGOGRUPESSOA) values (4, 3);
              update CFGEMPRESACTB set CODIGOPADRAO = 4 where CODIGOEMPRESA = 2;
              insert into GRUPESSOA (CODIGOGRUPESSOA) values (3);
              update CFGPLANOESPEC set CODIGOGRUPESSOA = 3 where CODIGOEMPRESA = 1;
              insert into GRUPESSOACONTACTB values (3, 7, null, 70);
              insert into GRUPESSOACONTACTB values (3, 8, 55, 90);)");
    EXPECT_EQ(Agrupar(8, 7), "");
    // Account 90 is merged into 70 in both companies, and 80, which the group doesn't name, is
    // left alone.
    EXPECT_EQ(Contas(1), "70; 80");
    EXPECT_EQ(Contas(2), "70; 80");
    // Person 7 had no customer account in the group and takes 55 from 8, but keeps its own
    // supplier account 70.
    EXPECT_EQ(Ler("select * from GRUPESSOACONTACTB"), "3,7,55,70");
}

TEST_F(Persons, DoublesAreListedAndMergedPairByPair)
{
    // Done before the new persons exist, so that only the fixture's own get type 3 and stay out of
    // a listing for types 1 and 2.
    Executar("update PESSOA set TIPOINSCR = 3");
    // Each entry is code, registration and sequence. The lowest sequence of a registration becomes
    // the destination: 12 for "11" and 14 for "00". Person 17 has no double.
    for (const auto &[codigo, inscricao, sequencia] :
         {std::tuple{11, "11", 2}, {12, "11", 1}, {13, "11", 3}, {14, "00", 1}, {15, "00", 2}, {16, "11", 4}, {17, "12", 1}})
        Pessoa(codigo, inscricao, 2, {}, sequencia);
    Executar("update PESSOA set PRODUTRURAL = '1' where CODIGOPESSOA = 16");
    EXPECT_EQ(Rodar("TnZovDPAgruparPessoasGeral", {{"pTipoPessoa", "1;2"}}, {}, true), "");
    // Person 16 shares registration "11" but is a rural producer and isn't listed. The pair with
    // an all-zero registration is listed unmarked.
    EXPECT_EQ(NaGrade("Gerar CodigoOrigem CodigoDestino"), "1,11,12; 1,13,12; 0,15,14");
    EXPECT_THROW(Grade().Append(), Exception);

    Executar("create exception T_FALHA 'Falhou'");
    Executar("create trigger T_FALHA for PESSOA before delete as begin if (old.CODIGOPESSOA = 13) then exception T_FALHA; end");
    // Works on the process that the Rodar call above left open, so both runs use the same list.
    const auto gravar = [&] {
        return Fazer([&] { dynamic_cast<TnDMPowerParamTab &>(*processo).GravarPeloUsuario(); }, {"Sim excluir ", "Confirmar"});
    };
    // The trigger stops the merge of 13, but that of 11 before it still counts and is kept.
    EXPECT_THAT(gravar(), testing::StartsWith("Foram agrupado: 1!"));
    Executar("alter trigger T_FALHA inactive");
    dynamic_cast<IComandosDoGrid &>(*processo).PopupMenu().at(1).Executar();
    // Counts this run alone, in which 13 is the only one merged.
    EXPECT_EQ(gravar(), "Foram agrupado: 1");
    EXPECT_EQ(Codigos(), "12; 14; 15; 16; 17") << "those without a registration aren't the same";
}

TEST_F(Persons, OnlyThoseThatNothingNamesArePurged)
{
    // Persons 11 and 12 share a registration; the other four each have their own.
    for (const auto &[codigo, inscricao] : {std::pair{11, "1"}, {12, "1"}, {13, "2"}, {14, "3"}, {15, "4"}, {16, "5"}})
        Pessoa(codigo, inscricao);
    for (const int codigo : {21, 22})
        Pessoa(codigo);
    // An account keeps 13 and a fiscal record keeps 14. The state registration of 15 belongs to
    // the person and doesn't count as use. Person 16 is in PR, while the purge asks for SC.
    Script(R"(insert into PESSOACONTACTB (CODIGOEMPRESA, CODIGOPESSOA, CONTACTBCLI) values (1, 13, 90);
              insert into LCTOFISSAISPEDC160 (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOPESSOA) values (1, 1, 14);
              insert into PESSOAINSCRESTAD (CODIGOPESSOA, SIGLAESTADO) values (15, 'PR');
              update PESSOA set SIGLAESTADO = 'PR' where CODIGOPESSOA = 16;)");
    const auto limpar = [&](int tipo, const char *dita = "Sim") {
        return Rodar("TnZovDPLimparPessoa", {{"pTipoProcesso", tipo}, {"pSiglaEstado", "SC"}}, {dita});
    };
    EXPECT_EQ(limpar(1, "Não"), "Operação Cancelada pelo usuário.");

    Executar("create exception T_FALHA 'Falhou'");
    Executar("create trigger T_FALHA for PESSOA before delete as begin if (old.CODIGOPESSOA = 15) then exception T_FALHA; end");
    // The failure at 15 undoes the whole run: the next call still finds 11 and 12 to delete.
    EXPECT_THAT(limpar(1), testing::StartsWith("Clientes/Fornecedores analisados: 10!")) << "no count of what was undone";
    Executar("alter trigger T_FALHA inactive");

    // Type 2 takes only unused persons whose registration occurs more than once, and here both of
    // the pair go.
    EXPECT_EQ(limpar(2), "Clientes/Fornecedores analisados: 10|Clientes/Fornecedores excluídos: 2");
    EXPECT_EQ(Codigos(), "13; 14; 15; 16; 21; 22") << "without a registration nobody is a double";
    limpar(1);
    // Type 1 needs no double, so 15, 21 and 22 go too.
    EXPECT_EQ(Codigos(), "13; 14; 16");
    EXPECT_THAT(limpar(1), HasSubstr("Não há Clientes/Fornecedores sem movimentação."));
}

TEST_F(Persons, ACancelledPurgeKeepsWhatItHasDone)
{
    // Cancels as soon as person 11 is gone, which fixes the moment of the cancellation between two
    // deletions. Asking Cancelado first keeps it from cancelling twice.
    struct Impaciente : TnFraProgresso {
        void Atualizar() override
        {
            if (podeCancelar && !PegarTemRegistro("PESSOA", "CODIGOPESSOA = 11") && !Cancelado())
                Cancelar();
        }
    };
    for (const int codigo : {11, 12, 13})
        Pessoa(codigo, QString::number(codigo));
    SetFabricaProgresso([] { return std::unique_ptr<TnFraProgresso>(new Impaciente); });
    const std::string dito = Rodar("TnZovDPLimparPessoa", {{"pTipoProcesso", 1}}, {"Sim", "Sim"});
    // The factory outlives the test's own objects, so it is reset before the checks, or later
    // processes would get the impatient progress window.
    SetFabricaProgresso(nullptr);
    EXPECT_THAT(dito, testing::EndsWith("excluídos: 1|Operação Cancelada pelo usuário."));
    EXPECT_EQ(Codigos(), "12; 13");
}

TEST_F(Persons, AGapInTheCodesIsClosed)
{
    for (const int codigo : {120, 122, 5000, 5001, 9879})
        Pessoa(codigo);
    const auto corrigir = [&](int primeiro, const char *dita = "Sim") {
        return Rodar("TnZovDPCorrigirIntervaloPessoa", {{"PrimeiroErrado", primeiro}}, {dita});
    };
    EXPECT_EQ(corrigir(5000, "Não"), "!Cancelado pelo usuário.");
    // Between 120 and 122 only one code is free, which isn't accepted as a gap.
    EXPECT_EQ(corrigir(122), "!O intevalo entre o código informado e o anterior é inválido.");
    Executar("delete from PESSOA where CODIGOPESSOA = 122");
    // These two merges give 5000 and 9879 bills and postings, so the renumbering has references to
    // carry along.
    EXPECT_EQ(Agrupar(8, 5000), "");
    EXPECT_EQ(Agrupar(7, 9879), "");
    ReservarCodigos("PESSOA", "CODIGOPESSOA");

    EXPECT_EQ(corrigir(5000), "Processo concluído.");
    // The first wrong code moves to 121, right after 120, and all later ones shift by the same
    // 4879: 5001 becomes 122 and 9879 becomes 5000. That last code was itself taken before, so the
    // order of the changes matters.
    EXPECT_EQ(Ler("select CODIGOPESSOA, NOMEPESSOA from PESSOA order by 1"), "9,P9; 120,P120; 121,P5000; 122,P5001; 5000,P9879");
    EXPECT_EQ(Ler("select CODIGOPESSOA, VALORPAGO from DUPLICATAENTPGTO where CODIGOEMPRESA = 1 order by 1"), "121,108; 5000,107");
    EXPECT_EQ(Ler("select distinct CHAVEORIGEM from LCTOCTB where CHAVELCTOCTB = 3"), "DP000001210000000001011");
    // The highest code is now 5000, so numbering must go on from there and not from the old 9879.
    EXPECT_EQ(PegarProximoCodigo("PESSOA", "CODIGOPESSOA"), 5001);
}

TEST_F(Persons, UnusedRecordsGoTableByTable)
{
    for (const int codigo : {11, 12, 13})
        Pessoa(codigo);
    // Person 11 is named only by a group's account row, which doesn't count as use, and 12 by a
    // fiscal record, which does.
    Script(R"(insert into GRUPESSOACONTACTB values (3, 11, null, 70);
              insert into LCTOFISSAISPEDC160 (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOPESSOA) values (1, 1, 12);)");
    // The list mixes line endings, blanks, lower case and an empty line. A whole line is taken as
    // one table name, so the text after the semicolon is reported as part of an unknown name.
    const auto limpar = [&](std::initializer_list<QString> ditas) {
        return Rodar("TnZovDPExcluirRegistrosNaoUtilizados", {{"pTabelas", " pessoa\r\n\r\nPESSOA; drop table X\nCALCULOPROF\nproduto"}},
                     ditas);
    };
    EXPECT_EQ(limpar({"Não excluir"}), "Operação Cancelada pelo usuário.");
    // The account row of 11 goes before the person does, and the persons deleted are 11 and 13. A
    // table that can't be handled is reported and the run goes on to the next.
    EXPECT_EQ(limpar({"Sim excluir ", "Confirmar"}),
              "GRUPESSOACONTACTB: 1|PESSOA: 2|PESSOA; DROP TABLE X: Tabela não existe ou com o nome incorreto|"
              "CALCULOPROF A tabela \"CALCULOPROF\" não tem chave primária.|PRODUTO: 2|Concluído");
    EXPECT_EQ(Codigos(), "12");
}
