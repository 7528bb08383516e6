/*
 * Checks how products, their ICMS rates and the default settings per NCM code are looked up,
 * queued and written, by calling the shared controllers and comparing their answers with the
 * database. Rows inserted with plain SQL play the part of other users, so a row can be in its
 * table and still be unknown to a controller. New and changed products wait in memory until
 * Gravar, or a move to another company, writes them. Many expectations therefore depend on the
 * order of steps inside a test.
 */
#include "nCadastrosDeTeste.h"
#include "nEmpresaDeTeste.h"
#include "nExcecoes.h"
#include "nUtilCFGPadraoProduto_U.h"
#include "nUtilProdutoAliqICMS_U.h"
#include "nUtilProduto_U.h"

using namespace nUtilCFGPadraoProduto_U;
using namespace nUtilProdutoAliqICMS_U;
using namespace nUtilProduto_U;
using testing::HasSubstr;
using testing::MatchesRegex;
using testing::ThrowsMessage;

namespace {

// Two companies that identify products differently let a test choose the search rule through the
// company it passes to Abrir.
class Produtos : public EmpresaDeTeste {
protected:
    void SetUp() override
    {
        // GoogleTest calls just the most derived SetUp, so the base one has to be called by hand.
        EmpresaDeTeste::SetUp();
        CriarMunicipio(1, "Joinville");
        Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values ('PR', 1, 'Curitiba')");
        // Both establishments use municipality code 1 and differ in state, so a rate lookup that
        // ignored the state would give establishment 2 the rate of establishment 1.
        IncluirEstab(1, 1, "SC", 1);
        IncluirEstab(1, 2, "PR", 1);
        // Company 1 identifies products by code, company 2 by reference.
        Executar("insert into CFGEMPRESAGEM (CODIGOEMPRESA, USAREFERENCIAPROD) values (1, '0')");
        Executar("insert into CFGEMPRESAGEM (CODIGOEMPRESA, USAREFERENCIAPROD) values (2, '1')");
    }
    // Calling this again for the same company keeps the waiting products and the current row.
    // Moving to another company writes what waits first, so that call can throw.
    static TnUtilProduto &Abrir(int empresa)
    {
        auto &produtos = ControleProduto();
        produtos.SetCodigoEmpresa(empresa);
        produtos.CodigoEstab = 1;
        return produtos;
    }
    // Columns not named here keep their defaults, which AlterarProduto takes as "no value" rather
    // than as a request to clear the column.
    static TProdutoRecord Registro(const QString &referencia, const QString &descricao = {})
    {
        return {.REFERENPRODUTO = referencia, .DESCRPRODUTO = descricao};
    }
    // Goes straight to the table, so a controller that has already read or queued products isn't
    // told about the row.
    static void IncluirProduto(int empresa, int codigo, const Variant &referencia, const char *descricao = "")
    {
        Executar("insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, REFERENPRODUTO, DESCRPRODUTO) values (?, ?, ?, ?)",
                 {empresa, codigo, referencia, descricao});
    }
    // An empty extensao makes the row that serves a code without extension. The company is fixed
    // at 1, which lets the tests use company 2 as the one with no settings.
    static void IncluirCfg(const char *ncm, int seq, const Variant &extensao, int cst)
    {
        Executar(
            "insert into CFGPADRAOPRODUTO (CODIGOEMPRESA, CODIGONCM, SEQ, CODIGOEXNCM, CSTENTRADA, TIPOCREDITO, TIPODEBITO) values (1, ?, ?, ?, ?, '', '')",
            {ncm, seq, extensao, cst});
    }
};

}

