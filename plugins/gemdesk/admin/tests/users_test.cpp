/*
 * Tests of user administration: creating, changing and deleting users, their passwords, company
 * filters, cost history, the help desk and the support lists. They work through the fixture's
 * helpers, which fill the dataset, queue dialogue answers and return the error text, starting with
 * the field at fault where there is one. A refused save leaves the record in edit, so a following
 * Gravar carries on with the same values unless the test cancels first. Codes count up from 1 in
 * order of creation, as 0 belongs to the administrator. Several tests read the tables directly to
 * see what was really stored.
 */
#include "nAcessoEmpresas.h"
#include "nAdministracao.h"
#include "nCripto.h"
#include "nLogin.h"
#include "nUsuarioLimitado.h"

using testing::HasSubstr;
using Usuarios = Administracao;

TEST_F(Usuarios, ALoginIsOnePersonsAndItsPasswordIsConfirmed)
{
    ASSERT_EQ(IncluirUsuario("ana"), "");
    // One refusal per rule: a login that equals ANA once trimmed and in capitals, the reserved
    // login, the reserved code 0, a confirmation that differs only in the case of one letter,
    // notifications without a key, and an interval of 9 where 10 is the least.
    const std::tuple<const char *, Valores, const char *> recusas[] = {
        {"Ana ", {}, "NOMEUSUARIO"},
        {"administrador", {}, "NOMEUSUARIO"},
        {"BIA", {{"CODIGOUSUARIO", 0}}, "CODIGOUSUARIO"},
        {"BIA", {{"CONFIRMARSENHA", "s3gredO"}}, "SENHAUSUARIO"},
        {"BIA", {{"PELVOCONSULTARDOCSRECEBIDOS", "1"}}, "PELVOCONSULTARDOCSRECEBIDOS"},
        {"BIA", {{"PELVOAUTH", "k"}, {"PELVOCONSULTARDOCSRECEBIDOS", "1"}, {"PELVOINTERVCONSULTAS", 9}}, "PELVOINTERVCONSULTAS"}};
    for (const auto &[login, valores, campo] : recusas)
        EXPECT_EQ(IncluirUsuario(login, valores).section(':', 0, 0), campo) << login;
    // Goes on with the BIA that was refused last, so only the interval has to be put right. Ten
    // itself is accepted.
    EXPECT_EQ(Gravar({{"PELVOINTERVCONSULTAS", 10}}), "");
    EXPECT_EQ(Linhas("select PELVOCONSULTARDOCSRECEBIDOS, PELVOINTERVCONSULTAS from USUARIO where NOMEUSUARIO = 'BIA'"), "1,10");
    EXPECT_EQ(Gravar({{"NOMEUSUARIOCOMPL", "Beatriz"}}), "");
    EntrarNoSistema("bia", "s3gredo");
    // The login takes the key into the session, and when users change their own record the save
    // renews it there, as the next lines check.
    EXPECT_EQ(nDMConexao.ChaveAcessoPortal, "k");
    EntrarSemDireitos({}, nDMConexao.CodigoUsuario);
    EXPECT_EQ(Gravar({{"PELVOAUTH", "outra"}}), "");
    EXPECT_EQ(nDMConexao.ChaveAcessoPortal, "outra");
    // The pattern covers the password, its misspelt confirmation and the new key. None of them may
    // show up in the log's descriptions.
    EXPECT_FALSE(Linhas("select DESCRICAO from LOGDESCR").contains(QRegularExpression("s3gred|outra")));
}

TEST_F(Usuarios, APasswordIsNeverStoredInClear)
{
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    EXPECT_FALSE(dm->PodeAlterarEnabled(dm->Campo("SENHAUSUARIO"))) << "it changes in its own window from now on";
    ASSERT_EQ(Gravar({{"SENHAUSUARIO", "nova22"}}), "");
    // A save that leaves the password alone must not convert the stored form a second time. The
    // login at the end would fail if it did.
    ASSERT_EQ(Gravar({{"NOMEUSUARIOCOMPL", "Ana Maria"}}), "");
    EXPECT_FALSE(Linhas("select SENHAUSUARIO from USUARIO").contains("nova22"));
    EXPECT_NO_THROW(EntrarNoSistema("ana", "nova22"));
}

