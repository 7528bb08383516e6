#include "realtymenuDMFERIADO_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace realtymenuDMFERIADO_U {

void TnMobDMFERIADO::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.CriarToolButton(
            "Criar Feriados", "Criar Feriados", "F6", [this] { CriarFeriadosClick(); }, "calendario")
        .SetEnabled(ActionFormLigada(nActFInserir));
}

void TnMobDMFERIADO::CriarFeriadosClick()
{
    QString resposta;
    if (!nInputQuery("Ano", "Informe o Ano", resposta))
        return;
    const QString digitos = LimparStrToInteger(resposta);
    if (digitos.toDouble() < 1900)
        throw Exception("Somente datas acima de 1900");
    if (digitos.size() != 4)
        throw Exception("Data invalida");
    if (nMessageDlg(QString("Deseja incluir os feriados para o ano de %1?").arg(digitos), mtConfirmation, {"Sim", "Não"}) == 0)
        CriarFeriados(digitos.toInt());
}

TnMobDMFERIADO::TnFeriados TnMobDMFERIADO::CarregarFeriadosFixos(int ano)
{
    return {
        {EncodeDate(ano, 1, 1), "Ano Novo"},
        {EncodeDate(ano, 4, 21), "Tiradentes"},
        {EncodeDate(ano, 5, 1), "Dia do Trabalho"},
        {EncodeDate(ano, 9, 7), "Independência do Brasil"},
        {EncodeDate(ano, 10, 12), "Nossa Senhora Aparecida"},
        {EncodeDate(ano, 11, 2), "Finados"},
        {EncodeDate(ano, 11, 15), "Proclamação da República"},
        {EncodeDate(ano, 12, 25), "Natal"},
    };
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

void TnMobDMFERIADO::CarregarFeriadosAnoAnterior(TnFeriados &feriados, int ano)
{
    const TnFeriados nacionais = Nacionais(ano - 1);
    for (const TnFeriado &anterior : AbrirFeriadosAno(ano - 1)) {
        const TDateTime data = IncMonth(anterior.Data, 12);
        const auto homonimo = [&](const TnFeriado &nacional) { return !nacional.Nome.compare(anterior.Nome, Qt::CaseInsensitive); };
        if (const auto mesmoDia = std::ranges::find(feriados, data, &TnFeriado::Data); mesmoDia != feriados.end())
            mesmoDia->Nome = anterior.Nome;
        else if (std::ranges::none_of(nacionais, homonimo)) // a movable one has its new date already
            feriados.push_back({data, anterior.Nome});
    }
}

TnMobDMFERIADO::TnFeriados TnMobDMFERIADO::AbrirFeriadosAno(int ano)
{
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
    std::erase_if(feriados, [&](const TnFeriado &feriado) { return std::ranges::count(gravados, feriado) > 0; });
    QString recusados;
    for (const TnFeriado &feriado : feriados) {
        try {
            InsertRegistro("FERIADO", "DATAFERIADO, NOMEFERIADO", {feriado.Data, feriado.Nome});
        } catch (const Exception &) {
            recusados += QString("\rData: %1 - %2").arg(FormatDateTime("dd/mm/yyyy", feriado.Data), feriado.Nome);
        }
    }
    if (!recusados.isEmpty())
        nMessageDlg("Houve problemas ao inserir os feriados, verifique o(s) seguinte(s): " + recusados, mtWarning, {"OK"});
    if (!feriados.empty())
        AtualizarDM("TnMobDMFERIADO");
}

N_CLASSE(TnMobDMFERIADO);

}