TEST_F(Produtos, AProductHasARateInEachState)
{
    IncluirProduto(1, 7, "A");
    auto &aliquotas = ControleProdutoAliqIcms();
    aliquotas.CodigoEmpresa = 1;
    aliquotas.CodigoEstab = 1;
    aliquotas.CodigoProduto = 7;
    EXPECT_EQ(aliquotas.AliqICMS(), 0);
    // A rate of zero doesn't count as registered, so a product without a rate and one given 0 look
    // the same.
    aliquotas.InserirAliquota(7, 0);
    EXPECT_FALSE(aliquotas.ExisteAliquotaCadastrada());
    aliquotas.InserirAliquota(7, 17);
    EXPECT_TRUE(aliquotas.ExisteAliquotaCadastrada());
    EXPECT_EQ(aliquotas.AliqICMS(), 17);
    // The new rate shows without any refresh call, so the controller must not hold on to the 17 it
    // returned before.
    Executar("update PRODUTOALIQICMS set ALIQICMS = 12");
    EXPECT_EQ(aliquotas.AliqICMS(), 12);
    aliquotas.CodigoEstab = 2;
    EXPECT_EQ(aliquotas.AliqICMS(), 0) << "its state has none";
    // Establishment 3 doesn't exist, so there is no state to file the rate under and the count
    // stays at 1.
    aliquotas.CodigoEstab = 3;
    aliquotas.InserirAliquota(7, 18);
    EXPECT_EQ(Valor("select count(*) from PRODUTOALIQICMS").AsInteger(), 1) << "no such establishment";
}

TEST_F(Produtos, AnNCMCodeTakesTheConfigurationOfTheLevelAbove)
{
    IncluirCfg("0101", 1, {}, 50);
    IncluirCfg("0101.21", 1, {}, 56);
    IncluirCfg("0101.21", 2, 1, 70);
    IncluirCfg("2202.10.00", 1, 1, 73);
    auto &cfg = ControleCFGPadraoProduto();
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCM("0101")) << "no company yet";
    cfg.CodigoEmpresa = 1;
    // The search drops levels until a configured code is left, then prefers the exact extension
    // over the row without one. "0101.21.00" ex "01" goes up to "0101.21" and takes 70, since "01"
    // equals 1; ex "02" has no row there and takes 56. "0101.30.00" goes up to "0101" and takes
    // 50. "2202.10.00" without extension finds nothing, as its one row is for extension 1.
    const struct {
        const char *ncm, *extensao;
        int cst;
    } casos[] = {
        {"0101.21.00", "", 56},   {"0101.21.00", "01", 70}, {"0101.21.00", "02", 56},
        {"0101.30.00", "01", 50}, {"0101", "", 50},         {"2202.10.00", "", 0},
        {"2202.10.00", "1", 73},  {"9999.99.99", "", 0},    {"", "", 0},
    };
    for (const auto &caso : casos) {
        EXPECT_EQ(cfg.PossuiCFGCodigoNCM(caso.ncm, caso.extensao), caso.cst != 0) << caso.ncm << " ex " << caso.extensao;
        // After a miss the field reads 0, so values of the row found by the previous case must not
        // linger.
        EXPECT_EQ(cfg.ValorCampo("CSTENTRADA").AsInteger(), caso.cst) << caso.ncm << " ex " << caso.extensao;
    }
    // Leaving the extension out differs from passing an empty one: the same code failed with "" in
    // the table above.
    EXPECT_TRUE(cfg.PossuiCFGCodigoNCM("2202.10.00")) << "whatever its extension";
    cfg.CodigoEmpresa = 2;
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCM("0101"));
}

