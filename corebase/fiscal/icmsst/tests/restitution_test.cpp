/*
 * Runs the monthly calculation of ICMS-ST restitution and complement on a test database and
 * compares the records it yields. A test typically writes purchases, sales, returns and
 * inventories as rows; Calcular then builds a new repository for one month, has it fill C180,
 * C181, C185 and C186, and derives R1250, R1255 and the totals. Many figures rest on a 17% rate
 * and on a purchase of 10 units for 100 with own ICMS of 10 and ST of 20, which puts 1 and 2 a
 * unit in stock.
 */
#include "nCadastrosDeTeste.h"
#include "nFisColunasDeTrabalho_U.h"
#include "nFisRepositorioRessarcComplemRS_U.h"
#include "nNotasComST.h"
#include <QCoreApplication>
#include <QDir>
#include <gmock/gmock.h>

using namespace nFisRepositorioRessarcComplemRS_U;
using namespace nNotasComST;
using testing::HasSubstr;

namespace {

TDateTime Marco(int dia) { return EncodeDate(2024, 3, dia); }

// Reads the columns, named with spaces between them, from the row the dataset stands on, so the
// caller has to position it first.
VariantList Valores(const TnClientDataSet &linha, const QString &colunas)
{
    VariantList valores;
    for (const QString &coluna : colunas.split(' '))
        valores.push_back(linha[coluna].Value());
    return valores;
}

class Restitution : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        Tabelas();
        Produto(1);
    }
    // Replaces r and mes before any work, so an exception from the calculation leaves the failed
    // repository in mes. With guardado the month's stored rows are loaded instead of computed.
    // CarregarCds125X has to come before the totals, which are given the R1255 it fills.
    void Calcular(TDateTime compet = Marco(15), bool guardado = false)
    {
        r = std::make_unique<TnRegistrosRS>();
        mes = std::make_unique<TnFisRepositorioRessarcComplemRS>(TnParamRessarcComplemRS{1, 1, compet});
        guardado ? mes->CarregarImportacao(r->C180, r->C181, r->C185, r->C186) : mes->Processar(r->C180, r->C181, r->C185, r->C186);
        mes->CarregarCds125X(r->R1250, r->R1255);
        mes->CarregarTotalizadores(r->Totais, r->R1255);
    }
    VariantList Estoque(int chave)
    {
        EXPECT_TRUE(r->C185.Locate("CHAVELCTOFIS", chave));
        return Valores(r->C185, "VL_UNIT_ICMS_OP_ESTOQUE_CONV VL_UNIT_ICMS_ST_ESTOQUE_CONV");
    }
    // proprio and retido are averages for one unit, so 30 units with a retido of 2 bring 60 of ST.
    static void Inventario(TDateTime data, double quantidade, double proprio, double retido, int motivo = 6)
    {
        Linha(
            "LCTOINV",
            "CODIGOESTAB, DATAINVENT, CODIGOPRODUTO, MOTIVOINVENTARIO, QTDEESTOQUE, VALORMEDIOICMS, VALORMEDIOICMSST, VALORMEDIOBCICMSST, VALORMEDIOFCP",
            {1, data, 1, motivo, quantidade, proprio, retido, 20, 0.25});
    }
    // The model and date are read back from the sale, so that must be written before its return.
    static void DevolucaoDeVenda(int chave, TDateTime data, double quantidade, const char *motivo, int saida)
    {
        Nota({chave, data, 1411, quantidade, 1, motivo});
        const Variant venda = PegarValorCampo("LCTOFISSAI", "CDMODELO, DATALCTOFIS", "CHAVELCTOFISSAI = :C", {saida});
        Filha("ENT", "SPEDC113", chave,
              "SEQENTSPEDC113, CHAVELCTOFISSAIREF, CDMODELOSAI, DATALCTOFISSAI, NUMERONFSAI, SERIENFSAI, CHAVENFESAI",
              {1, saida, venda[0], venda[1], 77, "A", "43240"});
    }
    static void DevolucaoDeCompra(int chave, TDateTime data, double quantidade, int entrada, const char *modelo = "55")
    {
        Nota({chave, data, 5411, quantidade, 1, "RS400"});
        Filha("SAI", "SPEDC113", chave, "SEQSAISPEDC113, CHAVELCTOFISENTREF, CDMODELOENT, NUMERONFENT, CHAVENFEENT",
              {1, entrada, modelo, 88, "43241"});
    }

    std::unique_ptr<TnRegistrosRS> r;
    std::unique_ptr<TnFisRepositorioRessarcComplemRS> mes;
};