TEST_F(Usuarios, WhoWasDeletedSeesNothingMore)
{
    CriarEmpresa(10);
    ASSERT_EQ(IncluirUsuario("ANA", {{"FILTROEMPRESA", "CodigoEmpresa = 10"}}), "");
    EntrarSemDireitos({}, 1);
    EXPECT_NO_THROW(TnAcessoEmpresas());
    // Removes the row behind the back of the running session. Without a user there is no filter to
    // read, and that must end in an error rather than in access to every company.
    Executar("delete from USUARIO where CODIGOUSUARIO = 1");
    EXPECT_THROW(TnAcessoEmpresas(), Exception);
}

TEST_F(Usuarios, TheCompanyFilterIsEncipheredForItsUserAlone)
{
    CriarEmpresa(10);
    CriarEmpresa(11);
    // The blanks around the filter are dropped before it is enciphered.
    ASSERT_EQ(IncluirUsuario("ANA", {{"FILTROEMPRESA", " CodigoEmpresa=10 "}}), "");
    // Saves another field only. The stored filter has to stay the same cipher text, neither
    // written in clear nor enciphered twice.
    ASSERT_EQ(Gravar({{"NIVELUSUARIO", 2}}), "");
    EXPECT_EQ(dm->Campo("FILTROEMPRESA").Text(false), "CodigoEmpresa=10");
    // The user's code is part of the key, so the same filter reads differently in the table for
    // each user and can't be copied from one to another.
    EXPECT_EQ(Linhas("select FILTROEMPRESA from USUARIO where CODIGOUSUARIO = 1"), Cripto("CodigoEmpresa=10", 1, "1"));
    ASSERT_EQ(Gravar({{"FILTROEMPRESA", "CodigoEmpresa=11"}}), "");
    EXPECT_EQ(Linhas("select FILTROEMPRESA from USUARIO where CODIGOUSUARIO = 1"), Cripto("CodigoEmpresa=11", 1, "1"));
}

TEST_F(Usuarios, TheListOpensHoweverManyGroupsOneOfThemHas)
{
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    // Thirty names of 25 characters make 750, more than the GRUPOS column takes even before
    // separators. The list has to open with the text cut at 500.
    for (int grupo = 101; grupo <= 130; ++grupo) {
        Executar("insert into GRUPOUSUARIO values (?, ?)", {grupo, QString("Auxiliares da unidade %1").arg(grupo)});
        Executar("insert into USUARIOGRUPOUSU values (?, 1)", {grupo});
    }
    dm->Refresh();
    ASSERT_TRUE(dm->nClientDataSet.Locate("CODIGOUSUARIO", 1));
    EXPECT_EQ(dm->Campo("GRUPOS").AsString().size(), 500);
}

TEST_F(Usuarios, AFilterThatLetsNobodyWorkIsRefusedWhenItIsSaved)
{
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    // The first filter is no expression at all, the second names a column that doesn't exist.
    for (const char *filtro : {"somente empresa 1", "CodigoEmpres = 1"})
        EXPECT_EQ(Gravar({{"FILTROEMPRESA", filtro}}).section(':', 0, 0), "FILTROEMPRESA") << filtro;
    // This one can be read but matches no company, so it is a question and not an error. The
    // answer Não turns it into a refusal at the field.
    EXPECT_EQ(Gravar({{"FILTROEMPRESA", "CodigoEmpresa = 999"}}, {"Não"}).section(':', 0, 0), "FILTROEMPRESA") << "none is registered";
    EXPECT_EQ(Gravar({{"FILTROEMPRESA", "CodigoEmpresa = 1"}}), "");
    EXPECT_EQ(Gravar({{"FILTROEMPRESA", {}}}), "");
}

