/*
 * Reads TOML text into TnTabelaToml, keeping line numbers. LerTabela goes down through tables and
 * LerValor through plain lists; text that doesn't parse and values of other types raise Exception
 * with file and line.
 */
#include "nToml.h"
#include "nExcecoes.h"
// Has to stand before the include to take effect.
#define TOML_ENABLE_FORMATTERS 0
#include <toml++/toml.h>

namespace {

QString Texto(std::string_view texto) { return QString::fromUtf8(texto.data(), qsizetype(texto.size())); }

Variant LerValor(const QString &arquivo, const toml::node &no)
{
    // value_exact doesn't convert, so 1 stays an integer and 1.0 a double.
    if (const auto texto = no.value_exact<std::string>())
        return Texto(*texto);
    if (const auto logico = no.value_exact<bool>())
        return *logico;
    if (const auto inteiro = no.value_exact<int64_t>())
        return *inteiro;
    if (const auto real = no.value_exact<double>())
        return *real;
    if (const auto data = no.value_exact<toml::date>())
        return EncodeDate(data->year, data->month, data->day);
    if (const toml::array *lista = no.as_array()) {
        VariantList itens;
        for (const toml::node &item : *lista)
            itens.push_back(LerValor(arquivo, item));
        return itens;
    }
    // Reached by times, by dates with a time, and by tables mixed with other values in a list.
    throw Exception(QString("%1, linha %2: este tipo de valor não é usado aqui.").arg(arquivo).arg(no.source().begin.line));
}

TnTabelaToml LerTabela(const QString &arquivo, const toml::table &tabela)
{
    TnTabelaToml resultado;
    resultado.Linha = int(tabela.source().begin.line);
    for (const auto &[chave, no] : tabela) {
        TnTabelaToml::TnItem item;
        item.Nome = Texto(chave.str());
        item.Linha = int(chave.source().begin.line);
        if (const toml::table *dentro = no.as_table()) {
            item.EhTabela = true;
            item.Tabelas.push_back(LerTabela(arquivo, *dentro));
        } else if (const toml::array *lista = no.as_array(); lista && lista->is_array_of_tables()) {
            item.EhTabela = true;
            for (const toml::node &dentro : *lista)
                item.Tabelas.push_back(LerTabela(arquivo, *dentro.as_table()));
        } else {
            // An empty list comes here too, as it doesn't count as an array of tables: "x = []"
            // gives an empty list and EhTabela stays false.
            item.Valor = LerValor(arquivo, no);
        }
        resultado.Itens.push_back(std::move(item));
    }
    // The parser's table is ordered by key, so the written order is regained from the lines. Items
    // on the same line stay in key order.
    std::ranges::stable_sort(resultado.Itens, {}, &TnTabelaToml::TnItem::Linha);
    return resultado;
}

}

TnTabelaToml LerToml(const QString &arquivo, const QString &texto)
{
    try {
        return LerTabela(arquivo, toml::parse(texto.toStdString()));
    } catch (const toml::parse_error &erro) {
        throw Exception(QString("%1, linha %2: %3").arg(arquivo).arg(erro.source().begin.line).arg(Texto(erro.description())));
    }
}
