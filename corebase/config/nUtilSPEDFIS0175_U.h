#pragma once
#include "nClientDataSet.h"

class TnDMCampos;

// Register 0175 of SPED Fiscal: what the columns of a participant held before they were changed.
namespace nUtilSPEDFIS0175_U {

/// The field of register 0150 that a column of PESSOA goes to; 0 when it goes to none.
int PegaNumCampo(const TnDelta &pessoa, const QString &coluna);

/// Records the changed columns of a person; a registry lets only those count that it has enabled. Call it after the update,
/// in its transaction. Answers how many fields were new for today: of several changes in a day the first one counts.
int Atualizar(const TnDelta &pessoa, const TnDMCampos *cadastro = nullptr);

/// The same for callers that keep the registry and the changed row.
struct TnUtilSPEDFIS0175 {
    const TnDMCampos *DM = nullptr;
    const TnDelta *DeltaDS = nullptr;
    int Atualizar() const { return nUtilSPEDFIS0175_U::Atualizar(*DeltaDS, DM); }
};

}
