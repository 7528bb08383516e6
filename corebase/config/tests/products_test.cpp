#include "nEmpresaDeTeste.h"
#include "nUtilCFGPadraoProduto_U.h"
#include "nUtilProdutoAliqICMS_U.h"

using namespace nUtilCFGPadraoProduto_U;
using namespace nUtilProdutoAliqICMS_U;

namespace {

class Produtos : public EmpresaDeTeste {
protected:
    void SetUp() override
    {
        EmpresaDeTeste::SetUp();
        Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values ('SC', 1, 'Joinville')");
        Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values ('PR', 1, 'Curitiba')");
        IncluirEstab(1, 1, "SC", 1);
        IncluirEstab(1, 2, "PR", 1);
    }
    static void IncluirProduto(int empresa, int codigo, const Variant &referencia, const char *descricao = "")
    {
        Executar("insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, REFERENPRODUTO, DESCRPRODUTO) values (?, ?, ?, ?)", {empresa, codigo, referencia, descricao});
    }
    static void IncluirCfg(const char *ncm, int seq, const Variant &extensao, int cst)
    {
        Executar("insert into CFGPADRAOPRODUTO (CODIGOEMPRESA, CODIGONCM, SEQ, CODIGOEXNCM, CSTENTRADA, TIPOCREDITO, TIPODEBITO) values (1, ?, ?, ?, ?, '', '')",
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
    aliquotas.InserirAliquota(7, 0);
    EXPECT_FALSE(aliquotas.ExisteAliquotaCadastrada());
    aliquotas.InserirAliquota(7, 17);
    EXPECT_TRUE(aliquotas.ExisteAliquotaCadastrada());
    EXPECT_EQ(aliquotas.AliqICMS(), 17);
    Executar("update PRODUTOALIQICMS set ALIQICMS = 12");
    EXPECT_EQ(aliquotas.AliqICMS(), 12);
    aliquotas.CodigoEstab = 2;
    EXPECT_EQ(aliquotas.AliqICMS(), 0) << "its state has none";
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
    const struct {
        const char *ncm, *extensao;
        int cst;
    } casos[] = {
        {"0101.21.00", "", 56}, {"0101.21.00", "01", 70}, {"0101.21.00", "02", 56}, {"0101.30.00", "01", 50}, {"0101", "", 50},
        {"2202.10.00", "", 0},  {"2202.10.00", "1", 73},  {"9999.99.99", "", 0},    {"", "", 0},
    };
    for (const auto &caso : casos) {
        EXPECT_EQ(cfg.PossuiCFGCodigoNCM(caso.ncm, caso.extensao), caso.cst != 0) << caso.ncm << " ex " << caso.extensao;
        EXPECT_EQ(cfg.ValorCampo("CSTENTRADA").AsInteger(), caso.cst) << caso.ncm << " ex " << caso.extensao;
    }
    EXPECT_TRUE(cfg.PossuiCFGCodigoNCM("2202.10.00")) << "whatever its extension";
    cfg.CodigoEmpresa = 2;
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCM("0101"));
}

TEST_F(Produtos, ConfigurationsFollowTheirRegistry)
{
    auto &cfg = ControleCFGPadraoProduto();
    cfg.CodigoEmpresa = 1;
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCMSemExtensao("0101"));
    IncluirCfg("0101", 1, 1, 70);
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCM("0101"));
    EXPECT_TRUE(cfg.InserirRegisro("0101"));
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCMSemExtensao("0101"));
    IncluirCfg("0101", 2, {}, 50);
    EXPECT_FALSE(cfg.InserirRegisro("0101")) << "the code is known";
    EXPECT_TRUE(cfg.PossuiCFGCodigoNCMSemExtensao("0101")) << "but not this extension of it";

    Executar("update CFGPADRAOPRODUTO set CSTENTRADA = 56 where SEQ = 2");
    EXPECT_TRUE(cfg.AtualizarRegistro("0101"));
    EXPECT_TRUE(cfg.PossuiCFGCodigoNCMSemExtensao("0101"));
    EXPECT_EQ(cfg.ValorCampo("CSTENTRADA").AsInteger(), 56);
    Executar("delete from CFGPADRAOPRODUTO where SEQ = 2");
    EXPECT_TRUE(cfg.ExcluirRegistro("0101"));
    EXPECT_FALSE(cfg.PossuiCFGCodigoNCMSemExtensao("0101"));
    EXPECT_TRUE(cfg.PossuiCFGCodigoNCM("0101", "1"));
    EXPECT_FALSE(cfg.ExcluirRegistro("0102"));
}
