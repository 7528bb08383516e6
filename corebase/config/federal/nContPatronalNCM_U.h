#pragma once
#include "nDateTime.h"
#include <QStringList>
#include <map>
#include <optional>
#include <set>
#include <unordered_map>

namespace nUtilContPatronal_U {

/// The products and services under the payroll tax on revenue in one month, with their rates. A row counts when it starts
/// before the month's last day and lasts until it. Each table is read at its first question, and again in another month.
/// Questions raise until a date is set.
class TnContPatronalNCM {
public:
    TDateTime DataInicial() const { return dataInicial; }
    void SetDataInicial(TDateTime data);
    QString MascaraNCM = "9999.99.99"; ///< in which the company's products store their codes
    /// The next questions read again.
    void LimparChave();

    // NCM codes come with or without points. The longest configured code that begins one answers for it.
    double GetAliquotaNCM(const QString &ncm);
    /// That code, filled up to eight digits; the NCM's own digits when there is none.
    QString GetAgrupamentoNCM(const QString &ncm);
    /// The same as a manufacturer's activity; "09999999" when there is none.
    QString GetCodAtividadeFabrica(const QString &ncm);
    /// The condition on a column of products' NCM codes that takes the configured ones; empty when there are none.
    QString GetFiltoSQLNCM(const QString &coluna);

    // Rates that a court gave a company. Here the code must be exactly as it is configured.
    double GetAliquotaNCMBenefAcaoJudic(const QString &ncm, int64_t empresa);
    bool EhAliquotaNCMBenefAcaoJudic(int64_t empresa, double aliquota);

    double GetAliquotaOperacao(int64_t operacao);
    /// Eight digits; "99999999" for an operation that isn't configured.
    QString GetCodAtividadePrestServico(int64_t operacao);

private:
    struct TnNCM {
        double Aliquota;
        QString Excecoes;
    };
    struct TnOperacao {
        double Aliquota;
        QString Atividade;
    };
    struct TnBeneficios {
        std::unordered_map<QString, double> PorNCM;
        std::set<double> Aliquotas;
    };
    using TnNCMs = std::unordered_map<QString, TnNCM>;
    using TnOperacoes = std::unordered_map<int64_t, TnOperacao>;

    const TnNCMs &CodigosNCM();
    const TnOperacoes &Operacoes();
    const TnBeneficios *Beneficios(int64_t empresa);
    const TnNCMs::value_type *Cobertura(const QString &codigo);
    QString Literal(const QString &ncm) const;

    TDateTime dataInicial;
    std::optional<TnNCMs> codigosNCM;
    std::optional<TnOperacoes> operacoes;
    std::optional<std::unordered_map<int64_t, TnBeneficios>> beneficios; ///< by company
};

}
