/*
 * Runs the processes that mend data within a company: doubled and unused products,
 * classifications, letter case, fiscal lines, payroll histories, bills, and the registration
 * numbers of persons. The tests plant wrong rows next to right ones in the DuasEmpresas fixture,
 * start a process through Rodar and check both its messages and the rows, since a right row must
 * come out unchanged. Corrigir starts the one process that bundles many corrections under option
 * numbers; the other processes are started by class name. Several tests run a correction twice,
 * because a second run has to find nothing more to do.
 */
#include "nDuasEmpresas.h"
#include "nUtilArquivo.h"

using testing::HasSubstr;

namespace {

using Products = DuasEmpresas;
using Registrations = DuasEmpresas;

// Shares the call of the bundled corrections, and rows for natures of operation with the tax that
// each one bears. In the lines, TIPOIMPOSTO 1 goes with ICMS and 2 with ISS.
class Corrections : public DuasEmpresas {
protected:
    // Takes the option numbers with ";" between them. The order in the text doesn't set the order
    // of the work: "13;12;11" still reports 13 last.
    std::string Corrigir(const char *opcoes) { return Rodar("TnZovDPCorrecaoDiversa", {{"pOpcao", opcoes}}, {"Sim"}); }
    /// Of company 1; the side is "ENT" or "SAI".
    static void Linha(const QString &lado, int chave, int cfop, int tipo, double aliquota, double valor = 0, int estab = 1)
    {
        // Table and key column differ between purchases and sales only by the side's three
        // letters. The amount goes into both the accounting value and the base, and the tax value
        // stays 0.
        InsertRegistro("LCTOFIS" + lado + "CFOP",
                       "CODIGOEMPRESA, CHAVELCTOFIS" + lado
                           + ", CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO, VALORCONTABILIMPOSTO, BASECALCULOIMPOSTO, VALORIMPOSTO, CODIGOESTAB",
                       {1, chave, cfop, tipo, aliquota, valor, valor, 0, estab});
    }
    static void Naturezas()
    {
        // 5102 bears only ICMS, 5933 only ISS, and 5949 both, so a line of 5949 is right with
        // either tax and gives a correction nothing to decide by. Only 5933 names a posting table
        // for ISS.
        Script(R"(insert into CFOP (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, APURAICMS, APURAISS) values (1, 1, 5102, '1', '0');
                  insert into CFOP (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, APURAICMS, APURAISS, CODIGOTABCTBFISISS) values (1, 1, 5933, '0', '1', 1);
                  insert into CFOP (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, APURAICMS, APURAISS) values (1, 1, 5949, '1', '1');)");
    }
};

}

// Merges products with the same description, first only where the unit agrees and then whatever
// the unit, and follows the stock, the inventory and the rows that name them.
TEST_F(Products, DoublesAreMergedWithStockAndInventory)
{
    // Products 30 and 31 repeat the description of product 1, 31 in another letter case and 30
    // with a unit of its own. 40 and 41 have no description at all; they must not count as doubles
    // of each other, and both survive.
    Script(R"(insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, DESCRPRODUTO, UNIDADEMEDIDA) values (1, 30, 'Vinho 1', 'CX');
              insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, DESCRPRODUTO) values (1, 31, 'vinho 1');
              insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO) values (1, 40);
              insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO) values (1, 41);
              insert into SPEDFIS0220 (CODIGOEMPRESA, CODIGOPRODUTO, CODIGOUN) values (1, 31, 'CX');
              insert into TOTALLUCROREALPROD values (1, 31);
              insert into TOTALLUCROREALPROD values (2, 1);)");
    // The third number serves twice, as the price in the inventory and as the opening stock.
    for (const VariantList &linha : {VariantList{1, 10, 2}, {30, 0, 9}, {31, 30, 6}}) {
        Executar(
            "insert into LCTOINV (CODIGOEMPRESA, CODIGOESTAB, DATAINVENT, CODIGOPRODUTO, QTDEESTOQUE, PRECOUNIT) values (1, 1, '2023-12-31', ?, ?, ?)",
            linha);
        Executar("insert into PRODUTOESTOQUE values (1, 1, ?, ?)", {linha[0], linha[2]});
    }
    const auto agrupar = [&](const char *porUnidade) {
        return Rodar("TnZovDPProdutoDuplicadoEmp", {{"pConsiderarUnidade", porUnidade}}, {"Sim"});
    };
    EXPECT_EQ(agrupar("1"),
              "0001  Aurora: Foram excluídos 1 produtos desta empresa.|0002  Aurora: Não existe nenhum produto duplicado nesta empresa.");
    // 31 went into 1: (10 * 2 + 30 * 6) / 40 = 5. Product 30 has its unit and stays apart with its
    // 9.
    EXPECT_EQ(Ler("select CODIGOPRODUTO, QTDEESTOQUE, PRECOUNIT from LCTOINV order by 1"), "1,40,5; 30,0,9");
    // Without regard to the unit, 1 and 30 are doubles as well, and this time 30 is the one that
    // remains.
    agrupar("0");
    EXPECT_EQ(Ler("select CODIGOPRODUTO from PRODUTO where CODIGOEMPRESA = 1 order by 1"), "2; 10; 30; 40; 41");
    // The stocks of all three have arrived at 30: 2 + 6 + 9 = 17. The row of SPEDFIS0220 that
    // named 31 came along in two steps, by way of 1.
    EXPECT_EQ(Ler("select CODIGOPRODUTO, QTDEESTOQUEINICIAL from PRODUTOESTOQUE join SPEDFIS0220 using (CODIGOPRODUTO)"), "30,17");
    EXPECT_EQ(Ler("select CODIGOPRODUTO from LCTOFISENTPRODUTO where CHAVELCTOFISENT = 1 order by CODIGOEMPRESA"), "30; 1");
    EXPECT_EQ(Ler("select CODIGOPRODUTO from TOTALLUCROREALPROD order by CODIGOEMPRESA"), "30; 1") << "a table without any key";
}

