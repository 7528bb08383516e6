#pragma once
#include "nFprEntidadeTransacao.h"

/// Write-offs of receivables and payables. Everything raises, and belongs into the caller's transaction.
namespace nFprBaixaTitulo {

/// Sets a title's balance, which is its value less its write-offs and never below 0, and the situation that follows from it.
/// For whoever adds or removes a write-off without a settlement.
void AtualizarSaldoTitulo(nFprTipos::TTipoTitulo tipo, int64_t codigoEscrit, int64_t cabecalho, int64_t titulo);

// ---- for TTransacao

/// Writes off the title of a line that is stored, if it has one.
void BaixarTitulo(nFprEntidadeTransacao::TConta &conta);
/// Gives the lines the titles that they wrote off.
void CarregarTitulos(nFprEntidadeTransacao::TTransacao &transacao);
void EstornarTitulos(int64_t codigoEscrit, int64_t codigoAcerto);

}
