#pragma once
#include "nClientDataSet.h"

/// What the frame below the entries' form lists.
namespace nDMValorSaldoDebCred_U {

/// What of an entry moves balances; all 0 for one that isn't there.
struct TnValoresLcto {
    TDateTime Data;
    int64_t Estab = 0, Debito = 0, Credito = 0;
    double Valor = 0;
    QString TipoLancamento;
};

/// An entry before and after it was written or deleted.
struct TnDifLctoCtb {
    enum TnOperacao { Inclusao = 0, Alteracao = 1, Exclusao = 2 };
    int64_t CodigoEmpresa = 0, Chave = 0, Transacao = 0;
    TnOperacao Operacao = Inclusao;
    TnValoresLcto Novo, Antigo;
};

/// The days and transactions of a period whose debits differ from their credits. Fiscal entries don't count for the days.
class TnDMValorSaldoDebCred {
public:
    TnDMValorSaldoDebCred();

    int64_t CodigoEmpresa = 0;
    TDateTime DataInicial, DataFinal;
    TnClientDataSet Periodo;    ///< by DATASALDO and CODIGOESTAB
    TnClientDataSet Transacoes; ///< by TRANSCTB

    void CalcularDiferenca();
    /// Only the days that an entry has touched.
    void CalcularDiferencaRecord(const TnDifLctoCtb &mudanca);
    void AbrirDiferencaTransacao();
    void AtualizarTransacao(int64_t transacao, TDateTime data, double debito, double credito);

private:
    void LerDias(TDateTime de, TDateTime ate);
};

/// A short list of entries with their histories written out.
class TnListaLctoCtb : public TnClientDataSet {
public:
    TnListaLctoCtb();
    /// The condition and order, on LCTOCTB as L.
    void Carregar(const QString &condicao, const VariantList &valores);
    static QString Consulta(const QString &condicao);
};

/// What a standard entry has booked on one day.
class TnDMLancamentoProgramado : public TnListaLctoCtb {
public:
    void Atualizar(int64_t empresa, int64_t programado, TDateTime data);
};

}
