/*
 * Runs the import settings against rows written into a test database. The tests insert rows with
 * Incluir, point a control at an establishment and compare its answers with literal values. Most
 * controls are shared objects that keep what they have read, so the order of lines matters: a row
 * changed after loading stays unseen until the control reads again. Several tests use this to tell
 * a remembered answer from a fresh one.
 */
#include "nAction.h"
#include "nOpcoesDeTeste.h"
#include "nUtilCAT102_U.h"
#include "nUtilCAT52_U.h"
#include "nUtilCFGImpBPE_U.h"
#include "nUtilCFGImpCTE_U.h"
#include "nUtilCFGImpNFE_U.h"
#include "nUtilCFGImpSPEDFis_U.h"
#include "nUtilCFGImpSefII_U.h"
#include "nUtilConfigEFDContaCtb_U.h"
#include "nUtilQuarvelRegrasEspeciaisPISCOFINS_U.h"
#include "nUtilRelacPisCofinsTabSPED_U.h"
#include "nUtilSefPE_U.h"

using namespace nUtilConfigEFDContaCtb_U;

namespace {

class Importacao : public OpcoesDeTeste {
protected:
    // The menu outlives the test, so its entries are removed here or they would show up in the
    // next test's paths.
    void TearDown() override
    {
        MenuActions().Clear();
        OpcoesDeTeste::TearDown();
    }
    // Gives the message of the Exception that the question throws, or an empty text when it goes
    // through, so a refusal that doesn't come fails as a difference in text.
    static QString Recusa(const std::function<void()> &pergunta)
    {
        try {
            pergunta();
            return {};
        } catch (const Exception &erro) {
            return erro.Message();
        }
    }
};

}

TEST_F(Importacao, FiscalBooksHaveDefaultsWithoutASet)
{
    Incluir("CFGESTABFIS", {{"TABELACFGIMPSPEDFIS", 5}, {"TABELACFGIMPSEFII", 6}});
    Incluir("CFGIMPSPEDFISICMS", {{"SEQCFGIMPSPEDFIS", 5}, {"CST", 0}, {"ICMSVALORENT", 7}, {"ICMSVALORSAI", 1}, {"ICMSVALORENTST", "1"}});
    // This row is in set 6, which establishment 1 uses for another kind of file. It must not
    // answer for CST 20 in set 5.
    Incluir("CFGIMPSPEDFISICMS", {{"SEQCFGIMPSPEDFIS", 6}, {"CST", 20}, {"ICMSVALORENT", 2}});
    Incluir("CFGIMPSPEDFISIPI", {{"SEQCFGIMPSPEDFIS", 5}, {"CST", 49}, {"IPIVALOR", 3}});
    Incluir("CFGIMPSPEDFISOUTROS", {{"SEQCFGIMPSPEDFIS", 5}, {"INDPGTONATUREZA", 2}, {"C100CODIGOPRODUTO", 9}});
    Incluir("CFGIMPSEFIIICMS", {{"SEQCFG", 6}, {"CST", 10}, {"OPEFISESTADUAL", 11}, {"OPEFISINTERESTADUAL", 12}});

    const auto sped = [](int64_t estab, const QString &cst) {
        auto &cfg = Do(nUtilCFGImpSPEDFis_U::nUtilCFGImpSPEDFis(), estab);
        return std::vector<int64_t>{cfg.ExisteConfiguracao(),      cfg.GetCstICMSEnt(cst), cfg.GetCstICMSSai(cst),
                                    cfg.GetCstICMSEntSubTrib(cst), cfg.GetCstIPI("49"),    cfg.GetIndPgtoNatureza(),
                                    cfg.C100CodigoProduto()};
    };
    // "000" is compared as a number and so finds the row with CST 0.
    EXPECT_EQ(sped(1, "000"), (std::vector<int64_t>{1, 7, 1, 1, 3, 2, 9}));
    // Establishment 2 names no set: ICMS gives 4, as the file says, and IPI gives
    // TpIPIConfArquivo, here 1.
    EXPECT_EQ(sped(2, "000"), (std::vector<int64_t>{0, 4, 4, 0, 1, 1, 0}));
    // A CST without a row and texts that are no number all get the ICMS defaults, while the rest
    // of the set still answers.
    for (const char *semLinha : {"020", "abc", ""})
        EXPECT_EQ(sped(1, semLinha), (std::vector<int64_t>{1, 4, 4, 0, 3, 2, 9}));

    auto &sef = Do(nUtilCFGImpSefII_U::nUtilCFGImpSefII());
    EXPECT_TRUE(sef.ExisteConfiguracao() && !sef.ExisteConfiguracaoOutros());
    // Three answers in one number: 11 * 100 + 12 + 0, the last for a CST without a row.
    EXPECT_EQ(sef.GetOpeEstad("10") * 100 + sef.GetOpeInterEstad("10") + sef.GetOpeEstad("20"), 1112);
    Incluir("CFGIMPSEFIIOUTROS", {{"SEQCFG", 6}, {"CODIGOPESSOA", 8}});
    // The set was loaded by the questions above, before this row existed, so the new person
    // appears after the cache is cleared.
    EXPECT_EQ(sef.CodigoPessoa(), 0);
    sef.LimparChaveConfig();
    EXPECT_EQ(sef.CodigoPessoa(), 8);

    Incluir("RELACANEXORS", {{"CODIGOTABELA", 1}, {"DATAINICIAL", Dia("01/01/2020")}, {"ANEXORSVA", 3}, {"ANEXORSVB", 4}});
    CriarProduto(1, "2204");
    // June 2020 lies after the row's start. The answer 4 shows that column VB is read, as VA holds
    // 3.
    EXPECT_EQ(Do(nUtilCFGImpSPEDFis_U::nUtilCFGImpSPEDFis()).AnexoVB(Dia("01/06/2020"), 5102, 1), 4);
}

