#pragma once
#include "nFrmVisual.h"

class TnPainelCampos;

/// The form of TnDMSelecao: a row for each key, with its search, "Ok" and "Cancelar".
class TnFrmSelecao : public TnFrmVisual {
public:
    explicit TnFrmSelecao(TnDM &modulo);
    void Iniciar() override;
    QSize sizeHint() const override;

protected:
    void Focar(TField &campo) override;

private:
    void Confirmar();
    TnPainelCampos *painel;
};
