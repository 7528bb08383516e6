/*
 * Keeps menu overrides by action name and calls AoMudar only when a stored value really changes,
 * so rules can repeat themselves without redrawing the menu.
 */
#include "nEstadoMenu.h"
#include "nUtilitarios.h"

TnEstadoMenu &EstadoMenu() { return TnSingleton<TnEstadoMenu>::GetInstance(); }

void TnEstadoMenu::Mudar(QHash<QString, bool> &estados, const QString &nome, bool sim)
{
    // A name not stored yet reads as the opposite of sim, so its first setting is kept and
    // announced even when it equals the default.
    if (estados.value(nome, !sim) == sim)
        return;
    estados[nome] = sim;
    if (AoMudar)
        AoMudar();
}

void TnEstadoMenu::SetCaption(const TnAction &acao, const QString &caption)
{
    if (std::exchange(captions[acao.Name], caption) != caption && AoMudar)
        AoMudar();
}

void AlterarCaptionAction(const QString &nome, const QString &caption)
{
    if (const TnAction *acao = MainAction(nome))
        EstadoMenu().SetCaption(*acao, caption);
}

void EnabledAction(const TnActionList &acoes, const QString &nome, bool sim, bool ocultar)
{
    const TnAction *acao = acoes.Procurar(nome);
    if (!acao)
        return;
    EstadoMenu().SetEnabled(*acao, sim);
    if (ocultar)
        EstadoMenu().SetVisible(*acao, sim);
}
