#pragma once
#include "nFpaDias.h"
#include <vector>

class TnClientDataSet;
class Variant;
namespace nUtilFpa {
struct TnReferenciaEvento;
}

/// A search for a key: below it, up to it, itself, from it on, above it.
enum TgkaTipo { gkaME, gkaMEIG, gkaIG, gkaMAIG, gkaMA };

// Routines of the whole payroll.
namespace nFpaSFuncoes_U {

// ---- texts

/// Whatever the letter case.
QString Replace(const QString &texto, const QString &antigo, const QString &novo);
/// Minutes as "08:45" or, with "1" or "True", in hundredths of an hour: "08:75".
QString FormatTime(int64_t minutos, const QString &centesimal, const QString &mascaraHoras);
/// Whether a list joined by ";" has the item.
bool BitLigado(const QString &lista, const QString &item);
bool BitLigado(const QString &lista, int64_t numero);
/// A number by a mask of FormatFloat, a text by one of FormatarConteudoMascara.
QString nFormatStr(const QString &mascara, const Variant &valor);
/// They become blanks.
QString RemoverBarraContraBarraString(const QString &texto);

/// Moves to the nearest row of that kind in the dataset's order; false, and no move, when there is none.
bool EncontrarRegistro(TnClientDataSet &linhas, TgkaTipo tipo, const std::vector<Variant> &chave);

// ---- events

/// The reference as a payslip shows it: hours, days, twelfths, a percentage or a plain number. Complemento adds the unit,
/// Mascara the points between thousands.
QString GetReferEvent(const nUtilFpa::TnReferenciaEvento &evento);
/// The same record with the base in the place of the reference.
QString GetBaseEvent(const nUtilFpa::TnReferenciaEvento &evento);
bool EventoReferenciaAvos(int64_t procedimento, const QString &estrutura);
/// The SINDCONTRIB.CONTRIBSIND that events of this structure deduct; 0 for all others.
int ContribuicaoSindicalDe(const QString &estrutura);
/// Gives incidence 9 (not taxable) to events without one, and to those of vacations and the like.
void AtualizarINCIDESOCIALIRRF();

// ---- a company at a date

/// With its code: "0007-Aurora".
QString NomeEmpresa(int64_t empresa, int = 1, int = 1, TDateTime = {}, bool comCodigo = false);
// From the payroll option in force; 0 without one.
int PegarPorteEmp(int64_t empresa, TDateTime data);
TDateTime PegarDataOpcaoEmpresa(int64_t empresa, TDateTime data);
bool PegarPerdeDesoneracao(int64_t empresa, TDateTime data);
bool DesenquadrouSimples(int64_t empresa, TDateTime data);
/// 1: it has activities of annex IV beside others.
int PegarAtividadeComitanteEmpresa(int64_t empresa, TDateTime data);

// The INSS percentages of the GPS table in force: that of the other company, else of the unit of the organisation, else of the
// establishment. They are the table's own; what a relief takes off is the caller's matter.
double PegarPercParteEmpresa(int64_t empresa, int64_t estab, TDateTime data, int64_t outEmp, int porte, const QString &classifOrgan,
                             bool = false);
double PegarPercGPSDirAuton(int64_t empresa, int64_t estab, TDateTime data, int64_t outEmp, int porte, const QString &classifOrgan,
                            bool = false);

// ---- others

/// The other company for which a contract works in the month; 0 for none.
int64_t PegarUltimoRateioCompet(int64_t empresa, int64_t contrato, TDateTime compet);
/// In the month of the date. The last answer is kept.
double GetDeducaoPorDependenteIRRF(TDateTime data);
/// Professional drivers.
bool CboObrigadoAoExameToxicologicoMotorista(const QString &cbo);

}