// Purges products without movement. Product 30 is named by a single row of a tax table, which is
// enough to keep it; 10 is named by none and goes.
TEST_F(Products, OnlyThoseThatNothingNamesArePurged)
{
    Script(R"(insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO) values (1, 30);
              insert into LCTOFISSAIPISCOFINS (CODIGOEMPRESA, CHAVELCTOFISSAI, SEQ, CODIGOPRODUTO) values (1, 1, 1, 30);
              insert into GRUPOPRODUTO (CODIGOEMPRESA, CODIGOGRUPOPRODUTO) values (1, 4);)");
    // No product belongs to category 4, so the filter has to leave nothing, and not be passed over
    // and purge product 10 here already.
    EXPECT_EQ(Rodar("TnZovDPLimparProduto", {{"pCodigoEmpresa", 1}, {"pCategoria", 4}}), "Não há Itens/Serviços sem movimentação");
    EXPECT_THAT(Rodar("TnZovDPLimparProduto", {{"pCodigoEmpresa", 1}}),
                testing::MatchesRegex("Produtos/Serviços Excluídos : 1. *    10- Pão 1"));
    // Product 20 of company 2 stays, as the run is for company 1 only.
    EXPECT_EQ(Ler("select CODIGOPRODUTO from PRODUTO order by CODIGOEMPRESA, 1"), "1; 2; 30; 1; 3; 20");
}

TEST_F(Products, ClassificationsTakeTheMaskAndAccountsAreReplaced)
{
    // The three kinds of code give 2204.21.00 from eight digits, 0000.01.01 from "1.01", filled
    // with zeros on the left, and 2204.21.00 from ten digits, of which the last eight count.
    // Company 2 doesn't keep the book in question, so its codes stay without dots.
    Script(R"(update PRODUTO set CODIGONCM = decode(CODIGOPRODUTO, 1, '22042100', 2, '1.01', '9922042100');
              update CFGEMPRESAGEM set LIVROMODELO7 = '0' where CODIGOEMPRESA = 2;
              update PRODUTO set CONTACTB = 70 where CODIGOPRODUTO = 2;)");
    EXPECT_EQ(
        Rodar("TnZovDPAlterarClassifFiscal", {}, {"Sim"}),
        "0001  Aurora: Foi corrigido a classificação fiscal de 3 produto(s) desta empresa.|0002  Aurora: Esta empresa não utiliza o livro modelo 7.");
    EXPECT_EQ(Ler("select CODIGONCM from PRODUTO where CODIGOPRODUTO in (1, 2, 10) order by CODIGOEMPRESA, CODIGOPRODUTO"),
              "2204.21.00; 0000.01.01; 2204.21.00; 22042100");

    // The range ends at product 2, so product 10 stays without an account even when empty accounts
    // are being replaced.
    const auto trocar = [&](const char *atual, const char *novo, std::initializer_list<QString> ditas = {"Sim"}) {
        return Rodar("TnZovDPAlterarCampoProduto",
                     {{"pCodigoEmpresa", 1}, {"pValorAtual", atual}, {"pValorNovo", novo}, {"pCodigoProdutoFim", 2}}, ditas);
    };
    EXPECT_EQ(trocar("80", "80", {}), "!O valor atual deve diferir do novo valor.");
    // The present value has to be an account code; other text is refused before it gets any
    // further.
    EXPECT_EQ(trocar("1 or 1=1", "80", {}), "!Informe o código da conta contábil.");
    EXPECT_EQ(trocar("80", "12345", {}), "!O plano de contas da empresa não tem esta conta analítica.");
    EXPECT_EQ(trocar("90", "80"), "Não foi encontrado lançamentos com esses filtros!");
    // An empty present value stands for products without an account. Product 1 is the only one of
    // these in the range, as product 2 has 70.
    EXPECT_EQ(trocar("", "80"), "Foram alterados 1 registros.");
    EXPECT_EQ(Ler("select CONTACTB from PRODUTO where CODIGOEMPRESA = 1 order by CODIGOPRODUTO"), "80; 70; ");
}

