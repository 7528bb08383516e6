/*
 * Looks up whether months of a company are archived; ARQUIVOMORTO names a month by its first day.
 */
#include "nServicoArquivoMorto.h"
#include "nDateUtil.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

TnServicoArquivoMorto &ServicoArquivoMorto() { return TnSingleton<TnServicoArquivoMorto>::GetInstance(); }

bool TnServicoArquivoMorto::PeriodoCompactado(int64_t empresa, TDateTime data) const
{
    return data && PegarTemRegistro("ARQUIVOMORTO", "CODIGOEMPRESA = :EMPRESA and COMPETENCIA = :MES", {empresa, StartOfTheMonth(data)});
}

void TnServicoArquivoMorto::VerificaPeriodo(int64_t empresa, TDateTime de, TDateTime ate) const
{
    if (!de)
        return;
    // The start goes back to the first of its month: 20/01 to 05/03 searches from 01/01, and so
    // finds January too. The earliest month found is the one reported.
    const Variant mes = PegarValorCampo("ARQUIVOMORTO", "min(COMPETENCIA)", "CODIGOEMPRESA = :EMPRESA and COMPETENCIA between :DE and :ATE",
                                        {empresa, StartOfTheMonth(de), ate.Data()});
    if (!mes.IsNull())
        throw Exception(
            QString("O período %1 está no arquivo morto e não pode ser alterado.").arg(FormatDateTime("mm/yyyy", mes.AsDateTime())));
}
