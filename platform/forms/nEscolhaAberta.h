#pragma once

class QKeyEvent;
class QMouseEvent;
class QWidget;
class QWindow;

/// A calendar, say, while it is open over its field. Lists of choices are known without.
struct IEscolhaAberta {
    virtual ~IEscolhaAberta() = default;
    virtual void Concluir() = 0; ///< closes, and takes what has been marked
};

/// Tab and commands lead away from an open list or calendar: as after Enter, what is marked there counts. False when the key is for
/// the list, or none is open; else it is closed now, and the key still to be typed.
bool ConcluirEscolha(const QKeyEvent &tecla);
/// The mark follows the pointer over a list. When that has left it, the mark goes back to where it was: who has only looked chooses
/// nothing.
void AcompanharPonteiro(const QMouseEvent &movimento);
/// So does a click beside it, which reaches what it meets, also where keys have just closed the list. False when it is still to be
/// delivered.
bool SairDaEscolha(QWidget *aberta, const QMouseEvent &clique);
/// The desktop learns a moment late that a list has closed, and still brings it the next click: that is for what lies there now. Lost, it
/// would leave the keys in the field of the list, and what is typed next would choose there. False when it wasn't for such a list.
bool PassarAdiante(const QWindow &fechada, const QMouseEvent &clique);
