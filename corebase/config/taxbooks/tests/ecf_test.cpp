/*
 * Checks the ECF options, the rule texts and the ECF configuration. The fixture fills the general
 * option table and three tables of settings by form of taxation; Em points the shared object at an
 * establishment and day, and Resumo turns its answers into one line to compare. Rows changed
 * behind the object's back are seen after LimparChave, so the tests call it before they ask again.
 */
#include "nContabilDeTeste.h"
#include "nUtilConfiguracaoECF_U.h"
#include "nUtilOpcaoECF_U.h"

using namespace nUtilOpcaoECF_U;

namespace {

// Establishment 1 goes through form 5 in 2019, an option with APURAECF "0" in 2021, form 1 in 2022
// and form 9 in 2023. Establishment 2 has one option, of 2022, and no row in the three settings
// tables.
class ECF : public ContabilDeTeste {
protected:
    void SetUp() override
    {
        ContabilDeTeste::SetUp();
        Incluir("OPCAOECF", "CODIGOEMPRESA, CODIGOESTAB, DATAECF, APURAECF, FORMATRIBUTLUCRO, QUALIFICACAOPJ, DATASITUACAOESPECIAL",
                {{1, 1, Dia("01/01/2019"), "1", 5, 2, Dia("10/03/2020")},
                 {1, 1, Dia("01/01/2021"), "0", 5, 2, Dia("15/08/2021")},
                 {1, 1, Dia("01/01/2022"), "1", 1, 1, {}},
                 {1, 1, Dia("01/01/2023"), "1", 9, 0, {}},
                 {1, 2, Dia("01/01/2022"), "1", 1, 3, {}}});
        Incluir("OPCAOECFPRESUMIDO", "CODIGOEMPRESA, CODIGOESTAB, DATAECF, PERIODOAPUIRPJCSLL, INDICADORALIQCSLL, USARRATEIOAUTODEBITO",
                {{1, 1, Dia("01/01/2019"), 2, 15, "1"}});
        Incluir("OPCAOECFREAL", "CODIGOEMPRESA, CODIGOESTAB, DATAECF, REGIMEAPURACAO, INDICADORALIQCSLL, CONTROLESALDORETIDOS",
                {{1, 1, Dia("01/01/2022"), 1, 11, 1}});
        Incluir("OPCAOECFIMUNEISENTAS", "CODIGOEMPRESA, CODIGOESTAB, DATAECF, REGIMEAPURACAO, INDICADORALIQCSLL",
                {{1, 1, Dia("01/01/2023"), 3, 19}});
    }
    static TnUtilOpcaoECF &Em(const char *dia, int estab = 1, int empresa = 1)
    {
        // The same object comes back from every call, so a reference kept from an earlier one
        // answers for the latest day and establishment.
        auto &ecf = ControleOpcaoECF();
        ecf.CodigoEmpresa = empresa;
        ecf.CodigoEstab = estab;
        ecf.DataOpcao = Dia(dia);
        return ecf;
    }
    static QString Resumo(TnUtilOpcaoECF &ecf)
    {
        QStringList partes;
        for (const Variant &valor : VariantList{int(ecf.EhOptanteECF()), ecf.GetFormaTribLucro(), ecf.GetQualificacaoPJ(),
                                                ecf.GetRegimeApuracao(), ecf.IndicadorAliqCSLL(), int(ecf.ControlaSaldoRetidoNoPeriodo()),
                                                int(ecf.UsarRateioAutoDebito()), ecf.DataPrimeiraOpcaoAtiva()})
            partes << valor.AsString();
        // A null date leaves an empty last part, and trimmed takes off the blank before it.
        return partes.join(u' ').trimmed();
    }
};

}

TEST_F(ECF, TheSettingsAreThoseOfTheFormInForce)
{
    // Without an option, the form and the qualification are 1 and not 0.
    const QString nenhuma = "0 1 1 0 0 0 0";
    EXPECT_EQ(Resumo(Em("31/12/2018")), nenhuma);
    EXPECT_EQ(Resumo(Em("30/06/2020")), "1 5 2 2 15 0 1 01/01/2019");
    EXPECT_EQ(Resumo(Em("30/06/2020", 1, 2)), nenhuma);
    // The row of this day holds form 5 and qualification 2, but with APURAECF "0" it counts as no
    // option.
    EXPECT_EQ(Resumo(Em("01/01/2021")), nenhuma);
    EXPECT_EQ(Resumo(Em("01/01/2022")), "1 1 1 1 11 1 0");
    EXPECT_EQ(Resumo(Em("01/01/2023")), "1 9 0 3 19 0 0");
    // The option of 2021 has exactly the day asked as its special situation, yet the earlier one
    // of 10/03/2020 is expected.
    EXPECT_EQ(Em("01/01/2023").DataUltimaSituacaoEspecial(Dia("15/08/2021")), Dia("10/03/2020"));

    Executar("delete from OPCAOECF");
    // The row is gone, but the answer stays until LimparChave.
    EXPECT_EQ(Em("30/06/2020").DataECF(), Dia("01/01/2019"));
    ControleOpcaoECF().LimparChave();
    EXPECT_EQ(Resumo(Em("30/06/2020")), nenhuma);
}

