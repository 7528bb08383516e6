#pragma once
#include "nConferencia.h"
#include <gtest/gtest.h>

/// Checks what the plug-ins declare that a program's menu window has opened, with nothing of the other program at hand.
/// Missing classes don't count here: both programs share dictionary and libraries, and each offers only a part.
inline void ConferirDeclaracoesDoPrograma()
{
    const auto contar = [](const std::vector<TnFalhaDeclaracao> &falhas) {
        for (const TnFalhaDeclaracao &falha : falhas)
            if (falha.Classe.isEmpty())
                ADD_FAILURE() << falha.Texto.toStdString();
    };
    contar(ConferirDicionario());
    for (const auto &classe : nClassList())
        contar(ConferirDeclaracao(*classe));
}
