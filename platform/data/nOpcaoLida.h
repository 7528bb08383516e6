#pragma once
#include "nUtilDB.h"
#include <chrono>

/// An option of the main database, for whoever needs it with each row of a loop: over a network each question takes longer than the
/// row itself. It is asked for again after a second, and once this program has changed anything.
class TnOpcaoLida {
public:
    TnOpcaoLida(QString tabela, QString campos, QString condicao = {})
        : tabela(std::move(tabela)), campos(std::move(campos)), condicao(std::move(condicao))
    {}
    /// As PegarValorCampo() answers it.
    const Variant &Ler(const VariantList &valores = {});

private:
    const QString tabela, campos, condicao;
    VariantList lidos;
    Variant valor;
    int64_t linhas = -1;
    std::chrono::steady_clock::time_point quando;
};
