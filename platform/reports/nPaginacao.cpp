/*
 * Turns the tables of a report into pages of placed texts and grey bands. Every column is measured
 * before the first page is opened, because the widths decide whether the sheet is turned, and that
 * gives the room to the right and below. A table whose columns fit on one sheet is written once;
 * otherwise it gets a column of row numbers and is written once for each group of columns. All
 * writing moves the shared y down the page, and the head and rows rely on the table and column
 * pointers that were set before them. Page numbers come last, when the count is known.
 */
#include "nDateUtil.h"
#include "nDesenhoPagina.h"
#include <QFontMetricsF>
#include <QHash>
#include <numeric>

namespace {

constexpr double Margem = TnPagina::Margem;
constexpr double Folga = 5;        ///< at each side of a cell's text
constexpr double Respiro = 2;      ///< above and below it
constexpr double MenorTexto = 110; ///< a column of text isn't squeezed further
// Free space between the lowest row and the line with the page number. That line starts where the
// lower margin begins, at 1123 - 40 = 1083 on an upright sheet.
constexpr double Rodape = 20;

/// A size of letters, and how much room texts take in it.
class TnLetra {
public:
    TnLetra(int tamanho, bool negrito)
        : Tamanho(tamanho), Negrito(negrito), Altura(tamanho * 1.25), medidas(FonteRelatorio(tamanho, negrito))
    {}

    const int Tamanho;
    const bool Negrito;
    const double Altura;

    /// Of its longest line.
    double Largura(QStringView texto) const
    {
        double maior = 0, linha = 0;
        // A line break sets the running width back to 0, so the result is that of the widest line
        // and not the sum of them all.
        for (const QChar letra : texto)
            maior = std::max(maior, linha = letra == '\n' ? 0 : linha + Largura(letra));
        return maior;
    }

    /// Lines end at blanks; a word that is wider than the room is cut.
    QStringList Quebrar(const QString &texto, double largura) const
    {
        // The result has at least one line, even for an empty text.
        QStringList linhas;
        for (QString resto : QString(texto).remove('\r').replace('\t', ' ').trimmed().split('\n')) {
            for (qsizetype cabem; (cabem = Cabem(resto, largura)) < resto.size();) {
                // The search for a blank starts at the first letter that no longer fits. With room
                // for 4 letters, "casa azul" therefore ends its line after "casa" at index 4.
                // Without a blank after the first letter, the cut is at the room's end.
                const qsizetype branco = resto.lastIndexOf(' ', cabem), fim = branco > 0 ? branco : cabem;
                linhas << resto.left(fim);
                resto = resto.mid(fim).trimmed();
            }
            linhas << resto;
        }
        return linhas;
    }

private:
    double Largura(QChar letra) const
    {
        // A width of 0 means that the letter wasn't measured yet. Each one is measured once and
        // then taken from the table, which matters because every letter of every row passes here.
        double &largura = larguras[letra];
        return largura > 0 ? largura : largura = medidas.horizontalAdvance(letra);
    }
    qsizetype Cabem(const QString &texto, double largura) const
    {
        qsizetype letras = 0;
        // The 0.01 absorbs rounding: a column that is exactly as wide as its longest text must not
        // wrap it.
        for (double usada = 0; letras < texto.size() && (usada += Largura(texto[letras])) <= largura + 0.01;)
            ++letras;
        // At least one letter, however narrow the room, or the loop in Quebrar would never end.
        return std::max<qsizetype>(letras, 1);
    }

