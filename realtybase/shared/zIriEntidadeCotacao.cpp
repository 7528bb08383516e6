/*
 * Reads the monthly CUB values out of the HTML of four pages by looking for fixed pieces of
 * markup. The factory picks a reader for the site; the reader loads the page into a TnPagina,
 * which it consumes from front to back, and passes what it finds to Acrescentar, which drops
 * values and dates that can't be used. Since text that was passed is gone, marks must be sought in
 * the order in which they stand on the page. A mark that is missing ends or shortens the result
 * and raises nothing.
 */
#include "zIriEntidadeCotacao.h"
#include "nHTTP.h"
#include "nUtil.h"
#include <array>

using namespace zIriTipos;

namespace zIriEntidadeCotacao {

namespace {

constexpr int Anos = 5; ///< that are read, with the current one

using TnMeses = std::array<QStringView, 12>;
constexpr TnMeses Meses{u"Janeiro", u"Fevereiro", u"Março",    u"Abril",   u"Maio",     u"Junho",
                        u"Julho",   u"Agosto",    u"Setembro", u"Outubro", u"Novembro", u"Dezembro"};
// For a page that writes its months with entities: the names are compared with the raw HTML, so
// "Março" would not be found there.
constexpr TnMeses MesesHTML{u"Janeiro", u"Fevereiro", u"Mar&ccedil;o", u"Abril",   u"Maio",     u"Junho",
                            u"Julho",   u"Agosto",    u"Setembro",     u"Outubro", u"Novembro", u"Dezembro"};
// Three letters are enough to tell the months apart and stop before the "ç", so "Março" and
// "Mar&ccedil;o" both match "Mar".
constexpr TnMeses MesesCurtos{u"Jan", u"Fev", u"Mar", u"Abr", u"Mai", u"Jun", u"Jul", u"Ago", u"Set", u"Out", u"Nov", u"Dez"};

/// What is still to be read of a page.
class TnPagina {
public:
    // Fetches the page at once, so an error in fetching leaves the constructor. The "&nbsp;" go
    // out here because they would otherwise stick to the figures.
    explicit TnPagina(TnSiteDadosCUB site) : texto(GetURLAsString(DescricaoSiteDadosCub(site)).remove("&nbsp;")) {}

