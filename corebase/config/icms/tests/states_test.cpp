/*
 * Tests the option classes of the states against rows that each test inserts itself. Optar writes
 * an entry or an exit, Em points a cache at a date and an establishment, and the getters or
 * Aceitas then show what the class makes of it. Several tests depend on the order of their lines,
 * because the caches keep what they have read and some checks use the result of the last question.
 */
#include "nOpcoesDeTeste.h"
#include "nUtilICMSAL_U.h"
#include "nUtilICMSAP_U.h"
#include "nUtilICMSBA_U.h"
#include "nUtilICMSES_U.h"
#include "nUtilICMSMG_U.h"
#include "nUtilICMSPA_U.h"
#include "nUtilICMSPR_U.h"
#include "nUtilICMSRO_U.h"
#include "nUtilICMSRS_U.h"
#include "nUtilICMSSC_U.h"
#include "nUtilRelacAnexoRS_U.h"

using namespace nUtilICMS_U;

namespace {

class ICMS : public OpcoesDeTeste {
protected:
    // Sets the date and establishment but asks nothing yet, so a check that relies on the last
    // question still sees the former option.
    template <class Cache> static Cache &Em(Cache &icms, const char *data, int64_t estab = 1)
    {
        icms.DataReferencia() = Dia(data);
        return Do(icms, estab);
    }
    /// Those of the operations that it accepts.
    static std::vector<int64_t> Aceitas(TnUtilICMSOperacoes &icms, std::vector<int64_t> operacoes)
    {
        std::erase_if(operacoes, [&](int64_t operacao) {
            // The check takes its operation from the object, so the last code tried stays set
            // there after the call.
            icms.CodigoOperacaoFis = operacao;
            return !icms.ValidarCodigoOperacaoFis();
        });
        return operacoes;
    }
};
using Codigos = std::vector<int64_t>;

}

// Each state gets an entry on 01/01/2020 and an exit on 01/03/2021, and is asked on both sides of
// each date.
TEST_F(ICMS, EveryStateReadsItsTableAndTheyDifferOnTheDayOfTheExit)
{
    QStringList aindaOptam;
    for (const TnEstadoICMS &estado : EstadosICMS()) {
        SCOPED_TRACE(estado.Sigla);
        // The table name is in upper case while the name of the state may not be, as with Outros.
        const QString regime = "ICMS" + QString(estado.Sigla).toUpper();
        Optar(regime, "01/01/2020", 1);
        Optar(regime, "01/03/2021", 0);
        TnUtilICMS &icms = estado.Controle();
        EXPECT_FALSE(Em(icms, "31/12/2019").EhOptante());
        EXPECT_TRUE(Em(icms, "01/01/2020").EhOptante());
        // The option belongs to establishment 1; another one of the same company stays out.
        EXPECT_FALSE(Em(icms, "01/01/2020", 2).EhOptante());
        EXPECT_TRUE(Em(icms, "28/02/2021").EhOptante());
        EXPECT_FALSE(Em(icms, "02/03/2021").EhOptante());
        // The day of the exit is the one day on which the states differ, so it is collected
        // instead of expected.
        if (Em(icms, "01/03/2021").EhOptante())
            aindaOptam << estado.Sigla;
    }
    // The names come in the order of EstadosICMS. A state that changes to or from the DataFinal
    // base changes this list.
    EXPECT_EQ(aindaOptam.join(' '), "AL AP CE DF PA PE PR RN RS SC Outros");
}

