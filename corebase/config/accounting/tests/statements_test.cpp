/*
 * Checks the accounting statements: which ones a chart has codes for, which a tax regime prints,
 * when a line is printed, which earlier period is compared, and how chart settings and notes are
 * read. There is no fixture state of its own; each test seeds the tables it needs and then asks
 * the functions. Several tests ask twice, with another company or after new rows, because an
 * answer left over from the first question would be wrong for the second.
 */
#include "nContabilDeTeste.h"
#include "nUtilCtbDemonstContabil.h"
#include "nUtilNotaExplicativa_U.h"

using namespace nUtilCtbDemonstContabil;
using Statements = ContabilDeTeste;

TEST_F(Statements, AChartWithoutSettingsHasNoStatements)
{
    Incluir("CFGPLANOESPEC", "CODIGOEMPRESA, CODIGODRE, CODIGODRA", {{1, 11, 17}});
    Incluir("CFGPLANOPADRAO", "CODIGOPADRAO, CODIGODVA", {{1, 23}});
    TnUtilDemonstContabil d;
    const auto codigos = [&] { return std::tuple(d.CodigoDemonst(ntdDRE), d.CodigoDemonst(ntdDVA), d.UsaDemonst(ntdDRA)); };
    d.AtualizarDemonstrativosPlanoEspec(1);
    EXPECT_EQ(codigos(), std::tuple(11, 0, true));
    // The number 1 is now a standard chart, no longer a company. Loading replaces the whole set,
    // so the 11 read before must not remain.
    d.AtualizarDemonstrativosPlanoPadrao(1);
    EXPECT_EQ(codigos(), std::tuple(0, 23, false));
    d.AtualizarDemonstrativosPlanoEspec(2);
    EXPECT_EQ(codigos(), std::tuple(0, 0, false));
    d.AtualizarDemonstrativosPlanoEspec(1);
    // After the reset the same company has to be read again and not be taken for already loaded.
    d.ZerarDadosDemonstrativos();
    d.AtualizarDemonstrativosPlanoEspec(1);
    EXPECT_EQ(codigos(), std::tuple(11, 0, true));
    EXPECT_EQ(d.CodigoDemonstrativo(TnDemonstrativoHelper::getByName("ntdDFCD")), "CODIGODFCD");
    // The name without its prefix gives ntdDRA, not ntdDRE, so callers must pass the full name.
    EXPECT_EQ(TnDemonstrativoHelper::getByName("DRE"), ntdDRA);
}

TEST_F(Statements, TheRegimeDecidesWhichArePrinted)
{
    Incluir("OPCAOLUCROREAL", "CODIGOEMPRESA, DATALUCROREAL, APURALUCROREAL", {{1, Dia("01/01/2020"), "1"}});
    Incluir("OPCAOLUCROPRESUMIDO", "CODIGOEMPRESA, DATALUCROPRESUMIDO, APURALUCROPRESUMIDO", {{2, Dia("01/01/2020"), "1"}});
    TnUtilDemonstContabil d;
    for (const auto &[empresa, esperados] : {std::pair(1, "DRE DOAR DVA DFCI"), {2, "DRE DOAR DFCD DLPA"}}) {
        d.CarregarRegimeEmpresa(empresa, Dia("01/01/2024"));
        QStringList impressos;
        // Statement types count from 1 up to and including DemonstCount, and the expected text
        // follows that order.
        for (int tipo = 1; tipo <= d.DemonstCount(); ++tipo)
            if (d.PossoImprimirPeloRegime(tipo))
                impressos << d.Demonstrativo(tipo);
        EXPECT_EQ(impressos.join(u' '), esperados);
    }
}

