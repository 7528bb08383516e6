/*
 * Gives the tax control other names for its two fields, and messages that use those names.
 */
#pragma once
#include "nControleImposto_U.h"
#include "nExcecoes.h"

namespace nControleImpostoProcesso_U {

/// The same control for two parameters of a process:
///     imposto.FrameCodigoImposto = &Campo("pCodigoImposto");
class TnControleImpostoProcesso : public nControleImposto_U::TnControleImposto {
public:
    // References to the base's own pointers, not copies: assigning FrameCodigoImposto sets
    // CodigoImposto, which the base's methods read.
    TField *&FrameCodigoImposto = CodigoImposto, *&FrameVariacaoImposto = VariacaoImposto;

protected:
    void ValidarConfigControleImposto() const override
    {
        if (!FrameCodigoImposto)
            throw Exception("É ncessário informar o TnControleImpostoProcesso.FrameCodigoImposto!");
        if (!FrameVariacaoImposto)
            throw Exception("É ncessário informar o TnControleImpostoProcesso.FrameVariacaoImposto!");
    }
};

}
