#pragma once
#include "nUtilDB.h"

namespace nFisNotasSemItens {

/// Why a statement that goes by the items of documents counts less than was keyed: only an import brings them. The side is "ENT" or
/// "SAI", "itens" the table that the statement reads; empty when all documents N of the condition have some.
inline QString AvisoNotasSemItens(const QString &lado, const QString &itens, const QString &condicao, const VariantList &valores)
{
    const int64_t notas =
        PegarQtdRegistro("LCTOFIS" + lado + " N",
                         QString("coalesce(N.CANCELADA, '0') <> '1' and N.VALORCONTABIL > 0 and not exists (select 1 from LCTOFIS%1%2 I "
                                 "where I.CODIGOEMPRESA = N.CODIGOEMPRESA and I.CHAVELCTOFIS%1 = N.CHAVELCTOFIS%1) and ")
                                 .arg(lado, itens)
                             + condicao,
                         valores);
    return notas == 0 ? QString()
                      : QString("%1 %2 do período ficaram fora: não têm itens, que só a importação traz.")
                            .arg(notas)
                            .arg(lado == "ENT" ? "entrada(s)" : "saída(s)");
}

}
