#include "nArvoreMenu.h"
#include "nCripto.h"
#include "nDBGrid.h"
#include "nDMPowerParamWizard.h"
#include "nDireitosDoUsuario.h"
#include "nHTTP.h"
#include "nPortalDeTeste.h"
#include "nProgresso.h"
#include "nUsuarioLimitado.h"
#include "nUtilPelvo.h"

namespace {

class Sending : public PortalDeTeste {
protected:
    static void CriarUsuario(int codigo, const char *login, const Variant &email, const Variant &baixa = {})
    {
        InsertRegistro("USUARIO", "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, EMAILUSUARIO, DATABAIXAUSUARIO",
                       {codigo, login, login, Cripto("senha"), email, baixa});
    }
    static QString ChaveDe(int usuario) { return Valor("select PELVOAUTH from USUARIO where CODIGOUSUARIO = ?", {usuario}).AsString(); }
    static void Colocar(int contrato, int estab, const char *nivel, int ano)
    {
        Executar("update or insert into ORGANOGRAMA (CODIGOEMPRESA, CODIGOESTAB, CLASSIFORGAN) values (1, ?, ?)", {estab, nivel});
        Executar("update or insert into FUNCPESSOA (CODIGOFUNCPESSOA, NOMEFUNC, ENDERELETR) values (?, ?, 'f@x')",
                 {contrato, QString("F%1").arg(contrato)});
        Executar(
            "update or insert into FUNCCONTRATO (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOFUNCPESSOA, PERFILTOLVENA) values (1, :C, :C, '1;3')",
            {contrato});
        InsertRegistro("FUNCLOCAL", "CODIGOEMPRESA, CODIGOFUNCCONTR, DATATRANSF, CODIGOESTAB, CLASSIFORGAN",
                       {1, contrato, EncodeDate(ano, 1, 1), estab, nivel});
    }
    TnClientDataSet &Nivel(const char *caption) const
    {
        for (QTableView *tabela : form->findChildren<QTableView *>())
            if (auto *grid = dynamic_cast<TnDBGrid *>(tabela); grid && grid->DataSet()->Caption == caption)
                return grid->setFocus(), *grid->DataSet();
        throw Exception("no such grid");
    }
    static TnServidorDeTeste::TnResposta Soap(const QByteArray &operacao, const QByteArray &dentro)
    {
        return {200,
                "<s:Envelope xmlns:s='s'><s:Body><R><" + operacao + "Result>" + dentro + "</" + operacao
                    + "Result></R></s:Body></s:Envelope>"};
    }
};

}

TEST_F(Sending, APersonSetsAddressAndKeyAndSendsACompanyByKeyboard)
{
    Executar("update OPCAOSISTEMA set PELVOURL = null");
    nDMConexao.ChaveAcessoPortal.clear();
    CriarUsuario(1, "ANA", "ana@x");
    Colocar(1, 1, "1", 2020);
    portal.Respostas = {{200, R"({"chave": "da-ana"})"}, {200, "\"contactId=c-7\""}};
    auto &assistente = Abrir<TnDMPowerParamWizard>("TnZovDPWizardConexoes");
    Tecla(Qt::Key_Right, Qt::AltModifier);
    EXPECT_THAT(Dito(), HasSubstr("Endereço VYK"));
    Digitar(qPrintable(portal.Endereco()));
    Letras("uma-chave-de-mais-de-vinte-letras");
    Tecla(Qt::Key_Right, Qt::AltModifier);
    EXPECT_EQ(Dito(), "");
    EXPECT_EQ(ChaveDe(0), Cripto("uma-chave-de-mais-de-vinte-letras"));

    Tecla(Qt::Key_F9);
    Tecla(Qt::Key_F8);
    EXPECT_EQ(ChaveDe(1), Cripto("da-ana"));
    Tecla(Qt::Key_Right, Qt::AltModifier);

    Digitar("1");
    Tecla(Qt::Key_F9);
    Tecla(Qt::Key_Space);
    Tecla(Qt::Key_F8);
    EXPECT_THAT(assistente.Passo().Processo->Mensagens.Texto().toStdString(), HasSubstr("1 registro(s) sincronizado(s) com sucesso!"));
    for (const char *parte : {"Bearer uma-chave-de", R"("nome":"Aurora-Aurora")", R"("inativo":false)", R"("encerramento":null)"})
        EXPECT_THAT(Pedido(1), HasSubstr(parte));
    EXPECT_EQ(Linhas("select STATUSSINCVYK, CHAVESLOCAIS, IDCONTATO from ESTAB, CONTATOPELVOINTEGRADO"), "1,1;1,c-7");
    EXPECT_EQ(Linhas(Nivel("Empresas"), {"STATUSSINCVYK"}), "Sincronizado");
    EXPECT_EQ(Dito(), "");
    for (const QString &arquivo : FindFileInDir(PegarDirInis(), "*.ini"))
        EXPECT_FALSE(LerArquivo(arquivo).contains("uma-chave"));
}

