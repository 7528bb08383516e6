#pragma once
#include "nDMConexao.h"
#include <QElapsedTimer>
#include <optional>

/// One level of the connection's transaction, undone when it is left without Commit().
class TnTransacao {
public:
    explicit TnTransacao(TnDMConexao &conexao = nDMConexao);
    ~TnTransacao();
    TnTransacao(const TnTransacao &) = delete;

    void Commit();
    void RollBack();

private:
    TnDMConexao &conexao;
    int nivel; ///< 0 once it has ended
};

/// Holds the small transactions of a long run together, since each commit waits for the disk. Others, who wait for what it has
/// locked, get their turn four times a second. However the run ends, what it has written stays, as if each had committed itself.
///     TnTransacoesJuntas juntas;
///     for (…) {
///         juntas.Proxima();
///         …
///     }
///     juntas.Concluir();
/// Within a transaction of the caller it does nothing.
class TnTransacoesJuntas {
public:
    /// "aoComecar" begins every transaction: for locks that have to be the first.
    explicit TnTransacoesJuntas(std::function<void()> aoComecar = {});
    ~TnTransacoesJuntas();
    TnTransacoesJuntas(const TnTransacoesJuntas &) = delete;

    void Proxima();
    void Concluir();
    /// Before anybody waits for a person.
    static void Soltar();
    static bool Aberta() { return atual && atual->transacao; }

private:
    static TnTransacoesJuntas *atual;
    const std::function<void()> aoComecar;
    std::optional<TnTransacao> transacao;
    QElapsedTimer aberta;
};

/// Runs the action in a transaction. A failure undoes it and rises as "Problema ao gravar os dados: " with its cause; only
/// EAbort rises as it is.
void GravarEmTransacao(const std::function<void()> &acao);

/// The edit of a row, cancelled when it is left without Post().
class TnEdicao {
public:
    enum TnLinha { Atual, Nova };
    explicit TnEdicao(TnClientDataSet &dados, TnLinha linha = Atual);
    ~TnEdicao();
    TnEdicao(const TnEdicao &) = delete;

    void Post();

private:
    TnClientDataSet &dados;
    bool gravada = false;
};
