/*
 * Checks three registries against a test database: the dated accounting places of employees, the
 * eSocial phases and the other companies made from persons. The tests fill tables, call the
 * routines and compare their results, the rows stored and the messages that TnRespostas collects.
 * Steps within a test build on the rows left by earlier ones, so their order matters.
 */
#include "nContabilDeTeste.h"
#include "nDialogos.h"
#include "nUtilDataFaseamentoeSocial_U.h"
#include "nUtilFuncLocalCTB_U.h"
#include "nUtilOutraEmpresa_U.h"

using nUtilDataFaseamentoeSocial_U::ControleDataFaseamentoeSocial;
using nUtilOutraEmpresa_U::TnOutraEmpresa;
using PayrollRegistries = ContabilDeTeste;

TEST_F(PayrollRegistries, AnEmployeesPlacesChangeOnlyAtTheEndOfTheirHistory)
{
    auto &local = nUtilFuncLocalCTB_U::ControleFuncLocalCtb();
    // This row is later than those of employee 8 below and must not block them, as the history is
    // checked per employee.
    local.GerarNovoHistorico(1, 9, 3, 0, Dia("01/01/2025"));
    local.GerarNovoHistorico(1, 8, 5, 0, Dia("01/01/2020"));
    local.GerarNovoHistorico(1, 8, 7, 1, Dia("01/07/2020"));
    const auto em = [&](const char *dia) {
        local.SetDataOpcao(Dia(dia));
        return std::tuple(local.CodigoLocalCTB, local.LocalCtbRateio);
    };
    EXPECT_EQ(em("30/06/2020"), std::tuple(5, 0));
    EXPECT_EQ(em("31/12/2019"), std::tuple(0, 0));
    EXPECT_EQ(em("01/07/2020"), std::tuple(7, 1));
    // The date was read just before, so the new values show only if the write has dropped the
    // cached key.
    local.AtualizarHistorico(1, 8, 6, 2, Dia("01/07/2020"));
    EXPECT_EQ(em("01/07/2020"), std::tuple(6, 2));

    TnRespostas pessoa;
    // The first two dates lie before the row of 01/07/2020. The third passes that check and is
    // refused because its own date is taken.
    EXPECT_THROW(local.GerarNovoHistorico(1, 8, 1, 0, Dia("01/03/2020")), EAbort);
    EXPECT_THROW(local.AtualizarHistorico(1, 8, 1, 0, Dia("01/01/2020")), EAbort);
    EXPECT_THROW(local.GerarNovoHistorico(1, 8, 1, 0, Dia("01/07/2020")), EAbort);
    const QString superior = "Existe histórico em Data Superior para o Funcionário 8. Verifique!";
    EXPECT_EQ(pessoa.Perguntas, (QStringList{superior, superior, "Existe histórico com a mesma Data para o Funcionário 8. Verifique!"}));
    // The refused calls left no trace: 5 and the updated 6 belong to employee 8, 3 to employee 9.
    EXPECT_EQ(Linhas("select CODIGOLOCALCTB from FUNCLOCALCTB order by DATAOPCAO"), "5;6;3");
}

TEST_F(PayrollRegistries, AMissingESocialPhaseCountsAsReachedAfterAWarning)
{
    Incluir("ESOCIALFASEAMENTO", "TIPOAMBIENTE, CODIGOFASEAMENTO, TIPOEVENTO, DATA, DATAENVIO",
            {{1, 2, 3, Dia("01/05/2021"), Dia("10/05/2021")}});
    auto &fases = ControleDataFaseamentoeSocial();
    TnRespostas pessoa;
    EXPECT_FALSE(fases.AtendeFaseamento(1, 2, Dia("30/04/2021"), 3));
    EXPECT_TRUE(fases.AtendeFaseamento(1, 2, Dia("01/05/2021"), 3));
    // The same day reaches DATA but not DATAENVIO, which is 10/05/2021.
    EXPECT_FALSE(fases.AtendeFaseamentoEnvio(1, 2, Dia("01/05/2021"), 3));
    // Environment 4 has no row either, yet it counts as reached without a message; the missing
    // phase in environment 1 below gives one.
    EXPECT_TRUE(fases.AtendeFaseamento(4, 2, Dia("30/04/2021"), 3));
    EXPECT_TRUE(pessoa.Perguntas.isEmpty());
    EXPECT_TRUE(fases.AtendeFaseamento(1, 3, Dia("30/04/2021"), 2));
    EXPECT_EQ(pessoa.Perguntas, QStringList{"O campo Faseamento nas configurações do eSocial está nulo. Favor verificar."});
}

