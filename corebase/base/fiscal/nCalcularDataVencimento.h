#pragma once
#include "nDateTime.h"

/// When a quota (1 to 3) of a tax is due, for the period that holds the date; none where the calendar of the tax has no such
/// period or quota. The calendar has the days on which one really pays, so that no holiday moves them.
TDateTime CalcularDataVencimento(int64_t tabelaFeriado, int64_t imposto, int64_t variacao, TDateTime referencia, bool = false,
                                 int quota = 1);

/// The day on which a tax that falls due at this date is really paid: that of its calendar, where it has one for the period.
TDateTime VerificarVencimentoImposto(TDateTime vencimento, TDateTime referencia, int64_t imposto, int64_t variacao, int64_t tabelaFeriado);

/// The last day of the tax's period of assessment that holds the date; none for a tax that has no such period.
TDateTime SugerirDataFinalDebito(int64_t imposto, int64_t variacao, TDateTime inicio);
