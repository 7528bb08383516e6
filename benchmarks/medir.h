#pragma once
#include <chrono>
#include <cstdio>

/// Prints a step and its milliseconds.
template <class Acao> void Medir(const char *passo, Acao acao)
{
    const auto inicio = std::chrono::steady_clock::now();
    acao();
    std::printf("%s\t%.1f\n", passo, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - inicio).count());
    std::fflush(stdout);
}
