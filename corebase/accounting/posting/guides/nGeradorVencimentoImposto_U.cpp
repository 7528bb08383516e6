/*
 * Computes the due dates of a tax for each period between two dates. GerarVencimentoImposto cuts
 * the time into periods, VencimentoDe picks a base date and counts the days from it, and the
 * result is then moved off weekends and holidays and, where wanted, repeated for two more quotas.
 * Holidays depend on a company and an establishment, which come from the tax or from the shared
 * selection; the user may be asked for them.
 */
#include "nGeradorVencimentoImposto_U.h"
#include "nDateUtil.h"
#include "nDiaSemanaEFeriado.h"
#include "nNomesValores.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtilDB.h"

namespace nGeradorVencimentoImposto_U {
namespace {

using Gerador = TGeradorVencimentoImposto;

// The time is cut off, as EndOfTheMonth gives the last moment of the day and the result is
// compared with plain dates.
TDateTime FimDoMes(TDateTime data, int meses = 0) { return EndOfTheMonth(IncMonth(data, meses)).Data(); }

/// Its due date counts from the following period, not from the following month.
bool UsaProximoPeriodo(const TInfoImposto &imposto)
{
    // Compares by number, so an enumerator placed between these two would be included.
    return imposto.PERIODOVENCIMENTO >= pvSemanal && imposto.PERIODOVENCIMENTO <= pvQuinzenal;
}

TnPeriodo PeriodoDe(const TInfoImposto &imposto, TDateTime data)
{
    const TDateTime inicio = Gerador::GerarInicioPeriodo(imposto, data);
    return {inicio, Gerador::GerarFimPeriodo(imposto, inicio)};
}

TDateTime VencimentoDe(const TInfoImposto &imposto, TnPeriodo periodo)
{
    const int tipo = imposto.TIPOVENCIMENTO;
    TnPeriodo proximo = PeriodoDe(imposto, periodo.DataFinal + 1);
    if (tipo == tvSegundoPeriodo)
        proximo = PeriodoDe(imposto, proximo.DataFinal + 1);

    // Example: for March, a monthly tax due in the next period gets 1 April as its base, and with
    // 20 running days it is due on 20 April.
    TDateTime base = tipo == tvInicioPeriodo ? periodo.DataInicial : periodo.DataFinal;
    if (tipo == tvProximoPeriodo && imposto.PERIODOAPURACAODCTF == pvTrimestral)
        base = Gerador::PegarDataInicialUltimoMesTrimestre(base);
    else if (tipo == tvProximoPeriodo || tipo == tvSegundoPeriodo)
        base = UsaProximoPeriodo(imposto) ? proximo.DataInicial : IncMonth(StartOfTheMonth(base), tipo == tvProximoPeriodo ? 1 : 2);
    return Gerador::IncrementarDiasNoVencimento(imposto, base, proximo.DataFinal);
}

}

QString TPeriodoVencimentoHelper::Descricao(int periodo)
{
    constexpr TnNomeValor nomes[] = {{u"Diário", pvDiario},       {u"Semanal", pvSemanal}, {u"Decendial", pvDecendial},
                                     {u"Quinzenal", pvQuinzenal}, {u"Mensal", pvMensal},   {u"Trimestral", pvTrimestral},
                                     {u"Anual", pvAnual},         {u"IRRF", pvIRRF}};
    return NomeDoValor(nomes, periodo);
}

std::vector<TVencimentoImposto> Gerador::GerarVencimentoImposto(const TInfoImposto &imposto)
{
    std::vector<TVencimentoImposto> lista;
    // The first period is widened to its real start: with monthly periods, 15 March gives 1 to 31
    // March. The last one may likewise end after DATAFINAL. Each pass adds an entry, so back() is
    // valid when the loop advances.
    for (TDateTime dia = imposto.DATAINICIAL.Data(); dia <= imposto.DATAFINAL; dia = lista.back().PERIODOAPURACAOFINAL + 1) {
        const TnPeriodo periodo = PeriodoDe(imposto, dia);
        TVencimentoImposto &novo = lista.emplace_back(TVencimentoImposto{
            imposto.CODIGOIMPOSTO, imposto.VARIACAOIMPOSTO, periodo.DataInicial, periodo.DataFinal, VencimentoDe(imposto, periodo)});
        novo.VENCIMENTOQUOTA1 = VerificaFimDeSemanaEFeriados(imposto, novo.VENCIMENTOORIGINAL, novo.MENSAGEMADIC);
        GerarQuotas(imposto, novo);
    }
    return lista;
}

// ---- periods

TDateTime Gerador::GerarInicioPeriodo(const TInfoImposto &imposto, TDateTime data)
{
    switch (imposto.PERIODOVENCIMENTO) {
    case pvSemanal: return data.Data() - (DayOfWeek(data) - 1);
    case pvDecendial:
    // Days 1 to 10 give 1, 11 to 20 give 11, and the rest 21. The limit of 20 keeps day 31 from
    // opening a fourth period.
    case pvIRRF: return StartOfTheMonth(data) + std::min(DayOf(data) - 1, 20) / 10 * 10;
    case pvQuinzenal: return StartOfTheMonth(data) + (DayOf(data) > 15 ? 15 : 0);
    case pvMensal: return StartOfTheMonth(data);
    // May is one month into its quarter and goes back to April.
    case pvTrimestral: return IncMonth(StartOfTheMonth(data), -((MonthOf(data) - 1) % 3));
    case pvAnual: return EncodeDate(YearOf(data), 1, 1);
    default: return data.Data();
    }
}

// Expects a start that GerarInicioPeriodo returned; the tests for day 21 and for days above 15
// rely on it.
TDateTime Gerador::GerarFimPeriodo(const TInfoImposto &imposto, TDateTime inicio)
{
    switch (imposto.PERIODOVENCIMENTO) {
    case pvDiario: return inicio;
    case pvSemanal: return inicio + (7 - DayOfWeek(inicio));
    case pvDecendial:
    case pvIRRF: return DayOf(inicio) == 21 ? FimDoMes(inicio) : inicio + 9;
    case pvQuinzenal: return DayOf(inicio) > 15 ? FimDoMes(inicio) : inicio + 14;
    case pvMensal: return FimDoMes(inicio);
    case pvTrimestral: return FimDoMes(inicio, 2);
    case pvAnual: return EncodeDate(YearOf(inicio), 12, 31);
    default: return inicio + 9;
    }
}

TDateTime Gerador::PegarDataInicialUltimoMesTrimestre(TDateTime data)
{
    // Gives the first day after the quarter: January moves on by 3 months and March by 1, both to
    // 1 April.
    return IncMonth(StartOfTheMonth(data), 3 - (MonthOf(data) - 1) % 3);
}

// ---- days

TDateTime Gerador::IncrementarDiasNoVencimento(const TInfoImposto &imposto, TDateTime base, TDateTime fimProximo)
{
    const int dias = imposto.NUMERODIAS;
    if (dias == 0)
        return base;
    const TDateTime ultimo = UsaProximoPeriodo(imposto) ? fimProximo : FimDoMes(base);
    // The base counts as day 1, so 5 running days from 1 April end on 5 April.
    if (imposto.TIPODIAS != tdUteis)
        return dias == UltimoDia ? ultimo : base + (dias - 1);

    const auto [empresa, estab] = PreencherCodigoEmpresaEstab(imposto);
    const auto diaUtil = [empresa, estab](TDateTime data, int passo) {
        for (;; data += passo)
            if (const TnDiaSemanaEFeriado dia = PegarDiaSemanaEFeriado(empresa, estab, data); !dia.FimDeSemana() && !dia.Feriado)
                return data;
    };
    if (dias == UltimoDia)
        return diaUtil(ultimo, -1);
    // The first working day from the base on is number 1. From Saturday 6 April 2024, without
    // holidays, the third is Wednesday the 10th.
    TDateTime data = diaUtil(base, 1);
    for (int contados = 1; contados < dias; ++contados)
        data = diaUtil(data + 1, 1);
    return data;
}

TDateTime Gerador::IncDataFeriadoParaDiaUtil(int64_t empresa, int64_t estab, TDateTime data)
{
    // Passes over holidays only; a weekend day that is no holiday is returned.
    while (PegarDiaSemanaEFeriado(empresa, estab, data).Feriado)
        data += 1;
    return data;
}

TDateTime Gerador::VerificaFimDeSemanaEFeriados(const TInfoImposto &imposto, TDateTime data, QString &mensagem)
{
    if (imposto.CONTROLEFERIADOS == 0)
        return data;
    const bool adianta = imposto.CONTROLEFERIADOS == 1;
    // With 1 the date moves back, with other values except 0 it moves on. Each day passed over
    // adds its own sentence to the message.
    for (const auto [empresa, estab] = PreencherCodigoEmpresaEstab(imposto);; data += adianta ? -1 : 1) {
        const TnDiaSemanaEFeriado dia = PegarDiaSemanaEFeriado(empresa, estab, data);
        if (!dia.FimDeSemana() && !dia.Feriado)
            return data;
        mensagem += QString(" Vencimento em %1 %2, %3.")
                        .arg(FormatDateTime("dd/mm/yyyy", data), adianta ? "adiantado" : "postergado",
                             dia.FimDeSemana() ? "fim de semana" : "feriado");
    }
}

void Gerador::GerarQuotas(const TInfoImposto &imposto, TVencimentoImposto &vencimento)
{
    if (!imposto.VENCIMENTOEMQUOTAS)
        return;
    const TDateTime original = vencimento.VENCIMENTOORIGINAL;
    const bool ultimoDia = imposto.NUMERODIAS == UltimoDia && !UsaProximoPeriodo(imposto);
    // A due date at the end of a month stays there: 30 April leads to 31 May, not 30 May. Other
    // dates count from the first quota, which must therefore be set and already shifted.
    const auto quota = [&](int meses) {
        // A last day may have been shifted into the next month, which must not go without its quota.
        const TDateTime data = ultimoDia     ? IncrementarDiasNoVencimento(imposto, IncMonth(StartOfTheMonth(original), meses), {})
            : original == FimDoMes(original) ? FimDoMes(original, meses)
                                             : IncMonth(vencimento.VENCIMENTOQUOTA1, meses);
        return VerificaFimDeSemanaEFeriados(imposto, data, vencimento.MENSAGEMADIC);
    };
    vencimento.VENCIMENTOQUOTA2 = quota(1);
    vencimento.VENCIMENTOQUOTA3 = quota(2);
}

// ---- whose holidays

int64_t Gerador::PegarCodigoEmpresaSelecionada(const TInfoImposto &imposto)
{
    if (imposto.CODIGOEMPRESA != 0)
        return imposto.CODIGOEMPRESA;
    if (PegarModuloAtual() == npmnFin)
        return PegarValorCampo("ESCRITORIO", "CODIGOEMPRESA", "CODIGOESCRIT = :ESCRIT", {Selecao().Param("CODIGOESCRIT")}).AsInteger();
    return Selecao().Param("CODIGOEMPRESA").AsInteger();
}

void Gerador::ExibirDMSelecao()
{
    // Where no dialog is installed nothing happens, so the caller has to check the selection
    // again.
    if (Selecao().ShowSelecionar)
        Selecao().ShowSelecionar(PegarModuloAtual() == npmnFin      ? QStringList{"CODIGOESCRIT"}
                                     : Selecao().Tem("CODIGOESTAB") ? QStringList{"CODIGOEMPRESA", "CODIGOESTAB"}
                                                                    : QStringList{"CODIGOEMPRESA"});
}

int64_t Gerador::PegarCodigoEstabComTabelaFeriado(int64_t empresa)
{
    // Without a match min() still returns a row, holding null, which leads to the exception.
    const Variant estab = PegarValorCampo("ESTAB", "min(CODIGOESTAB)", "CODIGOEMPRESA = :EMPRESA and CODIGOTABFERIADO > 0", {empresa});
    if (estab.IsNull())
        throw Exception("TGeradorVencimentoImposto: Nenhum estabelecimento configurado com tabela de feriado, abortado.");
    return estab.AsInteger();
}

std::pair<int64_t, int64_t> Gerador::PreencherCodigoEmpresaEstab(const TInfoImposto &imposto)
{
    const auto escolhido = [](const char *chave) { return Selecao().Param(chave).AsInteger(); };
    if (PegarCodigoEmpresaSelecionada(imposto) == 0 || (Selecao().Tem("CODIGOESTAB") && escolhido("CODIGOESTAB") == 0))
        ExibirDMSelecao();
    // Asked again because the dialog may have changed the selection.
    const int64_t empresa = PegarCodigoEmpresaSelecionada(imposto);
    if (empresa == 0)
        throw Exception("Selecione a empresa cujos feriados valem para os vencimentos.");
    // An establishment that was chosen in another company says nothing of this one.
    const int64_t estab = escolhido("CODIGOEMPRESA") == empresa ? escolhido("CODIGOESTAB") : 0;
    return {empresa, estab != 0 ? estab : PegarCodigoEstabComTabelaFeriado(empresa)};
}

}
