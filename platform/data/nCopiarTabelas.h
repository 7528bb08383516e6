#pragma once
#include "nGrafoTabelas.h"

/// Deletes a row with all that belongs to it, or gives it another code, in every table that depends on it:
///     TnCopiarTabelas tabelas;
///     tabelas.AddEntityByTable("ESCRITORIO");
///     tabelas.SetarValorFiltro("CodigoEscrit", 7, 7);
///     tabelas.Executar(true);
/// A run is one transaction: what is refused leaves everything as it was.
class TnCopiarTabelas {
public:
    /// A table of the plan, with the relations through which its rows are reached.
    struct TnEntity {
        QString Tabela;
        std::vector<TnRelacao> Relacoes;
    };

    explicit TnCopiarTabelas(TnDMConexao &conexao = nDMConexao) : conexao(conexao), grafo(conexao) {}

    /// Makes the plan: this table, then those that depend on it, masters before their details.
    void AddEntityByTable(const QString &tabela);
    const std::vector<TnEntity> &Entities() const { return plano; }
    /// Nothing when the plan doesn't have it.
    TnEntity *ProcurarEntity(const QString &tabela);
    /// Leaves a table alone, and what is reached only through it. Before a change of code this is due for tables that triggers
    /// keep up, or their amounts would count twice.
    void DeleteEntity(const QString &tabela);

    /// Every column of the first table's key needs one. What stays goes from a value to itself.
    void SetarValorFiltro(const QString &coluna, const Variant &origem, const Variant &destino);
    /// The destination.
    Variant PegarValorFiltro(const QString &coluna) const;
    /// Forgets the filters; the plan stays.
    void Clear() { filtros.clear(); }

    /// Deletes the rows, or else moves them to the destination, which must be free.
    void Executar(bool soExcluir);

    /// The plan, a table a line.
    QString AsDisplayText() const;
    /// "IMOVEL: 12" for each table; on request for those without rows too.
    QString DisplayCount(bool todas = false) const;
    /// A file for each table that has rows.
    void ExportarDados(const QString &pasta) const;

private:
    struct TnFiltro {
        Variant Origem, Destino;
    };
    void ExigirFiltros() const;
    bool Direta(const TnRelacao &relacao) const;
    QString Condicao(const TnRelacao &relacao) const;
    QString Condicao(const std::vector<TnRelacao> &relacoes) const;
    /// Of the table's rows that belong to the origin; empty when none can.
    QString DasPartes(const QString &tabela) const;

    void Excluir();
    void Soltar(const TnRelacao &relacao);
    void ExcluirPartes();
    void Mover();
    std::vector<TnRelacao> Mudancas(const TnEntity &entity, bool naChave) const;
    QString NovoValor(const TnEntity &entity, const QString &coluna) const;

    TnDMConexao &conexao;
    TnGrafoTabelas grafo;
    std::vector<TnEntity> plano;
    std::map<QString, TnFiltro> filtros;
};
