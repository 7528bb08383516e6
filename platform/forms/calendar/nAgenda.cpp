/*
 * Keeps the state of a calendar without a window: a cursor for the chosen day and hour, a view
 * that turns it into a range of visible days, a month navigator and the chosen appointment.
 * Changes to these go through Mudar, which compares the ranges before and after, drops the cached
 * appointments when the visible days differ and calls the hooks. Eventos fills that cache from the
 * storage on demand, and a change in the data set empties it. Creating, editing and deleting go
 * through dialogs to the storage, which may decline a save.
 */
#include "nAgenda.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nEditorCompromisso.h"

namespace {

constexpr int64_t PartesPorMinuto = TDateTime::PartesPorDia / (24 * 60);

// DayOfWeek counts Sunday as 1, so a Sunday goes back 0 days and a Saturday, which is 7, goes back
// 6.
TDateTime Domingo(TDateTime dia) { return dia.Data() - (DayOfWeek(dia) - 1); }
/// Of the same week.
TDateTime DiaUtil(TDateTime dia) { return dia + (std::clamp(DayOfWeek(dia), 2, 6) - DayOfWeek(dia)); }

}

TnDias GradeDoMes(TDateTime dia)
{
    // At most 6 days come before the first and a month has at most 31, so even the worst case
    // needs 37 of the 42 days.
    const TDateTime primeiro = Domingo(StartOfTheMonth(dia));
    return {primeiro, primeiro + 41};
}

TnAgenda::TnAgenda(TnArmazemCompromissos &storage)
    : Storage(storage), CriarEditor([] { return std::make_unique<TnEditorCompromisso>(); }), primeiroMes(StartOfTheMonth(Date()))
{
    // primeiroMes must already hold a month here, because Mudar measures the cursor against it.
    SetCursor(Now());
    Storage.DataSet().Observar(this);
    Storage.OnPerderOcorrencias = [] {
        return nMessageDlg("As ocorrências alteradas, concluídas ou excluídas desta série serão perdidas. Deseja continuar?",
                           mtConfirmation, {"Sim", "Não"}, 1)
            == 0;
    };
}

TnAgenda::~TnAgenda() { Storage.DataSet().DeixarDeObservar(this); }

// ---- the days in sight

void TnAgenda::Mudar(const std::function<void()> &mudanca)
{
    const TnDias visiveis = DiasVisiveis(), doNavegador = DiasDoNavegador();
    mudanca();
    // The navigator moves only as far as it must to include the cursor. With three months from
    // January, ultimo is 2; a cursor in May gives mes 4, so primeiroMes moves 2 months, to March.
    const int mes = MesesEntreDataInicialEFinal(primeiroMes, cursor), ultimo = linhaMeses * colunaMeses - 1;
    primeiroMes = IncMonth(primeiroMes, mes - std::clamp(mes, 0, ultimo));
    // The cache is dropped before the hooks run, so a hook that calls Eventos gets the new days. A
    // new choice alone keeps the cache.
    if (visiveis != DiasVisiveis())
        eventos.reset();
    if (doNavegador != DiasDoNavegador() && OnPeriodChanged)
        OnPeriodChanged();
    if (AoMudar)
        AoMudar();
}

void TnAgenda::DadosMudaram(TnClientDataSet &)
{
    // The days are the same but their contents may not be, so the cache goes without a comparison
    // of ranges.
    eventos.reset();
    if (AoMudar)
        AoMudar();
}

void TnAgenda::SetVisao(TnVisaoAgenda nova)
{
    Mudar([&] {
        visao = nova;
        if (visao == nvSemanaTrabalho)
            cursor = DiaUtil(cursor);
    });
}

void TnAgenda::SetCursor(TDateTime momento)
{
    const int64_t passo = escala * PartesPorMinuto;
    Mudar([&] {
        // Integer division rounds down to a whole step: with escala 30, 10:47 becomes 10:30.
        cursor = TDateTime::DePartes(momento.Partes() / passo * passo);
        if (visao == nvSemanaTrabalho && DiaUtil(cursor) != cursor)
            visao = nvSemana; // the chosen day is always in sight
    });
}

void TnAgenda::SelecionarDia(TDateTime dia) { SetCursor(TDateTime::DePartes(dia.Data().Partes() + cursor.Hora().Partes())); }

TnDias TnAgenda::DiasVisiveis() const
{
    switch (visao) {
    case nvSemana: return {Domingo(cursor), Domingo(cursor) + 6};
    case nvSemanaTrabalho: return {Domingo(cursor) + 1, Domingo(cursor) + 5};
    case nvMes: return GradeDoMes(cursor);
    default: return {Dia(), Dia()};
    }
}

