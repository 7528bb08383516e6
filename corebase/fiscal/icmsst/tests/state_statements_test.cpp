/*
 * Checks the code behind several state tax statements: text export, register lists, the DRCST
 * records 2110 and 2100 with their work files, the DOT query, the Cat 42 queries and the stored ST
 * sub-assessment. The tests mostly write fiscal rows to a test database, run one component over
 * the period from Inicio to Fim and compare datasets as short texts through Linhas, or files
 * through Arquivo. The Controle functions hand out shared lists that keep their contents between
 * calls, and the DRCST period is shared as well, so SetUp sets it anew through Periodo.
 */
#include "nCadastrosDeTeste.h"
#include "nExportFormat_U.h"
#include "nFisColunasDeTrabalho_U.h"
#include "nFisConfiguradorProdutosDRCSTInterfaces_U.h"
#include "nFisDPListarDadosICMSESDOT_U.h"
#include "nFisDRCSTICMSBloco0Controle.h"
#include "nFisDRCSTICMSSC2100_U.h"
#include "nFisDRCSTICMSSC2110_U.h"
#include "nFisDRCSTICMSSCEstruturaBloco0_U.h"
#include "nFisDataModuleDRCSTSC_U.h"
#include "nFisIcmsSTRSUtils_U.h"
#include "nFisRepositorioCat42SP_U.h"
#include "nNotasComST.h"
#include "nUtilitarios.h"
#include <QTemporaryDir>
#include <gmock/gmock.h>

using namespace nFisDRCSTICMSSC2100_U;
using namespace nFisDRCSTICMSSC2110_U;
using namespace nNotasComST;
using nFisColunasDeTrabalho_U::CriarColunas;
using nFisDataModuleDRCSTSC_U::TnFisDataModuleDRCSTSC;
using nFisDRCSTICMSSCEstruturaBloco0_U::TnRecordBloco0;

namespace {

const TDateTime Inicio = EncodeDate(2024, 3, 1), Fim = EncodeDate(2024, 3, 31);

/// "1|2;3|4": some columns of all rows.
QString Linhas(TnClientDataSet &dados, const QString &colunas)
{
    QStringList linhas;
    // Numbers pass through NumeroParaTexto, so they compare by value and not by a column's display
    // format. A null isn't numeric and gives an empty text.
    dados.ForEach([&] {
        QStringList valores;
        for (const QString &coluna : colunas.split(' '))
            valores << (dados[coluna].Value().IsNumeric() ? NumeroParaTexto(dados[coluna].AsFloat()) : dados[coluna].AsString());
        linhas << valores.join('|');
    });
    return linhas.join(';');
}

class StateStatements : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        ExecutarSQLDireto("update or insert into CFGEMPRESAGEM (CODIGOEMPRESA) values (1)");
        Tabelas();
        Produto(1);
        Produto(2);
        Periodo(Inicio);
    }
    // The object is dropped at once: constructing it sets the period that the DRCST code reads
    // afterwards. Call this before building what depends on the period.
    static void Periodo(TDateTime inicio) { nFisDRCSTICMSSCParams_U::TnDRCSTICMSSCParams(1, 1, inicio, Fim, 0, 0, 0); }
    // Updates the row if the code is there already, so a test needn't know which operations the
    // database brings along.
    static void Operacao(int codigo)
    {
        ExecutarSQLDireto("update or insert into OPERACAOFIS (CODIGOOPERACAOFIS, DESCROPERACAOFIS) values (:C, 'Op')", {codigo});
    }
    // Gives the bytes as written, line ends included. A missing file yields "(none)", which keeps
    // it apart from an empty one.
    std::string Arquivo(const char *nome) const
    {
        QFile arquivo(pasta.filePath(nome));
        return arquivo.open(QIODevice::ReadOnly) ? arquivo.readAll().toStdString() : "(none)";
    }
    QTemporaryDir pasta;
};

