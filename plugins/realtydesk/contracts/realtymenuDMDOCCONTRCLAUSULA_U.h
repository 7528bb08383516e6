#pragma once
#include "realtymenuDMDOCCONTR_U.h"

namespace realtymenuDMDOCCONTRCLAUSULA_U {

/// The texts that contracts are made of. Names in brackets stand for what differs from one contract to the next.
class TnMobDMDOCCONTRCLAUSULA : public realtymenuDMDOCCONTR_U::TnDMDoModulo {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    /// Puts the name that the person picks at the text's cursor.
    void AdicionarParametro();

private:
    void CriarBotaoParametros();
};

}
