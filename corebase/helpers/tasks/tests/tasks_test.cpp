/*
 * Checks the menu table, the rights a user gets from his groups and the monthly costs against a
 * test database. The fixture registers classes from small TOML declarations and, after each test,
 * resets what is shared by the whole process: the class list, the logged user and the loaded
 * rights. Within a test the order matters, since later steps build on the rows left by earlier
 * ones.
 */
#include "nCadastrosDeTeste.h"
#include "nClasses.h"
#include "nDireitoUsuario.h"
#include "nKofPermissoes.h"
#include "nKofaMenuMirvaneUpdater.h"
#include "nOrgEntidadeCustos.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"

namespace {

struct Tasks : BancoDeTeste {
    void TearDown() override
    {
        // Registration outlives the test, and a class left behind would add a row to the next
        // test's menu.
        while (!nClassList().empty())
            nUnRegisterClass(nClassList().back()->Nome);
        // The user is reset before the rights are loaded again, or they would be loaded for the
        // user of the test.
        nDMConexao.CodigoUsuario = 0;
        DireitoUsuario().Atualizar();
        BancoDeTeste::TearDown();
    }
    static void Classe(const QString &nome, int tipo, const QString &caption)
    {
        // Declares a single menu entry, so each class accounts for one row.
        const QString toml =
            QString("TipoObjeto = %1\n[[Menus]]\nCategory = '01 X'\nCaption = '%2'\nModulo = 'npmnCtb'").arg(tipo).arg(caption);
        nRegisterClass({nome, TnDeclaracao::Ler(nome, toml.toUtf8()), {}});
    }
};

}

TEST_F(Tasks, TheMenuTableFollowsTheClasses)
{
    QTemporaryDir pasta;
    TnKofaMenuMirvaneUpdater menu(pasta.path());
    // With no packages to open, the run sees just the classes registered here.
    menu.Pacotes.clear();
    const auto rodar = [&] {
        menu.Atualizar();
        return std::tuple(menu.Inserts(), menu.Updates(), menu.Deletes());
    };
    Classe("TnCtbDMUm", 1, "Um");
    Classe("TnCtbDPDois", 3, "Dois");
    // Both rows are new in the first run; the second finds them equal and touches nothing.
    EXPECT_EQ(rodar(), std::tuple(2, 0, 0));
    EXPECT_EQ(rodar(), std::tuple(0, 0, 0));
    // The module is stored as its value plus 1, here "2", and only the class of type 3 counts as a
    // report.
    EXPECT_EQ(Valor("select MODULO || NOMEINTERNO from DIRORAROVIVMENU where RELATORIO = '1'"), "2TnCtbDPDois");
    // Without deletions no file is written.
    EXPECT_TRUE(FindFileInDir(pasta.path()).isEmpty());

    // Prepares one deletion and one update: TnCtbDMUm no longer has a class, and the caption of
    // TnCtbDPDois no longer matches "Dois".
    nUnRegisterClass("TnCtbDMUm");
    Executar("update DIRORAROVIVMENU set LEGENDA = 'Velho'");
    menu.Pacotes = {"nowhere"};
    EXPECT_THROW(menu.Atualizar(), Exception);
    // The package failed before the first write, so even the obsolete row is still there.
    EXPECT_EQ(PegarQtdRegistro("DIRORAROVIVMENU"), 2);
    menu.Pacotes.clear();
    // The file's name carries the time to the minute, so the clock has to stand still.
    FixarRelogio(EncodeDateTime(2024, 3, 5, 14, 7, 0));
    EXPECT_EQ(rodar(), std::tuple(0, 1, 1));
    FixarRelogio({});
    // The ID at the start of the line is left out of the comparison. The caption is "Velho", as
    // the table had it when the run began.
    EXPECT_TRUE(LerArquivo(pasta.filePath("DIRORAROVIVMENUExcluidos_202403051407.log")).endsWith(";2;TnCtbDMUm;Velho;01 X\r\n"));
}

