#include "nCadastrosDeTeste.h"
#include "nExcecoes.h"
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisSfuncoesChaves_U.h"
#include "nFisSfuncoesFiltros_U.h"
#include "nFisTipos.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

using namespace nFisDMDigitacaoCFOP_U;
using namespace nFisSfuncoes_U;
using namespace nFisTipos;
using Codigos = std::vector<int64_t>;

TEST(OriginKeys, NameTheirFiscalRecord)
{
    using namespace TnFisFuncoes;
    EXPECT_EQ(PegarChaveOrigem("A", 1234), "ME0000001234");
    EXPECT_EQ(PegarChaveOrigem("E", 1), "E0000000001");
    EXPECT_EQ(PegarOrigemLctoFis(PegarChaveOrigem("C", 7)), "C");
    EXPECT_EQ(PegarOrigemLctoFis(ConverterChaveOrigemFis("I") + "1"), "");
    EXPECT_EQ(PegarChaveLctoFisChaveOrigem("MS999999999901"), 9999999999);
    EXPECT_EQ(PegarChaveLctoFisChaveOrigem("ME00000X1234"), 0);
    EXPECT_EQ(PegarChaveOrigemDup("E", 55, "1", 1, 2, 123), "DP000001230000000055011");
    EXPECT_EQ(PegarChaveOrigemDup("F", 55, "1", 1, 2, -1), "DR00020000000055011");
}

TEST(Instalments, AreNumberedOrLettered)
{
    for (const auto &[de, para] :
         {std::pair{"1", "01"}, {"007", "007"}, {"1234", "1234"}, {"", "00"}, {"B", "B "}, {" B ", " B"}, {" B", "B "}})
        EXPECT_EQ(FormatarParcela(de), para) << de;
    for (const auto &[de, para] :
         {std::pair{"01", "02"}, {"99", "100"}, {"", "A"}, {"A", "B"}, {"B ", "C"}, {"v", "X"}, {"X", "AA"}, {"AX", "BA"}, {"ABC", "AC"}})
        EXPECT_EQ(PegarProxNumeroParcela(de), para) << de;
    EXPECT_THROW(PegarProxNumeroParcela("XX"), Exception);
    for (const auto &[numero, letras] : {std::pair{0, "A"}, {25, "Z"}, {26, "AA"}, {701, "ZZ"}, {702, "AAA"}})
        EXPECT_EQ(GerarSequenciaParcelaEmOrdemAlfabetica(numero), letras);
    EXPECT_EQ(FormatarDuplicataParcela(" 12 ", "3"), "12-03");
}

TEST(FiscalTypes, AValueWithoutATextHasNone)
{
    EXPECT_EQ(TnTipoFornecedorHelper::Descricao(tfLucroReal), "");
    EXPECT_EQ(TnTipoFornecedorHelper::CodigoRetorno(TnTipoFornecedor(4)), "LRE");
    EXPECT_EQ(TnTipoDocumentoFiscalSelvoHelper::Descricao(TnTipoDocumentoFiscalSelvo(58)), "");
}

TEST(FiscalFilters, AreWrittenAsTheirCallersExpect)
{
    EXPECT_EQ(MontarFiltroSQLEmpDataLctoFis("L", 1, 2, EncodeDate(2024, 1, 1), EncodeDateTime(2024, 1, 31, 23, 59, 59)),
              " L.CODIGOEMPRESA = 1 and L.CODIGOESTAB = 2 and L.DATALCTOFIS between DATE '2024-01-01' and DATE '2024-01-31'");
    EXPECT_EQ(MontarFiltroOperacao(std::vector{3000.4, 3000.6, 2.5}), "3000, 3001, 2");
    EXPECT_EQ(MontarFiltroCFOP(Codigos{5101, 5102, 5103, 5405}, "C"),
              " (C BETWEEN 5101 AND 5103 OR C BETWEEN 5101000 AND 5103999 OR C = 5405 OR C BETWEEN 5405000 AND 5405999) ");
    EXPECT_EQ(MontarFiltroNCM({"8471.30.12", "84'"}, "N"), "((N = '8471.30.12') or (N like '84''%'))");
}

class CFOPs : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        for (const int tabela : {7, 8, 9, 11, 21})
            Executar("insert into TABELACTBFIS (CODIGOEMPRESA, CODIGOTABCTBFIS) values (1, ?)", {tabela});
        for (const int cfop : {1102, 5102, 5102001, 5103})
            Executar("insert into CFOP (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, APURAICMS, CODIGOTABCTBFISICMS) values (1, 1, ?, 'N', 7)",
                     {cfop});
        Executar("insert into CFGCFOP (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, ALIQICMS) values (1, 1, 5102, 17.5)");
        for (const int operacao : {10, 20}) {
            Executar("insert into OPERACAOFIS (CODIGOOPERACAOFIS) values (?)", {operacao});
            InsertRegistro("CFOPCOMPL", "CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, CODIGOOPERACAOFIS, CODIGOTABCTBFIS",
                           {1, 1, 5102, operacao, operacao + 1});
        }
    }
    void TearDown() override
    {
        Programa().Cloud = false;
        LiberarUtilitarios();
        BancoDeTeste::TearDown();
    }
};

