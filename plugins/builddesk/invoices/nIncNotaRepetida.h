#pragma once
#include "nUtil.h"
#include "nUtilDB.h"
#include <optional>

namespace nIncNotaRepetida {

/// An invoice of the supplier under the same number. Series and species tell papers apart, but who types one once may leave it out the
/// next time: then only a person knows.
struct TnNotaRepetida {
    int64_t Codigo = 0; ///< 0: there is none
    bool Certa = false;
};

/// Without "especie" the series alone decides.
inline TnNotaRepetida Procurar(int64_t escritorio, int64_t fornecedor, int64_t numero, const QString &serie,
                               const std::optional<QString> &especie, int64_t esta = 0)
{
    TnNotaRepetida achada;
    const auto notas = ExecutarSQL("select CODIGONOTAENT, SERIENOTA, ESPECIENOTA from NOTAENTRADA where CODIGOESCRIT = :ESCRIT "
                                   "and CODIGOPESSOAFIN = :FORNECEDOR and NUMERONOTA = :NUMERO and CODIGONOTAENT <> :ESTA order by 1",
                                   {escritorio, fornecedor, numero, esta});
    const auto limpa = [](const QString &texto) { return RemoverZerosAEsquerda(Trim(texto)).toUpper(); }; // "001" is series 1
    const auto podeSer = [](const QString &a, const QString &b) { return a.isEmpty() || b.isEmpty() || a == b; };
    const QString estaSerie = limpa(serie), estaEspecie = limpa(especie.value_or(QString()));
    notas->ForEach([&] {
        const QString outraSerie = limpa(notas->Fields(1).AsString()), outraEspecie = limpa(notas->Fields(2).AsString());
        const bool certa = outraSerie == estaSerie && (!especie || outraEspecie == estaEspecie);
        if (podeSer(outraSerie, estaSerie) && (!especie || podeSer(outraEspecie, estaEspecie))
            && (achada.Codigo == 0 || certa > achada.Certa))
            achada = {notas->Fields(0).AsInteger(), certa};
    });
    return achada;
}

}
