/*
 * Guards a tree that is kept only in dotted classifications, where "1.2" is the parent of "1.2.1".
 * Tem asks the database for other rows of the same owner, and the two checks built on it refuse
 * duplicates and orphans by throwing.
 */
#pragma once
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilDB.h"

namespace nIncNiveis {

/// Rows that stand below each other by their classification. Costs go down to the last ones.
struct TnNiveis {
    const char *Tabela, *Dona, *Codigo, *Classificacao;
    const char *Onde; ///< in a message
};

inline bool Tem(const TnDMClientDataSet &cadastro, const TnNiveis &a, const QString &condicao, const Variant &classificacao)
{
    // The row's own code is excluded, so it never collides with itself. The condition becomes part
    // of the SQL text and must be an operator; the classification travels as a parameter.
    return PegarTemRegistro(a.Tabela,
                            QString("CODIGOESCRIT = ? and %1 = ? and %2 <> ? and %3 %4 ?").arg(a.Dona, a.Codigo, a.Classificacao, condicao),
                            {cadastro.Campo("CODIGOESCRIT").AsVariant(), cadastro.Campo(a.Dona).AsVariant(),
                             cadastro.Campo(a.Codigo).AsInteger(), classificacao});
}

/// Before a row goes, or gets another classification.
inline void ExigirNadaAbaixo(const TnDMClientDataSet &cadastro, const TnNiveis &a, const QString &classificacao)
{
    // The added dot keeps "1.2" from finding "1.20".
    if (Tem(cadastro, a, "starting with", classificacao + '.'))
        throw Exception(QString("Exclua ou mude antes o que está abaixo de %1 %2.").arg(classificacao, a.Onde));
}

inline void ValidarLugar(const TnDMClientDataSet &cadastro, const TnNiveis &a)
{
    const TField &lugar = cadastro.Campo(a.Classificacao);
    const bool nova = cadastro.nClientDataSet.State() == dsInsert;
    if (!nova && lugar.OldValue() == lugar.AsVariant())
        return;
    if (Tem(cadastro, a, "=", lugar.AsVariant()))
        throw EnField(lugar, QString("A classificação %1 já está %2.").arg(lugar.AsString(), a.Onde));
    // Looks below the old place: rows there would lose their parent once this one moves.
    if (!nova)
        ExigirNadaAbaixo(cadastro, a, lugar.OldValue().AsString());
}

}
