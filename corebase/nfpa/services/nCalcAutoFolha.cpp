/*
 * Keeps one flag for the whole process, false until set.
 */
#include "nCalcAutoFolha.h"

static bool automatica = false;

bool EhCalcAutoFolha() { return automatica; }
void SetCalcAutoFolha(bool sim) { automatica = sim; }