TEST_F(PayrollRegistries, ARepeatedPhaseLeavesNoHalfTable)
{
    // Without its key the table accepts the two equal rows.
    Executar("alter table ESOCIALFASEAMENTO drop constraint PKESOCIALFASEAMENTO");
    Incluir("ESOCIALFASEAMENTO", "TIPOAMBIENTE, CODIGOFASEAMENTO, TIPOEVENTO", {{1, 1, 1}, {1, 1, 1}, {1, 2, 3}});
    // The phase asked for is not the repeated one, so the error comes from reading the others
    // along with it. The second round shows that a failed read is not kept as a finished one.
    for (int vez = 0; vez < 2; ++vez)
        EXPECT_THROW(ControleDataFaseamentoeSocial().PegarFaseamento(1, 2, 3), Exception);
    Executar("delete from ESOCIALFASEAMENTO where TIPOEVENTO = 1");
    EXPECT_TRUE(ControleDataFaseamentoeSocial().PegarFaseamento(1, 2, 3));
}

TEST_F(PayrollRegistries, APersonBecomesAnOtherCompanyOnce)
{
    Incluir("PESSOA", "CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, INSCRFEDERAL",
            {{7, "Ana", 1, "529.982.247-25"}, {8, "Aurora", 2, "11.222.333/0001-81"}, {9, "Sem Registro", 3, {}}});
    // Code 2 is taken, so the new other companies get 1 and then 3.
    Incluir("OUTRAEMPRESA", "CODIGOOUTEMP", {{2}});
    Incluir("LOCALCONTABIL", "CODIGOEMPRESA, CODIGOLOCALCTB", {{2, 6}, {2, 4}});
    TnOutraEmpresa primeira(1, "A"), segunda(2, "B");
    EXPECT_EQ(primeira.BuscarOuInserirOutraEmpresa(99), 0);
    EXPECT_FALSE(primeira.PossuiCadastroOutraEmpEmp(8, false));
    EXPECT_EQ(primeira.BuscarOuInserirOutraEmpresa(7), 1);
    EXPECT_EQ(primeira.BuscarOuInserirOutraEmpresa(7), 1);
    EXPECT_TRUE(primeira.PossuiCadastroOutraEmpEmp(7, false));
    EXPECT_EQ(segunda.BuscarOuInserirOutraEmpresa(7), 1);
    // Adds Aurora as other company 3 but no link, which the two lists below confirm.
    EXPECT_FALSE(primeira.PossuiCadastroOutraEmpEmp(8, true));
    EXPECT_EQ(Linhas("select CODIGOOUTEMP, NOMEOUTEMP, TIPOINSCR from OUTRAEMPRESA order by 1"), "1 Ana 4;2 - -;3 Aurora 2");
    EXPECT_EQ(Linhas("select CODIGOEMPRESA, CODIGOOUTEMP, TIPOOUTEMP, CODIGOTABCTB, CODIGOLOCALCTB from OUTRAEMPEMP order by 1"),
              "1 1 3 0 0;2 1 2 0 4");

    // The row with code 2 has no registration either, but its name is null and does not match, so
    // a new one is added.
    EXPECT_EQ(primeira.BuscarOuInserirOutraEmpresa(9), 4);
    EXPECT_EQ(primeira.BuscarOuInserirOutraEmpresa(9), 4) << "known by the name";

    nDMConexao.EsquecerComandos();
    // The links so far are to 1 and 4, so the constraint can be added. Aurora is then found as 3
    // and only the insert of the link fails, which is why the message names OUTRAEMPEMP.
    Executar("alter table OUTRAEMPEMP add constraint SOAPRIMEIRA check (CODIGOOUTEMP <> 3)");
    const std::string erro = ErroDe([&] { primeira.BuscarOuInserirOutraEmpresa(8); });
    EXPECT_TRUE(erro.starts_with("Ocorreu um problema ao tentar inserir registros nas tabelas OUTRAEMPEMP!\r\nMensagem original: "))
        << erro;
}
