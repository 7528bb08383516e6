#pragma once
#include "nDialogos.h"

/// Whether the person answers "Sim", which is also what Enter says. Closing the window is a "Não".
inline bool Confirma(const QString &pergunta) { return nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não"}) == 0; }
