#pragma once

class TnPacote;

namespace nFisDMOpcaoICMS_U {

/// Declares a registry TnFisDMOpcaoICMS<UF> for each state. Its fields are the columns that the state's cache reads.
void DeclararOpcoesICMS(TnPacote &pacote);

}
