#pragma once
#include <QString>

// Conditions for statements and dataset filters that choose fiscal operations.
namespace nUtilOperacaoFis_U {

/// Every operation from the first code to the last.
QString GerarFiltroOperacaoFis(int64_t primeira, int64_t ultima);
/// Those of them that generate other operations: "CODIGOOPERACAOFIS in (2001,2005)", and "in (0)" when none does.
QString GerarFiltroOutraOperacaoFis(int64_t primeira, int64_t ultima);

}
