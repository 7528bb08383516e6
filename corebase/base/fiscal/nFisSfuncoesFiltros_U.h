#pragma once
#include "nDateTime.h"
#include <QStringList>
#include <vector>

// Pieces of "where" clauses over fiscal entries. None of them runs a statement.
namespace nFisSfuncoes_U {

/// " L.CODIGOEMPRESA = 1 and L.CODIGOESTAB = 2 and L.DATALCTOFIS between … and …", or another date column, as it is given.
QString MontarFiltroSQLEmpDataLctoFis(const QString &alias, int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal,
                                      const QString &colunaData = {});
/// " L.CODIGOEMPRESA = 1 and L.CODIGOESTAB = 2 and L.CODIGOCFOP = 5102"
QString MontarFiltroSQLEmpCFOP(const QString &alias, int64_t empresa, int64_t estab, int64_t cfop);

// The codes for an "in (…)": "1, 2, 3".
QString MontarFiltroCFOP(const std::vector<int64_t> &codigos);
QString MontarFiltroOperacao(const std::vector<int64_t> &codigos);
QString MontarFiltroCstICMS(const std::vector<int64_t> &codigos);
/// Each is taken to the nearest whole number.
QString MontarFiltroOperacao(const std::vector<double> &codigos);

// Conditions on a column. An empty list lets no row through.
/// CFOPs that begin with one of the prefixes.
QString MontarFiltroCFOP(const QStringList &prefixos, const QString &coluna);
/// CFOPs of four digits, each with all its variants of seven.
QString MontarFiltroCFOP(std::vector<int64_t> codigos, const QString &coluna);
/// Whole codes, written with their two points, and prefixes.
QString MontarFiltroNCM(const QStringList &codigos, const QString &coluna);

/// The edit mask of the company's NCM codes; empty when it has none.
QString CarregarMascaraNCM(int64_t empresa);

}
