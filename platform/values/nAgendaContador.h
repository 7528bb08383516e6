#pragma once
#include "nDateUtil.h"

enum TnFiltroAgenda { nfaDia = 0, nfaSemana = 1, nfaMes = 2 };

/// The day, week or month of a date, from its first moment to its last. Weeks begin on Sunday.
struct TnAgendaContador {
    TDateTime Data, Inicio, Fim;
};

inline TnAgendaContador GetCarregarDataFiltrar(TnFiltroAgenda filtro, TDateTime data)
{
    const TDateTime dia = data.Data();
    if (filtro == nfaMes)
        return {dia, StartOfTheMonth(dia), EndOfTheMonth(dia)};
    const TDateTime inicio = filtro == nfaSemana ? dia - (DayOfWeek(dia) - 1) : dia;
    return {dia, inicio, TDateTime::DePartes((inicio + (filtro == nfaSemana ? 7 : 1)).Partes() - 1)};
}

/// The date some periods on or back.
inline TDateTime GetFiltrarAgendaProximoAnteiror(TnFiltroAgenda filtro, TDateTime data, int passo)
{
    return filtro == nfaMes ? IncMonth(data, passo) : data + passo * (filtro == nfaSemana ? 7 : 1);
}

inline QString GetDataSelecionadaExtensoCalendario(TnFiltroAgenda filtro, const TnAgendaContador &periodo)
{
    if (filtro == nfaSemana)
        return FormatDateTime("dd/mm/yyyy", periodo.Inicio) + " a " + FormatDateTime("dd/mm/yyyy", periodo.Fim);
    return FormatDateTime(filtro == nfaMes ? "mmmm 'de' yyyy" : "d 'de' mmmm 'de' yyyy", periodo.Data);
}
