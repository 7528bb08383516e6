#pragma once
#include "nDicionario.h"
#include "nUtil.h"

namespace nArqSFuncoes_U {

/// The names of an employee's profiles in the task product: "1;3" → "Gerente, Financeiro".
inline QString getDescricaoPerfilTolvena(const QString &codigos)
{
    QStringList nomes;
    for (const QString &codigo : StrToStrArray(codigos, ";"))
        nomes << Dicionario().PegarNomeValores("DICPERFILTOLVENA", codigo);
    return nomes.join(", ");
}

}
