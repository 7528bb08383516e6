/*
 * Keeps a long list of row numbers in chunks, so that inserting or removing one moves few others.
 * The chunk sizes are summed in a Fenwick tree, "somas", through which IrPara finds the chunk of a
 * position. Inserir and Remover call it first, then Somar when one size changed, or Recontar when
 * the number of chunks did. No chunk stays empty.
 */
#include "nSequencia.h"
#include <bit>

namespace {

constexpr size_t Trecho = 1024;

size_t UltimoBit(size_t numero) { return numero & (0 - numero); }

}

// Goes down the tree in halving steps, passing chunks that end at or before the position. With
// sizes 3, 4 and 2, "somas" is 3, 7, 2: position 5 refuses 7, takes 3, and lands in chunk 1, which
// starts at 3. From the total on, at() throws.
void TnSequencia::IrPara(size_t posicao) const
{
    atual = inicioAtual = 0;
    for (size_t passo = std::bit_floor(somas.size()); passo; passo /= 2)
        if (atual + passo <= somas.size() && inicioAtual + somas[atual + passo - 1] <= posicao) {
            atual += passo;
            inicioAtual += somas[atual - 1];
        }
    tamanhoAtual = trechos.at(atual).size();
}

size_t TnSequencia::Inicio(size_t trecho) const
{
    size_t soma = 0;
    for (; trecho; trecho -= UltimoBit(trecho))
        soma += somas[trecho - 1];
    return soma;
}

void TnSequencia::Somar(size_t trecho, ptrdiff_t diferenca)
{
    for (size_t i = trecho + 1; i <= somas.size(); i += UltimoBit(i))
        somas[i - 1] += size_t(diferenca);
    // A difference of -1 wraps around as size_t, and the addition then subtracts 1.
    total += size_t(diferenca);
    tamanhoAtual = 0;
}

void TnSequencia::Recontar()
{
    somas.assign(trechos.size(), 0);
    total = tamanhoAtual = 0;
    for (size_t i = 1; i <= somas.size(); ++i) {
        somas[i - 1] += trechos[i - 1].size();
        total += trechos[i - 1].size();
        // Passing the finished sum on to the next entry that covers it builds the tree in one
        // pass.
        if (const size_t acima = i + UltimoBit(i); acima <= somas.size())
            somas[acima - 1] += somas[i - 1];
    }
}

void TnSequencia::Inserir(size_t posicao, uint32_t linha)
{
    if (posicao == total && (empty() || trechos.back().size() >= Trecho)) {
        trechos.push_back({linha});
        Recontar();
        return;
    }
    // At the very end IrPara would find no chunk, so the last row's chunk is looked up and the new
    // one goes behind it.
    IrPara(std::min(posicao, total - 1));
    auto &trecho = trechos[atual];
    trecho.insert(trecho.begin() + ptrdiff_t(posicao - inicioAtual), linha);
    if (trecho.size() < 2 * Trecho) {
        Somar(atual, 1);
        return;
    }
    // Copied out before the insertion into "trechos", which may move the chunks and leave "trecho"
    // dangling.
    std::vector<uint32_t> metade(trecho.begin() + Trecho, trecho.end());
    trecho.resize(Trecho);
    trechos.insert(trechos.begin() + ptrdiff_t(atual) + 1, std::move(metade));
    Recontar();
}

void TnSequencia::Remover(size_t posicao)
{
    IrPara(posicao);
    auto &trecho = trechos[atual];
    trecho.erase(trecho.begin() + ptrdiff_t(posicao - inicioAtual));
    if (!trecho.empty()) {
        Somar(atual, -1);
        return;
    }
    trechos.erase(trechos.begin() + ptrdiff_t(atual));
    Recontar();
}

void TnSequencia::Atribuir(const std::vector<uint32_t> &linhas)
{
    trechos.clear();
    for (size_t i = 0; i < linhas.size(); i += Trecho)
        trechos.emplace_back(linhas.begin() + ptrdiff_t(i), linhas.begin() + ptrdiff_t(std::min(i + Trecho, linhas.size())));
    Recontar();
}

std::vector<uint32_t> TnSequencia::Todas() const
{
    std::vector<uint32_t> linhas;
    linhas.reserve(total);
    for (const auto &trecho : trechos)
        linhas.insert(linhas.end(), trecho.begin(), trecho.end());
    return linhas;
}