TEST_F(Sending, OutsideTheWizardTheSettingsAreSavedByTheirOwnButton)
{
    Abrir("TnZovDPConfigurarUrlVyk").Param("pUrlVyk") = "https://portal.example";
    Control(Qt::Key_S);
    EXPECT_EQ(Dito(), "Cadastro de URL atualizado com sucesso!");
    EXPECT_EQ(Linhas("select PELVOURL, PELVOAUTH from OPCAOSISTEMA, USUARIO"), "https://portal.example,") << "the key was not changed";

    // All users' keys go to that address.
    EntrarSemDireitos({"actTnZovDMOpcaoSistema"});
    Abrir("TnZovDPConfigurarUrlVyk").Param("pUrlVyk") = "https://outro.example";
    Control(Qt::Key_S);
    EXPECT_THAT(Dito(), HasSubstr("Só quem pode alterar as opções do sistema"));
    EXPECT_EQ(Linhas("select PELVOURL from OPCAOSISTEMA"), "https://portal.example");
    nDMConexao.CodigoUsuario = 0;
}

TEST_F(Sending, OneFailureAmongBranchesPartnersAndEmployeesKeepsTheOthers)
{
    for (int estab : {2, 3})
        CriarEstabelecimento(1, estab);
    Executar("update ESTAB set DATAENCERATIV = '2020-05-05' where CODIGOESTAB = 3");
    for (int contrato : {1, 2, 3, 4, 5})
        Colocar(contrato, 1, "1", 2020);
    Colocar(1, 2, "8", 2021);
    Colocar(1, 2, "9", 2022);
    Executar("update FUNCCONTRATO set DATADEM = '2023-01-01' where CODIGOFUNCCONTR = 5");
    Executar("insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO) values (1, 1, 'Rui')");
    auto &processo = Abrir("TnZovDPSincronizarEmpresas");
    processo.Param("PCODIGOEMPRESA") = "1";
    processo.Param("PENVIARSOCIOS") = "1";
    Tecla(Qt::Key_F9);
    Tecla(Qt::Key_Space);
    EXPECT_EQ(Linhas(Nivel("Filiais"), {"CODIGOESTAB", "SELECIONADO"}), "1,Sim; 2,Sim");
    Tecla(Qt::Key_Down);
    Nivel("Organogramas").Last();
    EXPECT_EQ(Linhas(Nivel("Funcionários"), {"CLASSIFORGAN", "NOMEFUNC", "PERFILTOLVENADESCR"}), "9,F1,Gerente, Financeiro");
    Nivel("Filiais").First();
    Nivel("Funcionários");
    for (int i = 0; i < 4; ++i)
        Tecla(Qt::Key_Space), Tecla(Qt::Key_Down);
    const QByteArray certo = R"({"Status": true, "SynchWithTolvena": false, "Message": "ok"})";
    portal.Respostas = {{500, ""},
                        {200, "feito"},
                        {200, ""},
                        {200, certo},
                        {500, ""},
                        {200, certo},
                        {200, R"({"Status": false, "Message": "USUÁRIO já vinculado à este cliente", "Errors": []})"}};
    Tecla(Qt::Key_F8);
    for (const char *linha :
         {"Processo concluído com falha: Empresa 1, sócio Rui", "1 registro(s) sincronizado(s) com sucesso! Empresa 1 Filial 1",
          "erros ao sincronizar 1 registro(s)! Empresa 1 Filial 2: O portal não integrou", "O regime tributário",
          "2 registro(s) sincronizado(s) com sucesso! Empresa: 1 Filial: 1 Funcionário: 1 - F1. Mensagem: ok",
          "erros ao sincronizar 1 registro(s)! Empresa: 1 Filial: 1 Funcionário: 2", "inconsistências ao sincronizar 1"})
        EXPECT_THAT(Mensagens(), HasSubstr(linha));
    EXPECT_THAT(Pedido(3), HasSubstr(R"("perfis":[1,3])"));
    EXPECT_EQ(Linhas("select CODIGOFUNCCONTR from FUNCCONTRATO where STATUSSINCVYK = 1 order by 1"), "1; 3");
    EXPECT_EQ(Linhas("select CODIGOESTAB from ESTAB where STATUSSINCVYK = 1"), "1");

    portal.Respostas = {{200, certo}};
    processo.Param("pSINCRONIZARTOLVENA") = "1";
    Tecla(Qt::Key_F8);
    EXPECT_THAT(Mensagens(), HasSubstr("ok, erro ao sincronizar Funcionário no Tolvena"));

    struct NoPerfil : TnRespostas {
        bool ShowModal(TnDM &perfil) override
        {
            const auto janela = Mostrar<TnFrmVisual>(perfil);
            Tecla(Qt::Key_F2);
            Tecla(Qt::Key_Space);
            Control(Qt::Key_S);
            return true;
        }
    } pessoa;
    Nivel("Funcionários").First();
    Tecla(Qt::Key_F2);
    EXPECT_EQ(Linhas("select CODIGOFUNCCONTR from FUNCCONTRATO where PERFILTOLVENA = '3'"), "1");
    EXPECT_EQ(Nivel("Funcionários")["PERFILTOLVENADESCR"].AsString(), "Financeiro");

    Executar("update ESTAB set STATUSSINCVYK = 1 + mod(CODIGOESTAB, 2)"); // the second has changed since it was sent
    processo.Param("PSTATUSSINCVYK") = "0;1;2";
    processo.Executar();
    EXPECT_EQ(Linhas(Nivel("Empresas"), {"STATUSSINCVYK"}), "Ressincronização Pendente");
}

