#pragma once
#include "nDateTime.h"

class TnpqPowerParam;

/// Small routines of developments and the budgets of their works.
namespace nIncSFuncoes_U {

/// Raises what the office that is chosen in the program has yet to configure.
void ValidarIncPodeIntegrarFinanceiro();

// Statements for the caller's transaction: first the one that fills, then the one that puts what rounding left over on a single row.
// Where the whole is 0, all parts are 0.

/// The column of EMPREENDIMENTOESTRUTURA by which the development shares its costs out: its useful area where it says so, and once all
/// units that have an area have that one too.
QString ColunaDaAreaDeRateio(int64_t codigoEscrit, int64_t codigoEmpreend);
/// Each unit's share in that area of the units under the classification.
QString GetSqlPopulaCoeficienteMQuadrado(int64_t codigoEscrit, int64_t codigoEmpreend, const QString &classificacao);
QString GetSqlArredondarCoeficienteMQuadrado(int64_t codigoEscrit, int64_t codigoEmpreend);
/// Each line's percentage of its budget. A code of 0, or no date, means all.
QString GetSqlPopulaPercentualOrcadoInsumo(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento);
QString GetSqlArredondarPercentualOrcadoInsumo(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento);

TDateTime DataUltimoOrcamento(int64_t codigoEscrit, int64_t codigoObra);
/// Of a work's first budget, its whole total.
double PegarDiferencaOrcamentoAnterior(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento);

// Each shows a report of a budget and waits until it is closed.
void ExibirCustoOrcadoObraPorArea(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento);
void ExibirCustoObraOrcadoAplicado(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento);
void ExibirCustoOrcadoPorImovel(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento);

// For reports of costs with the check list pTIPOMVTOESTOQUECL.

/// Keeps write-offs apart from entries and transfers: together they would count the same goods twice.
void DOChangeParamTipoMvtoCL(TnpqPowerParam &params);
/// Gives write-offs the sign that they have as costs. Call it before the form is shown.
void DOConfigruarCaptionParamTipoMvtoCL(TnpqPowerParam &params);

}
