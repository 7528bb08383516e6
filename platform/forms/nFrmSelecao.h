#pragma once
#include "nFrmVisual.h"

class QLineEdit;

/// The form of TnDMSelecao: a row for each key, "Ok" and "Cancelar".
class TnFrmSelecao : public TnFrmVisual {
public:
    explicit TnFrmSelecao(TnDM &modulo);
    void Iniciar() override;

private:
    void Confirmar();
    std::vector<std::pair<TField *, QLineEdit *>> campos;
};