TEST_F(Sending, AnEstablishmentGoesWithItsRegimeClosingAndFormerNumber)
{
    Executar("update ESTAB set DATAENCERATIV = '2024-06-15'");
    CriarEstabelecimento(1, 2);
    Executar("insert into OPCAOECF (CODIGOEMPRESA, CODIGOESTAB, DATAECF, APURAECF, FORMATRIBUTLUCRO) values (1, 1, '2023-01-01', '1', 5)");
    Executar(
        "insert into ESTABHISTORICO (CODIGOEMPRESA, CODIGOESTAB, DATAHISTORICO, NOMEESTABCOMPLETO, TIPOINSCR, INSCRFEDERAL, CODIGOTIPOLOGRAD, "
        "ENDERECOESTAB, NUMENDERESTAB, SIGLAESTADO, CODIGOMUNIC, CODIGOATIVFEDERAL) values (1, 1, '2020-01-01', 'A', 1, '111', 1, 'R', 1, 'SC', 1, '9999-9/99')");
    portal.Respostas = {{200, ""}};
    const std::string ditas = Rodar("TnZovDPSincronizarCadastros", {{"CodigoEmpresa", "1"}});
    for (const char *linha :
         {"Ocorreram erros ao sincronizar 2 registro(s)", "Empresa 1 realizou alteração da inscrição", "Nenhum contato foi integrado"})
        EXPECT_THAT(ditas, HasSubstr(linha));
    for (const char *parte : {R"("regime":3)", R"("inativo":true)", R"("encerramento":"2024-06-15)", R"("inscricaoAnterior":"111")"})
        EXPECT_THAT(Pedido(0), HasSubstr(parte));
    for (const char *parte : {R"("regime":0)", R"("encerramento":null)", R"("inscricaoAnterior":"11.222.333/0002-62")"})
        EXPECT_THAT(Pedido(1), HasSubstr(parte));
}

TEST_F(Sending, OwnersTenantsAndFinancialPersonsGoWithTheirPhoneAndUser)
{
    CriarImovel(1, 10);
    for (int pessoa : {1, 2, 3}) {
        CriarPessoa(pessoa);
        Executar("update or insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA) values (:P, :P)", {pessoa});
        Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, NRENDERECO) values (?, 1, 1, '77')", {pessoa});
    }
    Executar("insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN) values (1, 1, 10, 2)");
    Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (1, 1, 0, '(47) 99999-8881')");
    Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR, PELVO) values (1, 2, 9, 'dono@x', '1')");
    portal.Respostas = {{200, "contactId=9"}};
    Programa() = {.Produto = 2, .Modulo = npmnMob};
    CriarINIProduto().Gravar("Pelvo", "Versao", "1");
    EXPECT_THAT(Rodar("TnZovDPSincronizarCadastros", {{"pTipoPessoa", "2"}}), HasSubstr("Inquilino"));
    EXPECT_THAT(
        Rodar("TnZovDPSincronizarCadastros", {{"pTipoPessoa", "1;2"}, {"pCodigoProprietario", "1..3"}, {"pCodigoInquilino", "1..3"}}),
        HasSubstr("2 registro(s) sincronizado(s) com sucesso Pessoa 1 Pessoa 2 2 usuário(s)"));
    EXPECT_THAT(Pedido(0), testing::AllOf(HasSubstr(R"("ddd":"047")"), HasSubstr(R"("telefone":"999998881")")));
    EXPECT_THAT(Pedido(1), HasSubstr("dono@x"));
    EXPECT_THAT(Pedido(2), testing::AllOf(HasSubstr(R"("ddd":"000")"), HasSubstr(R"("numero":"10")")));

    Programa() = {.Produto = 0, .Modulo = npmnFin};
    CriarINIProduto().Apagar("Pelvo", "Versao");
    Executar("insert into PESSOAFINCLIENTE (CODIGOPESSOAFIN) select CODIGOPESSOAFIN from PESSOAFINANCEIRO where CODIGOPESSOAFIN in (1, 2)");
    Executar("update PESSOAFINANCEIRO set BAIXADO = '1' where CODIGOPESSOAFIN = 2");
    for (int vez = 0; vez < 2; ++vez)
        EXPECT_EQ(Rodar("TnZovDPSincronizarCadastros", {{"pTipoPessoaFinEnviar", 1}}),
                  "1 registro(s) sincronizado(s) com sucesso Pessoa 1");
    EXPECT_EQ(Linhas("select TIPOCONTATO, CHAVESLOCAIS, IDCONTATO from CONTATOPELVOINTEGRADO"), "CLIENTE,1,9");

    Executar("alter table USUARIO add CODIGOREVENDA integer");
    Executar("insert into PESSOAFINREVENDA select CODIGOPESSOAFIN, CODIGOPESSOAFIN + 10 from PESSOAFINANCEIRO");
    EXPECT_EQ(Rodar("TnZovDPSincronizarCadastros", {{"pTipoPessoaFinEnviar", 0}, {"pCodigoRevenda", "12..13"}}),
              "1 registro(s) sincronizado(s) com sucesso Pessoa 3");
}

