#pragma once
#include "nClientDataSet.h"
#include "nLocShare.h"

/// Statements of customers and suppliers: for each person with movements in the period the balance before it, then titles
/// and write-offs by date.
namespace nFprEntidadeExtrato {

struct TnTipoExtrato;

class TnExtrato : public nLocShare::TIObject {
public:
    TDateTime DataInicial, DataFinal;
    QString CodigoEscrit; ///< an inclusion list, whose offices stand apart; empty: all of them together

    /// CodigoEscrit, NomeEmpresa, InscrFederalEmpresa, CodigoCliente, NomeCliente, Data, Historico, Documento, Valor, CredDeb
    /// ("C" or "D"), CodigoAcerto, CodigoReceberCab; for suppliers with "Fornecedor" and "Pagar" in the names.
    TnClientDataSet CdsExtrato;

protected:
    explicit TnExtrato(const TnTipoExtrato &tipo);
    void Carregar(const QString &pessoas);

private:
    using TnGrupo = std::pair<int64_t, int64_t>; ///< the office, or 0 for all together, and the person
    std::map<TnGrupo, double> LerSaldosAnteriores(const QString &filtro, bool porEscritorio) const;
    void AddSaldoAnterior(const TnClientDataSet &linha, double saldo);
    void AddLinha(const TnClientDataSet &linha, const VariantList &movimento);

    const TnTipoExtrato &tipo;
};

/// In the order of the names. Renegotiated titles and their receipts don't count.
class TnExtratoCliente : public TnExtrato {
public:
    TnExtratoCliente();
    QString CodigoCliente; ///< an inclusion list
    void CarregarItens() { Carregar(CodigoCliente); }
};

/// In the order of the codes.
class TnExtratoFornecedor : public TnExtrato {
public:
    TnExtratoFornecedor();
    QString CodigoFornecedor; ///< an inclusion list
    void CarregarItens() { Carregar(CodigoFornecedor); }
};

}
