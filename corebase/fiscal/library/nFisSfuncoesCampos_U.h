#pragma once
#include <QString>

class TField;
class TnClientDataSet;

// What fiscal forms do with their fields.
namespace nFisSfuncoes_U {

enum TnTipoCFOP { tcTodos = 0, tcEntrada = 1, tcSaida = 2 };

// For OnSetText. A code is stored unchecked; any other text is looked for in the descriptions, and of several rows the person
// chooses one. Without any they clear the field and raise.
/// "51021" is short for 5102001.
void CODIGOCFOPSetText(TField &campo, const QString &texto, TnTipoCFOP tipo = tcTodos);
/// The posting tables of a module, "Fis" or "Ctr".
void TabelaCtbSetText(TField &campo, const QString &texto, const QString &modulo);
inline void CODIGOTABCTBFISSetText(TField &campo, const QString &texto) { TabelaCtbSetText(campo, texto, "Fis"); }

// Show the long description of a CFOP, and the taxes that it assesses.
void VisualizarDescrCFOP(int64_t empresa, int64_t estab, int64_t cfop);
void VisualizarConfigCFOP(int64_t empresa, int64_t estab, int64_t cfop);

/// Shows a number with the decimals that the establishment has set for quantities, or with six.
void SetarDisplayFormat(int64_t empresa, int64_t estab, TField &campo);
// Write the field and post its row.
void RegistrarValorFormula(TField &campo, double valor);
void RegistrarValorFormula(TField &campo, const TField &origem);
/// The rate is in percent.
void CalcularValorImposto(const TField &base, const TField &aliquota, TField &valor);

/// The row is in edition and the field, where one is given, still empty.
bool IsCalcular(const TnClientDataSet &dados, const TField *campo = nullptr);

enum TnAlteracaoCampo { acNenhuma = 0, acPreenchido = 1, acAlterado = 2, acApagado = 3 };
/// Against the value in the database.
TnAlteracaoCampo ValidarAlteracaoCampo(const TField &campo);

}
