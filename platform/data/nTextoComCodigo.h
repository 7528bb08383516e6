#pragma once
#include <QString>
#include <functional>
#include <map>
#include <vector>

/// A text column that holds the key of another table, such as the origin of an accounting entry. The key's columns that the
/// text doesn't have stand in the row under their own names. Its operations give pieces of statements over its table.
struct TnTextoComCodigo {
    QString Tabela, Coluna, Mestre;
    /// "DP{CODIGOPESSOA:8}{CHAVEDUPLICATAENT:10}": numbers with so many digits, and anything behind them.
    /// "{CODIGOEMPRESA};{CODIGOESTAB}": as long as they are.
    QString Modelo;
    QString Restricao;  ///< what else marks its rows
    bool Parte = false; ///< they go with the master's row
    /// Expressions for columns of the key that neither the text nor its row has.
    std::map<QString, QString> DeFora;

    bool Tem(const QString &coluna) const;
    /// A condition that an index can serve; it lets other texts through too.
    QString Candidatas() const;
    /// The text has this form.
    QString Condicao() const;
    /// A column of the key; only for rows that satisfy the condition.
    QString Valor(const QString &coluna) const;
    /// The same text with other numbers.
    QString Montar(const std::function<QString(const QString &coluna)> &valor) const;
};

/// Those of the list schema/texts_with_codes.txt. Masters stand before their details.
const std::vector<TnTextoComCodigo> &TextosComCodigo();
