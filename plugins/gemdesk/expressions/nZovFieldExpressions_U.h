#pragma once

class TnPacote;

namespace nZovFieldExpressions_U {

/// The functions that field rules may call for masks, currencies, certificates and the proposals of PIS and COFINS:
///     ExpressaoMask = 'EXTERNO("MASCARAINSCRESTAD", [SIGLAESTADO])'
/// Each call reads anew. One with too few arguments raises; further ones are ignored.
struct TnZovFieldExpressions {
    /// They stay until the plug-in goes.
    static void Registrar(TnPacote &pacote);
};

}
