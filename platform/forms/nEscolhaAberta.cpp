/*
 * Ends an open list or calendar when a key or a click leads away from it, and hands such a click
 * to what lies beneath. Keys come in through ConcluirEscolha, pointer moves through
 * AcompanharPonteiro, and clicks through SairDaEscolha, or PassarAdiante when the popup is already
 * hidden. They share semPonteiro, the mark a list had before the pointer came over it: it is put
 * back when the pointer leaves, and forgotten once a key or click has settled the matter.
 */
#include "nEscolhaAberta.h"
#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QWindow>
#include <optional>

namespace {

// Relies on the popup of a QComboBox being a direct child of it; null for any other popup.
QComboBox *ComboDe(const QWidget *aberta) { return aberta ? qobject_cast<QComboBox *>(aberta->parentWidget()) : nullptr; }

bool EhEscolha(const QWidget *aberta) { return ComboDe(aberta) || dynamic_cast<const IEscolhaAberta *>(aberta); }

// Tab and Ctrl+S lead away; "a", Alt+Down and Shift by itself don't. AltGr has its own case
// because its code lies outside the range from Shift to ScrollLock.
bool LevaEmbora(const QKeyEvent &tecla)
{
    switch (tecla.key()) {
    case Qt::Key_Tab:
    case Qt::Key_Backtab: return true;
    case Qt::Key_F4: // with Alt and the arrows, it closes a list as it has opened it
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_AltGr: return false;
    default: break;
    }
    const bool segurada = tecla.key() >= Qt::Key_Shift && tecla.key() <= Qt::Key_ScrollLock; // the command itself is still to come
    return !segurada
        && (tecla.modifiers() & (Qt::ControlModifier | Qt::AltModifier) || (tecla.key() >= Qt::Key_F1 && tecla.key() <= Qt::Key_F35));
}

/// What is marked in the open list but for the pointer, while that is over it.
std::optional<QPersistentModelIndex> semPonteiro;

void Concluir(QWidget &escolha)
{
    // Choosing can run code that destroys the popup, so it is looked at again before closing.
    const QPointer<QWidget> aberta = &escolha;
    if (const QComboBox *combo = ComboDe(aberta)) {
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        // Enter goes to the list only when the mark differs from the current choice; otherwise
        // nothing is chosen anew.
        if (combo->view()->currentIndex().row() != combo->currentIndex())
            QCoreApplication::sendEvent(combo->view(), &enter);
    } else {
        dynamic_cast<IEscolhaAberta &>(escolha).Concluir();
    }
    if (aberta)
        aberta->close(); // also where nothing could be chosen
}

/// Qt gives the focus only to what the desktop's own clicks meet.
void Clicar(QWidget &janela, QWidget &alvo, const QMouseEvent &clique)
{
    // The focus goes to the nearest enabled widget that accepts it by click, from the target up to
    // its window.
    for (QWidget *parte = &alvo; parte; parte = parte->isWindow() ? nullptr : parte->parentWidget())
        if (parte->isEnabled() && parte->focusPolicy() & Qt::ClickFocus) {
            parte->setFocus(Qt::MouseFocusReason);
            break;
        }
    const QPointer<QWindow> onde = janela.windowHandle();
    const QPointF ponto = janela.mapFromGlobal(clique.globalPosition());
    // Sent to the window, so that Qt finds the receiver as for a real click. The press may destroy
    // that window, hence the test before each event.
    for (const QEvent::Type tipo : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
        QMouseEvent repetido(tipo, ponto, ponto, clique.globalPosition(), clique.button(),
                             tipo == QEvent::MouseButtonPress ? clique.buttons() : Qt::NoButton, clique.modifiers());
        repetido.setTimestamp(clique.timestamp());
        if (onde)
            QCoreApplication::sendEvent(onde, &repetido);
    }
}

}

bool ConcluirEscolha(const QKeyEvent &tecla)
{
    QWidget *aberta = QApplication::activePopupWidget();
    if (tecla.type() != QEvent::KeyPress || !EhEscolha(aberta))
        return false;
    // Any key press makes the present mark count, so the pointer leaving later no longer undoes
    // it.
    semPonteiro.reset();
    if (!LevaEmbora(tecla))
        return false;
    Concluir(*aberta);
    return true;
}

void AcompanharPonteiro(const QMouseEvent &movimento)
{
    const QWidget *aberta = QApplication::activePopupWidget();
    const QComboBox *combo = ComboDe(aberta);
    if (!combo)
        return;
    const bool dentro = aberta->geometry().contains(movimento.globalPosition().toPoint());
    if (dentro && !semPonteiro) {
        // Must be taken before the list marks the row under the pointer, or that row would be
        // remembered instead.
        semPonteiro = combo->view()->currentIndex();
    } else if (!dentro && semPonteiro) {
        combo->view()->selectionModel()->clear();
        // Not valid when nothing was marked or the row has gone meanwhile; the list is then left
        // without a mark.
        if (semPonteiro->isValid())
            combo->view()->setCurrentIndex(*semPonteiro);
        semPonteiro.reset();
    }
}

/// What keys have marked counts, as what is typed in any other field.
bool SairDaEscolha(QWidget *aberta, const QMouseEvent &clique)
{
    const QPoint onde = clique.globalPosition().toPoint();
    if (QApplication::activePopupWidget())
        aberta = QApplication::activePopupWidget();
    // The order matters: a click outside first brings back the mark from before the pointer, and
    // then Concluir takes that one.
    AcompanharPonteiro(clique);
    semPonteiro.reset();
    if (!EhEscolha(aberta) || aberta->geometry().contains(onde))
        return false;
    const QPointer<QWidget> campo = aberta->parentWidget(), janela = campo->window();
    if (aberta->isVisible())
        Concluir(*aberta);
    if (const QWidget *modal = QApplication::activeModalWidget(); !campo || (modal && modal != janela && !modal->isAncestorOf(janela)))
        return true; // the choice has led elsewhere
    QWidget *alvo = janela->childAt(janela->mapFromGlobal(onde));
    // A click on the field's own parts, such as the arrow of a combo, would open again what has
    // just closed, so it is swallowed. On a plain QLineEdit it goes through.
    const bool abririaDeNovo = campo->isAncestorOf(alvo) || (alvo == campo && !qobject_cast<QLineEdit *>(campo));
    if (alvo && !abririaDeNovo)
        Clicar(*janela, *alvo, clique);
    return true;
}

bool PassarAdiante(const QWindow &fechada, const QMouseEvent &clique)
{
    for (const QWidget *lista : QApplication::topLevelWidgets())
        if (lista->windowHandle() == &fechada && EhEscolha(lista) && !lista->isVisible()) {
            QWidget &janela = *lista->parentWidget()->window();
            const QWidget *modal = QApplication::activeModalWidget();
            QWidget *alvo = janela.childAt(janela.mapFromGlobal(clique.globalPosition().toPoint()));
            // Where a modal dialog bars the window the click is dropped, but true is still
            // returned, as it was meant for the list.
            if (alvo && (!modal || modal == &janela || modal->isAncestorOf(&janela)))
                Clicar(janela, *alvo, clique);
            return true;
        }
    return false;
}
