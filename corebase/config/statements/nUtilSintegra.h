#pragma once
#include "nClientDataSet.h"

// The lines of a SINTEGRA file, made from datasets whose fields stand in the order of the record's layout. A field's Size is
// its width, and one with a Definicao.Tag isn't written. What is too long loses its right end.
namespace nUtilSintegra {

/// At the left, filled with blanks.
QString FmtTexto(const QString &texto, int largura);
/// At the right, filled with zeros.
QString FmtNumero(const QString &texto, int largura);
/// The same, rounded and without its comma.
QString FmtDecimal(double valor, int largura, int decimais);
/// "yyyymmdd"
QString FmtData(TDateTime data);

/// The current row. Missing values are blanks. Only ftSmallint and ftInteger are written as whole numbers, ftLargeint as a text.
void MontarReg(const TnClientDataSet &dados, QString &linha);

/// Appends each row of the master and after it its rows of each detail. Details are indexed by a date and a text, which are the
/// master's third and fourth fields; a null one is skipped.
void CDStoArquivo(TnClientDataSet &mestre, QStringList &linhas, const std::vector<TnClientDataSet *> &detalhes);
void CDStoArquivo(TnClientDataSet &mestre, QStringList &linhas, TnClientDataSet *detalhe = nullptr);

}