// Two refusals are told apart: establishment 2 names no set at all, while establishment 1 names
// set 1, which has no row "Outros". The ticket's message leads to the menu entry of the CT-e.
TEST_F(Importacao, DocumentsWithoutASetAreRefusedEachTimeWithTheMenuPath)
{
    MenuActions().Add({.Category = "01 Cadastros", .Caption = "NF-e", .Name = "actTnFisDMCfgIMPNFE"});
    MenuActions().Add({.Category = "01 Cadastros", .Caption = "CT-e", .Name = "actTnFisDMCfgIMPCTE"});
    Incluir("CFGESTABFIS", {{"TABELACFGIMPNFE", 1}, {"TABELACFGIMPCTE", 1}, {"TABELACFGIMPBPE", 1}});
    auto &nfe = nUtilCFGImpNFE_U::nUtilCFGImpNFE();
    const auto perguntarCFe = [&](int64_t estab) {
        // Set again before each question. The NFE case then asks the same object without touching
        // the flag and expects its own name, so the flag must not outlast a load.
        nfe.EhCFe = true;
        Do(nfe, estab).CfgDespesas();
    };
    const std::tuple<const char *, const char *, std::function<void(int64_t)>> documentos[] = {
        {"CF-e", "NF-e", perguntarCFe},
        {"NFE", "NF-e", [&](int64_t estab) { Do(nfe, estab).GetCstIPIEnt("1"); }},
        {"CTE", "CT-e", [](int64_t estab) { Do(nUtilCFGImpCTE_U::nUtilCFGImpCTE(), estab).TabelaImportacao(); }},
        {"BPE", "CT-e", [](int64_t estab) { Do(nUtilCFGImpBPE_U::nUtilCFGImpBPE(), estab).DetalharProduto(); }},
    };
    for (const auto &[nome, menu, perguntar] : documentos) {
        const QString meio = QString("importação da %1 não foi definida, acesse o menu \"Cadastros > %2\" ").arg(nome, menu);
        EXPECT_EQ(Recusa([&] { perguntar(2); }), "A tabela de configuração para " + meio + "para realizar a configuração.");
        // Asked twice because a failed load must not count as loaded: the second question has to
        // be refused like the first.
        for (int vez = 0; vez < 2; ++vez)
            EXPECT_EQ(Recusa([&] { perguntar(1); }), "A configuração da aba \"Outros\" na " + meio + " e realize a configuração.");
    }
    // This asks whether a set is named, so it answers without an exception even though the row
    // "Outros" is missing.
    EXPECT_TRUE(Do(nfe).ExisteCfgTabelaImportacao());
    EXPECT_FALSE(Do(nfe, 2).ExisteCfgTabelaImportacao());
}

