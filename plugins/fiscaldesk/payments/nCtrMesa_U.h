#pragma once

class TnPacote;

namespace nCtrMesa_U {

/// The registries and windows of the seven kinds of debits, the control modules, and the functions behind their suggestions.
void DeclararControleTributos(TnPacote &pacote);

}