TEST_F(ICMS, WhoDoesNotOptInGetsTheDefaultsOfTheState)
{
    Optar("ICMSRO", "01/01/2020", 1, {{"REGIMEAPURACAO", 7}, {"REGIMERECOLHIMENTO", "05"}, {"CODIGOIMPOSTODIFA", 33}});
    // An exit with values of its own, to show that they are not used.
    Optar("ICMSRO", "01/01/2021", 0, {{"REGIMEAPURACAO", 8}, {"CODIGOIMPOSTODIFA", 44}});
    const auto ro = [](const char *data, int64_t estab) {
        auto &icms = Em(nUtilICMSRO_U::ControleICMSRO(), data, estab);
        return QString("%1 %2 %3 %4")
            .arg(icms.RegimeApuracao())
            .arg(icms.RegimeRecolhimento())
            .arg(icms.CodigoImpostoDIFA())
            .arg(icms.PeriodoApuICMSRO());
    };
    // PERIODOAPUICMSRO is not in the row and gives 0, not the default 3: defaults stand in for a
    // missing option, not for an unset column.
    EXPECT_EQ(ro("01/06/2020", 1), "7 05 33 0");
    // Establishment 2 has no option and gets the defaults 2, 01 and 3; the tax code has none and
    // gives 0.
    EXPECT_EQ(ro("01/06/2020", 2), "2 01 0 3");
    // Going back to establishment 1 brings its values again, so the defaults do not stick.
    EXPECT_EQ(ro("01/06/2020", 1), "7 05 33 0");
    // After the exit the defaults answer, not the 8 and 44 of that row.
    EXPECT_EQ(ro("01/06/2021", 1), "2 01 0 3");

    // The constructor with arguments takes company, establishment and date, so no Em is needed.
    nUtilICMSAP_U::TnUtilICMSAP ap(1, 1, Dia("01/01/2020"));
    EXPECT_EQ(ap.InscrCentralizada(), 2);
    EXPECT_TRUE(ap.DataOpcaoValida().Vazia());

    Optar("ICMSES", "01/01/2020", 1, {{"CODIGOIMPOSTOFUNDAP", 9}, {"REGRAQTDEFUNC", "x"}});
    auto &es = nUtilICMSES_U::ControleICMSES();
    EXPECT_EQ(Em(es, "01/06/2020").CODIGOIMPOSTOFUNDAP(), 9);
    // Nothing of establishment 1 remains: its 9 gives way to 0 here, and its x to an empty text
    // below.
    EXPECT_EQ(Em(es, "01/06/2020", 2).CODIGOIMPOSTOFUNDAP(), 0);
    EXPECT_EQ(es.REGRAQTDEFUNC(), "");
}

// Rows are inserted and deleted behind the back of both caches, to show when each of them notices.
TEST_F(ICMS, RowsAreReadAgainOnlyWhenAsked)
{
    auto &mg = nUtilICMSMG_U::ControleICMSMG();
    auto &pr = nUtilICMSPR_U::ControleICMSPR();
    // Both are asked before there is a row, so each has already read a no.
    EXPECT_FALSE(Em(mg, "01/06/2020").EhOptanteICMSMG());
    EXPECT_FALSE(Em(pr, "01/06/2020").EhOptanteICMSPR());
    Optar("ICMSMG", "01/01/2020", 1, {{"UTILIZADESCONTO", "S"}, {"ESCRITCENTRALIZADA", "1"}});
    Optar("ICMSPR", "01/01/2020", 1);
    // PR finds the new row with the same date and establishment as before.
    EXPECT_TRUE(pr.EhOptanteICMSPR());
    // MG keeps its empty result even for another date, until LimparChave below.
    EXPECT_FALSE(Em(mg, "01/07/2020").EhOptanteICMSMG());
    mg.LimparChave();
    // The getter loads by itself after the key is cleared; EhOptante need not be asked first.
    EXPECT_TRUE(mg.EscritCentralizada());
    EXPECT_FALSE(mg.UtilizaDesconto());

    Executar("delete from OPCAOICMSPR");
    // A yes is kept in PR: the row is gone and the date is new, yet the old option still answers.
    EXPECT_TRUE(Em(pr, "01/07/2020").EhOptanteICMSPR());
    pr.LimparChaveOld();
    EXPECT_FALSE(pr.EhOptanteICMSPR());
}

// CodigoImpostoFCP is declared with Avalia false, so it only shows what the last question left and
// never loads by itself.
TEST_F(ICMS, AfterAFailedLoadNothingAnswersFromTheLastEstablishment)
{
    Optar("ICMSRS", "01/01/2020", 1, {{"CODIGOIMPOSTOFCP", 5}});
    auto &rs = Em(nUtilICMSRS_U::ControleICMSRS(), "01/06/2020");
    // The option exists but nobody has asked yet, hence 0; the 5 appears after EhOptanteICMSRS.
    EXPECT_EQ(rs.CodigoImpostoFCP(), 0);
    EXPECT_TRUE(rs.EhOptanteICMSRS());
    EXPECT_EQ(rs.CodigoImpostoFCP(), 5);
    // The load for this establishment throws, and the 5 of establishment 1 must not survive it.
    EXPECT_THROW(Do(rs, INT64_MAX).EhOptanteICMSRS(), Exception);
    EXPECT_EQ(rs.CodigoImpostoFCP(), 0);
    // The cache still works after the failure, for another establishment and for the first one
    // again.
    EXPECT_FALSE(Do(rs, 2).EhOptanteICMSRS());
    EXPECT_TRUE(Do(rs).EhOptanteICMSRS());
}

