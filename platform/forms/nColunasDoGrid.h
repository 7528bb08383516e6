#pragma once
#include "nClientDataSet.h"
#include <QTableView>

/// The columns of a grid as the person has arranged them: shown or not, in which order and how wide. The grid says which
/// fields they show and how much room the contents ask for.
class TnColunasDoGrid {
public:
    explicit TnColunasDoGrid(QTableView &grid);

    std::vector<TField *> Campos;
    std::vector<int> Naturais; ///< widths that the contents ask for
    QString Nome;              ///< under which the person's choice is kept; empty: it isn't
    QString Elastica;          ///< the field that takes the room that is left; by default long texts share it
    bool AutoSize = true;      ///< the room that is left is given away
    std::function<void()> AoMover;

    TField &operator[](int coluna) const { return *Campos[size_t(coluna)]; }
    /// -1 where the field isn't shown.
    int Posicao(const TField *campo) const;
    /// The next column in sight, or -1; from -1 on it is the first one, or the last one.
    int Vizinha(int coluna, int passo) const;

    /// Shows other fields: the model takes them in trocar, and stands in the person's order afterwards.
    void Refazer(const std::function<void()> &trocar);
    void Guardar();
    /// Forgets what the person has changed.
    void Esquecer();

    void Mostrar(int coluna, bool sim);
    void Repartir();

private:
    void AplicarGuardadas();

    QTableView &grid;
    std::map<QString, int> fixadas; ///< widths that the person chose
    bool ajustando = false, mudadas = false;
};
