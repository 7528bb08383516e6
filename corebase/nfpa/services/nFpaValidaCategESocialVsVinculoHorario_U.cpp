/*
 * Decides which timetable an employment contract reports and rejects schedules that don't suit
 * intermittent work. Both entry points first store their arguments in pedido, from which the
 * getters build their queries, so a getter called on its own answers for the last request. The
 * category comes from the contract's type and the number of timetables from the schedule.
 */
#include "nFpaValidaCategESocialVsVinculoHorario_U.h"
#include "nFpaCodigos.h"
#include "nUtilDB.h"

using nFpaCodigos::cesIntermitente;

namespace nFpaValidaCategESocialVsVinculoHorario_U {

using TnValida = TnValidaCategESocialVsVinculoHorario;

// Shared by both queries, so that they agree on what a working timetable is. Rows of another
// TIPOHORARIO neither count as a second timetable nor get reported.
static const QString HorariosDeTrabalho = "ESCALADETALHE D join HORARIO H on H.CODIGOHORARIO = D.CODIGOHORARIO and H.TIPOHORARIO = 1";

void TnValida::ExecutarValidarCategESocialVsHorario(int64_t empresa, int64_t contrato, int tipoJornada, int64_t escala)
{
    // Replaces the whole request; date and Matriz fall back to their defaults, as this check uses
    // neither.
    pedido = {empresa, contrato, escala, tipoJornada};
    if (GetCategoriaESocial() == cesIntermitente && !GetDemaisTiposJornada() && GetHorariosDistintos())
        throw Exception("Para Contrato de Intermitente, deve existir apenas um horário vinculado a escala.\r\n"
                        "Selecione uma escala de acordo com a regra ou utilize o tipo de Jornada 9.");
}

QString TnValida::ObterCodigoHorario(const QString &matriz, int64_t empresa, int64_t contrato, int tipoJornada, int64_t escala,
                                     TDateTime dataInicial)
{
    pedido = {empresa, contrato, escala, tipoJornada, dataInicial, matriz};
    // Type 9 makes no difference here: several timetables give an empty code for an intermittent
    // worker whatever the type.
    return GetCategoriaESocial() == cesIntermitente && GetHorariosDistintos() ? QString() : ObterCodigoHorarioContrato();
}

int TnValida::GetCategoriaESocial() const
{
    return int(PegarValorCampo("FUNCCONTRATO F join TIPOCONTRATO T on T.CODIGOTIPOCONTR = F.CODIGOTIPOCONTR", "T.CATEGESOCIAL",
                               "F.CODIGOEMPRESA = ? and F.CODIGOFUNCCONTR = ?", {pedido.Empresa, pedido.Contrato})
                   .AsInteger());
}

bool TnValida::GetHorariosDistintos() const
{
    // Counts distinct codes, because a schedule repeats a timetable on several days.
    return PegarValorCampo(HorariosDeTrabalho, "count(distinct D.CODIGOHORARIO)", "D.CODIGOESCALA = ?", {pedido.Escala}).AsInteger() > 1;
}

QString TnValida::ObterCodigoHorarioContrato() const
{
    const auto horarios =
        ExecutarSQL("select distinct H.CODIGOHORARIO, HE.CODIGOHORARIORELAT from " + HorariosDeTrabalho
                        + " join FUNCESCALA F on F.CODIGOESCALA = D.CODIGOESCALA"
                          " left join HORARIOEMPRESA HE on HE.CODIGOEMPRESA = F.CODIGOEMPRESA and HE.CODIGOHORARIO = H.CODIGOHORARIO"
                          " where F.CODIGOEMPRESA = ? and F.CODIGOFUNCCONTR = ? and F.DATAINICIAL = ? order by 1",
                    {pedido.Empresa, pedido.Contrato, pedido.DataInicial});
    // The left join leaves this empty when the company has no code of its own, and the general
    // code is used instead. With several timetables the lowest CODIGOHORARIO wins, since only the
    // first row is read.
    const QString proprio = (*horarios)["CODIGOHORARIORELAT"].AsString();
    return pedido.Matriz == "1" || proprio.isEmpty() ? (*horarios)["CODIGOHORARIO"].AsString() : proprio;
}

}
