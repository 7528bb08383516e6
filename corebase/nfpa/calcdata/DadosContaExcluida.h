#pragma once
#include <QString>

namespace DadosContaExcluida {

/// An account that the payroll's accounting leaves out.
struct TDadosContaExcluida {
    int64_t ContaContabil = 0;
    int TipoConta = 0;
    QString DescrConta, ClassifConta;
    bool EstaPlanoEspec = false, EstadoAnt = false;
};

}
