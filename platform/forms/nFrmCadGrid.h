#pragma once
#include "nFrmCadastro.h"
#include <QPointer>

class TnDBGrid;

/// A registry edited in its grid, with the same controls in its cells. A row is written when one leaves it; moving down from
/// the last row begins a new one. Rows that are no longer in use are painted as Formulario().Inativo says.
class TnFrmCadGrid : public TnFrmCadastro {
public:
    explicit TnFrmCadGrid(TnDM &modulo, QWidget *pai = nullptr);
    ~TnFrmCadGrid() override;
    TnDBGrid &Grid() const { return *grid; }
    void FocarInicio() override;

protected:
    bool ConfirmarDigitacao() override;
    void Desistir() override;
    bool Digitando() const override;
    bool LargarLinha() override;
    bool MoveSozinho() const override { return true; }
    void Focar(TField &campo) override;
    void FecharEditor() override;

private:
    bool Tecla(QKeyEvent &tecla);
    bool DizerQueNaoMuda();

    TnDBGrid *grid;
    QPointer<TnFraControle> editor; ///< of the cell that is being edited
};
using TnFrmCadGridInativo = TnFrmCadGrid;
