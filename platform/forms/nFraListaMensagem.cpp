/*
 * Mirrors a growing list of messages as a tree, from which the person copies text or follows
 * links. The list reports through two callbacks: additions wait for a short timer and are then
 * merged by Incluir, while an emptied list clears the tree immediately. Items keep bare pointers
 * to the nodes of the list, so they may not outlive them.
 */
#include "nFraListaMensagem.h"
#include "nClasses.h"
#include "nDialogos.h"
#include "nEstilo.h"
#include "nIcones.h"
#include <QApplication>
#include <QClipboard>
#include <QHeaderView>
#include <QMenu>
#include <QShortcut>
#include <QTimer>
#include <QTreeWidget>
#include <QVBoxLayout>

namespace {

// Both roles are stored in column 0: the pointer to the node, and whether the item has already
// been opened for an error.
constexpr int PapelNo = Qt::UserRole, PapelAberto = Qt::UserRole + 1;
enum { ColunaTexto, ColunaLink };

const TnTreeNode *NoDe(const QTreeWidgetItem *item) { return static_cast<const TnTreeNode *>(item->data(0, PapelNo).value<void *>()); }

// A link without its own caption is named after its class, by the declared caption or, if the
// class isn't found, by the name in the link.
QString CaptionDoLink(const TnLink &link)
{
    if (!link.Caption.isEmpty())
        return link.Caption;
    const TnClasse *classe = ProcurarClasse(link.Classe);
    return QString("Abrir %1").arg(classe ? classe->Declaracao.Caption : link.Classe);
}

// Goes depth first, with two spaces for each level. The depth counts unselected ancestors too, so
// a chosen line of the third level keeps its four spaces even when copied without its parents.
void Copiar(const QTreeWidgetItem *item, int nivel, bool todos, QString &texto)
{
    for (int i = 0; i < item->childCount(); ++i) {
        const QTreeWidgetItem *filho = item->child(i);
        if (todos || filho->isSelected())
            texto += QString(nivel * 2, u' ') + filho->text(ColunaTexto) + u'\n';
        Copiar(filho, nivel + 1, todos, texto);
    }
}

}

TnFraListaMensagem::TnFraListaMensagem(TnListaMensagem &lista, QWidget *pai) : QWidget(pai), lista(lista)
{
    auto *tudo = new QVBoxLayout(this);
    tudo->setContentsMargins(0, 0, 0, 0);
    arvore = new QTreeWidget;
    arvore->setColumnCount(2);
    arvore->setHeaderHidden(true);
    arvore->header()->setStretchLastSection(false);
    arvore->header()->setSectionResizeMode(ColunaTexto, QHeaderView::Stretch);
    arvore->header()->setSectionResizeMode(ColunaLink, QHeaderView::ResizeToContents);
    arvore->setSelectionMode(QAbstractItemView::ExtendedSelection);
    arvore->setWordWrap(true);
    tudo->addWidget(arvore);
    setFocusProxy(arvore);
    connect(arvore, &QTreeWidget::itemActivated, this, [this](QTreeWidgetItem *item) { SeguirLink(item); });
    // One click follows a link only in its own column; in the text column it is left for
    // selecting.
    connect(arvore, &QTreeWidget::itemClicked, this, [this](QTreeWidgetItem *item, int coluna) {
        if (coluna == ColunaLink)
            SeguirLink(item);
    });
    auto *copiar = new QShortcut(QKeySequence::Copy, this);
    // The tree inside holds the focus, so the shortcut must cover children, yet it leaves the copy
    // key alone elsewhere in the window.
    copiar->setContext(Qt::WidgetWithChildrenShortcut);
    connect(copiar, &QShortcut::activated, this, [this] { QApplication::clipboard()->setText(Texto()); });

    // Many messages at once are drawn once.
    espera = new QTimer(this);
    espera->setSingleShot(true);
    // A running timer isn't started again, so a steady stream of messages still appears about
    // every 50 ms instead of waiting for a pause.
    espera->setInterval(50);
    connect(espera, &QTimer::timeout, this, [this] { Incluir(this->lista.Itens(), arvore->invisibleRootItem()); });
    lista.AoMudar = [this] {
        if (this->lista.IsEmpty())
            arvore->clear(); // at once: the items point to the messages
        else if (!espera->isActive())
            espera->start();
    };
    lista.AoExpandir = [this](bool sim) {
        Incluir(this->lista.Itens(), arvore->invisibleRootItem());
        if (sim)
            arvore->expandAll();
        else
            arvore->collapseAll();
    };
    // The list may already hold messages, for which no callback will come.
    Incluir(lista.Itens(), arvore->invisibleRootItem());
}

