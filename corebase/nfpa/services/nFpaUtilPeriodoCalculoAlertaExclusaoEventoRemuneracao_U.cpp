/*
 * Finds the S-1200, S-1210 and S-1299 events that concern a month's pay and makes the user confirm
 * its deletion. ExecutarVerificacao hands a non-empty list to the question and leaves the answer
 * in AbortadoPeloUsuario, which the caller reads afterwards.
 */
#include "nFpaUtilPeriodoCalculoAlertaExclusaoEventoRemuneracao_U.h"
#include "nCalcAutoFolha.h"
#include "nDialogos.h"
#include "nFpaCodigos.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFpaCodigos;

namespace nFpaUtilPeriodoCalculoAlertaExclusaoEventoRemuneracao_U {

using TnAlerta = TnFpaUtilPeriodoCalculoAlertaExclusaoEventoRemuneracao;

void TnAlerta::ExecutarVerificacao()
{
    // A reused object must not keep the answer of an earlier check; without a question the
    // deletion goes on.
    AbortadoPeloUsuario = false;
    if (const QStringList eventos = CarregarCursorTransacoes(); !eventos.isEmpty() && !EhCalcAutoFolha())
        QuestionarUsuario(eventos);
}

QStringList TnAlerta::CarregarCursorTransacoes() const
{
    const auto noMes = [](const char *dados, const char *condicao = "") {
        return QString("exists (select 1 from %1 D where D.CODIGOEMPRESA = T.CODIGOEMPRESA "
                       "and D.CODIGOESOCIALTRANSACAO = T.CODIGOESOCIALTRANSACAO and D.COMPET = :COMPET%2)")
            .arg(dados, condicao);
    };
    // The three values follow the order in which the names first appear, so COMPET is given once
    // although each subquery uses it. INDAPURACAO narrows S-1200 alone, where a null one fits both
    // kinds of pay.
    const auto linhas =
        ExecutarSQL("select distinct T.EVENTO from ESOCIALTRANSACAO T where T.CODIGOEMPRESA = :CODIGOEMPRESA "
                    "and T.EVENTO in ('S-1200', 'S-1210', 'S-1299') and (T.STATUS in "
                        + NaoEnviadas() + " or T.STATUS in " + Processadas() + ") and ("
                        + noMes("ESOCIALDADOSS1200", " and (D.INDAPURACAO is null or D.INDAPURACAO = :INDAPURACAO)") + " or "
                        + noMes("ESOCIALDADOSS1210") + " or " + noMes("ESOCIALDADOSS1299") + ") order by 1",
                    {CodigoEmpresa, CompetenciaExclusao, CodigoTipoCalculo == tcaDecimoIntegral ? tnipaAnual3 : tnipaMensal});
    QStringList eventos;
    linhas->ForEach([&] { eventos << linhas->Fields(0).AsString(); });
    return eventos;
}

void TnAlerta::QuestionarUsuario(QStringList eventos)
{
    // Needs a non-empty list. The last name is split off so that it follows " e ", as in "S-1210 e
    // S-1299".
    const QString ultimo = eventos.takeLast();
    const QString pergunta = Format(
        "ATENÇÃO! Deseja continuar com a exclusão?\r\nO(s) Evento(s) %s do e-Social já foram agendados e ou processados, será gerado "
        "automaticamente os eventos de Exclusão e o evento de Reabertura S-1298, sendo necessário proceder com o fechamento do "
        "período novamente.",
        {TemDados({}, eventos.join(", "), " e ") + ultimo});
    // Any result but 0, the position of "Sim", counts as a refusal.
    AbortadoPeloUsuario = nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não"}, 1) != 0;
}

}
