/*
 * Hands the importer the less usual kinds of record and reads their tables back to see which
 * values arrive. A document is opened with Nota, given its records, closed with Fechar and written
 * with Gravar; the queries then return rows as text, with commas between columns and semicolons
 * between rows. Later tests run several imports against one database, starting them with Novo, to
 * show which stored rows an import replaces and which it leaves alone.
 */
#include "importer.h"

namespace importing {

// Runs once for entries and once for exits; a # in a query stands for the side's ENT or SAI. The
// complementary and DIFAL records carry no document key, so they belong between Nota and Fechar.
TEST_P(BothSides, FurtherRecordsReachTheirTables)
{
    m->Nota(1);
    // The half day must not disturb the date column: an entry's DIFAL row reads back 16/03/2024.
    // An exit's takes the note's own date, 15/03/2024.
    m->DataLctoFisSaiEnt = EncodeDate(2024, 3, 16) + 0.5;
    const auto entregar = [&](auto deEntrada, auto deSaida, const auto &registro) { (*m.*(entrada ? deEntrada : deSaida))(registro); };
    using M = TnFisDPImportarLctoFis;
    entregar(&M::ProcessarLctoFisEntCompl, &M::ProcessarLctoFisSaiCompl,
             TnInsLctoFisComplementar{.CodigoOperacaoFis = 1,
                                      .CFOPSaida = "5102",
                                      .COMPLOBS = "x",
                                      .CODIGOOBS0450 = "I",
                                      .COMPLOBS0450 = "y",
                                      .CodigoProduto = "4",
                                      .ALIQIMPOSTO = 12});
    // A product code that is no number raises an exception, whose text Recusa returns. It must
    // leave no row behind: the query below expects just the one from the call before.
    EXPECT_NE(Recusa([&] {
                  entregar(&M::ProcessarLctoFisEntCompl, &M::ProcessarLctoFisSaiCompl,
                           TnInsLctoFisComplementar{.CodigoOperacaoFis = 1, .CodigoProduto = "x"});
              }),
              "");
    entregar(&M::ProcessarLctoFisEntDifal, &M::ProcessarLctoFisSaiDifal, TnInsLctoFisDifal{.SIGLAESTADODEST = "PR", .VLRICMSINTUFREM = 3});
    entregar(&M::ProcessarLctoFisEntProdutoProdep, &M::ProcessarLctoFisSaiProdutoProdep, TnInsProdutoProdep{1, 2, "N", Dia});
    m->Fechar(entrada);
    // These name their own document, and may come after it.
    entregar(&M::ProcessarSpedFisEntC111, &M::ProcessarSpedFisSaiC111, TnInsLctoFisSPEDC111{9, 1, "P1", 9, Dia});
    // Both C113 records carry the same two numbers and IndOper decides which is kept: with 0 the
    // row gets NUMERONFENT 6 and no exit number, without it NUMERONFSAI 5 and no entry number.
    entregar(&M::ProcessarSpedFisEntC113, &M::ProcessarSpedFisSaiC113,
             TnInsLctoFisSPEDC113{.ChaveLctoFis = 1, .Seq = 1, .IndOper = "0", .NumeroNFSai = 5, .NumeroNFEnt = 6});
    entregar(&M::ProcessarSpedFisEntC113, &M::ProcessarSpedFisSaiC113,
             TnInsLctoFisSPEDC113{.ChaveLctoFis = 1, .Seq = 2, .NumeroNFSai = 5, .NumeroNFEnt = 6});
    entregar(&M::ProcessarSpedFisEntC114, &M::ProcessarSpedFisSaiC114, TnInsLctoFisSPEDC114{.SEQ = 1, .NUMERONF = 8, .CHAVELCTOFIS = 1});
    entregar(&M::ProcessarSpedFisEntC116, &M::ProcessarSpedFisSaiC116, TnInsLctoFisSPEDC116{.ChaveLctoFis = 1, .CodigoInofCompl = "I"});
    Gravar();
    const std::pair<const char *, std::string> casos[] = {
        {"COMPLOBS, CODOBS0450, COMPLOBS0450, CODIGOPRODUTO, ALIQIMPOSTO from LCTOFIS#COMPL", ",I,y,4,"},
        {"SIGLAESTADODEST, VLRICMSINTUFREM, DATALCTOFIS from LCTOFIS#DIFAL", entrada ? "PR,3,16/03/2024" : "PR,3,15/03/2024"},
        {"CODIGOAPURACAO, DATALCTOFIS from LCTOFIS#PRODUTOPRODEP", "2,10/03/2024"},
        {"CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFIS#, NUMPROC, DATALCTOFIS from LCTOFIS#SPEDC111", "1,1,1,P1,10/03/2024"},
        {"SEQ#SPEDC113, NUMERONFENT, NUMERONFSAI from LCTOFIS#SPEDC113 order by 1", "1,6,; 2,,5"},
        {"CHAVELCTOFIS#, NUMERONF from LCTOFIS#SPEDC114", "1,8"},
        {"CHAVELCTOFIS#, CODIGOINFCOMPL from LCTOFIS#SPEDC116", "1,I"},
    };
    for (const auto &[sql, linhas] : casos)
        EXPECT_EQ(Ler(QString("select ") + sql), linhas) << sql;
}

TEST_F(Import, RecordsOfOneSideReachTheirTables)
{
    Executar("update or insert into CAMPOISS (CODIGOCAMPO, NOME, DESCRISAO, AJUDA, TIPOCAMPO) values (1, 'Obra', 'Obra', '', 1)");
    m->Nota(1);
    // Comes back as the exit's DATAPRESTACAOSERVICO and as the entry's DATALCTOFIS, whereas the
    // entry's DATAEMISSAO stays the note's 15/03/2024.
    m->DataLctoFisSaiEnt = EncodeDate(2024, 3, 16);
    m->DataLctoReducaoZ = Inicio;
    m->ProcessarSpedFisEntC120({.NumDocImp = "DI1", .VlrPisImp = 4});
    m->ProcessarSpedFisSaiC160({.Seq = 2, .CodigoPessoa = "7", .UFPlaca = "SC"});
    // The municipality codes are not treated alike: -1 as destination is stored as it is, -1 as
    // CodMuniCol becomes empty, and 3 passes through.
    m->ProcessarLctoFisSaiConFrete({.Seq = 1, .CodigoMunicipioDest = -1, .CodMuniCol = -1, .CodMuniEnt = 3});
    m->ProcessarLctoFisSaiDetPessoaCupom({"Ana", 1, "123"});
    m->ProcessarLctoFisSaiValorISS({1, "S"});
    // Brings more decimals than are kept: 12.345678 is stored as 12.3457, which the query
    // multiplies by 10000 to compare 123457 without a decimal sign.
    m->ProcessarFisSaiECF({.CodImpFiscal = 2, .DataLctoFis = Dia, .TotalBruto = 12.345678, .VlrDesconto = 1});
    m->ProcessarFisSaiECFICMS({100, 17, 17});
    m->ProcessarFisSaiECFISSQN({200, 2, 4});
    // Exits are summed by CFOP and entries are not: three exits of 10 give 5102 with 20 and 5101
    // with 10, while the three equal entry records stay three rows.
    for (const int cfop : {5102, 5102, 5101}) {
        m->ProcessarLctoFisSaiAnexoRS({1, 2, cfop, 10});
        m->ProcessarLctoFisEntAnexoRS({.DataLctoCredDed = Dia, .CodigoTabCtbFis = 3});
    }
    m->ProcessarEFDF100DemaisDoc({.CODIGOEMPRESA = 9, .CSTPIS = 50, .TIPOCREDITO = "4.3.07.02", .CONTACTB = 5});
    m->ProcessarImpressoraFiscal({"Caixa", "S1", "ECF", "2D", 1, 2, 1, 1, 0, 6});
    m->CriarSQLInsert("IMPRESSORAFISCAL", m->sqlImpressoraFiscal);
    m->Fechar(true);
    m->Fechar(false);
    Gravar();
    const std::pair<const char *, std::string> casos[] = {
        {"NUMERONFFINAL, DATAPRESTACAOSERVICO, CODIGOMUNICORIGEM, CODIGOREDUCAOZ from LCTOFISSAI", "1,16/03/2024,,"},
        {"DATALCTOFIS, DATAEMISSAO, DATAENTRADA from LCTOFISENT", "16/03/2024,15/03/2024,"},
        {"NUMDOCIMP, VLRPISIMP from LCTOFISENTSPEDC120", "DI1,4"},
        {"SEQSAI, CODIGOPESSOA, UFPLACA from LCTOFISSAISPEDC160", "2,7,SC"},
        {"CODIGOMUNICIPIODEST, CODMUNICOL, CODMUNIENT from LCTOFISSAICONFRETE", "-1,,3"},
        {"NOMEPESSOA, INSCRFEDERAL from LCTOFISSAIDETPESSOACUPOM", "Ana,123"},
        {"CODIGOCAMPO, VALOR from LCTOFISSAIVALORISS", "1,S"},
        {"CODIGOIMPRESSORAFISCAL, DATALCTOFIS, TOTALBRUTO * 10000, VALORDESCONTO from LCTOFISSAIECF", "2,10/03/2024,123457,1"},
        {"DATALCTOFIS, BASECALCULOICMS, VALORICMS from LCTOFISSAIECFICMS", "01/03/2024,100,17"},
        {"DATALCTOFIS, BASECALCULOISSQN, VALORISSQN from LCTOFISSAIECFISSQN", "01/03/2024,200,4"},
        {"CODIGOCFOP, VALORDEBITO, DATALCTOFIS from LCTOFISSAIANEXORS order by 1", "5101,10,16/03/2024; 5102,20,16/03/2024"},
        {"count(*), max(DATALCTOCREDDEB), max(CODIGOTABCTBFIS) from LCTOFISENTANEXORS", "3,10/03/2024,"},
        {"CODIGOEMPRESA, CST, TIPOCREDITO, CONTACTB, CODIGOPESSOA, COMPENSACRED from EFDF100DEMAISDOC", "1,50,4.3.07.02,5,,0"},
        {"CODIGOIMPRESSORAFISCAL, NUMEROSERIE, NRCAIXA, CDMODELO from IMPRESSORAFISCAL", "2,S1,6,2D"},
    };
    for (const auto &[sql, linhas] : casos)
        EXPECT_EQ(Linhas(QString("select ") + sql).toStdString(), linhas) << sql;
}

// An operation takes the place of a stored one when sequence, date and description all agree. So
// 110 replaces 100, while 20, 30 and 40 each differ from it in one of the three and stay.
TEST_F(Import, AnOperationWithoutDocumentReplacesOnlyItself)
{
    const auto importar = [&](const TnInsEFDF100DemaisDoc &operacao, bool substituir = true) {
        Novo([&] { m->DeletarAnteriores = substituir; });
        m->ProcessarEFDF100DemaisDoc(operacao);
        Gravar();
    };
    importar({.SEQ = 1, .DATALCTOFIS = Dia, .VALOROPER = 100, .DESCRICAO = "Aluguel"});
    importar({.SEQ = 1, .DATALCTOFIS = Dia, .VALOROPER = 20, .DESCRICAO = "Juros"});
    importar({.SEQ = 1, .DATALCTOFIS = Dia + 1, .VALOROPER = 30, .DESCRICAO = "Aluguel"});
    importar({.SEQ = 2, .DATALCTOFIS = Dia, .VALOROPER = 40, .DESCRICAO = "Aluguel"});
    importar({.SEQ = 1, .DATALCTOFIS = Dia, .VALOROPER = 110, .DESCRICAO = "Aluguel"});
    // With replacing switched off, the same Juros is added beside the stored one, so 20 and 21 are
    // both there at the end.
    importar({.SEQ = 1, .DATALCTOFIS = Dia, .VALOROPER = 21, .DESCRICAO = "Juros"}, false);
    EXPECT_ROWS("select VALOROPER from EFDF100DEMAISDOC order by 1", "20; 21; 30; 40; 110");
}

TEST_F(Import, TheSalesOfRealEstateAreReplacedWithTheirCosts)
{
    const auto vender = [&](double valor) {
        m->ProcessarUnidadeImobVendida(
            {.CODIGOEMPRESA = 1, .CODIGOESTAB = 1, .NUMCADIMOB = 10, .COMPRECEB = Inicio, .VLTOTREC = valor, .ORIGEMDADO = 3});
        m->ProcessarUnidadeImobCustoInc({1, 1, 10, Inicio, valor});
        m->ProcessarUnidadeImobCustoOrc({1, 1, 10, Inicio, 1, valor});
    };
    const auto declarar = [&](double valor) {
        m->ProcessarLucroPresIncorpImobRet(
            {.CODIGOEMPRESA = 1, .CODIGOESTAB = 1, .DATALCTOFIS = Inicio, .SEQ = 1, .BCRET = valor, .CODIGOIMPOSTO = 1, .ORIGEMDADO = 3});
    };
    const auto cadastrar = [&](int unidade, const char *descricao) {
        m->ProcessarUnidadeImobiliaria(
            {.CODIGOEMPRESA = 1, .CODIGOESTAB = 1, .NUMCADIMOB = unidade, .DESCUNIDIMOB = descricao, .ORIGEMDADO = 3});
    };
    // Has another origin than the 3 that the imports write, so importing unit 11 as Loja must
    // leave its description at Digitada.
    Linha("EFDUNIDIMOBILIARIA", "CODIGOESTAB, NUMCADIMOB, ORIGEMDADO, DESCUNIDIMOB", {1, 11, 2, "Digitada"});
    cadastrar(10, "Sala");
    vender(100);
    declarar(100);
    Gravar();
    Novo();
    cadastrar(10, "Sala 10");
    cadastrar(11, "Loja");
    vender(200);
    Gravar();
    Novo([&] { m->DeletarAnteriores = false; });
    declarar(300);
    Gravar();
    EXPECT_ROWS("select NUMCADIMOB, CODIGOPESSOA, DESCUNIDIMOB from EFDUNIDIMOBILIARIA order by 1", "10,,Sala 10; 11,,Digitada");
    // The three tables are joined without a condition, so a single row proves that each holds
    // exactly one; a leftover from the first import would multiply the result and show its 100.
    EXPECT_ROWS(
        "select VLTOTREC, CONSIDERAPROPORC, APURAECF, VLCUSINCACUMANT, VLCUSORC from EFDUNIDIMOBVENDIDA, EFDUNIDIMOBCUSTOINC, EFDUNIDIMOBCUSTOORC",
        "200,1,0,200,200");
    EXPECT_ROWS("select BCRET, CODIGOIMPOSTO, VARIACAOIMPOSTO from EFDINCORPIMOBRET", "300,4095,1");

    // A unit whose only sale goes without another one in its place goes too.
    Novo();
    // No Gravar follows, so this sale is not stored and what the query sees comes from the
    // deletions alone. The sales go first, because a unit can go once no sale of it is left.
    vender(1);
    m->DeletarAnterioresAtividadeMobiliaria();
    m->DeletarAnterioresUnidadeMobiliaria();
    EXPECT_ROWS("select NUMCADIMOB from EFDUNIDIMOBILIARIA", "11");
}

// One import hands in both months, and the second round must clear both; if one were missed, a 100
// would remain beside the rows of 200.
TEST_F(Import, APeriodOfSeveralMonthsReplacesItself)
{
    for (const int valor : {100, 200}) {
        Novo();
        for (const int mes : {3, 4})
            m->ProcessarLucroPresIncorpImobRet({.CODIGOEMPRESA = 1,
                                                .CODIGOESTAB = 1,
                                                .DATALCTOFIS = EncodeDate(2024, mes, 1),
                                                .SEQ = 1,
                                                .BCRET = double(valor),
                                                .ORIGEMDADO = 3});
        Gravar();
    }
    EXPECT_ROWS("select BCRET from EFDINCORPIMOBRET", "200; 200");
}

}