TEST_F(ECF, EachTableFallsBackToTheHeadOfficeByItself)
{
    // Form 1 and qualification 3 are establishment 2's own; regime 1, indicator 11 and control 1
    // come from establishment 1's OPCAOECFREAL row of 2022, although establishment 1 itself is
    // under form 9 by then.
    EXPECT_EQ(Resumo(Em("01/01/2023", 2)), "1 1 3 1 11 1 0 01/01/2022");
    // Establishment 2 has an option, only not yet on this day, so the one of establishment 1 isn't
    // borrowed. Establishment 3, below, has none and gets form 5 from it.
    EXPECT_FALSE(Em("30/06/2020", 2).EhOptanteECF());
    Executar("update OPCAOECF set DATAECF = '2022-07-01' where CODIGOESTAB = 2");
    ControleOpcaoECF().LimparChave();
    EXPECT_EQ(Resumo(Em("31/12/2022", 2)), "1 1 3 1 11 1 0") << "the head office's settings began half a year before";
    EXPECT_EQ(Em("30/06/2020", 3).GetFormaTribLucro(), 5);
    Incluir("OPCAOECF", "CODIGOEMPRESA, CODIGOESTAB, DATAECF, APURAECF, FORMATRIBUTLUCRO", {{1, 1, Dia("01/10/2022"), "1", 1}});
    Incluir("OPCAOECFREAL", "CODIGOEMPRESA, CODIGOESTAB, DATAECF, REGIMEAPURACAO, INDICADORALIQCSLL", {{1, 1, Dia("01/10/2022"), 2, 15}});
    ControleOpcaoECF().LimparChave();
    // Of the rows of establishment 1, the latest up to the day asked counts: that of January until
    // 30/09/2022, that of October afterwards.
    EXPECT_EQ(Em("30/09/2022", 2).GetRegimeApuracao(), 1);
    EXPECT_EQ(Em("31/12/2022", 2).GetRegimeApuracao(), 2) << "the head office has changed them since";
}

TEST_F(ECF, TheFilterHasTheOperationsOfTheOtherQualifications)
{
    // Strips the filter down to its ranges, as in "42800-43558 80000-83999".
    const auto faixas = [](TnUtilOpcaoECF &ecf) {
        return ecf.GetFiltroSqlIgnorarOperacoes("O.").remove("O.CODIGOOPERACAOFIS BETWEEN ").replace(" AND ", "-").replace(" or ", " ");
    };
    EXPECT_EQ(faixas(Em("30/06/2020")), "42800-43558 80000-83999 45690-45999 88000-89999 43700-44362 92000-94000 46430-46735 98000-99999");
    EXPECT_EQ(Em("30/06/2020").OperacaoM350Ini2017(), 95000);
    EXPECT_TRUE(faixas(Em("01/01/2022")).startsWith("45260-45684 84000-86000 45690-45999"));
    // Qualification 2 leaves out the ranges from 42800 and qualification 1 those from 45260; with
    // qualification 0 both are left out.
    EXPECT_TRUE(faixas(Em("01/01/2023")).startsWith("42800-43558 80000-83999 45260-45684"));
    EXPECT_EQ(Em("01/01/2023").OperacaoM300Fim(), 0);
}

TEST(ECFRules, ARuleIsTakenApartAndPutTogether)
{
    // The second argument lands in a different place by function: the 2 of SALDO goes fourth, the
    // 33 of MovHist second. A first term without a sign gets "+".
    EXPECT_EQ(TnUtilOpcaoECF::DesmontarFuncao("SALDO(101;2)-MovHist(205;33)*DEB(7)"),
              (TnRegraArray{{"101", "", "SALDO", "2", "+"}, {"205", "33", "MovHist", "0", "-"}, {"7", "", "DEB", "0", "*"}}));
    EXPECT_TRUE(TnUtilOpcaoECF::DesmontarFuncao("").empty());
    // Both possible second arguments are passed, and the function decides which one is written.
    EXPECT_EQ(TnUtilOpcaoECF::MontarFuncao(101, "33", "SALDO", "+", "2"), "+SALDO(101;2)");
    EXPECT_EQ(TnUtilOpcaoECF::MontarFuncao(205, "33", "MovHist", "-", "2"), "-MovHist(205;33)");
}

TEST_F(ECF, OnlyAnEstablishmentWithoutAnyConfigurationTakesTheHeadOffices)
{
    const QString colunas = "CODIGOEMPRESA, CODIGOESTAB, DATACONFIGURACAO, FORMATRIBLUCRO, INDDEREX";
    Incluir("ECFCONFIGURACAO", colunas,
            {{1, 1, Dia("01/01/2024"), 1, "0"}, {1, 1, Dia("01/07/2024"), 5, "1"}, {1, 2, Dia("01/07/2024"), 9, "0"}});
    auto &cfg = nUtilConfiguracaoECF_U::ControleConfiguracaoECF();
    const auto forma = [&](int empresa, int estab, const char *dia) {
        cfg.CODIGOEMPRESA = empresa;
        cfg.CODIGOESTAB = estab;
        cfg.DATACONFIGURACAO = Dia(dia);
        return cfg.FORMATRIBLUCRO();
    };
    EXPECT_EQ(forma(1, 3, "30/06/2024"), 1);
    EXPECT_EQ(forma(1, 3, "01/07/2024"), 5);
    EXPECT_EQ(cfg.INDDEREX(), "1");
    // Establishment 2 has a configuration from July, so in March it gets an error and not the one
    // of establishment 1.
    EXPECT_EQ(ErroDe([&] { forma(1, 2, "01/03/2024"); }), "Não foi criado nenhuma Configuração da ECF até o período de 01/03/2024");
    EXPECT_THROW(forma(2, 1, "01/07/2024"), Exception);
    Incluir("ECFCONFIGURACAO", colunas, {{2, 1, Dia("01/01/2024"), 7, "0"}});
    // The failed question isn't held against the company: the inserted row is found without
    // clearing anything.
    EXPECT_EQ(forma(2, 1, "01/07/2024"), 7);
    EXPECT_EQ(forma(1, 3, "01/07/2024"), 5);
}