    QFontMetricsF medidas;
    mutable QHash<QChar, double> larguras;
};

// The widths of one column. Coluna is its index in the table, since a sheet may hold only some
// columns and in another order. Minima is the least it accepts, Natural what it takes without
// wrapping, and Repartir sets Largura.
struct TnMedida {
    size_t Coluna;
    double Minima, Natural, Largura = 0;
};
using TnMedidas = std::vector<TnMedida>;

double Somar(const TnMedidas &medidas, double TnMedida::*qual)
{
    return std::accumulate(medidas.begin(), medidas.end(), 0.0, [&](double soma, const TnMedida &medida) { return soma + medida.*qual; });
}

/// The columns that share a sheet. Each further sheet repeats the first ones, by which a row is recognised.
std::vector<TnMedidas> Repartir(const TnMedidas &medidas, double largura, size_t repetidas = 1)
{
    std::vector<TnMedidas> folhas(1);
    for (const TnMedida &medida : medidas) {
        // A sheet takes at least one column beyond the repeated ones, even if that is too wide.
        // With a width of 714 and minima of 100, 300, 300 and 200, the first sheet holds 700; the
        // fourth column would make 900, so it starts a second sheet behind a copy of the first
        // column.
        if (folhas.back().size() > repetidas && Somar(folhas.back(), &TnMedida::Minima) + medida.Minima > largura)
            folhas.push_back({medidas.begin(), medidas.begin() + ptrdiff_t(repetidas)});
        folhas.back().push_back(medida);
    }
    for (TnMedidas &folha : folhas) {
        // Those that lack least are served first, so that one long text doesn't make all others wrap.
        std::vector<TnMedida *> fila;
        for (TnMedida &medida : folha)
            fila.push_back(&medida);
        // Only the pointers are sorted; the columns keep their order on the sheet.
        std::ranges::sort(fila, {}, [](const TnMedida *medida) { return medida->Natural - medida->Minima; });
        double sobra = std::max(largura - Somar(folha, &TnMedida::Minima), 0.0), esperam = double(fila.size());
        // Each column gets what it lacks, but no more than an equal part of what is left. With a
        // width of 300, minima of 100 and 100 and natural widths of 120 and 400, the first takes
        // 20 of the spare 100 and the second the other 80.
        for (TnMedida *medida : fila) {
            const double parte = std::min(medida->Natural - medida->Minima, sobra / esperam--);
            medida->Largura = medida->Minima + parte;
            sobra -= parte;
        }
        // Room that no column needs is spread in proportion, so that the table fills the sheet:
        // widths of 100 and 200 in 714 become 238 and 476. The total is taken before the loop
        // changes the widths.
        const double total = Somar(folha, &TnMedida::Largura);
        for (TnMedida &medida : folha)
            medida.Largura += sobra * medida.Largura / total;
    }
    return folhas;
}

class TnPaginador {
public:
    explicit TnPaginador(TnRelatorio &relatorio) : relatorio(relatorio) {}

    void Paginar()
    {
        std::vector<TnMedidas> medidas;
        for (const TnTabelaRelatorio &cada : relatorio.Tabelas) {
            medidas.push_back(Medir(cada));
            // One wide table turns the whole report, and a report that is turned already stays so.
            // Tables of up to three columns don't turn it; their texts wrap instead.
            relatorio.Paisagem |= medidas.back().size() > 3 && Somar(medidas.back(), &TnMedida::Natural) > TnPagina::Menor - 2 * Margem;
        }
        largura = relatorio.Papel().width() - 2 * Margem;
        fundo = relatorio.Papel().height() - Margem - Rodape;
        // Opened before the tables, so that a report without any still has a page.
        NovaPagina();
        for (size_t i = 0; i < medidas.size(); ++i)
            if (const auto folhas = Repartir(medidas[i], largura); folhas.size() == 1)
                Tabela(relatorio.Tabelas[i], folhas.front());
            else
                LadoALado(relatorio.Tabelas[i], std::move(medidas[i]));
        Numerar();
    }

private:
    TnMedidas Medir(const TnTabelaRelatorio &dados) const
    {
        TnMedidas medidas;
        for (size_t i = 0; i < dados.Colunas.size(); ++i)
            medidas.push_back(Medir(dados, i));
        return medidas;
    }
    TnMedida Medir(const TnTabelaRelatorio &dados, size_t coluna) const
    {
        const auto &[caption, numero, quebra] = dados.Colunas[coluna];
        double conteudo = 0, palavra = 0;
        // Each row is measured in its own letters, as bold ones are wider. A row with fewer cells
        // than columns counts as empty there.
        for (size_t linha = 0; linha < dados.Linhas.size(); ++linha)
            conteudo = std::max(conteudo, Letra(dados, linha).Largura(dados.Linhas[linha].value(qsizetype(coluna))));
        for (const QString &parte : caption.split(' '))
            palavra = std::max(palavra, negrito.Largura(parte));
        // A caption may wrap between words but isn't cut within one, so its longest word is a
        // lower limit. A wrapping column with content of 300 and a longest word of 45 has a
        // minimum of 110, which makes 120 with the space at both sides.
        const double minima = std::max(palavra, quebra ? std::min(conteudo, MenorTexto) : conteudo);
        return {coluna, minima + 2 * Folga, std::max({minima, conteudo, negrito.Largura(caption)}) + 2 * Folga};
    }

