#pragma once
#include "nDateTime.h"

// Small routines of the modules that import documents and write the government's files.
namespace nArqSFuncoes_U {

/// With both switches on, the kind 1 and an entry date, the month of that date is what limits a user.
inline bool DeveUsarDataDeLcto(bool primeiraOpcao, bool segundaOpcao, int tipo, TDateTime dataLcto)
{
    return primeiraOpcao && segundaOpcao && tipo == 1 && dataLcto;
}
TDateTime PegarDataInicialLimiteUsuario(TDateTime limite, TDateTime dataLcto, bool primeiraOpcao, bool segundaOpcao, int tipo);
TDateTime PegarDataFinalLimiteUsuario(TDateTime limite, TDateTime dataLcto, bool primeiraOpcao, bool segundaOpcao, int tipo);

/// " and COLUMN not in …": leaves out the proceedings of the state's tax authority and of its courts.
QString GetFiltroIndProcRef(const QString &coluna);
/// "1;3" → "Gerente, Financeiro"
QString getDescricaoPerfilTolvena(const QString &codigos);
/// The name of an accounting book by its capital letter; empty for any other.
QString RetornaNomeEscrituracao(const QString &tipo);
/// Closes the module and shows it anew, as large as it can be.
void ReabrirTela(const QString &classe);

}