TEST_F(ICMS, OperationsOfParanaAlagoasAndPara)
{
    Optar("ICMSPR", "01/01/2020", 1, {{"REGIMEAPURACAO", 1}});
    Optar("ICMSPR", "01/01/2021", 1, {{"REGIMEAPURACAO", 2}});
    auto &pr = nUtilICMSPR_U::ControleICMSPR();
    // 1629 and 1727 lie just outside the range 1630 to 1726 of PR.
    const Codigos operacoes{1629, 1690, 1700, 1721, 1727};
    // Before the first entry the regime is 0 and even codes inside the range are refused.
    EXPECT_EQ(Aceitas(Em(pr, "01/06/2019"), operacoes), Codigos{});
    // Regime 1 leaves out the codes of ICMSPR2006_Q10_Lst, here 1690 and 1721. The braces hold one
    // element with the value 1700, not 1700 elements.
    EXPECT_EQ(Aceitas(Em(pr, "01/06/2020"), operacoes), Codigos{1700});
    // The outer parentheses keep the commas of the braces from splitting the arguments of the
    // macro.
    EXPECT_EQ(Aceitas(Em(pr, "01/06/2021"), operacoes), (Codigos{1690, 1700, 1721}));
    // AL and PA are asked with no option inserted, since their answer does not depend on one. The
    // codes sit on and beside the edges of the ranges.
    EXPECT_EQ(Aceitas(nUtilICMSAL_U::ControleICMSAL(), {5520, 5521, 5780, 5781, 5794, 5795, 5905, 5906}),
              (Codigos{5521, 5780, 5795, 5905}));
    EXPECT_EQ(Aceitas(nUtilICMSPA_U::ControleICMSPA(), {4099, 4100, 4494, 4495}), (Codigos{4100, 4494}));
}

TEST_F(ICMS, SantaCatarinaChecksOperationsByTheRegimeOfTheLastQuestion)
{
    Optar("ICMSSC", "01/01/2020", 1, {{"REGIMEAPURACAO", 1}, {"APURARDRCST", 1}});
    Optar("ICMSSC", "01/01/2021", 1, {{"REGIMEAPURACAO", 2}, {"APURARDRCST", 2}});
    Optar("ICMSSC", "01/01/2022", 1, {{"REGIMEAPURACAO", 11}});
    Optar("ICMSSC", "01/01/2023", 0, {{"REGIMEAPURACAO", 2}, {"APURARDRCST", 2}});
    auto &sc = nUtilICMSSC_U::ControleICMSSC();
    const Codigos operacoes{580, 775, 990, 991, 1000, 15500, 57000, 57320};
    // No question has loaded an option yet, so the regime is 0 and only codes that do not need one
    // pass.
    EXPECT_EQ(Aceitas(Em(sc, "01/06/2020"), operacoes), (Codigos{990, 15500}));
    EXPECT_TRUE(sc.ApurarDRCST() && !sc.ApurarDRCSTConsolidado());
    // The date is already in 2021 but the regime is still 1 from the question above: 991 passes
    // and 580 does not.
    EXPECT_EQ(Aceitas(Em(sc, "01/06/2021"), operacoes), (Codigos{775, 990, 991, 15500}));
    EXPECT_TRUE(sc.ApurarDRCST() && sc.ApurarDRCSTConsolidado());
    // ApurarDRCST has loaded the option of 2021, so the same codes now go by regime 2.
    EXPECT_EQ(Aceitas(sc, operacoes), (Codigos{580, 775, 990, 15500, 57000}));
    // Aceitas left 57320 as the operation. The table has it for regime 2, though the full check
    // just refused it.
    EXPECT_TRUE(sc.ValidarOperacaoFisRegimeApuracaoDIME2006());
    EXPECT_TRUE(Em(sc, "01/06/2022").EhReferenciaAgosto2013());
    // EhReferenciaAgosto2013 has loaded regime 11, which shares the ranges of 10; 57000 is for
    // regime 2 alone and drops out.
    EXPECT_EQ(Aceitas(sc, operacoes), (Codigos{580, 775, 990, 15500}));
    // The exit row holds a 2, but without an option FormaDRCST gives 0.
    EXPECT_FALSE(Em(sc, "01/06/2023").ApurarDRCST());
}

