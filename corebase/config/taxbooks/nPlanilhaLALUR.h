#pragma once
#include "nUtilOperacaoFis_U.h"
#include "nVariant.h"

class TField;
class TnClientDataSet;

// The worksheets in which the adjustments of IRPJ and CSLL are keyed. They have six columns for the item, then for each month
// one ("Mar2015") or several ("Mar2015.VALORTOTAL1" …), by the worksheet's type.
namespace nUtilLALUR_U {

// ---- conditions that choose operations
using nUtilOperacaoFis_U::GerarFiltroOperacaoFis;
using nUtilOperacaoFis_U::GerarFiltroOutraOperacaoFis;
inline QString GerarFiltroOutraOperacaoFisIRPJ() { return GerarFiltroOperacaoFis(3000, 3495); }
inline QString GerarFiltroOutraOperacaoFisCSLL() { return GerarFiltroOperacaoFis(3497, 3669); }
inline QString GerarFiltroContaLalurIRPJ() { return GerarFiltroOperacaoFis(4000, 4020); }
inline QString GerarFiltroContaLalurCSLL() { return GerarFiltroOperacaoFis(4025, 4045); }

/// The first or last operation of a type; 0 for an unknown one.
int64_t RetornaCodOpeFisConst(int tipo, bool primeira);
/// Which of an operation's values is its main one.
int RetornaIndexColunaPrinc(int64_t operacao);

// ---- the grid
/// "Set2014"
QString NomeMesField(TDateTime mes);
/// The month ends a quarter.
bool MesTrimestral(TDateTime mes);
/// The label of a value column, by its suffix: ".VALORTOTAL2".
QString DispLabelField(int tipo, const QString &sufixo);
/// Labels, formats and hides the columns. By quarters only their last months are shown; by months, worksheets with two values
/// hide the columns that hold nothing. The last two arguments have no effect.
void ConfigurarClient(TnClientDataSet *planilha, int tipo, int meses, TDateTime primeiroMes, bool trimestral, TDateTime = {}, int = 0);
/// "Mar2015" becomes "1ºTri.2015".
void ArrumarTituloColuna(TnClientDataSet *planilha);

/// The codes of a company's establishments, as a list; null when it has none.
Variant CriarListaEstab(int64_t codigoEmpresa);

// ---- for OnSetText of the item columns, of IRPJ (type 1) or CSLL (2). Digits are the code; any other text is looked for in
// ---- the descriptions. Of several items the person chooses; when there is none, the person may register one.
/// An operation other than 0 limits the search to its items.
void CODIGOITEMSetText(TField &campo, const QString &texto, int tipo, int64_t operacao);
void CODIGOOUTRAOPELAPBSetText(TField &campo, const QString &texto, int tipo);

}
