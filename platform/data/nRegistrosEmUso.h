#pragma once
#include "nGrafoTabelas.h"
#include <QSet>

/// Which rows of a table others refer to, with or without a foreign key. It reads their codes once, when it is made.
class TnRegistrosEmUso {
public:
    enum TnDetalhes {
        Contam,    ///< any row that names it is a use
        NaoContam, ///< but for its own details, which the database deletes with it
    };
    /// With a company, only that one's rows are asked about.
    TnRegistrosEmUso(const TnGrafoTabelas &grafo, const QString &tabela, TnDetalhes detalhes, const Variant &empresa = {},
                     TnDMConexao &conexao = nDMConexao);

    /// The columns that a row needs for the question: the key, and whatever else is referred to.
    QStringList Colunas() const;
    bool Tem(const TnClientDataSet &linha) const;

private:
    void Ler(const QStringList &colunasMestre, const QString &sql, TnDMConexao &conexao);
    std::map<QStringList, QSet<QString>> usados; ///< by the columns that are referred to
};

/// Archived rows follow no code. Raises when the dead archive has rows that may hold keys of the table: of these companies, or
/// of any when none is named.
void ExigirForaDoArquivoMorto(const TnGrafoTabelas &grafo, const QString &tabela, const VariantList &empresas = {},
                              TnDMConexao &conexao = nDMConexao);
