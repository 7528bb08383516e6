/*
 * Runs the readers of the unions' pages against a local server that hands out small imitations of
 * those pages. The fixture fixes the clock and points the four sites at that server; Buscar then
 * sets the answer, runs one reader and flattens its result to text, so that values, months and
 * their order are compared at once.
 */
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nVariant.h"
#include "zIriEntidadeCotacao.h"
#include <gtest/gtest.h>

using namespace zIriEntidadeCotacao;
using namespace zIriTipos;

namespace {

struct Cotacoes : testing::Test {
    TnServidorDeTeste servidor;

    void SetUp() override
    {
        // With June 2024 as today the readers ask for the years 2020 to 2024, which is why the
        // 2019 table below must not show up.
        FixarRelogio(EncodeDate(2024, 6, 15));
        for (const char *site : {"CUBTarvela", "CUBFlorianopolis", "CUBBlumenau", "CUBJoinville"})
            CriarINIProduto().Gravar("Enderecos", site, servidor.Endereco());
    }
    void TearDown() override { FixarRelogio({}); }

    /// The union's values as "2024-3 1234.56".
    QString Buscar(TnSiteDadosCUB site, const QString &pagina)
    {
        // The reader of Tarvela fetches its page once for each year, so this one answer has to
        // serve five requests.
        servidor.Respostas = {{200, pagina.toUtf8()}};
        QStringList valores;
        for (const TnCotacaoMoeda &cotacao : TnBuscadorDadosCubFactory::CriarInstancia(site)->Buscar()) {
            EXPECT_EQ(DayOf(cotacao.Data), 1);
            valores << QString("%1-%2 %3").arg(YearOf(cotacao.Data)).arg(MonthOf(cotacao.Data)).arg(NumeroParaTexto(cotacao.Valor));
        }
        return valores.join(", ");
    }
};

}

TEST_F(Cotacoes, OfTarvelaStandInRowsOfSixCells)
{
    const QString titulo =
        R"(<p class="texto-padrao-interno" style="margin-top: 15px; color: #e52a33; font-family: Montserrat, sans-serif; font-size: 20px;">%1</p>)"
        R"(<table><tbody class="tabela-horarios-conteudo">%2</tbody></table>)";
    const QString linha = "<tr><td>x</td><td> %1 </td><td>&nbsp;%2 </td><td>1,00</td><td>2,00</td><td>3,00</td></tr>";
    const QString pagina =
        titulo.arg("2024",
                   linha.arg("Março", "1.234,56") + linha.arg("Abril", "0,00") + linha.arg("Total", "9,00") + linha.arg("Maio", "2,50"))
        + titulo.arg("2023", linha.arg("Mar&ccedil;o", "1.100,00")) + titulo.arg("2019", linha.arg("Janeiro", "5,00"));
    // Years come oldest first. April is missing because its value is 0, "Total" because it is no
    // month, and "Mar&ccedil;o" is found by its first three letters.
    EXPECT_EQ(Buscar(cubTarvela, pagina), "2023-3 1100, 2024-3 1234.56, 2024-5 2.5");
}

TEST_F(Cotacoes, OfFlorianopolisIsTheLatestOne)
{
    const QString pagina = R"(<div class="data-cub"> Mai/2024 </div><div class="valorM2">R$ %1/m&sup2;</div>)";
    EXPECT_EQ(Buscar(cubFlorianopolis, pagina.arg("1.234,56")), "2024-5 1234.56");
    // A page without an amount reads as 0, which is not kept as a quotation.
    EXPECT_EQ(Buscar(cubFlorianopolis, pagina.arg("")), "");
    EXPECT_EQ(Buscar(cubFlorianopolis, "<html>"), "");
}

TEST_F(Cotacoes, OfBlumenauAndJoinvilleStandBelowTheirYear)
{
    const struct {
        TnSiteDadosCUB site;
        QString ano, mes, marco;
    } paginas[] = {
        {cubBlumenau, R"(<font color="#FFFFFF" size="2" face="Verdana"><strong>%1</strong>)",
         R"(<td><div><font color="#000000" size="1" face="Verdana">%1</font></div></td><td><font color="#000000" size="1" face="Verdana">&nbsp;%2</font></td>)",
         "Mar&ccedil;o"},
        {cubJoinville, R"(<h2 class="title_verde">CUB SC 2006 | Ano %1</h2>)", "<td>%1</td><td>%2</td>", "Março"},
    };
    // December stands only under 2023: the search for it in 2024 must stop at the heading of 2023
    // instead of taking 4 for 2024. April has an empty value and drops out.
    for (const auto &pagina : paginas)
        EXPECT_EQ(Buscar(pagina.site,
                         pagina.ano.arg("2024") + pagina.mes.arg("Janeiro", "1.234,56") + pagina.mes.arg(pagina.marco, "2,00")
                             + pagina.mes.arg("Abril", "") + pagina.ano.arg("2023") + pagina.mes.arg("Janeiro", "3,00")
                             + pagina.mes.arg("Dezembro", "4,00")),
                  "2024-1 1234.56, 2024-3 2, 2023-1 3, 2023-12 4");
}

TEST_F(Cotacoes, NeedAPageThatAnswers)
{
    servidor.Respostas = {{500, ""}};
    EXPECT_THROW(TnBuscadorDadosCubFactory::CriarInstancia(cubBlumenau)->Buscar(), Exception);
    // A number that names no site gives a null pointer and not an exception.
    EXPECT_EQ(TnBuscadorDadosCubFactory::CriarInstancia(TnSiteDadosCUB(3)), nullptr);
}
