/*
 * Checks the values that accounting formulas see once fiscal records have been loaded by key, by
 * CFOP and rate, by accounting table, by payment or by period. A test fills the tables through the
 * Livros fixture, calls a loader of ControleRegra() and evaluates formulas on what the loader left
 * there. That state is shared through the whole test, so an Espera speaks of the latest load and
 * has to follow it. The last test stands apart and counts the variables still offered for payroll
 * tax formulas.
 */
#include "nLivrosDeTeste.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nFisDMControleContabil_U.h"
#include "nFisDMControleRegra_U.h"
#include "nUtilContPatronal_U.h"

using namespace nFisDMControleRegra_U;

namespace {

class RuleVariables : public Livros {
protected:
    static void Espera(std::initializer_list<std::pair<const char *, double>> valores)
    {
        for (const auto &[formula, valor] : valores)
            EXPECT_DOUBLE_EQ(ControleRegra().ExecutarFormula(formula), valor) << formula;
    }
    /// Document 1 has ICMS on two CFOPs and a row of every other group on each; document 2 must never count.
    static void Completo(const QString &lado)
    {
        Executar("update or insert into TABELACTBFIS (CODIGOEMPRESA, CODIGOTABCTBFIS) values (1, 5)");
        for (const int chave : {1, 2}) {
            Documento(lado, chave);
            PorCFOP(lado, chave, 1102, 1, 100, 80, 14.4, 5);
            PorCFOP(lado, chave, 1403, 3, 50, 50, 2.5);
            // The factor is 1 on CFOP 1102 and 2 on 1403, so a sum tells which rows went in:
            // VALORSUBTRIBUT gives 3 for the first, 6 for the second and 9 for both.
            for (const auto &[cfop, valor] : {std::pair{1102, 1}, {1403, 2}}) {
                Filha(lado, "COMPL", chave, "CODIGOCFOP, ALIQIMPOSTO, BASECALCULOCOMPL, VALORCOMPL", {cfop, 18, 10 * valor, valor});
                Filha(lado, "SUBTRIBUT", chave, "SEQ, CODIGOCFOP, ALIQIMPOSTOCFOP, VALORSUBTRIBUT", {valor, cfop, 18, 3 * valor});
                Filha(lado, "PISCOFINS", chave, "SEQ, CODIGOCFOP, BASECALCULOPISCOFINS, VALORPIS", {valor, cfop, 20 * valor, 5 * valor});
            }
            if (lado == "ENT")
                Filha(lado, "ANEXORS", chave, "CODIGOANEXO, VALORDEBITOCREDITO", {1, 8});
            else
                Filha(lado, "RETIDO", chave, "VALORIRRF", {8});
        }
        Executar("update LCTOFIS" + lado + " set VALORIPI = 10, VLRFRETE = 4");
    }
    // What document 1 yields in full: vlrContabil is 100 + 50, vlrCompl 1 + 2, bsCOFINSOutros 20 +
    // 40 and vlrPISOutros 5 + 10. One formula adds vlrAnexo and vlrIRRFret because Completo gives
    // entries the former and exits the latter, 8 either way.
    static void EsperaTudo()
    {
        Espera({{"vlrContabil", 150},
                {"vlrContICMS", 150},
                {"bsICMS", 80},
                {"vlrICMS", 14.4},
                {"outICMS", 50},
                {"vlrContISS", 50},
                {"vlrISS", 2.5},
                {"vlrIPI", 10},
                {"vlrFrete", 4},
                {"vlrCompl", 3},
                {"vlrSubTribut", 9},
                {"bsCOFINSOutros", 60},
                {"vlrPISOutros", 15},
                {"vlrAnexo + vlrIRRFret", 8},
                {"vlrPedagio", 0}});
    }
};

TEST_F(RuleVariables, EntriesAndExitsBringEveryGroup)
{
    Completo("ENT");
    Completo("SAI");
    EXPECT_FALSE(ControleRegra().ProcurarLcto(1, "A", 1, false));
    // The first round reads the three origins; the second passes false and must find them still
    // held, with the same values.
    for (const bool jaLido : {false, true})
        for (const char *origem : {"A", "B", "D"}) {
            SCOPED_TRACE(origem);
            ASSERT_TRUE(ControleRegra().ProcurarLcto(1, origem, 1, !jaLido));
            EsperaTudo();
        }
    EXPECT_TRUE(ControleRegra().ProcurarLcto(1, "A", 99));
    Espera({{"vlrContabil", 0}});
    ControleRegra().CarregarLctoVlrContabil(1, "A", 1, 12);
    Espera({{"vlrContabil", 12}, {"vlrICMS", 0}});
    // Four rows for four pairs looked up: A, B and D with key 1, and A with 99. The refused
    // lookup, the second round and the load of 12 add none.
    EXPECT_EQ(ControleRegra().cdsLcto.RecordCount(), 4);
    AtualizarDM("TnFisDMControleRegra");
    EXPECT_TRUE(ControleRegra().cdsLcto.IsEmpty());
}

TEST_F(RuleVariables, CfopAndRateNarrowTheGroups)
{
    Completo("ENT");
    ControleRegra().CarregarLctoBDEntradaCompleto(1, 1, 0, 1102, 18);
    Espera({{"vlrContabil", 100}, {"vlrICMS", 14.4}, {"vlrIPI", 10}, {"vlrCompl", 1}, {"vlrSubTribut", 3}, {"vlrPISOutros", 5}});
    // No row has the rate 12. With false as the last argument, vlrContabil and vlrCompl go back to
    // the whole document, while vlrSubTribut still needs CFOP and rate and finds nothing, and
    // vlrPISOutros goes by CFOP alone.
    ControleRegra().CarregarLctoBDEntradaCompleto(1, 1, 0, 1102, 12, false);
    Espera({{"vlrContabil", 150}, {"vlrCompl", 3}, {"vlrSubTribut", 0}, {"vlrPISOutros", 5}});

    Executar("update LCTOFISENTCOMPL set VALORCOMPL = 7");
    ControleRegra().CarregarLctoBDEntradaCompleto(1, 1, 0, 1102, 18);
    Espera({{"vlrCompl", 7}});
}

TEST_F(RuleVariables, OnlyWhatTheTableNamesIsRead)
{
    Completo("ENT");
    Linha("TABELACTBFISLCTOCTB", "CODIGOTABCTBFIS, SEQ, REGRAVALORLCTOCTB", {5, 1, "vlrContabil - vlrSubTribut"});
    ControleRegra().CarregarLctoBDEntradaCompleto(1, 1, 5);
    // The rule names two variables. IPI, complement, PIS and annex stay at zero although document
    // 1 has them, and vlrContabil is 100, not the 150 that its CFOP rows add up to.
    Espera({{"vlrContabil", 100}, {"vlrSubTribut", 9}, {"vlrFrete", 4}, {"vlrIPI + vlrCompl + vlrPISOutros + vlrAnexo", 0}});
    Completo("SAI");
    Executar("update LCTOFISSAI set ACRESCIMOFINANCEIRO = 6");
    Executar("update LCTOFISENT set VALORFUNRURAL = 2");
    Executar("update LCTOFISSAIPISCOFINS set RECEITAPISCOFINS = 30");
    for (const auto &[saida, regra, valor] : {std::tuple{false, "vlrFunRural", 2},
                                              {false, "vlrCompl", 3},
                                              {false, "vlrAnexo", 8},
                                              {true, "vlrAcrescimoFin", 6},
                                              {true, "vlrIRRFret", 8},
                                              {true, "vlrPISOutros", 15},
                                              {true, "vlrReceitaPISCOFINS", 60}}) {
        // One rule is rewritten for each case, and the refresh lets the accounting module take up
        // what plain SQL changed. vlrReceitaPISCOFINS is 60 because document 1 has two rows of 30.
        Executar("update TABELACTBFISLCTOCTB set REGRAVALORLCTOCTB = ?", {regra});
        nFisDMControleContabil_U::ControleContabil().Refresh();
        if (saida)
            ControleRegra().CarregarLctoBDSaidaCompleto(1, 1, 5);
        else
            ControleRegra().CarregarLctoBDEntradaCompleto(1, 1, 5);
        Espera({{regra, valor}});
    }
}

TEST_F(RuleVariables, WithheldEntriesAndPayments)
{
    Linha("LCTOFISENTRETIDO", "CHAVELCTOFISENTRETIDO, VALORCONTABIL, VALORISSQN", {3, 200, 6});
    ControleRegra().ProcurarLcto(1, "C", 3);
    Espera({{"vlrContabil", 200}, {"vlrISQNret", 6}});
    // An entry's duplicate is keyed by person, an exit's by establishment. Payment 2 brings 20 + 1
    // = 21 without the 11 of payment 1, which is not held yet, so its lookup with false fails.
    for (const auto &[origem, lado, dono, codigo] : {std::tuple{"E", QString("ENT"), "CODIGOPESSOA", 7}, {"F", "SAI", "CODIGOESTAB", 2}}) {
        const QString chave = QString("%1, CHAVEDUPLICATA%2").arg(dono, lado);
        Linha("DUPLICATA" + lado, chave, {codigo, 4});
        for (const int seq : {1, 2})
            Linha("DUPLICATA" + lado + "PGTO", chave + ", NUMEROPARCELA, SEQ, VALORPAGO, VALORJUROS", {codigo, 4, "01", seq, 10 * seq, 1});
        ControleRegra().ProcurarDuplicata(1, origem, 4, codigo, "01", 2);
        Espera({{"vlrDupPago + vlrDupJuros", 21}});
        EXPECT_FALSE(ControleRegra().ProcurarDuplicata(1, origem, 4, codigo, "01", 1, false));
    }
    Executar("update DUPLICATASAIPGTO set VALORPAGO = 30");
    ControleRegra().CarregarPgtoBDDuplicataSaiCompleto(1, 4, 2, "01", 2);
    Espera({{"vlrDupPago", 30}});
}

TEST_F(RuleVariables, APeriodIsReadOnceAndGivesTheSameValues)
{
    for (const auto &[cfop, finalidade] : {std::pair{1102, 0}, {1403, 4}, {1551, 1}})
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, FINALIDADE", {1, cfop, finalidade});
    for (const auto &[origem, lado] : {std::pair{"A", QString("ENT")}, {"B", "SAI"}}) {
        SCOPED_TRACE(origem);
        Completo(lado);
        // Document 3 has a CFOP of FINALIDADE 1 and a 1102 row with 2 where document 1 has 1;
        // document 4 is dated a day after the period. Both must yield zero below.
        Documento(lado, 3);
        PorCFOP(lado, 3, 1551, 1, 9);
        PorCFOP(lado, 3, 1102, 2, 9);
        Documento(lado, 4, 9, Fim + 1);
        PorCFOP(lado, 4, 1102, 1, 9);
        ControleRegra().CarregarLctoBDCompleto(origem, 1, 1, 0);
        Espera({{"vlrContabil + vlrCompl", 0}});

        ControleRegra().CarregarDadosImpostos(origem, 1, 1, Inicio, Fim);
        // VALORIPI and VLRFRETE go with these rows, so EsperaTudo can only pass on what
        // CarregarDadosImpostos took in beforehand.
        Executar("delete from LCTOFIS" + lado);
        ControleRegra().CarregarLctoBDCompleto(origem, 1, 1, 0);
        EsperaTudo();
        ControleRegra().CarregarLctoBDCompleto(origem, 1, 1, 1403);
        Espera({{"vlrContabil", 50}, {"vlrCompl", 3}, {"vlrSubTribut", 6}, {"vlrPISOutros", 10}});
        for (const int fora : {3, 4}) {
            ControleRegra().CarregarLctoBDCompleto(origem, 1, fora, 0);
            Espera({{"vlrContabil", 0}});
        }
    }
}

TEST_F(RuleVariables, ThePayrollTaxHidesWhatItsFormulasCannotUse)
{
    nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo regra;
    nUtilContPatronal_U::TnUtilContPatronal::OcultarFormulaFIS(&regra);
    int oferecidas = 0;
    // Tag 1 marks a variable as hidden, so 26 of the 67 stay on offer after OcultarFormulaFIS.
    for (int i = 0; i < regra.cdsVarFis.FieldCount(); ++i)
        oferecidas += regra.cdsVarFis.Fields(i).Definicao.Tag != 1;
    EXPECT_EQ(regra.cdsVarFis.FieldCount(), 67);
    EXPECT_EQ(oferecidas, 26);
}

}
