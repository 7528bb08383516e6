#pragma once
#include <QString>

/// Statements that galleries and consultations of the real-estate product share. Lists show the small photos; the large
/// ones have the same numbers in SEQ, so that a click finds its photo.
namespace realtymenuSSql_U {

// ---- Photos: the property's own come first, those of its development after them. 0 is no development.

QString SelectFotoPequenaImovelEmpreend(int64_t codigoEscrit, int64_t codigoImovel, int64_t codigoEmpreend);
QString SelectFotoGrandeImovelEmpreend(int64_t codigoEscrit, int64_t codigoImovel, int64_t codigoEmpreend);
QString SelectFotoPequenaImovelVistoria(int64_t codigoEscrit, int64_t codigoImovel, int64_t codigoVistoria);
QString SelectFotoGrandeImovelVistoria(int64_t codigoEscrit, int64_t codigoImovel, int64_t codigoVistoria);
QString SelectFotoPequenaEmpreen(int64_t codigoEscrit, int64_t codigoEmpreend);
QString SelectFotoGrandeEmpreen(int64_t codigoEscrit, int64_t codigoEmpreend);
QString SelectFotoPequenaContrato(int64_t codigoEscrit, int64_t codigoContrato);
QString SelectFotoGrandeContrato(int64_t codigoEscrit, int64_t codigoContrato);
QString SelectDocumentoPequenoImovel(int64_t codigoEscrit, int64_t codigoImovel);
QString SelectDocumentoGrandeImovel(int64_t codigoEscrit, int64_t codigoImovel);

// ---- Rooms

/// How many rooms of each kind a property has: QUANTIA and TIPOSCOMODOS_. Its parameters are CODIGOESCRIT and CODIGOIMOVEL.
QString SelectTipoComodosImovel();
/// The name of a room's kind, as the column TIPOSCOMODOS_ of a select list. The alias is that of the table COMODOS.
QString CaseTiposComodos(const QString &alias);

}