// A column left without a value, as opposed to one computed as 0.
const Variant Vazio;

TEST_F(Restitution, EntriesFindTheirUnitValuesInTheBestSourceThereIs)
{
    Linha("SPEDFIS0220", "CODIGOPRODUTO, CODIGOUN, FATOR", {1, "CX", 10});
    // The box of 10 units for 100 costs 10 a unit, and the entry's own 12, 150 and 13.5 become
    // 1.2, 15 and 1.35. Failing these, the amounts withheld earlier are used: 11, 140 and 9 give
    // 1.1, 14 and 0.9. With only a base of 150 the rate fills the gaps: 17% of 10 is 1.7, and 17%
    // of 15 less that 1.7 is 0.85.
    const std::pair<VariantList, VariantList> casos[] = {
        {{12, 13.5, 150, 0, 0, 0, 11400}, {1, 10, 10, 1.2, 15, 1.35}},
        {{12, 13.5, 150, 0, 0, 0, 11401}, {3, 10, 10, 1.2, 15, 1.35}},
        {{0, 0, 0, 11, 9, 140, 0}, {2, 10, 10, 1.1, 14, 0.9}},
        {{0, 0, 150, 0, 0, 0, 0}, {1, 10, 10, 1.7, 15, 0.85}},
    };
    int chave = 0;
    for (auto [st, esperado] : casos) {
        Nota({.Chave = ++chave, .Data = Marco(31), .CFOP = 1403, .Quantidade = 1, .Valor = 100, .Unidade = "CX"});
        st.insert(st.begin(), {1, 1});
        Filha(
            "ENT", "SUBTRIBUT", chave,
            "SEQ, CODIGOPRODUTO, VALORICMSPROP, VALORSUBTRIBUT, BASECALCULOSUBTRIBUT, VALORICMSSUBSTITUIDO, VALORSTRETIDOANT, BCSTRETIDOANT, CODIGOOPERACAOFIS",
            st);
        Calcular();
        // Entries of earlier rounds stay in the month, so the one just written is the last row.
        r->C180.Last();
        EXPECT_EQ(
            Valores(r->C180, "COD_RESP_RET QUANT_CONV VL_UNIT_CONV VL_UNIT_ICMS_OP_CONV VL_UNIT_BC_ICMS_ST_CONV VL_UNIT_ICMS_ST_CONV"),
            esperado)
            << chave;
    }
    Compra(8, EncodeDate(2024, 4, 1), 1, 1, 1, 1);
    Nota({9, Marco(2), 1403, 1, 100}); // without ST
    TnRegistrosRS outros;
    TnClientDataSet c170;
    nFisColunasDeTrabalho_U::CriarColunas(
        c170, {{"CHAVE", ftInteger}, {"SEQ", ftInteger}, {"C170_NUM_ITEM", ftInteger}, {"GEROUC18X", ftInteger}}, "CHAVE;SEQ");
    // Processar takes item number 7 from this row for entry 1 and marks the row in GEROUC18X.
    c170.AppendRecord({1, 1, 7, 0});
    mes->Processar(outros.C180, outros.C181, outros.C185, outros.C186, &c170);
    EXPECT_EQ(outros.C180.RecordCount(), 4);
    EXPECT_EQ(outros.C180["NUM_ITEM"].AsString(), "7");
    EXPECT_EQ(c170["GEROUC18X"].AsInteger(), 1);
}

