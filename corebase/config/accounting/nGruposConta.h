#pragma once
#include "nExcecoes.h"
#include "nVariant.h"
#include <QStringList>

// Accounts and cost centres fall into nine groups, by the first digit of their classification.
namespace nGruposConta {

/// 0 to 9; -1 when the classification doesn't begin with a digit.
inline int GrupoDe(const QString &classificacao)
{
    return !classificacao.isEmpty() && classificacao[0] >= u'0' && classificacao[0] <= u'9' ? classificacao[0].unicode() - u'0' : -1;
}

/// The columns that hold one setting for each group: "NATURGRUPO1, NATURGRUPO2, …".
inline QString ColunasDosGrupos(const QString &prefixo, int primeiro = 1)
{
    QStringList colunas;
    for (int grupo = primeiro; grupo <= 9; ++grupo)
        colunas << prefixo + QString::number(grupo);
    return colunas.join(", ");
}

/// The nature of a classification's group, from a list that begins with group 0. Raises the text where there is none.
inline int NaturezaDoGrupo(const Variant &naturezas, const QString &classificacao, const char *falta, int64_t codigo)
{
    const int grupo = GrupoDe(classificacao);
    if (grupo < 0 || naturezas[size_t(grupo)].IsNull())
        throw Exception(falta + QString::number(codigo));
    return int(naturezas[size_t(grupo)].AsInteger());
}

}
