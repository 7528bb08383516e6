#pragma once
#include "nGrafoTabelas.h"
#include <QStringList>
#include <set>

struct TnTextoComCodigo;

/// Deletes a row with all that belongs to it, gives it another code or merges it into another row, in every table that depends
/// on it and in the texts that hold its code:
///     TnCopiarTabelas tabelas;
///     tabelas.AddEntityByTable("ESCRITORIO");
///     tabelas.SetarValorFiltro("CodigoEscrit", 7, 7);
///     tabelas.Executar(true);
/// A run is one transaction: what is refused leaves everything as it was. Tables are written with a few statements each,
/// however many rows they have; only events see single rows.
///
/// In a merge, a key that ends in a mere number (SEQ…, CHAVE…) gets a new one at the destination. Where any other key exists
/// there, that row stays, the origin's goes and its references move over.
class TnCopiarTabelas {
public:
    /// A table of the plan, with the relations through which its rows are reached.
    struct TnEntity {
        QString Tabela;
        std::vector<TnRelacao> Relacoes;
        QString Condicao;      ///< which of its rows take part; empty: all
        bool Derivada = false; ///< triggers write it at the destination; the origin's rows only go
        /// In the place of the key: rows give way when the destination has any with the same values in these columns.
        QStringList ChaveDeColisao;
        /// Columns that can't be had twice: a row that is written anew gets them when the old one is gone.
        QStringList Unicas;
        /// Expressions for columns of the rows that are written anew.
        std::map<QString, QString> Valores;
        /// For each row that gives way, with the values that it would have had. Such rows aren't counted as discarded.
        std::function<void(const TnClientDataSet &linha)> OnKeyViolation;
    };

    /// How the last column of a table's key gets its values in a merge; all references follow.
    struct TnValores {
        /// The row is as it would be written, but for that column. Without an event: DoNovoValorSEQs.
        std::function<int64_t(const TnClientDataSet &linha)> OnNovoValor;
        QString Ordem;      ///< in which rows are asked; empty: the key's
        QStringList Tambem; ///< tables with the same key that share its codes
    };

    explicit TnCopiarTabelas(TnDMConexao &conexao = nDMConexao) : conexao(conexao), grafo(conexao) {}
    TnCopiarTabelas(TnGrafoTabelas grafo, TnDMConexao &conexao) : conexao(conexao), grafo(std::move(grafo)) {}
    const TnGrafoTabelas &Grafo() const { return grafo; }

    /// Makes the plan: this table, then those that depend on it, masters before their details. Unless it is for a merge, the
    /// destination must be free.
    void AddEntityByTable(const QString &tabela, bool agrupar = false);
    /// A further table, whose columns hold the first table's key.
    TnEntity &AddEntity(const QString &tabela, const QStringList &colunas);
    const std::vector<TnEntity> &Entities() const { return plano; }
    /// Nothing when the plan doesn't have it.
    TnEntity *ProcurarEntity(const QString &tabela);
    /// Leaves a table alone, and what is reached only through it.
    void DeleteEntity(const QString &tabela);
    TnValores &AddValor(const QString &tabela) { return valores[tabela.toUpper()]; }

    /// For plans that reach accounting entries: their triggers move the balances, and opening balances that meet are netted.
    void SaldosPelosGatilhos();
    /// Rows of the table that give way add these columns to the row that stays.
    void SomarNaColisao(const QString &tabela, const QStringList &colunas);

    /// Every column of the first table's key needs one. What stays goes from a value to itself.
    void SetarValorFiltro(const QString &coluna, const Variant &origem, const Variant &destino);
    /// The destination.
    Variant PegarValorFiltro(const QString &coluna) const;
    Variant PegarValor(const QString &coluna) const { return PegarValorFiltro(coluna); }
    /// For moving many rows at once: a whole key and its new one. No destination is an origin too.
    /// A filter on a column that they all share then only narrows the search.
    void SetarTroca(const VariantList &origem, const VariantList &destino) { trocas.emplace_back(origem, destino); }
    /// Forgets the filters; the plan stays.
    void Clear();

