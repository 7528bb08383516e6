#pragma once
#include "nDateTime.h"
#include "nPatVarianteCliente.h"

namespace nPatSfuncoes_U {

inline constexpr const char *nPatSEmpresaNaoSelecionada = "Nenhuma empresa está selecionada.";

/// The HAVING clause that keeps the assets whose group details have certain values: "pDetalhe_3:Azul|pDetalhe_4:". A blank
/// value asks for nothing. `codigoBem` is the statement's expression for the asset.
QString MontarHavingGrupo(const QString &filtro, const QString &codigoBem);

bool ChecarConfiguracaoPat(int64_t empresa);
/// Reads the active company's configuration again, and publishes each column as the context values "gCOLUMN" and "pCOLUMN_Pad".
void AtualizarConfiguracaoPat();

/// The origin key of accounting entries. The charges of a date ("E") share one.
QString PegarChaveOrigem(const QString &tipo, TDateTime data, int64_t codigo);
/// Empties the working rows of entries and of their cost centres.
void LimparLctoTemporario();

/// The installation is that of the second customer variant.
bool EhTondimar();

// ---- the old tables; an item is a row of PATRIMONIOOBJCTB

/// The item exists and was posted by this date. No date passes.
bool VerificarDataObjeto(int64_t empresa, int64_t item, TDateTime data);
/// Stores and answers "1" when nothing is left of the item's quantity or of its value, else "0".
QString AtualizaBaixaObjCtb(int64_t empresa, int64_t item);
/// Empty unless the establishment has an accounting table for the account.
QString PegarDescrConta(int64_t empresa, int64_t estab, int64_t conta);
QString PegarDescrObj(int64_t empresa, int64_t item);

}
