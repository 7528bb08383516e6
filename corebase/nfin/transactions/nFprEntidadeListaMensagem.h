#pragma once
#include "nTipos.h"
#include <vector>

namespace nFprEntidadeListaMensagem {

struct TnMensagem {
    TnTipoMensagem Tipo = ntMsgErro;
    QString Texto;
    bool Marcada = false; ///< the caller's own mark

    bool operator==(const TnMensagem &) const = default;
};

/// Messages are equal when kind, text and mark are.
using TnComparerMensagem = std::equal_to<TnMensagem>;

/// What an engine has to say, in the order in which it came.
class TnListaMensagens : public std::vector<TnMensagem> {
public:
    explicit TnListaMensagens(TnComparerMensagem = {}) {}

    /// The position of an equal message, or -1.
    int BuscarMsg(TnTipoMensagem tipo, const QString &texto, bool marcada = false) const
    {
        const auto achada = std::find(begin(), end(), TnMensagem{tipo, texto, marcada});
        return achada == end() ? -1 : int(achada - begin());
    }
    void AddMsg(TnTipoMensagem tipo, const QString &texto, bool marcada = false) { push_back({tipo, texto, marcada}); }
};

}
