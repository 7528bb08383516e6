#pragma once
#include "nDMConexao.h"
#include <QFile>
#include <algorithm>
#include <chrono>
#include <cstdio>

/// Prints a step and its milliseconds, and returns them.
template <class Acao> double Medir(const char *passo, Acao acao)
{
    const auto inicio = std::chrono::steady_clock::now();
    acao();
    const double tempo = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - inicio).count();
    std::printf("%s\t%.1f\n", passo, tempo);
    std::fflush(stdout);
    return tempo;
}

/// The best of five measurements, for a step so short that whatever else the machine does would decide.
template <class Medida> double Melhor(Medida medida)
{
    double melhor = medida();
    for (int vez = 1; vez < 5; ++vez)
        melhor = std::min(melhor, medida());
    return melhor;
}

/// Prints how two times relate, beside the most that is wanted.
inline void Razao(const char *nome, double tempo, double base, double limite)
{
    std::printf("%s\tratio %.2f (at most %.1f)\n", nome, tempo / base, limite);
    std::fflush(stdout);
}

/// Runs a benchmark with the database that its argument names, which the benchmark creates.
template <class Corpo> int MedirNoBanco(int quantos, char **argumentos, Corpo corpo)
{
    if (quantos != 2) {
        std::fprintf(stderr, "Uso: %s ARQUIVO.fdb (será criado)\n", argumentos[0]);
        return 2;
    }
    try {
        TnConfigBanco config;
        config.Banco = QFile::decodeName(argumentos[1]);
        QFile::remove(config.Banco);
        corpo(config);
        nDMConexao.Desconectar();
    } catch (const std::exception &erro) {
        std::fprintf(stderr, "%s\n", erro.what());
        return 1;
    }
    return 0;
}