TEST_F(Sending, EachCustomerGoesOnceWithTheAddressOfToday)
{
    for (const int imovel : {10, 11})
        CriarImovel(1, imovel);
    for (int pessoa : {1, 2, 3, 4}) {
        CriarPessoa(pessoa);
        Executar("update or insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA) values (?, ?)", {pessoa, pessoa == 1 ? 1 : 2});
    }
    for (const auto &[contrato, imovel, pessoa, baixado] : {std::tuple{1, 10, 2, "0"}, {2, 11, 2, "1"}, {3, 11, 3, "1"}, {4, 11, 4, "1"}})
        InsertRegistro("CONTRATO", "CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN, BAIXADO",
                       {1, contrato, imovel, pessoa, baixado});
    Executar("update IMOVEL set NRENDERECO = CODIGOIMOVEL");
    Executar("update PESSOAFINANCEIRO set BAIXADO = '1' where CODIGOPESSOAFIN = 3");
    for (const int contato : {1, 2}) // and no address
        InsertRegistro("PESSOACONTATO", "CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR",
                       {1, contato, 0, QString("(47) 99999-888%1").arg(contato)});
    portal.Respostas = {{200, "contactId=9"}};
    Programa() = {.Produto = 2, .Modulo = npmnMob};
    EXPECT_THAT(
        Rodar("TnZovDPSincronizarCadastros", {{"pTipoPessoa", "1;2"}, {"pCodigoProprietario", "1..4"}, {"pCodigoInquilino", "1..4"}}),
        HasSubstr("3 registro(s) sincronizado(s) com sucesso Pessoa 1 Pessoa 2 Pessoa 4"));
    EXPECT_THAT(Pedido(0), HasSubstr(R"("telefone":"999998881")"));
    EXPECT_THAT(Pedido(1), HasSubstr(R"("numero":"10")"));
    EXPECT_THAT(Pedido(2), HasSubstr(R"("numero":"11")"));
}

