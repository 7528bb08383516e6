#pragma once
#include "nDPRevisao_U.h"
#include "nVenEntidadeTitulo.h"

namespace nVenDPRevisao_U {

/// Open windows show the titles and plans of sales as they are stored now.
void AtualizarTitulos();

/// A process that proposes titles of sales or their settlements. Most get the columns of their grid from their form.
class TnVenDPRevisao : public nDPRevisao_U::TnDPRevisao {
public:
    using TnDPRevisao::TnDPRevisao;

    void actGravarExecute() override
    {
        TnDPRevisao::actGravarExecute();
        AtualizarTitulos();
    }

protected:
    int64_t Venda() const { return Param("pCodigoVenda").AsInteger(); }
    double Valor(const char *coluna) const { return nClientDataSet[coluna].AsFloat(); }

    /// No other station changes the titles of the sale until the transaction ends. Raises for a cancelled sale unless that is allowed.
    void TravarVenda(int64_t venda, bool podeEstarCancelada = false) const;
    [[noreturn]] static void Alterada(int64_t venda);
};

}
