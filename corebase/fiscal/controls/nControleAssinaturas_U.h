#pragma once
#include "nListarAssinaturas_U.h"

namespace nControleAssinaturas_U {

/// Prints the signature blocks of a company's partners and accountants at the end of a report. There is one at a time, since
/// they all work with the shared configuration.
class TnControleAssinaturas {
public:
    explicit TnControleAssinaturas(const TRecParams &params);

    /// The signers are read when the company is another one than the last time.
    void ImprimirAssinaturas(int64_t codigoEmpresa);
    /// Which of them are missing.
    QString Msg() const { return ConfiguracaoAss().Msg(); }

private:
    void Carregar();
    std::unique_ptr<TnListarAssinaturasBase> socios, contadores; ///< nothing for those who don't sign
};

}
