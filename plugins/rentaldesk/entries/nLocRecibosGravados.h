#pragma once
#include "nVariant.h"

/// The month's run passes over a property that has its receipt: whatever is entered later for such a month isn't charged.
namespace nLocRecibosGravados {

/// "O recibo de 03/2025 deste imóvel já foi gravado": the property's months among those of the period; empty when it has none.
QString RecibosGravados(const Variant &escritorio, const Variant &imovel, TDateTime de, TDateTime ate);
/// Whose contract for the property ended in that month, with its last receipt; empty when nobody's did.
QString InquilinoQueSaiu(const Variant &escritorio, const Variant &imovel, TDateTime mes);
/// Whether a contract that isn't written off holds in that month.
bool TemInquilino(const Variant &escritorio, const Variant &imovel, TDateTime mes);
/// Says so of what was added or corrected, and how those months are charged all the same.
void AvisarMesesJaCobrados(const Variant &escritorio, const Variant &imovel, TDateTime de, TDateTime ate, bool correcao = false);
/// The same of what holds for all periods of a contract.
void AvisarMesesDoContrato(const Variant &escritorio, const Variant &contrato, bool correcao);

}
