#pragma once
#include "nAoGravarTabela.h"
#include "nControleMultaJuro.h"
#include "nCtrSConsts.h"
#include "nDM.h"
#include <set>

namespace nCtrDMControleMultaJuro_U {

/// Fine, interest and monetary correction of a late debit. Fill the members, then ask. The rules follow the tax's group or
/// TipoCalculo ("FEDERAL", "INSS", "GPS", "GRCS"); monthly rates are the quotations of the tax's index. Percentages are percent.
///
/// FormaCalcINSS 0 fines by months, on the scale that DeclaradoGFIP names (1 or 2), any other by days from DataVencimentoTipo2;
/// form 1 also sums the monthly rates as federal taxes do.
class TnCtrDMControleMultaJuro : public TnDM, public nControleMultaJuro::IControleMultaJuro {
public:
    int64_t CodigoTabFeriado = 0; ///< for a debit without an establishment

    /// Fills the members for what is still open of a debit, paid on this day; false when the debit isn't there.
    bool Preparar(const nCtrSConsts::TnTipoDebito &tipo, int64_t empresa, int64_t estab, int64_t chave, TDateTime pagamento);

    double ValorMulta() override;
    double ValorMulta(double &percentual);
    double ValorJuro() override;
    double ValorJuro(double &percentual);
    /// Of union contributions, for the tax that was loaded last. It adds to the percentage that it is given.
    double ValorCorrecao();
    double ValorCorrecao(double &percentual);
    /// Of a yearly adjustment.
    double ValorJuroAnual();
    int PegarDiasVencimentoImposto() override;
    /// Whether the tax's group or TipoCalculo has a rule; without one nothing is ever due.
    bool TemRegra();
    /// Federal taxes of a quarter or year: after the month of their first quota they bear interest though they are paid in time.
    bool ComQuotas();
    void GravarPrevisao(const QString &tabela, const QString &colunaChave, int64_t empresa, int64_t estab, int64_t chave, TDateTime data,
                        double juro, double multa, double correcao) override;

    /// The first business day after it.
    TDateTime ValidarData(TDateTime data);
    bool VerificarFeriado(int64_t tabela, TDateTime data);
    static bool VerificarFimDeSemana(TDateTime data) { return DayOfWeek(data) == 1 || DayOfWeek(data) == 7; }

    /// False for a tax that isn't there or has no group.
    bool CarregarImposto(int64_t codigo, int64_t variacao);
    /// The rate of the month that begins on this date; raises when there is none.
    bool CarregarCotacao(int64_t moeda, TDateTime data);

private:
    struct TnImposto {
        QString Grupo;
        int64_t Moeda = 0, Dias = 0, Periodo = 0;
    };
    void ExigirImposto();
    /// Loads the tax; false for a debit that is too old to bear any.
    bool PrepararJuro();
    bool Grupo(const char *inicio) const { return imposto.Grupo.startsWith(inicio); }
    int MesesDeAtraso() const;
    /// The first in which a tax with quotas bears interest.
    TDateTime MesDepoisDaPrimeiraQuota() const;
    bool AnteriorADezembroDe2008() const;
    double Taxa(TDateTime mes);
    double Aplicar(double &percentual) const;

    double PercentualMulta();
    double PercentualJuro();
    double TaxasAcumuladas();
    double TaxasEntreAsPontas(bool comPiso);

    TnImposto imposto; ///< the last one loaded
    double cotacao = 0;
    std::map<std::pair<int64_t, int64_t>, TnImposto> impostos;
    std::set<std::pair<int64_t, TDateTime>> feriados;
    TnAoGravarTabela aoGravar{{"IMPOSTO", "FERIADO"}, [this] { impostos.clear(), feriados.clear(); }};
};

TnCtrDMControleMultaJuro &ControleMultaJuro();
void DestroyControleMultaJuro();
void RegistrarControleMultaJuro();

}