TEST_F(ICMS, RioGrandeDoSul)
{
    Optar("ICMSRS", "01/01/2020", 1, {{"REGIMEAPURACAO", 1}, {"TIPOESTABELECIMENTO", 2}, {"FORMALCTOANEXOV", "x"}, {"TIPOSUBTRIBUT", 2}});
    Optar("ICMSRS", "01/01/2021", 1, {{"REGIMEAPURACAO", 2}, {"TIPOESTABELECIMENTO", 2}});
    // Establishment 2 centralises and has one option, from 2020, while establishment 1 has a
    // second one from 2021.
    Optar("ICMSRS", "01/01/2020", 1, {{"CODIGOESTAB", 2}, {"REGIMEAPURACAO", 3}, {"TIPOESTABELECIMENTO", 3}});
    auto &rs = nUtilICMSRS_U::ControleICMSRS();
    const Codigos operacoes{1400, 1501, 11405, 11408, 73110, 74638};
    // The regime is not read yet; CodigoEstabCentralizador on the next line loads it through
    // TipoEstabelecimento.
    EXPECT_EQ(Aceitas(Em(rs, "15/03/2020"), operacoes), Codigos{});
    EXPECT_EQ(rs.CodigoEstabCentralizador(), 2);
    // The x stored in this numeric option reads as 0.
    EXPECT_EQ(rs.FormaLctoAnexoV(), 0);
    EXPECT_EQ(rs.TipoSubTribut(), nFisTipos::tstSubstituido);
    EXPECT_EQ(Aceitas(rs, operacoes), (Codigos{1400, 73110}));
    // The option of establishment 2 from 2020 still counts in 2021, because the latest date is
    // sought for each establishment on its own.
    EXPECT_EQ(Em(rs, "15/03/2021").CodigoEstabCentralizador(), 2);
    EXPECT_EQ(Aceitas(rs, operacoes), (Codigos{1501, 11408, 73110, 74638}));
    // The centralising establishment itself has type 3, so it gets 0. The question also loads
    // regime 3, which accepts every code below.
    EXPECT_EQ(Em(rs, "15/03/2021", 2).CodigoEstabCentralizador(), 0);
    EXPECT_EQ(Aceitas(rs, operacoes), operacoes);

    Incluir("LCTOFISSAI", {{"CHAVELCTOFISSAI", 1}});
    // Origin 1 on the last day of March must be found; origin 2 in April must not.
    for (const auto &[seq, data, origem] : {std::tuple{1, "31/03/2021", 1}, {2, "01/04/2021", 2}}) {
        Incluir("LCTOFISSAIPRODUTO", {{"CHAVELCTOFISSAI", 1}, {"SEQ", seq}});
        Incluir("LCTOFISSAIPRODUTOSPEDC185", {{"CHAVELCTOFISSAI", 1}, {"SEQ", seq}, {"DATALCTOFIS", Dia(data)}, {"ORIGEMDADO", origem}});
    }
    EXPECT_TRUE(Em(rs, "15/03/2021").EhImportacaoC185());
    EXPECT_FALSE(rs.EhImportacaoC180() || rs.EhImportacaoC181() || rs.EhImportacaoC186());
    // April has a record, but its origin is 2.
    EXPECT_FALSE(Em(rs, "15/04/2021").EhImportacaoC185());
}