// Brings descriptions to one letter case in five formats, and checks that company 2 and postings
// outside the choice keep theirs.
TEST_F(Corrections, DescriptionsTakeOneLetterCase)
{
    // All 26 options, so that the first round below sends each one's statement to the database at
    // least once.
    QStringList todas;
    for (int i = 0; i < 26; ++i)
        todas << QString::number(i);
    // The period starts on 21 January; the last day can be given, so that 1 makes the end come
    // before the start and the run break off.
    const auto converter = [&](int formato, const QString &opcoes, const char *empresa = "1", int ate = 31,
                               std::initializer_list<QString> ditas = {"Sim"}) {
        return Rodar("TnZovDPAlterarDescricao",
                     {{"pListaDescricao", opcoes},
                      {"pTipoFormato", formato},
                      {"pCodigoEmpresa", empresa},
                      {"pDataInicial", EncodeDate(2024, 1, 21)},
                      {"pDataFinal", EncodeDate(2024, 1, ate)}},
                     ditas);
    };
    EXPECT_EQ(converter(1, "24", "", 31, {}), "!Nenhuma empresa foi selecionada!");
    EXPECT_THAT(converter(1, "4", "1", 1, {}), testing::StartsWith("Processo interrompido por falhas!!"));
    // One text for each format, in order, with the accounts 70, 80 and 90. In format 1 the account
    // with TIPOCONTA 1 is in capitals and the others have capital initials, with "DO" left as
    // typed; format 5 lowers it to "do".
    const char *esperados[] = {"CAIXA GERAL; Água Fria; Banco DO Sul", "Caixa geral; Água fria; Banco do sul",
                               "caixa geral; água fria; banco do sul", "CAIXA GERAL; ÁGUA FRIA; BANCO DO SUL",
                               "Caixa Geral; Água Fria; Banco do Sul"};
    Executar("update LCTOCTB set COMPLHIST = 'fOra'");
    for (int formato = 1; formato <= 5; ++formato) {
        // Puts the mixed case back before each format, or a round would start from what the last
        // one left.
        Executar(
            "update PLANOESPEC set TIPOCONTA = iif(CONTACTB = 70, 1, 2), DESCRCONTA = decode(CONTACTB, 70, 'caixa geral', 80, 'ÁGUA FRIA', 'banco DO sul')");
        EXPECT_EQ(converter(formato, formato == 1 ? todas.join(';') : "0"), "Processo executado com sucesso!");
        EXPECT_EQ(Ler("select DESCRCONTA from PLANOESPEC where CODIGOEMPRESA = 1 order by CONTACTB"), esperados[formato - 1]);
    }
    // The two tables are joined without a condition, so a single distinct pair shows that company
    // 2's account kept its text and that no posting at all lost its "fOra".
    EXPECT_EQ(Ler("select distinct DESCRCONTA, COMPLHIST from PLANOESPEC, LCTOCTB where PLANOESPEC.CODIGOEMPRESA = 2 and CONTACTB = 90"),
              "banco DO sul,fOra");

    // Capitals would turn "Vinho 1" into the one text that this constraint forbids. The run must
    // then say that it failed and also undo the products that it could change, such as "Queijo 1".
    Executar("alter table PRODUTO add constraint T_FALHA check (DESCRPRODUTO <> 'VINHO 1')");
    EXPECT_THAT(converter(4, "9"), testing::StartsWith("!")) << "no word of success";
    EXPECT_EQ(Ler("select DESCRPRODUTO from PRODUTO where CODIGOPRODUTO = 2"), "Queijo 1");
}

