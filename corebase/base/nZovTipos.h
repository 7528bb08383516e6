#pragma once

namespace nZovTipos {

/// How a row stands to its copy on the portal, as the columns STATUSSINCVYK hold it.
enum TStatusSincVyk { ssvNaoSincronizado = 0, ssvSincronizado = 1, ssvRessincronizacaoPendente = 2 };

}
