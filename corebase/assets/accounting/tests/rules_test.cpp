/*
 * Checks the accounting rules for assets against a test database: which lines of the posting
 * tables are loaded and in what order, how tables are copied, which formulas a book accepts, and
 * how entries and the lookup controls behave. A test writes its rows through the fixture, calls
 * the unit and compares the outcome, often folded into one text. Several tests are about
 * remembered answers, so the order of insert, lookup and refresh in them is part of what they
 * check.
 */
#include "nBensDeTeste.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nDateUtil.h"
#include "nPatContabilizacao.h"
#include "nPatDMControles_U.h"
#include "nPatTabelaCtb.h"
#include "nPatValidadorRegraContabil_U.h"
#include "nPrograma.h"

using namespace nPatContabilizacao;
using namespace nPatDMControles_U;
using namespace nPatTabelaCtb;
using namespace nPatTabelaCtb::TnPatRepositorioTabelaCtb;

namespace {

struct AssetRules : Bens {
    // Several calls can build up one table, because its header row goes in with the first of them.
    // The accounts are registered before the line that refers to them.
    static void Regra(int tabela, int seq, const char *tipo, int lado, int conta, const char *formula)
    {
        if (!PegarTemRegistro("PATTABELACTB", "CONTACTB = ?", {tabela}))
            Linha("PATTABELACTB", "CONTACTB", {tabela});
        Cadastrar("PLANOESPEC", {tabela, conta});
        Linha("PATTABELACTBLCTO", "CONTACTB, SEQ, TIPOLANCAMENTO, NATUREZA, CONTACTBLCTO, REGRAVALORLCTOCTB",
              {tabela, seq, tipo, lado, conta, formula});
    }
    /// "table:line line …"
    static QString Texto(const TnTabelas &tabelas)
    {
        QStringList partes;
        for (const auto &tabela : tabelas) {
            QStringList linhas;
            for (const auto &linha : tabela.Lancamentos)
                linhas << QString::number(linha.Seq);
            // A table without lines still gives its number and the colon, as in "102:", while an
            // empty list of tables gives an empty text.
            partes << QString::number(tabela.ContaCtb) + ':' + linhas.join(' ');
        }
        return partes.join('|');
    }
};

TEST_F(AssetRules, TablesAreLoadedInTheOrderOfPairingAndFiltered)
{
    Regra(100, 1, "LS", 1, 300, "VlrEncSoc");
    Regra(100, 2, "LF", 1, 300, "VlrEnc");
    Regra(100, 3, "LF", -1, 110, "VlrEnc");
    // Blanks and case differ from "VlrEnc" on purpose: the filter by formula below must still find
    // this line, but not the next one, where the name is just a part of the formula.
    Regra(101, 1, "LF", 1, 300, " vlrenc ");
    Regra(101, 2, "LF", 1, 300, "VlrEnc * 2");
    Linha("PATTABELACTB", "CONTACTB", {102});
    // With no filter on lines, table 102 is kept although it has none.
    EXPECT_EQ(Texto(TabelasCtb(1)), "100:3 2 1|101:1 2|102:");
    EXPECT_EQ(Texto(TabelasCtb(1, "101..102")), "101:1 2|102:");
    EXPECT_EQ(Texto(TabelasCtb(2)), "");
    EXPECT_EQ(Texto(TabelasCtb(1, "", "", tltTodos, 1, {"VlrEnc", "VlrEncSoc", "x'y"})), "100:2 1|101:1");
    // The first list takes 100 and 101 and the second takes 101 out again; of table 100 the fiscal
    // line on side 1 remains.
    EXPECT_EQ(Texto(TabelasCtb(1, "100;101", "101", tltFiscal, 1, {})), "100:2");
    EXPECT_EQ(Texto(TabelasCtb(1, "", "", tltSocietario, 1, {})), "100:1");
    // No line has side 0, so no table is left.
    EXPECT_EQ(Texto(TabelasCtb(1, "", "", tltTodos, 0, {})), "");
    // A table that does not exist comes back with account 0 and without lines.
    EXPECT_EQ(Texto({TabelaCtb(1, 101), TabelaCtb(1, 9)}), "101:1 2|0:");
}

TEST_F(AssetRules, ACopyReplacesTheLinesOfAnotherTableOnly)
{
    Executar("update or insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) values (1, 101, '1')");
    Regra(100, 1, "LF", -1, 100, "VlrVenda");
    Regra(100, 2, "LF", 1, 300, "VlrVenda");
    Regra(101, 7, "LF", 1, 300, "VlrEnc");
    DuplicarLancamentosTabela(1, 100, 101);
    // Copying a table onto itself must leave its lines in place.
    DuplicarLancamentosTabela(1, 100, 100);
    // A source without lines and a target that cannot be written are refused with different
    // messages.
    EXPECT_TRUE(Recusa([] { DuplicarLancamentosTabela(1, 9, 100); }).startsWith("Duplicação cancelada"));
    EXPECT_TRUE(Recusa([] { DuplicarLancamentosTabela(1, 100, 9); }).startsWith("Erro ao duplicar configurações: "));
    EXPECT_EQ(Linhas("select CONTACTB, SEQ, CONTACTBLCTO from PATTABELACTBLCTO order by 1, 2"),
              "100,1,100; 100,2,300; 101,1,101; 101,2,300");
}

TEST_F(AssetRules, ABookIsNotMadeOfTheOtherOnesValuesAlone)
{
    const auto validador = nPatValidadorRegraContabil_U::TFactoryValidador::NovoValidadorRegraCTBPat();
    // The third item is the third word of the refusal, which names the book; it is empty where the
    // formula passes. A formula is refused when the values it names belong solely to the other
    // book, so "VlrBem-VlrSocBem" passes in both, and "100 + Outro", which names no such value,
    // passes too. Case, line breaks and brackets make no difference, and type LN accepts a value
    // that LF refuses.
    for (const auto &[formula, tipo, recusada] : {std::tuple{"VlrEnc", "LF", ""},
                                                  {"vlrenc*2", "LS", "societária"},
                                                  {"(VlrEncSoc)", "LF", "fiscal"},
                                                  {"VlrJusBem", "LF", "fiscal"},
                                                  {"VlrEncSoc", "LN", ""},
                                                  {"VlrBem-VlrSocBem", "LF", ""},
                                                  {"VlrBem-VlrSocBem", "LS", ""},
                                                  {"MAX(VlrEncSoc,0)", "LF", "fiscal"},
                                                  {"MAX(0,VlrBem)-VlrSocBem", "LF", ""},
                                                  {"VlrEnc\n*2", "LS", "societária"},
                                                  {"100 + Outro", "LS", ""}})
        EXPECT_EQ(Recusa([&] { validador.ValidarFormula(formula, tipo); }).section(' ', 2, 2), recusada) << formula << tipo;
}

TEST_F(AssetRules, OnlyTheEnterpriseProductHasAdditionalValues)
{
    InsertRegistro("VALORADICIONAL", "CODIGOVALORADICIONAL, DESCRICAO", {4, "Frete"});
    // The product is shared state, so the old one is kept here and put back at the end for the
    // tests that follow.
    const int produto = std::exchange(Programa().Produto, 2);
    EXPECT_EQ(nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo().cdsVarPat.FieldCount(), 43);
    Programa().Produto = 0;
    // The number in the field's name is the code of the additional value inserted above, and its
    // description goes into the label.
    EXPECT_EQ(nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo().cdsVarPat["DocAdic4"].DisplayLabel, "Documento de Compra - Frete (DocAdic4)");
    Programa().Produto = produto;
}

TEST_F(AssetRules, EntriesKeepTheirAssets)
{
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, DESCRCONTA", {100, "1", "Máquinas"});
    TnPatLancamento um, outro;
    // In binary, 1.1 * 3 is slightly more than 3.3. The keys must agree all the same, or equal
    // entries would not be brought together.
    um.Valor = 1.1 * 3;
    outro.Valor = 3.3;
    EXPECT_EQ(um.GetChaveLcto(), outro.GetChaveLcto());
    // Assets 1 and 2 go to the first entry, 3 and 4 to the second. The keys differ from then on,
    // since the related assets count in them.
    for (const int bem : {1, 2, 3, 4})
        (bem < 3 ? um : outro).AddBenRelac({.CodigoBem = bem, .TabelaCtb = 100});
    EXPECT_NE(um.GetChaveLcto(), outro.GetChaveLcto());
    // The assets are taken from the end of the other entry, so 4 arrives before 3 and the other
    // entry is left with none.
    um.TransferirRelac(outro);
    EXPECT_EQ(std::tuple(um.GetBenRelac(2).CodigoBem, um.GetBenRelac(3).CodigoBem, outro.BensRelacCount()), std::tuple(4, 3, 0));

    um.CodigoEmpresa = 1;
    um.DataLcto = Dia;
    // The upper-case key is replaced by 1, while the lower-case one stays as typed, and so does
    // [DESCRBEM] here. The description is that of account 100, which the entry knows through its
    // assets.
    um.ComplHistCtb = "[data] [compet] [DescrContaCtb] [CHAVELANCAMENTO] [chavelancamento] [DESCRBEM]";
    TnPatComplementoHistoricoCtb().GerComplementoHistorico(um);
    EXPECT_EQ(um.ComplHistCtb, "10/03/2024 03/2024 Máquinas 1 [chavelancamento] [DESCRBEM]");
    // This entry has no company or date, and its assets have been moved away, so no history can be
    // made for it.
    EXPECT_ANY_THROW(TnPatComplementoHistoricoCtb().GerComplementoHistorico(outro));
}

TEST_F(AssetRules, EstablishmentsShareOneApportionment)
{
    EXPECT_EQ(ControleEstab().AsString(1, 1, "UsaContabilidade"), "0");
    Linha("CFGEMPRESACTB", "DATAINICIALEXERC, UTILCENTROCUSTO, INICIOUTILCENTROCUSTO", {Inicio, "1", Dia});
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA", {300, "3"});
    Linha("CENTROCUSTO", "CODIGOCENTROCUSTO", {5});
    Linha("RATCENTROCUSTO", "CONTACTB, CODIGOCENTROCUSTO, PERCRATEIO", {300, 5, 100});
    // The control was already read before the rows went in, so it has to load them again.
    ControleEstab().Refresh();
    for (const int estab : {1, 2})
        for (const auto &[opcao, data] :
             {std::pair{"DataInicialExerc", Compra}, {"DataInicialExercCtb", Inicio}, {"DataInicialCentroCusto", Dia}})
            EXPECT_EQ(ControleContabil().GetControleEstabProp()->AsDateTime(1, estab, opcao), data) << opcao;
    // Two establishments were asked about, yet the apportionment of the company is held once.
    EXPECT_EQ(ControleEstab().cdsRateio.RecordCount(), 1);
    EXPECT_FALSE(ControleEstab().ProcurarEstab(2, 1));
}

TEST_F(AssetRules, AssessedPeriodsAreRememberedUntilCleared)
{
    TnPatDMControleApuracao &apuracao = ControleApuracao();
    EXPECT_FALSE(apuracao.ProcurarApuracao(1, Dia, true));
    apuracao.InserirPeriodoApuradoBD(1, Inicio, Fim);
    // The period is stored by now, but this day was looked up before, and the remembered answer
    // stands.
    EXPECT_FALSE(apuracao.ProcurarApuracao(1, Dia, true));
    // With true the question is whether the day lies in the period, both ends included; with
    // false, whether it lies before it. The day after the end gives no to both.
    for (const auto &[dia, dentro, antes] :
         {std::tuple{Inicio - 1, false, true}, {Inicio, true, false}, {Fim, true, false}, {Fim + 1, false, false}})
        EXPECT_EQ(std::pair(apuracao.ProcurarApuracao(1, dia, true), apuracao.ProcurarApuracao(1, dia, false)), std::pair(dentro, antes));
    EXPECT_TRUE(apuracao.TemAlgumaApuracao(1, Inicio, Dia));
    EXPECT_FALSE(apuracao.TemApuracaoIntervalo(1, Dia, Fim));

    const auto linha = ExecutarSQL("select CODIGOEMPRESA, DATAINICIAL from PERIODOAPURADOPAT");
    linha->Edit();
    (*linha)["DATAINICIAL"] = Fim + 1;
    // The new date is outside the period, but the old one, its first day, is inside, and that is
    // enough to refuse the change.
    EXPECT_FALSE(apuracao.ValidarDataApuracao(*linha, "DATAINICIAL", true));
    EXPECT_EQ(apuracao.LimparApuracaoBD(1, Compra, Fim, nprMensal), 1);
    // The same unposted edit passes once the period is gone, so clearing has also dropped the
    // remembered answers.
    EXPECT_TRUE(apuracao.ValidarDataApuracao(*linha, "DATAINICIAL", true));
}

TEST_F(AssetRules, AMissingAccountStaysMissing)
{
    TnPatDMControleContaCtb &contas = ControleContaCtb();
    EXPECT_FALSE(contas.ProcurarContaCtb(1, 100));
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, CONTAIMOB, TAXAENCARGO", {100, "1", 2, "1", 12.5});
    // The failed lookup is remembered, so the new row stays unseen until the account is read again
    // on request. A missing account answers false for its flags.
    EXPECT_FALSE(contas.ProcurarContaCtb(1, 100) || contas.AsBoolean(1, 100, "ContaImob"));
    contas.AtualizarContaCtb(1, 100);
    EXPECT_EQ(contas.AsFloat(1, 100, "TaxaEncargo"), 12.5);
    EXPECT_TRUE(contas.AsBoolean(1, 100, "ContaImob"));
}

TEST_F(AssetRules, OldTablesAreReadOnRequest)
{
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA", {100, "1"});
    // 70000 does not fit in 16 bits, so a narrower field on the way would show.
    Linha("TABELACTBPAT", "CONTACTB, CODIGOESTAB, CODIGOHISTCTBCREDITOPIS, COMPLHISTCTBTRANSFENC", {100, 2, 70000, "Saída"});
    TnPatDMControleContabil &tabelas = ControleContabil();
    // With false as the last argument a table is looked for among those already read, and nothing
    // has been read yet. Establishment 1 has no row, so reading does not help there.
    EXPECT_FALSE(tabelas.ProcurarTabelaCtb(1, 100, 2, false) || tabelas.ProcurarTabelaCtb(1, 100, 1));
    ASSERT_TRUE(tabelas.ProcurarTabelaCtb(1, 100, 2) && tabelas.ProcurarTabelaCtb(1, 100, 2, false));
    EXPECT_EQ(tabelas.PegarTabelaCtbFromCDS(tabelas.cdsTabCtbPat).CODIGOHISTCTBCREDITOPIS, 70000);
    EXPECT_EQ(tabelas.CarregarTabelas(1, 2).at(100).COMPLHISTCTBTRANSFENC, "Saída");
    // Refreshing forgets what was read, and the lookup that does not read fails again.
    tabelas.Refresh();
    EXPECT_FALSE(tabelas.ProcurarTabelaCtb(1, 100, 2, false));
}

TEST_F(AssetRules, ActionsFollowTheActiveModules)
{
    RegistrarControlesPat();
    for (const auto &[modulos, quantas] : {std::pair{TnPerModulos{npmnCtb}, 2u}, {{npmnFis}, 3u}, {{npmnPAT, npmnFis}, 5u}}) {
        // A new list for each set of modules keeps the counts from adding up: 3 actions for
        // npmnFis alone, 5 together with npmnPAT.
        TnActionList acoes;
        CriarActions(acoes, {}, modulos);
        EXPECT_EQ(acoes.Itens().size(), quantas);
    }
}

}
