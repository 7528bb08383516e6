#pragma once
#include "zIriTipos.h"

class TnDMClientDataSet;

namespace zIriUtils {

/// Whether the letters and digits of the text make a telephone number, or there are none.
bool ValidaTelefone(const QString &texto);
/// A telephone number as people read it: "(47) 3333.4444", "(47) 99999.4444", "0800.123.4567"; an area code: "(47)".
/// Raises for a text that is neither.
QString SetMascaraTelefone(zIriTipos::TTipoTelefone tipo, const QString &texto);

/// For a registry with one row at most, such as what only companies have: its form offers neither further rows nor ways between them.
void DesabilitaActionCadastrosUnico(TnDMClientDataSet &cadastro);

}
