#pragma once
#include "nScheduler.h"

class TnpqPowerParam;

/// Appointments that real-estate screens make in the user's agenda.
namespace realtymenuAgendar_U {

constexpr int CorAberto = 12250516, CorConcluido = 65535;

/// With its form. Raises where the agenda isn't installed.
IAgendaUsuario &Agenda();
/// An open one of half an hour, from now on.
void IniciarCompromisso(TnCompromisso &compromisso, const QString &caption);
/// Lets the person enter a visit to a property, for the person that a process has in pTipoPessoa and pCodigoPessoaFin, if any.
void AgendarVisita(const TnpqPowerParam &processo, int64_t escritorio, int64_t imovel, const QString &titulo, const QString &local);

}