TEST_F(Sending, UsersGoToThePortalAndSuccessIsToldOnlyWithoutFailures)
{
    CriarUsuario(1, "ANA", "ana@x");
    CriarUsuario(2, "BIA", "ANA@x");
    CriarUsuario(3, "EVA", "eva@x");
    Executar("update USUARIO set PELVOAUTH = ? where CODIGOUSUARIO = 3", {Cripto("da-eva")});
    CriarUsuario(4, "IVO", " ");
    CriarUsuario(5, "RUI", "rui@x", Date());
    Abrir("TnZovDPSincronizarUsuariosHulmo");
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Mensagens(), "Email ANA@x está vinculado com mais de um usuário, verifique o usuário BIA");
    portal.Respostas = {{500, ""}, {200, R"({"chave": ""})"}};
    Tecla(Qt::Key_F8);
    EXPECT_THAT(Mensagens(), testing::AllOf(HasSubstr("ANA - "), Not(HasSubstr("sucesso"))));
    EXPECT_EQ(Linhas(Modulo().nClientDataSet, {"login", "StatusVyk"}), "ANA,Não Sincronizado; EVA,Sincronizado");
    EXPECT_EQ(ChaveDe(3), Cripto("da-eva")) << "an empty answer takes nothing away";
    Tecla(Qt::Key_F8);
    EXPECT_THAT(Mensagens(), HasSubstr("ANA - O portal não devolveu a chave de acesso."));
    EXPECT_EQ(Linhas(Modulo().nClientDataSet, {"login", "StatusVyk"}), "ANA,Não Sincronizado; EVA,Sincronizado");
    portal.Respostas = {{200, R"({"chave": "nova"})"}};
    Tecla(Qt::Key_F8);
    EXPECT_EQ(Mensagens(), "Processo concluído com sucesso");
}

TEST_F(Sending, TheCentralGetsUnknownUsersAndAtMostFiftyGrantedPermissions)
{
    CriarUsuario(1, "ANA", "ana@x");
    CriarUsuario(2, "EVA", "eva@x");
    Executar("insert into GRUPOUSUARIO (CODIGOGRUPOUSUARIO, DESCRGRUPOUSUARIO) values (7, 'Todos')");
    Executar("insert into USUARIOGRUPOUSU values (7, 1)");
    QByteArray permissoes, direitos;
    for (int i = 100; i < 152; ++i) {
        permissoes += "<string>central:" + QByteArray::number(i) + "</string>";
        direitos +=
            QByteArray::number(qlonglong(TnAction{.Name = QString("actcentral_%1").arg(i)}.CodigoObjeto())) + (i == 100 ? "=2\n" : "=56\n");
    }
    InsertRegistro("GRUPOUSUARIODIREITO", "CODIGOGRUPOUSUARIO, CODIGOMODULO, DIREITO", {7, npmcHulmo, direitos});
    CriarINIProduto().Gravar("Enderecos", "Hulmo", portal.Endereco());
    const QByteArray feito = "<Sucesso>true</Sucesso><Mensagem>feito</Mensagem>";
    portal.Respostas = {Soap("ListarPermissoes", permissoes),
                        Soap("GerarToken", "t"),
                        Soap("BuscarUsuario", "<Codigo>1000</Codigo><Mensagem/>"),
                        Soap("CriarUsuario", feito),
                        Soap("GravarPermissoes", feito),
                        Soap("BuscarUsuario", feito),
                        {500, ""}};
    Abrir("TnZovDPSincronizarUsuariosHulmo");
    Tecla(Qt::Key_F9);
    Tecla(Qt::Key_F6);
    EXPECT_EQ(Mensagens(), "ANA - feito ANA - A central aceita 50 permissões: as demais não foram enviadas. ANA - feito");
    EXPECT_THAT(Dito(), HasSubstr("500"));
    EXPECT_THAT(Pedido(4), testing::AllOf(HasSubstr("central:150"), Not(HasSubstr("central:100")), Not(HasSubstr("central:151"))));
    EXPECT_THAT(Pedido(6), Not(HasSubstr("central:")));
    EXPECT_EQ(portal.Pedidos.back().count("<string"), 50);
}

