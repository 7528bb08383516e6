#pragma once
#include "nDateTime.h"
#include "nFprTipos.h"
#include "nLocShare.h"
#include <vector>

namespace nFprEntidadeZeramento {

/// What brings the balance of an account in a cost centre to 0.
struct TnItemZeramentoGer {
    int64_t CodigoCentroCusto = 0, CodigoConta = 0;
    nFprTipos::TNaturezaCusto Natureza = nFprTipos::ncDebito;
    double Valor = 0; ///< its sign doesn't count
};

/// The managerial zeroing of an office at a date. Only the trial balance by cost centre sees it.
class TnZeramentoGer : public nLocShare::TIObject {
public:
    TnZeramentoGer(int64_t codigoEscrit, TDateTime dataZeramento) : CodigoEscrit(codigoEscrit), DataZeramento(dataZeramento) {}

    const int64_t CodigoEscrit;
    const TDateTime DataZeramento;
    const std::vector<TnItemZeramentoGer> &ListaItens() const { return itens; }

    /// Answers its position.
    int AddItem(int64_t codigoCentroCusto, int64_t codigoConta, nFprTipos::TNaturezaCusto natureza, double valor);
    /// Writes all items and answers how many, or writes none and raises.
    int SalvarLancamentosZeramento();

private:
    std::vector<TnItemZeramentoGer> itens;
};

}
