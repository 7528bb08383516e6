#pragma once
#include "nDateTime.h"
#include "nIncTipos.h"
#include <vector>

namespace nIncEntidadeEstoqueMovimentar {

/// What is left of an invoice's item in one stock and place or, for a reversal, what is still written off of it.
struct TnIncPosicaoEstoque {
    int64_t CodigoNotaEnt = 0, CodigoNotaEntItem = 0, CodigoInsumo = 0;
    QString DescrInsumo;
    nIncTipos::TnTipoInsumo TipoInsumo = nIncTipos::suFerramentaria;
    nIncTipos::TnClassifInsumo ClassifInsumo = nIncTipos::ciCustos;
    int64_t CodigoEstoque = 0;
    QString DescrEstoque;
    int64_t CodigoEmpreend = 0;
    QString DescrEmpreend;
    int64_t CodigoObra = 0; ///< the development's first
    QString DescrObra;
    int64_t CodigoEstrutura = 0;
    QString DescrEstrutura;
    double QuantidadeEstoque = 0, ValorOperacionalUnit = 0, ValorTotalEstoque = 0;
    nIncTipos::TnTipoMvtoEstoque TipoMvtoEstoque = nIncTipos::meEntrada; ///< for a reversal: use or loss

    bool operator==(const TnIncPosicaoEstoque &) const = default;
};

class TnIncDadosEstoqueMovimentar {
public:
    /// Of the invoices that had come in by that day.
    TnIncDadosEstoqueMovimentar(int64_t codigoEscrit, TDateTime dataMovimento) : CodigoEscrit(codigoEscrit), DataMovimento(dataMovimento) {}

    const int64_t CodigoEscrit;
    const TDateTime DataMovimento;
    QString CodigoEstoque, CodigoInsumo; ///< inclusion lists
    nIncTipos::TnOperacaoRotinaMvtoEstoque OperacaoRotinaMvtoEstoque = nIncTipos::opBaixaTransf;

    void CarregarLancamentosEstoque();
    std::vector<TnIncPosicaoEstoque> ListaPosicaoEstoque;
};

}
