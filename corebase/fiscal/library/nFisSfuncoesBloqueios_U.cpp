/*
 * Tells whether dates fall in periods that are assessed, blocked, active or selected. The first
 * three answers come from queries on PERIODOAPURADOFIS, PERIODOBLOQAPURACAO and ESTAB; the last
 * compares a date with the two DataLctoFis parameters of the current selection. Shorter overloads
 * pass through to fuller ones, and VerificarPeriodoSelecionado builds on the text of
 * ForaDoPeriodoSelecionado.
 */
#include "nFisSfuncoesBloqueios_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPassarAoMes.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFisSfuncoes_U {

bool ExisteApuracaoPeriodo(int64_t empresa, int64_t tipoImposto, TDateTime data)
{
    // CODIGOESTAB is not in the condition, so an assessment of one establishment counts for the
    // whole company.
    return PegarTemRegistro("PERIODOAPURADOFIS",
                            "CODIGOEMPRESA = :EMPRESA and TIPOIMPOSTO = :TIPO and coalesce(DATAFINAL, DATAINICIAL) >= :DATA",
                            {empresa, tipoImposto, data.Data()});
}

bool ExisteApuracaoPeriodo(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime data)
{
    // The far end date makes DATAINICIAL <= :FIM hold for ordinary dates, which leaves only the
    // test on the period's end.
    return ExisteApuracaoPeriodo(empresa, estab, tipoImposto, data, EncodeDate(9999, 12, 31));
}

bool ExisteApuracaoPeriodo(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime dataInicial, TDateTime dataFinal)
{
    // Two periods overlap when each begins no later than the other ends: a row of 1 to 31 March
    // meets a request for 31 March to 5 April. A row without DATAFINAL counts as the single day
    // DATAINICIAL.
    return PegarTemRegistro(
        "PERIODOAPURADOFIS",
        "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and TIPOIMPOSTO = :TIPO and coalesce(DATAFINAL, DATAINICIAL) >= :INICIO "
        "and DATAINICIAL <= :FIM",
        {empresa, estab, tipoImposto, dataInicial.Data(), dataFinal.Data()});
}

bool EhPeriodoBloqueado(int64_t empresa, int64_t estab, int64_t tipoRotina, TDateTime dataInicial, TDateTime dataFinal)
{
    QString mensagem;
    return EhPeriodoBloqueado(empresa, estab, tipoRotina, dataInicial, dataFinal, mensagem);
}

bool EhPeriodoBloqueado(int64_t empresa, int64_t estab, int64_t tipoRotina, TDateTime dataInicial, TDateTime dataFinal, QString &mensagem)
{
    // Cleared first, so that a false result leaves no text from an earlier call.
    mensagem.clear();
    // With a block from the 10th to the 20th, 15 to 25 matches by its start, 5 to 12 by its end,
    // and 5 to 25 because it encloses the block. The order makes the earliest block the one that
    // the message quotes.
    const auto bloqueio = ExecutarSQL(
        "select P.DATAINICIAL, P.DATAFINAL from PERIODOBLOQAPURACAO P where P.CODIGOEMPRESA = :pCodigoEmpresa and P.CODIGOESTAB = "
        ":pCodigoEstab and P.TIPOROTINA = :pTipoRotina and ((:pDataInicial between P.DATAINICIAL and P.DATAFINAL) or (:pDataFinal between "
        "P.DATAINICIAL and P.DATAFINAL) or (:pDataInicial < P.DATAINICIAL and :pDataFinal > P.DATAFINAL)) order by P.DATAINICIAL",
        {empresa, tipoRotina == 100 || tipoRotina == 103 ? 1 : estab, tipoRotina, dataInicial.Data(), dataFinal.Data()});
    if (bloqueio->IsEmpty())
        return false;
    mensagem = Format("%s Bloqueada no Período de %s á %s. Verifique com o Administrador do Sistema...",
                      {tipoRotina == RotinaContabilizacao ? "Contabilização" : "Apuração", bloqueio->Fields(0).AsString(),
                       bloqueio->Fields(1).AsString()});
    return true;
}

bool ChecarAtividadeEmpresa(TDateTime dataInicial, TDateTime dataFinal, int64_t empresa, int64_t estab)
{
    return PegarTemRegistro("ESTAB",
                            "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAENCERATIV >= :INICIO and DATAINICIOATIV <= :FIM",
                            {empresa, estab, dataInicial.Data(), dataFinal.Data()});
}

std::unique_ptr<TnClientDataSet> GetDataIniFimAtividade(int64_t empresa, int64_t estab)
{
    return ExecutarSQLReadOnly(
        "select CODIGOEMPRESA, DATAINICIOATIV, DATAENCERATIV from ESTAB where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
        {empresa, estab});
}

QString ForaDoPeriodoSelecionado(TDateTime data)
{
    // Without a connection or a selected start there is no period to compare with, so the date
    // passes.
    if (!nDMConexao.Conectada() || !Selecao().Tem("DataLctoFis_MAIORIGUAL"))
        return {};
    const TDateTime de = Selecao().Param("DataLctoFis_MAIORIGUAL").AsDateTime(),
                    ate = Selecao().Param("DataLctoFis_MENORIGUAL").AsDateTime();
    if (data.Data() >= de.Data() && data.Data() <= ate)
        return {};
    return Format("A data do lançamento está fora do período selecionado, para selecionar novo período pressione F8!\r\n"
                  "O mesmo compreende de %s a %s.",
                  {FormatDateTime("dd/mm/yyyy", de), FormatDateTime("dd/mm/yyyy", ate)});
}

// The parameter names must stay the same as those that ForaDoPeriodoSelecionado reads.
bool PassarAoMes(TDateTime data) { return ::PassarAoMes(data, "DataLctoFis_MAIORIGUAL", "DataLctoFis_MENORIGUAL"); }

bool VerificarPeriodoSelecionado(TDateTime data)
{
    // The text decides both the warning and the result, so the two can't disagree.
    const QString fora = ForaDoPeriodoSelecionado(data);
    if (!fora.isEmpty())
        nMessageDlg(fora, mtWarning);
    return fora.isEmpty();
}

}
