#pragma once
#include "nAction.h"
#include <QHash>
#include <QTreeWidget>

/// Levels are one where this is the same: "Consulta" and "Consultas", in any letter case.
QString NomeDeNivel(const QString &caption);

/// The objects of menus as a tree, in the levels and order of the menu. Its first column has their captions; further ones
/// belong to whoever says something of each object.
class TnArvoreMenu : public QTreeWidget {
public:
    explicit TnArvoreMenu(QWidget *pai = nullptr);

    /// Adds a root, such as a module. The actions must outlive their nodes.
    QTreeWidgetItem &AddRaiz(const QString &caption, const std::vector<TnAction> &acoes);
    /// Nothing for a level.
    static const TnAction *Acao(const QTreeWidgetItem *no);
    /// The node's own action, or all that are below it.
    static std::vector<const TnAction *> Acoes(const QTreeWidgetItem &no);
    /// Opens the help page of the current object.
    void MostrarAjudaItem() const;

    std::function<bool(QKeyEvent &)> OnKeyDown; ///< before the tree; true when it handled the key

protected:
    bool event(QEvent *evento) override;
    void keyPressEvent(QKeyEvent *evento) override;
};
