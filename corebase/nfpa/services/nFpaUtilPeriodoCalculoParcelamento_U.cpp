/*
 * Validates the split of one period's pay on datasets that belong to the caller.
 * ConfigurarParcelamento has to come first, as it stores the key and the datasets that the checks
 * read. PrimeiraFalha then runs the checks in a fixed order and returns the first message, working
 * on lists of dates that Datas extracts. Instalments and events are matched by payment date within
 * the same company and period.
 */
#include "nFpaUtilPeriodoCalculoParcelamento_U.h"
#include "nDateUtil.h"
#include "nUtilDB.h"

namespace nFpaUtilPeriodoCalculoParcelamento_U {

void TnFpaUtilPeriodoCalculoParcelamento::ConfigurarParcelamento(int64_t empresa, int64_t periodo, TnClientDataSet *parcelas,
                                                                 TnClientDataSet *eventos, TnClientDataSet *eventosDeFuncionarios)
{
    CodigoEmpresa = empresa;
    PeriodoCalculo = periodo;
    curParc = parcelas;
    curEvento = eventos;
    curFuncEvento = eventosDeFuncionarios;
    // Comes last, so that observers find the new plan already in place.
    DoAfterPost();
}

std::vector<TDateTime> TnFpaUtilPeriodoCalculoParcelamento::Datas(TnClientDataSet &linhas, std::optional<int> gerarSaldo) const
{
    // Without moving: a form shows these rows.
    std::vector<TDateTime> datas;
    linhas.EmTodas([&] {
        if (linhas["CODIGOEMPRESA"].AsInteger() == CodigoEmpresa && linhas["CODIGOPERCALCULO"].AsInteger() == PeriodoCalculo
            && (!gerarSaldo || linhas["GERARSALDO"].AsInteger() == *gerarSaldo))
            datas.push_back(linhas["DATAPGTO"].AsDateTime());
    });
    return datas;
}

QString TnFpaUtilPeriodoCalculoParcelamento::PrimeiraFalha() const
{
    // EstaConfigurado is asked first because it rules out null datasets.
    if (!EstaConfigurado() || curParc->IsEmpty())
        return "É necessário informar as parcelas.";
    if (curParc->RecordCount() == 1)
        return "É necessário informar mais de uma parcela.";
    const std::vector<TDateTime> todas = Datas(*curParc), deSaldo = Datas(*curParc, 1);
    if (std::ranges::any_of(todas, [&](TDateTime data) { return StartOfTheMonth(data) != StartOfTheMonth(todas.front()); }))
        return "É necessário informar todas as parcelas no mesmo mês.";
    if (deSaldo.empty())
        return "É necessário informar qual parcela vai gerar o saldo.";
    if (deSaldo.size() > 1)
        return "É necessário informar somente uma parcela para gerar o saldo.";
    const auto tem = [&](TnClientDataSet *eventos, TDateTime data) { return std::ranges::count(Datas(*eventos), data) > 0; };
    // The two checks before leave exactly one date in deSaldo, so front() is valid and is the only
    // balance to look at.
    if (tem(curEvento, deSaldo.front()) || tem(curFuncEvento, deSaldo.front()))
        return "A parcela de saldo não pode ter evento configurado.";
    // Only curEvento counts here: an event that an instalment has in curFuncEvento alone doesn't
    // cover it.
    if (!std::ranges::all_of(Datas(*curParc, 0), [&](TDateTime data) { return tem(curEvento, data); }))
        return "É necessário informar os eventos das parcelas que não vão gerar o saldo.";
    return {};
}

bool TnFpaUtilPeriodoCalculoParcelamento::VerificarUsoParcelamentoPeriodoCalculo() const
{
    // Looks in the database, so it needs the company and period but none of the datasets.
    return PegarTemRegistro("FUNCPERCALCULOPGTO", "CODIGOEMPRESA = ? and CODIGOPERCALCULO = ?", {CodigoEmpresa, PeriodoCalculo});
}

}
