#pragma once
#include <QString>
#include <functional>
#include <vector>

class TField;

/// An entry of a grid's popup menu. The key is only shown; the grid's own entry with that key gives way.
struct TnItemPopup {
    QString Caption, Tecla;
    std::function<void()> Executar;
};

/// A key in a process's grid or in its open cell, and what the window can do about it.
struct TnTeclaGrid {
    QString Nome; ///< "Ctrl+Backspace"
    const TField *Coluna = nullptr;
    bool CelulaVazia = false; ///< a cell is open, and has no text

    /// Takes what was typed and closes the cell; false when it was refused.
    std::function<bool()> Confirmar;
    /// Closes it without.
    std::function<void()> Desistir;
    std::function<void()> Pesquisar;
};

/// A process with a grid derives from this too when it has commands for a row that must work while a cell is being typed.
class IComandosDoGrid {
public:
    virtual ~IComandosDoGrid() = default;
    virtual std::vector<TnItemPopup> PopupMenu() = 0;
    // True when it did something with the key.
    virtual bool nDBGridKeyDown(const TnTeclaGrid &tecla) = 0;
    /// In an open cell only.
    virtual bool nDBGridKeyUp(const TnTeclaGrid &tecla) = 0;
};
