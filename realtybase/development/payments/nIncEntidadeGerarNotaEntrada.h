#pragma once
#include "nDateTime.h"
#include "nFprTipos.h"
#include "nIncTipos.h"
#include <QStringList>
#include <vector>

/// Incoming invoices in bulk, from data that the caller has prepared. They wait for their stock entries afterwards.
namespace nIncEntidadeGerarNotaEntrada {

struct TnNotaEntradaItem {
    int64_t CodigoInsumo = 0, CodigoUnidadeMedida = 0;
    double QuantidadeInsumo = 0, ValorUnitario = 0, ValorTotalItem = 0, ValorIpiItem = 0, ValorIcmsStItem = 0, ValorDescontoItem = 0;
};

struct TnNotaEntradaParcela {
    TDateTime DataVencimento;
    double ValorParcela = 0;
    nFprTipos::TSituacaoDoc SituacaoPgtoParc = nFprTipos::sdAberto;
    double SaldoPagarParc = 0;
};

struct TnNotaEntrada {
    int64_t CodigoFornecedor = 0, NumeroNF = 0;
    QString EspecieNF, SerieNF;
    TDateTime DataEmissao;
    QString ChaveAcesso;
    TDateTime DataEntrada;
    int64_t CodigoConta = 0;
    double ValorFrete = 0, ValorSeguro = 0, ValorOutraDespesa = 0, ValorDesconto = 0, ValorTotalNota = 0;
    nIncTipos::TnFormaPgto FormaPagamento = nIncTipos::fpParcelado;
    nFprTipos::TnTipoDataParc TipoVctoParc = nFprTipos::tdDataFixa;
    int DiasVctoParc = 0, QuantidadeParc = 0;
    TDateTime DataPrimerioVcto;
    int64_t CodigoContaCaixa = 0; ///< that paid it on sight; 0: none
    std::vector<TnNotaEntradaItem> Itens;
    std::vector<TnNotaEntradaParcela> Parcelas;

    /// Writes the header alone, and answers its code.
    int64_t GravarNotaEntradaDB(int64_t codigoEscrit) const;
};

class TnGerarNotaEntrada {
public:
    /// What was paid on sight after that day becomes a financial transaction.
    TnGerarNotaEntrada(int64_t codigoEscrit, TDateTime dataInicioFinanceiro)
        : codigoEscrit(codigoEscrit), dataInicioFinanceiro(dataInicioFinanceiro)
    {}

    std::vector<TnNotaEntrada> NotaEntradaGerar;
    std::vector<int64_t> NotaEntradaExcluir; ///< the database keeps those that have payments or stock entries

    QStringList SemPagamento; ///< why invoices that were stored couldn't be paid on sight

    /// Deletes and inserts in one transaction, and pays afterwards. Without new invoices it does nothing.
    void GravaNotaEntradaDB();

private:
    const int64_t codigoEscrit;
    const TDateTime dataInicioFinanceiro;
};

}
