#pragma once
#include "nAction.h"
#include <QHash>

/// What rules have switched off or hidden in the menu, for the chosen company. It goes by the names of actions, and so holds
/// when the menus are made again. Everything begins enabled and visible.
class TnEstadoMenu {
public:
    bool Enabled(const TnAction &acao) const { return ligadas.value(acao.Name, true); }
    bool Visible(const TnAction &acao) const { return visiveis.value(acao.Name, true); }
    void SetEnabled(const TnAction &acao, bool sim) { Mudar(ligadas, acao.Name, sim); }
    void SetVisible(const TnAction &acao, bool sim) { Mudar(visiveis, acao.Name, sim); }
    /// Empty while the action has its own.
    QString Caption(const TnAction &acao) const { return captions.value(acao.Name); }
    void SetCaption(const TnAction &acao, const QString &caption);
    /// Entries that choose one of several states have a tick; for all others nothing is answered.
    std::optional<bool> Checked(const TnAction &acao) const
    {
        return marcadas.contains(acao.Name) ? std::optional(marcadas[acao.Name]) : std::nullopt;
    }
    void SetChecked(const QString &acao, bool sim) { Mudar(marcadas, acao, sim); }

    /// A level of the menu, by its captions, is shown while it has a visible entry; on request without any too.
    bool SempreVisivel(const QStringList &nivel) const { return niveis.value(nivel.join('\\').toUpper()); }
    void SetSempreVisivel(const QStringList &nivel, bool sim) { Mudar(niveis, nivel.join('\\').toUpper(), sim); }

    /// For the menu window.
    static inline std::function<void()> AoMudar;

private:
    static void Mudar(QHash<QString, bool> &estados, const QString &nome, bool sim);
    QHash<QString, bool> ligadas, visiveis, marcadas, niveis;
    QHash<QString, QString> captions;
};
/// It ends with the connection.
TnEstadoMenu &EstadoMenu();

/// Switches an action on or off; with "ocultar" it is also hidden while it is off. A name that isn't there is ignored.
void EnabledAction(const TnActionList &acoes, const QString &nome, bool sim, bool ocultar);
/// What the menu shows for an action from now on. A name that isn't there is ignored.
void AlterarCaptionAction(const QString &nome, const QString &caption);
