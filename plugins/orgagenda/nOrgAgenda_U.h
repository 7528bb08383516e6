#pragma once
#include "nAgenda.h"
#include "nOrgDMAgendaUsuario_U.h"

namespace nOrgAgenda_U {

/// The calendar of the users' agenda with its rules and the buttons of its form. It needs no window: other screens make
/// appointments in it while the agenda isn't shown.
class TnOrgAgenda : public TnAgenda {
public:
    explicit TnOrgAgenda(nOrgDMAgendaUsuario_U::TnOrgDMAgendaUsuario &modulo);
    ~TnOrgAgenda() override;
    nOrgDMAgendaUsuario_U::TnOrgDMAgendaUsuario &Modulo;

    /// Of an occurrence they ask how much of its series is meant.
    void ConcluirCompromisso(const TnCompromisso &compromisso) { Concluir(compromisso, true); }
    void ReiniciarCompromisso(const TnCompromisso &compromisso) { Concluir(compromisso, false); }
    void ConcluirEvento(TnCompromisso compromisso, bool sim);
    void ConcluirSerie(const TnCompromisso &ocorrencia, bool sim);
    void ConcluirSerieAteAtual(const TnCompromisso &ocorrencia, bool sim);

    /// A line for each user whom it is for: "0003 - ANA".
    static QStringList Usuarios(const TnCompromisso &compromisso);
    void AbrirConsultaPessoaContato(int64_t pessoa) const;

    /// No reminders are shown while one exists. Those that the menu's timer has missed meanwhile may follow it.
    class TnSemLembretes {
    public:
        TnSemLembretes(const TnOrgAgenda &agenda, bool lembrarDepois);
        ~TnSemLembretes();
        TnSemLembretes(const TnSemLembretes &) = delete;

    private:
        TnAcaoForm &lembrete;
        const bool estavaLigado;
        std::shared_ptr<class QObject> ouvinte;
        bool perdido = false;
    };

private:
    void CriarBotoes(TnFormulario &form);
    void Concluir(const TnCompromisso &compromisso, bool sim);
    void validausuario() const;
    void ActCfgUsuarioExecute();
    void actLembreteExecute();
    void cxSchedulerEventPopupMenuPopup(QMenu &menu, const TnCompromisso &compromisso);
    void LerConfiguracao();
    void GravarConfiguracao() const;
};

bool UsuarioPodeAlterarEvento(const TnCompromisso &compromisso);
QString GetNomeUsuario(int64_t codigo);

}
