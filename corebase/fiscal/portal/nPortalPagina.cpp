/*
 * Turns the portal's HTML into tokens sorted by section. The constructor walks the lines once,
 * from top to bottom; CortarLinha makes label and value pairs of each, and what is left over is
 * filed alone or announces a table, which LerTabela reads. All tokens pass through AdicionarSecao,
 * which files them under the current section and changes that section when a token is a known
 * heading. The order of the page therefore decides where a text ends up, and tokens must be added
 * in that order.
 */
#include "nPortalPagina.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include <QRegularExpression>

namespace nPortal {
namespace {

QString Rotulado(const QString &rotulo, const QString &valor) { return "<" + rotulo + ">" + valor + "</" + rotulo + ">"; }

/// What follows the tag, without the blanks behind it; nothing where it isn't closed on its line.
QString PularTag(const QString &resto)
{
    // Without a '>' indexOf answers -1, so the start is 0. The empty result then ends the loops of
    // both callers.
    qsizetype inicio = resto.indexOf('>') + 1;
    if (inicio == 0)
        return {};
    while (inicio < resto.size() && resto[inicio] <= ' ')
        ++inicio;
    return resto.mid(inicio);
}

// Only a text with another tag behind it on the same line counts as a cell: "<td>5</td>" gives
// "5", but "<td>5" gives an empty string.
QString PegarPrimeiroTexto(QString linha)
{
    while (linha.startsWith('<'))
        linha = PularTag(linha);
    return linha.contains('<') ? linha.section('<', 0, 0) : QString();
}

std::optional<TnSecao> SecaoDoTitulo(const QString &titulo)
{
    constexpr std::pair<const char *, TnSecao> Titulos[] = {
        {"dados da nf-e", DadosNFe},
        {"emissão", DadosNFe},
        {"emitente", Emitente},
        {"dados do emitente", Emitente},
        {"destinatário", Destinatario},
        {"dados do destinatário", Destinatario},
        {"dados do remetente", Destinatario},
        {"local de retirada", Retirada},
        {"local de entrega", Entrega},
        {"dados dos produtos e serviços", Produtos},
        {"totais", Totais},
        {"dados do transporte", Transporte},
        {"dados de cobrança", Cobranca},
        {"informações adicionais", Adicionais},
        {"dados de nota fiscal avulsa", Avulsa},
    };
    // The one heading known by its beginning; those in the table must match in full, in lower case
    // and trimmed.
    if (titulo.startsWith("situação atual:"))
        return DadosNFe;
    for (const auto &[texto, secao] : Titulos)
        if (titulo == texto)
            return secao;
    return {};
}

}

const QString &Linha(const QStringList &linhas, qsizetype indice)
{
    // Only the upper end is checked, so callers must not pass a negative index. The result refers
    // into the list, which has to outlive it.
    if (indice >= linhas.size())
        throw Exception("A página da NF-e está incompleta.");
    return linhas[indice];
}

bool Tem(const QString &texto, const QString &parte) { return texto.contains(parte, Qt::CaseInsensitive); }

QStringList DividirTexto(QString texto, const QString &separador)
{
    return texto.remove("\r\n").split(separador, Qt::SkipEmptyParts, Qt::CaseInsensitive);
}

TnPagina::TnPagina(QString html)
{
    constexpr int AntesDasLinhas = 8; // a table's caption and headings
    // Skips the nine letters of the name and the one character behind them: from "VersaoNFe>2.00<"
    // this reads "2.00". The version must be known before the loop, which reads product tables
    // only for 2.00.
    const qsizetype depoisDaTag = html.indexOf("VersaoNFe") + 10;
    versao = Trim(html.mid(depoisDaTag).section('<', 0, 0));

    // "\r\n" is tried first, so that it counts as one break. As two it would add empty lines and
    // upset the counting of table lines.
    static const QRegularExpression quebra("\r\n|\r|\n");
    static const QRegularExpression recuo("^\\s+");
    const QStringList linhas = html.replace("–", "-").split(quebra).replaceInStrings(recuo, "");
    for (qsizetype i = 0; i < linhas.size(); ++i) {
        // Stops on the line that closes the script, so its code never becomes tokens. A script
        // left open raises through Linha.
        if (Tem(linhas[i], "<SCRIPT"))
            while (!Tem(Linha(linhas, i), "</SCRIPT>"))
                ++i;
        const QString sozinho = CortarLinha(linhas[i]);
        if (sozinho.isEmpty())
            continue;
        AdicionarSecao(sozinho);
        if (versao == "2.00" && Tem(linhas[i], "WIDTH: 3%"))
            AdicionarProduto(LerTabela(linhas, i));
        else if (Trim(sozinho) == "REBOQUE")
            AdicionarLinhas("REBOQUE", {"Placa", "UF", "RNTC"}, LerTabela(linhas, i += AntesDasLinhas));
        else if (Trim(sozinho) == "DUPLICATAS")
            AdicionarLinhas("DUPLICATAS", {"Número", "Vencimento", "Valor"}, LerTabela(linhas, i += AntesDasLinhas));
    }
}

/// Adds the line's pairs, and answers the text that is left over.
QString TnPagina::CortarLinha(QString resto)
{
    QString rotulo;
    while (!resto.isEmpty()) {
        if (resto.startsWith('<')) {
            resto = PularTag(resto);
            continue;
        }
        // On a line without a further tag indexOf gives -1, and left then takes all the rest.
        const QString texto = resto.left(resto.indexOf('<'));
        resto.remove(0, texto.size());
        // Texts alternate between label and value, and exchange clears the label for the next
        // pair: the texts "Num.", "1", "CFOP" add "<Num.>1</Num.>" and leave "CFOP" over.
        if (rotulo.isEmpty())
            rotulo = texto;
        else
            AdicionarSecao(Rotulado(std::exchange(rotulo, {}), texto));
    }
    return rotulo;
}

/// A cell for each line up to the table's end. The index is left on the line behind that, which only closes what holds the table.
QStringList TnPagina::LerTabela(const QStringList &linhas, qsizetype &indice) const
{
    QStringList celulas;
    do
        celulas << PegarPrimeiroTexto(Linha(linhas, indice));
    while (!Tem(linhas[indice++], "</TABLE>"));
    return celulas;
}

void TnPagina::AdicionarProduto(QStringList celulas)
{
    const QStringList rotulos = {"Num.", "Descrição", "Qtd.", "Unidade Comercial", "Valor(R$)"};
    // Lines without text gave empty cells; with those gone, the cells match the labels by
    // position.
    celulas.removeAll(QString());
    // The mark is itself a heading, so adding it also makes Produtos the current section.
    AdicionarSecao(MarcaProduto);
    for (qsizetype i = 0; i < std::min(rotulos.size(), celulas.size()); ++i)
        AdicionarSecao(Rotulado(rotulos[i], celulas[i]));
}

void TnPagina::AdicionarLinhas(const QString &marca, const QStringList &rotulos, const QStringList &celulas)
{
    for (qsizetype i = 0; i < celulas.size(); ++i) {
        // With three labels a row takes four cells: cell 5 has 5 % 4 = 1 and gets the second label
        // in the second row.
        const qsizetype coluna = i % (rotulos.size() + 1); // a line of its own begins the next row
        if (coluna == 0)
            AdicionarSecao(marca);
        if (coluna < rotulos.size())
            AdicionarSecao(Rotulado(rotulos[coluna], celulas[i]));
    }
    AdicionarSecao(marca + "FIM");
}

void TnPagina::AdicionarSecao(const QString &token)
{
    const QString texto = Trim(token);
    if (texto.isEmpty())
        return;
    // A labelled token begins with '<' and can't match a heading, so only texts that stand alone
    // change the section.
    atual = SecaoDoTitulo(texto.toLower()).value_or(atual);
    // Filed untrimmed, since readers compare headings such as "Campo " with their trailing blank.
    secoes[atual] << token;
}

}
