#pragma once

class TnClientDataSet;
class TField;

/// No period ends before it begins: DATAFINAL… stands beside DATAINICIAL…, and pDataFim beside pDataInicio. Whoever says it
/// in words of their own checks first, or gives the end's ConstraintErrorMessage.
void ValidarPeriodos(const TnClientDataSet &dados, bool soMudados = true);
/// The beginning of what this date ends; nothing when it ends nothing.
const TField *InicioDoPeriodo(const TField &fim);
