/*
 * Settles which contract a property's receipts are made from and keeps it in ativo, so a choice by
 * month or by termination day has to run before Contrato(), which falls back on a running contract
 * or an empty one.
 */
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

TContrato *TImovel::EscolherRescindido(TDateTime data)
{
    if (ativo)
        return ativo.get();
    const auto comecou = [&](const auto &aditamento) { return aditamento.DataVigInicial <= data; };
    // The month before is the one tested: for 15 June, a contract written off in June still
    // qualifies, one written off in May doesn't.
    const auto morava = [&](const auto &contrato) {
        return !contrato->EncerradoEm(IncMonth(data, -1)) && std::ranges::any_of(contrato->Aditamentos, comecou);
    };
    const auto terminou = [&](const auto &contrato) {
        return contrato->DadosBaixa.Data.Data() == data.Data() && morava(contrato); // nobody came with one that was given up before
    };
    auto escolhido = std::ranges::find_if(Contratos, terminou); // the next tenant may have come on that very day
    if (escolhido == Contratos.end())
        escolhido = std::ranges::find_if(Contratos, morava);
    if (escolhido != Contratos.end())
        ativo = *escolhido;
    return ativo.get();
}

TContrato &TImovel::Contrato()
{
    if (ativo)
        return *ativo;
    for (const auto &contrato : Contratos)
        if (!contrato->DadosBaixa.Baixado())
            return *(ativo = contrato);

    // The empty contract is kept in ativo but not added to Contratos, so later calls return this
    // same object.
    ativo = std::make_shared<TContrato>(0);
    ativo->Vencimento = Vencimento;
    ativo->Repasse = Repasse;
    ativo->DataVencAluguel = ativo->DataVencBonificado = ativo->DataVencMulta = ativo->DataRepasse = 1;
    return *ativo;
}

}
