/*
 * Checks the chart of accounts, its configuration, the cost centres, the group natures and the
 * users' date window against a few rows of company 1. The fixture writes the group settings and
 * accounts before each test, and a test adds the rows that it needs besides. What has been read is
 * kept, so rows have to be written before the first question, or the cache has to be dropped or
 * told of the save afterwards. The last tests use the shared instances and choose the company
 * there themselves.
 */
#include "nContabilDeTeste.h"
#include "nUtilCentroCusto_U.h"
#include "nUtilCtbLimiteUsuario_U.h"
#include "nUtilCtb_U.h"
#include "nUtilNaturezaGrupoContaPlanoConsolidado_U.h"
#include "nUtilNaturezaGrupoContaPlanoEspecifico_U.h"

using namespace nUtilCtb_U;
using namespace nUtilCentroCusto_U;

namespace {

class Chart : public ContabilDeTeste {
protected:
    void SetUp() override
    {
        ContabilDeTeste::SetUp();
        // Groups 1 to 3 have a nature and a type. Group 4 has neither, which account 91 relies on.
        Incluir("CFGPLANOESPEC", "CODIGOEMPRESA, NATURGRUPO1, NATURGRUPO2, NATURGRUPO3, TIPOGRUPO1, TIPOGRUPO2, TIPOGRUPO3, MASCGRUPO2",
                {{1, 1, -1, 1, 11, 12, 13, "9.9.99"}});
        // TIPOCONTA is 1 for a synthetic account and 2 for an analytic one. Several tests depend
        // on two details: accounts 2 and 4 share the classification 1.1.01, and 2.10 begins with
        // the text 2.1 without lying below it.
        Incluir("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA",
                {{1, 1, "1.1", 1, "Circulante"},
                 {1, 2, "1.1.01", 1, "Caixa"},
                 {1, 3, "1.1.01.001", 2, "Cofre"},
                 {1, 4, "1.1.01", 2, "Troco"},
                 {1, 10, "2.1", 1, "Passivo"},
                 {1, 11, "2.1.01", 2, "Fornecedor"},
                 {1, 12, "2.10", 2, "Outros"},
                 {1, 13, "2.1.02", 2, "Banco"},
                 {1, 9, "2.1.03", 1, "Impostos"},
                 {1, 14, "2.1.03.1", 2, "ISS"},
                 {1, 20, "2.1.04", 1, "Folha"},
                 {1, 21, "2.1.04.1", 2, "FGTS"},
                 {1, 123, "3.1.02.005", 2, "Aluguel"},
                 {1, 90, "0.1", 2, "Errada"},
                 {1, 91, "4.1", 2, "Sem grupo"}});
        Executar(
            "update PLANOESPEC set APELIDOCONTA = 'FORN', TIPOCONTROLECONTABIL = 'LF', TIPOCOTACAO = 3, EMITIRBALANCO = 2 where CONTACTB = 11");
        plano.SetCodigoEmpresa(1);
    }
    // GoogleTest builds a new fixture for each test, so this chart starts with nothing read.
    TnUtilCtb plano;
};

}

TEST_F(Chart, AnUnknownAccountLeavesTheLastOneStanding)
{
    plano.DadosConta(11);
    EXPECT_EQ(std::tuple(plano.TipoConta, plano.TipoControleCtb, plano.FTipoCotacao, plano.FEmitirBalanco),
              std::tuple(tpcAnalitica, ccFiscal, 3, 2));
    EXPECT_EQ(std::tuple(plano.Natureza(), plano.TipoGrupo(), plano.MascGrupo()), std::tuple(-1, 12, "9.9.99"));
    // The failed search changes Conta() but not the fields, which still describe account 11.
    // DadosConta() raises for the same code where ContaValida() only returns false.
    plano.SetConta(77);
    EXPECT_FALSE(plano.ContaValida());
    EXPECT_EQ(plano.DescrConta, "Fornecedor");
    EXPECT_EQ(ErroDe([&] { plano.DadosConta(77); }), "Conta contábil \"77\" não foi localizada no plano de contas!");
    // Account 90 exists, but its group 0 is outside 1 to 9. Account 91 fails in the next line
    // because group 4 has no settings.
    EXPECT_EQ(ErroDe([&] { plano.DadosConta(90); }), "Classificação cadastrada inválida: 0.1. ContaCtb: 90");
    EXPECT_THROW(plano.DadosConta(91), EConvertError);
}