    qsizetype Achar(const QString &marca) const { return texto.indexOf(marca); }
    /// Goes on behind the mark; stays where it is when there is none.
    bool CortarApos(const QString &marca)
    {
        const qsizetype posicao = Achar(marca);
        if (posicao >= 0)
            texto.remove(0, posicao + marca.size());
        return posicao >= 0;
    }
    void TerminarEm(const QString &marca) { texto = Ate(marca); }
    /// All the rest where the mark is missing.
    QString Ate(const QString &marca) const { return texto.left(Achar(marca)); }

private:
    QString texto;
};

/// "1.234,56"; 0 for anything else.
double LerValor(const QString &texto) { return StrToFloatDef(Trim(texto).remove(u'.')); }

// The one place where quotations are added. An empty or unreadable cell has become 0 by now and is
// left out, as is a year or month that makes no date.
void Acrescentar(std::vector<TnCotacaoMoeda> &cotacoes, double valor, int ano, int mes)
{
    if (TDateTime data; valor > 0 && TryEncodeDate(ano, mes, 1, data))
        cotacoes.push_back({valor, data});
}

class TnBuscadorDadosCubTarvelaSC : public TnBuscadorDadosCub {
public:
    std::vector<TnCotacaoMoeda> Buscar() override
    {
        std::vector<TnCotacaoMoeda> cotacoes;
        const int atual = YearOf(Date());
        // Five years with the current one: for 2024 this runs from 2020 to 2024, so the result is
        // in rising order.
        for (int ano = atual - Anos + 1; ano <= atual; ++ano)
            LerAno(ano, cotacoes);
        return cotacoes;
    }

private:
    // Loads the page anew for each year, because the search eats the text before the heading. So
    // the order of the years on the page doesn't matter.
    static void LerAno(int ano, std::vector<TnCotacaoMoeda> &cotacoes)
    {
        const QString titulo =
            "<p class=\"texto-padrao-interno\" style=\"margin-top: 15px; color: #e52a33; font-family: Montserrat, sans-serif; font-size: 20px;\">";
        const QString celula = "<td>", fim = "</td>";
        TnPagina pagina(cubTarvela);
        if (!pagina.CortarApos(titulo + QString::number(ano)) || !pagina.CortarApos("<tbody class=\"tabela-horarios-conteudo\">"))
            return;
        // Cuts the text off at the end of this year's table; otherwise the search for cells would
        // run on into the table of the next heading.
        pagina.TerminarEm("</tbody>");
        // Six cells a row: the month is in the second and the value in the third.
        for (size_t linha = 0; linha < Meses.size() && pagina.CortarApos(celula) && pagina.CortarApos(celula); ++linha) {
            const QString nome = Trim(pagina.Ate(fim)).left(3);
            const auto mes = std::ranges::find(MesesCurtos, nome);
            if (!pagina.CortarApos(celula))
                return;
            // A row with another label, such as "Total", adds nothing, but its cells still have to
            // be passed.
            if (mes != MesesCurtos.end())
                Acrescentar(cotacoes, LerValor(pagina.Ate(fim)), ano, int(mes - MesesCurtos.begin()) + 1);
            // The loop's condition took two cells and the value a third; these three complete the
            // row, so that the next round starts at a first cell again.
            for (int resto = 0; resto < 3; ++resto)
                pagina.CortarApos(celula);
        }
    }
};

// This page shows a single month, so the result has one quotation or none.
class TnBuscadorDadosCubFlorianopolisSC : public TnBuscadorDadosCub {
public:
    std::vector<TnCotacaoMoeda> Buscar() override
    {
        const QString fim = "</div>";
        std::vector<TnCotacaoMoeda> cotacoes;
        TnPagina pagina(cubFlorianopolis);
        if (!pagina.CortarApos("<div class=\"data-cub\">"))
            return cotacoes;
        const QString data = pagina.Ate(fim);
        // The date reads like "Mai/2024"; the first short name found anywhere in it decides the
        // month, with case respected.
        const auto mes = std::ranges::find_if(MesesCurtos, [&](QStringView nome) { return data.contains(nome); });
        if (mes != MesesCurtos.end() && pagina.CortarApos(fim) && pagina.CortarApos("<div class=\"valorM2\">")) {
            // The digits alone; the last two are cents. The unit's "²" isn't one of them.
            const double valor = LimparStrToInteger(pagina.Ate(fim).remove("&sup2")).toDouble() / 100;
            // "Mai/2024" and "R$ 1.234,56/m&sup2;" give 123456 / 100 = 1234.56 for 1 May 2024; the
            // year is made of the digits of the date.
            Acrescentar(cotacoes, valor, LimparStrToInteger(data).toInt(), int(mes - MesesCurtos.begin()) + 1);
        }
        return cotacoes;
    }
};

/// What stands around the years, months and values of a page.
struct TnMarcas {
    TnSiteDadosCUB Site;
    const TnMeses &Nomes;
    // The year follows Ano directly. AntesMes, a name and DepoisMes together form the label that
    // is searched for, so a month's name in running text isn't taken for one.
    QStringView Ano, AntesMes, DepoisMes, AntesValor, DepoisValor;
};
// The text before a month and before a value is the same here, so the label has to be cut away
// before the value is sought.
constexpr TnMarcas MarcasBlumenau{cubBlumenau,
                                  MesesHTML,
                                  u"<font color=\"#FFFFFF\" size=\"2\" face=\"Verdana\"><strong>",
                                  u"<font color=\"#000000\" size=\"1\" face=\"Verdana\">",
                                  u"</font></div></td>",
                                  u"<font color=\"#000000\" size=\"1\" face=\"Verdana\">",
                                  u"</font></td>"};
constexpr TnMarcas MarcasJoinville{cubJoinville, Meses,   u"<h2 class=\"title_verde\">CUB SC 2006 | Ano ", u"<td>", u"</td>",
                                   u"<td>",      u"</td>"};

// Reads pages that list the years from the newest down, each with its months below it. The marks
// are a template argument, so the sites share the search and differ only in their constants.
template <const TnMarcas &Marcas> class TnBuscadorPorAno : public TnBuscadorDadosCub {
public:
    std::vector<TnCotacaoMoeda> Buscar() override
    {
        std::vector<TnCotacaoMoeda> cotacoes;
        TnPagina pagina(Marcas.Site);
        const auto titulo = [](int ano) { return Marcas.Ano.toString() + QString::number(ano); };
        const int atual = YearOf(Date());
        for (int ano = atual; ano > atual - Anos; --ano) {
            // A year that isn't on the page leaves the text where it is, and the next older one is
            // tried.
            if (!pagina.CortarApos(titulo(ano)))
                continue;
            for (size_t mes = 0; mes < Marcas.Nomes.size(); ++mes) {
                const QString rotulo = Marcas.AntesMes.toString() + Marcas.Nomes[mes].toString() + Marcas.DepoisMes.toString();
                // The label may belong to an older year. With no December under 2024, the one
                // found stands behind the heading of 2023 and is skipped; without a heading for
                // the year before there is no such limit.
                const qsizetype posicao = pagina.Achar(rotulo), anoAnterior = pagina.Achar(titulo(ano - 1));
                if (posicao < 0 || (anoAnterior >= 0 && anoAnterior < posicao))
                    continue;
                pagina.CortarApos(rotulo);
                if (!pagina.CortarApos(Marcas.AntesValor.toString()))
                    return cotacoes;
                Acrescentar(cotacoes, LerValor(pagina.Ate(Marcas.DepoisValor.toString())), ano, int(mes) + 1);
                // Goes past the value, so that the next month is sought behind it; this also holds
                // when the value was empty and not added.
                pagina.CortarApos(Marcas.DepoisValor.toString());
            }
        }
        return cotacoes;
    }
};
using TnBuscadorDadosCubBlumenauSC = TnBuscadorPorAno<MarcasBlumenau>;
using TnBuscadorDadosCubJoinvilleSC = TnBuscadorPorAno<MarcasJoinville>;

}

// The caller owns the reader and must check for null, which comes back for a value outside the
// four cases.
std::unique_ptr<TnBuscadorDadosCub> TnBuscadorDadosCubFactory::CriarInstancia(TnSiteDadosCUB site)
{
    switch (site) {
    case cubTarvela: return std::make_unique<TnBuscadorDadosCubTarvelaSC>();
    case cubFlorianopolis: return std::make_unique<TnBuscadorDadosCubFlorianopolisSC>();
    case cubBlumenau: return std::make_unique<TnBuscadorDadosCubBlumenauSC>();
    case cubJoinville: return std::make_unique<TnBuscadorDadosCubJoinvilleSC>();
    }
    return nullptr;
}

QString GetURLAsString(const QString &endereco) { return DecodificarPagina(TnHTTP().GetHttps(endereco)); }

}
