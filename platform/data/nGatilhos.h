#pragma once
#include "nDMConexao.h"

// Triggers are never made inactive, which would hold for every station and outlast a crash. One that may be switched off asks
// a variable of its own connection, and leaves.

/// The variable of all triggers that keep balances. Others ask for their own name.
inline constexpr char GatilhosDosSaldos[] = "GATILHOS";

/// Harmless for a trigger that doesn't exist. A rollback doesn't take it back.
void ControlaEstadoTrigger(const QString &gatilho, bool ativo, TnDMConexao &conexao = nDMConexao);
bool GatilhoAtivo(const QString &gatilho, TnDMConexao &conexao = nDMConexao);

/// Keeps a trigger off, or on, for as long as it exists.
class TnEstadoGatilho {
public:
    TnEstadoGatilho(const QString &gatilho, bool ativo, TnDMConexao &conexao = nDMConexao);
    ~TnEstadoGatilho();
    TnEstadoGatilho(const TnEstadoGatilho &) = delete;

private:
    const QString gatilho;
    TnDMConexao &conexao;
    const bool antes;
};

/// The triggers with which an installation may keep the history of a table for its digital books.
struct TnEscrituracaoDigitalEstruturaHistorico {
    static QString GerarNomeTriggerInsertHistorico(const QString &tabela) { return tabela + "HI"; }
    static QString GerarNomeTriggerUpdateHistorico(const QString &tabela) { return tabela + "HU"; }
    static QString GerarNomeTriggerDeleteHistorico(const QString &tabela) { return tabela + "HD"; }
};
