#pragma once
#include "nDMPowerParam.h"

namespace nFpaOGenericParams_U {

/// Base of plain objects that hold a process's parameters. The descendant names its members:
///     void Campos(auto ler) { ler("DataInicial", DataInicial); }     // from "pDataInicial"
/// A member whose parameter the set doesn't have stays as it is.
template <class T> struct TnFpaOGenericParams {
    static T Create(const TnpqPowerParam &params)
    {
        T objeto;
        objeto.Campos([&](const QString &nome, auto &membro) {
            if (const auto param = params.ParamUnCheck('p' + nome))
                Ler(*param, membro);
        });
        return objeto;
    }

private:
    template <class Membro> static void Ler(const TnpqParamItem &param, Membro &membro)
    {
        if constexpr (std::same_as<Membro, TDateTime>)
            membro = param.AsDate();
        else if constexpr (std::same_as<Membro, QString>)
            membro = param.AsString().trimmed();
        else if constexpr (std::floating_point<Membro>)
            membro = param.AsFloat();
        else if constexpr (std::integral<Membro> && !std::same_as<Membro, bool>)
            membro = Membro(param.AsInteger());
        else
            throw Exception("Tipo de parâmetro não suportado!");
    }
};

}