TEST_F(StateStatements, ADatasetIsExportedRowByRowUnlessAColumnCannotBe)
{
    TnClientDataSet dados, horas;
    CriarColunas(dados, {{"NOME", ftString, 5}, {"VALOR", ftFMTBcd, 2}, {"QTDE", ftInteger}, {"DIA", ftDate}});
    // A dataset without rows still produces a file, an empty one.
    nExportFormat_U::TnExportFormat(dados, pasta.path(), "vazio.txt", ";").Executar();
    EXPECT_EQ(Arquivo("vazio.txt"), "");
    dados.AppendRecord({"Ana", 1.5, 3, Fim});
    dados.AppendRecord({"Rui"});
    nExportFormat_U::TnExportFormat(dados, pasta.path(), "a.txt", ";").Executar();
    // Missing values keep their place, so the second row still has its three separators.
    EXPECT_EQ(Arquivo("a.txt"), "Ana;1,50;3;31/03/2024\r\nRui;;;\r\n");
    CriarColunas(horas, {{"HORA", ftTime}});
    // The constructor itself refuses a time column, before Executar could write anything.
    EXPECT_THAT([&] { nExportFormat_U::TnExportFormat(horas, {}, {}, {}); },
                testing::ThrowsMessage<Exception>(testing::EndsWith("no campo HORA")));
}

TEST_F(StateStatements, BlockZeroListsEachUnitAndProductOnce)
{
    Linha("UNIDMEDIDANOME", "CODIGOUN, NOMEUN", {"CX", "Caixa"});
    TGeneratorFile arquivo(pasta.path(), "drcst.txt", "|");
    auto &unidades = nFisDRCSTICMSBloco0Controle0190::ControleDRCSTICMSSC0190();
    // The shared control adds its records to the list set here, so it must point at this file
    // before the first unit.
    unidades.Lista = &arquivo.Records;
    // The empty unit and the second CX are dropped. The last unit has no row in UNIDMEDIDANOME and
    // is written without a name; its apostrophe must not break the lookup.
    for (const char *unidade : {"CX", "", "CX", "D'AGUA E SAL"})
        unidades.AdicionarRegistroNalista0190(unidade);
    TRecord &produto =
        TnRecordBloco0::CriarRecordGenerator(arquivo, "0206", [](TFilerFile &, TRecord &linha, bool &) { linha["COD_COMB"] = "7"; });
    TnRecordBloco0::CriarRecordGeneratorChild(produto, "0220", [](TFilerFile &, TRecord &linha, bool &) { linha["FAT_CONV"] = 1.5; });
    EXPECT_THROW(TnRecordBloco0::CriarRecordImport(arquivo, "0190 ", {}, {}), Exception);
    arquivo.Execute();
    EXPECT_EQ(Arquivo("drcst.txt"), "|0190|CX|Caixa|\r\n|0190|D'AGUA E SAL||\r\n|0206|7|\r\n|0220||1,500000|\r\n");

    ExecutarSQLDireto("update PRODUTO set CODIGOCEST = 202400 where CODIGOPRODUTO = 1");
    auto &produtos = nFisDRCSTICMSBloco0Controle0200::ControleDRCSTICMSSC0200();
    for (const char *codigo : {"2", "1", "2"})
        produtos.AdicionarRegistroNalista0200(codigo);
    // Products keep the order of their first add. Only product 1 was given a CEST, so the message
    // below names just product 2.
    EXPECT_EQ(produtos.RetornarProdutosLista0200(), "2, 1");
    EXPECT_EQ(produtos.BuscarListaProdutosSemCEST(),
              QStringList("Produto 2 sem a informação do Código CEST. Campo obrigatório para DRCST."));
}

