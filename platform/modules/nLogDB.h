#pragma once
#include "nClientDataSet.h"

class TnDMClientDataSet;

/// Enters a written or deleted row of a registry into the audit log, in the transaction that writes it.
void LogarDB(TnDMClientDataSet &modulo, const TnDelta &linha);