    /// The columns go over several sheets. Many rows may have the same in the first one: a number tells which belong together.
    void LadoALado(TnTabelaRelatorio numerada, TnMedidas medidas)
    {
        const size_t coluna = numerada.Colunas.size();
        numerada.Colunas.push_back({"Nº", true, false});
        for (size_t i = 0; i < numerada.Linhas.size(); ++i) {
            // Brings short and long rows to the same length, so that the number lands at the index
            // of its column.
            numerada.Linhas[i].resize(qsizetype(coluna));
            numerada.Linhas[i] << QString::number(i + 1);
        }
        // The number is the last column of the table but the first on the sheet. Repartir then
        // repeats two columns: the number and the table's own first one.
        medidas.insert(medidas.begin(), Medir(numerada, coluna));
        for (const TnMedidas &folha : Repartir(medidas, largura, 2))
            Tabela(numerada, folha);
        // The numbered copy ends with this method. A later table could get the same address, and
        // Tabela would take it for the rest of this one.
        tabela = nullptr;
    }

    const TnLetra &Letra(const TnTabelaRelatorio &dados, size_t linha) const { return dados.EmNegrito.contains(linha) ? negrito : normal; }
    TnPagina &Pagina() { return relatorio.Paginas.back(); }
    void Regua(int cinza) { Pagina().Faixas.push_back({{Margem, y, largura, 0.8}, cinza}); }

    void Paragrafo(const QString &texto, const TnLetra &letra)
    {
        if (texto.isEmpty())
            return;
        // What goes beyond 12 lines is dropped, which limits how much of each page a long head can
        // take.
        for (const QString &linha : letra.Quebrar(texto, largura).mid(0, 12)) {
            Pagina().Textos.push_back({{Margem, y, largura, letra.Altura}, linha, Qt::AlignLeft, letra.Tamanho, letra.Negrito});
            y += letra.Altura;
        }
        y += Respiro;
    }

    void NovaPagina()
    {
        relatorio.Paginas.emplace_back().CodigoEmpresa = relatorio.CodigoEmpresa;
        y = Margem;
        Paragrafo(relatorio.Emitente, normal);
        Paragrafo(relatorio.Titulo, titulo);
        Paragrafo(relatorio.Parametros.join("   |   "), normal);
        y += 8;
        // While y is still here, the page has no table yet; Tabela uses this to avoid leaving a
        // page empty.
        topo = y;
    }

    void Cabecalho()
    {
        Paragrafo(tabela->Titulo, negrito);
        QStringList captions;
        for (const auto &coluna : tabela->Colunas)
            captions << coluna.Caption;
        const auto celulas = Quebrar(captions, negrito);
        Regua(0);
        // Regua doesn't move y. This step keeps its line of 0.8 clear of the shade that follows.
        y += 1;
        Escrever(celulas, 0, Linhas(celulas), negrito, 225);
        Regua(0);
        y += 1;
    }

