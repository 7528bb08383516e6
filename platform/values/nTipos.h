#pragma once
#include <bitset>

/// Database engines; the number is stored and passed on by callers.
enum TTipoCon { FireBird = 0, Oracle = 1, MSSQL = 2, PostgreSQL = 3, OpenOdbc = 4 };

/// Kinds of messages in lists and trees.
enum TnTipoMensagem {
    ntMsgErro = 0,
    ntMsgAviso = 1,
    ntMsgIncosistencia = 2,
    ntMsgSQL = 3,
    ntMsgInformacao = 4,
    ntMsgConfirmacao = 5,
    ntMsgExclusao = 6,
    ntMsgRobo = 7,
    ntMsgRoboAlerta = 8,
};

/// What a column, a parameter or a literal holds.
enum TnFieldType {
    ftUnknown,
    ftSmallint,
    ftInteger,
    ftLargeint,
    ftFMTBcd, ///< a number with a fixed count of decimals, kept exactly
    ftFloat,
    ftBoolean,
    ftDate,
    ftTime,
    ftTimeStamp,
    ftString,
    ftMemo, ///< text without a limit
    ftBlob, ///< bytes
};