TEST_F(Produtos, ConfigurationsFollowTheirRegistry)
{
    auto &cfg = ControleCFGPadraoProduto();
    cfg.CodigoEmpresa = 1;
    // This miss is remembered, which is why the row inserted next stays unseen until
    // InserirRegisro announces it.
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCMSemExtensao("0101"));
    IncluirCfg("0101", 1, 1, 70);
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCM("0101"));
    EXPECT_TRUE(cfg.InserirRegisro("0101"));
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCMSemExtensao("0101"));
    IncluirCfg("0101", 2, {}, 50);
    // The result tells whether the code was new, not whether the row can be used: SEQ 2 is found
    // right after this false.
    EXPECT_FALSE(cfg.InserirRegisro("0101")) << "the code is known";
    EXPECT_TRUE(cfg.PossuiCFGCodigoNCMSemExtensao("0101")) << "but not this extension of it";

    Executar("update CFGPADRAOPRODUTO set CSTENTRADA = 56 where SEQ = 2");
    EXPECT_TRUE(cfg.AtualizarRegistro("0101"));
    EXPECT_TRUE(cfg.PossuiCFGCodigoNCMSemExtensao("0101"));
    EXPECT_EQ(cfg.ValorCampo("CSTENTRADA").AsInteger(), 56);
    Executar("delete from CFGPADRAOPRODUTO where SEQ = 2");
    // The row with extension 1 is still in the table, so removing the code must not lose it; the
    // last lookup below finds it.
    EXPECT_TRUE(cfg.ExcluirRegistro("0101"));
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCMSemExtensao("0101"));
    EXPECT_TRUE(cfg.PossuiCFGCodigoNCM("0101", "1"));
    EXPECT_FALSE(cfg.ExcluirRegistro("0102"));
}

TEST_F(Produtos, AProductIsFoundByReferenceOrCode)
{
    for (const int empresa : {1, 2}) {
        IncluirProduto(empresa, 7, "A7");
        // Reference "7" is also the code of the product above, which shows which of the two
        // readings wins.
        IncluirProduto(empresa, 8, "7");
        IncluirProduto(empresa, 9, "12A");
        IncluirProduto(empresa, 10, "");
    }
    // References are tried first, so "7" gives product 8 and not product 7. Company 1 then falls
    // back to the code: "9" has no reference and gives product 9. Company 2 does so only with
    // porCodigo set. "12" doesn't match "12A" in part, and blank or negative text finds nothing,
    // not even product 10 with its empty reference.
    const struct {
        int empresa;
        bool porCodigo;
        const char *texto;
        int codigo;
    } casos[] = {
        {1, false, "7", 8},  {1, false, "A7", 7}, {1, false, "9", 9},  {1, false, "12A", 9}, {1, false, "12", 0},
        {1, false, "-1", 0}, {1, false, " ", 0},  {2, false, "A7", 7}, {2, false, "7", 8},   {2, false, "9", 0},
        {2, true, "9", 9},   {2, true, "7", 8},   {2, true, "x", 0},
    };
    for (const auto &caso : casos) {
        TnUtilProduto &produtos = Abrir(caso.empresa);
        // Set for every case because the controller is shared and would carry the value over from
        // the case before.
        produtos.PermiteBuscaPorCodigo = caso.porCodigo;
        EXPECT_EQ(produtos.EncontrarProduto(caso.texto), caso.codigo != 0) << caso.texto;
        EXPECT_EQ(produtos.Produto().CODIGOPRODUTO.AsInteger(), caso.codigo) << caso.empresa << ": " << caso.texto;
    }
    EXPECT_TRUE(Abrir(2).EncontrarProduto(9)) << "a number is always a code";
    EXPECT_EQ(Abrir(2).Produto().REFERENPRODUTO.AsString(), "12A");
}

