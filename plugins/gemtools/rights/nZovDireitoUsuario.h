#pragma once
#include "nAction.h"

/// Adds the rights of the company manager that belong to no menu entry.
void nZovDoGerarPrincAction(TnActionList &acoes);
/// Whether the user may see how companies and clients are classified.
bool PodeVisualizarSegmentacao();
