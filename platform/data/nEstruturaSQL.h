#pragma once
#include "nTipos.h"
#include <QString>

/// What a database says about itself.
enum TnEstruturaSQL {
    neTabelas,     ///< TAB_KEY
    neColunas,     ///< TAB_KEY, FLD, POSICAO; CALCULADA is 1 for a column that can't be written
    neIndices,     ///< TAB_KEY, INDICE, FLD, POSICAO; UNICO is "UNIQUE" or empty, PRIMARIA 1 for the primary key
    neReferencias, ///< foreign keys: TAB_KEY, RESTRICAO, FLD, POSICAO, TAB_MESTRE, FLD_MESTRE; CASCATA is 1 where rows go with their master
};
/// The select that answers it, for a "from": one row for each table, column, or column of an index or key. Names are in upper case.
QString PegarEstruturaSQL(TnEstruturaSQL tipo, TTipoCon engine);
