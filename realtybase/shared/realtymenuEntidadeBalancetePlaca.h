#pragma once
#include "realtymenuEntidadePlaca.h"

class TnClientDataSet;

namespace realtymenuEntidadeBalancetePlaca {

/// How many boards of each sign were in stock and at each property on a day, from their movements. Signs whose boards are
/// all in stock today are left out.
class TnBalancetePlacaImovel : public nLocShare::TIObject {
public:
    QString CodigoPlaca, CodigoImovel; ///< inclusion lists; empty: all

    /// The list belongs to this object; the next call replaces it.
    realtymenuEntidadePlaca::TnListaPlaca &GerarLancamentos(int64_t codigoEscrit, TDateTime dataBase);

private:
    realtymenuEntidadePlaca::TnListaPlaca lista;
};

}
