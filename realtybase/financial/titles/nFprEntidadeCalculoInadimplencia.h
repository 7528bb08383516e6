#pragma once
#include "nDateTime.h"
#include "nFprTipos.h"

namespace nFprEntidadeCalculoInadimplencia {

/// Interest and fine of what is overdue at a base date: by the office's rates, or by the variation of an index.
class TnCalculoInadimplencia {
public:
    /// Switched off, everything gives 0.
    TnCalculoInadimplencia(bool calcularInadimp, TDateTime dataBase, int64_t codigoMoeda, nFprTipos::TnTipoCalculoInadimplencia tipo);

    double CalcularJuro(TDateTime dataVcto, double valorDevido, int64_t codigoEscrit) const;
    double CalcularMulta(TDateTime dataVcto, double valorDevido, int64_t codigoEscrit) const;

    /// The period that a quotation of the index holds for; none, and an empty text, without an index.
    nFprTipos::TnTipoCotacao TipoCotacao() const { return tipoCotacao; }
    QString DescricaoCotacao() const;

private:
    bool Vencido(TDateTime dataVcto) const { return calcular && dataVcto.Data() < dataBase; }
    double Cotacao(TDateTime data) const;
    /// In per cent.
    double VariacaoDoIndice(TDateTime vencimento) const;
    double VariacaoDePeriodos(TDateTime vencimento, int diasDoPeriodo) const;

    bool calcular;
    TDateTime dataBase;
    int64_t codigoMoeda;
    bool porIndice;
    nFprTipos::TnTipoCotacao tipoCotacao = nFprTipos::coNenhuma;
};

}