TEST_F(StateStatements, AProductsPresumedBaseIsSetAgainstItsSales)
{
    // Final consumers took 4 + 7 - 1 = 10 units for 40 + 70 - 10 = 100. A base of 8 presumes 80,
    // so 17% of the missing 20 is a complement of 3.4; a base of 12 presumes 120 and gives a
    // restitution of 3.4. With BaseInformada 0 nothing is computed. Another 10 units sold to other
    // states make 20 out against 10 in, which halves the restitution to 1.7 and the 10 x 1 for
    // those states to 5, but leaves the complement at 3.4.
    const struct {
        double Base, BaseInformada, Entrou, ParaFora;
        const char *Esperado;
    } casos[] = {
        {8, 1, 10, 0, "0|20|0|3.4|0"},  {12, 1, 10, 0, "20|0|3.4|0|0"},
        {12, 0, 10, 0, "0|0|0|0|0"},    {12, 1, 10, 10, "20|0|1.7|0|5"}, // twice as much left as came in
        {8, 1, 10, 10, "0|20|0|3.4|5"},
    };
    TnFisDataModuleDRCSTSC dados;
    auto &controle = ControleDRCSTICMSSC2110();
    for (const auto &caso : casos) {
        // The same product and key replace the values of the round before, and keys 1 and 2 are
        // joined into one row for the product.
        controle.AdicionarRegistroNalista2110({.CODIGOPRODUTO = 1,
                                               .CHAVE = 1,
                                               .VLM_UNIT_BCST_2120 = caso.Base,
                                               .VLM_UNIT_ICMS_ST_2120 = 1,
                                               .VL_BCST_INT_2120 = caso.BaseInformada,
                                               .S_QTDE_C_2120 = caso.Entrou,
                                               .QTDE_CONVERTIDA_2112 = 4,
                                               .VALOR_TOTAL_CONVERTIDO_2112 = 40});
        controle.AdicionarRegistroNalista2110({.CODIGOPRODUTO = 1,
                                               .CHAVE = 2,
                                               .ValorVendidoConsFinalSaida_2113 = 70.004,
                                               .QtdeVendidaConsFinalSaida_2113 = 7,
                                               .QtdeVendidaOutroEstadoSaida_2113 = caso.ParaFora,
                                               .ValorVendidoConsFinalDevolucao_2113 = 10,
                                               .QtdeVendidaConsFinalDevolucao_2113 = 1});
        controle.CarregarRegistros2110DaListaParaCDS(dados.cdsDRCSTICMSSC2110);
        EXPECT_EQ(
            Linhas(dados.cdsDRCSTICMSSC2110, "VL_DIF_MAIOR_BCST VL_DIF_MENOR_BCST VL_ICMS_ST_REST VL_ICMS_ST_COMPL VL_ICMS_ST_IND_S_OE"),
            caso.Esperado);
    }
    // Loading the 2110 records has also fed the shared 2100 control in each round: 3.4 + 1.7 =
    // 5.1, 3.4 + 3.4 = 6.8 and 5 + 5 = 10, which leave a credit of 5.1 - 6.8 + 10 = 8.3.
    ControleDRCSTICMSSC2100().CarregarRegistros2100DaListaParaCDS(dados.cdsDRCSTICMSSC2100);
    EXPECT_EQ(Linhas(dados.cdsDRCSTICMSSC2100, "S_VL_ICMS_ST_REST S_VL_ICMS_ST_COMPL SD_ICMS_ST_RESS V_APUR_CRED_ICMS"), "5.1|6.8|10|8.3");

    ExecutarSQLDireto("delete from PRODUTOALIQICMS where CODIGOPRODUTO = 2");
    LiberarUtilitarios();
    for (const int produto : {9, 2})
        ControleDRCSTICMSSC2110().AdicionarRegistroNalista2110({.CODIGOPRODUTO = produto});
    ControleDRCSTICMSSC2110().CarregarRegistros2110DaListaParaCDS(dados.cdsDRCSTICMSSC2110);
    // Product 1 is still in the shared list. Product 2, now without a rate, isn't selected, and
    // neither is 9, which doesn't exist and has an empty reference.
    EXPECT_EQ(Linhas(dados.cdsDRCSTICMSSC2110, "SELECIONADO CHAVE REFERENCIA"), "1|2|R1 - Vinho;0|0|R2 - Vinho;0|0| - ");
    EXPECT_EQ(ControleDRCSTICMSSC2110().BuscarListaProdutosSemAliquotas(),
              QStringList("2-Vinho , não possui Alíquota ICMS. Informe para o cálculo da DRCST."));
}