TEST_F(Restitution, StockValuesAreTheLastEntryUntil2020AndTheAverageSince)
{
    Compra(1, EncodeDate(2020, 11, 3), 10, 500, 1, 1);
    Compra(2, EncodeDate(2020, 12, 30), 10, 100, 12, 13);
    // Made on the day of the exit, so December must pass over it; counted, it would give 17% of 90
    // = 15.3.
    Compra(3, EncodeDate(2020, 12, 31), 10, 900, 1, 1);
    Nota({4, EncodeDate(2020, 12, 30), 1411, 1, 1, "RS500"}); // a return is no purchase, nor is what was cancelled
    Compra(6, EncodeDate(2020, 12, 30), 1, 1, 1, 1);
    ExecutarSQLDireto("update LCTOFISENT set CANCELADA = '1' where CHAVELCTOFISENT = 6");
    Inventario(EncodeDate(2020, 12, 31), 30, 0, 2); // no own ICMS: its quantity counts only for the ST
    Compra(7, EncodeDate(2021, 1, 1), 10, 100, 12, 10);
    Compra(8, EncodeDate(2021, 1, 2), 10, 100, 90, 90);
    Nota({1, EncodeDate(2020, 12, 31), 5405, 1, 20, "RS100"});
    Nota({2, EncodeDate(2021, 1, 1), 5405, 1, 20, "RS100"});
    Calcular(EncodeDate(2020, 12, 1));
    // Purchase 2 is the last before the exit's day: 17% of its unit price of 10 is 1.7, and 13 of
    // ST over 10 units is 1.3.
    EXPECT_EQ(Estoque(1), VariantList({1.7, 1.3}));
    Calcular(EncodeDate(2021, 1, 1));
    // The inventory and the purchase of the exit's own day are averaged: ST is (30 x 2 + 10) / 40
    // = 1.75, while own ICMS is 12 / 10 = 1.2. The purchase of 2 January comes after the exit and
    // is left out.
    EXPECT_EQ(Estoque(2), VariantList({1.2, 1.75}));
    EXPECT_EQ(mes->GetCdsLctoInvPeriodoAnt()->RecordCount(), 1);
}

TEST_F(Restitution, ReturnsMoveTheAverageOfLaterExits)
{
    Compra(1, Marco(1), 10, 100, 10, 20);
    Nota({1, Marco(2), 5405, 5, 50, "RS100"});
    Compra(2, Marco(3), 10, 100, 40, 50);
    DevolucaoDeVenda(3, Marco(4), 5, "RS600", 1);
    Nota({2, Marco(4), 5405, 1, 10, "RS100"});
    DevolucaoDeCompra(3, Marco(5), 5, 2);
    Filha("SAI", "SPEDC113", 3, "SEQSAISPEDC113, CHAVELCTOFISENTREF, CDMODELOENT", {2, 1, "55"}); // a second source, no second row
    Nota({4, Marco(6), 5405, 1, 10, "RS100"});
    Inventario(Marco(1), 0, 0, 0);
    Inventario(Marco(31), 0, 0, 0);
    Calcular();
    EXPECT_EQ(r->C185.RecordCount(), 3);
    EXPECT_EQ(Estoque(1), VariantList({1, 2}));
    // The average runs over what came in, and exits don't reduce it. By now that is 10 + 10 units
    // and the 5 returned at their sale's 1 and 2: (10 + 40 + 5) / 25 = 2.2 and (20 + 50 + 10) / 25
    // = 3.2.
    EXPECT_EQ(Estoque(2), VariantList({2.2, 3.2}));
    // The 5 units sent back leave at purchase 2's values of 4 and 5: (55 - 20) / 20 = 1.75 and (80
    // - 25) / 20 = 2.75.
    EXPECT_EQ(Estoque(4), VariantList({1.75, 2.75}));
    EXPECT_EQ(r->C186.RecordCount(), 1);
    EXPECT_EQ(
        Valores(
            r->C186,
            "CHV_DFE_ENTRADA NUM_DOC_ENTRADA DT_DOC_ENTRADA_Sped VL_UNIT_CONV_ENTRADA VL_UNIT_ICMS_OP_CONV_ENTRADA VL_UNIT_BC_ICMS_ST_CONV_ENTRADA VL_UNIT_ICMS_ST_CONV_ENTRADA"),
        VariantList({"43241", Vazio, "03032024", 10, 4, 15, 5}));
}