// Seven corrections in one run, on documents planted so that for nearly each wrong line there is
// one that looks alike and has to stay.
TEST_F(Corrections, FiscalLinesAreMended)
{
    Naturezas();
    Selecao().SetParam("CodigoEmpresa", 1);
    // Person 9 has a state registration and person 8 none, which decides CONTRIBUINTE: sale 1
    // keeps '1' and sale 2 gets '0'.
    Script(R"(update PESSOA set INSCRESTAD = '251.040.852' where CODIGOPESSOA = 9;
              update LCTOFISSAI set CONTRIBUINTE = '1', SIGLAESTADOORIGEM = 'SC', CODIGOMUNICORIGEM = 1, CODIGOPESSOA = iif(CHAVELCTOFISSAI = 1, 9, 8);
              update LCTOFISENT set SIGLAESTADOORIGEM = 'SC', VALORIPI = 10, VALORCONTABIL = 110;
              insert into LCTOFISSAICFOPDET (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO) values (1, 1, 5933, 1, 5);
              insert into LCTOFISSAICFOPDET (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO) values (1, 2, 5102, 1, 5);)");
    Linha("SAI", 1, 5933, 1, 5, 10);
    // Sale 1 has 5933 at 3% under both taxes. The ICMS line can't become ISS without colliding
    // with the other one, so it stays and is reported; the 5% line above has no such twin and is
    // changed.
    for (const int tipo : {1, 2})
        Linha("SAI", 1, 5933, tipo, 3, 10);
    Linha("SAI", 1, 5102, 2, 5, 10);
    Linha("SAI", 1, 5949, 1, 5, 10);
    // 5353001 is a transport nature, so sale 2 keeps its state of origin and its municipality,
    // while sale 1 loses them. 1932 does the same for purchase 1.
    Linha("SAI", 2, 5353001, 1, 5, 10, 2);
    // Sale 2 belongs to establishment 2 and already has a line there, so this one in establishment
    // 1 is the invalid line that is removed, together with its detail row.
    Linha("SAI", 2, 5102, 1, 5, 10, 1);
    // Two lines without amounts. Purchase 1 is worth 110 but its lines add up to 100, short by
    // just its IPI of 10; the first empty line ends with rate 0 and those 10. Purchase 2 is short
    // by 20, not by its IPI, and stays.
    for (const double aliquota : {7, 12})
        Linha("ENT", 1, 1102, 1, aliquota);
    Linha("ENT", 1, 1932, 1, 17, 100);
    struct TnComIPI {
        int Chave;
        double Base, Outras, Certas;
    };
    const TnComIPI comIPI[] = {{11, 0, 1000, 1050}, {12, 950, 50, 100}, {13, 1000, 50, 50}, {14, 1050, 0, 0}};
    for (const TnComIPI &caso : comIPI) {
        InsertRegistro("LCTOFISENT", "CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOESTAB, CODIGOPESSOA, VALORIPI, VALORCONTABIL",
                       {2, caso.Chave, 1, 7, 50, 1050});
        InsertRegistro(
            "LCTOFISENTCFOP",
            "CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO, VALORCONTABILIMPOSTO, BASECALCULOIMPOSTO, OUTRASIMPOSTO, CODIGOESTAB",
            {2, caso.Chave, 1102, 1, 0, 1000, caso.Base, caso.Outras, 1});
    }
    Linha("ENT", 2, 1102, 1, 17, 90, 2);

    EXPECT_EQ(
        Corrigir("13;12;11;6;5;2;1"),
        "Documentos Fiscais processados: 2|Documentos Fiscais atualizados: 1|Registros alterados nas Entradas: 1|Registros alterados nas Saídas: 0|"
        "Corrigido nas saídas o estado de origem somente para transportes.|Corrigido nas entradas o estado de origem somente para transportes.|"
        "Corrigido nas saídas o tipo do imposto.|Naturezas não corrigidas, pois o documento já as tem com o outro imposto: 1|"
        "LCTOFISENT - 5 lançamentos corrigidos|LCTOFISSAI - 0 lançamentos corrigidos|"
        "Corrigido nas saídas o tipo do imposto.|Foram excluídas 0 naturezas inválidas nas entradas|Foram excluídas 1 naturezas inválidas nas saídas");
    EXPECT_EQ(
        Ler("select CONTRIBUINTE, SIGLAESTADOORIGEM, CODIGOMUNICORIGEM from LCTOFISSAI where CODIGOEMPRESA = 1 order by CHAVELCTOFISSAI"),
        "1,,; 0,SC,1");
    EXPECT_EQ(Ler("select SIGLAESTADOORIGEM from LCTOFISENT where CODIGOEMPRESA = 1 order by CHAVELCTOFISENT"), "SC; ");
    EXPECT_EQ(Ler("select CODIGOCFOP, TIPOIMPOSTO from LCTOFISSAICFOP order by 1, 2"), "5102,1; 5933,1; 5933,2; 5933,2; 5949,1; 5353001,1");
    // One of the two detail rows is left: it changed its tax along with its line, as it would
    // otherwise belong to none.
    EXPECT_EQ(Ler("select TIPOIMPOSTO from LCTOFISSAICFOPDET"), "2");
    // The second run finds nothing, so the IPI isn't added twice.
    EXPECT_THAT(Corrigir("11"), HasSubstr("LCTOFISENT - 0"));
    for (const TnComIPI &caso : comIPI)
        EXPECT_EQ(
            PegarValorCampo("LCTOFISENTCFOP", "OUTRASIMPOSTO", "CODIGOEMPRESA = 2 and CHAVELCTOFISENT = :CHAVE", {caso.Chave}).AsFloat(),
            caso.Certas)
            << caso.Chave;
    EXPECT_EQ(Ler("select ALIQIMPOSTO, VALORCONTABILIMPOSTO from LCTOFISENTCFOP where CODIGOEMPRESA = 1 order by CHAVELCTOFISENT, 1"),
              "0,10; 12,0; 17,100; 17,90");
}

