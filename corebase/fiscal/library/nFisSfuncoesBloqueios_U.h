#pragma once
#include "nDateTime.h"
#include <memory>

class TnClientDataSet;

// Whether a period is still open. The caller decides what to do about one that isn't.
namespace nFisSfuncoes_U {

// Whether the tax was assessed for a period that has the date or comes after it …
bool ExisteApuracaoPeriodo(int64_t empresa, int64_t tipoImposto, TDateTime data);
bool ExisteApuracaoPeriodo(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime data);
/// … or that has any of these days.
bool ExisteApuracaoPeriodo(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime dataInicial, TDateTime dataFinal);

/// The routine that posts fiscal records; the other kinds are assessments.
inline constexpr int RotinaContabilizacao = 104;
/// Whether the administrator has blocked any day of the period for the routine. For routines 100 and 103 the blocks of
/// establishment 1 hold for all.
bool EhPeriodoBloqueado(int64_t empresa, int64_t estab, int64_t tipoRotina, TDateTime dataInicial, TDateTime dataFinal);
bool EhPeriodoBloqueado(int64_t empresa, int64_t estab, int64_t tipoRotina, TDateTime dataInicial, TDateTime dataFinal, QString &mensagem);

/// Whether the establishment was active on any of these days.
bool ChecarAtividadeEmpresa(TDateTime dataInicial, TDateTime dataFinal, int64_t empresa, int64_t estab);
/// CODIGOEMPRESA, DATAINICIOATIV, DATAENCERATIV
std::unique_ptr<TnClientDataSet> GetDataIniFimAtividade(int64_t empresa, int64_t estab);

/// What is wrong with a date outside the period that the person has chosen; else empty.
QString ForaDoPeriodoSelecionado(TDateTime data);
/// Offers the date's month as the new period. False when the person stays in the old one.
bool PassarAoMes(TDateTime data);
/// Whether the date lies in that period; warns when it doesn't.
bool VerificarPeriodoSelecionado(TDateTime data);

}
