#pragma once
#include "nDateTime.h"

namespace nControleMultaJuro {

/// Fine and interest of a late tax debit, as guides need them. Fill the members, then ask; they stay until they are overwritten.
/// The module registered as "TnCtrDMControleMultaJuro" derives from it.
class IControleMultaJuro {
public:
    virtual ~IControleMultaJuro() = default;

    int64_t CodigoEmpresa = 0, CodigoEstab = 0, CodigoImposto = 0, VariacaoImposto = 0;
    TDateTime DataApuracao, DataVencimento, DataVencimentoTipo2;
    TDateTime DataLimite; ///< of the payment
    double ValorDebito = 0;
    QString TipoCalculo;
    int FormaCalcINSS = 0, DeclaradoGFIP = 0;

    /// Raises for a tax that isn't there.
    virtual int PegarDiasVencimentoImposto() = 0;
    virtual double ValorMulta() = 0;
    virtual double ValorJuro() = 0;
    /// Stores them with the debit, where one of them is above 0. Keys count within the company, those of DEBITOGPS too; the
    /// debits of third parties have none, which is 0 here.
    virtual void GravarPrevisao(const QString &tabela, const QString &colunaChave, int64_t empresa, int64_t estab, int64_t chave,
                                TDateTime data, double juro, double multa, double correcao) = 0;
};

/// Raises a readable exception where no plug-in brings the module.
IControleMultaJuro &ControleMultaJuro();

}
