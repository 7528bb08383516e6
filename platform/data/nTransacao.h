#pragma once
#include "nDMConexao.h"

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
