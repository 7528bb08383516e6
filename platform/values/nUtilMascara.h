#pragma once
#include "nTipos.h"

// Masks lay codes out: "9" and "0" stand for a digit, "c" for any character, and all else for itself. Masks of editors
// go on with ";", whether the value keeps the literals (1 or 0), and ";" with the character of an empty place.

/// The mask that an editor takes, made from one that a table holds. No mask stays no mask.
QString PrepararMascara(const QString &mascara, bool guardarLiterais = true);
/// Whether the text is a mask: it has a place, and no letter or digit without a meaning.
bool ValidarFormatoMascara(const QString &mascara);

/// The text without the mask's literals, whether it was laid out or not.
QString RemoveEditFormat(const QString &texto, const QString &mascara);
/// Lays a text out from the left. One that has no room in the mask stays as it is.
QString FormatarConteudoMascara(const QString &texto, const QString &mascara);
/// Whether the text fits the mask and leaves no digit out. An empty text and an empty mask fit.
bool ValidarConteudoMascara(const QString &texto, const QString &mascara);
/// The same code in another mask.
QString AlterarConteudoMascara(const QString &texto, const QString &mascaraAntiga, const QString &mascaraNova);

/// Lays a number out from the right, with zeros in the places that it leaves: ("9999.99.99", "1012100") → "0101.21.00".
QString FormatarClassFiscal(const QString &mascara, const QString &codigo);
/// The same for a registration number that was read as a number.
inline QString nMaskDoFormatText(const QString &mascara, int64_t numero) { return FormatarClassFiscal(mascara, QString::number(numero)); }

/// The masks of registration numbers.
QString MascaraEspeciais(TnTipoInscrFederal tipo);

// Classifications have levels: "1.01.002" in the mask "9.99.999".

/// Puts in the points that were not typed; digits are never added.
QString FormatarClassificacao(const QString &mascara, const QString &texto);
/// For the text of an editor after each character: a full level gets its point, and a comma counts as one.
QString ControlarDigitoClassificacao(const QString &texto, const QString &mascara);
/// The level above; empty at the top, where searches end.
QString RetirarUltimoNivelClassificacao(const QString &classificacao);
/// Whole levels count: "1.1" holds itself and "1.1.02", but not "1.10". An empty group holds nothing.
bool PertenceAoGrupo(const QString &classificacao, const QString &grupo);
int QtdNiveis(const QString &classificacao);