TEST_F(Restitution, APurchaseOf2020IsReturnedAtItsMonthsInventory)
{
    Compra(1, EncodeDate(2020, 12, 31), 10, 100, 10, 20);
    // Dated the first day of the purchase's month. The return takes its ST of 3 and FCP of 0.25
    // from here, not the purchase's 20 / 10 = 2.
    Inventario(EncodeDate(2020, 12, 1), 5, 1, 3);
    DevolucaoDeCompra(1, Marco(5), 5, 1, "1");
    Calcular();
    EXPECT_EQ(
        Valores(r->C186, "CHV_DFE_ENTRADA NUM_DOC_ENTRADA VL_UNIT_CONV_ENTRADA VL_UNIT_ICMS_ST_CONV_ENTRADA VL_UNIT_FCP_ST_CONV_ENTRADA"),
        VariantList({Vazio, 88, 5, 3, 0.25}));
}

TEST_F(Restitution, TheMotiveOfAnExitDecidesWhatItGivesBack)
{
    Compra(1, Marco(1), 10, 100, 10, 20);
    // Each exit has 2 units and meets 1 + 2 = 3 a unit in stock. Sold for 20 it bears 1.7 a unit,
    // so RS100 gives back 3 - 1.7 = 1.3; sold for 40 it bears 3.4, so RS300 owes 0.4. RS211 leaves
    // the sale's tax out: CFOP 5927 yields 1 and 2 apart, 5102 yields 0 and the whole 3 as ST.
    // With RS101 a required column stays without a value, shown by "Sim".
    const struct {
        int CFOP;
        double Valor;
        const char *Motivo;
        VariantList Esperado;
    } casos[] = {
        {5405, 20, "RS000", {Vazio, Vazio, Vazio, Vazio, "Não"}}, {5405001, 20, "RS100", {1.7, Vazio, 1.3, Vazio, "Não"}},
        {5405, 20, "RS101", {1.7, Vazio, Vazio, Vazio, "Sim"}},   {5405, 20, "RS101", {1.7, Vazio, Vazio, Vazio, "Sim"}},
        {5927, 20, "RS211", {Vazio, 1, 2, Vazio, "Não"}},         {5102, 20, "RS211", {Vazio, 0, 3, Vazio, "Não"}},
        {5405, 40, "RS300", {3.4, Vazio, Vazio, 0.4, "Não"}},
    };
    int chave = 0;
    for (const auto &caso : casos)
        Nota({++chave, Marco(2), caso.CFOP, 2, caso.Valor, caso.Motivo});
    // Neither CFOP 5101 nor a model 59 note makes a C185 row, and their missing motives don't stop
    // the month.
    Nota({20, Marco(2), 5101, 1, 1});
    Nota({21, Marco(2), 5405, 1, 1, nullptr, "59"});
    Calcular();
    ASSERT_EQ(r->C185.RecordCount(), chave);
    for (const auto &caso : casos) {
        EXPECT_EQ(
            Valores(
                r->C185,
                "VL_UNIT_ICMS_NA_OPERACAO_CONV VL_UNIT_ICMS_OP_CONV VL_UNIT_ICMS_ST_CONV_REST VL_UNIT_ICMS_ST_CONV_COMPL TemColunasObrigSemValor"),
            caso.Esperado)
            << caso.Motivo;
        EXPECT_LT(r->C185["CFOP"].AsInteger(), 10000);
        r->C185.Next();
    }
    // Two exits have RS101, yet the notice is listed once.
    EXPECT_EQ(
        mes->Avisos(),
        QStringList("Registro C185: não foi possível determinar valor do campo obrigatório \"VL_UNIT_ICMS_ST_CONV_REST\" para o período"));
    // At 2 units an exit, restitution is 2 x (1.3 + 2 + 3) = 12.6 and complement 2 x 0.4 = 0.8.
    // The difference of 11.8 appears in the totals as 10 of credit and 1.8 to give back.
    EXPECT_EQ(Valores(r->R1250, "VL_CREDITO_ICMS_OP VL_ICMS_ST_REST VL_ICMS_ST_COMPL"), VariantList({12, 12.6, 0.8}));
    EXPECT_EQ(Valores(r->Totais, "VALOR_COMPLEMENTAR VALOR_RESTITUIR VALOR_TOTAL_CREDITO"), VariantList({0, 1.8, 10}));

    // Ends the motive the day before the exits that use it. Calcular then fails, and the
    // repository it leaves in mes must refuse to store a half-made month.
    ExecutarSQLDireto("update MOTIVORESTCOMPLSPED set DATAFINAL = '2024-03-01' where CODMOTIVORESTCOMPLSPED = 'RS300'");
    EXPECT_THROW(Calcular(), EnMotivoNaoConfigurado);
    EXPECT_THROW(mes->GravarRegistros(), Exception);
}

