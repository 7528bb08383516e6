/*
 * Declares a list of tables shared between threads; a sequence such as Count followed by GetItem
 * isn't atomic, since the lock is released between the two calls.
 */
#pragma once
#include "nImportLctoFisInterfaces_U.h"
#include <mutex>

namespace nImportLctoFisTabelaXMLList_U {

/// Each single operation is safe between threads.
class TnImportLctoFisTabelaXMLList : public nImportLctoFisInterfaces_U::InImportacaoLctoFisTabelaXMLList {
public:
    void Add(TnItem item) override;
    int Count() const override;
    TnItem GetItem(int posicao) const override;
    void SetItem(int posicao, TnItem item) override;
    void Remove(const TnItem &item) override;
    std::vector<TnItem> GetEnumerator() const override;

private:
    size_t Conferir(int posicao) const;
    // Mutable because the const readers lock it too.
    mutable std::mutex trava;
    std::vector<TnItem> tabelas;
};

}