TEST_F(Importacao, AnNFeGoesByCSTAndKindOfTaxation)
{
    Incluir("CFGESTABFIS", {{"TABELACFGIMPNFE", 1}});
    Incluir("CFGESTABFIS", {{"CODIGOESTAB", 2}, {"TABELACFGIMPNFE", 2}});
    // The product group is left out here and reads as -1; set 2 stores 0 and reads as 0.
    Incluir("CFGIMPNFEOUTROS", {{"SEQCFGIMPNFE", 1}, {"RELACIONAMENTOCEAN", 1}});
    Incluir("CFGIMPNFEOUTROS", {{"SEQCFGIMPNFE", 2}, {"CODIGOGRUPOPRODUTO", 0}});
    Incluir(
        "CFGIMPNFEICMS",
        {{"SEQCFGIMPNFE", 1}, {"CST", 10}, {"TIPOTRIBUTCST", "1"}, {"ICMSVALORENT", 2}, {"ICMSVALORSAIST", "2"}, {"OPERACAOESTADUAL", 5}});
    Incluir("CFGIMPNFEIPI", {{"SEQCFGIMPNFE", 1}, {"CST", 50}, {"IPIVALORENT", 1}, {"IPIVALORSAI", 2}});
    // RATEARFRETE is 2 and is expected as 0 below: for these fields 1 means yes and 2 means no.
    Incluir("CFGIMPNFEDESPESAS", {{"SEQCFGIMPNFE", 1}, {"RATEARSEGURO", 1}, {"RATEARFRETE", 2}});
    Incluir("CFGIMPNFEDESPESASCST", {{"SEQCFGIMPNFE", 1}, {"CST", 10}, {"IMPORTARDESCONTO", 3}});
    auto &nfe = nUtilCFGImpNFE_U::nUtilCFGImpNFE();
    const auto valores = [&](int64_t estab, const QString &tipo) {
        // Elements in braces are evaluated from left to right, so this first Do chooses the
        // establishment for all that follow.
        return std::vector<int64_t>{Do(nfe, estab).CfgDespesas().RatearSeguro,
                                    nfe.CfgDespesas().RatearFrete,
                                    nfe.CfgDespesasCST().GetImportarDesconto(10),
                                    nfe.CodigoGrupoProduto(),
                                    nfe.UtilizaRelacCEAN(),
                                    nfe.GetCstIPISai("50"),
                                    nfe.GetCstICMSEnt("10", tipo),
                                    nfe.GetOperacaoEstadual("10", tipo),
                                    nfe.GetOperacaoSTEntrada("10", tipo)};
    };
    // CST 10 has a row for taxation "1" but none for "2", so the last three values are the
    // defaults 4, 0 and 11400.
    EXPECT_EQ(valores(1, "2"), (std::vector<int64_t>{1, 0, 3, -1, 1, 2, 4, 0, 11400}));
    EXPECT_EQ(valores(2, "1"), (std::vector<int64_t>{0, 0, 4, 0, 0, 4, 4, 0, 11400}));
    // With the row found, OPERACAOSTENTRADA, which it leaves out, gives 0. The default 11400
    // belongs to a missing row, not to an empty column.
    EXPECT_EQ(valores(1, "1"), (std::vector<int64_t>{1, 0, 3, -1, 1, 2, 2, 5, 0}));
    // The text is handed on as stored, while the yes/no question takes "2" as no.
    EXPECT_EQ(nfe.GetValueCstICMSSaiSubTrib("10", "1"), "2");
    EXPECT_FALSE(nfe.GetCstICMSSaiSubTrib("10", "1"));
}