TEST_F(Produtos, NewProductsWaitForTheirWriting)
{
    IncluirProduto(1, 4, "Antigo");
    TnUtilProduto &produtos = Abrir(1);
    // A known reference gives back its existing code and queues nothing.
    EXPECT_EQ(produtos.InserirProduto(Registro("Antigo")), 4);
    TProdutoRecord novo = Registro("Novo", "Parafuso");
    novo.ALIQICMS = 17;
    // An explicit zero is a value and must reach the table as 0, while DACONALIQPISENT, left
    // unset, must become null.
    novo.DACONALIQPISSAI = 0.0;
    // The next code is the highest one plus one, 4 + 1 = 5. The repeated call recognises the
    // waiting product by its reference and returns 5 again.
    EXPECT_EQ(produtos.InserirProduto(novo), 5);
    EXPECT_EQ(produtos.InserirProduto(novo), 5);
    // A blank reference can't identify a product, so a generated placeholder with a number of 15
    // to 20 digits takes its place.
    EXPECT_EQ(produtos.InserirProduto(Registro(" ")), 6);
    EXPECT_THAT(produtos.Produto().REFERENPRODUTO.AsString().toStdString(), MatchesRegex(R"(\*\*\* ARRUMAR REF \([0-9]{15,20}\) \*\*\*)"));
    EXPECT_EQ(produtos.TotalRegistrosGravar, 2);
    EXPECT_EQ(Valor("select count(*) from PRODUTO").AsInteger(), 1);
    EXPECT_EQ(Valor("select count(*) from LOGGERAL").AsInteger(), 0) << "nothing has happened yet";

    produtos.Gravar();
    EXPECT_EQ(produtos.TotalRegistrosGravados, 2);
    ASSERT_TRUE(produtos.EncontrarProduto("Novo"));
    EXPECT_EQ(produtos.GetAliqICMS(), 17);
    // The rate belongs to the state of the controller's establishment, and Abrir chose
    // establishment 1, in SC.
    EXPECT_EQ(Valor("select SIGLAESTADO from PRODUTOALIQICMS where CODIGOPRODUTO = 5").AsString(), "SC");
    EXPECT_EQ(Valor("select count(*) from LOGGERAL where CODIGOLOGOPERACAO = 11 and RESULTADO = 1").AsInteger(), 2);
    EXPECT_EQ(Valor("select TIPOCREDITO || TIPODEBITO from PRODUTO where CODIGOPRODUTO = 5").AsString(), "4.3.07.004.3.05.00");
    // Unset columns don't share one empty value: some become null, CSTENTRADA becomes 0 and
    // CODBARRA an empty text.
    EXPECT_EQ(Valor("select count(*) from PRODUTO where CODIGOPRODUTO = 5 and DACONALIQPISSAI = 0 and DACONALIQPISENT is null "
                    "and CODLST is null and CODGEN is null and CSTENTRADA = 0 and CODBARRA = ''")
                  .AsInteger(),
              1);
    // The queue is empty after a successful write, so the count stays at one old product plus two
    // new ones.
    produtos.Gravar();
    EXPECT_EQ(Valor("select count(*) from PRODUTO").AsInteger(), 3);
}

TEST_F(Produtos, PendingProductsStayWithTheirCompany)
{
    IncluirProduto(1, 1, "Antigo", "Porca");
    Abrir(1).InserirProduto(Registro("Novo"));
    ASSERT_TRUE(Abrir(1).EncontrarProduto("Antigo"));
    // This overload changes the current product, hence the lookup just before it.
    EXPECT_TRUE(Abrir(1).AlterarProduto(QStringList{"DESCRPRODUTO"}, {"Arruela"}));

    // Leaving company 1 writes its new product and its changed description; there is no call to
    // Gravar in this test.
    EXPECT_FALSE(Abrir(2).EncontrarProduto("Novo"));
    EXPECT_FALSE(Abrir(2).EncontrarProduto("Antigo"));
    EXPECT_EQ(
        Valor(
            "select list(REFERENPRODUTO || ' ' || DESCRPRODUTO) from (select * from PRODUTO where CODIGOEMPRESA = 1 order by CODIGOPRODUTO)")
            .AsString(),
        "Antigo Arruela,Novo ");
    EXPECT_EQ(Abrir(2).InserirProduto(Registro("Novo")), 1) << "each company counts its own";

    EXPECT_THAT([] { ControleProduto().SetCodigoEmpresa(3); },
                ThrowsMessage<Exception>(HasSubstr("Não foi encontrada configuração no Gerenciador de Empresas para a Empresa 3")));
    // The refused switch leaves the controller without a company: searches find nothing, while an
    // insert throws rather than queue a product that belongs nowhere.
    EXPECT_FALSE(ControleProduto().EncontrarProduto("Novo")) << "there is no company";
    EXPECT_THROW(ControleProduto().InserirProduto(Registro("Outro")), Exception);
    EXPECT_TRUE(Abrir(2).EncontrarProduto("Novo"));
}

