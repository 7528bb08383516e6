#pragma once
#include "nMensagens.h"
#include <QWidget>

class QTreeWidget;
class QTreeWidgetItem;
class QTimer;

/// Shows the messages of a process or import while they arrive. Those with an error below them stand open; a link opens the
/// module where the matter can be dealt with; Ctrl+C copies the chosen messages, or all.
class TnFraListaMensagem : public QWidget {
public:
    explicit TnFraListaMensagem(TnListaMensagem &lista, QWidget *pai = nullptr);
    ~TnFraListaMensagem() override;

    void ExpandirTudo();
    /// The chosen messages; all unless several are chosen.
    QString Texto() const;

private:
    void Incluir(const std::vector<std::unique_ptr<TnTreeNode>> &nos, QTreeWidgetItem *pai);
    void SeguirLink(QTreeWidgetItem *item);

    TnListaMensagem &lista;
    QTreeWidget *arvore;
    QTimer *espera;
};
