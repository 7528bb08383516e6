#pragma once
#include "nDateTime.h"
#include "zIriTipos.h"

class TnClientDataSet;
class TnDMClientDataSet;

namespace zIriUtils {

/// Whether the letters and digits of the text make a telephone number, or there are none.
bool ValidaTelefone(const QString &texto);
/// The same for an area code.
bool ValidaDDD(const QString &texto);
/// A telephone number as people read it: "(47) 3333.4444", "(47) 99999.4444", "0800.123.4567"; an area code: "(47)".
/// Raises for a text that is neither.
QString SetMascaraTelefone(zIriTipos::TTipoTelefone tipo, const QString &texto);

/// For a registry with one row at most, such as what only companies have: its form offers neither further rows nor ways between them.
void DesabilitaActionCadastrosUnico(TnDMClientDataSet &cadastro);

/// Puts a person into a group on the system's account: nobody can take that back by hand. Person 0 is nobody.
void SetGrupoPessoa(int64_t codigoPessoa, zIriTipos::TTipoGrupoPessoa grupo);

/// Notes in the row that is being edited who did it, and when.
void GravarLog(TnClientDataSet &dados);

/// Holidays that fall on a weekday, both ends included.
int PegarQtdFeriadosNaoEhFindi(TDateTime de, TDateTime ate);
/// The n-th business day, counted from the given day itself; that day for a number below 1.
TDateTime CalculaDiaUtil(int numero, TDateTime desde);
/// 0 for an office that counts business days, else calendar days.
int64_t PegarDiasOpcaoEmpresa(int64_t codigoEscrit);

/// Days by which a payment comes after its due date, whatever their times; 0 when it doesn't.
int DiasDeAtraso(TDateTime vencimento, TDateTime pagamento);
/// Simple interest by the day, not rounded: a monthly rate, in per cent, for months of 30 days.
double JurosPorDia(double taxaMensal, double valor, int dias);

// The period of an exclusive option, in calendar days or in business days as the office has chosen; business days include both
// ends. Each of the two routines undoes the other.

TDateTime CalculaFimIntervalo(TDateTime inicio, int64_t dias, int64_t codigoEscrit);
int64_t CalculaDiasPeriodo(TDateTime inicio, TDateTime fim, int64_t codigoEscrit);

}