TEST_F(Produtos, AReferenceThatWasTakenMeanwhileIsReplaced)
{
    TnUtilProduto &produtos = Abrir(1);
    for (const char *referencia : {"A", "B", "C"})
        produtos.InserirProduto(Registro(referencia));
    // A, B and C already wait with codes 1, 2 and 3 when someone else takes reference B under code
    // 50.
    IncluirProduto(1, 50, "B");
    produtos.Gravar();
    EXPECT_EQ(produtos.TotalRegistrosGravados, 3);
    // The waiting B keeps its code 2 but gets a placeholder as reference. The first 15 characters
    // are compared because the number after them varies.
    EXPECT_EQ(
        Valor(
            "select list(trim(substring(REFERENPRODUTO from 1 for 15)), ';') from (select REFERENPRODUTO from PRODUTO order by CODIGOPRODUTO)")
            .AsString(),
        "A;*** ARRUMAR REF;C;B");
    EXPECT_TRUE(produtos.EncontrarProduto("B"));
    EXPECT_EQ(produtos.Produto().CODIGOPRODUTO.AsInteger(), 50);
}

TEST_F(Produtos, ARefusedBatchLeavesNothingBehind)
{
    IncluirProduto(1, 1, "Antigo", "Porca");
    TnUtilProduto &produtos = Abrir(1);
    produtos.InserirProduto(Registro("A"));
    produtos.InserirProduto(Registro("B"));
    ASSERT_TRUE(produtos.EncontrarProduto("Antigo"));
    produtos.AlterarProduto(QStringList{"DESCRPRODUTO"}, {"Arruela"});
    // A and B were given codes 2 and 3, so this row collides with B after A has had its turn.
    IncluirProduto(1, 3, "Com o código de B");
    EXPECT_THAT([&] { produtos.Gravar(); },
                ThrowsMessage<Exception>(HasSubstr("Tentando gravar produto com um código já existente na base de dados! Código: 3")));
    // The batch is written as a whole or not at all: neither A nor the changed description of
    // Antigo may remain.
    EXPECT_EQ(Valor("select list(REFERENPRODUTO || ' ' || DESCRPRODUTO) from (select * from PRODUTO order by CODIGOPRODUTO)").AsString(),
              "Antigo Porca,Com o código de B ");
    // The log entry of the failure outlives the undone batch, and no success entry is left beside
    // it.
    EXPECT_EQ(Valor("select list(CODIGOLOGOPERACAO || ' ' || RESULTADO) from LOGGERAL").AsString(), "10 0");
    EXPECT_EQ(produtos.TotalRegistrosGravados, 0);
    EXPECT_EQ(produtos.Produto().DESCRPRODUTO.AsString(), "Porca") << "the row is as it was";
    EXPECT_FALSE(produtos.EncontrarProduto("A"));

    // The failed batch has been dropped from memory, so A must be queued again. It gets 3 + 1 = 4,
    // counted from the table as it is now.
    EXPECT_EQ(produtos.InserirProduto(Registro("A")), 4) << "a second attempt knows the codes of others";
    produtos.Gravar();
    EXPECT_EQ(Valor("select count(*) from PRODUTO").AsInteger(), 3);
}