TEST_F(StateStatements, TotalsOffsetEachOtherAndKnowNoComplementBefore2019)
{
    // First 100 - 30 leaves 70 to give back, and the 10 raises the credit to 80. Then 30 - 100
    // leaves a complement of 70, which the 20 lowers to 50. One day before 2019 the 100 counts for
    // nothing, so 30 + 20 = 50 is credit.
    const std::tuple<TDateTime, double, double, double, const char *> casos[] = {{Inicio, 100, 30, 10, "70|0|80|0"},
                                                                                 {EncodeDate(2019, 1, 1), 30, 100, 20, "0|70|0|50"},
                                                                                 {EncodeDate(2018, 12, 31), 30, 100, 20, "30|0|50|0"}};
    TnFisDataModuleDRCSTSC dados;
    for (const auto &[inicio, restituir, complementar, ressarcir, esperado] : casos) {
        Periodo(inicio);
        // A separate instance in each round keeps out the sums of the shared control and of the
        // rounds before.
        TnDRCSTICMSSC2100 totais;
        totais.AdicionarRegistroNalista2100(
            {.S_VL_ICMS_ST_REST = restituir, .S_VL_ICMS_ST_COMPL = complementar, .SD_ICMS_ST_RESS = ressarcir});
        totais.CarregarRegistros2100DaListaParaCDS(dados.cdsDRCSTICMSSC2100);
        EXPECT_EQ(Linhas(dados.cdsDRCSTICMSSC2100, "SD_ICMS_ST_REST SD_ICMS_ST_COMPL V_APUR_CRED_ICMS V_APUR_ICMS_COMP"), esperado);
    }
}

TEST_F(StateStatements, WorkFilesAreSavedAndOpenedAllOrNone)
{
    TnFisDataModuleDRCSTSC dados, outros;
    dados.cdsDRCSTICMSSC2112.AppendRecord({"2112", 1.234567, "UN", 1.239});
    dados.cdsDRCSTICMSSC2132.AppendRecord({"2132", {}, "43", Fim});
    dados.Salvar(pasta.path() + "/", 3);
    // One file for each dataset; the asterisk at the end would also count leftovers with a longer
    // name.
    EXPECT_EQ(QDir(pasta.path()).entryList({"*_estab_3.txt*"}).size(), 13);

    dados.cdsDRCSTICMSSC2112.EmptyDataSet();
    // A folder of this name stops the file for 2134 from being written. The row of 2112, emptied
    // above, must therefore still be on disk from the first save.
    QDir(pasta.path()).mkdir("cdsDRCSTICMSSC2134_estab_3.txt.novo");
    EXPECT_THROW(dados.Salvar(pasta.path(), 3), Exception);
    outros.Abrir(pasta.path(), 3);
    EXPECT_EQ(Linhas(outros.cdsDRCSTICMSSC2112, "QTDE_V_CF FAT_CONV"), "1.23457|1.24");
    EXPECT_EQ(outros.cdsDRCSTICMSSC2132["DT_E_REF"].AsDateTime(), Fim);
    EXPECT_TRUE(outros.cdsDRCSTICMSSC2132["CNPJ"].IsNull());

    QFile cortado(dados.GetNomeArquivo(dados.cdsDRCSTICMSSC2134, pasta.path(), 3));
    // One byte less makes this file unreadable. 2112 was emptied in dados and must stay so,
    // although its own file is whole.
    cortado.resize(cortado.size() - 1);
    EXPECT_THROW(dados.Abrir(pasta.path(), 3), Exception);
    EXPECT_TRUE(dados.cdsDRCSTICMSSC2112.IsEmpty());
}

