#pragma once
#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <vector>

/// Row numbers in an order. They lie in short runs, so that one comes or goes anywhere without moving all the others.
class TnSequencia {
public:
    size_t size() const { return total; }
    bool empty() const { return total == 0; }
    uint32_t back() const { return trechos.back().back(); }
    uint32_t operator[](size_t posicao) const
    {
        if (posicao - inicioAtual >= tamanhoAtual) // walks stay within one run most of the time
            IrPara(posicao);
        return trechos[atual][posicao - inicioAtual];
    }

    /// How many come before the first one for which the question is answered with no.
    template <class Antes> size_t Particao(Antes antes) const
    {
        const auto trecho = std::partition_point(trechos.begin(), trechos.end(), [&](const auto &t) { return antes(t.back()); });
        if (trecho == trechos.end())
            return total;
        return Inicio(size_t(trecho - trechos.begin()))
            + size_t(std::partition_point(trecho->begin(), trecho->end(), antes) - trecho->begin());
    }

    void Inserir(size_t posicao, uint32_t linha);
    void Remover(size_t posicao);
    void Atribuir(const std::vector<uint32_t> &linhas);
    std::vector<uint32_t> Todas() const;

private:
    void IrPara(size_t posicao) const;
    size_t Inicio(size_t trecho) const;
    void Somar(size_t trecho, ptrdiff_t diferenca);
    void Recontar();

    std::vector<std::vector<uint32_t>> trechos; ///< none is empty
    std::vector<size_t> somas;                  ///< their sizes as a binary indexed tree
    size_t total = 0;
    mutable size_t atual = 0, inicioAtual = 0, tamanhoAtual = 0;
};
