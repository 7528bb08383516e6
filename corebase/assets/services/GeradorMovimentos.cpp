/*
 * Keeps the chain of an asset's allocations. A write-off, transfer or revaluation replaces an
 * allocation with a copy that has an end, and opens a successor on the following day unless the
 * whole was written off. Cancelling finds the closed allocation, by operation code or, for a
 * revaluation, by date, then removes what came from it and opens it again. This depends on each
 * successor naming its origin in CodigoOrigem.
 */
#include "nPatFactoryGerador.h"
#include "nPatRepositorios.h"
#include "nUtil.h"

using namespace nPatRepositorios;

namespace nPatFactoryGerador {
namespace {

/// Puts a copy with another end in an allocation's place, and answers it.
IAlocacao MudarFim(TAlocaoList &alocacoes, int posicao, TDateTime fim)
{
    // Pointers taken earlier still show the old end, so later changes must go to the copy returned
    // here.
    const IAlocacao copia = alocacoes.GetItem(posicao)->AlterarDataFinal(fim);
    alocacoes.SetItem(posicao, copia);
    return copia;
}

/// Opens an allocation again, and removes those that came from it.
IAlocacao Reabrir(TAlocaoList &alocacoes, int posicao)
{
    const IAlocacao fechada = alocacoes.GetItem(posicao);
    // Gathered first, so that a refusal comes before anything is removed and the list is not
    // changed while it is being walked.
    std::vector<IAlocacao> originadas;
    std::ranges::copy_if(alocacoes, std::back_inserter(originadas), [&](const IAlocacao &outra) {
        return Vigente(outra) && outra != fechada && outra->CodigoOrigem == fechada->IDAlocacao;
    });
    // What came from those would stay open beside it, and the asset would count twice.
    if (std::ranges::any_of(originadas, [](const IAlocacao &outra) { return !outra->DataFinal.Vazia(); }))
        throw Exception("O bem possui movimentações posteriores a esta. Cancele-as primeiro!");
    for (const IAlocacao &originada : originadas)
        alocacoes.Remove(originada);
    return MudarFim(alocacoes, posicao, {});
}

template <class T> bool DaOperacao(const std::shared_ptr<T> &movimento, const IControleOperacao &controle)
{
    return movimento && movimento->CodigoControle == controle->CodigoControleOperacao;
}

void GerarBaixa(TAlocaoList &alocacoes, int posicao, const TBaixaInfo &info)
{
    // Bound by position: the operation's code, then its date.
    const auto [controle, data] = *info.ControleOperacao;
    const bool total = info.Baixa == 1;
    const IAlocacao alocacao = alocacoes.GetItem(posicao);
    // Writing off 300 of 1000 on 10 May leaves 700 in a new allocation from 11 May. A value that
    // reaches the whole opens none.
    if (!total && info.Valor < alocacao->Valor)
        alocacoes.Add(alocacao->DuplicarParaValor(RoundValor(alocacao->Valor - info.Valor), data + 1));
    MudarFim(alocacoes, posicao, data)->Baixa =
        TBaixaFactory::NovaBaixa(alocacao->IDAlocacao, data, total ? alocacao->Quantidade : info.Quantidade,
                                 total ? alocacao->Valor : info.Valor, info.TipoBaixa, info.Sumaria, controle);
}

}

void TGeradorBaixa::EfetuarBaixa(const IBem &bem, const IBaixaInfo &info)
{
    TAlocaoList &alocacoes = bem->ContasContabeis;
    const TDateTime data = info->ControleOperacao->DataOperacao;
    // The count is fixed beforehand, so the remainders added on the way are not written off in
    // turn.
    for (int i = 0, existentes = alocacoes.Count(); i < existentes; ++i) {
        const TAlocacao &alocacao = *alocacoes.GetItem(i);
        const bool emVigor = alocacao.DataInicial <= data && (!alocacao.DataFinal || alocacao.DataFinal > data);
        // The last allocation is taken even when the date lies outside it, unless a remainder has
        // already been added behind it.
        if (emVigor || i == alocacoes.Count() - 1)
            GerarBaixa(alocacoes, i, *info);
    }
}

void TGeradorBaixa::CancelarBaixa(const IBem &bem, const IControleOperacao &controle)
{
    TAlocaoList &alocacoes = bem->ContasContabeis;
    // One operation may have written off several allocations, so the search goes on after a match.
    // The write-off is marked on the reopened copy, not erased.
    for (int i = 0; i < alocacoes.Count(); ++i)
        if (DaOperacao(alocacoes.GetItem(i)->Baixa, controle))
            Reabrir(alocacoes, i)->Baixa->Status = ntsBaixado;
}

void TGeradorTransferencia::EFetuarTranferencia(const IBem &bem, const ITransferenciaInfo &info)
{
    TAlocaoList &alocacoes = bem->ContasContabeis;
    // The list must not be empty here.
    const IAlocacao origem = MudarFim(alocacoes, alocacoes.Count() - 1, info->Data);
    const IAlocacao destino = origem->Sucessora(info->Data + 1);
    destino->CodigoEstab = info->CodigoEstab;
    // A zero code in the request keeps what the origin had. The establishment has no such
    // fallback.
    destino->CodigoAlocacao = info->ContaCtb ? info->ContaCtb : origem->CodigoAlocacao;
    destino->CodigoCentroCusto = info->CentroCusto ? info->CentroCusto : origem->CodigoCentroCusto;
    destino->CodigoLocalFisico = info->LcoalFisico ? info->LcoalFisico : origem->CodigoLocalFisico;
    // Built from the destination after those fallbacks, so it records the codes in effect and not
    // the request's zeros.
    origem->Transferencia = TTransferenciaFactory::NovaTransferencia(
        {info->Codigoempresa, 0, origem->IDAlocacao, destino->CodigoAlocacao, destino->CodigoCentroCusto, destino->CodigoLocalFisico,
         info->Data, origem->Quantidade, origem->Valor, info->ControleOperacao->CodigoControleOperacao, ntsNovo});
    alocacoes.Add(destino);
}

void TGeradorTransferencia::CancelarTransferencia(const IBem &bem, const IControleOperacao &controle)
{
    TAlocaoList &alocacoes = bem->ContasContabeis;
    // The first match is enough, because a transfer closes a single allocation.
    const auto origem =
        std::ranges::find_if(alocacoes, [&](const IAlocacao &alocacao) { return DaOperacao(alocacao->Transferencia, controle); });
    if (origem != alocacoes.end())
        Reabrir(alocacoes, int(origem - alocacoes.begin()))->Transferencia->Status = ntsBaixado;
}

void TGeradorReavaliacao::EfetuarReavaliacao(const IBem &bem, TDateTime data, double valor)
{
    TAlocaoList &alocacoes = bem->ContasContabeis;
    if (alocacoes.Count() == 0)
        return;
    // A revaluation on 1 April closes the last allocation on 31 March and starts the next on 1
    // April.
    const IAlocacao reavaliada = MudarFim(alocacoes, alocacoes.Count() - 1, data - 1)->Sucessora(data);
    reavaliada->ValorSocietario = valor;
    alocacoes.Add(reavaliada);
}

void TGeradorReavaliacao::CancelarReavaliacao(const IBem &bem, TDateTime data)
{
    TAlocaoList &alocacoes = bem->ContasContabeis;
    // No movement records a revaluation, so it is found by the end it gave, and the same date must
    // be passed as when it was made.
    const auto fechada = std::ranges::find(alocacoes, data - 1, &TAlocacao::DataFinal);
    if (fechada != alocacoes.end())
        Reabrir(alocacoes, int(fechada - alocacoes.begin()));
}

}
