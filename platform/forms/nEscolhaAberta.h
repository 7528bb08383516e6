#pragma once

class QKeyEvent;
class QMouseEvent;
class QWidget;

/// A calendar, say, while it is open over its field. Lists of choices are known without.
struct IEscolhaAberta {
    virtual ~IEscolhaAberta() = default;
    virtual void Concluir() = 0; ///< closes, and takes what has been marked
};

/// Tab and commands lead away from an open list or calendar: as after Enter, what is marked there counts. False when the key is for
/// the list, or none is open; else it is closed now, and the key still to be typed.
bool ConcluirEscolha(const QKeyEvent &tecla);
/// A click beside it closes it and reaches what it meets, as it does from any other field; also where keys have just closed it. False
/// when the click is still to be delivered.
bool SairDaEscolha(QWidget *aberta, const QMouseEvent &clique);
