#pragma once
#include "nDateTime.h"

/// What the registries and imports of currencies share.
namespace nZovMoedas {

/// Kinds of currencies that are fetched.
enum TnIndice { Selic = 2, CUB = 11 };

/// There the registries work on the financial module's tables.
bool EhImobiliario();
/// The quotations of the currencies in TabelaMoeda().
QString TabelaCotacao();
/// The code of the monthly index of this kind; 0 when none is registered.
int64_t PegarIndiceMensal(TnIndice tipo);
/// Whether an account in this currency has cash movements: on that day, or without one at any time.
bool TemCaixa(int64_t moeda, TDateTime dia = {});

/// Others have written a table: its caches forget it, and its open registries and consultations read it again.
void AvisarMoedasGravadas();
void AvisarCotacoesGravadas();
void LimparCachesMoeda();

}
