/*
 * Keeps debits and credits on analytic items and has synthetic items sum their children anew at
 * each call, recursively.
 */
#include "nPlanoSaldo.h"

namespace nPlanoSaldo {

void TnPlanoItemAnaliticoSaldo::AdicionarValores(const Plano::TRecInfoValorPlano &valor)
{
    TPlanoItemAnalitico::AdicionarValores(valor);
    // The last value added decides the nature.
    natureza = valor.Natureza;
    debito += valor.ValorDebito;
    credito += valor.ValorCredito;
}

double TnPlanoItemSinteticoSaldo::SomarItens(double (IPlanoItemSaldo::*valor)() const) const
{
    double soma = 0;
    for (const Plano::TPlanoItemPtr &item : itens)
        soma += (ComSaldo(*item).*valor)();
    return soma;
}

}
