#pragma once
#include "nCatOrdemServico.h"
#include "nUtilDB.h"

// Pieces of the statements about orders and visits.
namespace nCatSfuncoes_U::sql {

inline const QString DaOrdem = "NUMEROOS = :ORDEM", DoItem = "NUMEROOS = :ORDEM and NUMEROOSITEM = :ITEM";
inline const QString DaVisita = "NUMEROVISITA = :VISITA", DoItemVisita = "NUMEROVISITA = :VISITA and NUMEROVISITAITEM = :ITEM";
inline const QString RetornoAberto = "TIPOITEM = 1 and RETORNADO = 0";
/// Without an hour it has the whole day.
inline const QString RetornoVencido = "DATARETORNO + coalesce(HORARETORNO, time '23:59:59') < CURRENT_TIMESTAMP";
/// Behind the items I: their latest sub-item S.
inline const QString UltimoSubitem =
    " left join ORDEMSERVICOSUBITEM S on S.NUMEROOS = I.NUMEROOS and S.NUMEROOSITEM = I.NUMEROOSITEM and S.NUMEROOSSUBITEM = "
    "(select max(U.NUMEROOSSUBITEM) from ORDEMSERVICOSUBITEM U where U.NUMEROOS = I.NUMEROOS and U.NUMEROOSITEM = I.NUMEROOSITEM)";

/// The active reseller opened it.
inline QString Origem(const QString &alias) { return QString("%1.CODIGOREVENDAORIGEM = %2").arg(alias).arg(REVENDAUSUARIOATIVO); }
/// … or is responsible for it.
inline QString Revenda(const QString &alias)
{
    return QString("(%1 or %2.CODIGOREVENDARESPONSAVEL = %3)").arg(Origem(alias), alias).arg(REVENDAUSUARIOATIVO);
}
inline QString Destino(const QString &alias, int64_t usuario = nDMConexao.CodigoUsuario)
{
    return QString("%1.CODIGOUSUARIODESTINO = %2").arg(alias).arg(usuario);
}

}