    std::function<void()> AntesExecutar; ///< inside the transaction, before any table
    std::function<void()> AntesCopiar;   ///< the new codes are known, and no row has moved
    /// Deletes the rows, or else moves them to the destination; with "manterOrigem" they are copied there.
    void Executar(bool soExcluir, bool manterOrigem = false);
    /// How many rows of each table gave way in the last run.
    const std::map<QString, int64_t> &Descartadas() const { return descartadas; }

    // For the events.
    /// The next number among the destination's rows that share the rest of the key.
    int64_t DoNovoValorSEQs(const QString &tabela, const TnClientDataSet &linha);
    /// The expression for the new code of a table's row, given expressions for its old key.
    QString NovoCodigo(const QString &tabela, const QStringList &chave) const;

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
    /// The expression for the old value of a column.
    using TnLeitor = std::function<QString(const QString &coluna)>;
    /// A table that has rows to move.
    struct TnPasso {
        TnEntity Entity;
        QString Afetadas;
        QString Novas; ///< those of them that are written anew
        int64_t Escritas = 0;
        std::vector<std::pair<QString, VariantList>> Adiados;
    };

    const QString &Raiz() const { return plano.front().Tabela; }
    const TnEntity *Procurar(const QString &tabela) const;
    static TnLeitor DaTabela(const QString &tabela);
    void ExigirFiltros() const;
    void ConferirArquivoMorto() const;
    bool Direta(const TnRelacao &relacao) const;
    QString DaOrigem(const TnRelacao &relacao, const TnLeitor &ler) const;
    std::map<QString, QString> Comuns(const TnRelacao &relacao) const;
    QString Condicao(const TnRelacao &relacao) const;
    QString Condicao(const std::vector<TnRelacao> &relacoes) const;
    /// Of the table's rows that belong to the origin; empty when none can.
    QString DasPartes(const QString &tabela) const;
    QString DoTexto(const TnTextoComCodigo &texto, bool soMudancas) const;

    void Excluir();
    void Soltar(const TnRelacao &relacao);
    void ExcluirPartes();

    // nCopiarTabelasMover.cpp
    void Mover();
    bool Muda(const QString &colunaDaRaiz) const;
    QString Afetadas(const TnEntity &entity) const;
    std::vector<TnPasso> Passos() const;
    QStringList Referencia(const TnRelacao &relacao, const TnLeitor &ler) const;
    QString Trocado(const QString &tabela, const QString &coluna, const QStringList &chave) const;
    QString NovoValor(const QString &tabela, const QString &coluna, const TnLeitor &ler) const;
    QString NovoValor(const QString &tabela, const QString &coluna) const;
    QString NovosValores(const QString &tabela, const QStringList &colunas) const;
    QString Mudanca(const QString &tabela, const QStringList &colunas) const;
    QString NoDestino(const QString &tabela, const QStringList &colunas) const;
    void AnotarTrocas();
    bool SoNumera(const TnEntity &entity) const;
    void Numerar(const std::vector<TnPasso> &passos);
    void Numerar(const QString &tabela, const std::vector<TnPasso> &passos);
    QStringList Identidade(const QString &tabela) const;
    QString Colidir(TnPasso &passo);
    QStringList Adiadas(const TnEntity &entity) const;
    void Incluir(TnPasso &passo);
    void Alterar(const TnPasso &passo);
    void Retirar(const TnPasso &passo);

    TnDMConexao &conexao;
    TnGrafoTabelas grafo;
    std::vector<TnEntity> plano;
    bool agrupar = false;
    std::map<QString, TnValores> valores;
    std::map<QString, TnFiltro> filtros;
    std::vector<std::pair<VariantList, VariantList>> trocas;

    // Of a run.
    bool manterOrigem = false;
    std::map<QString, QString> tipos;            ///< of the columns ("TABLE.COLUMN") that have new values in TROCACHAVE
    std::multimap<QString, TnRelacao> numeradas; ///< by table, its relations to tables whose rows get new numbers
    std::map<QString, int64_t> proximos, descartadas;
};
