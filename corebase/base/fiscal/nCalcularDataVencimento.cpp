/*
 * Works out dates for taxes: when a quota is due, and where an assessment period ends. Due dates
 * are read from the IMPOSTOVENCIMENTO calendar, while period ends are computed from the kind of
 * period stored in IMPOSTO.
 */
#include "nCalcularDataVencimento.h"
#include "nDateUtil.h"
#include "nUtilDB.h"

namespace {

constexpr char DoImposto[] = "CODIGOIMPOSTO = :IMPOSTO and VARIACAOIMPOSTO = :VARIACAO";
enum TnPeriodoApuracao { Diario = 1, Semanal, Decendial, Quinzenal, Mensal, Trimestral, Anual, IRRFDezembro = 11 };

}

TDateTime CalcularDataVencimento(int64_t, int64_t imposto, int64_t variacao, TDateTime referencia, bool, int quota)
{
    // The quota becomes part of a column name, VENCIMENTOQUOTA1 to VENCIMENTOQUOTA3, so any other
    // number must stop here.
    if (quota < 1 || quota > 3)
        return {};
    return PegarValorCampo("IMPOSTOVENCIMENTO", QString("VENCIMENTOQUOTA%1").arg(quota),
                           QString(DoImposto) + " and :DATA between PERIODOAPURACAOINICIAL and PERIODOAPURACAOFINAL",
                           {imposto, variacao, referencia.Data()})
        .AsDateTime();
}

TDateTime VerificarVencimentoImposto(TDateTime vencimento, TDateTime referencia, int64_t imposto, int64_t variacao, int64_t tabelaFeriado)
{
    const TDateTime doCalendario = CalcularDataVencimento(tabelaFeriado, imposto, variacao, referencia);
    // An empty date counts as false, so without a calendar entry the date given stands.
    return doCalendario ? doCalendario : vencimento;
}

TDateTime SugerirDataFinalDebito(int64_t imposto, int64_t variacao, TDateTime inicio)
{
    const int ano = YearOf(inicio), mes = MonthOf(inicio), dia = DayOf(inicio);
    const TDateTime fimDoMes = EndOfTheMonth(inicio).Data();
    // Day 10 gives the 10th, day 11 the 20th, and day 21 the end of the month.
    const TDateTime fimDoDecendio = dia > 20 ? fimDoMes : EncodeDate(ano, mes, dia > 10 ? 20 : 10);
    switch (PegarValorCampo("IMPOSTO", "PERIODOAPURACAO", DoImposto, {imposto, variacao}).AsInteger()) {
    case Diario: return inicio.Data();
    case Semanal: return inicio.Data() + (7 - DayOfWeek(inicio)); // from Sunday to Saturday
    case Decendial: return fimDoDecendio;
    case Quinzenal: return dia > 15 ? fimDoMes : EncodeDate(ano, mes, 15);
    case Mensal: return fimDoMes;
    // Integer division rounds up to the last month of the quarter: May gives (5 + 2) / 3 * 3 = 6,
    // so 30 June.
    case Trimestral: return EndOfTheMonth(EncodeDate(ano, (mes + 2) / 3 * 3, 1)).Data();
    case Anual: return EncodeDate(ano, 12, 31);
    case IRRFDezembro: return mes == 12 && (ano == 2006 || ano == 2007) ? fimDoDecendio : fimDoMes;
    default: return {};
    }
}
