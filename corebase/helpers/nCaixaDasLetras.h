#pragma once
#include <QString>

/// The letter cases that "Alterar Descrição" gives the names of registries, in both products.
namespace nCaixaDasLetras {

enum TnFormato { foPadrao = 1, foSentenca, foMinusculas, foMaiusculas, foPalavras };

/// The text keeps its length, and under an unknown format its letters too.
QString ConverterCaixa(const QString &texto, int64_t formato);

}