// A line in another establishment than its document is removed if the document has others in the
// right place. If it is all that the document has, it moves, as removing it would lose the
// amounts.
TEST_F(Corrections, TheOnlyLinesOfADocumentFollowItToItsEstablishment)
{
    Linha("ENT", 1, 1102, 1, 17, 90, 2);
    Linha("SAI", 1, 5102, 1, 17, 80);
    // Sale 1 has a line in its own establishment as well, so this one is removed.
    Linha("SAI", 1, 5102, 1, 12, 80, 2);
    Linha("SAI", 2, 5102, 1, 17, 70);
    // An establishment that is missing counts as a wrong one: the only line of sale 2 gets the 2
    // of its document.
    Executar("update LCTOFISSAICFOP set CODIGOESTAB = null where CHAVELCTOFISSAI = 2");
    Executar(
        "insert into LCTOFISENTCFOPDET (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO, CODIGOESTAB) values (1, 1, 1102, 1, 17, 2)");
    EXPECT_EQ(Corrigir("13"),
              "Foram excluídas 0 naturezas inválidas nas entradas|Foram excluídas 1 naturezas inválidas nas saídas|"
              "Naturezas que passaram à filial do seu documento, pois ele não tem outras: 2");
    // Joined without a condition, so one row in the result also means one line and one detail. The
    // detail has moved to establishment 1 with its line.
    EXPECT_EQ(Ler("select L.CODIGOESTAB, VALORCONTABILIMPOSTO, D.CODIGOESTAB from LCTOFISENTCFOP L, LCTOFISENTCFOPDET D"), "1,90,1");
    EXPECT_EQ(Ler("select CODIGOESTAB, VALORCONTABILIMPOSTO from LCTOFISSAICFOP order by 1"), "1,80; 2,70");
}

// Replaces the general accounting value in formulas by the one of the tax that the nature bears,
// in three tables under three options.
TEST_F(Corrections, FormulasNameTheValueOfTheirTax)
{
    Naturezas();
    // The name stands twice in the formula and in different letter cases, and both places have to
    // change. 5949 bears both taxes, so no formula with the general name is given to it.
    Script(R"(insert into CFOPIMPOSTO select 1, 1, CODIGOCFOP, 1, 1, 'VLRcontabil + vlrContabil' from CFOP where CODIGOCFOP < 5940;
              insert into CFOPREGRA select 1, 1, CODIGOCFOP, 1, iif(CODIGOCFOP = 5102, 'vlrContabil', 'vlrIPI') from CFOP;
              update TABELACTBFISLCTOCTB set REGRAVALORLCTOCTB = 'vlrContabil';)");
    EXPECT_EQ(Corrigir("3;4;7"), "Regras corrigidas: 2|Regras corrigidas: 1|Regras corrigidas: 1");
    EXPECT_EQ(Ler("select REGRABASECALCULO from CFOPIMPOSTO order by CODIGOCFOP"), "vlrContICMS + vlrContICMS; vlrContISS + vlrContISS");
    // The posting table of company 1 is named by 5933 for ISS and takes vlrContISS; nothing in
    // company 2 tells which tax applies, so its formula stays.
    EXPECT_EQ(Ler("select REGRAVALORLCTOCTB from TABELACTBFISLCTOCTB order by CODIGOEMPRESA"), "vlrContISS; vlrContabil");
}

// Mends the places of work and the provisions of a contract from 2023-06-01 to 2024-01-10.
TEST_F(Corrections, PayrollHistoriesAreMended)
{
    Script(
        R"(update FUNCCONTRATO set DATAADM = '2023-06-01', DATADEM = '2024-01-10', DATAPGTORESCCOMPL = iif(CODIGOEMPRESA = 1, date '2024-03-15', null);
              insert into FUNCLOCAL (CODIGOEMPRESA, CODIGOFUNCCONTR, DATATRANSF, CODIGOESTAB) values (1, 1, '2023-06-01', 1);
              insert into FUNCLOCAL (CODIGOEMPRESA, CODIGOFUNCCONTR, DATATRANSF, CODIGOESTAB) values (1, 1, '2023-07-01', 1);)");
    // Each company gets January to March. The month of dismissal stays in both, and in company 1
    // also March, in which the complement was paid. That removes one row there and two in company
    // 2, three in all.
    for (const int mes : {1, 2, 3})
        Executar("insert into PROVISAO13 (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPET) select CODIGOEMPRESA, 1, cast(? as date) from EMPRESA",
                 {EncodeDate(2024, mes, 1)});
    EXPECT_EQ(Corrigir("8;9"),
              "Registros alterados no Histórico de Locais: 4|Provisões de férias excluídas: 0|Provisões de 13º excluídas: 3");
    EXPECT_EQ(Ler("select TIPOTRANSF from FUNCLOCAL order by CODIGOEMPRESA, DATATRANSF"), "1; 1; 2; 1");
    EXPECT_EQ(Ler("select extract(month from COMPET) from PROVISAO13 order by CODIGOEMPRESA, COMPET"), "1; 3; 1");
    EXPECT_EQ(Corrigir("10"), "");
    // The first place of work now begins on the day of admission in both companies. Company 1
    // already had a row for that day and ends with one row fewer, as two can't hold for the same
    // date.
    EXPECT_EQ(Ler("select DATATRANSF, CODIGOESTAB from FUNCLOCAL order by CODIGOEMPRESA, 1"), "01/06/2023,1; 01/07/2023,1; 01/06/2023,2");
    // The payroll rows point at a place by its date, so they have to follow when that date moves.
    EXPECT_EQ(Ler("select DATALOCAL from FUNCPERCALCULO"), "01/06/2023; 01/06/2023");
}