// Both kinds of document read the CFGIMPCTE tables, each with the set number from its own column
// of CFGESTABFIS. The rows of sets 1 and 2 differ in ICMSVALORSAI, which shows whose set answered.
TEST_F(Importacao, TicketsUseASetOfTheCTe)
{
    Incluir("CFGESTABFIS", {{"TABELACFGIMPCTE", 1}, {"TABELACFGIMPBPE", 2}});
    for (const int seq : {1, 2}) {
        Incluir("CFGIMPCTEOUTROS", {{"SEQCFGIMPCTE", seq}, {"CODIGOIMPOSTOPIS", 5979}, {"VARIACAOIMPOSTOPIS", 0}});
        Incluir("CFGIMPCTEICMS", {{"SEQCFGIMPCTE", seq}, {"CST", 90}, {"ICMSVALORSAI", seq}});
    }
    auto &cte = Do(nUtilCFGImpCTE_U::nUtilCFGImpCTE());
    // Asking for a tax by name looks at the row already loaded and doesn't load one itself, hence
    // 0 here and 5979 once GetCstICMSSai has loaded the set.
    EXPECT_EQ(cte.GetCodigoImpostoPorNome("PIS"), 0);
    EXPECT_EQ(cte.GetCstICMSSai("90"), 1);
    EXPECT_EQ(Do(nUtilCFGImpBPE_U::nUtilCFGImpBPE()).GetCstICMSSai("90"), 2);
    EXPECT_EQ(cte.GetCodigoImpostoPorNome("PIS"), 5979);
    // A stored variation of 0 counts as having one; CSLL has no value, so it has none.
    EXPECT_TRUE(cte.GetTemVariacaoImpostoPorNome("PIS") && !cte.GetTemVariacaoImpostoPorNome("CSLL"));
    // The refused load also drops the row of establishment 1, so the question by name falls back
    // to 0 until a good load follows.
    EXPECT_THROW(Do(cte, 2).CodigoImpostoPIS(), Exception);
    EXPECT_EQ(cte.GetCodigoImpostoPorNome("PIS"), 0);
    EXPECT_EQ(Do(cte).CodigoImpostoPIS(), 5979);
}

TEST_F(Importacao, StateFilesLoadWhenTheKeyIsSet)
{
    // The getters are callable members, so each fits into a std::function and the same steps can
    // run for all three controls.
    const std::tuple<const char *, nUtilGetters_U::TnGettersEstab &, std::function<int64_t()>> arquivos[] = {
        {"CFGSEFPE", nUtilSefPE_U::ControleSefPE(), nUtilSefPE_U::ControleSefPE().CodigoGrupoProduto},
        {"CFGCAT52", nUtilCAT52_U::ControleCAT52(), nUtilCAT52_U::ControleCAT52().CodigoGrupoProduto},
        {"CFGCAT102", nUtilCAT102_U::ControleCAT102(), nUtilCAT102_U::ControleCAT102().CodigoGrupoProduto},
    };
    for (const auto &[tabela, cfg, grupo] : arquivos) {
        SCOPED_TRACE(tabela);
        Incluir(tabela, {{"CODIGOGRUPOPRODUTO", 7}});
        cfg.SetCodigoEmpresa(1);
        // The company alone is no complete key, so nothing has been loaded yet.
        EXPECT_EQ(grupo(), 0);
        cfg.SetCodigoEstab(1);
        // The table now holds 8, but 7 was read when the establishment was set. Setting the same
        // key again doesn't read, and LimparChave by itself keeps the loaded row.
        Executar(QString("update %1 set CODIGOGRUPOPRODUTO = 8").arg(tabela));
        cfg.SetCodigoEstab(1);
        cfg.LimparChave();
        EXPECT_EQ(grupo(), 7);
        // After LimparChave the same key reads again and finds 8. Setting 0 next leaves that row
        // in place, whereas establishment 2, which has no row, gives 0.
        cfg.SetCodigoEstab(1);
        cfg.SetCodigoEstab(0);
        EXPECT_EQ(grupo(), 8);
        cfg.SetCodigoEstab(2);
        EXPECT_EQ(grupo(), 0);
    }
}

