#pragma once
#include "DadosEventos.h"

namespace nFpaEventoFolhaUtil_U {

struct TnFpaEventoFolhaUtil {
    /// Whether events of this kind change what the employee gets.
    static bool EhProventoDesconto(DadosEventos::TTipoEvento tipo);
};

TnFpaEventoFolhaUtil &ControleEventoFolhaUtil();
void ControleEventoFolhaUtilDestroy();

}
