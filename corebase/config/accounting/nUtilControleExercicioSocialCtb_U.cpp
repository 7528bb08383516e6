/*
 * Keeps the fiscal years of a company and moves them between open and zeroed. Questions read the
 * periods once and then search the list in memory. Changes run through Alterar, which drops that
 * list, carries out the steps in one transaction and drops it again, so the checks within a change
 * see the rows of the database. A period is identified by its company and first day, and an open
 * one has no end.
 */
#include "nUtilControleExercicioSocialCtb_U.h"
#include "nDateUtil.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QScopeGuard>
#include <algorithm>

namespace nUtilControleExercicioSocialCtb_U {

namespace {

constexpr char Tabela[] = "STATUSEXERCSOCIALCTB";
constexpr char JaExisteAberto[] = "TControleExercicioSocialCtb.CriarPeriodoEmAberto: Já existe um período em aberto, é necessário "
                                  "encerrar o mesmo antes de criar um novo período!";

}

TControleExercicioSocialCtb &ControleExercicioSocialCtb() { return TnSingleton<TControleExercicioSocialCtb>::GetInstance(); }

void TControleExercicioSocialCtb::SetCodigoEmpresa(int64_t codigo)
{
    if (std::exchange(empresa, codigo) != codigo)
        periodos.reset();
}

void TControleExercicioSocialCtb::Clear() { SetCodigoEmpresa(0); }

const std::vector<TControleExercicioSocialCtb::TPeriodo> &TControleExercicioSocialCtb::Periodos()
{
    if (empresa == 0)
        throw Exception("TControleExercicioSocialCtb: Informar a empresa antes de buscar os dados.");
    if (!Database)
        throw Exception("TControleExercicioSocialCtb: Informar a data base antes de buscar os dados.");
    if (!periodos) {
        // Read into a local list first: if a row raises, periodos stays empty and no partial list
        // is taken for the whole.
        std::vector<TPeriodo> lidos;
        TnSQLPreparado linhas = nDMConexao.Preparar(
            "select DATAINICIAL, DATAFINAL, SITUACAO from STATUSEXERCSOCIALCTB where CODIGOEMPRESA = :EMPRESA order by DATAINICIAL");
        for (linhas.Params({empresa}).Abrir(); linhas.Buscar();)
            lidos.push_back({linhas.Valor(0).AsDateTime(), linhas.Valor(1).AsDateTime(), TSituacaoExercicio(linhas.Valor(2).AsInteger())});
        periodos = std::move(lidos);
    }
    // The reference lasts only until periodos is reset, which a write to the table can also cause.
    return *periodos;
}

std::optional<TControleExercicioSocialCtb::TPeriodo> TControleExercicioSocialCtb::Periodo(TDateTime data)
{
    // Both bounds are inclusive and the time of day is dropped, so 18:00 on the last day still
    // belongs to the period. One without an end takes in every later day. If periods overlap, the
    // one that starts first wins.
    for (const TPeriodo &periodo : Periodos())
        if (periodo.Inicio <= data.Data() && (!periodo.Fim || data.Data() <= periodo.Fim))
            return periodo;
    return std::nullopt;
}

int64_t TControleExercicioSocialCtb::Abertos() { return std::ranges::count(Periodos(), tseAberta, &TPeriodo::Situacao); }

// ---- changes

void TControleExercicioSocialCtb::Alterar(const std::function<void()> &passos)
{
    periodos.reset();
    // Covers the way out by an exception too: a list read during the steps may hold changes that
    // are then rolled back. Declared before the transaction, the guard runs after it has ended.
    const auto reler = qScopeGuard([this] { periodos.reset(); });
    TnTransacao transacao;
    passos();
    transacao.Commit();
}

void TControleExercicioSocialCtb::Incluir(TDateTime inicio, int64_t codigoUsuario) const
{
    // DATAFINAL is left out, which makes the new period open-ended.
    InsertRegistro(Tabela, "CODIGOEMPRESA, DATAINICIAL, SITUACAO, CODIGOUSUARIO, DATAHORALCTO",
                   {empresa, inicio.Data(), tseAberta, codigoUsuario, Now()});
}

void TControleExercicioSocialCtb::Gravar(const TPeriodo &periodo, int64_t codigoUsuario) const
{
    // The first day serves as the key and is never changed here; only the end, the situation and
    // the record of who wrote it and when are.
    ExecutarSQLDireto(
        "update STATUSEXERCSOCIALCTB set DATAFINAL = :FIM, SITUACAO = :SITUACAO, CODIGOUSUARIO = :USUARIO, DATAHORALCTO = :AGORA "
        "where CODIGOEMPRESA = :EMPRESA and DATAINICIAL = :INICIO",
        {periodo.Fim, periodo.Situacao, codigoUsuario, Now(), empresa, periodo.Inicio});
}

void TControleExercicioSocialCtb::CriarPeriodoEmAberto(TDateTime dataInicial, int64_t codigoUsuario)
{
    Alterar([&] {
        // Checked inside the change, so it goes by a fresh read and not by an older list.
        if (ExistePeriodoEmAberto())
            throw Exception(JaExisteAberto);
        Incluir(dataInicial, codigoUsuario);
    });
}

void TControleExercicioSocialCtb::AlterarPeriodoParaZeramento(TDateTime dataBase, int64_t codigoUsuario)
{
    Alterar([&] {
        const auto periodo = Periodo(dataBase);
        if (!periodo || periodo->Situacao != tseAberta)
            throw Exception("TControleExercicioSocialCtb: Não foi encontrado período para a data base "
                            + FormatDateTime("dd/mm/yyyy", dataBase));
        // The period found is open itself, so a count above 1 means that another one is open
        // beside it.
        if (Abertos() > 1)
            throw Exception(JaExisteAberto);
        // With an open period from 1 January and 31 December as the base, the period ends on 31
        // December as zeroed and the next opens on 1 January. The base lies within the period, so
        // the end can't precede the start.
        Gravar({periodo->Inicio, dataBase.Data(), tseZeramento}, codigoUsuario);
        Incluir(dataBase + 1, nDMConexao.CodigoUsuario);
    });
}

void TControleExercicioSocialCtb::CancelarZeramentoPeriodo(TDateTime dataBase, int64_t codigoUsuario)
{
    Alterar([&] {
        // Periodo returns a copy, so its dates remain usable after the deletion below has reset
        // the list.
        const auto periodo = Periodo(dataBase);
        if (!periodo)
            throw Exception("TControleExercicioSocialCtb.CancelarZeramentoPeriodo: Não foi encontrado período para a data base "
                            + FormatDateTime("dd/mm/yyyy", dataBase));
        // An open period passes this test. Having no end, it loses no successor and is just
        // written as open again.
        if (periodo->Situacao == tseFechado || periodo->Situacao == tseReelaborado)
            throw Exception(
                "TControleExercicioSocialCtb.CancelarZeramentoPeriodo: O período já foi fechado, não é possível cancelar o zeramento.");
        // Relies on the order of the enum: from tseZeramento up it takes in zeroed, closed and
        // reworked periods. The period being cancelled starts on or before dataBase, so it never
        // blocks itself. Zeroings are therefore undone from the latest backwards.
        if (std::ranges::any_of(Periodos(),
                                [&](const TPeriodo &outro) { return outro.Inicio > dataBase && outro.Situacao >= tseZeramento; }))
            throw Exception(
                "Não é possível cancelar o zeramento pois existem períodos como zeramento em datas superiores. Os zeramentos devem "
                "ser cancelados em ordem cronológica. Consulte opção do IFRS para vizualizar os períodos já zerados.");
        // The successor starts on the day after the end, 1 January for an end on 31 December. It
        // has to go before this period is reopened, or two would be open; the condition on
        // SITUACAO deletes it only while it is open.
        if (periodo->Fim)
            LimpaRegistro(Tabela, "CODIGOEMPRESA = :EMPRESA and DATAINICIAL = :INICIO and SITUACAO = :ABERTA",
                          {empresa, periodo->Fim + 1, tseAberta});
        // The empty end makes the period open-ended again, so it also covers the days of the one
        // just removed.
        Gravar({periodo->Inicio, {}, tseAberta}, codigoUsuario);
    });
}

}