TEST_F(Importacao, TheAccountOfAnItemComesFromTheFirstLinkThatKnowsOne)
{
    Incluir("CFOP", {{"CODIGOCFOP", 1102}, {"CONTACTBEFD", "cfop"}});
    CriarProduto(10, "2204", {{"CONTACTBEFDREC", "receita"}});
    TnEFDObterContaCtbConfigProduto produto;
    produto.SetSucessor(std::make_unique<TnEFDObterContaCtbConfigCFOP>());
    // The product has an account of revenue but none of expenses: the exit gets its own, the entry
    // goes on to the CFOP.
    EXPECT_EQ(produto.ObterContaCtb({1, 1, 0, 1102, 10, 0, tmSaida}), "receita");
    EXPECT_EQ(produto.ObterContaCtb({1, 1, 0, 1102, 10, 0, tmEntrada}), "cfop");
    // Neither product 11 nor CFOP 5102 exists, so the chain ends empty.
    EXPECT_EQ(produto.ObterContaCtb({1, 1, 0, 5102, 11, 0, tmSaida}), "");

    for (const int conta : {1, 2, 3})
        Incluir("PLANOESPEC", {{"CONTACTB", conta}, {"CLASSIFCONTA", conta}});
    int chave = 0;
    // Account 1 gets 100 at once and account 2 gets 60 twice, so account 2 leads with 120. The
    // origin with 7 is the entry's, the one with 9 that of its withheld taxes.
    for (const auto &[origem, debito, valor] :
         {std::tuple{"ME0000000007", 1, 100}, {"ME0000000007", 2, 60}, {"ME0000000007", 2, 60}, {"RE0000000009", 3, 5}})
        Incluir("LCTOCTB",
                {{"CHAVELCTOCTB", ++chave},
                 {"CHAVEORIGEM", origem},
                 {"CONTACTBDEB", debito},
                 {"VALORLCTOCTB", valor},
                 {"DATALCTOCTB", Dia("01/01/2020")},
                 {"DATAHORALCTOCTB", Dia("01/01/2020")}});
    Incluir("LCTOFISENT", {{"CHAVELCTOFISENT", 7}});
    Incluir("LCTOFISENTRETIDO", {{"CHAVELCTOFISENTRETIDO", 9}, {"CHAVELCTOFISENT", 7}});
    TnEFDObterContaCtbIntegracaoContabil contabil;
    contabil.SetSucessor(std::make_unique<TnEFDObterContaCtbConfigCFOP>());
    EXPECT_EQ(contabil.ObterContaCtb({1, 1, 7, 1102, 0, 1, tmEntrada}), "2");
    // Form 0 skips the entry's postings and the CFOP answers. CFOP 1933 has no account, so the
    // next case reaches the withheld taxes.
    EXPECT_EQ(contabil.ObterContaCtb({1, 1, 7, 1102, 0, 0, tmEntrada}), "cfop");
    EXPECT_EQ(contabil.ObterContaCtb({1, 1, 7, 1933, 0, 0, tmEntrada}), "3");
    EXPECT_EQ(contabil.ObterContaCtb({1, 1, 7, 5102, 0, 1, tmSaida}), "");
}