TEST_F(Usuarios, TheAdministratorStaysAndOnlyWhoGivesRightsChangesAccess)
{
    for (const char *login : {"ANA", "BIA"})
        ASSERT_EQ(IncluirUsuario(login), "");
    // Gives the right current password of the user, so a refusal can come only from the missing
    // right to change someone else's.
    const auto senha = [&](const char *login) {
        return Rodar("TnZovDPAlterarSenhaUsuario",
                     {{"pUsuario", login}, {"pSenhaAtual", "s3gredo"}, {"pSenhaNova", "outra"}, {"pConfirmSenhaNova", "outra"}});
    };
    // The first pass takes away the action that grants rights, the second takes away nothing. What
    // concerns the administrator is refused in both; the filter and the password of BIA only in
    // the first.
    for (const bool daDireitos : {false, true}) {
        EntrarSemDireitos(daDireitos ? QStringList() : QStringList{"actTnZovDMGrupoUsuario"}, 1);
        Abrir("TnZovDMUsuario");
        ASSERT_TRUE(dm->BuscarRegistro({0}));
        EXPECT_EQ(Gravar({{"EMAILUSUARIO", "a@b"}, {"DATABAIXAUSUARIO", Date()}}).section(':', 0, 0), "DATABAIXAUSUARIO");
        // The refused save leaves the record in edit, and this drops the change so that the delete
        // is tested by itself.
        dm->nClientDataSet.Cancel();
        EXPECT_THROW(dm->nClientDataSet.Delete(), Exception);
        ASSERT_TRUE(dm->BuscarRegistro({2}));
        EXPECT_EQ(Gravar({{"FILTROEMPRESA", "CodigoEmpresa = 1"}}).section(':', 0, 0), daDireitos ? "" : "FILTROEMPRESA");
        dm->nClientDataSet.Cancel();
        EXPECT_EQ(senha("BIA"), daDireitos ? "" : "Só quem concede direitos altera a senha de outra pessoa.");
    }
    EXPECT_EQ(Linhas("select DATABAIXAUSUARIO from USUARIO where CODIGOUSUARIO = 0"), "");
    // Writes off everybody, the administrator included, past the checks of the form.
    Executar("update USUARIO set DATABAIXAUSUARIO = '2020-01-01'");
    nDMConexao.CodigoUsuario = 0;
    ASSERT_EQ(Rodar("TnZovDPAlterarSenhaUsuario", {{"pUsuario", "ADMINISTRADOR"}, {"pSenhaNova", "a"}, {"pConfirmSenhaNova", "a"}}), "");
    EXPECT_NO_THROW(EntrarNoSistema("administrador", "a")) << "an older version had let somebody write it off";
    // The password is right, since the second pass of the loop set it. What keeps BIA out is the
    // date of the write-off.
    EXPECT_THROW(EntrarNoSistema("bia", "outra"), Exception);
}

TEST_F(Usuarios, ACostHasItsHistoryWhichGoesWithTheUser)
{
    ASSERT_EQ(IncluirUsuario("ANA", {{"CUSTOHORA", 10}, {"STATUSSINCVYK", 1}}), "");
    // A new cost asks for the date from which it holds, and cancelling that question cancels the
    // save. The record stays in edit, so the next call saves the same 20 with a date.
    EXPECT_EQ(Gravar({{"CUSTOHORA", 20}}, {"Cancelar"}), "Operação cancelada pelo Usuário.");
    EXPECT_EQ(Gravar({}, {"pData=01/01/2099"}), "");
    EXPECT_EQ(Linhas("select CUSTOHORA from USUARIOHISTORICO order by DATAHISTORICO"), "10; 20");
    // The first delete is declined and ends in EAbort with the user still there; the second goes
    // through and takes the history along.
    respostas.Fila = {"Não", "Sim"};
    EXPECT_THROW(dm->nClientDataSet.Delete(), EAbort);
    dm->nClientDataSet.Delete();
    EXPECT_EQ(Linhas("select count(*) from USUARIOHISTORICO"), "0");
}