TEST_F(Restitution, WhatWasCancelledGivesNothingBack)
{
    Compra(1, Marco(1), 10, 100, 10, 20);
    Nota({1, Marco(2), 5405, 10, 0, "RS100"});
    Nota({2, Marco(2), 5405, 10, 0}); // without a motive it would stop the month
    DevolucaoDeVenda(3, Marco(9), 10, "RS600", 1);
    for (const char *tabela : {"LCTOFISSAI", "LCTOFISENT"})
        ExecutarSQLDireto(QString("update %1 set CANCELADA = '1'").arg(tabela));
    Calcular();
    EXPECT_EQ(r->C180.RecordCount() + r->C181.RecordCount() + r->C185.RecordCount(), 0);
}

TEST_F(Restitution, AReturnUndoesAllOfASaleWithAReducedBase)
{
    ExecutarSQLDireto("delete from PRODUTOALIQICMS"); // its own rate holds in every state
    ExecutarSQLDireto("update PRODUTO set ALIQICMS = 17");
    Linha("SPEDFIS0220", "CODIGOPRODUTO, CODIGOUN, FATOR", {1, "CX", 5});
    Compra(1, Marco(1), 10, 100, 10, 20);
    Nota({.Chave = 1, .Data = Marco(2), .CFOP = 5405, .Quantidade = 2, .Valor = 100, .Motivo = "RS100", .Unidade = "CX"});
    // A reduction of 100% leaves no tax on the sale, so the full 1 + 2 = 3 is given back, and the
    // return has to claim the same 3 as complement.
    Filha("SAI", "SUBTRIBUT", 1, "SEQ, CODIGOPRODUTO, REDUCAOBCICMSEFETIVO", {1, 1, 100});
    DevolucaoDeVenda(2, Marco(9), 10, "RS600", 1);
    Calcular();
    EXPECT_EQ(Valores(r->C185, "QUANT_CONV UNID VL_UNIT_ICMS_NA_OPERACAO_CONV VL_UNIT_ICMS_ST_CONV_REST"), VariantList({10, "UN", 0, 3}));
    EXPECT_EQ(Valores(r->C181, "VL_UNIT_ICMS_NA_OPERACAO_CONV_SAIDA VL_UNIT_ICMS_ST_CONV_COMPL"), VariantList({0, 3}));
}

TEST_F(Restitution, TheMotiveOfAReturnDecidesWhatItUndoes)
{
    Compra(1, Marco(1), 10, 100, 10, 20);
    Nota({1, Marco(2), 5405, 10, 100, "RS100"});
    // All five undo the same sale, which bore 1.7 and gave back 1.3 a unit. RS600 claims the 1.3
    // as complement, RS711 the whole 3, and RS800 books a restitution of -1.3, the one case that
    // raises the notice on negative values. RS601 shows just the sale's tax and RS500 nothing.
    const std::pair<const char *, VariantList> casos[] = {{"RS500", {Vazio, Vazio, Vazio, Vazio}},
                                                          {"RS600", {1.7, Vazio, Vazio, 1.3}},
                                                          {"RS601", {1.7, Vazio, Vazio, Vazio}},
                                                          {"RS711", {1.7, 0, Vazio, 3}},
                                                          {"RS800", {1.7, Vazio, -1.3, Vazio}}};
    int chave = 1;
    for (const auto &[motivo, esperado] : casos)
        DevolucaoDeVenda(++chave, Marco(9), 1, motivo, 1);
    Calcular();
    for (const auto &[motivo, esperado] : casos) {
        EXPECT_EQ(
            Valores(r->C181,
                    "VL_UNIT_ICMS_NA_OPERACAO_CONV_SAIDA VL_UNIT_ICMS_OP_CONV_SAIDA VL_UNIT_ICMS_ST_CONV_REST VL_UNIT_ICMS_ST_CONV_COMPL"),
            esperado)
            << motivo;
        r->C181.Next();
    }
    EXPECT_EQ(Valores(r->C181, "COD_MOD_SAIDA CHV_DFE_SAIDA NUM_DOC_SAIDA"), VariantList({"55", "43240", Vazio}));
    EXPECT_EQ(mes->Avisos().filter("\"VL_UNIT_ICMS_ST_CONV_REST\" tem valor negativo").size(), 1);
}