TEST_F(Importacao, TheSPEDRelationOfAPersonNeedsTheSameRates)
{
    Incluir("RELACPISCOFINSTABSPED", {{"CODIGOCFOP", 1102}, {"CSTPISCOFINS", 50}, {"CODIGOTABSPED", "4.3.07.01"}});
    // The CST tells the persons apart: 44 + 7 = 51 and 44 + 9 = 53.
    for (const int pessoa : {7, 9})
        Incluir("RELACPISCOFINSTABSPEDDET",
                {{"CODIGOCFOP", 1102}, {"CODIGOPESSOA", pessoa}, {"ALIQPIS", 1.65}, {"ALIQCOFINS", 7.6}, {"CSTPISCOFINS", 44 + pessoa}});
    auto &relacao = nUtilRelacPisCofinsTabSPED_U::ControleRelacPisCofinsTabSPED();
    // Person 8 and the rate 0.65 have no row of their own and fall back to the CFOP's 50. Another
    // establishment or CFOP finds nothing, and its 0 also shows that the previous find was
    // cleared.
    for (const auto &[estab, cfop, pessoa, pis, cst] : {std::tuple{1, 1102, 7, 1.65, 51},
                                                        {1, 1102, 9, 1.65, 53},
                                                        {2, 1102, 7, 1.65, 0},
                                                        {1, 1102, 8, 1.65, 50},
                                                        {1, 1101, 7, 1.65, 0},
                                                        {1, 1102, 7, 0.65, 50}}) {
        EXPECT_EQ(Do(relacao, estab).CarregarConfig(cfop, pessoa, pis, 7.6), cst != 0);
        EXPECT_EQ(relacao.CodigoCST(), cst);
    }
    EXPECT_EQ(relacao.CodigoTabSPED(), "4.3.07.01");
}

TEST_F(Importacao, SpecialRulesFollowTheDay)
{
    CriarProduto(10, "2204.10.10");
    const auto regra = [](const char *lado, int cfop, int seq, const char *data, int cst, TnValores mais = {}) {
        mais.insert(mais.end(),
                    {{"CODIGOPRODUTO", 10}, {"CODIGOCFOP", cfop}, {"SEQ", seq}, {"DATAVIGENCIA", Dia(data)}, {"CODIGOCST", cst}});
        Incluir(QString("AUDITORREGRAPISCOFINS") + lado, mais);
    };
    // Sequence 1 is for everybody and changes from 50 to 70 on 16/03. Sequence 2 is for person 5
    // and ends on 29/02.
    regra("ENT", 1102, 1, "01/01/2020", 50);
    regra("ENT", 1102, 1, "16/03/2020", 70);
    regra("ENT", 1102, 2, "01/01/2020", 73, {{"CODIGOPESSOA", 5}, {"DATAFIM", Dia("29/02/2020")}});
    regra("SAI", 5102, 1, "01/01/2020", 1, {{"TIPODEBITO", "4.3.05.01"}});
    auto &regras = nUtilQuarvelRegrasEspeciaisPISCOFINS_U::ControleRegrasEspeciaisPISCOFINS();
    regras.CodigoProduto = 10;
    // Person 5 gets 73 while sequence 2 runs, then the general rule: 50 on the 15th of March and
    // 70 on the 20th. Person 6 gets the general rule from the start.
    for (const auto &[estab, data, cfop, pessoa, cst] : {std::tuple{1, "10/02/2020", 1102, 5, 73},
                                                         {1, "11/02/2020", 1102, 6, 50},
                                                         {1, "20/03/2020", 1102, 5, 70},
                                                         {1, "15/03/2020", 1102, 5, 50},
                                                         {2, "10/03/2020", 1102, 5, 0},
                                                         {1, "10/12/2019", 1102, 5, 0},
                                                         {1, "10/03/2020", 5102, 5, 1}}) {
        Do(regras, estab).DataVigencia = Dia(data);
        regras.CodigoCFOP = cfop;
        regras.CodigoPessoa = pessoa;
        EXPECT_EQ(regras.DadosRegrasEspeciais().CODIGOCST, cst) << data;
        EXPECT_EQ(regras.DadosRegrasEspeciais().PossuirRegra, cst != 0);
    }
    Executar("delete from AUDITORREGRAPISCOFINSSAI");
    regras.DataVigencia = Dia("31/03/2020");
    // The table is empty by now, but a new date doesn't cause a read, so the rule comes from
    // memory. The expected text is the debit code followed directly by the NCM.
    EXPECT_EQ(regras.DadosRegrasEspeciais().TIPODEBITO + regras.DadosRegrasEspeciais().CODIGONCM, "4.3.05.012204.10.10");
    regras.LimparDadosCache();
    EXPECT_FALSE(regras.DadosRegrasEspeciais().PossuirRegra);
}