TEST_F(Chart, OnlySyntheticAccountsAreFoundByClassification)
{
    plano.DadosConta(11);
    // Both 2 and 4 have this classification; the synthetic 2 must be the one found.
    plano.ClassifConta = "1.1.01";
    ASSERT_TRUE(plano.ClassifValida());
    EXPECT_EQ(std::tuple(plano.Conta(), plano.DescrConta), std::tuple(2, "Caixa"));
    EXPECT_EQ(plano.DadosConta(11).DescrConta, "Fornecedor");
    // DadosConta(11) has put 2.1.01 into ClassifConta, and only an analytic account has that.
    EXPECT_FALSE(plano.ClassifValida());
}

TEST_F(Chart, ACompanyWithoutAccountsGetsNoneOfTheOneBefore)
{
    Incluir("CFGEMPRESACTB", "CODIGOEMPRESA", {{1}});
    Incluir("DEFPLANOESPEC", "CODIGOEMPRESA, CONTACTB, TIPOCONTA", {{1, 11, 7}});
    plano.DadosConta(11);
    EXPECT_EQ(plano.GetDefTipoConta(11), 7);
    plano.SetCodigoEmpresa(2);
    // Code 11 outlives the change of company, so the question fails here and succeeds again for
    // company 1 without another SetConta().
    EXPECT_FALSE(plano.ContaValida());
    EXPECT_EQ(std::tuple(plano.DescrConta, plano.Natureza(), plano.GetDefTipoConta(11)), std::tuple("", 0, -1));
    EXPECT_TRUE(plano.CFGEmpresaCtb().IsNull());
    EXPECT_FALSE(plano.CFGEmpresaCtbObj().UtilLote);
    plano.SetCodigoEmpresa(1);
    EXPECT_TRUE(plano.ContaValida());

    Executar("update PLANOESPEC set DESCRCONTA = 'Nova' where CONTACTB = 11");
    // The update is not announced to the cache, so the old text stands until LimparChaveOld().
    EXPECT_EQ(plano.DadosConta(11).DescrConta, "Fornecedor");
    plano.LimparChaveOld();
    EXPECT_EQ(plano.DadosConta(11).DescrConta, "Nova");
}

TEST_F(Chart, TheTitleIsTheSyntheticAccountAbove)
{
    // Each case has the code, the text keyed, and the code and text expected from above. Account 2
    // is synthetic and leads to 1.1, whereas the analytic 4 leads to 2, which has the same
    // classification as itself. The fourth text has no blank after the classification and gives
    // nothing; 1.1 has no account above it.
    const std::tuple<int, QString, QString, QString> casos[] = {{2, "1.1.01  Caixa", "1", "1.1   Circulante"},
                                                                {3, "1.1.01.001 Cofre", "2", "1.1.01   Caixa"},
                                                                {4, "1.1.01 Troco", "2", "1.1.01   Caixa"},
                                                                {3, "1.1.01.001", "", ""},
                                                                {1, "1.1 Circulante", "", ""}};
    for (const auto &[conta, texto, pai, descricao] : casos) {
        plano.ContaDeb = plano.ContaCred = conta;
        plano.DescrDeb = plano.DescrCred = texto;
        EXPECT_EQ(std::tuple(plano.ContaDebPai(), plano.DescrDebPai(), plano.ContaCredPai(), plano.DescrCredPai()),
                  std::tuple(pai, descricao, pai, descricao));
    }
}

TEST_F(Chart, DefinitionsComeFromTheAncestorWithTheLowestCode)
{
    Incluir("DEFPLANOESPEC", "CODIGOEMPRESA, CONTACTB, TIPOCONTA, CODIGOHISTCTBDEB, CODIGOHISTCTBCRED",
            {{1, 10, 4, 5, 6}, {1, 13, 1, 50, 60}, {1, 9, 1, 7, 8}, {1, 20, 1, 30, 31}, {1, 4, 1, 40, 41}});
    // Account 11 takes 5 from account 10 (2.1), and 13 has its own 50. Both 9 and 10 lie above 14,
    // and the lower code 9 gives 7. Above 21 lie 10 and 20: 10 wins with 5 although 20 is nearer.
    // Account 12 gets -1 because 2.10 is not below 2.1, and 3 because account 4, which has a
    // definition for 1.1.01, is analytic.
    for (const auto &[conta, historico] : {std::pair(11, 5), {12, -1}, {13, 50}, {14, 7}, {20, 30}, {21, 5}, {3, -1}})
        EXPECT_EQ(plano.GetDefCodigoHistCtbDeb(conta), historico) << conta;
    EXPECT_EQ(std::tuple(plano.GetDefTipoConta(11), plano.GetDefCodigoHistCtbCred(11)), std::tuple(4, 6));
}