TEST_F(Sending, TheHelpDesksRefusalsAreErrors)
{
    CriarUsuario(1, "ANA", "ana@x");
    CriarUsuario(2, "EVA", "eva@x", Date());
    CriarUsuario(3, "RUI", "rui@x", Date());
    CriarUsuario(4, "ZOE", "Ana@x", Date()); // Ana's person isn't switched off with her
    CriarINIProduto().Gravar("Enderecos", "MovideskAPI", portal.Endereco());
    respostas.Fila = {"Não", "Sim", "Sim"};
    EXPECT_EQ(Rodar("TnZovDPIntegrarUsuariosMovidesk", {{"pUsuariosMovidesk", "1;2"}}), "");
    portal.Respostas = {{200, "[]"}, {400, ""}, {200, "[]"}, {200, R"([{"id": "9"}])"}};
    EXPECT_THAT(Rodar("TnZovDPIntegrarUsuariosMovidesk", {{"pUsuariosMovidesk", "1;2"}}),
                testing::MatchesRegex(
                    "Usuários Criados: Erro ao criar o usuário ANA .*400.* Usuários Atualizados: RUI .Login: RUI . E-mail: rui@x."));
    EXPECT_EQ(Modulo<TnDMPowerParam>().Mensagens.Quantidade(ntMsgErro), 1);
    EXPECT_THAT(Pedido(4), HasSubstr(R"("isActive":false)"));
    EXPECT_EQ(Rodar("TnZovDPIntegrarUsuariosMovidesk", {{"pUsuariosMovidesk", "2"}}),
              "Nenhum Usuário Atualizado no MoviDesk. Nenhum Novo Usuário Incluído no MoviDesk.");
}

TEST_F(Sending, OnlyTheGridOfKeysChangesTheKeyOfTheRunningLogin)
{
    CriarUsuario(1, "ANA", "ana@x");
    CriarUsuario(2, "RUI", "rui@x", Date());
    TnClientDataSet &chaves = Abrir<TnDMClientDataSet>("TnZovDMOpcaoSistemaVyk").GetDetalhes(0)->nClientDataSet;
    for (const auto &[usuario, emUso] : {std::pair{1, "ch/4ve"}, {0, "nova"}}) {
        chaves.Locate("CODIGOUSUARIO", usuario);
        chaves.Edit();
        chaves["PELVOAUTH"] = "nova";
        chaves.Post();
        EXPECT_EQ(nDMConexao.ChaveAcessoPortal, emUso);
    }
    EXPECT_EQ(Linhas(chaves, {"CODIGOUSUARIO", "PELVOAUTH"}), "0,####; 1,####");
    nDMConexao.CodigoUsuario = 1;
    EXPECT_EQ(Rodar("TnZovDPAlterarChaveAcessoUsuarioPelvo", {{"pChave", "outra"}, {"pSenha", "errada"}}), "Senha inválida");
    EXPECT_EQ(ChaveDe(1), Cripto("nova"));
    Rodar("TnZovDPAlterarChaveAcessoUsuarioPelvo", {{"pChave", "outra"}, {"pSenha", "senha"}});
    EXPECT_EQ(ChaveDe(1), Cripto("outra"));
    EXPECT_EQ(nDMConexao.ChaveAcessoPortal, "nova");
}

TEST_F(Sending, ASilentPortalIsGivenUpWithoutShowingTheKey)
{
    const int limite = std::exchange(TnHTTP::TempoLimite, 200);
    EXPECT_EQ(ErroDe(nUtilPelvo::BuscarTiposDocumento), "127.0.0.1 não respondeu a tempo.");
    nDMConexao.ChaveAcessoPortal = "respondeu"; // as if the network had repeated the address
    EXPECT_EQ(ErroDe(nUtilPelvo::BuscarTiposDocumento), "127.0.0.1 não *** a tempo.");
    TnHTTP::TempoLimite = limite;
}

