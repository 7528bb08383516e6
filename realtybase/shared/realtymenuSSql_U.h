#pragma once
#include <QString>

/// Statements that galleries and consultations of the real-estate product share. Lists show the small photos; the large
/// ones have the same numbers in SEQ, so that a click finds its photo.
namespace realtymenuSSql_U {

// ---- Photos: the property's own come first, those of its development after them. 0 is no development.

QString SelectFotoPequenaImovelEmpreend(int codigoEscrit, int codigoImovel, int codigoEmpreend);
QString SelectFotoGrandeImovelEmpreend(int codigoEscrit, int codigoImovel, int codigoEmpreend);
QString SelectFotoPequenaImovelVistoria(int codigoEscrit, int codigoImovel, int codigoVistoria);
QString SelectFotoGrandeImovelVistoria(int codigoEscrit, int codigoImovel, int codigoVistoria);
QString SelectFotoPequenaEmpreen(int codigoEscrit, int codigoEmpreend);
QString SelectFotoGrandeEmpreen(int codigoEscrit, int codigoEmpreend);
QString SelectFotoPequenaContrato(int codigoEscrit, int codigoContrato);
QString SelectFotoGrandeContrato(int codigoEscrit, int codigoContrato);
QString SelectDocumentoPequenoImovel(int codigoEscrit, int codigoImovel);
QString SelectDocumentoGrandeImovel(int codigoEscrit, int codigoImovel);

// ---- Rooms

/// How many rooms of each kind a property has: QUANTIA and TIPOSCOMODOS_. Its parameters are CODIGOESCRIT and CODIGOIMOVEL.
QString SelectTipoComodosImovel();
/// The name of a room's kind, as the column TIPOSCOMODOS_ of a select list. The alias is that of the table COMODOS.
QString CaseTiposComodos(const QString &alias);

}