TEST_F(Tasks, AUserHasWhatHisGroupsGive)
{
    CriarEmpresa(1);
    Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO) values (5, 'ana', 'Ana', 'x')");
    InsertRegistro("GRUPOUSUARIO", "CODIGOGRUPOUSUARIO, DESCRGRUPOUSUARIO", {4, "Fiscal"});
    Executar("insert into USUARIOGRUPOUSU values (4, 5)");
    Executar("insert into KOFAGRUPOUSU values (4, 'Fiscal')");
    for (const int id : {1, 2}) {
        InsertRegistro("KOFAATIVIDADES", "ID", {id});
        // The owner's number doesn't fit in 32 bits, so cutting it to an int would show.
        // AssociarFluxos gets this number, not the flow's ID.
        InsertRegistro("KOFAFLUXOS", "ID, OWNERID", {id, 5'000'000'000 + id});
        InsertRegistro("KOFAFLUXOATIVIDADES", "ATIVIDADEID, FLUXOID", {id, id});
    }
    TnKofPermissoesDAO::AssociarFluxos(4, "5000000001");
    // The separator at the end must not add an empty member.
    TnKofPermissoesDAO::AssociarUsuarios(4, "5;");
    // The second entry has no establishment, so the conversion fails.
    EXPECT_THROW(TnKofPermissoesDAO::AssociarEmpresas(4, "(1,1);(2)"), EConvertError);
    TnKofPermissoesDAO::AssociarEmpresas(4, "(1,1)");
    const auto grupos = TnKofPermissoesDAO::GetPermissoes();
    ASSERT_EQ(grupos.size(), 1u);
    EXPECT_EQ(grupos[0].Empresas, QStringList("1-1"));
    EXPECT_EQ(grupos[0].Funcionarios, std::vector<int64_t>{5});
    TnActionList acoes;
    TnKofPermissoes::nKofDoGerarPrincAction(acoes);
    TnDMDireitoUsuario::TnDireitos direitos;
    // Grants everything but one action, so that the last check can tell a single missing bit from
    // none.
    for (const auto &acao : acoes.Itens())
        direitos[acao->CodigoObjeto()] = acao->Name == "agenda_ReabrirAtividade" ? ndNenhum : ndTotal;
    TnDMDireitoUsuario::Gravar(4, npmnMob, direitos);

    TnKofConfiguracaoUsuarioDAO &dao = ConfiguracaoUsuarioDAO();
    // With user code 0 everything is allowed: establishment 2 isn't in the group's list and passes
    // all the same.
    EXPECT_TRUE(dao.EhEstabPermitida(1, 2) && dao.GetConfiguracaoUsuarioLogado().PermissaoAgendaSet.all());
    // The same DAO must now answer for user 5, though nobody sets Refresh here.
    nDMConexao.CodigoUsuario = 5;
    EXPECT_TRUE(dao.EhEstabPermitida(1, 1) && dao.EhAtividadePermitida(1));
    // Activity 2 belongs to flow 2, which the group wasn't given.
    EXPECT_FALSE(dao.EhEstabPermitida(1, 2) || dao.EhAtividadePermitida(2) || TnKofPermissoes::DeveCriarBotaoAgendaTributaria());
    EXPECT_EQ(dao.GetConfiguracaoUsuarioLogado().PermissaoAgendaSet, TnKofPermissaoAgendaSet().set().reset(permAgendaReabrirAtividade));
}

TEST_F(Tasks, MonthlyCostsStandBesideTheCompanysOwnFee)
{
    CriarEmpresa(1);
    CriarEmpresa(2);
    Executar("insert into CFGEMPRESAORG values (1, 10)");
    // February has no row and must appear as 0; April lies after the interval and must not count.
    for (const int mes : {1, 3, 4}) {
        InsertRegistro("TOTALCUSTO", "CODIGOEMPRESA, DATAUSO, TEMPOUSO, CUSTOFIXO", {1, EncodeDate(2024, mes, 1), 6, 300});
        InsertRegistro("TOTALCUSTOAPONT", "CODIGOEMPRESA, DATAUSO, TEMPOUSO, CUSTOFIXO, CUSTOTOTAL",
                       {1, EncodeDate(2024, mes, 1), 6, 300, 400});
    }
    Executar("insert into SERVICOESCRIT (CODIGOSERVICOESCRIT, TIPOSERVICO) values (1, 1)");
    // Client 1 is company 2 and client 2 is company 1, so taking one code for the other would give
    // a fee of 13 instead of 23.
    for (const auto &[cliente, empresa] : {std::pair{1, 2}, {2, 1}}) {
        CriarPessoa(cliente);
        CriarEscritorio();
        InsertRegistro("CLIENTE", "CODIGOCLIENTE, CODIGOEMPRESA", {cliente, empresa});
        for (const int mes : {2, 3}) {
            // Serves as number and as value of the note: client 2 in March gives 2 * 10 + 3 = 23.
            const int nota = cliente * 10 + mes;
            InsertRegistro("SERVICONOTA", "CODIGOESCRIT, SERIENS, NUMERONS, CODIGOCLIENTE, DATAEMISSAONS",
                           {1, "A", nota, cliente, EncodeDate(2024, mes, 28)});
            InsertRegistro("SERVICONOTAITEM", "CODIGOESCRIT, SERIENS, NUMERONS, CODIGOSERVICOESCRIT, VALORTOTALSERVNOTAITEM",
                           {1, "A", nota, 1, nota});
        }
    }
    nOrgEntidadeCustoAcompMensal::TnDadosCustoTempo uso;
    nOrgEntidadeTabelaCustosAcompMensal::TnDadosCustoTempo apontados;
    // The value expected in January and March. With the margin of 10, 300 gives 330 and 300 + 100
    // gives 440; 0 stands for a listing that the source can't supply.
    const std::tuple<TnCustosMensais *, TnListarCustoTempo, double> casos[] = {
        {&uso, ctHoras, 6},       {&uso, ctCustoFixoMargemLucro, 330}, {&uso, ctFixoMaisVariavel, 0},
        {&apontados, ctHoras, 0}, {&apontados, ctCustoFixo, 300},      {&apontados, ctFixoMaisVariavelMargemLucro, 440}};
    for (const auto &[custos, listar, valor] : casos) {
        // Days inside the months show that whole months are read: the costs of 1 January and the
        // notes of 28 March count.
        custos->DataInicial = EncodeDate(2024, 1, 20);
        custos->DataFinal = EncodeDate(2024, 3, 2);
        custos->Listar = listar;
        custos->CarregaDados();
        EXPECT_EQ(custos->Totais, (std::vector{valor, 0.0, valor}));
        ASSERT_EQ(custos->Dados.size(), size_t(valor > 0));
        if (valor > 0) {
            // Two months with a value, spread over three: 330 gives 220.
            EXPECT_DOUBLE_EQ(custos->Dados[0].Media, valor * 2 / 3);
            EXPECT_EQ(custos->Dados[0].ValorHonorario, 23);
        }
    }
}
