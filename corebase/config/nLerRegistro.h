#pragma once
#include "nClientDataSet.h"

namespace nUtilCache_U {

/// Fills a record (N_RECORD) from the current row: each member from the column of its name. What is missing gives 0, false or "".
template <class TRegistro> void LerRegistro(const TnClientDataSet &linha, TRegistro &registro)
{
    registro.ParaCada([&]<class T>(const char *coluna, T &valor) {
        const TField &campo = linha[coluna];
        if constexpr (std::same_as<T, bool>)
            valor = campo.AsBoolean();
        else if constexpr (std::same_as<T, QString>)
            valor = campo.AsString();
        else if constexpr (std::same_as<T, TDateTime>)
            valor = campo.AsDateTime();
        else if constexpr (std::floating_point<T>)
            valor = campo.AsFloat();
        else
            valor = T(campo.AsInteger());
    });
}

/// The condition for the rows of :EMPRESA and :ESTAB in a table where establishment 1 stands for those without any row.
inline QString DoEstabOuDaMatriz(const QString &tabela)
{
    return QString("CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = coalesce((select min(P.CODIGOESTAB) from %1 P "
                   "where P.CODIGOEMPRESA = :EMPRESA and P.CODIGOESTAB = :ESTAB), 1)")
        .arg(tabela);
}

}
