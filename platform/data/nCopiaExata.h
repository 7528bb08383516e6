#pragma once
#include "nInserirLinhas.h"

/// Takes rows out of a table and puts them into one like it, digit for digit: long amounts, midnight and the first day of the
/// calendar travel as texts, since a Variant would round them or take them for none.
class TnCopiaExata {
public:
    TnCopiaExata(const QString &tabela, const QStringList &colunas, TnDMConexao &conexao = nDMConexao);

    const std::vector<TnColunaBanco> &Colunas() const { return colunas; }
    QStringList Valores; ///< the expression for each column; the column itself unless it is replaced

    /// Hands over each row that satisfies the condition.
    void Ler(const QString &condicao, const std::function<void(const VariantList &linha)> &acao) const;
    /// Writes such rows into the table of that name.
    TnInserirLinhas Gravador(TnDMConexao &destino) const;
    /// A statement that writes the first column of the row that has the others.
    QString Update() const;

private:
    QString Convertido(size_t coluna, const QString &valor) const;
    QString tabela;
    TnDMConexao &conexao;
    std::vector<TnColunaBanco> colunas;
};
