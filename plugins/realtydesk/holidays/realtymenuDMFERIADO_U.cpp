/*
 * Fills a year with holidays. CriarFeriadosClick asks for the year and has it confirmed;
 * CriarFeriados starts from the national days, lets the two years before add or rename some,
 * leaves out what is already stored and inserts the rest. The hard part is to tell which of last
 * year's days move with Easter and which keep their date; distances from Carnival, the first entry
 * of PegaFeriados, carry a moving day from one year to another.
 */
#include "realtymenuDMFERIADO_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPeriodoDigitado.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QRegularExpression>

namespace realtymenuDMFERIADO_U {

void TnMobDMFERIADO::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    // In January "25/12" is the new year's; in December next year's are entered.
    TnPeriodoDigitado::Usar(Campo("DATAFERIADO"), [] {
        return TnPeriodoDigitado::TnPeriodo{.DiaEMes = MonthOf(Date()) == 12 ? Date() : EncodeDate(YearOf(Date()), 1, 1)};
    });
    // Follows the insert action: where the form can't insert, the button is off too.
    form.CriarToolButton(
            "Criar Feriados", "Criar Feriados", "F6", [this] { CriarFeriadosClick(); }, "calendario")
        .SetEnabled(ActionFormLigada(nActFInserir));
}

void TnMobDMFERIADO::CriarFeriadosClick()
{
    QString resposta;
    if (!nInputQuery("Ano", "Informe o Ano", resposta))
        return;
    // Keeps only the digits, so "2.025" becomes 2025 and "x" becomes empty, which counts as 0
    // below.
    const QString digitos = LimparStrToInteger(resposta);
    // Compared as a double, since toInt gives 0 on overflow and a very long number would get the
    // wrong message. 19999 passes here and fails on its length.
    if (digitos.toDouble() < 1900)
        throw Exception("Somente datas acima de 1900");
    if (digitos.size() != 4)
        throw Exception("Data invalida");
    // 0 is the index of "Sim".
    if (nMessageDlg(QString("Deseja incluir os feriados para o ano de %1?").arg(digitos), mtConfirmation, {"Sim", "Não"}) == 0)
        CriarFeriados(digitos.toInt());
}

TnMobDMFERIADO::TnFeriados TnMobDMFERIADO::CarregarFeriadosFixos(int ano)
{
    const auto fixos = TCalendario::FeriadosFixos(ano);
    return {fixos.begin(), fixos.end()};
}

void TnMobDMFERIADO::CarregarFeriadosMoveis(TnFeriados &feriados, int ano)
{
    std::ranges::copy(TCalendario::PegaFeriados(ano), std::back_inserter(feriados));
}

TnMobDMFERIADO::TnFeriados TnMobDMFERIADO::Nacionais(int ano)
{
    TnFeriados feriados = CarregarFeriadosFixos(ano);
    CarregarFeriadosMoveis(feriados, ano);
    return feriados;
}

