/*
 * Translates between numbers and their texts by searching a small table from the front, so the
 * first of two equal entries wins.
 */
#include "nNomesValores.h"
#include <QStringList>
#include <algorithm>

QString NomeDoValor(std::span<const TnNomeValor> tabela, int64_t valor, QStringView padrao)
{
    // The comparison is made in 64 bits: a stored value beyond the range of int finds nothing
    // instead of being cut to fit.
    const auto par = std::ranges::find(tabela, valor, &TnNomeValor::Valor);
    return (par == tabela.end() ? padrao : par->Nome).toString();
}

int ValorDoNome(std::span<const TnNomeValor> tabela, QStringView nome, int padrao)
{
    const auto par = std::ranges::find(tabela, nome, &TnNomeValor::Nome);
    return par == tabela.end() ? padrao : par->Valor;
}

QString NomesValores(std::span<const TnNomeValor> tabela)
{
    QStringList linhas;
    for (const auto &[nome, valor] : tabela)
        linhas << nome.toString() + u'=' + QString::number(valor);
    return linhas.join("\r\n");
}
