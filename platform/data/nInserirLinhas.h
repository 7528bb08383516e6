#pragma once
#include "nDMConexao.h"
#include <map>

/// Writes many rows of a table, several with each statement: over a network every statement waits for its answer.
///     TnInserirLinhas encargos("PATENCLOCALFISICO", {"CODIGOBEM", "VALOR"});
///     encargos.Fixar("CODIGOENCLOCALFISICO", "next value for GEN_CODIGOENCLOCALFISICO");
///     encargos.Incluir({bem, valor});
///     encargos.Concluir();
/// The caller opens the transaction. Rows wait until enough have gathered; what is refused then is all of them.
class TnInserirLinhas {
public:
    TnInserirLinhas(QString tabela, QStringList colunas, TnDMConexao &conexao = nDMConexao)
        : conexao(conexao), tabela(std::move(tabela)), colunas(std::move(colunas))
    {}

    /// A further column, for which every row has the same expression.
    void Fixar(const QString &coluna, const QString &expressao);
    /// What is written of a column's value, for which "?" stands.
    void Converter(const QString &coluna, const QString &expressao) { conversoes[coluna] = expressao; }
    /// One value for each column.
    void Incluir(const VariantList &linha);
    /// Writes what still waits.
    void Concluir();

private:
    const QString &Comando(size_t linhas);
    void Gravar(std::initializer_list<size_t> linhasPorComando);
    size_t LinhasPorComando() const;

    TnDMConexao &conexao;
    const QString tabela;
    const QStringList colunas;
    QStringList fixas, expressoes;
    std::map<QString, QString> conversoes;
    size_t porVez = 0;                  ///< 0: not known yet
    std::map<size_t, QString> comandos; ///< by their count of rows
    VariantList esperam;                ///< the values of all rows, one after the other
};
