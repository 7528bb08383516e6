#pragma once
#include "nPropriedades.h"
#include <functional>

/// A table of a TOML file, in the order in which it was written.
struct TnTabelaToml {
    struct TnItem {
        QString Nome;
        int Linha = 0;
        Variant Valor;                     ///< of a plain value or a list of them
        std::vector<TnTabelaToml> Tabelas; ///< of a table (one) or an array of tables
        bool EhTabela = false;
    };
    std::vector<TnItem> Itens;
    int Linha = 0;
};

/// Raises Exception with the file's name and the line for a text that is no TOML.
TnTabelaToml LerToml(const QString &arquivo, const QString &texto);
