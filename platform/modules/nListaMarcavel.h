#pragma once
#include "nClientDataSet.h"

// The choices of a check list that can't be checked now, by their values. The control follows when the field next changes.

inline void DesligarItens(TField &lista, const QStringList &valores) { lista.Definicao.Styles = "desligados=" + valores.join(u';'); }
inline QStringList ItensDesligados(const TField &lista)
{
    return lista.Definicao.Styles.section("desligados=", 1).split(u';', Qt::SkipEmptyParts);
}
