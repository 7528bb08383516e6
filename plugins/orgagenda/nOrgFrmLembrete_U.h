#pragma once
#include "nOrgAgenda_U.h"
#include "nTeclado.h"
#include <QDialog>

class QComboBox;
class QLabel;
class QPushButton;
class QTreeWidget;

namespace nOrgFrmLembrete_U {

/// Lists the user's appointments that have begun and are still open, to be opened, concluded or put off in the agenda.
class TnOrgFrmLembrete : public QDialog, public INaoPedida {
public:
    explicit TnOrgFrmLembrete(nOrgAgenda_U::TnOrgAgenda &agenda);
    /// Whether there are any.
    bool CriarListEventos();

protected:
    void keyPressEvent(QKeyEvent *evento) override;

private:
    QAction *CriarAcao(const QString &caption, std::function<void()> acao);
    void CriarMenu();
    std::vector<TnCompromisso> Escolhidos() const;
    void MostrarSelecao();
    /// Brings its day into the agenda's sight. Nothing when it has been moved or deleted since it was listed.
    std::optional<TnCompromisso> AtualizarAgenda(const TnCompromisso &listado);
    void ParaCada(const std::vector<TnCompromisso> &escolhidos, const std::function<void(const TnCompromisso &)> &acao);
    void UpdateEventFromReminder();

    void AbrirItem();
    void Concluir();
    void ConcluirTudo();
    void Remarcar();
    void RemarcarEvento(TnCompromisso compromisso, int64_t quantos, const QString &prazo);

    nOrgAgenda_U::TnOrgAgenda &agenda;
    std::vector<TnCompromisso> listados;
    QTreeWidget *lista;
    QLabel *LblTitulo, *LblInfo, *Image1;
    QComboBox *cxComboBox;
    QAction *abrir, *concluir, *concluirTudo, *remarcar;
};

}