TnFraListaMensagem::~TnFraListaMensagem()
{
    // The callbacks capture this widget and would be left pointing to a destroyed one. The list
    // must therefore still exist here.
    lista.AoMudar = nullptr;
    lista.AoExpandir = nullptr;
}

// Matches node and item by position: existing items get their text and links anew but keep their
// pointer and icon. This holds only while nodes are added at the end, not removed or reordered one
// by one.
void TnFraListaMensagem::Incluir(const std::vector<std::unique_ptr<TnTreeNode>> &nos, QTreeWidgetItem *pai)
{
    for (size_t i = 0; i < nos.size(); ++i) {
        TnTreeNode &no = *nos[i];
        QTreeWidgetItem *item = pai->child(int(i));
        if (!item) {
            item = new QTreeWidgetItem(pai);
            item->setData(0, PapelNo, QVariant::fromValue<void *>(&no));
            // An ImageIndex from 0 to ntMsgRoboAlerta chooses the icon; with another, such as -1,
            // the type of the message does.
            item->setIcon(ColunaTexto,
                          IconeMensagem(no.ImageIndex >= 0 && no.ImageIndex <= ntMsgRoboAlerta ? TnTipoMensagem(no.ImageIndex) : no.Tipo));
            item->setForeground(ColunaLink, Estilo::Destaque);
        }
        item->setText(ColunaTexto, no.Texto);
        if (!no.Links.empty())
            item->setText(ColunaLink, no.Links.size() == 1 ? CaptionDoLink(no.Links.front()) : "Abrir...");
        Incluir(no.Itens, item);
        if (no.TemErro() && !item->data(0, PapelAberto).toBool()) {
            item->setData(0, PapelAberto, true); // once: the person may close it again
            item->setExpanded(true);
        }
    }
}

void TnFraListaMensagem::SeguirLink(QTreeWidgetItem *item)
{
    const auto &links = NoDe(item)->Links;
    if (links.empty())
        return;
    // A single link opens directly. Several are offered in a menu below the line, and closing it
    // without a choice opens nothing.
    size_t escolhido = 0;
    if (links.size() > 1) {
        QMenu menu;
        for (const TnLink &link : links)
            menu.addAction(CaptionDoLink(link));
        const QRect lugar = arvore->visualItemRect(item);
        QAction *acao = menu.exec(arvore->viewport()->mapToGlobal(lugar.bottomLeft()));
        if (!acao)
            return;
        // The actions were added in the order of the links, so one index serves both.
        escolhido = size_t(menu.actions().indexOf(acao));
    }
    try {
        AbrirLink(links[escolhido]);
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
}

void TnFraListaMensagem::ExpandirTudo()
{
    Incluir(lista.Itens(), arvore->invisibleRootItem()); // also those that wait to be drawn
    arvore->expandAll();
}

// Two or more selected lines are copied alone. With one or none the whole tree is taken, since a
// mere click already selects a line.
QString TnFraListaMensagem::Texto() const
{
    QString texto;
    Copiar(arvore->invisibleRootItem(), 0, arvore->selectedItems().size() <= 1, texto);
    return texto;
}
