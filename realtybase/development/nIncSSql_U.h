#pragma once
#include "nDateTime.h"

namespace nIncSSql_U {

/// A row for each unit, or kind of property, of each work of the office :pCodigoEscrit, with its areas and the work's budget: that of
/// the date, else the latest. The texts are inclusion lists.
QString MontarSqlCustoOrcadoObraPorImovel(int agruparPorTipo, const QString &empreendimentos, const QString &obras, const QString &imoveis,
                                          const QString &tiposImovel, TDateTime dataOrcamento);
/// A condition on the budget of this alias: that of the date, else the latest of its work.
QString CondicaoDataOrcamento(const QString &alias, TDateTime dataOrcamento);

// The photos of a phase or, with 0, of all.
QString SelectFotoPequenaObraFaseFoto(int64_t codigoEscrit, int64_t codigoObra, int64_t codigoFase);
QString SelectFotoGrandeObraFaseFoto(int64_t codigoEscrit, int64_t codigoObra, int64_t codigoFase);

}
