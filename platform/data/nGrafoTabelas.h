#pragma once
#include "nDMConexao.h"
#include <map>

/// Columns of a table that hold the key of another one, its master.
struct TnRelacao {
    /// What becomes of the rows when the master's row is deleted.
    enum TnTipo {
        Parte,      ///< they go with it
        Referencia, ///< they keep it from going
        Vinculo,    ///< they stay, and the last of the columns is emptied
    };

    QString Tabela;
    QStringList Colunas;
    QString Mestre;
    QStringList ColunasMestre;
    TnTipo Tipo = Parte;
    QString Restricao; ///< the foreign key; empty where the database doesn't know of the relation
};

/// Which tables depend on which. Foreign keys tell only half of it: a table also depends on another one when it has the
/// columns of that one's key under the same names. The list schema/dependencies.txt adds columns with other names,
/// takes out what only looks alike, and says which relations are mere links.
///
/// It reads the structure of the database once, when it is made. Names are taken in any letter case and given in upper case.
class TnGrafoTabelas {
public:
    explicit TnGrafoTabelas(TnDMConexao &conexao = nDMConexao);

    QStringList Tabelas() const;
    bool Existe(const QString &tabela) const { return tabelas.contains(tabela.toUpper()); }
    /// Those that can be written, in their order. An unknown table raises, here and below.
    const QStringList &Colunas(const QString &tabela) const { return Tabela(tabela).Colunas; }
    const QStringList &Chave(const QString &tabela) const { return Tabela(tabela).Chave; }
    /// The foreign keys that lead to a table.
    const std::vector<TnRelacao> &ChavesEstrangeiras(const QString &tabela) const { return Tabela(tabela).Estrangeiras; }

    /// Every place that holds a key of the table: what must follow a change of code, and what says that a row is in use.
    std::vector<TnRelacao> Referencias(const QString &tabela) const;
    /// The same, and what hangs on its parts without holding the key itself, such as the items of an establishment's documents.
    std::vector<TnRelacao> Relacoes(const QString &tabela) const;
    /// The tables of those relations, without the table itself; masters stand before their details, and
    /// "primeiras" as early as they can.
    QStringList Dependentes(const QString &tabela, const QStringList &primeiras = {}) const;

    /// The lines of the list that name what the database doesn't have.
    QStringList ConferirLista() const;

private:
    struct TnTabela {
        QStringList Colunas, Chave;
        std::vector<TnRelacao> Estrangeiras;
    };
    struct TnAjuste {
        QString Mestre, Palavra, Tabela;
        QStringList Colunas;
        bool Opcional;
    };
    const TnTabela &Tabela(const QString &nome) const;
    void LerEstrutura(TnDMConexao &conexao);
    void LerChavesEstrangeiras(TnDMConexao &conexao);
    void LerLista();
    bool Identifica(const TnRelacao &relacao) const;
    std::vector<TnRelacao> Listadas(const TnAjuste &ajuste) const;
    std::vector<TnRelacao> Diretas(const QString &mestre, bool raiz) const;

    std::map<QString, TnTabela> tabelas;
    std::vector<TnAjuste> ajustes;
};
