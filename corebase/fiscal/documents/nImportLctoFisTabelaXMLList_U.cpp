/*
 * Keeps a list of tables behind one mutex, which each public method holds for its whole body, so
 * no call sees another's change half done. Positions count from zero and pass one bounds check
 * before they are used.
 */
#include "nImportLctoFisTabelaXMLList_U.h"
#include "nExcecoes.h"

namespace nImportLctoFisTabelaXMLList_U {

// Reads the list without locking, so the caller must already hold trava; std::mutex isn't
// recursive, and locking it here again would hang.
size_t TnImportLctoFisTabelaXMLList::Conferir(int posicao) const
{
    if (posicao < 0 || size_t(posicao) >= tabelas.size())
        throw Exception(QString("A lista de tabelas não tem a posição %1.").arg(posicao));
    return size_t(posicao);
}

void TnImportLctoFisTabelaXMLList::Add(TnItem item)
{
    const std::lock_guard guarda(trava);
    tabelas.push_back(std::move(item));
}

int TnImportLctoFisTabelaXMLList::Count() const
{
    const std::lock_guard guarda(trava);
    return int(tabelas.size());
}

auto TnImportLctoFisTabelaXMLList::GetItem(int posicao) const -> TnItem
{
    const std::lock_guard guarda(trava);
    return tabelas[Conferir(posicao)];
}

void TnImportLctoFisTabelaXMLList::SetItem(int posicao, TnItem item)
{
    const std::lock_guard guarda(trava);
    tabelas[Conferir(posicao)] = std::move(item);
}

// Takes out the first equal item and does nothing when there is none.
void TnImportLctoFisTabelaXMLList::Remove(const TnItem &item)
{
    const std::lock_guard guarda(trava);
    if (const auto achado = std::ranges::find(tabelas, item); achado != tabelas.end())
        tabelas.erase(achado);
}

auto TnImportLctoFisTabelaXMLList::GetEnumerator() const -> std::vector<TnItem>
{
    const std::lock_guard guarda(trava);
    // A copy, so the caller can walk it after the lock is gone.
    return tabelas;
}

}
