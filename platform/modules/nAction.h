#pragma once
#include "nTipos.h"
#include <QStringList>
#include <functional>
#include <memory>
#include <vector>

/// An entry of the menu, or what a name in code opens.
struct TnAction {
    QString Category; ///< menu path, levels parted by "\", each beginning with its order number: "01 Cadastros\05 Localização"
    QString Caption;
    QString Name;   ///< "act" and the class name
    QString Classe; ///< the registered class that it opens
    std::function<void(TnAction &)> OnExecute;
    int MenuIndex = 0; ///< order within its level
    QString ShortCut;  ///< "Shift+Ctrl+I"
    int ImageIndex = 0;
    bool MenuSeparador = false; ///< a line goes before it
    bool CriarMenu = true;      ///< false: opened only by name
    bool CriarHTTP = true;
    bool ControlaDireito = true; ///< false: no user right guards it, unless it stands in the menu
    QString VerificaSelecao;     ///< selection keys that must be chosen first, joined by ";"
    QString DadoAdicional;

    void SetControlaDireito(bool sim) { ControlaDireito = sim; }
    /// The levels of the category and the caption as the menu shows them, without order numbers.
    QStringList Caminho() const;
    /// The number under which rights and notices know the action; the same in every run.
    int64_t CodigoObjeto() const;
    void Execute();
};

class TnActionList {
public:
    TnAction &Add(TnAction acao);
    const std::vector<std::unique_ptr<TnAction>> &Itens() const { return itens; }
    /// By name, in any letter case; nothing when there is none.
    TnAction *Procurar(const QString &nome) const;
    void Clear() { itens.clear(); }

private:
    std::vector<std::unique_ptr<TnAction>> itens;
};
using TnAcaoHandler = std::function<void(TnAction &)>;

/// What the running program offers in its menu.
TnActionList &MenuActions();
/// The one of this name ("act" and the class name); nothing when there is none.
TnAction *MainAction(const QString &nome);
/// Where the person finds it: "Cadastros > Localização > Bairros". For messages.
QString GetMenuAction(const QString &nome);