TEST_F(Restitution, AReturnedCouponHasItsOwnStockValues)
{
    Produto(2);
    Compra(1, Marco(1), 10, 100, 10, 20);
    Compra(2, Marco(1), 10, 100, 70, 80, 2);
    Nota({1, Marco(2), 5405, 1, 10, "RS100", "55", 2});
    Nota({2, Marco(2), 5405, 2, 30, nullptr, "2D"});
    // The sale reaches this serial number through reduction 3, which names printer 4.
    Linha("IMPRESSORAFISCAL", "CODIGOESTAB, CODIGOIMPRESSORAFISCAL, NUMEROSERIE", {1, 4, "BE09"});
    Linha("LCTOFISSAIREDUCAOZ", "CODIGOREDUCAOZ, CODIGOIMPRESSORAFISCAL", {3, 4});
    ExecutarSQLDireto("update LCTOFISSAI set CODIGOREDUCAOZ = 3 where CHAVELCTOFISSAI = 2");
    DevolucaoDeVenda(3, Marco(9), 1, "RS600", 2);
    Calcular();
    EXPECT_EQ(
        Valores(
            r->C181,
            "VL_UNIT_CONV_SAIDA VL_UNIT_ICMS_OP_ESTOQUE_CONV_SAIDA VL_UNIT_ICMS_ST_ESTOQUE_CONV_SAIDA ECF_FAB_SAIDA NUM_DOC_SAIDA SERIE_SAIDA"),
        VariantList({15, 1, 2, "BE09", 77, Vazio}));
}

TEST_F(Restitution, AStoredMonthComesBackAsItWasAndIsReplacedWholeOrNotAtAll)
{
    Compra(1, Marco(1), 10, 100, 10, 20);
    Nota({1, Marco(2), 5405, 4, 40, "RS100"});
    Nota({2, EncodeDate(2024, 4, 1), 5405, 4, 40, "RS000"});
    DevolucaoDeVenda(2, Marco(3), 1, "RS600", 1);
    DevolucaoDeCompra(3, Marco(4), 1, 1);
    const auto tudo = [&] {
        VariantList valores;
        for (TnClientDataSet *dados : {&r->C180, &r->C181, &r->C185, &r->C186, &r->R1250, &r->R1255, &r->Totais})
            dados->ForEach([&] {
                for (int i = 0; i < dados->FieldCount(); ++i)
                    valores.push_back(QString(dados->Fields(i).FieldName + "=" + dados->Fields(i).AsString()));
            });
        return valores;
    };
    Calcular(EncodeDate(2024, 4, 1));
    mes->GravarRegistros();
    Calcular();
    const VariantList calculado = tudo();
    mes->GravarRegistros();
    // Storing again replaces the month's rows: of the 2 counted, one is March's and the other
    // April's, which March must leave alone.
    mes->GravarRegistros();
    EXPECT_EQ(PegarQtdRegistro("LCTOFISSAIPRODUTOSPEDC185"), 2);

    // One row is gone and another gets a key that no exit has, which the database rejects. Had the
    // month been replaced in part, the comparison after loading would show it.
    r->C180.Delete();
    r->C185.Edit();
    r->C185["CHAVELCTOFIS"] = 999;
    r->C185.Post();
    EXPECT_THROW(mes->GravarRegistros(), EDatabaseError);
    ExecutarSQLDireto("delete from MOTIVORESTCOMPLSPED");
    Calcular(Marco(1), true);
    EXPECT_EQ(tudo(), calculado);

    // Without their stored motives the rows still load and are gathered under one empty motive.
    ExecutarSQLDireto("delete from LCTOFISSAIPRODUTOMOTIVO");
    ExecutarSQLDireto("delete from LCTOFISENTPRODUTOMOTIVO");
    Calcular(Marco(1), true);
    EXPECT_EQ(r->R1255.RecordCount(), 1);
    EXPECT_EQ(r->R1255["COD_MOT_REST_COMPL"].AsString(), "");
}

