#pragma once
#include <QStringList>

namespace realtymenuParametrosContrato_U {

// What a clause can name in brackets, as the person picks it: "Fiadores - Nome do Fiador 2 [pNomeFiador2]". Sorted.
QStringList CriarDicionarioLocacao();
QStringList CriarDicionarioVenda();

}
