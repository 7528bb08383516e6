#pragma once
#include "Plano.h"

class TnClientDataSet;

/// Makes trees of nPlanoSaldo's items. They read the charts below while values are added: set those first.
namespace nPlanoContas {

/// Rows of FPRCONTA: all of them, and the posting accounts that the last trial balance was about.
extern std::unique_ptr<TnClientDataSet> FCdsPlanoContas, FCdsPlanoContasFilt;
/// Rows of FPRCENTROCUSTO.
extern std::unique_ptr<TnClientDataSet> FCdsPlanoCentroCusto;

struct TnPlanoContas {
    static std::shared_ptr<Plano::IPlano> NovoPlanoConta(int64_t empresa);
    static Plano::TPlanoItemPtr CriarConta(int64_t empresa, const QString &classif, int64_t codigo);
};

struct TnCentroCustos {
    static std::shared_ptr<Plano::IPlano> NovoPlanoCusto(int64_t empresa);
    static Plano::TPlanoItemPtr CriarCentroCusto(int64_t empresa, const QString &classif, int64_t codigo);
};

}
