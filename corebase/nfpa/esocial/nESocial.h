#pragma once
#include "nClientDataSet.h"

/// Takes note of what the payroll has to tell eSocial; sending it is the payroll's business.
class TnESocial {
public:
    enum TnOperacao { Finalizacao = 4 };
    enum TnTipoEnvio { SobDemanda = 1 };

    virtual ~TnESocial() = default;
    /// One transaction for the current row of `dados`, which comes from `tabela`. It may wait for an earlier one.
    virtual void GravarOperacao(int64_t empresa, const QString &tabela, const QString &evento, const QString &origem,
                                const TnClientDataSet &dados, TnOperacao operacao, TnTipoEnvio envio, int64_t precedente = 0,
                                bool retificacao = false);
};
