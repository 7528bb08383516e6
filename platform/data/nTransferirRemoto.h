#pragma once
#include "nGrafoTabelas.h"
#include <optional>

/// Exchanges the keys of many rows of a table, with all their references, and deletes unused rows, in any database of the suite:
///     transferir.TrocarPre("PESSOA");
///     transferir.TrocarValores({10}, {15});
///     transferir.TrocarValores({15}, {10});
///     transferir.TrocarPos();
/// The steps between TrocarPre and TrocarPos are only noted. TrocarPos makes all of them at once, in one transaction, so that
/// every table is written a few times and not once for each row.
class TnTransferirRemoto {
public:
    void SetConexao(TnDMConexao &outra);
    TnDMConexao &GetConexao() const { return *conexao; }
    const TnGrafoTabelas &Grafo();

    // ---- the catalogue; a name that isn't in it raises
    /// The columns of the primary key.
    QStringList PegarFK(const QString &tabela) { return Grafo().Chave(tabela); }
    QStringList PegarNomeCampo(const QString &tabela) { return Grafo().Colunas(tabela); }
    /// For a cast.
    QString PegarTipoCampo(const QString &tabela, const QString &coluna);

    /// Those of the balances, for this connection; balances then follow as any rows do.
    void DesabilitarGatilhos();
    void HabilitarGatilhos();

    void TrocarPre(const QString &tabela);
    /// While it is on, the origins that are named have their last value negated.
    void TrocarValoresInverter(bool sim) { invertidos = sim; }
    /// The destination is free, or is left by a row of the same exchange.
    void TrocarValores(const VariantList &origem, const VariantList &destino);
    /// Every code from the first one on goes down by so many.
    void TrocarValoresCorrigirIntervalo(int64_t primeiro, int64_t intervalo);
    /// When TrocarValores names the row too, it is merged into the one that has its destination.
    void Deletar(const QString &tabela, const VariantList &chave);
    void TrocarPos();
    /// How many rows of each table gave way to others in those merges.
    const std::map<QString, int64_t> &Descartadas() const { return descartadas; }

    /// Deletes the rows that nothing refers to, and answers how many; -1 for a table that doesn't exist. Those that don't
    /// satisfy the condition stay.
    int64_t LimparRegNaoUtilizados(const QString &tabela, const QString &condicao = "0 = 0");

    /// Of the last run: the keys that were exchanged, the columns that were looked at, the keys that were deleted.
    QStringList ListaTrocar, ListaVerificar, ListaExcluir;
    /// As "PESSOA.Trocar.txt" and so on in the temporary folder, in the maker's own installation.
    void SalvarListas(const QString &tabela) const;

private:
    using TnTrocas = std::vector<std::pair<VariantList, VariantList>>;
    void Comecar(const QString &nome);
    VariantList Original(VariantList chave) const;
    void AbrirCaminho();
    QStringList ColunasUnicas() const;
    void Mover(const TnTrocas &lote, bool agrupar);
    void Excluir(const VariantList &chave);

    TnDMConexao *conexao = &nDMConexao;
    std::optional<TnGrafoTabelas> grafo;
    QString tabela;
    bool invertidos = false;
    TnTrocas trocas, agrupadas;
    std::map<QString, VariantList> excluidas; ///< by their text
    std::map<QString, int64_t> descartadas;
};
