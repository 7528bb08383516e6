#pragma once
#include <QString>
#include <span>

/// The text of one stored value. An enumeration that is shown to people has one constexpr table of them, in the order of
/// its pick list.
struct TnNomeValor {
    QStringView Nome;
    int Valor;
};

/// Empty, or the default, for a value that the table doesn't have.
QString NomeDoValor(std::span<const TnNomeValor> tabela, int64_t valor, QStringView padrao = {});
/// The other way round; upper and lower case differ.
int ValorDoNome(std::span<const TnNomeValor> tabela, QStringView nome, int padrao);
/// The pick list of a form: lines "Venda=0", with CR LF between them.
QString NomesValores(std::span<const TnNomeValor> tabela);
