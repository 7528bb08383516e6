#pragma once
#include <QString>

namespace nFisSfuncoes_U {

// The origin key (CHAVEORIGEM) of an accounting entry names the fiscal record that it came from. Callers know the kind of
// record by a letter, the key by a prefix:
//
//     A  ME  purchase             E  DP  instalment of a purchase
//     B  MS  sale                 F  DR  instalment of a sale
//     C  RE  withheld taxes       I  IPI
//
// TnFisFuncoes is a namespace, so that each group of fiscal routines can add to it.
namespace TnFisFuncoes {

/// The prefix of a letter; empty for any other text.
QString ConverterChaveOrigemFis(const QString &origem);
/// The letter of a key; empty for any other, those of IPI too.
QString PegarOrigemLctoFis(const QString &chaveOrigem);
/// The fiscal entry of a key; 0 when it names none.
int64_t PegarChaveLctoFisChaveOrigem(const QString &chaveOrigem);
/// "ME0000001234". A letter other than A, B and C is its own prefix.
QString PegarChaveOrigem(const QString &origem, int64_t chaveLctoFis);
/// The key of an instalment: by the person where there is one (not -1), else by the establishment. A letter other than E and
/// F is its own prefix.
QString PegarChaveOrigemDup(const QString &origem, int64_t chaveDuplicata, const QString &parcela, int64_t seq, int64_t estab,
                            int64_t pessoa = -1);

}

// Instalments are numbered "01", "02" … or lettered "A" … "V", "X", "AA" … "XX".

/// At least two characters: "1" → "01", "B" → "B ", "" → "00".
QString FormatarParcela(const QString &parcela);
/// "1234-01"
QString FormatarDuplicataParcela(const QString &numero, const QString &parcela);
/// Nothing comes after "XX": it raises, as the two below do.
QString PegarProxNumeroParcela(const QString &parcela);
/// The code after that of these letters; the first is empty in codes of one.
QString GerarProxCodigoParcela(const QString &primeira, const QString &segunda);
/// The same by their positions, from 1, which it advances.
QString GerarProxCodigoParcela(int &prefixo, int &indice);
/// In the whole alphabet: 0 is "A", 25 "Z", 26 "AA".
QString GerarSequenciaParcelaEmOrdemAlfabetica(int numero);

}
