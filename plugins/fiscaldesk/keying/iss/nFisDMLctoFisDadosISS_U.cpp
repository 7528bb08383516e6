#include "nDMClientDataSet.h"

namespace nFisDMLctoFisDadosISS_U {

/// The row in which an invoice's ISS values are keyed. TnFisDMLctoFisISS gives it its fields and takes the values back.
class TnDadosISS : public TnDMClientDataSet {
protected:
    void nClientDataSetNewRecord() override { Campo("DataLctoFis") = Date(); } // required, but read by nobody
};

N_CLASSE_COMO(TnFisDMLctoFisEntISS, TnDadosISS);
N_CLASSE_COMO(TnFisDMLctoFisSaiISS, TnDadosISS);
N_CLASSE_COMO(TnFisDMLctoFisEntRetidoISS, TnDadosISS);

}
