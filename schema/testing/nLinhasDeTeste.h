#pragma once
#include "nUtilDB.h"

/// What a select brings, as "1 10.5|2 -": rows of values, a dash for a missing one.
inline std::string LinhasDe(const QString &sql)
{
    const auto dados = ExecutarSQL(sql);
    QStringList linhas;
    dados->ForEach([&] {
        QStringList valores;
        for (int i = 0; i < dados->FieldCount(); ++i) {
            const Variant valor = dados->Fields(i).AsVariant();
            valores << (valor.IsNull() ? "-" : valor.IsNumeric() ? NumeroParaTexto(valor.AsFloat()) : valor.AsString());
        }
        linhas << valores.join(u' ');
    });
    return linhas.join(u'|').toStdString();
}