TEST_F(Chart, FilesNameAnAccountByClassificationOrAlias)
{
    for (const auto &[conta, texto] : {std::pair("123", "3.1.02.123"), {"10", "2.1"}, {"0", "0"}, {"caixa", "caixa"}})
        EXPECT_EQ(plano.ContaCtbArquivo(conta), texto);
    // A chart of its own still goes by the alias, which SetCodigoEmpresa() has switched off for
    // plano in SetUp().
    EXPECT_EQ(TnUtilCtb(1).ContaCtbArquivo("11"), "FORN");
}

TEST_F(Chart, TheConfigurationIsReadByPositionAndByName)
{
    Incluir(
        "CFGEMPRESACTB",
        "CODIGOEMPRESA, DATAFINALEXERC, NUMERODCTO, UTILLOTE, INICIOUTILCENTROCUSTO, EXIBEDESCTITDEBCRED, CONTROLAFECHAM, DATAFINALLCTOUSU",
        {{1, Dia("31/12/2024"), "1", "0", Dia("01/02/2024"), "2", 2, Dia("31/03/2024")}});
    QStringList posicoes;
    for (const Variant &valor : plano.CFGEmpresaCtb().AsList())
        posicoes << valor.AsString();
    // In the order of TnPosicaoCfgEmpresaCtb: the empty first and tenth places are the two initial
    // dates that were not written.
    EXPECT_EQ(posicoes.join(u'|'), "|31/12/2024|1|1|0|0|01/02/2024|0|2||31/03/2024|0");
    const TnCFGEmpresaCTB &cfg = plano.CFGEmpresaCtbObj();
    // The 2 in CONTROLAFECHAM reads as false, while the 2 in EXIBEDESCTITDEBCRED becomes tpSaldo.
    EXPECT_EQ(std::tuple(cfg.InformaNumeroDCTO, cfg.UtilLote, cfg.ControlaFecham, cfg.ExibeDescTitDEBCRED),
              std::tuple(true, false, false, tpSaldo));
    // Empty by name although position 6 shows 01/02/2024; UtilCentroCusto is off here.
    EXPECT_FALSE(cfg.InicioUtilCentroCusto);
}

TEST_F(Chart, ACostCentreFoundByCodeLeadsToTheSyntheticOnesAbove)
{
    Incluir("CFGCENTROCUSTO", "CODIGOEMPRESA, NATURGRUPO1, NATURGRUPO2", {{1, 1, -1}});
    Incluir("CENTROCUSTO", "CODIGOEMPRESA, CODIGOCENTROCUSTO, TIPOCENTROCUSTO, CLASSIFCENTROCUSTO, DESCRCENTROCUSTO",
            {{1, 4, 2, "2.01", "Balcão"},
             {1, 5, 1, "2.01", "Vendas"},
             {1, 6, 2, "2.01.003", "Loja"},
             {1, 7, 2, "A", "Avulso"},
             {1, 8, 2, "3", "Outro"}});
    auto &centros = ControleCentroCusto();
    centros.CodigoEmpresa = 1;
    centros.ClassifCentroCusto = "2.01";
    // The same classification is found further down, once a search by code has succeeded. It then
    // gives the synthetic 5, not 4.
    EXPECT_FALSE(centros.ClassificacaoValilda());
    centros.CentroCusto = 6;
    ASSERT_TRUE(centros.CentroCustoValido());
    EXPECT_EQ(std::tuple(centros.TipoCentroCusto, centros.NaturezaCentroCusto), std::tuple(tpCentroSintetica, -1));
    centros.ClassifCentroCusto = "2.01";
    ASSERT_TRUE(centros.ClassificacaoValilda());
    EXPECT_EQ(std::tuple(centros.CentroCusto, centros.DescrCentroCusto), std::tuple(5, "Vendas"));

    centros.CentroCusto = 99;
    EXPECT_FALSE(centros.CentroCustoValido());
    EXPECT_EQ(centros.DescrCentroCusto, "Vendas");
    // Group 3 has no nature in CFGCENTROCUSTO, so finding centre 8 raises. Centre 7, whose
    // classification has no group number, is accepted and the nature still reads -1.
    centros.CentroCusto = 8;
    EXPECT_THROW(centros.CentroCustoValido(), EConvertError);
    centros.CentroCusto = 7;
    EXPECT_TRUE(centros.CentroCustoValido());
    EXPECT_EQ(centros.NaturezaCentroCusto, -1);

    // One that its registry has just saved is found at once.
    Incluir("CENTROCUSTO", "CODIGOEMPRESA, CODIGOCENTROCUSTO, TIPOCENTROCUSTO, CLASSIFCENTROCUSTO, DESCRCENTROCUSTO",
            {{1, 9, 2, "2.01.004", "Quiosque"}});
    centros.CentroCusto = 9;
    // Writing the row alone doesn't reach the cache; the announcement makes the next question read
    // again.
    EXPECT_FALSE(centros.CentroCustoValido());
    AvisarTabelaGravada("CENTROCUSTO");
    EXPECT_TRUE(centros.CentroCustoValido());

    centros.CodigoEmpresa = 2;
    EXPECT_FALSE(centros.CentroCustoValido());
    EXPECT_EQ(centros.DescrCentroCusto + centros.ClassifCentroCusto, "");
    centros.CodigoEmpresa = 1;
    EXPECT_TRUE(centros.CentroCustoValido());
}

