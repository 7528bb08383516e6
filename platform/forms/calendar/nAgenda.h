#pragma once
#include "nArmazemCompromissos.h"
#include "nScheduler.h"

class QMenu;
class TnEditorCompromisso;

/// The numbers are kept in the settings.
enum TnVisaoAgenda { nvDia = 0, nvSemana = 1, nvMes = 2, nvSemanaTrabalho = 3 };

/// Some days, both included.
struct TnDias {
    TDateTime Primeiro, Ultimo;
    int Quantos() const { return int(Ultimo.Trunc() - Primeiro.Trunc()) + 1; }
    bool operator==(const TnDias &) const = default;
};
/// The six weeks in which the month of a day is drawn.
TnDias GradeDoMes(TDateTime dia);

/// A calendar without its window: the days in sight, what is chosen, and what a person can do with an appointment.
/// TnFraAgenda shows it; other modules make appointments in it without one.
class TnAgenda : public TnScheduler, private TnObservadorDados {
public:
    explicit TnAgenda(TnArmazemCompromissos &storage);
    ~TnAgenda() override;
    TnArmazemCompromissos &Storage;

    // ---- the days in sight
    TnVisaoAgenda Visao() const { return visao; }
    void SetVisao(TnVisaoAgenda nova);
    TDateTime Dia() const { return cursor.Data(); }
    /// The chosen day and, where hours are shown, the chosen step of them.
    TDateTime Cursor() const { return cursor; }
    void SetCursor(TDateTime momento);
    void SelecionarDia(TDateTime dia) override;
    TnDias DiasVisiveis() const;
    int EscalaTempo() const { return escala; } ///< minutes of a step
    void SetEscalaTempo(int minutos);
    static constexpr int Escalas[] = {5, 10, 15, 30, 60};

    // ---- the month navigator, which always has the chosen day
    int LinhaMeses() const { return linhaMeses; }
    int ColunaMeses() const { return colunaMeses; }
    void SetMeses(int linhas, int colunas);
    TDateTime PrimeiroMes() const { return primeiroMes; }
    void AvancarMeses(int meses);
    TnDias DiasDoNavegador() const;
    std::function<void()> OnPeriodChanged; ///< it shows other days

    // ---- appointments
    const std::vector<TnCompromisso> &Eventos() const;
    std::vector<TnCompromisso> VisibleEvents() const override { return Eventos(); }
    /// Nothing when none of those in sight is chosen.
    std::optional<TnCompromisso> Selecionado() const;
    void Selecionar(std::optional<TnCompromisso> compromisso);
    /// Brings it into sight too.
    void IrPara(const TnCompromisso &compromisso);

    void CreateEventUsingDialog() override;
    /// Of an occurrence it asks whether the whole series is meant; so does Excluir.
    void EditEventUsingDialog(const TnCompromisso &compromisso) override;
    void Excluir(const TnCompromisso &compromisso);
    /// Writes it and leaves it chosen; false when it was declined.
    bool Gravar(TnCompromisso compromisso);

    std::function<std::unique_ptr<TnEditorCompromisso>()> CriarEditor;
    /// Before the editor or the menu of an appointment opens; raising keeps them shut.
    std::function<void()> AntesDeAbrir;
    /// Adds to the menu of the chosen appointment. Its own entries are named "Abrir", "Rotulo" and "Excluir".
    std::function<void(QMenu &, const TnCompromisso &)> OnEventPopupMenu;

    std::function<void()> AoMudar; ///< for the window

private:
    void DadosMudaram(TnClientDataSet &) override;
    void Mudar(const std::function<void()> &mudanca);
    void Gravou(TnCompromisso &compromisso);
    void Editar(const TnCompromisso &compromisso);
    std::optional<TnCompromisso> OcorrenciaOuSerie(const TnCompromisso &compromisso, const QString &verbo) const;

    TnVisaoAgenda visao = nvDia;
    TDateTime cursor, primeiroMes;
    int escala = 30, linhaMeses = 1, colunaMeses = 1;
    std::optional<TnCompromisso> selecionado;
    mutable std::optional<std::vector<TnCompromisso>> eventos;
};