TEST_F(Sending, APermissionGrantedToAGroupByKeyboardReachesTheCentral)
{
    CriarUsuario(1, "ANA", "ana@x");
    CriarINIProduto().Gravar("Enderecos", "Hulmo", portal.Endereco());
    const auto permissoes = Soap("ListarPermissoes", "<string>boletos:ler</string><string>notas:ler</string>");
    portal.Respostas = {{500, ""}, permissoes};
    Abrir<TnDMClientDataSet>("TnZovDMGrupoUsuario");
    Digitar("Financeiro");
    Tecla(Qt::Key_F6);
    EXPECT_THAT(Dito(), HasSubstr("500"));
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_Down);
    Tecla(Qt::Key_T);
    Control(Qt::Key_S);
    Executar("insert into USUARIOGRUPOUSU select CODIGOGRUPOUSUARIO, 1 from GRUPOUSUARIO");

    // Another right, saved without asking the central, leaves it as it is.
    Abrir<TnDMClientDataSet>("TnZovDMGrupoUsuario");
    form->findChild<QTreeWidget *>()->setFocus();
    Tecla(Qt::Key_N);
    Control(Qt::Key_S);
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_Down);
    const QTreeWidgetItem *no = form->findChild<QTreeWidget *>()->currentItem();
    EXPECT_EQ(no->text(0) + u' ' + no->text(1), "boletos:ler Total");

    const QByteArray feito = "<Sucesso>true</Sucesso><Mensagem>feito</Mensagem>";
    portal.Respostas = {permissoes, Soap("GerarToken", "t"), Soap("BuscarUsuario", feito), Soap("GravarPermissoes", feito)};
    Abrir("TnZovDPSincronizarUsuariosHulmo");
    Tecla(Qt::Key_F9);
    Tecla(Qt::Key_F6);
    EXPECT_EQ(Dito(), "");
    EXPECT_THAT(portal.Pedidos.back().toStdString(), testing::AllOf(HasSubstr("boletos:ler"), Not(HasSubstr("notas:ler"))));
}

TEST_F(Sending, AListedUserIsCorrectedInItsOwnRegistry)
{
    CriarUsuario(1, "ANA", "ana@x.org");
    CriarUsuario(2, "EVA", "eva@x.org");
    Abrir("TnZovDPSincronizarUsuariosHulmo");
    Tecla(Qt::Key_F9);
    Tecla(Qt::Key_Down);
    struct NoCadastro : TnRespostas {
        bool ShowModal(TnDM &usuarios) override
        {
            const auto janela = Mostrar<TnFrmVisual>(usuarios);
            TnClientDataSet &dados = dynamic_cast<TnDMClientDataSet &>(usuarios).nClientDataSet;
            EXPECT_EQ(Linhas(dados, {"NOMEUSUARIO"}), "EVA");
            dados.Edit();
            dados["EMAILUSUARIO"] = "nova@x.org";
            Control(Qt::Key_S);
            return true;
        }
    } pessoa;
    Tecla(Qt::Key_F2);
    EXPECT_EQ(Linhas(Modulo().nClientDataSet, {"emailusuario"}), "ana@x.org; nova@x.org") << qPrintable(pessoa.Perguntas.join(u'|'));
}

TEST_F(Sending, TheWizardStaysOnAStepThatIsAtWork)
{
    struct TnImpaciente : TnFraProgresso {
        void Atualizar() override
        {
            if (visivel && TextoTotal.startsWith("Sincronizando"))
                Tecla(Qt::Key_Right, Qt::AltModifier);
        }
    };
    CriarUsuario(1, "ANA", "ana@x");
    portal.Respostas = {{200, R"({"chave": "da-ana"})"}};
    SetFabricaProgresso([]() -> std::unique_ptr<TnFraProgresso> { return std::make_unique<TnImpaciente>(); });
    auto &assistente = Abrir<TnDMPowerParamWizard>("TnZovDPWizardConexoes");
    Tecla(Qt::Key_Right, Qt::AltModifier);
    Tecla(Qt::Key_F9);
    Tecla(Qt::Key_F8);
    SetFabricaProgresso(nullptr);
    EXPECT_EQ(assistente.Passo().Caption, "Sincronizar Usuários");
    EXPECT_EQ(ChaveDe(1), Cripto("da-ana"));
}
