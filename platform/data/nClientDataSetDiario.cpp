// The client dataset: the log of changes.
#include "nClientDataSet.h"
#include <QScopeGuard>

// Appends a change and links it to the row's previous one. Places in the log are counted from 1 in
// Ultima and Anterior, so that 0 can mean none: the first change in an empty log, to row 7, gets
// Anterior 0 and sets Ultima[7] to 1.
void TnClientDataSet::TnDados::Anotar(uint32_t linha, TnUpdateKind tipo, std::vector<std::pair<int, TnCelula>> antes)
{
    if (linha >= Ultima.size())
        Ultima.resize(linha + 1);
    const uint32_t anterior = Ultima[linha];
    Contar(linha, -1);
    // Nova comes from the first entry and is handed down: a row that was inserted and then
    // modified still counts as new.
    Diario.push_back({linha, tipo, anterior ? Diario[anterior - 1].Nova : tipo == ukInsert, anterior, std::move(antes)});
    Ultima[linha] = uint32_t(Diario.size());
    Contar(linha, 1);
}

// Anotadas counts rows with entries, Pendentes leaves out those that were inserted and deleted
// again. As the answer depends on the row's state, call it with -1 before a change to the log or
// to Viva and with 1 after it.
void TnClientDataSet::TnDados::Contar(uint32_t linha, int sinal)
{
    if (linha >= Ultima.size() || !Ultima[linha])
        return;
    Anotadas += sinal;
    if (Viva(linha) || !Diario[Ultima[linha] - 1].Nova)
        Pendentes += sinal;
}

void TnClientDataSet::TnDados::SetViva(uint32_t linha, bool viva)
{
    Contar(linha, -1);
    const auto contar = qScopeGuard([&] { Contar(linha, 1); }); // also when a filter's handler raises
    viva ? Restaurar(linha) : Excluir(linha);
}

void TnClientDataSet::TnDados::Esquecer(uint32_t linha)
{
    if (linha >= Ultima.size())
        return;
    Contar(linha, -1);
    // The entries stay in place without a row, because the others refer to each other by their
    // place in the log. Only when no row has entries left can the log be emptied.
    for (uint32_t i = std::exchange(Ultima[linha], 0); i; i = Diario[i - 1].Anterior) {
        Diario[i - 1].Linha = Nenhuma;
        Diario[i - 1].Antes = {};
    }
    if (Anotadas == 0)
        Diario.clear();
}

void TnClientDataSet::TnDados::Esquecer()
{
    for (const TnAlteracao &alteracao : Diario)
        if (alteracao.Linha != Nenhuma)
            Ultima[alteracao.Linha] = 0;
    Diario.clear();
    Anotadas = Pendentes = 0;
}

TnClientDataSet::TnAlteracao TnClientDataSet::TnDados::RetirarUltima()
{
    const uint32_t linha = Diario.back().Linha;
    Contar(linha, -1);
    TnAlteracao ultima = std::move(Diario.back());
    Diario.pop_back();
    if (linha != Nenhuma)
        Ultima[linha] = ultima.Anterior;
    Contar(linha, 1);
    return ultima;
}

TnCelula TnClientDataSet::Original(uint32_t outra, int coluna) const
{
    // The chain runs from the newest change to the oldest, so the last assignment wins. For a
    // column that went from 10 to 20 to 30, celula is 30, then 20, then 10.
    TnCelula celula = dados->Colunas[size_t(coluna)].Celula(outra);
    for (uint32_t i = outra < dados->Ultima.size() ? dados->Ultima[outra] : 0; i; i = dados->Diario[i - 1].Anterior)
        for (const auto &[alterada, antes] : dados->Diario[i - 1].Antes)
            if (alterada == coluna)
                celula = antes;
    return celula;
}

std::vector<TnClientDataSet::TnPendente> TnClientDataSet::Pendentes() const
{
    std::vector<TnPendente> lista;
    for (const TnAlteracao &primeira : dados->Diario) {
        // Only a row's first entry has no Anterior, so each row is listed once, in the order of
        // the first changes.
        if (primeira.Anterior || primeira.Linha == TnTabelaMem::Nenhuma)
            continue;
        const bool nova = primeira.Tipo == ukInsert, viva = dados->Viva(primeira.Linha);
        if (nova && !viva)
            continue; // came and went
        lista.push_back({primeira.Linha, nova ? ukInsert : viva ? ukModify : ukDelete});
    }
    return lista;
}

int TnClientDataSet::ChangeCount() const { return dados->Pendentes; }

bool TnClientDataSet::LinhaAlterada() const { return !SemLinha() && linha < dados->Ultima.size() && dados->Ultima[linha]; }

TnUpdateKind TnClientDataSet::UpdateKind() const
{
    if (!LinhaAlterada())
        return ukModify;
    uint32_t i = dados->Ultima[linha];
    while (dados->Diario[i - 1].Anterior)
        i = dados->Diario[i - 1].Anterior;
    return dados->Diario[i - 1].Tipo;
}

void TnClientDataSet::MergeChangeLog()
{
    CheckBrowseMode();
    dados->Esquecer();
}

void TnClientDataSet::Desfazer(const TnAlteracao &alteracao)
{
    switch (alteracao.Tipo) {
    case ukInsert: dados->SetViva(alteracao.Linha, false); break;
    case ukModify: dados->Alterar(alteracao.Linha, alteracao.Antes); break;
    case ukDelete: dados->SetViva(alteracao.Linha, true); break;
    }
}

void TnClientDataSet::DesfazerUltima()
{
    if (const TnAlteracao ultima = dados->RetirarUltima(); ultima.Linha != TnTabelaMem::Nenhuma)
        Desfazer(ultima);
}

size_t TnClientDataSet::SavePoint() const { return dados->Diario.size(); }

// A save point is the length of the log at that moment. With 5 entries and a point of 3, entries 5
// and 4 are undone, in that order; a point at or above the length undoes nothing.
void TnClientDataSet::SetSavePoint(size_t ponto)
{
    if (Editando())
        Cancel();
    while (dados->Diario.size() > ponto)
        DesfazerUltima();
    if (SemLinha())
        Reposicionar(0);
    Sincronizar();
    Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::CancelUpdates() { SetSavePoint(0); }

void TnClientDataSet::RevertRecord()
{
    if (Editando())
        Cancel();
    if (!LinhaAlterada())
        return;
    // The number is kept so that the whole chain is undone and forgotten for the same row, even if
    // the cursor moves meanwhile. Esquecer comes last, since it empties the old values that
    // Desfazer needs.
    const uint32_t alterada = linha;
    for (uint32_t i = dados->Ultima[alterada]; i; i = dados->Diario[i - 1].Anterior)
        Desfazer(dados->Diario[i - 1]);
    dados->Esquecer(alterada);
    Avisar(&TnObservadorDados::DadosMudaram);
}
