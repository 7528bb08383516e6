/*
 * Checks the currency, quotation and functional currency lookups against rows that the fixture
 * inserts. The lookups are shared objects that keep their key and rows between calls, so the tests
 * set the key before asking and clear a cache where new rows must be seen. Expected values follow
 * from the few quotations of March 2024 in the fixture.
 */
#include "nContabilDeTeste.h"
#include "nUtilMoeda_U.h"
#include "nUtilOpcaoMoedaFuncional_U.h"

using namespace nUtilCotacao_U;
using namespace nUtilMoeda_U;
using namespace nUtilOpcaoMoedaFuncional_U;

namespace {

class Currencies : public ContabilDeTeste {
protected:
    static constexpr int Dolar = 901, Indice = 902;
    void SetUp() override
    {
        ContabilDeTeste::SetUp();
        // The dollar is quoted daily and has a selling rate only on 01/03. The index is monthly,
        // yet has two rates in March, which shows which of them a period takes.
        Incluir("MOEDA", "CODIGOMOEDA, NOMEMOEDA, TIPOCOTACAO, NOMEPLURAL, CIFRAOMOEDA, SIMBOLOMOEDA",
                {{Dolar, "Dólar", tcDiaria, "Dólares", "US$", "USD"}, {Indice, "Unidade", tcMensal, {}, {}, "UF"}});
        Incluir("COTACAO", "CODIGOMOEDA, DATACOTACAO, VALORCOTACAO, VALORCOTACAOVENDA",
                {{Dolar, Dia("01/03/2024"), 4.80004, 4.9},
                 {Dolar, Dia("10/03/2024"), 5, {}},
                 {Indice, Dia("01/03/2024"), 2, {}},
                 {Indice, Dia("04/03/2024"), 7, {}}});
    }
};

}

TEST_F(Currencies, ACurrencyNamesItself)
{
    auto &moedas = ControleMoeda();
    EXPECT_EQ(moedas.DadosMoeda(Dolar).TextoValoresExpressosEmMoeda(), "Valores expressos em Dólares (US$)");
    EXPECT_EQ(moedas.DadosMoeda(Indice).TextoValoresExpressosEmMoeda(), "Valor expresso em Unidade (UF)");
    Incluir("MOEDA", "CODIGOMOEDA, NOMEMOEDA", {{903, "Euro"}});
    // The table was read before this row was inserted, so the currency is still unknown and gives
    // the defaults.
    EXPECT_EQ(moedas.DadosMoeda(903).NumeroDecimal(), -1);
    EXPECT_EQ(std::pair(moedas.NomeMoeda(), moedas.TipoCotacao()), std::pair(QString(), tcIndefinido));
    moedas.LimparChave();
    // LimparChave also forgot the code, so it has to be set again.
    EXPECT_EQ(moedas.DadosMoeda(903).TextoValoresExpressosEmMoeda(), "Valor expresso em Euro");
}

TEST_F(Currencies, TheSearchForAnEarlierRateMovesTheDate)
{
    // Day, kind of rate, expected rate and the day on which the search ends. On 10/03 there is no
    // selling rate, so kind 3 goes back to 01/03. Where nothing is found, the rate is 0 and the
    // date stays.
    const std::tuple<const char *, int, double, const char *> casos[] = {
        {"05/03/2024", 2, 4.80004, "01/03/2024"}, {"10/03/2024", 2, 5, "10/03/2024"}, {"10/03/2024", 3, 4.9, "01/03/2024"},
        {"11/03/2024", 3, 4.9, "01/03/2024"},     {"29/02/2024", 2, 0, "29/02/2024"}, {"01/03/2024", 1, 0, "01/03/2024"}};
    for (const auto &[dia, tipo, taxa, achada] : casos) {
        auto &cotacao = ControleMoeda().DadosMoeda(Dolar).GetCotacao(Dia(dia));
        EXPECT_EQ(cotacao.GetUltimaCotacaoValida(tipo), taxa) << dia;
        EXPECT_EQ(cotacao.DataCotacao(), Dia(achada)) << dia;
    }
}

