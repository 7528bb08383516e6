#pragma once
#include "nFrmVisual.h"
#include "zIriMiniaturas_U.h"

class QScrollArea;

namespace zIriFrmMiniaturas_U {

/// The page of a process that runs when it appears, and has small photos as tiles. The arrows go from tile to tile; Ctrl+Enter
/// or a double click enlarges one, Esc closes the page.
class TnFrmMiniaturas : public TnFrmVisual {
public:
    explicit TnFrmMiniaturas(TnDM &modulo);
    void Iniciar() override;

protected:
    /// Fills the empty page with what the run has brought.
    virtual void Mostrar() = 0;
    virtual void Ampliar(int64_t seq) = 0;

    QVBoxLayout &Pagina() const { return *pagina; }
    void MostrarFotos(const std::vector<zIriMiniaturas_U::TnMiniatura> &fotos);

private:
    QScrollArea *rolagem;
    QVBoxLayout *pagina = nullptr;
};

}