TEST_F(StateStatements, TheDotSumsAllTotalsOfAMunicipality)
{
    CriarMunicipio(11, "Serra", "ES");
    CriarMunicipio(12, "Viana", "ES");
    ExecutarSQLDireto("update MUNICIPIO set CODIGOESTAD = '0569' where NOMEMUNIC = 'Serra'");
    for (const int operacao : {47599, 47600, 47660, 47665})
        Operacao(operacao);
    // Two of the three dates lie in the period, so 20 is expected and not 30.
    for (const TDateTime data : {Inicio, Fim, Fim + 1})
        Linha("TOTALICMSESMUNIC", "CODIGOESTAB, DATATOTAL, CODIGOOPERACAOFIS, SIGLAESTADO, CODIGOMUNIC, VALORTOTAL",
              {1, data, 47660, "ES", 11, 10});
    // This 7, stored under 47565, is expected on the line of 47600.
    Linha("TOTALICMSES", "CODIGOESTAB, DATATOTAL, CODIGOOPERACAOFIS, VALORTOTAL", {1, Inicio, 47565, 7});
    nFisDPListarDadosICMSESDOT_U::TnFisDPListarDadosICMSESDOT dot;
    dot.FCodigoEmpresa = dot.FCodigoEstab = 1;
    // Half a day into the first date: the time must not push out that day's total.
    dot.FDataInicial = Inicio + 0.5, dot.FDataFinal = Fim, dot.FListarDetalhe = true;
    dot.Executar();
    // A second run must not double rows or sums.
    dot.Executar();
    EXPECT_EQ(Linhas(*dot.FCdsOperacoesDOT, "CODIGOOPERACAOFIS VALORTOTAL"), "47600|7;47660|20;47665|");
    EXPECT_EQ(Linhas(*dot.FCdsDetalhe, "TIPODETALHE CODIGOESTAD VALORTOTAL"), "3|569|20;3|0|0");
}

TEST_F(StateStatements, Cat42TakesItemsByModelAndLegalFraming)
{
    using Cat42 = nFisRepositorioCat42SP_U::TnFisRepositorioCat42SP;
    // SQL promises no row order, so the result is sorted by the first column asked for.
    const auto ler = [](const QString &sql, const VariantList &valores, const char *colunas) {
        const auto dados = ExecutarSQL(sql, valores);
        dados->SetIndexFieldNames(QString(colunas).section(' ', 0, 0));
        return Linhas(*dados, colunas);
    };
    Linha("SPEDFIS0220", "CODIGOPRODUTO, CODIGOUN, FATOR", {1, "CX", 12});
    Linha("RELACENQLEGALSTSP", "CODIGOESTAB, CODIGOCFOP, CODIGOENQLEGAL", {1, 5405, 1});
    ExecutarSQLDireto("delete from PRODUTOALIQICMS where CODIGOPRODUTO = 2");
    // Entries and exits have separate keys, so 1 to 3 occur in both.
    for (const TnNota &nota : std::vector<TnNota>{{1, Fim, 1403, 2, 9, nullptr, "55", 1, "CX"},
                                                  {2, Fim, 1411, 1, 9},
                                                  {3, Fim, 1403, 1, 9, nullptr, "1"},
                                                  {1, Fim, 5405, 1, 9},
                                                  {2, Fim, 5405, 1, 9},
                                                  {3, Fim, 5102, 1, 9},
                                                  {4, Fim, 5927, 1, 9, nullptr, "59"},
                                                  {5, Fim, 5411, 1, 9},
                                                  {6, Fim, 5405, 1, 9, nullptr, "55", 2},
                                                  {7, Fim, 5101, 1, 9}})
        Nota(nota);
    ExecutarSQLDireto("update LCTOFISSAI set FINALIDADEOPERACAO = '0' where CHAVELCTOFISSAI = 2");
    // 2 boxes of 12 make 24. Entry 2 has a CFOP without a framing row so far, and entry 3 is of
    // model 1.
    EXPECT_EQ(ler(Cat42::GetSqlDadosEntradas(), {1, 1, 1, Inicio, Fim}, "CHAVELCTOFIS QTD"), "1|24");
    // Exit 2 drops out through its FINALIDADEOPERACAO of 0, 3 and 7 through their CFOP, and 6
    // because product 2 has no rate.
    EXPECT_EQ(ler(Cat42::GetSqlDadosSaidas(), {1, 1, Inicio, Fim}, "CHAVELCTOFIS"), "1;4;5");
    EXPECT_EQ(ler(Cat42::GetSqlValidarDadosSaidas(), {1, 1, Inicio, Fim}, "CODIGOCFOP"), "5102;5927");
    Linha("RELACENQLEGALSTSP", "CODIGOESTAB, CODIGOCFOP, CODIGOENQLEGAL", {1, 1411, 0});
    EXPECT_EQ(ler(Cat42::GetSqlDadosEntradas(), {1, 1, 1, Inicio, Fim}, "CHAVELCTOFIS"), "1;2");

    const QString doInventario = "CODIGOESTAB, DATAINVENT, CODIGOPRODUTO, MOTIVOINVENTARIO";
    for (const int produto : {1, 2}) { // the second one's motive is 2
        Linha("LCTOINV", doInventario, {1, Fim, produto, produto});
        Linha("LCTOINVPROPRIEDADE", doInventario + ", SEQ, QUANTIDADE", {1, Fim, produto, produto, 1, 5});
        for (const int imposto : {3, 4})
            Linha("LCTOINVCST", doInventario + ", SEQ, VALORIMPOSTO", {1, Fim, produto, produto, 1, imposto});
    }
    // The two tax rows add up to 3 + 4 = 7 without doubling the quantity of 5. Given the first day
    // of the month, the query still finds the inventory of the last.
    EXPECT_EQ(ler(Cat42::GetSqlDadosInv(), {1, 1, Inicio}, "CODIGOPRODUTO QTDEESTOQUE VALORIMPOSTO"), "1|5|7");
    for (const auto &[data, texto] : {std::pair(Inicio, "a"), {Fim, "b"}, {Fim + 1, "c"}})
        Linha("SPEDFIS0205", "CODIGOPRODUTO, NUMCAMPO, DATAALTER, VLRANTERIOR", {1, 3, data, texto});
    // A change on the period's first day is left out, while one on its last day is taken.
    EXPECT_EQ(ler(Cat42::GetSqlDadosRegistro0205(), {1, Inicio, Fim}, "VLRANTERIOR"), "b");
}