TEST_F(CFOPs, FiltersTakeTheVariantsAndAnEmptyListNothing)
{
    EXPECT_EQ(PegarQtdRegistro("CFOP", MontarFiltroCFOP(Codigos{5102}, "CODIGOCFOP")), 2);
    EXPECT_EQ(PegarQtdRegistro("CFOP", MontarFiltroCFOP(QStringList{"1", "5103"}, "CODIGOCFOP")), 2);
    EXPECT_EQ(PegarQtdRegistro("CFOP", MontarFiltroCFOP(Codigos{}, "CODIGOCFOP")), 0);
    EXPECT_EQ(PegarQtdRegistro("CFOP C", MontarFiltroSQLEmpCFOP("C", 1, 1, 5102)), 1);
    EXPECT_EQ(CarregarMascaraNCM(1), "");
}

TEST_F(CFOPs, ColumnsAreReadOnceUntilTheModuleIsRefreshed)
{
    auto &cfops = ControleCFOP();
    EXPECT_FALSE(cfops.ValidarComplementar(1, 1, 5102, 10));
    EXPECT_EQ(cfops.AsFloat(1, 1, 5102, "CfgAliqICMS"), 17.5);
    EXPECT_TRUE(cfops.ValidarComplementar(1, 1, 5102, 10));
    EXPECT_FALSE(cfops.ValidarComplementar(1, 1, 5102, 30));
    EXPECT_TRUE(cfops.AsBoolean(1, 1, 5102, "ApuraICMS"));
    EXPECT_FALSE(cfops.AsBoolean(1, 1, 5102, "ApuraIPI"));
    EXPECT_EQ(cfops.AsString(1, 1, 5102, "ApuraCompl") + cfops.AsString(1, 1, 1102, "ApuraCompl"), "10");
    EXPECT_TRUE(cfops.AsVariant(1, 1, 1102, "CfgAliqICMS").IsNull());
    EXPECT_TRUE(cfops.AsVariant(1, 2, 5102, "ApuraICMS").IsNull());

    Executar("update CFGCFOP set ALIQICMS = 12");
    EXPECT_EQ(cfops.AsFloat(1, 1, 5102, "CfgAliqICMS"), 17.5);
    AtualizarDM("TnFisDMDigitacaoCFOP");
    EXPECT_EQ(cfops.AsFloat(1, 1, 5102, "CfgAliqICMS"), 12);
    Executar("update CFGCFOP set ALIQICMS = 4");
    Programa().Cloud = true;
    EXPECT_EQ(cfops.AsFloat(1, 1, 5102, "CfgAliqICMS"), 4);

    DestruirTodosDM();
    EXPECT_EQ(ControleCFOP().AsInteger(1, 1, 5102, "CODIGOCFOP"), 5102);
}

TEST_F(CFOPs, AccountingTablesStayUntilTheyAreCleared)
{
    auto &cfops = ControleCFOP();
    EXPECT_EQ(cfops.ProcurarTabCtbCFOP(1, 1, 5102, "CODIGOTABCTBFISICMS"), 7);
    EXPECT_EQ(cfops.ProcurarTabCtbCFOP(1, 1, 9999, "CODIGOTABCTBFISICMS"), 0);
    EXPECT_EQ(cfops.ProcurarTabCtbCFOPCompl(1, 1, 5102, 0), 11);
    EXPECT_EQ(cfops.ProcurarTabCtbCFOPCompl(1, 1, 5102, 20), 21);
    EXPECT_EQ(cfops.ProcurarTabCtbCFOPCompl(1, 1, 5102, 15), 0);

    Executar("update CFOP set CODIGOTABCTBFISICMS = 8");
    Executar("update CFOPCOMPL set CODIGOTABCTBFIS = 9");
    EXPECT_EQ(cfops.ProcurarTabCtbCFOP(1, 1, 5102, "CODIGOTABCTBFISICMS"), 7);
    cfops.LimparTabCtbCFOP(1, 1, 5102);
    EXPECT_EQ(cfops.ProcurarTabCtbCFOP(1, 1, 5102, "CODIGOTABCTBFISICMS"), 8);
    cfops.LimparTabCtbCFOPCompl(1, 1, 5102, 20);
    EXPECT_EQ(cfops.ProcurarTabCtbCFOPCompl(1, 1, 5102, 20), 9);
    EXPECT_EQ(cfops.ProcurarTabCtbCFOPCompl(1, 1, 5102, 10), 11);
    cfops.LimparTabCtbCFOPCompl(1, 1, 5102, 0);
    EXPECT_EQ(cfops.ProcurarTabCtbCFOPCompl(1, 1, 5102, 10), 9);
}
