#include "nLocEntidadeImovel.h"

namespace nLocEntidadeImovel {

TContrato &TImovel::Contrato()
{
    if (ativo)
        return *ativo;
    for (const auto &contrato : Contratos)
        if (!contrato->DadosBaixa.Baixado())
            return *(ativo = contrato);

    ativo = std::make_shared<TContrato>(0);
    ativo->Vencimento = Vencimento;
    ativo->Repasse = Repasse;
    ativo->DataVencAluguel = ativo->DataVencBonificado = ativo->DataVencMulta = ativo->DataRepasse = 1;
    return *ativo;
}

}