TEST_F(ICMS, IncentivesOfBahiaAndEspiritoSanto)
{
    Optar("ICMSBA", "01/01/2020", 1, {{"CLASSEPERCICMSINCENTIVO", 5}, {"CODIGOPERCDESCANTEC", 26}});
    Optar("ICMSBA", "01/01/2021", 1, {{"CLASSEPERCICMSINCENTIVO", 10}, {"CODIGOPERCDESCANTEC", 7}});
    auto &ba = nUtilICMSBA_U::ControleICMSBA();
    // Class 5 gives 0.7 and code 26 gives 0.2; the class 10 and code 7 of 2021 both give 0.
    EXPECT_EQ(Em(ba, "01/06/2020").PercentualICMSIncentivoDesenvolve(), 0.7);
    EXPECT_EQ(ba.PercentualDescontoAntecipacao(), 0.2);
    EXPECT_EQ(Em(ba, "01/06/2021").PercentualICMSIncentivoDesenvolve() + ba.PercentualDescontoAntecipacao(), 0);

    for (const int operacao : {47125, 47126, 47135}) {
        Incluir("OPERACAOFIS", {{"CODIGOOPERACAOFIS", operacao}});
        Incluir("OUTRAOPERACAOICMSES",
                {{"DATALCTOFIS", Dia("05/01/2020")},
                 {"CODIGOOPERACAOFIS", operacao},
                 {"CODIGOIMPOSTODEBESP", 1},
                 {"VARIACAOIMPOSTODEBESP", 1},
                 {"VALOROUTRAOPERACAOFIS", 10}});
    }
    // Three operations of 10 each are in the period and the sum is 20, so one of them is not a
    // debit of these incentives.
    const auto debitos = ExecutarSQL(nUtilICMSES_U::TnUtilICMSES::SQLDebitosCOMPETE_INVEST(), {1, 1, Dia("01/01/2020"), Dia("31/01/2020")});
    EXPECT_EQ(debitos->FieldByName("VALOR").AsFloat(), 20);
}

TEST_F(ICMS, AnnexesGoByCFOPThenByNCMThenByTheTable)
{
    // The table with the higher code starts earlier, so choosing by code instead of by date would
    // show.
    Incluir("RELACANEXORS", {{"CODIGOTABELA", 2}, {"DATAINICIAL", Dia("01/01/2020")}, {"ANEXORSVA", 1}, {"ANEXORSVB", 2}});
    Incluir("RELACANEXORS", {{"CODIGOTABELA", 1}, {"DATAINICIAL", Dia("01/07/2020")}, {"ANEXORSVA", 3}, {"ANEXORSVB", 4}});
    // The CFOP and NCM rows hang on table 1 and count only once that table is in force, from
    // 01/07/2020.
    Incluir("RELACANEXORSCFOP", {{"CODIGOTABELA", 1}, {"CODIGOCFOP", 5405}, {"ANEXORSVA", 5}, {"ANEXORSVB", 6}});
    Incluir("RELACANEXORSNCM", {{"CODIGOTABELA", 1}, {"CODIGONCM", "2204"}, {"ANEXORSVA", 7}, {"ANEXORSVB", 8}});
    CriarProduto(10, "2204.10.10");
    CriarProduto(11, "2205.10.00");
    auto &anexos = nUtilRelacAnexoRS_U::ControleRelacAnexoRS();
    // The expected number joins both annexes, Va as tens and Vb as units: 56 is the CFOP row, 78
    // the NCM row, 34 table 1 and 12 table 2. With CFOP 5405 product 10 matches both kinds of row
    // and the CFOP wins. Product 10 has an NCM that begins with 2204, product 11 has not, and
    // product 99 does not exist, so the last two fall back to the table.
    for (const auto &[estab, data, cfop, produto, esperado] : {std::tuple{1, "31/12/2019", 5405, 10, 0},
                                                               {1, "30/06/2020", 5405, 10, 12},
                                                               {1, "01/07/2020", 5405, 10, 56},
                                                               {2, "01/07/2020", 5405, 10, 0},
                                                               {1, "01/07/2020", 5102, 10, 78},
                                                               {1, "01/07/2020", 5102, 11, 34},
                                                               {1, "01/07/2020", 5102, 99, 34}}) {
        const auto config = Do(anexos, estab).BuscarConfig(Dia(data), cfop, produto);
        EXPECT_EQ(config.AnexoVa * 10 + config.AnexoVb, esperado) << data << ' ' << cfop << ' ' << produto;
    }
    EXPECT_EQ(Do(anexos, 1, 2).BuscarConfig(Dia("01/07/2020"), 5405, "").AnexoVa, 0);
}