TEST_F(Statements, ALineIsPrintedByItsBalance)
{
    // For balances of -1, 0 and 1, and 0 with movement.
    const std::tuple<int, QString, QString> casos[] = {{1, "1111", "1111"}, {2, "1011", "1011"}, {3, "0010", "0010"}, {4, "0111", "0111"},
                                                       {5, "1000", "1000"}, {6, "1101", "1101"}, {7, "0000", "1111"}, {0, "0000", "1111"}};
    // Each digit is one balance: condition 2 gives "1011", which prints -1 and 1, leaves out a
    // plain 0 and prints a 0 with movement. For 0 and 7 the two functions part: one lists nothing,
    // the other prints everything.
    for (const auto &[condicao, listada, impressa] : casos) {
        QString listar, imprimir;
        for (const auto &[saldo, movimento] : {std::pair(-1, 0), {0, 0}, {1, 0}, {0, 1}}) {
            // RDB$DATABASE has exactly one row in Firebird, so the select builds a statement line
            // without any table being filled.
            const auto linha = ExecutarSQL(QString("select %1 IMPRIMIRCONTADRE, %2 SALDOATUAL, '%3' MOVIMENTO from RDB$DATABASE")
                                               .arg(condicao)
                                               .arg(saldo)
                                               .arg(movimento));
            listar += QString::number(TnUtilDemonstContabil::ListarRegistroDemonstContabil(linha->PegarMapper<TnMapDemonstContabil>()));
            imprimir += QString::number(TnUtilDemonstContabil::PossoCalcularEImpirmirPeloSaldo(condicao, 2, saldo, movimento));
        }
        EXPECT_EQ(std::pair(listar, imprimir), std::pair(listada, impressa)) << condicao;
    }
    // With 1 as second argument a zero balance is printed under condition 3, which refuses it when
    // the argument is 2.
    EXPECT_TRUE(TnUtilDemonstContabil::PossoCalcularEImpirmirPeloSaldo(3, 1, 0, 0));
}

TEST_F(Statements, ThePeriodBeforeIsTheLastYearOrLiesBetweenTwoClosings)
{
    Incluir("OPCAOSPEDCTB", "CODIGOEMPRESA, DATAOPCAO, TIPOESCRITURACAO", {{1, Dia("01/01/2020"), 2}, {1, Dia("01/01/2024"), 1}});
    Incluir("OPCAOSPEDCTBDET", "CODIGOEMPRESA, DATAOPCAO, CODIGOESTAB, PERIODODEMONSTR",
            {{1, Dia("01/01/2020"), 1, 3}, {1, Dia("01/01/2020"), 2, 2}, {1, Dia("01/01/2024"), 1, 1}});
    int chave = 0;
    for (const auto &[estab, dia, tipo, origem] : {std::tuple(1, "30/06/2022", "LN", "ZZ"),
                                                   {1, "30/09/2022", "LS", "ZZ"},
                                                   {1, "31/10/2022", "LF", "ZZ"},
                                                   {1, "15/11/2022", "LN", "AA"},
                                                   {2, "30/11/2022", "LN", "ZZ"}})
        Incluir("LCTOCTB",
                "CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, VALORLCTOCTB, TIPOLANCAMENTO, CODIGOORIGLCTOCTB",
                {{1, ++chave, estab, Dia(dia), Dia(dia), 1, tipo, origem}});
    // The third argument asks for the whole year and the fourth for the stretch between closings;
    // the last one narrows the establishments.
    const auto periodo = [](int estab, const char *inicio, bool ano = false, bool zeramento = false, const char *estabs = "") -> QString {
        TnUtilSaldoAnterior anterior(1, estab, Dia(inicio), estabs);
        anterior.CarregarPeriodoSaldoAnterior(ano, zeramento);
        const auto &[achou, de, ate] = anterior.DadosPeriodoAnterior;
        return achou ? Variant(de).AsString() + u' ' + Variant(ate).AsString() : "none";
    };
    // For establishment 1 the closings are 30/06 and 30/09, so the stretch runs from the day after
    // the first to the second. The LF entry of October and the AA entry of November do not count
    // as closings.
    const QString ano = "01/01/2022 31/12/2022", zeramento = "01/07/2022 30/09/2022";
    EXPECT_EQ(periodo(1, "01/01/2019"), "none");
    EXPECT_EQ(periodo(1, "01/01/2023"), ano);
    EXPECT_EQ(periodo(1, "01/02/2023"), zeramento);
    // When both are asked for, the whole year wins.
    EXPECT_EQ(periodo(1, "01/02/2023", true, true), ano);
    EXPECT_EQ(periodo(1, "01/01/2023", false, true), zeramento);
    EXPECT_EQ(periodo(2, "01/02/2023", false, true), ano);
    // Closings of both establishments count here: the last is 30/11 of establishment 2, the one
    // before 30/09 of establishment 1. Narrowed to establishment 1, the next case is back at
    // 30/09.
    EXPECT_EQ(periodo(2, "01/01/2024"), "01/10/2022 30/11/2022");
    EXPECT_EQ(periodo(2, "01/01/2024", false, false, "1"), zeramento);
    // The option is in force by then, but no closing comes before this date.
    EXPECT_EQ(periodo(1, "01/02/2021"), "none");
}