TEST_F(Chart, GroupsHaveTheirNatures)
{
    auto &especifico = nUtilNaturezaGrupoContaPlanoEspecifico_U::PlanoEspecifico();
    EXPECT_EQ(especifico.CfgPlano(1).NaturezaGrupo("2.1.01"), -1);
    EXPECT_EQ(especifico.NaturezaGrupo("0.1"), 0);
    for (const char *classificacao : {"A.1", "", "4"})
        EXPECT_EQ(ErroDe([&] { especifico.NaturezaGrupo(classificacao); }), "Grupo inválido ou não configurado para a empresa: 1");
    // Even group 0 raises here: its constant comes with the company's row, and company 2 has none
    // yet.
    EXPECT_EQ(ErroDe([&] { especifico.CfgPlano(2).NaturezaGrupo("0"); }), "Grupo inválido ou não configurado para a empresa: 2");
    Incluir("CFGPLANOESPEC", "CODIGOEMPRESA, NATURGRUPO9", {{2, -1}});
    // The empty answer for company 2 has been kept, so the new row would not be seen without this.
    especifico.LimparCfg();
    EXPECT_EQ(especifico.CfgPlano(2).NaturezaGrupo("9"), -1);

    Incluir("PLANOGRUPOEMPRESACFG", "CODIGOPLANOGRUPOEMP, NATUREZAGRUPO3", {{7, -1}});
    auto &consolidado = nUtilNaturezaGrupoContaPlanoConsolidado_U::PlanoConsolidado().CfgPlano(7);
    // Only the nature of group 3 comes from the table; the other three are constants of the query.
    for (const auto &[grupo, natureza] : {std::pair("0", 0), {"1", 1}, {"2", -1}, {"3", -1}})
        EXPECT_EQ(consolidado.NaturezaGrupo(grupo), natureza);
    EXPECT_EQ(ErroDe([&] { consolidado.CfgPlano(8).NaturezaGrupo("3"); }), "Grupo inválido ou não configurado para o plano: 8");
}

TEST_F(Chart, UsersDateEntriesWithinTheCompanysWindow)
{
    Incluir("CFGEMPRESACTB", "CODIGOEMPRESA, DATAINICIALLCTOUSU, DATAFINALLCTOUSU", {{1, Dia("01/03/2024"), Dia("31/03/2024")}});
    auto &limite = nUtilCtbLimiteUsuario_U::ControleCtbLimiteUsuario();
    // Adding 0.5 makes it noon. Both ends of the window count as whole days, so 31/03/2024 at noon
    // is still allowed.
    for (const auto &[dia, pode] : {std::pair("29/02/2024", false), {"01/03/2024", true}, {"31/03/2024", true}, {"01/04/2024", false}})
        EXPECT_EQ(limite.VerificarLimiteUsuario(1, 0, Dia(dia) + 0.5), pode) << dia;
    EXPECT_EQ(limite.DataFinalLctoUsu, Dia("31/03/2024"));
    // Company 2 has no configuration, and a date that company 1 would allow is refused.
    EXPECT_FALSE(limite.VerificarLimiteUsuario(2, 0, Dia("15/03/2024")));
}
