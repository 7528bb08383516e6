#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMINDICEVALOR_U {

/// The monthly rates of an index, each with what has accumulated over the last 2, 3, 4, 6 and 12 months.
///
/// A changed rate or month and a deleted row have every month of the index computed again, in the same transaction. A period
/// has a value only when each of its months has exactly one rate; otherwise it is 0.
class TnMobDMINDICEVALOR : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void ValidarDado() override;

protected:
    void nClientDataSetBeforePost() override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

private:
    /// Reads the index's rows again, which have changed in the database.
    void MostrarAcumulados(const Variant &indice);
};

}
