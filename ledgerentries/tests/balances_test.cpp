/*
 * Checks account balances from the stored totals up to the finished table, and the conversion that
 * creates those totals in an earlier database. Most balance tests book the same four entries
 * through Movimentar and compare a run of the process, written out as text by Tabela, with figures
 * that can be worked out by hand. The repository test queries the layer below directly, and the
 * last test collects the SQL for other engines without running it.
 */
#include "nContabilidade.h"
#include "nConvMoedaFuncional_U.h"
#include "nCtbDPGerarSaldoCtbIndividual_U.h"
#include "nCtbRepositorioSaldoCtb_U.h"
#include "nCtbRotinas.h"
#include "nDMConvBase.h"

using namespace nCtbDPGerarSaldoCtbIndividual_U;
using namespace nCtbRepositorioSaldoCtb_U;

namespace {

class Balances : public Contabilidade {
protected:
    // Establishment 2 and history 5 are there before the entries of Movimentar refer to them.
    void SetUp() override
    {
        Contabilidade::SetUp();
        CriarEstabelecimento(1, 2);
        Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (5, 'Aluguel')");
    }
    // The first account is debited, the second credited. Caixa (11) gets 1000 in April and gives
    // 100 on 3 May and 50 on 20 May, the latter in establishment 2. The 7 of type LF shows up only
    // where the fiscal balance is asked for. VALORLCTOMOEDA is a fifth of the value.
    static void Movimentar()
    {
        Lancar(1, Lancamento(Dia(10, 4), Caixa, Capital, 1000, {{"VALORLCTOMOEDA", 200}}));
        Lancar(2, Lancamento(Dia(3), Aluguel, Caixa, 100, {{"CODIGOHISTCTB", 5}, {"CODIGOORIGLCTOCTB", "FI"}, {"VALORLCTOMOEDA", 20}}));
        Lancar(3, Lancamento(Dia(20), Aluguel, Caixa, 50, {{"CODIGOESTAB", 2}, {"CODIGOORIGLCTOCTB", "FI"}, {"VALORLCTOMOEDA", 10}}));
        Lancar(4, Lancamento(Dia(20), Luz, Caixa, 7, {{"TIPOLANCAMENTO", "LF"}}));
    }
    QString Tabela(Valores parametros, const QString &campos = "CONTACTB;SALDOANTERIOR;DEBITO;CREDITO;SALDOATUAL")
    {
        if (!processo)
            processo = CriarDM<TnCtbDPGerarSaldoCtbIndividual>("TnCtbDPGerarSaldoCtbIndividual", "Conciliar");
        // The process is reused within a test, so parameters of the run before must go first.
        processo->LimparParamsINI();
        // insert leaves existing keys alone, so these are defaults: a date or company given by the
        // test wins, even an empty one.
        parametros.insert({{"pCodigoEmpresa", 1}, {"pDataInicial", Dia(1)}, {"pDataFinal", Dia(31)}});
        for (const auto &[nome, valor] : parametros)
            processo->Param(nome) = valor;
        processo->Executar();
        return Texto(processo->nClientDataSet, campos);
    }
    // Null until the first call of Tabela, so a test that sets parameters directly has to call
    // that first.
    TnCtbDPGerarSaldoCtbIndividual *processo = nullptr;
};

// The cases share one period, 15 to 31 May, unless they set a start. Expected texts hold debit and
// credit last: "11 1000 100" is all of Caixa before the 15th. Origins in the filter are left out:
// "FI" takes away the 100 and the 50, though the row of the 20th stays with zeros. A list of
// blanks filters nothing, and neither does history "-1". With DataImplSaldoCtb on 10 April, the
// entry of that same day no longer counts.
TEST_F(Balances, RepositoriesAnswerByBookHistoryAndFilter)
{
    UsarDolar(true);
    Movimentar();
    // Adds 3 to Caixa's debit in the functional currency, hence 203 instead of 200. Once the
    // filter names an origin, even "ZZ" that no entry has, the 3 is gone.
    Inserir("ZERAMENTOCTBMOEDA",
            {{"CHAVEZERAMENTO", 1},
             {"CODIGOESTAB", 1},
             {"DATAZERAMENTO", Dia(4)},
             {"TIPOLANCAMENTO", "LN"},
             {"CONTACTBDEB", Caixa},
             {"CONTACTBCRED", Aluguel},
             {"VALORZERAMENTO", 3}});
    const TnCtbRepositorioSaldoCtb reais;
    const TnCtbRepositorioSaldoCtbMoeda outra;
    const TnCtbRepositorioSaldoCtbMoedaFuncional funcional;
    const struct {
        const TnCtbRepositorioSaldoCtbBase &Repositorio;
        TnParansSaldoCtb Parans;
        const char *Origens, *Anterior, *Atual;
    } casos[] = {
        {reais, {}, "", "11 1000 100", "11 20/05/2024 0 50"},
        {reais, {.DataInicial = Dia(1), .CodigoHistCtb = "-1"}, "", "11 1000 0", "11 03/05/2024 0 100, 11 20/05/2024 0 50"},
        {reais, {.TipoSaldoCtb = ntsFiscal, .RelacionarFilial = true}, "", "11 1 1000 100", "11 1 20/05/2024 0 7, 11 2 20/05/2024 0 50"},
        {reais, {.CodigoEstab = "1", .CodigoHistCtb = "5"}, "", "11 0 100", ""},
        {reais, {}, "FI", "11 1000 0", "11 20/05/2024 0 0"},
        {reais, {}, " ;", "11 1000 100", "11 20/05/2024 0 50"},
        {outra, {}, "FI", "11 1 10/04/2024 1000 0, 11 1 03/05/2024 0 0", "11 20/05/2024 0 0"},
        {outra, {.DataImplSaldoCtb = Dia(10, 4)}, "", "11 1 03/05/2024 0 100", "11 20/05/2024 0 50"},
        {funcional, {}, "", "11 203 20", "11 20/05/2024 0 10"},
        {funcional, {}, "ZZ; ", "11 200 20", "11 20/05/2024 0 10"},
        {funcional, {}, "ZZ;FI", "11 200 0", "11 20/05/2024 0 0"},
        {funcional, {}, ";", "11 203 20", "11 20/05/2024 0 10"},
    };
    for (const auto &caso : casos) {
        SCOPED_TRACE(&caso - casos);
        TnParansSaldoCtb p = caso.Parans;
        p.CodigoEmpresa = 1, p.CodigoMoeda = 3, p.ContaCtbInclusion = "11", p.ConsiderarFiltroLctoCtb = true;
        p.DataInicial = p.DataInicial ? p.DataInicial : Dia(15), p.DataFinal = Dia(31);
        // The filter is not part of the parameters, so it is set anew for each case before the
        // queries.
        nCtbRotinas::DefinirFiltroLctoCtb({Dia(1), Dia(31), caso.Origens});
        EXPECT_EQ(Texto(*caso.Repositorio.CriarMovSaldoCtbAnterior(p)), caso.Anterior);
        EXPECT_EQ(Texto(*caso.Repositorio.CriarMovSaldoCtbAtual(p)), caso.Atual);
    }
    // Without a company there is no dataset at all, not an empty one.
    EXPECT_FALSE(reais.CriarMovSaldoCtbAtual({.TipoSaldoCtb = ntsNormal}));
}

TEST_F(Balances, TheTableIsSignedByNatureAndTotalsGroups)
{
    Movimentar();
    // Balances are positive on the side of the account's nature: Caixa has 1000 - 150 = 850, and
    // Capital, which was credited, shows 1000 and not -1000. Accounts 1, 2 and 4 sum those below
    // them, and accounts without movement are listed with zeros.
    EXPECT_EQ(
        Tabela({}),
        "1 1000 0 150 850, 2 1000 0 0 1000, 4 0 150 0 150, 11 1000 0 150 850, 12 0 0 0 0, 21 1000 0 0 1000, 41 0 150 0 150, 42 0 0 0 0");
    EXPECT_TRUE(processo->GetExisteMovimento());
    // Account 4 is replaced by the accounts below it, and the fiscal balance brings in the 7.
    EXPECT_EQ(Tabela({{"pContaCtb", "4"}, {"pTotalizarSintetica", "0"}, {"pTipoSaldoCtb", 1}}), "41 0 150 0 150, 42 0 7 0 7");
    // The percentage applies to both balances, 500 and 850 / 2 = 425, but not to the movement
    // columns.
    EXPECT_EQ(Tabela({{"pContaCtb", "11"}, {"pPercentualCotas", "50"}}), "11 500 0 150 425");
    // The earlier balance is still shown; it is just not counted in the final one.
    EXPECT_EQ(Tabela({{"pContaCtb", "11"}, {"pIgnorarSaldoAnt", "1"}}), "11 1000 0 150 -150");
    // A month is dated by its first day, although the period starts on the 5th.
    EXPECT_EQ(Tabela({{"pContaCtb", "11"}, {"pDataInicial", Dia(5, 4)}, {"pTipoAgruparData", 2}}, "DATASALDO;SALDOANTERIOR;SALDOATUAL"),
              "01/04/2024 0 1000, 01/05/2024 1000 850");
    // One row for each day, also for the 2nd and the 4th, which have no entry.
    EXPECT_EQ(Tabela({{"pContaCtb", "11"}, {"pDataInicial", Dia(2)}, {"pDataFinal", Dia(4)}, {"pTipoAgruparData", 1}}, "SALDOATUAL"),
              "1000, 900, 900");
    // Establishment 0 is the total of the others, marked by SINTFILIAL. Account 42 has no movement
    // in this book; its rows are flagged by SEMSALDOMOV, not left out.
    EXPECT_EQ(Tabela({{"pContaCtb", "41;42"}, {"pRelacionarEstab", "1"}, {"pListarContasMovimentoZero", "0"}},
                     "CODIGOESTAB;DEBITO;SEMSALDOMOV;SINTFILIAL"),
              "0 150 0 1, 1 100 0 0, 2 50 0 0, 0 0 1 0, 1 0 1 0, 2 0 1 0");
    // An end before the start, or no company, gives an empty table and no exception.
    EXPECT_EQ(Tabela({{"pDataFinal", Dia(1, 1)}}), "");
    EXPECT_EQ(Tabela({{"pCodigoEmpresa", {}}}), "");
}

TEST_F(Balances, CalculatedAccountsEmptyGroupsAndRefusals)
{
    Movimentar();
    // Account 50 is calculated as account 2 minus account 4: 1000 - 150 = 850 in total, 1000 - 100
    // = 900 in establishment 1 and 0 - 50 = -50 in establishment 2.
    Inserir("PLANOESPEC", {{"CONTACTB", 50}, {"CLASSIFCONTA", "2.9"}, {"TIPOCONTA", 1}, {"TIPOCONTACALC", 2}});
    Inserir("CALCPLANOESPEC", {{"CONTACTB", 50}, {"CONTACTBCALC", Passivo}, {"OPERACAO", 1}});
    Inserir("CALCPLANOESPEC", {{"CONTACTB", 50}, {"CONTACTBCALC", Despesas}, {"OPERACAO", 2}});
    EXPECT_THAT(Tabela({{"pRelacionarEstab", "1"}, {"pTipoAgruparData", 2}}, "CONTACTB;CODIGOESTAB;SALDOATUAL"),
                Diz("50 0 850, 50 1 900, 50 2 -50"));
    // Account 50 is synthetic with no analytic account below it, so this option drops it from the
    // list.
    EXPECT_EQ(Tabela({{"pListarSinteticasSemAnaliticas", "0"}}, "CONTACTB"), "1, 2, 4, 11, 12, 21, 41, 42");
    EXPECT_THAT(Recusa([&] { Tabela({{"pClassifConta", "2"}}); }), Diz("contas calculadas"));
    Inserir("PLANOESPEC", {{"CONTACTB", 60}, {"CLASSIFCONTA", "X"}, {"TIPOCONTA", 2}});
    EXPECT_EQ(Recusa([&] { Tabela({}); }), "Conta contábil código 60 possui uma classificação inválida!");
    UsarIFRS();
    // Options already read are forgotten, so that the run sees the IFRS setting. The parameters
    // are still those of the last Tabela, whose period starts on the 1st, before the adoption. A
    // parallel run keeps its error in ErroExecucaoParalela.
    nCtbDMLctoCtb_U::LimparChavesSingletons();
    processo->ExecutarParalelo();
    EXPECT_THAT(processo->ErroExecucaoParalela, Diz("adoção do IFRS(02/05/2024)"));
}

TEST_F(Balances, ObjectsLastForOneRun)
{
    Movimentar();
    Tabela({});
    // Returning true at step 2 cancels the run, which then leaves no rows. The object survives the
    // clearing of parameters in Tabela.
    processo->Param("pReferReport").Objeto() = TnProgressoRelatorio([](int passo, int) { return passo == 2; });
    EXPECT_EQ(Tabela({}), "");
    // With DEBITO alone deciding, Caixa counts as without movement in May. The second run no
    // longer has the list, so the credit of 150 counts again.
    processo->Param("pCamposAvaliaMovimentoZero").Objeto() = QStringList{"DEBITO"};
    const Valores caixa{{"pContaCtb", "11"}, {"pListarContasMovimentoZero", "0"}};
    EXPECT_EQ(Tabela(caixa, "SEMSALDOMOV"), "1");
    EXPECT_EQ(Tabela(caixa, "SEMSALDOMOV"), "0");
}

TEST_F(Balances, AnotherCurrencyConvertsEachDayAndRemembersAMissingRate)
{
    UsarDolar(false);
    Movimentar();
    Inserir("IMPLSALDOCTB",
            {{"CODIGOESTAB", 1},
             {"CODIGOMOEDA", 0},
             {"CONTACTB", Caixa},
             {"DATASALDO", Dia(31, 3)},
             {"NATUREZASALDO", 1},
             {"VALORSALDO", 40},
             {"TIPOLANCAMENTO", "LN"}});
    // The 10th of April falls back on the rate of 31 March: 1000 / 4 = 250, plus the implanted 40
    // / 4 = 10, makes 260. The credits use their own days: 100 / 5 + 50 / 10 = 25.
    Cotar(Dia(31, 3), 4); // none for the 10th of April
    Cotar(Dia(3), 5);
    Cotar(Dia(20), 10);
    const Valores caixa{{"pContaCtb", "11"}, {"pCodigoMoeda", 3}};
    EXPECT_EQ(Tabela(caixa), "11 260 0 25 235");
    EXPECT_EQ(processo->Param("pUsouValorCotacaoInvalida").AsString(), "1");
    EXPECT_EQ(processo->Param("pImplSaldoMoedaInvalida").AsString(), "1");
    // A balance implanted in the currency itself takes the place of the converted one and is not
    // divided: 250 - 9 = 241, then 241 - 25 = 216.
    Inserir("IMPLSALDOCTB",
            {{"CODIGOESTAB", 1},
             {"CODIGOMOEDA", 3},
             {"CONTACTB", Caixa},
             {"DATASALDO", Dia(31, 3)},
             {"NATUREZASALDO", -1},
             {"VALORSALDO", 9},
             {"TIPOLANCAMENTO", "LN"}});
    EXPECT_EQ(Tabela(caixa), "11 241 0 25 216");
    EXPECT_EQ(processo->Param("pImplSaldoMoedaInvalida").AsString(), "0");
}

TEST_F(Balances, EachAccountCountsFromTheDayOfItsOwnImplantedBalance)
{
    UsarDolar(false);
    // A rate of 1 from January on keeps the converted figures equal to the booked ones.
    Cotar(Dia(1, 1), 1);
    Executar("insert into MOEDA (CODIGOMOEDA, NOMEMOEDA, TIPOCOTACAO, CIFRAOMOEDA) values (4, 'Euro', 1, '€')");
    const auto implantar = [](int estab, int conta, int moeda, TDateTime data, double valor) {
        Inserir("IMPLSALDOCTB",
                {{"CODIGOESTAB", estab},
                 {"CODIGOMOEDA", moeda},
                 {"CONTACTB", conta},
                 {"DATASALDO", data},
                 {"NATUREZASALDO", 1},
                 {"VALORSALDO", valor},
                 {"TIPOLANCAMENTO", "LN"}});
    };
    // Earlier than the implanted balances of Caixa. A common starting day for all accounts would
    // lose these 70.
    Lancar(1, Lancamento(Dia(10, 2), Banco, Capital, 70));
    implantar(1, Caixa, 0, Dia(31, 3), 100);
    implantar(2, Caixa, 0, Dia(30, 4), 500);
    // In a currency that is neither 0 nor the requested 3, so it neither counts nor cuts off the
    // 70. Caixa's two balances, of different days, add up to 600.
    implantar(1, Banco, 4, Dia(30, 4), 9);
    EXPECT_EQ(Tabela({{"pContaCtb", "11;12"}, {"pCodigoMoeda", 3}}, "CONTACTB;SALDOANTERIOR"), "11 600, 12 70");
}

TEST_F(Balances, TheFunctionalCurrencyIsReadAsItWasBooked)
{
    UsarDolar(true);
    Movimentar();
    Cotar(Dia(30), 6);
    Executar("update PLANOESPEC set TIPOCOTACAO = 2");
    EXPECT_EQ(Tabela({{"pContaCtb", "11"}, {"pCodigoMoeda", 3}}), "11 200 0 30 170");
    // The booked 200 and 30 are multiplied by the rate of the 30th, 6, for every column. Without
    // this parameter the rate plays no part.
    EXPECT_EQ(Tabela({{"pContaCtb", "11"}, {"pCodigoMoeda", 3}, {"pGerarMoedaFuncionalEmReais", "1"}}), "11 1200 0 180 1020");
}

// ---- conversion

TEST_F(Balances, AnEarlierDatabaseIsConvertedOnce)
{
    Lancar(1, Lancamento(Dia(3), Caixa, Capital, 100, {{"CODIGOHISTCTB", 5}}));
    Lancar(2, Lancamento(Dia(3), Caixa, Banco, 30, {{"TIPOLANCAMENTO", "LS"}}));
    nDMConexao.Reconectar();
    // Splits at each semicolon, so no statement passed here may contain one itself.
    const auto rodar = [](const QString &comandos) {
        for (const QString &comando : comandos.split(';', Qt::SkipEmptyParts)) {
            Executar(comando);
            nDMConexao.Reconectar();
        }
    };
    const auto cada = [&](const char *comando, const QString &nomes) {
        // arg replaces every %1 in the text, so one name can serve several statements.
        for (const QString &nome : nomes.split(' '))
            rodar(QString(comando).arg(nome));
    };
    // Triggers go before the procedures they call.
    cada(
        "drop trigger %1",
        "LCTOCTBAI LCTOCTBAU LCTOCTBBD LCTOCTBBU LCTOCTBTRAVA IMPLSALDOCTBAIAU IMPLSALDOCTBBUBD ZERAMENTOCTBMOEDAAIAU ZERAMENTOCTBMOEDABUBD");
    cada("drop procedure %1SALDOCTB;drop procedure %1SALDOCTBBD;drop procedure %1SALDOCTBHIST;drop procedure %1SALDOCTBHISTBD;"
         "drop procedure %1SALDOCTBMOEDA;drop procedure %1SALDOCTBMOEDABD",
         "TOTALIZAR SUBTRAIR");
    // The constraint on CODIGOBCB goes before its column.
    rodar("drop procedure CARREGARMOEDAFUNCIONAL;alter table MOEDA drop constraint UNQMOEDA;alter table MOEDA drop CODIGOBCB;"
          "alter table LCTOCTB drop VALORLCTOMOEDA;alter table PLANOESPEC drop TIPOCOTACAO;delete from VERSAO where CHAVE = '1'");
    cada("drop table %1",
         "OPCAOMOEDAFUNCIONAL ZERAMENTOCTBMOEDA ZERAMENTOGERMOEDA EMPRESASALDOCTBHIST SALDOCTBMENSALHIST SALDOCTBMOEDA SALDOCTBMOEDAMENSAL "
         "SALDOCTBSOCIETARIO SALDOCTBSOCIETARIOMENSAL");
    // The old key has no TIPOLANCAMENTO, so Caixa may keep one row per day: its LS row is deleted
    // and the other one raised to 100 + 30 = 130. The primary key is dropped and built again
    // around the removal of the column.
    cada(
        "delete from %1 where CONTACTB = 11 and TIPOLANCAMENTO = 'LS';update %1 set VALORDEB = 130 where CONTACTB = 11;alter table %1 drop constraint PK%1;"
        "alter table %1 drop TIPOLANCAMENTO;alter table %1 add constraint PK%1 primary key (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO)",
        "SALDOCTB SALDOCTBMENSAL");
    // No entry stands behind these 7, so the LF row expected below can only come from the fiscal
    // tables.
    rodar(
        "insert into SALDOCTBFIS values (1, 1, 42, '2024-05-09', 7, 0);insert into SALDOCTBFISMENSAL values (1, 1, 42, '2024-05-01', 7, 0)");

    TnDMConvBase conv;
    // The second round runs on the converted database and must give the same rows, with nothing
    // added twice. The 130 is back to 100 LN and 30 LS.
    for (int vez = 0; vez < 2; ++vez) {
        nConvMoedaFuncional_U::Projeto_Contabil(conv);
        for (const QString tabela : {"SALDOCTB", "SALDOCTBMENSAL"})
            EXPECT_EQ(Ler("select CONTACTB, TIPOLANCAMENTO, VALORDEB, VALORCRED from " + tabela + " order by 1, 2"),
                      "11 LN 100 0, 11 LS 30 0, 12 LS 0 30, 21 LN 0 100, 42 LF 7 0");
    }
    EXPECT_EQ(Ler("select CONTACTB, DATASALDO, CODIGOHISTCTB, VALORDEB, VALORCRED from SALDOCTBMENSALHIST order by 1"),
              "11 01/05/2024 5 100 0, 21 01/05/2024 5 0 100");
    EXPECT_EQ(Ler("select CODIGOBCB from MOEDA"), "790");
    UsarDolar(true);
    // Booked after the conversion to show that the new triggers keep both totals: 100 + 5 = 105,
    // and 1 in the currency.
    Lancar(3, Lancamento(Dia(3), Caixa, 0, 5, {{"VALORLCTOMOEDA", 1}}));
    EXPECT_EQ(Ler("select S.VALORDEB, M.VALORDEB from SALDOCTB S, SALDOCTBMOEDA M where S.CONTACTB = 11 and S.TIPOLANCAMENTO = 'LN'"),
              "105 1");
}

TEST(Conversion, OtherEnginesGetTheirOwnWords)
{
    // Records the statements instead of running them, so no database of that engine is needed.
    // Claiming that only procedures exist makes the conversion write drops for them and create the
    // other objects.
    struct TnColetor : TnDMConvBase {
        TTipoCon Tipo;
        QString Textos;
        TTipoCon PegarTipoCon() const override { return Tipo; }
        bool Existe(TnObjeto objeto, const QString &) override { return objeto == Procedimento; }
        int64_t ExecutarSQL(const QString &sql, const TnDBErros &) override { return Textos += sql + "\n", 0; }
        void StartTransaction(int) override {}
        void Commit(int) override {}
        void Reconectar(int, bool) override {}
    };
    const std::pair<TTipoCon, QStringList> casos[] = {
        {Oracle,
         {"DROP FUNCTION CARREGARMOEDAFUNCIONAL", "if sql%rowcount = 0 then\ninsert into SALDOCTBMENSAL (",
          "CREATE TRIGGER LCTOCTBBD before delete on LCTOCTB for each row",
          "SUBTRAIRSALDOCTBMOEDA(:old.CODIGOEMPRESA, :old.CODIGOESTAB, :old.CONTACTBDEB, :old.CONTACTBCRED, :old.DATALCTOCTB, :old.TIPOLANCAMENTO, :old.VALORLCTOMOEDA, null);",
          "pTIPOLANCAMENTO varchar2, pCODIGOHISTCTB number, pVALOR number)"}},
        {MSSQL,
         {"CREATE UNIQUE INDEX UNQMOEDA ON MOEDA (CODIGOBCB) WHERE CODIGOBCB IS NOT NULL", "CREATE FUNCTION [dbo].CARREGARMOEDAFUNCIONAL",
          "DATASALDO = DATEFROMPARTS(YEAR(@DATASALDO), MONTH(@DATASALDO), 1)", "IMPLSALDOCTBBUBD on IMPLSALDOCTB after update, delete as",
          "old.VALORSALDO from deleted old;", "from inserted new join deleted old on", "exec TOTALIZARSALDOCTB @newCODIGOEMPRESA,",
          "LCTOGEREXCLUIDOBI on LCTOGEREXCLUIDO instead of insert"}}};
    for (const auto &[engine, trechos] : casos) {
        TnColetor conv;
        conv.Tipo = engine;
        nConvMoedaFuncional_U::Projeto_Contabil(conv);
        for (const QString &trecho : trechos)
            EXPECT_TRUE(conv.Textos.contains(trecho)) << trecho.toStdString();
        // Two prefixes, TOTALIZAR and SUBTRAIR, times six procedures; CARREGARMOEDAFUNCIONAL is a
        // function here and is not counted.
        EXPECT_EQ(conv.Textos.count("CREATE PROCEDURE"), 12);
    }
}

}