    void Tabela(const TnTabelaRelatorio &dados, const TnMedidas &folha)
    {
        // The rest of a table's columns begins on a new page, and so does a head that no row would follow.
        if (y > topo && (tabela == &dados || y + 100 > fundo))
            NovaPagina();
        tabela = &dados;
        colunas = &folha;
        Cabecalho();
        // The height that a row may have and still be kept whole, with 80 set aside for the
        // table's head. With topo at 100 on an upright sheet this is 1063 - 100 - 80 = 883: a row
        // of 70 lines takes 875 and moves to the next page in one piece, one of 71 is split.
        const double corpo = fundo - topo - 80;
        for (size_t i = 0; i < dados.Linhas.size(); ++i) {
            const TnLetra &letra = Letra(dados, i);
            const auto celulas = Quebrar(dados.Linhas[i], letra);
            const qsizetype total = Linhas(celulas);
            const bool junta = double(total) * normal.Altura <= corpo;
            for (qsizetype feitas = 0; feitas < total;) {
                if (Cabem() < (junta ? total : 1)) {
                    NovaPagina();
                    Cabecalho();
                }
                // At least one line is written in each pass, so the loop ends even if a tall head
                // leaves no room.
                const qsizetype agora = std::clamp<qsizetype>(Cabem(), 1, total - feitas);
                Escrever(celulas, feitas, agora, letra, i % 2 ? 244 : 255);
                feitas += agora;
            }
        }
        Regua(150);
        y += 4;
        const size_t quantos = dados.Linhas.size();
        Paragrafo(quantos == 0 ? "Nenhum registro." : quantos == 1 ? "1 registro" : QString("%1 registros").arg(quantos), normal);
        y += 14;
    }

    // Rounded down: with y at 1000 and fundo at 1063, 59 / 12.5 gives 4 lines. Bold rows have the
    // same size of letters, so the height holds for them too.
    qsizetype Cabem() const { return qsizetype((fundo - y - 2 * Respiro) / normal.Altura); }

    std::vector<QStringList> Quebrar(const QStringList &textos, const TnLetra &letra) const
    {
        std::vector<QStringList> celulas;
        for (const TnMedida &medida : *colunas)
            celulas.push_back(letra.Quebrar(textos.value(qsizetype(medida.Coluna)), medida.Largura - 2 * Folga));
        return celulas;
    }
    static qsizetype Linhas(const std::vector<QStringList> &celulas)
    {
        // Starts at 1, so that a row without any text still takes the height of a line.
        return std::accumulate(celulas.begin(), celulas.end(), qsizetype(1),
                               [](qsizetype maior, const QStringList &celula) { return std::max(maior, celula.size()); });
    }

    void Escrever(const std::vector<QStringList> &celulas, qsizetype primeira, qsizetype quantas, const TnLetra &letra, int cinza)
    {
        const double altura = double(quantas) * letra.Altura + 2 * Respiro;
        if (cinza < 255)
            Pagina().Faixas.push_back({{Margem, y, largura, altura}, cinza});
        double x = Margem;
        for (size_t c = 0; c < celulas.size(); ++c) {
            const TnMedida &medida = (*colunas)[c];
            const Qt::Alignment lado = tabela->Colunas[medida.Coluna].Numero ? Qt::AlignRight : Qt::AlignLeft;
            for (qsizetype i = 0; i < quantas; ++i)
                if (const QString texto = celulas[c].value(primeira + i); !texto.isEmpty())
                    Pagina().Textos.push_back(
                        {{x + Folga, y + Respiro + double(i) * letra.Altura, medida.Largura - 2 * Folga, letra.Altura},
                         texto,
                         lado,
                         letra.Tamanho,
                         letra.Negrito});
            x += medida.Largura;
        }
        y += altura;
    }

    void Numerar()
    {
        // The time is read once, so that all pages show the same.
        const QString emissao = FormatDateTime("'Emitido em' dd/mm/yyyy hh:nn", Now());
        const QRectF area(Margem, fundo + Rodape, largura, normal.Altura);
        size_t numero = 0;
        for (TnPagina &pagina : relatorio.Paginas) {
            pagina.Textos.push_back({area, emissao, Qt::AlignLeft, 9});
            pagina.Textos.push_back({area, QString("Página %1 de %2").arg(++numero).arg(relatorio.Paginas.size()), Qt::AlignRight, 9});
        }
    }

    TnRelatorio &relatorio;
    const TnLetra normal{10, false}, negrito{10, true}, titulo{16, true};
    const TnTabelaRelatorio *tabela = nullptr;
    const TnMedidas *colunas = nullptr;
    // y is where the next thing is written, topo where the tables begin below the page's head, and
    // fundo the limit for rows.
    double largura = 0, topo = 0, fundo = 0, y = 0;
};

}

void TnRelatorio::Paginar()
{
    // Tables that are added after the first call don't show, as the pages are kept.
    if (Paginas.empty())
        TnPaginador(*this).Paginar();
}
