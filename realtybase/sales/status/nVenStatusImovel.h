#pragma once
#include "zIriTipos.h"
#include <map>

/// The status that the floor plans show for a unit of a development (IMOVELSTATUS), as far as it follows from its sales.
namespace nVenStatusImovel {

/// For each unit of the development that has none yet.
void InformarPrimeiroStatus(int64_t codigoEscrit, int64_t codigoEmpreend);

/// Note the units before a sale changes, and call Seguir after it. A status that was entered by hand stays until the unit's sales
/// say something new.
class TnStatusPelasVendas {
public:
    void AnotarImovel(int64_t codigoEscrit, int64_t codigoImovel);
    void AnotarVenda(int64_t codigoEscrit, int64_t codigoVenda);
    void Seguir();

private:
    std::map<std::pair<int64_t, int64_t>, zIriTipos::TImovelStatus> antes; ///< by office and property
};

}