TEST_F(StateStatements, TheSubAssessmentIsStoredReadAndDeletedByPeriod)
{
    using namespace nFisIcmsSTRSUtils_U;
    Compra(1, Inicio - 40, 10, 100, 10, 20);
    Compra(2, Inicio, 10, 100, 10, 20, 2);
    Nota({1, Fim, 5405001, 4, 40});
    Nota({2, Fim, 5101, 4, 40, nullptr, "55", 2});
    TnFisIcmsSTRSRepository mes(1, 1, Inicio, Fim);
    std::vector<int64_t> produtos;
    mes.GetCodigoProdutosPara1923(produtos);
    // A second call must not append the product again.
    mes.GetCodigoProdutosPara1923(produtos);
    EXPECT_EQ(produtos, std::vector<int64_t>{1});
    // An empty list of products means no entries, not all of them.
    EXPECT_TRUE(mes.GetLctosEntrada(Inicio - 60, Fim, {})->IsEmpty());
    // Fills the list up with 99: one this long must be accepted, and its repeats must not multiply
    // the entry.
    produtos.resize(1600, 99);
    EXPECT_EQ(Linhas(*mes.GetLctosEntrada(Inicio - 60, Fim, produtos), "CHAVELCTOFISENT BASECALCULOSUBTRIBUT ALIQICMS"), "1|150|17");
    EXPECT_EQ(Linhas(*mes.GetLctosSaida(), "CHAVELCTOFISSAI"), "1");

    const QString chave = "select 1 CODIGOEMPRESA, 1 CODIGOESTAB, date '2024-03-31' DATATOTAL, ";
    // Writes one summary row for each product. trim takes off the blanks that pad the shorter
    // text. Semicolons separate the codes, so product 1 has 1 and 2, while the 12 of product 2 is
    // a code of its own and must not raise the count in the message for code 1.
    mes.Gravar1921(*ExecutarSQL(
        chave
        + "CODIGOPRODUTO, 6 TOTALIMPEFETIVO, 4 TOTALQTDESAIDAS, 1.5 TOTALICMSUNITSAI, 0 TOTALCOMPLEMENTO, 12 TOTALIMPPRESUMIDO, 5 TOTALQTDEENTRADAS, "
          "3 TOTALICMSUNITENT, 7 TOTALRESSARCIMENTO, trim(iif(CODIGOPRODUTO = 1, '1;2', '12')) VALIDACOES from PRODUTO"));
    const auto item = ExecutarSQL(
        chave
        + "1 CHAVELCTOFISENT, 1 CHAVELCTOFISSAI, 1 SEQ, 4 QUANTIDADE, 12 VALORIMPOSTOPRESUMIDO, 6 VALORIMPOSTOEFETIVO, 3 VALORUNIT from EMPRESA");
    mes.PrepararGravacao();
    mes.Gravar1923Sai(*item);
    // Storing the same exit again adds a second row; nothing merges them.
    mes.Gravar1923Sai(*item);
    mes.Gravar1923Ent(*item);
    // Movement 1, the entry, carries the presumed tax and movement 2, the exits, the effective
    // unit value; the other column is 0.
    EXPECT_EQ(Linhas(mes.GetDados1923(), "MOVIMENTO VALORIMPOSTOPRESUMIDO VALORUNITEFETIVO"), "1|12|0;2|0|3;2|0|3");
    QStringList mensagens;
    mes.GetLstMensagens(mensagens);
    ASSERT_EQ(mensagens.size(), 2);
    EXPECT_EQ(mensagens[0], "1 produtos não possuem quantidades suficientes nas Entradas");

    // The fifth argument restricts the repository to product 2, which has no 1923 rows.
    TnFisIcmsSTRSRepository um(1, 1, Inicio, Fim, 2);
    std::vector<TnProduto1921> ajustes;
    // Starts with three elements to show that the call replaces the contents instead of adding to
    // them.
    std::vector<TnProdutoApuracaoH> apurados(3);
    um.GetDados1921(ajustes);
    um.GetDadosProdutoApuracao(apurados);
    ASSERT_EQ(ajustes.size(), 2u);
    ASSERT_EQ(apurados.size(), 1u);
    EXPECT_EQ(std::tuple(ajustes[0].CodigoAjuste, ajustes[0].ValorAjusteApuracao, ajustes[1].Operacao), std::tuple("RS021922", 12, 74600));
    EXPECT_EQ(std::tuple(apurados[0].EntradaQuantidade, apurados[0].SaidaQuantidade, apurados[0].ApuracaoValorRessarcimento),
              std::tuple(5, 4, 7));
    EXPECT_TRUE(um.GetDados1923().IsEmpty());
    Operacao(101000);
    // Dated a day after the period, so the operation is listed without a value.
    Linha("TOTALICMSRS", "CODIGOESTAB, DATATOTAL, CODIGOOPERACAOFIS, VALORTOTAL", {1, Fim + 1, 101000, 5});
    EXPECT_EQ(Linhas(um.GetDadosSubApuracao(), "CODIGOOPERACAOFIS VALORTOTAL"), "101000|");

    // The rows are dated 31 March, so a period that ends a day earlier deletes none of them.
    TnFisIcmsSTRSRepository(1, 1, Inicio, Fim - 1).ExcluirDadosTabelas();
    EXPECT_EQ(PegarQtdRegistro("TOTALICMSRSREG1923SAI"), 2);
    mes.ExcluirDadosTabelas();
    EXPECT_FALSE(PegarTemRegistro("TOTALICMSRSREG1923SAI") || PegarTemRegistro("TOTALICMSRSREG1921ENT"));
}

TEST_F(StateStatements, TheAveragePriceThatBeganLastWins)
{
    for (const VariantList &preco :
         std::vector<VariantList>{{"2710", 1, Inicio - 9, {}, 5}, {"2710", 2, Inicio, Fim, 6}, {"2711", 1, Fim, {}, 9}})
        InsertRegistro("PRECOMEDIOCONSFINAL", "CODIGONCMPRODUTO, SEQ, DATAINICIAL, DATAFINAL, VALOR", preco);
    nFisIcmsSTRSUtils_U::TnFisIcmsSTRSRepository mes(1, 1, Inicio, Fim);
    // Before the first start there is no price: the result is false and valor keeps its -1. On Fim
    // both prices of 2710 hold, and the later start gives 6. A day later that one has ended, and
    // the one without an end gives 5.
    for (const auto &[data, esperado] : {std::pair(Inicio - 10, -1.0), {Fim, 6}, {Fim + 1, 5}}) {
        double valor = -1;
        EXPECT_EQ(mes.GetPrecoMedio("2710", data, valor), esperado > 0);
        EXPECT_EQ(valor, esperado);
    }
}

}
