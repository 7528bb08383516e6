/*
 * Checks a holiday table for a year's fixed national holidays and adds those it lacks, the movable
 * ones too. The inserts share one transaction, and the notice and the refresh come after its
 * commit, so whoever reloads then finds the rows stored.
 */
#include "nFeriadosNacionais.h"
#include "nCalendario.h"
#include "nDM.h"
#include "nObservadorTabelas.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace {

bool Tem(int64_t tabela, const TnFeriado &feriado)
{
    return PegarTemRegistro("FERIADO", "CODIGOTABFERIADO = :TABELA and DATAFERIADO = :DATA", {tabela, feriado.Data});
}

}

bool TemFeriadosNacionais(int64_t tabela, int ano)
{
    return std::ranges::any_of(TCalendario::FeriadosFixos(ano), [&](const TnFeriado &feriado) { return Tem(tabela, feriado); });
}

void IncluirFeriadosNacionais(int64_t tabela, int ano)
{
    TnTransacao transacao;
    const auto incluir = [&](const TnFeriado &feriado) {
        // Leaves the row of a day already there alone, and lets a date that both lists yield go in
        // once.
        if (!Tem(tabela, feriado))
            InsertRegistro("FERIADO", "CODIGOTABFERIADO, DATAFERIADO, NOMEFERIADO", {tabela, feriado.Data, feriado.Nome});
    };
    std::ranges::for_each(TCalendario::FeriadosFixos(ano), incluir);
    std::ranges::for_each(TCalendario::PegaFeriados(ano), incluir);
    transacao.Commit();
    AvisarTabelaGravada("FERIADO");
    AtualizarDM("TnZovDMFeriado");
}
