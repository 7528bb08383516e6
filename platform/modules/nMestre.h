#pragma once
#include <functional>

class TnDM;
class TnDMClientDataSet;

/// Stores the row to which new ones of a detail will belong; false when the person has to see to it first.
bool GravarMestre(const TnDMClientDataSet &detalhe);

/// Posts the rows of its details that are being typed, and drops new ones with nothing in them. Raises what is refused: the
/// master must not move away from it.
void LargarDetalhes(const TnDMClientDataSet &mestre);

/// Somebody writes in one of its rows, or in a detail's: it must stay where it is.
bool EmEdicao(const TnDMClientDataSet &cadastro);

/// Before another row is shown in an open registry: what is being typed there, details included, is stored or given up as the person
/// says. False when that was refused or the person stays, in the registry's window.
bool GravarAntesDeMostrar(TnDMClientDataSet &cadastro);
/// How the window of a registry does it; set by the forms.
extern std::function<bool(TnDMClientDataSet &)> FOnGravarTudo;