TEST_F(Usuarios, TheRealEstateProductKeepsNoHistory)
{
    // The package is closed before the product changes and opened afterwards, so that its modules
    // are set up for the other product.
    FecharPacote("gemdesk");
    Programa() = {};
    AbrirPacote("gemdesk");
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    EXPECT_EQ(dm->nClientDataSet.FindField("TEMPOTOLERANCIA"), nullptr);
    // The daily hours are filled in with 0 for a new user, and creating the user writes no history
    // row.
    EXPECT_EQ(Linhas("select HORADIARIA, (select count(*) from USUARIOHISTORICO) from USUARIO where CODIGOUSUARIO = 1"), "0,0");
}

TEST_F(Usuarios, TheHelpDeskFollowsAnAddressAndCannotUndoASave)
{
    TnServidorDeTeste movidesk;
    Configurar("Enderecos", "MovideskAPI", movidesk.Endereco());
    ASSERT_EQ(IncluirUsuario("BIA"), "");
    EXPECT_TRUE(movidesk.Pedidos.empty()) << "without a token it is off";
    Executar("update USUARIO set EMAILUSUARIO = 'bia@example.org' where NOMEUSUARIO = 'BIA'");
    Executar("update OPCAOSISTEMA set TOKENMOVIDESK = ?", {Cripto("t&k")});
    // The empty list says that the help desk knows nobody under this address. The second request
    // therefore creates the person, with the & of the token escaped as %26.
    movidesk.Respostas = {{200, "[]"}};
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    EXPECT_THAT(movidesk.Pedidos.at(1).toStdString(), HasSubstr("POST /persons?token=t%26k "));

    movidesk.Pedidos.clear();
    // The queued answers are for the lookup of the new address, the lookup of the old one and the
    // first update. Both persons exist, so the new one is made active and then the old one
    // inactive, four requests in all.
    movidesk.Respostas = {{200, R"([{"id":"novo"}])"}, {200, R"([{"id":"velho"}])"}, {200, ""}};
    ASSERT_EQ(Gravar({{"EMAILUSUARIO", "lima@example.org"}}), "");
    ASSERT_EQ(movidesk.Pedidos.size(), 4u);
    EXPECT_THAT(movidesk.Pedidos[2].toStdString(), testing::ContainsRegex("PATCH .*id=novo.*lima@.*isActive\":true"));
    EXPECT_THAT(movidesk.Pedidos[3].toStdString(), testing::ContainsRegex("PATCH .*id=velho.*ana@.*isActive\":false"));

    // The help desk fails after the row was written. The person sees the error, but the save
    // counts as done and the name stays changed.
    movidesk.Respostas = {{500, ""}};
    EXPECT_EQ(Gravar({{"NOMEUSUARIOCOMPL", "Ana Maria"}}), "");
    EXPECT_THAT(respostas.Perguntas.join(' ').toStdString(), HasSubstr("500"));
    EXPECT_EQ(Linhas("select NOMEUSUARIOCOMPL from USUARIO where CODIGOUSUARIO = 2"), "Ana Maria");

    // The person of an address that an active colleague has stays on.
    Executar("update USUARIO set EMAILUSUARIO = 'lima@example.org' where NOMEUSUARIO = 'BIA'");
    movidesk.Pedidos.clear();
    EXPECT_EQ(Gravar({{"DATABAIXAUSUARIO", Date()}}), "");
    EXPECT_TRUE(movidesk.Pedidos.empty());
}