void TnAgenda::SetEscalaTempo(int minutos)
{
    // A number outside Escalas leaves the step as it was, which also keeps zero out of the
    // division in SetCursor.
    if (std::ranges::count(Escalas, minutos))
        escala = minutos;
    // Fits the cursor to the new step: 10:15 becomes 10:00 when the step goes from 15 to 30.
    SetCursor(cursor);
}

void TnAgenda::SetMeses(int linhas, int colunas)
{
    Mudar([&] {
        linhaMeses = std::clamp(linhas, 1, 3);
        colunaMeses = std::clamp(colunas, 1, 3);
    });
}

void TnAgenda::AvancarMeses(int meses)
{
    Mudar([&] {
        primeiroMes = IncMonth(primeiroMes, meses);
        cursor = visao == nvSemanaTrabalho ? DiaUtil(IncMonth(cursor, meses)) : IncMonth(cursor, meses);
    });
}

TnDias TnAgenda::DiasDoNavegador() const
{
    return {GradeDoMes(primeiroMes).Primeiro, GradeDoMes(IncMonth(primeiroMes, linhaMeses * colunaMeses - 1)).Ultimo};
}

// ---- appointments

const std::vector<TnCompromisso> &TnAgenda::Eventos() const
{
    // The range ends one part before the midnight that follows the last day. The returned
    // reference holds only until the cache is next dropped, so don't keep it across a change.
    if (const TnDias dias = DiasVisiveis(); !eventos)
        eventos = Storage.Eventos(dias.Primeiro, TDateTime::DePartes((dias.Ultimo + 1).Partes() - 1));
    return *eventos;
}

std::optional<TnCompromisso> TnAgenda::Selecionado() const
{
    // The answer is the copy from the current list, not the remembered one. A choice out of sight
    // stays remembered and is found again once its day is visible.
    if (selecionado)
        for (const TnCompromisso &compromisso : Eventos())
            if (compromisso.MesmoQue(*selecionado))
                return compromisso;
    return {};
}

void TnAgenda::Selecionar(std::optional<TnCompromisso> compromisso)
{
    Mudar([&] { selecionado = std::move(compromisso); });
}

void TnAgenda::IrPara(const TnCompromisso &compromisso)
{
    // Set before the cursor moves, so that hooks called by SetCursor already find the new choice.
    selecionado = compromisso;
    SetCursor(selecionado->Start);
}

bool TnAgenda::Gravar(TnCompromisso compromisso)
{
    if (!Storage.Gravar(compromisso))
        return false;
    Gravou(compromisso);
    return true;
}

void TnAgenda::Gravou(TnCompromisso &compromisso)
{
    if (compromisso.EventType != etSerie)
        Selecionar(compromisso);
    if (OnEventSaved)
        OnEventSaved(compromisso);
}

void TnAgenda::Editar(const TnCompromisso &compromisso)
{
    // The hook comes after the dialog: when it fails, the person must not save the same appointment again.
    TnCompromisso gravado;
    const auto gravar = [&](TnCompromisso &editado) { return Storage.Gravar(gravado = editado); };
    if (CriarEditor()->Editar(compromisso, gravar))
        Gravou(gravado);
}

void TnAgenda::CreateEventUsingDialog()
{
    if (AntesDeAbrir)
        AntesDeAbrir();
    TnCompromisso novo{.Start = cursor, .Finish = TDateTime::DePartes(cursor.Partes() + escala * PartesPorMinuto)};
    if (OnInitEvent)
        OnInitEvent(novo);
    Editar(novo);
}

std::optional<TnCompromisso> TnAgenda::OcorrenciaOuSerie(const TnCompromisso &compromisso, const QString &verbo) const
{
    if (!compromisso.EhOcorrencia())
        return compromisso;
    // Both texts go in with one call of arg, so a caption that itself contains "%2" stays as it
    // is.
    switch (
        nMessageDlg(QString("\"%1\" é um compromisso recorrente. Deseja %2 só esta ocorrência ou a série?").arg(compromisso.Caption, verbo),
                    mtConfirmation, {"Ocorrência", "Série", "Cancelar"})) {
    case 0: return compromisso;
    case 1: return Storage.Serie(compromisso);
    default: return {};
    }
}

void TnAgenda::EditEventUsingDialog(const TnCompromisso &compromisso)
{
    if (AntesDeAbrir)
        AntesDeAbrir();
    if (const auto escolhido = OcorrenciaOuSerie(compromisso, "abrir"))
        Editar(*escolhido);
}

void TnAgenda::Excluir(const TnCompromisso &compromisso)
{
    // An occurrence skips this question because the next one already offers a way to cancel.
    if (!compromisso.EhOcorrencia()
        && nMessageDlg(QString("Deseja excluir o compromisso \"%1\"?").arg(compromisso.Caption), mtConfirmation, {"Sim", "Não"}, 1) != 0)
        return;
    if (const auto escolhido = OcorrenciaOuSerie(compromisso, "excluir"))
        Storage.Excluir(*escolhido);
}
