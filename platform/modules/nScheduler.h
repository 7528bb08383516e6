#pragma once
#include "nCompromisso.h"
#include <functional>

/// The calendar of an agenda, for modules that make or open an appointment in it.
class TnScheduler {
public:
    virtual ~TnScheduler() = default;

    using TnEvento = std::function<void(TnCompromisso &)>;
    TnEvento OnInitEvent;  ///< before a new appointment is edited
    TnEvento OnEventSaved; ///< after one is written

    virtual void CreateEventUsingDialog() = 0;
    virtual void EditEventUsingDialog(const TnCompromisso &compromisso) = 0;
    /// Those of the period in sight.
    virtual std::vector<TnCompromisso> VisibleEvents() const = 0;
    /// Makes it the only chosen day of the month navigator.
    virtual void SelecionarDia(TDateTime dia) = 0;

    /// Lets the person make an appointment; these handlers stand in the place of the usual ones meanwhile. Without a second
    /// one, the usual one stays.
    void CriarCompromisso(TnEvento iniciar, TnEvento gravado = {})
    {
        struct TnVolta {
            TnScheduler &agenda;
            TnEvento Iniciar, Gravado;
            ~TnVolta()
            {
                agenda.OnInitEvent = std::move(Iniciar);
                agenda.OnEventSaved = std::move(Gravado);
            }
        } volta{*this, std::exchange(OnInitEvent, std::move(iniciar)), OnEventSaved};
        if (gravado)
            OnEventSaved = std::move(gravado);
        CreateEventUsingDialog();
    }
};

/// What the module TnOrgDMAgendaUsuario is to those who find it by its name. They call CriarForm first.
class IAgendaUsuario {
public:
    virtual ~IAgendaUsuario() = default;
    /// Nothing where the form has no calendar.
    virtual TnScheduler *cxScheduler() = 0;
    /// Reads the appointments between two days anew.
    virtual void CarregarPeriodo(TDateTime PeriodoOrgInicial, TDateTime PeriodoOrgFinal) = 0;
};
