#pragma once
#include "nFpaCodigos.h"

namespace nFpaSQLeSocialEventoS1200_U {

/// The statements of the remuneration event. Texts of companies and contracts are inclusion lists; a filter begins with "and".
struct TSQLeSEventoS1200 {
    using TnIndicativo = nFpaCodigos::TnIndicativoPeriodoApuracao;

    // Who needs the event and has none yet: CPFFUNC, COMPET, INDAPURACAO. They end in "%0:s", for a filter.
    static QString PrepararIniciaisContrato(int64_t empresa, TDateTime compet);
    static QString PrepararIniciaisContrato13Integral(int64_t empresa, TDateTime compet);
    /// Those who had left when a collective agreement was ratified in this month.
    static QString PrepararIniciaisContratoComRescisaoDissidio(int64_t empresa, TDateTime compet);
    static QString PrepararIniciaisContratoComRescisaoDissidioComPeriodoAgrupador(int64_t empresa, TDateTime compet);
    /// This one ends in "%1:s".
    static QString PrepararIniciaisTerceiro(int64_t empresa, TDateTime compet);

    // Note whether there is a transaction.
    static QString FuncPerCalculoEnviadaEsocial(int64_t empresa, int gerouTransacao, const QString &contratos, TDateTime compet,
                                                TnIndicativo indApuracao);
    static QString AtualizarReciboIntermitenteEnviadaEsocial(int64_t empresa, int64_t contrato, int64_t seqRecibo, int enviado,
                                                             TDateTime compet);
    static QString AtualizarTerceiroPgtoEnviadaEsocial(int64_t empresa, TDateTime compet, int enviado, const QString &cpf);

    // Of processed transactions: their workers, a column of theirs, and both.
    static QString ExclusaoProcessado(int64_t empresa, TDateTime compet, TnIndicativo indApuracao, const QString &filtro);
    static QString RemuneracaoCompetencia(int64_t empresa, TDateTime compet, const QString &campo);
    static QString Transacao(const QString &empresas, TDateTime compet);
    /// A worker's transactions that were not sent yet.
    static QString SemMovimentacao(int64_t empresa, TDateTime compet, const QString &cpf);

    /// Company, month and CPF of those who are paid within the month that they worked.
    static QString PagamentoDentroDoMes(const QString &empresas, TDateTime compet);
    /// With "%0:S" and "%1:S" for filters on periods (PC) and on payments to third parties (TP).
    static QString PagamentoDentroMes(TDateTime compet);
};

}