// Corrects four kinds of data in one run: history complements, balances of synthetic accounts,
// bill numbers and their width.
TEST_F(Corrections, ComplementsBalancesAndBillNumbersAreMended)
{
    // The complements of postings 1 to 4 end with at most two pieces, each closed by "|", and free
    // text after them is kept: "a|b|x|livre" becomes "a|b|livre". History 3 has no gap to fill, so
    // "NF 1 Padaria" is left as free text, and "NF|" is emptied. Four of the six change.
    Script(
        R"(update LCTOCTB set COMPLHIST = decode(CHAVELCTOCTB, 1, 'a|b|c|', 2, 'a', 3, 'a|b|', 4, 'a|b|x|livre', 5, 'NF 1 Padaria', 6, 'NF|') where CODIGOEMPRESA = 1;
              insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (3, 'Pagamento');
              update LCTOCTB set CODIGOHISTCTB = 3 where CODIGOEMPRESA = 1 and CHAVELCTOCTB > 4;
              update PLANOESPEC set TIPOCONTA = 1 where CODIGOEMPRESA = 1 and CONTACTB = 80;
              insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (2, 'Pago [x');
              insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA) values (1, 1, '1', 1);
              insert into SALDOCTB (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, VALORDEB, VALORCRED) values (1, 1, 1, '2024-01-01', 'LN', 5, 0);
              update DUPLICATAENT set NUMERODUPLICATAENT = '55' where CODIGOEMPRESA = 1;
              update DUPLICATAENTPGTO set NUMERODUPLICATAENT = '55' where CODIGOPESSOA = 7 and CODIGOEMPRESA = 1;)");
    // A bracket that isn't closed makes the history's text unreadable as a pattern, so the run
    // stops and names it. The full counts of the next run show that nothing had been corrected
    // yet.
    EXPECT_EQ(Corrigir("14;15"), "!Problema nos dicionários do histórico: 2 - Pago [x");
    Executar("delete from HISTORICOCTB where CODIGOHISTCTB = 2");
    // Account 80 was made synthetic although it has postings, so it is only reported. Account 1
    // has nothing but a balance row, and that row is removed. Two instalments but only one payment
    // change, as the payment of person 7 has the number 55 already.
    EXPECT_EQ(
        Corrigir("14;15;16;17"),
        "Empresa 1: a conta sintética 80 -  tem lançamentos ou saldo implantado, e mantém seus saldos.|Lançamentos de contas Sintéticas excluídos: 1|Foram alteradas 2 parcelas de duplicatas a pagar|Foram alteradas 1 parcelas pagas de duplicatas a pagar|"
        "Foram alteradas 0 parcelas de duplicatas a receber|Foram alteradas 0 parcelas pagas de duplicatas a receber");
    EXPECT_EQ(respostas.Perguntas.last(), "Foram realizada(s) 4 ajuste(s).");
    EXPECT_EQ(Ler("select COMPLHIST from LCTOCTB where COMPLHIST is not null order by CHAVELCTOCTB"),
              "a|b|; a|; a|b|; a|b|livre; NF 1 Padaria");
    Executar("update DUPLICATAENT set NUMERODUPLICATAENT = '' where CODIGOPESSOA = 8 and CODIGOEMPRESA = 1");
    Corrigir("16");
    EXPECT_EQ(Ler("select NUMERODUPLICATAENT from DUPLICATAENTPARCELA where CODIGOEMPRESA = 1"), "55; 55")
        << "a bill without a number has none to give";
    // Brings the bill numbers to a width of 25 characters, in the payments too; the run after it
    // finds none left to widen.
    EXPECT_THAT(Corrigir("18;19"), HasSubstr("Foram alteradas 2 duplicatas a pagar"));
    EXPECT_EQ(Ler("select distinct char_length(NUMERODUPLICATAENT) from DUPLICATAENTPGTO where CODIGOEMPRESA = 1"), "25");
    EXPECT_THAT(Corrigir("18"), HasSubstr("Foram alteradas 0 duplicatas a pagar"));
}

