/*
 * Works out the fine and interest on an amount overdue at a base date. The constructor fixes the
 * date and decides once between office rates and an index; the two calculations then return 0 for
 * anything not yet overdue. Interest by index turns the quotations between due date and base date
 * into a percentage, by daily sum, by a share of one period or by VariacaoDePeriodos. The day
 * after the due date is the first that counts, and the base date is the last.
 */
#include "nFprEntidadeCalculoInadimplencia.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

using namespace nFprTipos;

namespace nFprEntidadeCalculoInadimplencia {

namespace {

/// By TnTipoCotacao.
constexpr struct {
    // Nominal length: a quotation is divided by it to get the share of one day, whatever the
    // calendar length of the period.
    int Dias;
    const char *Nome;
} Periodos[] = {
    {0, ""},       {1, "Diária"}, {30, "Mensal"}, {60, "Bimestral"}, {90, "Trimestral"}, {120, "Quadrimestral"}, {180, "Semestral"},
    {360, "Anual"}};

double TaxaDoEscritorio(const char *coluna, int64_t codigoEscrit)
{
    return PegarValorCampo("EMPRESACONFIGURACAO", coluna, "CODIGOESCRIT = :ESCRIT", {codigoEscrit}).AsFloat();
}

bool MesmoMes(TDateTime a, TDateTime b) { return StartOfTheMonth(a) == StartOfTheMonth(b); }

}

// The time of day is dropped, so something due on the base date is not overdue. The currency is
// looked up only when an index will be used.
TnCalculoInadimplencia::TnCalculoInadimplencia(bool calcularInadimp, TDateTime dataBase, int64_t codigoMoeda,
                                               TnTipoCalculoInadimplencia tipo)
    : calcular(calcularInadimp), dataBase(dataBase.Data()), codigoMoeda(codigoMoeda), porIndice(calcularInadimp && tipo == tcMoeda)
{
    if (!porIndice)
        return;
    const int64_t gravado = PegarValorCampo("FPRMOEDA", "TIPOCOTACAO", "CODIGOMOEDA = :MOEDA", {codigoMoeda}).AsInteger();
    // The check comes before the cast because the value later indexes Periodos. Anything else
    // stays coNenhuma, which VariacaoDoIndice refuses before it could divide by 0 days.
    if (gravado >= coDiaria && gravado <= coAnual)
        tipoCotacao = TnTipoCotacao(gravado);
}

QString TnCalculoInadimplencia::DescricaoCotacao() const { return Periodos[tipoCotacao].Nome; }

double TnCalculoInadimplencia::CalcularMulta(TDateTime dataVcto, double valorDevido, int64_t codigoEscrit) const
{
    // A flat share, whatever the delay: 2 per cent of 1000 is 20 after one day or after a hundred.
    return Vencido(dataVcto) ? RoundValor(valorDevido * TaxaDoEscritorio("TAXAMULTAPADRAO", codigoEscrit) / 100) : 0;
}

double TnCalculoInadimplencia::CalcularJuro(TDateTime dataVcto, double valorDevido, int64_t codigoEscrit) const
{
    if (!Vencido(dataVcto))
        return 0;
    // An index replaces the office's rate altogether, so the office plays no part here.
    if (porIndice)
        return RoundValor(valorDevido * VariacaoDoIndice(dataVcto.Data()) / 100);
    const double taxa = TaxaDoEscritorio("TAXAJUROPADRAO", codigoEscrit);
    return RoundValor(zIriUtils::JurosPorDia(taxa, valorDevido, zIriUtils::DiasDeAtraso(dataVcto, dataBase)));
}

double TnCalculoInadimplencia::Cotacao(TDateTime data) const
{
    return PegarValorCampo("FPRCOTACAO", "VALORCOTACAO", "CODIGOMOEDA = :MOEDA and DATACOTACAO = :DATA", {codigoMoeda, data}).AsFloat();
}

double TnCalculoInadimplencia::VariacaoDoIndice(TDateTime vencimento) const
{
    const TDateTime primeiroDia = vencimento + 1;
    if (tipoCotacao == coNenhuma)
        throw Exception(QString("A moeda %1 não existe, ou não tem um tipo de cotação válido.").arg(codigoMoeda));
    // A daily index simply adds its quotations, both ends included: due on the 10th with base on
    // the 12th, those of the 11th and 12th count.
    if (tipoCotacao == coDiaria)
        return PegarValorCampo("FPRCOTACAO", "sum(VALORCOTACAO)", "CODIGOMOEDA = :MOEDA and DATACOTACAO between :DE and :ATE",
                               {codigoMoeda, primeiroDia, dataBase})
            .AsFloat();

    const int diasDoPeriodo = Periodos[tipoCotacao].Dias;
    // A single quotation covers the whole delay. The month test catches a due date on the last day
    // of a period: from 31 March to 10 April the next period has already begun, but April's
    // quotation alone applies. Going by periods would round 0.6667 to 0.67 too early and give 6.70
    // on 1000, not 6.67.
    if (MesmoMes(primeiroDia, dataBase) || RetornaProximaDataCotacao(tipoCotacao, vencimento) > dataBase) {
        // On the day after a long period, it counts as a whole one and a day: never less than the day before.
        const int dias = std::min(DaysBetween(dataBase, vencimento), diasDoPeriodo + 1);
        // Uses the quotation of the day after the due date. With quotation 1, ten days give 1 / 30
        // * 10 = 0.3333; four decimals keep 3.33 on 1000, where two would give 3.30.
        return RoundValor(Cotacao(RetornaDataValidaCotacao(tipoCotacao, primeiroDia)) / diasDoPeriodo * dias, 4);
    }
    return VariacaoDePeriodos(vencimento, diasDoPeriodo);
}

/// The rest of the first period, the whole ones, and the days of the last one.
double TnCalculoInadimplencia::VariacaoDePeriodos(TDateTime vencimento, int diasDoPeriodo) const
{
    const auto proximo = [this](TDateTime data) { return RetornaProximaDataCotacao(tipoCotacao, data); };
    TDateTime periodo = proximo(vencimento);
    double variacao = 0;
    // If the due date is the last day of its period, nothing of that period is left to count.
    if (vencimento + 1 != periodo) {
        const TDateTime primeiro = RetornaDataValidaCotacao(tipoCotacao, vencimento);
        // Rounded by itself before it is added: one day at quotation 1 is 0.03.
        variacao = RoundValor(Cotacao(primeiro) / diasDoPeriodo * std::min(DaysBetween(vencimento, periodo - 1), diasDoPeriodo));
    }
    // Adds a period whole once the next one has begun by the base date. It stops at the period
    // that contains the base date. A month without a quotation adds 0.
    for (; proximo(periodo) <= dataBase; periodo = proximo(periodo))
        variacao += Cotacao(periodo);
    // The added 1 counts the base date itself, so 15 March is 15 days. The limit makes a month of
    // 31 days count as 30.
    return RoundValor(Cotacao(periodo) / diasDoPeriodo * std::min(DaysBetween(dataBase, periodo) + 1, diasDoPeriodo) + variacao);
}

}
