#pragma once
#include "nClientDataSet.h"

class TnDMPowerParam;
class TnFraProgresso;

/// The conversion of the older cash book (CAIXA) of all offices into settlements.
namespace nFinMigracaoFpr {

/// CAIXA.CHAVERELAC, which rows of one movement share: two letters, the office, then fields of fixed widths.
struct TChaveRelac {
    virtual ~TChaveRelac() = default;
    virtual void Ler(const QString &chaveRelacStr);

    QString FChaveRelacStr;
    int64_t FCodigoEscrit = 0, FSequencia = 0;
};
/// A receipt.
struct TChaveRelacCR : TChaveRelac {
    void Ler(const QString &chaveRelacStr) override;
    QString FNumeroDcto;
};
/// A service invoice paid in cash.
struct TChaveRelacNF : TChaveRelac {
    void Ler(const QString &chaveRelacStr) override;
    QString FSerieNS;
    int64_t FNumeroNS = 0;
};
/// A payment. Those are converted with their payables.
struct TChaveRelacCP : TChaveRelac {
    void Ler(const QString &chaveRelacStr) override;
    int64_t FCodigoPessoa = 0;
    QString FNumeroDcto;
};

struct TnMapCaixa;

class TnFinMigracaoFpr {
public:
    explicit TnFinMigracaoFpr(TnDMPowerParam &processo);
    explicit TnFinMigracaoFpr(TnFraProgresso &progresso) : progresso(progresso) {}

    /// Manual entries, receipts, invoices and transfers, all or none of them. Rows whose transaction of an earlier run still exists
    /// stay as they are.
    void MigrarDadosCaixa();

private:
    using TnPasso = std::function<void(const TnMapCaixa &)>;
    /// Each movement of the rows that satisfy the condition: its first row, every row, its end, which answers its transaction.
    void Percorrer(const QString &condicao, const QString &caption, const TnPasso &iniciar, const TnPasso &linha,
                   const std::function<int64_t()> &concluir);
    void MigrarManuais();
    void MigrarRecebimentos();
    void MigrarNotas();
    void MigrarTransferencias();

    TnFraProgresso &progresso;
};

}
