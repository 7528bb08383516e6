#pragma once
#include "nPatBem.h"

/// The generators change an asset in memory and touch no table.
namespace nPatFactoryGerador {

using namespace nPatInterfaces;

/// The months of every configuration, then their final adjustment, then the charges of transfers and write-offs.
class TGeradorEncargo : public IGeradorEncargo {
public:
    void RegerarEncargos(const IBem &bem, TDateTime dataInicial) override;
};

// A movement closes an allocation and opens the next. Cancelling one is refused while that next one has a movement itself.

class TGeradorBaixa : public IGeradorBaixa {
public:
    /// On the date of the request's control.
    void EfetuarBaixa(const IBem &bem, const IBaixaInfo &info) override;
    void CancelarBaixa(const IBem &bem, const IControleOperacao &controle) override;
};

class TGeradorTransferencia : public IGeradorTransferencia {
public:
    /// Always the whole of the last allocation.
    void EFetuarTranferencia(const IBem &bem, const ITransferenciaInfo &info) override;
    void CancelarTransferencia(const IBem &bem, const IControleOperacao &controle) override;
};

/// Changes the corporate value only.
class TGeradorReavaliacao : public IGeradorReavaliacao {
public:
    void EfetuarReavaliacao(const IBem &bem, TDateTime data, double valor) override;
    void CancelarReavaliacao(const IBem &bem, TDateTime data) override;
};

namespace TnPatFactoryGerador {
inline std::shared_ptr<IGeradorEncargo> GeradorEncargo() { return std::make_shared<TGeradorEncargo>(); }
inline std::shared_ptr<IGeradorBaixa> GeradorBaixa() { return std::make_shared<TGeradorBaixa>(); }
inline std::shared_ptr<IGeradorTransferencia> GeradorTransferencia() { return std::make_shared<TGeradorTransferencia>(); }
inline std::shared_ptr<IGeradorReavaliacao> GerarorReavaliacao() { return std::make_shared<TGeradorReavaliacao>(); }
}

}