TEST_F(Usuarios, OnlyTheAdministratorChangesAPasswordWithoutKnowingIt)
{
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    const auto alterar = [&](const char *login, const char *atual, const char *nova, const char *confirmacao) {
        return Rodar("TnZovDPAlterarSenhaUsuario",
                     {{"pUsuario", login}, {"pSenhaAtual", atual}, {"pSenhaNova", nova}, {"pConfirmSenhaNova", confirmacao}});
    };
    EXPECT_EQ(alterar("ana", "", "um", "um"), "");
    EntrarNoSistema("ana", "um");
    EXPECT_EQ(alterar("ana", "errada", "dois", "dois"), "A senha informada não confere.");
    EXPECT_EQ(alterar("ana", "um", "dois", "2"), "A senha e a sua confirmação não conferem.");
    // The quotes reach the lookup as part of the name, so they match no user instead of changing
    // the condition.
    EXPECT_EQ(alterar("' or ''='", "um", "dois", "dois"), "Usuário não cadastrado.");
    EXPECT_EQ(alterar("ana", "um", "dois", "dois"), "");
    EXPECT_NO_THROW(EntrarNoSistema("ana", "dois"));
}

TEST_F(Usuarios, TheCentralIsAskedOnlyForWhoKnowsThePassword)
{
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    EntrarNoSistema("ana", "s3gredo");
    TnServidorDeTeste central;
    Configurar("Enderecos", "Hulmo", central.Endereco());
    central.Respostas = {
        {200, "<Envelope><Body><R><GerarTokenResult>abc</GerarTokenResult></R></Body></Envelope>"},
        {200, "<Envelope><Body><R><AutenticarUsuarioResult><Mensagem>Pronto</Mensagem></AutenticarUsuarioResult></R></Body></Envelope>"}};
    // A wrong password is turned down here, before anything is sent. If it had reached the
    // central, it would have used up the first answer and shifted the requests checked below.
    EXPECT_EQ(Rodar("TnZovDPAutenticarUsuarioCentral", {{"pUsuario", "ana"}, {"pSenha", "x"}}), "A senha informada não confere.");
    EXPECT_EQ(Rodar("TnZovDPAutenticarUsuarioCentral", {{"pUsuario", "ana"}, {"pSenha", "s3gredo"}}), "Pronto");
    // The first request fetches the token, the second carries it together with the user's address.
    EXPECT_THAT(central.Pedidos.at(1).toStdString(), HasSubstr("<token>abc</token><email>ana@example.org</email>"));
}

TEST_F(Usuarios, SupportSeesTheWorkOfItsAttendantsAndNoUserOfAFormerClient)
{
    for (const char *login : {"ANA", "BIA"})
        ASSERT_EQ(IncluirUsuario(login), "");
    Executar("insert into CLIENTE (CODIGOCLIENTE, CLIENTEATIVO) values (7, '0')");
    // Everyone is marked busy and only BIA belongs to client 7, who is inactive. BIA has to vanish
    // from the list, while users without a client stay.
    Executar("update USUARIO set STATUSUSUARIO = 'O', CODIGOCLIENTE = iif(CODIGOUSUARIO = 2, 7, null)");
    Executar("insert into ATENDIMENTO (NUMEROATENDIMENTO, CODIGOUSUARIOATENDENTE, STATUSATENDIMENTO) values (1, 1, 'A')");
    Executar("insert into ATENDIMENTO (NUMEROATENDIMENTO, CODIGOUSUARIOATENDENTE, STATUSATENDIMENTO) values (2, 1, 'C')");
    // Has to come before the modules are opened, because they add their support columns and
    // buttons while they are being created.
    Programa().Modulo = npmnVKD;
    TnClientDataSet &lista = Abrir("TnZovDCusuario");
    dm->Form()->FindAction("actAtualizarStatus")->Execute();
    // Only the call with status A counts, so ANA has one open. The administrator gets no status,
    // as the refresh starts at code 1.
    EXPECT_EQ(Mostrado(lista, {"NOMEUSUARIO", "STATUS"}), "ADMINISTRADOR,; ANA,At: 1 Ocupado");
    EXPECT_TRUE(Abrir("TnCatDCUsuarioRevenda").IsEmpty());
    EXPECT_NE(Abrir("TnZovDMUsuario").FindField("ENDERECOVNC"), nullptr);
}
