/*
 * Gathers payroll entries, and within each its cost-centre shares, in lists that are searched from
 * the start and addressed by position. AddOrUpdate adds the amount to an item that matches, or
 * else appends a new one. A position holds only until ExcluirItem or Clear changes the list.
 */
#include "DadosContabiliza.h"
#include <algorithm>

namespace DadosContabiliza {
namespace {

int Posicao(const auto &lista, auto procurado)
{
    const auto item = std::ranges::find_if(lista, [&](const auto &ponteiro) { return procurado(*ponteiro); });
    return item == lista.end() ? -1 : int(item - lista.begin());
}

// One account is enough: debit 0 with credit 500 and a value is taken.
bool Vazio(const TDadosLctCtb &dados) { return (dados.ContaDebito == 0 && dados.ContaCredito == 0) || dados.ValorLcto == 0; }

}

// Nature 1 with -50 becomes a credit split, while NaturLcto and ValorLcto stay 1 and -50.
TContabilizaLctGer::TContabilizaLctGer(int natureza, const QString &classificacao, int64_t centro, double valor)
    : NaturLcto(natureza), CodigoCentroCusto(centro), ValorLcto(valor),
      TipoLctoGer((valor < 0 ? -natureza : natureza) == 1 ? ntContaDebito : ntContaCredito), ClassifCentroCusto(classificacao)
{}

void TContabilizaLctCtb::Add(int natureza, const QString &classificacao, int64_t centro, double valor)
{
    if (valor != 0)
        lados.insert(gerenciais.emplace_back(std::make_unique<TContabilizaLctGer>(natureza, classificacao, centro, valor))->TipoLctoGer);
}

void TContabilizaLctCtb::AddOrUpdate(int natureza, const QString &classificacao, int64_t centro, double valor)
{
    // Only the first value sets the side: 30 and then -50 leave -20, still under the side of the
    // 30.
    if (const int posicao = FindLctGer(natureza, classificacao, centro); posicao >= 0)
        AddVlrLcto(posicao, valor);
    else
        Add(natureza, classificacao, centro, valor);
}

int TContabilizaLctCtb::FindLctGer(int natureza, const QString &classificacao, int64_t centro) const
{
    return Posicao(gerenciais, [&](const TContabilizaLctGer &gerencial) {
        return gerencial.NaturLcto == natureza && gerencial.CodigoCentroCusto == centro && gerencial.ClassifCentroCusto == classificacao;
    });
}

int TContabiliza::Add(const TDadosLctCtb &dados)
{
    if (Vazio(dados))
        return -1;
    lancamentos.push_back(std::make_unique<TContabilizaLctCtb>(dados));
    return Count() - 1;
}

int TContabiliza::AddOrUpdate(const TDadosLctCtb &dados)
{
    // An entry that Add would refuse isn't looked up, so it answers -1 even if its key exists.
    const int posicao = Vazio(dados) ? -1 : FindLctCtb(dados.Chave);
    if (posicao < 0)
        return Add(dados);
    AddVlrLcto(posicao, dados.ValorLcto);
    return posicao;
}

int TContabiliza::FindLctCtb(const QString &chave) const
{
    return Posicao(lancamentos, [&](const TDadosLctCtb &lancamento) { return !lancamento.Chave.compare(chave, Qt::CaseInsensitive); });
}

std::unique_ptr<TContabilizaLctCtb> TContabiliza::ExcluirItem(int posicao)
{
    // A position out of range raises here, before the list changes. Afterwards the later entries
    // move down by one.
    auto lancamento = std::move(lancamentos.at(size_t(posicao)));
    lancamentos.erase(lancamentos.begin() + posicao);
    return lancamento;
}

}
