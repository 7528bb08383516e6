/*
 * Corrects and copies single charges and fills lists of them; a list added to another shares its
 * charges with it.
 */
#include "nPatEncargo.h"

namespace nPatInterfaces {

// Only an unmodified charge becomes altered: a new one stays new, and a removed one stays removed.
void TEncargo::AjustarEncargo(double valor)
{
    Valor = RoundValor(Valor + valor, 8); // without the binary noise of the sum
    Ajustado = true;
    if (Status == ntsNaoModificado)
        Status = ntsAlterado;
}

IEncargo TEncargo::DuplicarParaValor(double valor, int64_t tipoEncargo) const
{
    const auto novo = std::make_shared<TEncargo>(*this);
    novo->IDEncargo = 0;
    novo->Valor = valor;
    novo->TipoEncargo = tipoEncargo;
    novo->Status = ntsNovo;
    return novo;
}

void TEncargoList::Add(IEncargo encargo)
{
    if (encargo->Valor != 0)
        itens.push_back(std::move(encargo));
}

void TEncargoList::Add(const TEncargoList &outros)
{
    for (const IEncargo &encargo : outros)
        Add(encargo);
}

}
