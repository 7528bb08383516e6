#pragma once
#include "nFrmCadastro.h"

namespace nFisFMLctoFisDigCFOP_U {

/// The form of fiscal keying. Ctrl+Enter computes the current field again. In a window of its own, a new row in which the
/// person has put nothing goes without a question.
class TnFisFMLctoFisDigCFOP : public TnFrmCadScrollBox {
public:
    explicit TnFisFMLctoFisDigCFOP(TnDM &modulo, QWidget *pai = nullptr);

    void actRecalcularCampoExecute();
    bool PodeFechar() override;
    void FocarInicio() override;

private:
    bool TemDigitado() const;

    bool teclou = false;
};

}
