/*
 * Carries ticks between the bank lines and the ledger entries, whose shared ID ties a reconciled
 * group together. One class starts from the current bank line and the other from the current
 * ledger entry, and the factory picks between them. Both change the entries' ticks through clone
 * and use lctos itself just for the current entry.
 */
#include "nCtbOConciliacaoBancaria_U.h"

namespace nCtbOConciliacaoBancaria_U {

namespace {

/// Whether an open entry is ticked, other than that of the given ID.
bool TemAbertoSelecionado(TnClientDataSet &clone, const QString &exceto = {})
{
    const auto &lcto = clone.PegarMapper<TnLinhaMap>();
    bool tem = false;
    clone.EmTodas([&] { tem = tem || (lcto.Selecionada() && !lcto.Conciliada() && lcto.ID.AsString() != exceto); });
    return tem;
}

}

void TnConciliacaoBancariaMarcarLctoCtbRelacionado::Marcar()
{
    const auto &linha = extrato->PegarMapper<TnLinhaMap>();
    auto &lcto = clone->PegarMapper<TnLinhaMap>();
    const bool comGrupo = linha.Selecionada() && linha.Conciliada();
    // With open entries ticked, a line outside a reconciled group leaves them alone; otherwise the
    // loop below would clear them.
    if (!comGrupo && TemAbertoSelecionado(*clone))
        return;
    std::optional<TnClientDataSet::TBookmark> ultimo;
    clone->ForEach([&] {
        lcto.Selecionar(comGrupo && lcto.ID.AsString() == linha.ID.AsString());
        if (lcto.Selecionada())
            ultimo = clone->GetBookmark();
    });
    if (ultimo)
        lctos->GotoBookmark(*ultimo);
}

void TnCtbOConciliacaoBancariaMarcarExtratoBanRelacionado::Marcar()
{
    auto &linha = extrato->PegarMapper<TnLinhaMap>();
    auto &lcto = clone->PegarMapper<TnLinhaMap>();
    const auto &atual = lctos->PegarMapper<TnLinhaMap>();
    const bool selecionado = atual.Selecionada(), conciliado = atual.Conciliada();
    const QString grupo = atual.ID.AsString();

    const bool comGrupo = selecionado && conciliado; // then no other tick may stay
    // A reconciled entry clears the tick of every line here, an open one just those of reconciled
    // lines, so ticks on open lines stay.
    if (comGrupo || ((selecionado || conciliado) && !TemAbertoSelecionado(*clone, grupo)))
        extrato->ForEach([&] {
            if (conciliado || linha.Conciliada())
                linha.Selecionar(false);
        });
    if (!selecionado)
        return;
    clone->ForEach([&] {
        // From a reconciled entry only its own ID stays ticked; from an open one reconciled
        // entries are dropped and other open ticks stay.
        if (const bool doGrupo = lcto.ID.AsString() == grupo; conciliado || (!doGrupo && lcto.Conciliada()))
            lcto.Selecionar(doGrupo);
    });
    if (conciliado && extrato->Locate("ID", grupo))
        linha.Selecionar(true);
}

std::shared_ptr<IConciliacaoBancariaMarcarRelacionamento> TnCtbConciliacaoBancariaMarcarRelacionadoFactory::Criar(bool lctosContabeis)
{
    return lctosContabeis ? TnConciliacaoBancariaMarcarLctoCtbRelacionado::New()
                          : TnCtbOConciliacaoBancariaMarcarExtratoBanRelacionado::New();
}

}
