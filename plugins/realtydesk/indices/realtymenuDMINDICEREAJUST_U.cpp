/*
 * Shows the monthly rates as a detail of an index, joined by CODIGOINDICEREAJUST.
 */
#include "realtymenuDMINDICEREAJUST_U.h"

namespace realtymenuDMINDICEREAJUST_U {

void TnMobDMINDICEREAJUST::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    CriarDetalhe("TnMobDMINDICEVALOR", "CODIGOINDICEREAJUST");
}

N_CLASSE(TnMobDMINDICEREAJUST);

}
