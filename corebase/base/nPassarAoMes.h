#pragma once
#include "nConfirma.h"
#include "nDateUtil.h"
#include "nSelecao.h"
#include "nUtil.h"

/// Whether the person goes from the chosen period to the month of a date outside it. Some periods have no end.
inline bool DesejaPassarAoMes(TDateTime data, bool comFim = true)
{
    const auto dia = [](TDateTime este) { return FormatDateTime("dd/mm/yyyy", este); };
    const QString de = dia(StartOfTheMonth(data)), ate = dia(EndOfTheMonth(data));
    return ConfirmaSemVolta(QString("A data %1 está fora do período selecionado.\r\nDeseja passar ao período %2?")
                                .arg(dia(data), comFim ? "de " + de + " a " + ate : "a partir de " + de));
}

/// … and its month is the chosen period from then on.
inline bool PassarAoMes(TDateTime data, const QString &inicio, const QString &fim = {})
{
    if (!DesejaPassarAoMes(data, !fim.isEmpty()))
        return false;
    Selecao().SetParam(inicio, StartOfTheMonth(data));
    if (!fim.isEmpty())
        Selecao().SetParam(fim, EndOfTheMonth(data).Data());
    if (Selecao().ConfigurarVisual)
        Selecao().ConfigurarVisual();
    return true;
}
