#pragma once
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilDB.h"

namespace nIncMesmoEmpreendimento {

/// What a stock or a work has cost lies with the units of its development: in another one, the rest of it would go to strangers.
inline void Exigir(const TnDMClientDataSet &cadastro, const char *custos, const char *codigo, const QString &conselho)
{
    const TField &empreendimento = cadastro.Campo("CODIGOEMPREEND");
    const Variant antes = empreendimento.OldValue();
    if (cadastro.nClientDataSet.State() == dsEdit && !antes.IsNull() && antes != empreendimento.AsVariant()
        && PegarTemRegistro(custos, QString("CODIGOESCRIT = ? and %1 = ?").arg(codigo),
                            {cadastro.Campo("CODIGOESCRIT").AsVariant(), cadastro.Campo(codigo).AsVariant()}))
        throw EnField(empreendimento, QString("Já há custos no empreendimento %1. %2").arg(antes.AsString(), conselho));
}

}
