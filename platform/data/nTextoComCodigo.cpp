/*
 * Turns a model such as "DP{CODIGOPESSOA:8}{CHAVEDUPLICATAENT:10}" into pieces of SQL that find,
 * take apart and rebuild texts of that form. LerLista makes one entry for every pair of column and
 * model in a resource. Trechos works out where each number stands, and Condicao, Valor and Montar
 * all build on it, so that they agree on the positions. Nothing here runs a statement.
 */
#include "nTextoComCodigo.h"
#include "nUtilArquivo.h"
#include <QRegularExpression>

namespace {

/// A number of the text, with the letters before it. Start and length are expressions.
struct TnTrecho {
    QString Antes, Coluna;
    int Digitos;
    QString Inicio, Tamanho;
};

// Each start adds up the lengths before it: in "DP{CODIGOPESSOA:8}{CHAVEDUPLICATAENT:10}" the
// numbers start at "1 + 2" and "1 + 2 + 8 + 0".
std::vector<TnTrecho> Trechos(const TnTextoComCodigo &texto)
{
    // The lookahead captures the text behind a number without consuming it, since the next match
    // needs it as its own Antes.
    static const QRegularExpression trecho(R"(([^{]*)\{(\w+):?(\d*)\}(?=([^{]*)))");
    const QString coluna = texto.Tabela + '.' + texto.Coluna;
    std::vector<TnTrecho> trechos;
    QString inicio = "1";
    for (const auto &achado : trecho.globalMatch(texto.Modelo)) {
        inicio += QString(" + %1").arg(achado.capturedLength(1));
        // Without digits, a number ends where the text behind it is first found; with nothing
        // behind it, it takes up to 18 characters.
        const QString tamanho = achado.capturedLength(3) ? achado.captured(3)
            : achado.capturedLength(4)                   ? QString("position('%1', %2) - (%3)").arg(achado.captured(4), coluna, inicio)
                                                         : "18";
        trechos.push_back({achado.captured(1), achado.captured(2), achado.captured(3).toInt(), inicio, tamanho});
        inicio += " + " + tamanho;
    }
    return trechos;
}

std::vector<TnTextoComCodigo> LerLista()
{
    std::vector<TnTextoComCodigo> textos;
    QStringList colunas;
    for (const QString &linha : LerArquivo(":/texts_with_codes.txt").split('\n')) {
        const QString item = linha.trimmed();
        if (item.isEmpty() || item.startsWith('#'))
            continue;
        // Unindented lines name the columns for the indented ones below, so the untrimmed line has
        // to be tested.
        if (!linha.startsWith(' ')) {
            colunas = item.split(' ');
            continue;
        }
        const QString forma = item.section(" with ", 0, 0), deFora = item.section(" with ", 1);
        // Master first, then models, parted by exactly one space: an empty word would count as a
        // model.
        QStringList palavras = forma.section(" where ", 0, 0).split(' ');
        TnTextoComCodigo texto{.Mestre = palavras.takeFirst(), .Restricao = forma.section(" where ", 1)};
        texto.Parte = palavras.removeAll("part") > 0;
        if (!deFora.isEmpty())
            texto.DeFora = {{deFora.section(' ', 0, 0), deFora.section(' ', 1)}};
        for (const QString &coluna : colunas)
            for (const QString &modelo : palavras) {
                texto.Tabela = coluna.section('.', 0, 0);
                texto.Coluna = coluna.section('.', 1);
                texto.Modelo = modelo;
                textos.push_back(texto);
            }
    }
    return textos;
}

}

const std::vector<TnTextoComCodigo> &TextosComCodigo()
{
    static const std::vector<TnTextoComCodigo> textos = LerLista();
    return textos;
}

bool TnTextoComCodigo::Tem(const QString &coluna) const
{
    // The character after the name keeps CODIGO from matching {CODIGOPESSOA:8}.
    return Modelo.contains('{' + coluna + ':') || Modelo.contains('{' + coluna + '}');
}

QString TnTextoComCodigo::Candidatas() const
{
    // A restriction has to begin with a column name, as the table is put before it. Without one, a
    // model that begins with a number gives like '%'.
    return Restricao.isEmpty() ? QString("%1.%2 like '%3%'").arg(Tabela, Coluna, Modelo.section('{', 0, 0)) : Tabela + '.' + Restricao;
}

QString TnTextoComCodigo::Condicao() const
{
    QString forma;
    const std::vector<TnTrecho> trechos = Trechos(*this);
    // A bar in the model would mean "or" to similar to, hence the escape.
    for (const TnTrecho &trecho : trechos)
        forma += QString(trecho.Antes).replace("|", "#|") + (trecho.Digitos ? QString("[0-9]{%1}").arg(trecho.Digitos) : "[0-9]+");
    return QString("%1 and %2.%3 similar to '%4' escape '#'")
        .arg(Candidatas(), Tabela, Coluna, trechos.back().Digitos ? forma + '%' : forma);
}

QString TnTextoComCodigo::Valor(const QString &coluna) const
{
    for (const TnTrecho &trecho : Trechos(*this))
        if (trecho.Coluna == coluna)
            return QString("cast(substring(%1.%2 from %3 for %4) as bigint)").arg(Tabela, Coluna, trecho.Inicio, trecho.Tamanho);
    return DeFora.contains(coluna) ? DeFora.at(coluna) : Tabela + '.' + coluna;
}

QString TnTextoComCodigo::Montar(const std::function<QString(const QString &)> &valor) const
{
    QStringList pedacos;
    const std::vector<TnTrecho> trechos = Trechos(*this);
    // The cast refuses a number that has no room, which lpad alone would cut.
    for (const TnTrecho &trecho : trechos)
        pedacos << '\'' + trecho.Antes + '\''
                << (trecho.Digitos ? QString("lpad(cast(%1 as varchar(%2)), %2, '0')").arg(valor(trecho.Coluna), trecho.Tamanho)
                                   : valor(trecho.Coluna));
    // Whatever follows the last fixed-length number is carried over unchanged.
    if (const TnTrecho &ultimo = trechos.back(); ultimo.Digitos)
        pedacos << QString("substring(%1.%2 from %3 + %4)").arg(Tabela, Coluna, ultimo.Inicio, ultimo.Tamanho);
    return pedacos.join(" || ");
}
