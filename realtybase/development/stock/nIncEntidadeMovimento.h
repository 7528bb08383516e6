#pragma once
#include "nDateTime.h"
#include "nIncTipos.h"
#include <vector>

/// The statement of the stocks for a period: stocks, their inputs, and the movements of each.
namespace nIncEntidadeMovimento {

struct TnMovimento {
    TDateTime DataMvtoEstoque;
    QString SerieNota;
    int64_t NumeroNota = 0, CodigoPessoaFin = 0;
    QString Nome;        ///< of the supplier
    QString Abreviatura; ///< the unit that the invoice names
    double ValorCustoOperacionalUnit = 0, ValorCustoMedioUnit = 0, Entrada = 0, Saida = 0;
    nIncTipos::TnTipoMvtoEstoque TipoMvtoEstoque = nIncTipos::meEntrada;
};

struct TnMovimentacaoInsumo {
    int64_t CodigoInsumo = 0;
    QString DescrInsumo, AbrevUnidadeMedidaInsumo;
    double SaldoAnteriorQtde = 0, SaldoAnteriorValor = 0;
    std::vector<TnMovimento> MovimentosArray;
};

struct TnMovimentacaoEstoque {
    int64_t CodigoEstoque = 0;
    QString DescrEstoque;
    std::vector<TnMovimentacaoInsumo> MovimentacaoInsumoArray;
};

struct TnMovimentacaoEstoqueConsulta {
    int64_t CodigoEscrit = 0;
    TDateTime DataMovIni, DataMovFim;
    QString CodigoEstoqueIncl, CodigoInsumoIncl, ClassifInsumo, TipoMvtoEstoque; ///< inclusion lists

    /// Only inputs that moved in the period.
    std::vector<TnMovimentacaoEstoque> Gerar() const;
};

}
