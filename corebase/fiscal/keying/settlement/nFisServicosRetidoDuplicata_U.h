#pragma once
#include "nClientDataSet.h"

namespace nFisServicosRetidoDuplicata_U {

/// One payment of an instalment of an exit.
struct TPagamentoDuplicataInfo {
    int64_t CODIGOEMPRESA = 0, CODIGOESTAB = 0, CHAVELCTOFISSAI = 0, CHAVEDUPLICATASAI = 0;
    QString NUMEROPARCELA;
    TDateTime DATAPAGAMENTO;
    int64_t SEQ = 0;
    double VALOR = 0, DESCONTO = 0;
    double ValorParcela = 0;
    double ValorBruto = 0; ///< the instalment before the taxes were withheld
    bool Completa = false; ///< with it all receipts and withheld taxes make up the exit
};

/// The taxes that a customer withholds fall due as the instalments are paid: each payment takes its share of them, and the one
/// that completes the exit takes what is left. A tax's situation is 1 unpaid, 2 partly paid, 3 paid.
class TnFisServicosRetidoDuplicata {
public:
    /// Writes the shares of all taxes but ISSQN, or none of them.
    static bool EfetuarPagamentoSaidaRetidos(const TPagamentoDuplicataInfo &info);
    /// Completes what a receipt, which is stored already, says of itself; false when the duplicate has no such instalment.
    static bool LerParcela(TPagamentoDuplicataInfo &info);
    /// Takes back what the exit's receipts have paid of this tax, which then isn't what they paid for any more.
    static void DesfazerDosRecebimentos(int64_t empresa, int64_t saida, int64_t codigo);
    /// For taxes that were keyed after the exit's instalments were received. Answers whether any were.
    static bool PagarPelosRecebimentos(int64_t empresa, int64_t saida);
    /// Takes back the receipts of an instalment, or of the whole duplicate where none is named, with the taxes that they paid.
    static void DesfazerPagamentos(const TPagamentoDuplicataInfo &info);
    /// For an instalment that doesn't say it: where all of them and the withheld taxes make up the exit, its share of the exit's
    /// value, and else its own.
    static double ValorBrutoDaParcela(const TPagamentoDuplicataInfo &info);
    // From the payments that are stored.
    static void AtualizarSituacaoRetidos(const TPagamentoDuplicataInfo &info);
    static void AtualizarSituacaoReditosPeriodo(int64_t empresa, TDateTime dataInicial, TDateTime dataFinal);

    /// The codes of the taxes that the company settles with its duplicates.
    static std::vector<int64_t> MontarImpostosProcessar(int64_t empresa, bool comISSQN);
    /// As in the names of the columns.
    static QString GetDescrImposto(int64_t codigo);
    static QString GetFiltro(const TPagamentoDuplicataInfo &info, int64_t codigo);
    /// For Format, with the tax's name, the condition and its code.
    static QString SqlLctoFisSaiRetido();
    /// A row for each tax, with what was paid of it so far. Nothing when the company settles none in this way.
    static std::unique_ptr<TnClientDataSet> CarregarRetidos(const TPagamentoDuplicataInfo &info);
    /// For the current one of those rows. Empty where the instalment or the exit has no value.
    static QString SqlInsertLctoFisSaiRetidoPagamento(const TnClientDataSet &retido, const TPagamentoDuplicataInfo &info);
    static QString SqlUpdateSituacaoLctoFisSaiRetido(int64_t codigo, const TPagamentoDuplicataInfo &info);
    static void PagarRetido(const TnClientDataSet &retido, const TPagamentoDuplicataInfo &info);
    static void AtualizarSituacaoImposto(int64_t codigo, const TPagamentoDuplicataInfo &info);
};

/// For the financial integration, which runs the statements itself. It pays ISSQN too where that is due on receipt.
class TnFisServicosRetidoDuplicataIntegracaoFin : public TnFisServicosRetidoDuplicata {
public:
    static QStringList GerarListaComandoPagamentoSaidaRetidos(const std::vector<TPagamentoDuplicataInfo> &lista);
    /// In the order of company, exit and tax. Nothing when no company of the list settles taxes in this way.
    static std::unique_ptr<TnClientDataSet> CarregarRetidos(const std::vector<TPagamentoDuplicataInfo> &lista);
};

}
