#pragma once

class TnClientDataSet;

/// No period ends before it begins: DATAFINAL… stands beside DATAINICIAL…, and pDataFim beside pDataInicio. Whoever says it
/// in words of their own checks first, or gives the end's ConstraintErrorMessage.
void ValidarPeriodos(const TnClientDataSet &dados, bool soMudados = true);