TEST_F(Restitution, SumsStartAnewWithEachLoadAndTheirFileBelongsToOneMonth)
{
    Compra(1, Marco(1), 10, 100, 10, 20);
    Nota({1, Marco(2), 5405, 4, 40, "RS100"});
    Calcular();
    TnRegistrosRS outros;
    // A second run has to begin its sums at zero, or the restitution below would be counted twice.
    mes->Processar(outros.C180, outros.C181, outros.C185, outros.C186);
    // Added to 4 x 1.3 = 5.2 it makes 5.206, which comes out as 5.21 after the trip through the
    // file.
    mes->AcumularValor("RS100", "VL_ICMS_ST_REST_MOT", 0.006);
    mes->GravarValoresAcumulados();
    EXPECT_THROW(TnFisRepositorioRessarcComplemRS({2, 1, Marco(1)}).AbrirValoresAcumulados(), Exception);
    TnFisRepositorioRessarcComplemRS depois({1, 1, Marco(31)});
    depois.AbrirValoresAcumulados();
    depois.CarregarCds125X(outros.R1250, outros.R1255);
    EXPECT_EQ(outros.R1250["VL_ICMS_ST_REST"].AsFloat(), 5.21);
    depois.LimparValoresAcumulados();
    EXPECT_THROW(depois.AbrirValoresAcumulados(), Exception);
}

TEST_F(Restitution, AMarkerBesideTheProgramAsksForTheLog)
{
    int semArgumentos = 0;
    const QCoreApplication programa(semArgumentos, nullptr);
    Compra(1, Marco(1), 10, 100, 10, 20);
    Nota({1, Marco(2), 5405, 4, 40, "RS100"});
    QFile marca(QCoreApplication::applicationDirPath() + "/gerar.log.c185"), log(QDir::tempPath() + "/logs_C18x/log_C18X_1.txt");
    ASSERT_TRUE(marca.open(QIODevice::WriteOnly));
    // Catching an exception here makes sure that the marker is removed, so later tests don't write
    // logs.
    EXPECT_NO_THROW(Calcular());
    marca.remove();
    ASSERT_TRUE(log.open(QIODevice::ReadOnly));
    const std::string texto = log.readAll().toStdString();
    QFileInfo(log).dir().removeRecursively();
    EXPECT_THAT(texto,
                testing::StartsWith("\n\nNF 501 SEQ 1, Lcto Saida 1, Data 02/03/2024\n\tVL_UNIT_ICMS_OP_ESTOQUE_CONV parte 1 inventario:"));
    EXPECT_THAT(texto, HasSubstr("\tVL_UNIT_ICMS_ST_ESTOQUE_CONV parte 3:: 2,000000\n"));
}

TEST_F(Restitution, MaintenanceWritesAllItsBlocksOrNone)
{
    TBlockCommand um, outro;
    um.Add("delete from MOTIVORESTCOMPLSPED");
    outro.Add("delete from PRODUTO");
    // Fails when the first block and the delete above have already run, so both have to be rolled
    // back.
    outro.Add("update NENHUMA set A = 1");
    EXPECT_THROW(TnGNREMotivoUtils::GravarBanco({&um, &outro}, nullptr), EDatabaseError);
    EXPECT_TRUE(PegarTemRegistro("MOTIVORESTCOMPLSPED"));
    // um still holds its command after the failure; a successful run empties it.
    TnGNREMotivoUtils::GravarBanco({&um}, nullptr);
    EXPECT_FALSE(PegarTemRegistro("MOTIVORESTCOMPLSPED"));
    EXPECT_EQ(um.Count(), 0);
}

}
