/*
 * Keeps the fixed-asset credits in LCTOBEM in step with the entry in LCTOFISENT that brought them,
 * matched by seven repeated columns. Ler takes the values from a row, and Condicao with Valores
 * finds them again in either table. Both changes first ask whether LCTOFISENT still has a row with
 * the old values, so they must run after the entry itself was deleted or corrected.
 */
#include "nFisNotaDaEntrada.h"
#include "nFisDPImportarLctoFis_U.h"
#include "nUtilDB.h"

namespace nFisDPImportarLctoFis_U {

// The parameters stand in the order of Valores(), which fills them. A null kind or series equals
// an empty one.
const QString TnNotaDaEntrada::Condicao =
    "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CODIGOPESSOA = :PESSOA and NUMERONF = :NUMERO and DATALCTOFIS = :DATA "
    "and coalesce(ESPECIENF, '') = coalesce(cast(:ESPECIE as varchar(60)), '') "
    "and coalesce(SERIENF, '') = coalesce(cast(:SERIE as varchar(60)), '')";

TnNotaDaEntrada TnNotaDaEntrada::Ler(const std::function<Variant(const QString &coluna)> &valor)
{
    return {valor("CODIGOEMPRESA"), valor("CODIGOESTAB"), valor("CODIGOPESSOA"), valor("NUMERONF"),
            valor("DATALCTOFIS"),   valor("ESPECIENF"),   valor("SERIENF")};
}

TnNotaDaEntrada TnNotaDaEntrada::Ler(const TnClientDataSet &linha)
{
    return Ler([&](const QString &coluna) { return linha[coluna].AsVariant(); });
}

void TnNotaDaEntrada::ExcluirBens() const
{
    // A note with IPI is stored as one entry for each CFOP, and the credits belong to all of them.
    if (!PegarTemRegistro("LCTOFISENT", Condicao, Valores()))
        LimpaRegistro("LCTOBEM", Condicao, Valores());
}

void TnNotaDaEntrada::CorrigirBens(const TnNotaDaEntrada &depois) const
{
    if (Valores() == depois.Valores() || PegarTemRegistro("LCTOFISENT", Condicao, Valores()))
        return;
    QString sql = "update LCTOBEM set CODIGOPESSOA = :P, NUMERONF = :N, DATALCTOFIS = :D, ESPECIENF = :E, SERIENF = :S";
    VariantList valores{depois.Pessoa, depois.Numero, depois.Data, depois.Especie, depois.Serie};
    // The limit depends on the new date and on each row's own rule, so the dates for all three
    // rules go along.
    if (Data != depois.Data) {
        sql += ", DATALIMITECALCULO = case REGRACALCULO when 1 then cast(:R1 as date) when 2 then cast(:R2 as date) "
               "when 3 then cast(:R3 as date) else DATALIMITECALCULO end";
        for (const int regra : {1, 2, 3})
            valores.push_back(TnFisDPImportarLctoFis::CalcularDataLimite(depois.Data.AsDateTime(), regra));
    }
    // The old values come last because the where clause follows the set list.
    const VariantList antiga = Valores();
    valores.insert(valores.end(), antiga.begin(), antiga.end());
    ExecutarSQLDireto(sql + " where " + Condicao, valores);
}

}
