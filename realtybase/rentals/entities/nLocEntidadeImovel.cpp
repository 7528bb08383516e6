#include "nLocEntidadeImovel.h"
#include "nDateUtil.h"

namespace nLocEntidadeImovel {

void TImovel::EscolherContrato(TDateTime mes)
{
    if (ativo)
        return;
    const auto vigente = std::ranges::find_if(Contratos, [&](const auto &c) { return !c->EncerradoEm(mes) && c->BuscaAditivo(mes); });
    if (vigente != Contratos.end())
        ativo = *vigente;
}

void TImovel::EscolherRescindido(TDateTime data)
{
    const auto comecou = [&](const auto &aditamento) { return aditamento.DataVigInicial <= data; };
    for (const auto &contrato : Contratos)
        if (!ativo && !contrato->EncerradoEm(IncMonth(data, -1)) && std::ranges::any_of(contrato->Aditamentos, comecou))
            ativo = contrato;
}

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
