#pragma once
#include "nDateTime.h"

namespace nFpaSQLeSocialEventoS1210_U {

/// The statements of the payment event, whose month is that of the payment. Texts of companies and contracts are inclusion
/// lists; a filter begins with "and".
struct TSQLeSEventoS1210 {
    // Who needs the event: CPFFUNC, CODIGOFUNCCONTR, COMPET.
    /// For a payroll with this event (the net pay), a termination or a vacation. With "%0:S" for a filter on person (FP) or
    /// contract (FC), and the parameters :DATAINICIAL and :DATAFINAL.
    static QString PrepararIniciaisContrato(int64_t empresa, int64_t evento, TDateTime dataInicial, TDateTime dataFinal);
    /// With "%1:s" and the parameter :CODIGOEMPRESA.
    static QString PrepararIniciaisTerceiro(TDateTime dataInicial);

    // Note whether there is a transaction.
    static QString AtualizarFuncPerCalculoEnviadaeSocial(int64_t empresa, int enviado, TDateTime compet, const QString &contratos);
    static QString AtualizarReciboIntermitenteEnviadaEsocial(int64_t empresa, int enviado, TDateTime compet, const QString &cpf);
    static QString AtualizarTerceiroPgtoEnviadaEsocial(int64_t empresa, int enviado, TDateTime compet, const QString &cpf);

    /// A worker's transactions that were not sent yet.
    static QString ExcluirEventoSemMovimentacao(int64_t empresa, TDateTime compet, const QString &cpf);
    // Of processed transactions: their workers, and both.
    static QString GerarExclusaoProcessado(int64_t empresa, TDateTime compet, const QString &filtro);
    static QString PegarTransacao(const QString &empresas, TDateTime compet);
};

}
