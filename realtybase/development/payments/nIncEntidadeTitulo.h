#pragma once
#include "nFprEntidadeTitulo.h"

namespace nIncEntidadeTitulo {

/// Instalments of incoming invoices. A title names its invoice by Cabecalho and its instalment by Parcela; Nominal is the amount.
/// Each operation is one transaction, and raises when it fails.
class TnIncListaTitulos : public nFprEntidadeTitulo::TnListaTitulos {
public:
    /// The shared one, as its last user left it.
    static TnIncListaTitulos &GetInstance();

    /// Records them as open instalments, issued on DataLcto. A failure of the inherited save only shows in Mensagem.
    void SalvarTitulos() override;
    /// Pays them on DataLcto; the code of each write-off goes into CodigoTituloBaixa.
    void BaixarTitulos();
    /// Deletes the write-offs CodigoTituloBaixa.
    void CancelarTitulos();
};

}