TEST_F(Produtos, ChangesNeverEmptyAColumn)
{
    IncluirProduto(1, 1, "A", "Porca");
    Executar("update PRODUTO set CSTENTRADA = 50, CODBARRA = '789'");
    TnUtilProduto &produtos = Abrir(1);
    TProdutoRecord produto = Registro("A", "Porca");
    EXPECT_FALSE(produtos.AlterarProduto(produto, {})) << "no columns";
    // The record has no CSTENTRADA or CODBARRA while the row holds 50 and '789'. Such empty values
    // are skipped, and the description is equal, so nothing is left to change.
    EXPECT_FALSE(produtos.AlterarProduto(produto, {"DESCRPRODUTO", "CSTENTRADA", "CODBARRA"})) << "nothing differs but empty values";
    produto.ALIQIPI = 5.5;
    produto.CSTSAIDA = 1;
    // ALIQIPI differs, which is enough for true. CSTSAIDA is set in the record but not listed, so
    // it must stay null in the table.
    EXPECT_TRUE(produtos.AlterarProduto(produto, {"ALIQIPI", "CSTENTRADA"}));
    EXPECT_FALSE(produtos.AlterarProduto(Registro("X", "Novo"), {"DESCRPRODUTO"}));
    // The failed search for "X" above left no current product to change.
    EXPECT_FALSE(produtos.AlterarProduto(QStringList{"DESCRPRODUTO"}, {"Novo"})) << "none was found";

    Executar("update PRODUTO set DESCRPRODUTO = 'Porca sextavada', ALIQIPI = 3");
    // Reading the company brings in the new description, but the waiting 5.5 must win over the 3
    // just stored for ALIQIPI.
    EXPECT_TRUE(produtos.EncontrarProdutoPorExpressao("sextavada")) << "the whole company is read";
    EXPECT_EQ(produtos.Produto().ALIQIPI.AsFloat(), 5.5) << "and the pending change kept";
    produtos.Gravar();
    EXPECT_EQ(produtos.TotalRegistrosAlterados, 1);
    EXPECT_EQ(Valor("select DESCRPRODUTO || ' ' || ALIQIPI || ' ' || CSTENTRADA || ' ' || coalesce(CSTSAIDA, '-') from PRODUTO").AsString(),
              "Porca sextavada 5.500000000000000 50 -");
}

TEST_F(Produtos, ADescriptionIsSearchedByItsMatches)
{
    IncluirProduto(1, 1, "A", "Parafuso para madeira");
    IncluirProduto(1, 2, "B", "Porca");
    IncluirProduto(1, 3, "C", "PARAFUSO PARA METAL");
    IncluirProduto(2, 1, "D", "Para para para");
    TnUtilProduto &produtos = Abrir(1);
    produtos.InserirProduto(Registro("E", "Parafuso"));
    // Case is ignored and more matches win: "para" occurs twice in A and in C but once in E, and C
    // is taken. D has three but belongs to company 2. "x*" also matches empty text, so it finds a
    // product without any x. "prego" matches nothing and leaves the A of the case before as
    // current, so the order of these two matters.
    const struct {
        const char *expressao, *referencia;
    } casos[] = {{"porca|arruela", "B"}, {"para", "C"}, {"^parafuso", "E"}, {"x*", "E"}, {"madeira", "A"}, {"prego", "A"}};
    for (const auto &caso : casos) {
        produtos.EncontrarProdutoPorExpressao(caso.expressao);
        EXPECT_EQ(produtos.Produto().REFERENPRODUTO.AsString(), caso.referencia) << caso.expressao;
    }
    EXPECT_FALSE(produtos.EncontrarProdutoPorExpressao("prego"));
    // An unbalanced parenthesis is an error of the expression and must not pass for "no match".
    EXPECT_THROW(produtos.EncontrarProdutoPorExpressao("(porca"), Exception);
}

