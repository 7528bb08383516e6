#pragma once
#include "nDPRevisao_U.h"

namespace nLocEntidadeIntegracao {
class TnIntegracaoLocFpr;
}

namespace nLocDPRevisao_U {

/// Proposes receipts, and takes what is done with them to the financial engine.
class TnLocDPRevisao : public nDPRevisao_U::TnDPRevisao {
public:
    TnLocDPRevisao() : TnDPRevisao("Recibos") {}

protected:
    /// Runs an operation of the integration and tells its messages; raises with them when it failed.
    void Integrar(nLocEntidadeIntegracao::TnIntegracaoLocFpr &integracao, void (nLocEntidadeIntegracao::TnIntegracaoLocFpr::*operacao)());
};

}
