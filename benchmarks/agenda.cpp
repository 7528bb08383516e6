// Shows a month of 200 daily series that began last month, and of 200 that began ten years ago.
// Links: platform_forms
// Opens: realtydict orgagenda
#include "medir.h"
#include "nAgenda.h"
#include "nDM.h"
#include "nDateUtil.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nBancoNovo.h"

namespace {

constexpr int Series = 200, Vezes = 10;

// Replaces the stored appointments with 200 series that begin mesesAtras months before the current
// one, and returns the time of ten reloads.
double Mostrar(const char *passo, TnAgenda &agenda, int mesesAtras)
{
    ExecutarSQLDireto("delete from AGENDAUSUARIO");
    TnTransacao transacao;
    for (int i = 1; i <= Series; ++i) {
        // The starts are spread over the first half of the day, 3.6 minutes apart: series 1 at
        // 00:03:36, series 200 at noon.
        const TDateTime inicio = IncMonth(StartOfTheMonth(Date()), -mesesAtras) + i / 400.0;
        InsertRegistro("AGENDAUSUARIO",
                       "CODIGOUSUARIOORIG, CODIGOUSUARIODEST, SEQAGENDA, TIPOTAREFA, INDICERECORRENCIATAREFA, INFORECORRENCIATAREFA, "
                       "TITULOTAREFA, DATAHORAINICIO, DATAHORAFIM",
                       {0, 0, i, etSerie, 0, "D;1;0;", "Visita", inicio, inicio + 0.02});
    }
    transacao.Commit();
    return Medir(passo, [&] {
        for (int i = 0; i < Vezes; ++i) {
            agenda.OnPeriodChanged();
            // The month view shows six weeks, and each series has an occurrence on each of the 42
            // days, 8,400 in all; both starting dates lie before the first day shown.
            if (agenda.Eventos().size() != 42 * Series)
                throw Exception("Faltam ocorrências.");
        }
    });
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        AbrirPacote("realtydict");
        AbrirPacote("orgagenda");
        const TnDMPtr<> modulo = ExigirDMNovo("TnOrgDMAgendaUsuario");
        modulo->CriarForm();
        auto &agenda = dynamic_cast<TnAgenda &>(*dynamic_cast<IAgendaUsuario &>(*modulo).cxScheduler());
        // The view is put back at the end; Mostrar needs the month view for the 42 days that it
        // expects.
        const TnVisaoAgenda guardada = agenda.Visao();
        agenda.SetVisao(nvMes);
        const double novas = Mostrar("show a month ten times, series of last month", agenda, 1);
        Razao("ten years old", Mostrar("show a month ten times, series of ten years ago", agenda, 120), novas, 1.5);
        agenda.SetVisao(guardada);
    });
}