TEST_F(Currencies, ValuesAreConvertedAtTheRateOfTheirPeriod)
{
    auto &cotacao = ControleCotacao();
    EXPECT_EQ(cotacao.DadosCotacao(Dolar, Dia("05/03/2024")).ConverterValorEmMoeda(100), 100 / 4.80004);
    EXPECT_TRUE(cotacao.UsouCotacaoRetroativa());
    // The month's first rate counts, not the later 7: 100 / 2 = 50. It lies in the same period as
    // the day asked for, so this is no step back.
    EXPECT_EQ(cotacao.DadosCotacao(Indice, Dia("05/03/2024")).ConverterValorEmMoeda(100), 50);
    EXPECT_FALSE(cotacao.UsouCotacaoRetroativa());
    const auto fevereiro = [&] { return cotacao.DadosCotacao(Indice, Dia("20/02/2024")).ConverterValorEmMoeda(100); };
    // The message names the start of the monthly period, not the day asked for.
    EXPECT_EQ(ErroDe(fevereiro), "Não foi encontrada cotações atualizadas até 01/02/2024 para a Moeda! (902 - Unidade)");
    Incluir("COTACAO", "CODIGOMOEDA, DATACOTACAO, VALORCOTACAO", {{Indice, Dia("01/02/2024"), 4}});
    cotacao.LimparChave();
    EXPECT_EQ(fevereiro(), 25);
}

TEST_F(Currencies, AnEstablishmentWithoutOptionsFollowsTheHeadOffice)
{
    Incluir("CFGEMPRESACTB", "CODIGOEMPRESA", {{1}});
    Incluir("OPCAOMOEDAFUNCIONAL", "CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL, DATAFINAL, CODIGOMOEDA",
            {{1, 1, Dia("01/01/2020"), {}, Dolar},
             {1, 1, Dia("01/01/2022"), Dia("31/12/2022"), Indice},
             {1, 2, Dia("01/01/2023"), {}, Indice}});
    auto &opcao = ControleOpcaoMoedaFuncional();
    // Final dates are inclusive. Establishment 2 has an option of its own, so it doesn't follow
    // establishment 1 even on a day before that option starts; establishment 3 has none and does.
    const std::tuple<int, int, const char *, int> casos[] = {{1, 1, "31/12/2019", -1},     {1, 1, "01/01/2020", Dolar},
                                                             {1, 1, "31/12/2022", Indice}, {1, 2, "31/12/2022", -1},
                                                             {2, 1, "31/12/2022", -1},     {1, 3, "10/03/2024", Dolar}};
    for (const auto &[empresa, estab, dia, moeda] : casos) {
        opcao.CodigoEmpresa = empresa;
        opcao.CodigoEstab = estab;
        opcao.DataOpcao = Dia(dia);
        EXPECT_EQ(opcao.CodigoMoeda(), moeda) << estab << ' ' << dia;
    }
    // The key is still that of the last case, establishment 3 on 10/03/2024.
    EXPECT_EQ(opcao.CifraOuSimbolo(), "US$");
    EXPECT_EQ(opcao.Cotacao().ValorCotacaoCompra(), 5);
    // The period ends on the very day on which the option of 2022 starts.
    EXPECT_TRUE(opcao.TemFilialComOpcaoValida(1, Indice, "", Dia("01/01/2021"), Dia("01/01/2022")));
    // Only the open option of establishment 2 reaches this period.
    EXPECT_TRUE(opcao.TemFilialComOpcaoValida(1, Indice, "", Dia("01/01/2024"), Dia("01/01/2025")));
    EXPECT_FALSE(opcao.TemFilialComOpcaoValida(1, Indice, "", Dia("01/01/2021"), Dia("31/12/2021")));
    Executar("delete from OPCAOMOEDAFUNCIONAL where CODIGOESTAB = 2");
    EXPECT_TRUE(opcao.TemFilialComOpcaoValida(1, Indice, "", Dia("31/12/2021"), Dia("01/01/2023"))) << "within the period";
    EXPECT_FALSE(opcao.TemFilialComOpcaoValida(2, Dolar, "", Dia("01/01/2024"), Dia("01/01/2025")));
}
