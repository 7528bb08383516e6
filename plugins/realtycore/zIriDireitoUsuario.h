#pragma once

class TnActionList;

namespace zIriDireitoUsuario {

/// What the rights of the real-estate module name besides its menu.
void zIriDoGerarPrincAction(TnActionList &acoes);

}
