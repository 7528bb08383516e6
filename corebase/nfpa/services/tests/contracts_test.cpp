/*
 * Exercises several payroll rules, from instalment plans to dismissal checklists. The TEST cases
 * work on values and datasets in memory, while the TEST_F cases fill tables through the Contracts
 * fixture, call the class and compare what it returns or stores. Most expected results depend on
 * rows added to be left out, such as another period, company or status, so changing one row can
 * empty a check of its meaning.
 */
#include "nCalcAutoFolha.h"
#include "nDMClientDataSetRescisao_U.h"
#include "nFolhaDeTeste.h"
#include "nFpaMontarDescrJornadaESocial_U.h"
#include "nFpaODataExperienciaFuncionario_U.h"
#include "nFpaUtilPeriodoCalculoAlertaExclusaoEventoRemuneracao_U.h"
#include "nFpaUtilPeriodoCalculoParcelamento_U.h"
#include "nFpaValidaCategESocialVsVinculoHorario_U.h"
#include "nMultiplosVinculosrelacaoCalculo_U.h"

using nDMClientDataSetRescisao_U::TnDMClientDataSetRescisao;

namespace {

using Contracts = FolhaDeTeste;

/// Rows of company 1: period, days after 1 March, GERARSALDO.
using TnLinhas = std::vector<std::array<int, 3>>;
// The same layout serves instalments and both kinds of events. A row written with two numbers gets
// 0 for GERARSALDO, and day 4 stands for 05/03/2024.
std::unique_ptr<TnClientDataSet> DoPlano(const TnLinhas &linhas)
{
    auto cds = std::make_unique<TnClientDataSet>();
    cds->FieldDefs = {{"CodigoEmpresa", ftInteger}, {"CodigoPerCalculo", ftInteger}, {"DataPgto", ftDate}, {"GerarSaldo", ftSmallint}};
    cds->CreateDataSet();
    for (const auto &[periodo, dias, saldo] : linhas)
        cds->AppendRecord({1, periodo, Dia("01/03/2024") + dias, saldo});
    return cds;
}

// Each faulty plan passes the checks that precede the one it is meant to fail, so a change in
// their order shows up as a different message.
TEST(Instalments, ThePlanIsCheckedInOrder)
{
    // Days 30 and 31 are 31 March and 1 April, which breaks the rule of one month. Rows of period
    // 2 must not count: one holds the only balance on 10 April, one has the event that day 9
    // lacks, and one puts an event on the balance date of the valid plan.
    const struct {
        TnLinhas Parcelas, Eventos, DeFuncionarios;
        const char *Fim;
    } casos[] = {
        {{}, {}, {}, "informar as parcelas."},
        {{{1, 4, 1}}, {}, {}, "mais de uma parcela."},
        {{{1, 30, 0}, {1, 31, 1}}, {}, {}, "no mesmo mês."},
        {{{1, 4, 0}, {1, 19, 0}, {2, 40, 1}}, {}, {}, "qual parcela vai gerar o saldo."},
        {{{1, 4, 1}, {1, 19, 1}}, {{1, 4}}, {}, "somente uma parcela para gerar o saldo."},
        {{{1, 4, 0}, {1, 19, 1}}, {{1, 4}, {1, 19}}, {}, "não pode ter evento configurado."},
        {{{1, 4, 0}, {1, 19, 1}}, {{1, 4}}, {{1, 19}}, "não pode ter evento configurado."},
        {{{1, 4, 0}, {1, 9, 0}, {1, 19, 1}}, {{1, 4}, {2, 9}}, {{1, 9}}, "que não vão gerar o saldo."},
        {{{1, 4, 0}, {1, 19, 1}}, {{1, 4}, {2, 19}}, {}, ""},
    };
    // One object takes all the plans in turn, which also shows that a new configuration fully
    // replaces the one before.
    nFpaUtilPeriodoCalculoParcelamento_U::TnFpaUtilPeriodoCalculoParcelamento plano;
    size_t avisos = 0;
    plano.ObserverControl.Attach(&avisos, [&](auto &, auto) { ++avisos; });
    QString mensagem;
    for (const auto &caso : casos) {
        const auto parcelas = DoPlano(caso.Parcelas), eventos = DoPlano(caso.Eventos), outros = DoPlano(caso.DeFuncionarios);
        // The datasets live only for this round, so the plan must be configured again before it is
        // next checked.
        plano.ConfigurarParcelamento(1, 1, parcelas.get(), eventos.get(), outros.get());
        plano.ValidarParcelamentoPeriodoCalculo(mensagem);
        EXPECT_TRUE(*caso.Fim ? mensagem.endsWith(caso.Fim) : mensagem.isEmpty()) << caso.Fim << ": " << mensagem.toStdString();
    }
    // Each configuration notifies once, and validating adds nothing.
    EXPECT_EQ(avisos, std::size(casos));
}

// The question depends on month, kind of pay and status, and isn't put at all during automatic
// calculation.
TEST_F(Contracts, DeletingPayThatESocialKnowsIsAskedAbout)
{
    // Transaction 4 matches November and the monthly pay below, so its status 5 alone keeps it
    // from raising a question.
    Incluir("ESOCIALTRANSACAO (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO, EVENTO, STATUS)",
            {"1, 1, 'S-1200', 8", "1, 2, 'S-1210', 0", "1, 3, 'S-1299', 15", "1, 4, 'S-1200', 5"});
    // The fourth value is INDAPURACAO: the December S-1200 has 2 and belongs to the 13th salary,
    // so it appears for type 21 but not for type 1.
    Incluir("ESOCIALDADOSS1200", {"1, 1, '2024-12-01', 2, '101'", "1, 4, '2024-11-01', 1, '101'"});
    Incluir("ESOCIALDADOSS1210", {"1, 2, '2024-12-01', '101'"});
    Incluir("ESOCIALDADOSS1299", {"1, 3, '2024-12-01'"});
    // The answers are used up in order: "Não" goes to the first question, for type 21, and "Sim"
    // to the second, for type 1.
    TnRespostas respostas{"Não", "Sim"};
    const auto desiste = [](const char *mes, int tipo) {
        nFpaUtilPeriodoCalculoAlertaExclusaoEventoRemuneracao_U::TnFpaUtilPeriodoCalculoAlertaExclusaoEventoRemuneracao alerta{1, Dia(mes),
                                                                                                                               tipo};
        alerta.ExecutarVerificacao();
        return alerta.AbortadoPeloUsuario;
    };
    EXPECT_FALSE(desiste("01/11/2024", 1));
    EXPECT_TRUE(desiste("01/12/2024", 21));
    EXPECT_FALSE(desiste("01/12/2024", 1));
    // December would be asked about, as the call before shows, so only the automatic mode can
    // silence it.
    SetCalcAutoFolha(true);
    EXPECT_FALSE(desiste("01/12/2024", 1));
    // Switched back before the ASSERT, which would leave the test at once and keep the mode on for
    // others.
    SetCalcAutoFolha(false);
    ASSERT_EQ(respostas.Perguntas.size(), 2);
    EXPECT_TRUE(respostas.Perguntas[0].contains("(s) S-1200, S-1210 e S-1299 do"));
    EXPECT_TRUE(respostas.Perguntas[1].contains("(s) S-1210 e S-1299 do"));
}

// The worker with number 101 has contracts in two companies and an employer outside; the others
// are there to be filtered out.
TEST_F(Contracts, AllEmploymentsOfAWorkerCountTowardsOneCeiling)
{
    CriarEmpresa(2);
    CriarContrato(1), CriarContrato(2), CriarContrato(3), CriarContrato(1, "Ana", 2), CriarContrato(2, "Eva", 2);
    // Contract 3 of company 1 and contract 1 of company 2 now belong to the same worker as
    // contract 1 of company 1.
    Executar("update FUNCPESSOA set CPFFUNC = '101' where CODIGOFUNCPESSOA in (103, 201)");
    // Company 2 has its March pay in period 9, while its period 5 is January. Periods must
    // therefore be matched by month and type, not by code.
    CriarPeriodo(5, "01/03/2024"), CriarPeriodo(9, "01/03/2024", 1, 2), CriarPeriodo(5, "01/01/2024", 1, 2);
    Incluir("EVENTO (CODIGOEVENTO, CODIGOESTRUT)", {"1, '98.02.01'", "2, '98.02.03'", "3, '01.01.01'"});
    // Contract 1 comes to 3000 - 500 = 2500; the 77 falls under a structure code that the query
    // doesn't take.
    Calcular(5, 1, 1, 3000), Calcular(5, 1, 2, 500), Calcular(5, 1, 3, 77), Calcular(5, 2, 1, 1000), Calcular(5, 3, 1, 1);
    Calcular(9, 1, 1, 2000, 2), Calcular(5, 1, 1, 88, 2), Calcular(5, 2, 1, 99, 2);
    Executar("update FUNCPERCALCULO set INDMV = 2");
    // The link of contract 1 from 2023 still covers March, but the later start wins. The one in
    // company 2 ends in March and counts for that month; that of contract 3 ended in February and
    // doesn't.
    Incluir("MULTIPLOVINCULOFUNC",
            {"1, 1, '101', 1, 1, 1, '2024-01-01', null", "2, 1, '101', 2, 3, 1, '2024-01-01', '2024-03-01'",
             "1, 1, '101', 1, 1, 1, '2023-01-01', '2024-03-01'", "1, 2, '102', 1, 1, 1, '2024-01-01', null",
             "1, 3, '101', 3, 1, 1, '2023-01-01', '2024-02-01'"});
    Incluir("OUTRAEMPRESA (CODIGOOUTEMP, NOMEOUTEMP)", {"7, 'Fora'"});
    // Two declarations cover March for worker 101, and only the later one is used. Worker 202 has
    // no pay in the period asked for and drops out.
    Incluir("MULTIPLOVINCFORAMIRVANE",
            {"'101', 7, 1, 3, 101, '2024-01-01', null", "'101', 7, 1, 3, 101, '2023-01-01', '2024-03-01'",
             "'202', 7, 1, 1, 101, '2024-01-01', null"});
    // The base of 700 covers March, while 600 was for January alone. It must come out as 700
    // although the worker has two contracts in this period.
    Incluir("MULTVINCFORAMIRVANEBASE",
            {"1, '101', 7, '2024-02-01', '2024-12-01', 700", "1, '101', 7, '2024-01-01', '2024-01-01', 600",
             "1, '202', 7, '2024-01-01', '2024-12-01', 900"});

    nMultiplosVinculosrelacaoCalculo_U::TnMultiplosVinculosRelacaoCalculo vinculos{1, 1};
    vinculos.CarregaMultiplosVinculos(1, 5);
    ASSERT_TRUE(vinculos.SetRangeMultVinculo());
    EXPECT_EQ(Linhas(*vinculos.CdsMultVinculo, "CODIGOEMPRESA;CODIGOFUNCCONTR;VALORSAL"), "1|1|2500;2|1|2000;7|-1|700");
    EXPECT_TRUE(vinculos.VinculoEmpresaAtual());
    EXPECT_EQ(vinculos.PegarIndicadorDescINSS(), "2- Diferença Remun.Teto");
    vinculos.CodigoFuncContr = 3;
    EXPECT_FALSE(vinculos.SetRangeMultVinculo());
    // The failed search has lifted the range, so the row of contract 2 shows again beside the
    // three of worker 101.
    EXPECT_EQ(vinculos.CdsMultVinculo->RecordCount(), 4);
}

// The first day counts: 45 days from 1 March end on 14 April, and 90 days on 29 May.
TEST(Probation, BeginsOnTheDayOfAdmission)
{
    const nFpaODataExperienciaFuncionario_U::TDataExperienciaFuncionario prazo{1, 1, 45, 45, Dia("01/03/2024")};
    EXPECT_EQ(prazo.DataFimExperiencia1(), Dia("14/04/2024"));
    EXPECT_EQ(prazo.DataFimExperiencia2(), Dia("29/05/2024"));
}

// Schedule 1 uses timetable 5 twice and timetable 1, which isn't of the working type, so it has
// one; schedule 2 has both 5 and 6.
TEST_F(Contracts, AnIntermittentWorkerHasOneTimetableOrVariableHours)
{
    CriarContrato(1), CriarContrato(2);
    Incluir("TIPOCONTRATO (CODIGOTIPOCONTR, CATEGESOCIAL)", {"1, 111"});
    Executar("update FUNCCONTRATO set CODIGOTIPOCONTR = 1 where CODIGOFUNCCONTR = 1");
    Incluir("ESCALA (CODIGOESCALA)", {"1", "2"});
    Incluir("HORARIO (CODIGOHORARIO, TIPOHORARIO)", {"1, 2", "5, 1", "6, 1"});
    Incluir("HORARIODETALHE (CODIGOHORARIO, SEQ, HORAENTRADA, HORASAIDA)", {"5, 1, 480, 720"});
    Incluir("ESCALADETALHE",
            {"1, '2024-01-01', 5", "1, '2024-01-02', 5", "1, '2024-01-03', 1", "2, '2024-01-01', 5", "2, '2024-01-02', 6"});
    Incluir("FUNCESCALA", {"1, 1, '2024-01-01', 1, 1", "1, 1, '2024-02-01', 2, 9"});
    Incluir("HORARIOEMPRESA", {"1, 5, 'MANHA', 1", "2, 5, 'OUTRO', 1"});

    const auto regra = nFpaValidaCategESocialVsVinculoHorario_U::TnValidaCategESocialVsVinculoHorario::New();
    EXPECT_THROW(regra->ExecutarValidarCategESocialVsHorario(1, 1, 1, 2), Exception);
    // Each passes for its own reason: type 9, a single working timetable, and a contract without
    // the intermittent category.
    for (const auto &[contrato, jornada, escala] : {std::tuple{1, 9, 2}, {1, 1, 1}, {2, 1, 2}})
        EXPECT_NO_THROW(regra->ExecutarValidarCategESocialVsHorario(1, contrato, jornada, escala));
    // Company 2 has another code for timetable 5, which must not be picked up for company 1.
    EXPECT_EQ(regra->ObterCodigoHorario("0", 1, 1, 1, 1, Dia("01/01/2024")), "MANHA");
    EXPECT_EQ(regra->ObterCodigoHorario("1", 1, 1, 1, 1, Dia("01/01/2024")), "5");
    // Type 9 lets the schedule pass the check, yet with two timetables there is still no code to
    // report.
    EXPECT_EQ(regra->ObterCodigoHorario("0", 1, 1, 9, 2, Dia("01/02/2024")), "");

    using namespace nFpaMontarDescrJornadaESocial_U;
    const TnEscalaJornada fixa{1, 1}, variavel{1, 9}, outra{1, 1};
    TnListaEscalaDescricao textos;
    textos.AddEscala(fixa), textos.AddEscala(variavel);
    textos.CarregarDescricoes();
    // The texts must have been read by CarregarDescricoes already, as the later lookups can't get
    // them from the table.
    Executar("delete from ESCALADETALHE");
    // The times are stored as minutes: 480 is 08:00 and 720 is 12:00. Days with equal hours share
    // one entry.
    EXPECT_EQ(textos.PegarDescricao(fixa), "segunda-feira e terça-feira: 08:00 às 12:00; quarta-feira: Folga");
    EXPECT_EQ(textos.PegarDescricao(variavel), "Jornada variável, conforme escala");
    // outra has the same values as fixa but was never added, so equal values aren't enough to find
    // a text.
    EXPECT_EQ(textos.PegarDescricao(outra), "");
}

// A contract without a dismissal date has to pass a filter that asks for a date on or after the
// given one.
TEST_F(Contracts, ThoseStillEmployedPassAFilterOnTheDismissal)
{
    CriarContrato(1), CriarContrato(2), CriarContrato(3);
    // Contract 2 gets 29 February, as 2024 is a leap year, and contract 3 gets 1 March, the limit
    // itself; contract 1 keeps null.
    Executar("update FUNCCONTRATO set DATADEM = DATE '2024-02-27' + CODIGOFUNCCONTR where CODIGOFUNCCONTR > 1");
    TnPacote pacote("teste");
    pacote.Registrar(
        {"TnFpaDMContratos",
         TnDeclaracao::Ler("TnFpaDMContratos",
                           "CommandText = 'select F.CODIGOEMPRESA, F.CODIGOFUNCCONTR, F.DATADEM from FUNCCONTRATO F order by 2'"),
         FabricarDM<TnDMClientDataSetRescisao>});
    const auto contratos = ExigirDMNovo<TnDMClientDataSet>("TnFpaDMContratos");
    contratos->SetEscolha("DATADEM_MAIORIGUAL", Dia("01/03/2024"));
    contratos->nClientDataSetOpen();
    EXPECT_EQ(Linhas(contratos->nClientDataSet, "CODIGOFUNCCONTR"), "1;3");
}

// Documents 1 and 2 are due on 1 March; 3 begins a day later, and 4 has '0' where the others have
// '1'.
TEST_F(Contracts, AChecklistIsWrittenWholeOrNotAtAll)
{
    CriarContrato(1);
    Incluir("DOCUMENTO", {"1, '1', null", "2, '1', '2024-03-01'", "3, '1', '2024-03-02'", "4, '0', null"});
    const auto incluir = [](const char *data) { TnDMClientDataSetRescisao::IncluirDocumentos(1, 1, Dia(data)); };
    nDMConexao.EsquecerComandos();
    // Makes document 3 impossible to store, so that a checklist containing it fails partway.
    Executar("alter table FUNCDOCITEM add constraint SEMTRES check (CODIGODOC <> 3)");
    // The second call for the same date must add nothing.
    incluir("01/03/2024"), incluir("01/03/2024");
    // Document 3 is due by April and breaks the constraint. The two queries below show that
    // neither the checklist nor its other items remain.
    EXPECT_EQ(ErroDe([&] { incluir("01/04/2024"); }), "Ocorreu erro ao gravar os documentos.");
    EXPECT_EQ(Linhas("select DATAINICIAL, CODIGODOC from FUNCDOCITEM order by 2"), "01/03/2024|1;01/03/2024|2");
    EXPECT_EQ(Linhas("select DATAINICIAL from FUNCDOCUMENTO"), "01/03/2024");
}

}
