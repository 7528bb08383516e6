#pragma once
#include "nClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilInscr.h"
#include "nZovSMensagens.h"

/// The kind of number that a column TIPOINSCR stands for: 1 CPF, 2 CNPJ, 3 CNO. Nothing for any other value.
inline std::optional<TnTipoInscrFederal> TipoDaInscricao(const TField &tipoInscr)
{
    const int64_t tipo = tipoInscr.AsInteger();
    return tipo >= 1 && tipo <= 3 ? std::optional(TnTipoInscrFederal(tipo - 1)) : std::nullopt;
}

/// Refuses a number whose check digits are wrong. An empty one passes, and so does one of no known kind.
inline void ValidarInscricao(const TField &numero, std::optional<TnTipoInscrFederal> tipo)
{
    static constexpr const char *recusas[] = {nZovSCPFInvalido, nZovSCNPJInvalido, nZovSCEIInvalido, nZovSCAEPFInvalido};
    if (tipo && !numero.AsString().trimmed().isEmpty() && !ValidarInscrFederal(*tipo, numero.AsString()))
        throw EnField(numero, recusas[*tipo]);
}

/// Writes a text that is another one; rules that follow the field would otherwise never rest.
inline void Reescrever(TField &campo, const QString &texto)
{
    if (campo.AsString() != texto)
        campo = texto;
}
