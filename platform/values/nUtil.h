#pragma once
#include "nVariant.h"
#include <QStringList>
#include <vector>

// ---- Numbers. An amount is the decimal number that its double stands for: 1.005 has its half, whatever the binary
// ---- digits say, and so has 0.285 * 100. Up to 15 decimals.

/// Halves away from zero: 1.005 → 1.01, -2.5 → -3.
double RoundValor(double valor, int casas = 2);
/// Cuts the further decimals off: 0.27997 → 0.27, but 0.29 * 100 → 29.
double TruncateValor(double valor, int casas = 2);
/// Halves to the even neighbour; the decimals are given as a power of ten: -2 for cents.
double RoundTo(double valor, int expoente);
/// The nearest whole number, halves to the even one.
int64_t Round(double valor);

/// Dividing by zero gives 0.
constexpr double Dividir(double dividendo, double divisor) { return divisor == 0 ? 0 : dividendo / divisor; }
/// Parts that add up to the value; the first ones take the odd cents: 100 in 3 parts is 33.34 + 33.33 + 33.33.
std::vector<double> DivisaoMonetaria(double valor, int partes, int casas = 2);

/// A number for the screen, by a mask such as "#,##0.00", "0000" or "#,##0.00 D;(#,##0.00) C" (above and below zero).
/// The mask has "." before the decimals and "," between thousands; the text has them the Brazilian way.
QString FormatFloat(const QString &mascara, double valor);
/// An amount of money: "1.234,56".
inline QString Dinheiro(double valor) { return FormatFloat("#,##0.00", valor); }
/// A number as a person types it: "1.234" is more than a thousand, "1,5" one and a half, "1.5" an error (EConvertError).
double StrToFloat(const QString &texto);
double StrToFloatDef(const QString &texto, double padrao = 0);

// ---- Texts. A letter or a digit is one of A-Z, a-z, 0-9.

/// Without the blanks and control characters at both ends. A no-break space is content.
QString Trim(const QString &texto);
/// Letters lose their accents; the text keeps its length.
QString LimparAcentuacao(const QString &texto);
/// Trimmed, and with a single blank between words.
QString LimparString(const QString &texto);
/// The digits of a text, or the default when it has none.
QString LimparStrToInteger(const QString &texto, const QString &vazio = {});
/// The letters (without accents) and digits of a text and the characters to keep, or the default when nothing is left.
QString LimparStrToAlphaNumeric(const QString &texto, const QString &vazio = {}, const QString &manter = {});
/// A number without its surroundings, as TryStrToFloat reads it: "R$ 1.234,56-" → "-1.234,56".
QString LimparStrToNumber(const QString &texto);
QString RemoverZerosAEsquerda(const QString &texto);
/// A name that can stand for a component or a menu action.
QString PegarValidIdent(const QString &texto);

// Fill a text up to the length; a longer one stays as it is.
inline QString PreencherEsquerda(const QString &texto, int tamanho, QChar com = u'0') { return texto.rightJustified(tamanho, com); }
inline QString PreencherDireita(const QString &texto, int tamanho, QChar com = u' ') { return texto.leftJustified(tamanho, com); }

/// Appends a part, with the separator between parts. An empty part adds nothing.
void Add(QString &texto, const QString &parte, const QString &separador);
/// The text between the other two; an empty text stays empty.
QString TemDados(const QString &antes, const QString &texto, const QString &depois = {});

/// All pieces, empty ones too. An empty text has none.
QStringList StrToStrArray(const QString &texto, const QString &separador);
/// The names of a list joined by ";", as declarations write it.
QStringList SepararNomes(const QString &lista);
std::vector<int64_t> StrToIntArray(const QString &texto, const QString &separador);
/// Takes the first piece off the text.
QString PegarProximoToken(QString &texto, const QString &separador);
/// What stands before the first separator; the whole text without one.
QString PegarAnteriorToken(const QString &texto, const QString &separador);
/// Ignores upper and lower case.
bool InStrArray(const QString &texto, const QStringList &lista);
bool InIntArray(int64_t numero, const std::vector<int64_t> &lista);

/// The first piece that begins with one marker and ends with the other, both included; empty when there is none.
QString PegarTextoEntre(const QString &texto, const QString &inicio, const QString &fim);
/// The same piece, taken out of the text.
QString RecortarEntre(QString &texto, const QString &inicio, const QString &fim);
/// The characters from one position to before the other; the first character has position 0.
QString CopiarEntre(const QString &texto, int de, int ate);

/// Breaks long lines at blanks, with CR LF; a word longer than a line is cut.
QString WordWrapString(const QString &texto, int largura);
/// The first letter of each word in upper case, the others as they are.
QString CapitalizeCaption(const QString &texto);
/// A person's name: "JOÃO DA SILVA" → "João da Silva".
QString Capitalize(const QString &nome);
/// How the words sound in Portuguese: texts of one sound have one code ("Luiz Souza", "Luís Sousa").
QString CodiFonPT_BR(const QString &texto);

/// Fills "%s", "%d", "%x", "%f" (two decimals) in order, "%0:s" by position; "%%" is a per cent sign.
/// Values are never searched for placeholders. Literals for statements come from ValorParaSQL.
QString Format(const QString &modelo, const VariantList &valores);
