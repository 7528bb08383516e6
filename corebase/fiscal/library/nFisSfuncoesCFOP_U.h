#pragma once
#include <QString>

class TnClientDataSet;

// A CFOP has four digits (5102), or seven where an establishment tells several natures of it apart (5102001). Those of 1, 2
// and 3 thousand are entries; 5, 6 and 7, exits.
namespace nFisSfuncoes_U {

/// "5.102", "5.102.001"; the old codes of three digits are "0.511".
QString FormatarCFOP(const QString &codigo);
/// The first four digits, of a formatted code too; 0 when they are none.
int64_t ExtrairCFOP(const QString &codigo);
/// Gives a list (CODIGOCFOP, DESCRCFOP) the code of four digits above each one of seven, with the first description below it.
void AjustarCFOPcom7para4(TnClientDataSet &cfops);

// By the first four digits.
bool EhCFOPExportacao(int64_t cfop);
bool EhCFOPDevolucao(int64_t cfop);
bool EhCFOPDevolucaoComprasVendas(int64_t cfop);
bool EhCFOPZonaFranca(int64_t cfop);
/// The operation is a difference of rates on a fixed asset bought from another state.
bool DeveInserirAtivoImobilizado(int64_t operacao, const QString &cfop);

}
