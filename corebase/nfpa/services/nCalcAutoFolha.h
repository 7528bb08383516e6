#pragma once

/// The program runs as the automated payroll: its steps are tracked, and nobody is asked anything.
bool EhCalcAutoFolha();
void SetCalcAutoFolha(bool sim);