TEST_F(Produtos, ProductsFollowTheirRegistry)
{
    IncluirProduto(1, 1, "A", "Porca");
    TnUtilProduto &produtos = Abrir(1);
    ASSERT_TRUE(produtos.EncontrarProduto("A"));
    Executar("update PRODUTO set REFERENPRODUTO = 'B', DESCRPRODUTO = 'Prego'");
    // The product was loaded as "A"; announcing it under its new reference must also retire the
    // old one.
    EXPECT_TRUE(produtos.AtualizarRegistro("B"));
    EXPECT_EQ(produtos.Produto().DESCRPRODUTO.AsString(), "Prego");
    EXPECT_FALSE(produtos.EncontrarProduto("A"));
    IncluirProduto(1, 2, "C");
    EXPECT_TRUE(produtos.InserirRegisro("C"));
    EXPECT_FALSE(produtos.InserirRegisro("C"));
    // Nothing is added for a reference that has no row in the table.
    EXPECT_FALSE(produtos.InserirRegisro("D"));
    Executar("delete from PRODUTO where CODIGOPRODUTO = 2");
    EXPECT_TRUE(produtos.ExcluirRegistro("C"));
    EXPECT_FALSE(produtos.EncontrarProduto("C"));
}

TEST_F(Produtos, ACodeNeverHidesAReference)
{
    IncluirProduto(2, 5, "A");
    IncluirProduto(2, 9, "5");
    auto &produtos = Abrir(2);
    // Loads product 5 alone. The text "5" must then still find product 9, whose reference it is,
    // and not settle for the loaded code.
    ASSERT_TRUE(produtos.EncontrarProduto(int64_t(5)));
    EXPECT_TRUE(produtos.EncontrarProduto("5"));
    EXPECT_EQ(produtos.GetCodigoProduto(), 9);
}

TEST_F(Produtos, WhatTheCallersRollbackTookBackIsNotFoundAnyMore)
{
    auto &produtos = Abrir(2);
    // The caller's transaction encloses the write of A, so the rollback takes A out of the table.
    // B was only queued and isn't touched by it.
    nDMConexao.StartTransaction();
    produtos.InserirProduto(Registro("A"));
    produtos.Gravar();
    produtos.InserirProduto(Registro("B"));
    nDMConexao.RollBack();
    EXPECT_FALSE(produtos.EncontrarProduto("A"));
    EXPECT_TRUE(produtos.EncontrarProduto("B")) << "it still waits";
}

TEST_F(Produtos, AfterAFailedWriteTheOldCompanysProductsAnswerNoMore)
{
    auto &produtos = Abrir(2);
    IncluirProduto(2, 50, "V", "Velho");
    const int64_t codigo = produtos.InserirProduto(Registro("A"));
    // Takes the code already promised to A, so that the write caused by the change of company must
    // fail.
    IncluirProduto(2, int(codigo), "OUTRO");
    ASSERT_TRUE(produtos.EncontrarProduto("V"));
    EXPECT_THROW(produtos.SetCodigoEmpresa(1), Exception);
    // After the failure the current product is gone too; otherwise "Velho" would still answer.
    EXPECT_EQ(produtos.GetDescrProduto(), "");
    // The second attempt succeeds because the failed batch no longer waits.
    produtos.SetCodigoEmpresa(1);
    EXPECT_FALSE(produtos.EncontrarProdutoPorExpressao("velho"));
}

TEST_F(Produtos, AReferenceLongerThanItsColumnIsOneProduct)
{
    auto &produtos = Abrir(2);
    const int64_t codigo = produtos.InserirProduto(Registro(QString(300, 'x')));
    // The repeat has to be compared in the form the column can hold, or the same reference would
    // be queued twice.
    EXPECT_EQ(produtos.InserirProduto(Registro(QString(300, 'x'))), codigo);
}

TEST_F(Produtos, OfTwoWithOneDescriptionTheOneThatWaitsIsFound)
{
    auto &produtos = Abrir(2);
    produtos.InserirProduto(Registro("NOVO", "Prego"));
    // Both descriptions match equally well; the waiting product wins although this one has the
    // higher code.
    IncluirProduto(2, 900, "VELHO", "Prego");
    ASSERT_TRUE(produtos.EncontrarProdutoPorExpressao("prego"));
    EXPECT_EQ(produtos.GetReferenProduto(), "NOVO");
}
