#pragma once

class TnDMClientDataSet;

namespace nPatFrmDetalhesDoGrupo {

/// Shows the details that its group asks of the registry's current asset, in a window that closes when they are saved.
void EditarDetalhesDoGrupo(const TnDMClientDataSet &bens);

}