/// Days move with Easter if their name says so, or if they fell on such a day, whatever they are called. But a day of the place
/// that only met one by chance was there the year before as well; without that year, only the name tells.
void TnMobDMFERIADO::CarregarFeriadosAnoAnterior(TnFeriados &feriados, int ano)
{
    static const QRegularExpression deNome("carnaval|cinzas|feira santa|paix[ãa]o|aleluia|p[áa]scoa|corpus christi",
                                           QRegularExpression::CaseInsensitiveOption);
    // Last year's national days serve to recognise names; the rows of two years ago tell whether a
    // day already had its date then.
    const TnFeriados nacionais = Nacionais(ano - 1), antes = AbrirFeriadosAno(ano - 2);
    const auto moveis = TCalendario::PegaFeriados(ano - 1), novos = TCalendario::PegaFeriados(ano);
    TnFeriados anteriores = AbrirFeriadosAno(ano - 1);
    // A day has one row: one that moved onto a day of the place had none last year.
    const TDateTime carnaval = TCalendario::PegaFeriados(ano - 2)[0].Data;
    // Restores moving days that had no row last year because a local day held their date. Carnival
    // Monday on 20/02/2023, a day before Carnival, belongs on 12/02/2024; if a local day stood
    // there, Monday is added in memory and can move on to 03/03/2025.
    for (const TnFeriado &antigo : antes) {
        const TDateTime data = moveis[0].Data + (antigo.Data - carnaval);
        const bool ocupado = std::ranges::any_of(anteriores, [&](const TnFeriado &f) {
            return f.Data == data && !f.Nome.contains(deNome) && !std::ranges::count(moveis, data, &TnFeriado::Data);
        });
        if (ocupado && antigo.Nome.contains(deNome) && std::abs(antigo.Data - carnaval) <= 3)
            anteriores.push_back({data, antigo.Nome});
    }
    for (const TnFeriado &anterior : anteriores) {
        const bool peloNome = anterior.Nome.contains(deNome);
        // A telling name may be up to 3 days off a moving holiday, which takes in Carnival Monday
        // and Ash Wednesday; other names have to hit the day exactly.
        const bool perto =
            std::ranges::any_of(moveis, [&](const TnFeriado &movel) { return std::abs(anterior.Data - movel.Data) <= (peloNome ? 3 : 0); });
        if (peloNome && !perto)
            continue; // left on the date of an earlier year
        // A day without a telling name moves only if the rows of two years ago exist and lack it
        // on the same date. If they are empty, nothing can be concluded and it stays.
        const bool move =
            perto && (peloNome || (!antes.empty() && !std::ranges::count(antes, TnFeriado{IncMonth(anterior.Data, -12), anterior.Nome})));
        // Ash Wednesday on 14/02/2024 is one day after Carnival and so goes to 05/03/2025. A day
        // that stays moves by twelve months, and 29/02 becomes 28/02.
        const TDateTime data = move ? novos[0].Data + (anterior.Data - moveis[0].Data) : IncMonth(anterior.Data, 12);
        const auto homonimo = [&](const TnFeriado &nacional) { return !nacional.Nome.compare(anterior.Nome, Qt::CaseInsensitive); };
        if (const auto mesmoDia = std::ranges::find(feriados, data, &TnFeriado::Data); mesmoDia != feriados.end()) {
            // The office's own name replaces the national one. A moved day that lands on something
            // other than a moving holiday, such as a fixed one, gives way and is dropped.
            if (!move || std::ranges::count(novos, *mesmoDia) > 0)
                mesmoDia->Nome = anterior.Nome;
        } else if (move || std::ranges::none_of(nacionais, homonimo))
            feriados.push_back({data, anterior.Nome});
    }
}

TnMobDMFERIADO::TnFeriados TnMobDMFERIADO::AbrirFeriadosAno(int ano)
{
    // Sorted by date and then name, so that the outcome doesn't depend on the order of storage
    // when two days compete for a date.
    const auto linhas = ExecutarSQL("select DATAFERIADO, NOMEFERIADO from FERIADO where DATAFERIADO between :DE and :ATE order by 1, 2",
                                    {EncodeDate(ano, 1, 1), EncodeDate(ano, 12, 31)});
    TnFeriados feriados;
    linhas->ForEach([&] { feriados.push_back({linhas->Fields(0).AsDateTime(), linhas->Fields(1).AsString()}); });
    return feriados;
}

void TnMobDMFERIADO::CriarFeriados(int ano)
{
    TnFeriados feriados = Nacionais(ano);
    CarregarFeriadosAnoAnterior(feriados, ano);
    const TnFeriados gravados = AbrirFeriadosAno(ano);
    // Compares date and name, so a second run adds nothing. The same date under another name stays
    // in and goes on to the insert.
    std::erase_if(feriados, [&](const TnFeriado &feriado) { return std::ranges::count(gravados, feriado) > 0; });
    QString recusados;
    for (const TnFeriado &feriado : feriados) {
        // Caught for each row, so one refused date doesn't keep the others out.
        try {
            InsertRegistro("FERIADO", "DATAFERIADO, NOMEFERIADO", {feriado.Data, feriado.Nome});
        } catch (const Exception &) {
            recusados += QString("\rData: %1 - %2").arg(FormatDateTime("dd/mm/yyyy", feriado.Data), feriado.Nome);
        }
    }
    if (!recusados.isEmpty())
        nMessageDlg("Houve problemas ao inserir os feriados, verifique o(s) seguinte(s): " + recusados, mtWarning, {"OK"});
    // The rows went straight into the table, so open holiday modules have to be told to reload.
    if (!feriados.empty())
        AtualizarDM("TnMobDMFERIADO");
}

N_CLASSE(TnMobDMFERIADO);

}