// Looks for a CPF that was filled with zeros to the length of a CNPJ, and corrects only what the
// user marks in the window.
TEST_F(Corrections, ACpfThatWasStoredAsCnpjIsOffered)
{
    EXPECT_EQ(Corrigir("20"), "Não foram encontrados registros de Pessoa com CPF cadastrado como CNPJ!");
    // 00.052.998/2247-25 without its leading zeros is 529.982.247-25, a valid CPF.
    // 11.222.333/0001-81 and 00.000.000/0001-91 are valid as CNPJ and must not be offered, though
    // the last one has many zeros too.
    for (int codigo = 11; const char *inscricao : {"00.052.998/2247-25", "ISENTO", "11.222.333/0001-81", "00.011.144/4777-35",
                                                   "00.012.345/6789-09", "00052998224725", "00.000.000/0001-91"})
        Pessoa(codigo++, inscricao);
    // Already has the CPF that is hidden in the number of person 14.
    Pessoa(20, "111.444.777-35", 1);
    // Plays the user while the window is open. Rodar isn't given this object, so it has to exist
    // before the call and until its end.
    struct NaJanela : TnRespostas {
        using TnRespostas::TnRespostas;
        bool ShowModal(TnDM &modulo) override
        {
            // A cast to a reference throws if another kind of module comes, so the test can't pass
            // with a wrong window.
            auto &correcao = dynamic_cast<TnDMPowerParamGrid &>(modulo);
            EXPECT_EQ(correcao.nClientDataSet.RecordCount(), 2);
            correcao.Executar(); // nothing is marked, and nothing asked
            // The space key marks the current row only, so one of the two rows offered is
            // corrected, as the message below says.
            correcao.nDBGrid.OnKeyDown("Space");
            correcao.Executar();
            return true;
        }
    } pessoa{"Sim", "Sim"};
    EXPECT_EQ(Rodar("TnZovDPCorrecaoDiversa", {{"pOpcao", "20"}}), "Registros de Pessoa com CPF cadastrado como CNPJ corrigidos: 1");
    EXPECT_EQ(Ler("select CODIGOPESSOA, INSCRFEDERAL from PESSOA where TIPOINSCR = 1 order by 1"), "11,529.982.247-25; 20,111.444.777-35");
}

TEST_F(Registrations, AValidNumberGetsItsPunctuation)
{
    // Gives the fixture's own persons another type, so that the findings name only those added
    // here; the two tests below do the same.
    Executar("update PESSOA set TIPOINSCR = 4");
    Pessoa(11, "52998224725", 1);
    // The passes build on each other: pTipo 1 lists and leaves the number alone, and pTipo 2 then
    // corrects the same person.
    for (const auto &[tipo, dito, inscricao] :
         {std::tuple{1, "P11: Inscrição sem pontuação", "52998224725"}, {2, "Corrigidas: 1", "529.982.247-25"}}) {
        Rodar("TnZovDPVerificarPessoa", {{"pTipo", tipo}, {"pInscrFederal", "1"}, {"pInscrEstad", "0"}});
        EXPECT_THAT(NaGrade("Descricao"), testing::HasSubstr(dito));
        EXPECT_EQ(Ler("select INSCRFEDERAL from PESSOA where CODIGOPESSOA = 11"), inscricao);
    }
}

// Persons 11 and 12 have a state registration in the wrong one of two fields. It goes to INSCRPROD
// for the rural producer with a CPF and to INSCRESTAD for the company. Person 13 has a right one
// in INSCRESTAD, so the stray "7" is cleared and doesn't replace it.
TEST_F(Registrations, AStateRegistrationInTheOtherFieldIsMovedAndNotLost)
{
    Script("update PESSOA set TIPOINSCR = 4;\nupdate ESTADO set MASCINSCRESTAD = '999.999.999' where SIGLAESTADO = 'SC';");
    Pessoa(11, "529.982.247-25", 1, "251040852");
    Pessoa(12, "11.222.333/0001-81");
    Pessoa(13, "11.222.333/0002-62", 2, "251.040.852");
    Script(R"(update PESSOA set PRODUTRURAL = '1' where CODIGOPESSOA = 11;
              update PESSOA set INSCRPROD = '251.040.852' where CODIGOPESSOA = 12;
              update PESSOA set INSCRPROD = '7' where CODIGOPESSOA = 13;)");
    // The second class works on what the first one left. The result has to be the same, so it
    // mustn't move the numbers back or clear them.
    for (const char *classe : {"TnZovDPVerificarPessoa", "TnZovDPVerificarPessoaImediato"}) {
        Rodar(classe, {{"pTipo", 2}, {"pInscrFederal", "0"}, {"pInscrEstad", "1"}});
        EXPECT_EQ(Ler("select INSCRESTAD, INSCRPROD from PESSOA where CODIGOPESSOA > 10 order by CODIGOPESSOA"),
                  ",251040852; 251.040.852,; 251.040.852,");
    }
}

