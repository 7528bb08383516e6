#include "nEscolhaAberta.h"
#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QWindow>

namespace {

QComboBox *ComboDe(const QWidget *aberta) { return aberta ? qobject_cast<QComboBox *>(aberta->parentWidget()) : nullptr; }

bool EhEscolha(const QWidget *aberta) { return ComboDe(aberta) || dynamic_cast<const IEscolhaAberta *>(aberta); }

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

/// Qt gives the focus only to what the desktop's own clicks meet.
void Clicar(QWidget &janela, QWidget &alvo, const QMouseEvent &clique)
{
    for (QWidget *parte = &alvo; parte; parte = parte->isWindow() ? nullptr : parte->parentWidget())
        if (parte->isEnabled() && parte->focusPolicy() & Qt::ClickFocus) {
            parte->setFocus(Qt::MouseFocusReason);
            break;
        }
    const QPointer<QWindow> onde = janela.windowHandle();
    const QPointF ponto = janela.mapFromGlobal(clique.globalPosition());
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
    const QPointer<QWidget> aberta = QApplication::activePopupWidget();
    if (tecla.type() != QEvent::KeyPress || !EhEscolha(aberta) || !LevaEmbora(tecla))
        return false;
    if (const QComboBox *combo = ComboDe(aberta)) {
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QCoreApplication::sendEvent(combo->view(), &enter);
    } else {
        dynamic_cast<IEscolhaAberta &>(*aberta).Concluir();
    }
    if (aberta)
        aberta->close(); // also where nothing could be chosen
    return true;
}

bool SairDaEscolha(QWidget *aberta, const QMouseEvent &clique)
{
    const QPoint onde = clique.globalPosition().toPoint();
    if (QApplication::activePopupWidget())
        aberta = QApplication::activePopupWidget();
    if (!EhEscolha(aberta) || aberta->geometry().contains(onde))
        return false;
    QWidget *campo = aberta->parentWidget(), *janela = campo->window();
    aberta->close();
    QWidget *alvo = janela->childAt(janela->mapFromGlobal(onde));
    const bool abririaDeNovo = campo->isAncestorOf(alvo) || (alvo == campo && !qobject_cast<QLineEdit *>(campo));
    if (alvo && !abririaDeNovo)
        Clicar(*janela, *alvo, clique);
    return true;
}
