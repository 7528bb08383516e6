/*
 * Switches triggers off for one connection through a session variable that they ask: 'N' is off,
 * unset is on. Under another engine than FireBird nothing is written and triggers count as active.
 */
#include "nGatilhos.h"
#include "nSQLTexto.h"
#include "nUtilDB.h"

void ControlaEstadoTrigger(const QString &gatilho, bool ativo, TnDMConexao &conexao)
{
    if (conexao.PegarTipoCon() == FireBird)
        PegarValorCampo("RDB$DATABASE",
                        QString("rdb$set_context('USER_SESSION', %1, %2)").arg(ValorParaSQL(gatilho), ativo ? "null" : "'N'"), {}, {},
                        conexao);
}

bool GatilhoAtivo(const QString &gatilho, TnDMConexao &conexao)
{
    return conexao.PegarTipoCon() != FireBird
        || PegarValorCampo("RDB$DATABASE", QString("rdb$get_context('USER_SESSION', %1)").arg(ValorParaSQL(gatilho)), {}, {}, conexao)
               .AsString()
        != "N";
}

// antes is read before the switch, so objects nested for one trigger each bring back the state
// they found.
TnEstadoGatilho::TnEstadoGatilho(const QString &gatilho, bool ativo, TnDMConexao &conexao)
    : gatilho(gatilho), conexao(conexao), antes(GatilhoAtivo(gatilho, conexao))
{
    ControlaEstadoTrigger(gatilho, ativo, conexao);
}

TnEstadoGatilho::~TnEstadoGatilho()
{
    try {
        ControlaEstadoTrigger(gatilho, antes, conexao);
    } catch (const Exception &) {
        // The connection is gone, and its variables with it.
    }
}