// Compares the two ways to correct: one undoes everything when a person can't be saved, and the
// other saves person by person.
TEST_F(Registrations, WrongOnesAreListedOrCorrected)
{
    Script("update PESSOA set TIPOINSCR = 4;\nupdate ESTADO set MASCINSCRESTAD = '999.999.999' where SIGLAESTADO = 'SC';");
    Pessoa(11, "11.222.333/0001-81", 2, "2510408527", 4);
    Pessoa(12, "11222333000181", 1);
    Pessoa(13, "52998224725", 3, "123");
    Pessoa(14, "123", 1);
    Pessoa(15, "11.222.333/0002-62", 2, "111111111");
    // Keeps just the first character of the messages, enough to see the "!" of a failure, and adds
    // the lines of the grid.
    const auto verificar = [&](const char *classe, int tipo) {
        const std::string dito = Rodar(classe, {{"pTipo", tipo}, {"pInscrFederal", "1"}, {"pInscrEstad", "1"}});
        return dito.substr(0, 1) + NaGrade("Descricao");
    };
    const std::string antes = Ler("select * from PESSOA");
    EXPECT_EQ(Rodar("TnZovDPVerificarPessoa", {{"pTipo", 1}, {"pInscrFederal", "0"}, {"pInscrEstad", "0"}}),
              "!Selecione alguma das opções de verificação.");
    EXPECT_THAT(
        verificar("TnZovDPVerificarPessoa", 1),
        testing::EndsWith(
            "Estaduais Inválidas: 2; P12: CPF inválido!; P13: CEI/CNO inválido!; P14: CPF inválido!; Inscrições Federais Inválidas: 3"));

    // Person 13 has a CPF under type 3, and correcting it means changing the type, which this
    // constraint refuses. The others could be saved.
    Executar("alter table PESSOA add constraint T_FALHA check (CODIGOPESSOA <> 13 or TIPOINSCR = 3)");
    EXPECT_EQ(verificar("TnZovDPVerificarPessoa", 2), "!");
    EXPECT_EQ(Ler("select * from PESSOA"), antes);
    EXPECT_THAT(verificar("TnZovDPVerificarPessoaImediato", 2),
                testing::EndsWith(
                    "Estaduais Inválidas: 1; Inscrições Estaduais Corrigidas: 1; P13: na gravação AcertarInscrFederal; P14: CPF inválido!; "
                    "Inscrições Federais Inválidas: 2; Inscrições Federais Corrigidas: 1"));
    // Person 12's digits are a CNPJ, so the type changes from 1 to 2. Person 11 has the same
    // number with sequence 4, and 12 therefore gets 5. The ten digits of person 11's state
    // registration are cut to the nine of the mask.
    EXPECT_EQ(Ler("select TIPOINSCR, INSCRFEDERAL, SEQUENCIA, INSCRESTAD from PESSOA where CODIGOPESSOA in (11, 12) order by CODIGOPESSOA"),
              "2,11.222.333/0001-81,4,251.040.852; 2,11.222.333/0001-81,5,");

    AbrirPacotes({"fiscaldesk"});
    respostas.Perguntas.clear();
    Grade().First();
    // Two double clicks on the same row, but the question about changes to the person may come
    // only once.
    for (int vez = 0; vez < 2; ++vez)
        dynamic_cast<TnDMPowerParamGrid &>(*processo).nDBGrid.OnDblClick();
    EXPECT_EQ(respostas.Perguntas.filter("As alterações feitas na pessoa").size(), 1);
}

// Checks registrations against the files of active taxpayers that a folder holds for each state.
TEST_F(Registrations, StatesWithAllTheirFilesSayWhoIsActive)
{
    const QString pasta = Arquivo().section('/', 0, -2);
    GravarArquivo("1234567850;11222333000181;202001;1;1;1\n", pasta + "/PR.txt");
    // Santa Catarina needs two files and only this one is there. Without the other, a missing
    // number proves nothing, so no person of that state may be judged, and person 9 keeps the "7".
    GravarArquivo("a\nb\nc\n", pasta + "/SCfisica.txt");
    Pessoa(11, "11.222.333/0001-81", 2, "1");
    Pessoa(12, "11.222.333/0002-62", 2, "2");
    Pessoa(13, "529.982.247-25", 1, "3");
    Pessoa(14, "11.222.333/0003-43", 2, "ISENTO");
    Pessoa(15, "11.222.333/0004-24", 2);
    Script(R"(update PESSOA set SIGLAESTADO = 'PR' where CODIGOPESSOA > 10;
              update PESSOA set INSCRESTAD = '7' where CODIGOPESSOA < 10;
              update ESTADO set MASCINSCRESTAD = '99999999-99' where SIGLAESTADO = 'PR';)");
    // The file has the CNPJ of person 11, whose registration becomes 1234567850 in the state's
    // mask, 12345678-50. Person 12 isn't in it and gets zeros. Person 13 with a CPF, 14 with
    // "ISENTO" and 15 without a registration stay as they are.
    const std::string dito = Rodar("TnZovDPValidarContribuinteAtivo", {{"PDiretorio", pasta}, {"pEstados", "SC;RS;PR"}});
    for (const char *linha :
         {"SCjuridica.txt não encontrado", "Não tem cliente/fornecedor", "Quantidade de contribuintes: 1",
          "11 P11 11.222.333/0001-81 1 alterado para 12345678-50", "12 P12 11.222.333/0002-62 2 contribuinte inativo, inscrição zerada"})
        EXPECT_THAT(dito, HasSubstr(linha));
    EXPECT_EQ(Ler("select INSCRESTAD from PESSOA where CODIGOPESSOA > 8 order by CODIGOPESSOA"),
              "7; 12345678-50; 00000000-00; 3; ISENTO; ");
}
