#pragma once
#include "nTipos.h"
#include "nVariant.h"
#include <QString>
#include <vector>

class TField;

/// A property written in a declaration, with its name there. A list of choices is a list of pairs.
struct TnPropriedade {
    QString Nome;
    Variant Valor;
};
using TnPropriedades = std::vector<TnPropriedade>;

/// Whether fields have a property of this name.
bool PropriedadeExiste(const QString &nome);
/// "Tipo", "Size", "Precision" and "Calculado" say what a column is that no statement brings.
bool PropriedadeDaColuna(const QString &nome);
/// The type that a declaration names, such as "TnStringField"; ftUnknown for any other text.
TnFieldType TipoDaColuna(const QString &nome);
/// Sets it; what doesn't fit raises Exception with the property's name.
void AplicarPropriedade(TField &campo, const TnPropriedade &propriedade);