TEST_F(Statements, AChartsSettingsComeWithItsRanges)
{
    Incluir("GRUPESSOA", "CODIGOGRUPESSOA, INTCONTACLIINI, INTCONTACLIFIM, INTCONTAFORINI, INTCONTAFORFIM", {{3, 10, 19, 20, 29}});
    Incluir("CFGPLANOESPEC", "CODIGOEMPRESA, CODIGOGRUPESSOA, NATURGRUPO2, MASCGRUPO9, CLASSIFFORNEC",
            {{1, 3, -1, "9.99", "2.1"}, {2, {}, 1, {}, "2.2"}});
    Incluir("CFGPLANOPADRAO", "CODIGOPADRAO, CONTAINICIAL, CONTAFINAL", {{4, 1, 5000}});
    // The standard chart exists already, but it is used only once CFGEMPRESACTB ties the company
    // to it, as the next insert does.
    EXPECT_FALSE(PegarDadosCfgPlanoEspec(1).UsaPlanoPadrao);
    Incluir("CFGEMPRESACTB", "CODIGOEMPRESA, CODIGOPADRAO", {{1, 4}});
    const TCfgPlanoEspec cfg = PegarDadosCfgPlanoEspec(1);
    // The columns are numbered from 1 and the lists from 0: NATURGRUPO2 is read at 1 and
    // MASCGRUPO9 at 8.
    EXPECT_EQ(std::tuple(cfg.NatuGrupos[1].AsInteger(), cfg.MascGrupos[8].AsString(), cfg.ClassifFor), std::tuple(-1, "9.99", "2.1"));
    EXPECT_EQ(std::tuple(cfg.IntervaloMaxCli, cfg.IntervaloMinFor, cfg.UsaPlanoPadrao, cfg.IntervaloMax), std::tuple(19, 20, true, 5000));
    // Company 2 names no person group, and its list is null although NATURGRUPO2 holds 1.
    EXPECT_TRUE(PegarDadosCfgPlanoEspec(2).NatuGrupos.IsNull());
}

TEST_F(Statements, NotesBelongToTheirCompany)
{
    Incluir("NOTAEXPLICA", "CODIGOEMPRESA, CODIGONOTAEXPLICA, DETALHNOTAEXPLICA", {{1, 3, "Estoques pelo custo médio"}});
    auto &notas = nUtilNotaExplicativa_U::ControleNotaExplicativa();
    notas.SetCodigoEmpresa(1);
    EXPECT_EQ(notas.PegarNotaExplicativa(3).DETALHNOTAEXPLICA, "Estoques pelo custo médio");
    // An unknown note comes back as an empty record with code 0, not as an error.
    EXPECT_EQ(notas.PegarNotaExplicativa(4).CODIGONOTAEXPLICA, 0);
    notas.SetCodigoEmpresa(2);
    // Note 3 was read for company 1 a moment ago; after the change of company it must not be
    // found.
    EXPECT_EQ(notas.PegarNotaExplicativa(3).CODIGONOTAEXPLICA, 0);
}
