// What works on a second database, and the dead archive.
#include "nCadastrosDeTeste.h"
#include "nCripto.h"
#include "nDialogos.h"
#include "nDuasEmpresas.h"
#include "nLogin.h"
#include "nServicoArquivoMorto.h"
#include "nTransferirRemoto.h"
#include "nUsuarioLimitado.h"
#include "nUtilArquivo.h"
#include "nLogDB.h"
#include "nZovDPTrocarChavePrimariaTabela_U.h"

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

namespace {

// Fixture whose second database is a file beside the first. The test process has one global
// connection, nDMConexao, so looking into the other file means moving that connection there and
// back.
class Databases : public DuasEmpresas {
protected:
    // Cuts the last part off the path: "/tmp/x/a.fdb" gives "/tmp/x".
    QString Pasta() const { return Arquivo().section('/', 0, -2); }
    // The name has to agree with the default "outra" of Separar, as that process is given only the
    // base name and makes this file from it.
    QString Outro() const { return Pasta() + "/outra.fdb"; }
    /// Does something in the second database, and checks that one too.
    void NaOutra(const std::function<void()> &acao)
    {
        // A copy taken before the connection moves. Everything but the file name is reused for the
        // other database, and the last step needs it to get back.
        const TnConfigBanco propria = nDMConexao.Config();
        TnConfigBanco config = propria;
        config.Banco = Outro();
        nDMConexao.Conectar(config);
        acao();
        Conferir(nDMConexao);
        nDMConexao.Conectar(propria);
    }
    // Splits off company 2 and returns the text of the process; a refusal comes back with a
    // leading "!". The tests use tipo 0 for a plain split, 1 for a hand-over without strangers and
    // 2 for anonymous names. The entries of ditas answer its questions in order, so an empty list
    // means that none is expected.
    std::string Separar(int tipo, const QString &nome = "outra", std::initializer_list<QString> ditas = {"Sim"})
    {
        return Rodar(
            "TnZovDPSepararEmpresa",
            {{"pCodigoEmpresa", "2"}, {"pTipoSeparacao", tipo}, {"pNomeBaseDestino", nome}, {"pDesabilitarUsuariosChatOnline", "1"}},
            ditas);
    }
};

// Both databases start out equal. The exchange rewrites the one in pBase, which is the second,
// while the connected one only supplies the codes and texts to relate to. So a change is checked
// through NaOutra, and the own database has to stay as it was. In the grid the plain key columns
// hold the present code and those ending in _D the new one.
class KeyExchange : public Databases {
protected:
    using TnTroca = nZovDPTrocarChavePrimariaTabela_U::TnZovDPTrocarChavePrimariaTabela;

    void SetUp() override
    {
        Databases::SetUp();
        const TnConfigBanco config = nDMConexao.Config();
        // The file is copied while the connection is closed, so that the copy has everything the
        // base fixture has written.
        nDMConexao.Desconectar();
        QFile::copy(Arquivo(), Outro());
        nDMConexao.Conectar(config);
    }
    // Loads the table into the grid. The process stays alive in processo, because Troca, Digitar,
    // Botao and Gravar go on working with it. Wizard mode also turns the confirmations off, so
    // there Gravar is called with an empty list.
    std::string Carregar(const QString &tabela, const QString &mostrar = {}, bool wizard = false)
    {
        return Rodar("TnZovDPTrocarChavePrimariaTabela",
                     {{"pBase", Outro()},
                      {"pTabela", tabela},
                      {"pCamposMostrar", mostrar},
                      {"pModoWizard", wizard},
                      {"pIgnoraConfirmacoes", wizard}},
                     {}, true);
    }
    // The cast isn't checked: it holds only after Carregar, and not once processo has been reset.
    TnTroca &Troca() const { return static_cast<TnTroca &>(*processo); }
    // Writes the new key into a row, counted from 1. The destination key columns are the first
    // fields of the grid, so {1, 80} fills company and account in the order of the key. An empty
    // value clears the field and thus takes a relation back.
    void Digitar(int linha, const VariantList &destino) const
    {
        Grade().SetRecNo(linha);
        Grade().Edit();
        for (size_t i = 0; i < destino.size(); ++i)
            Grade().Fields(int(i)) = destino[i];
        Grade().Post();
    }
    // Finds the button by its exact caption, odd spellings such as "Configurções" included. The
    // caption must exist, as the result of the search is used without a look at the end of the
    // list.
    std::string Botao(const QString &caption, std::initializer_list<QString> ditas = {})
    {
        return Fazer(
            [&] { std::ranges::find(processo->Form()->Botoes(), caption, [](auto &botao) { return botao->Caption; })->get()->Execute(); },
            ditas);
    }
    // Saves as the user would, with the answers to both confirmations as default. Tests of a
    // refusal or a conflict pass their own list.
    std::string Gravar(std::initializer_list<QString> ditas = {"Sim alterar", "Confirmar"})
    {
        return Fazer([&] { Troca().GravarPeloUsuario(); }, ditas);
    }
};

// Fixture with documents in two months for companies 1 and 2, of which Arquivar by default takes
// only those of company 1 up to February.
class Archive : public Databases {
protected:
    void SetUp() override
    {
        Databases::SetUp();
        // Each # becomes the company number, so company 2 gets product 20 where company 1 gets 10.
        // Document 9 of January has what is easily damaged on the way: 18 digits, fractions of a
        // second, accents, a semicolon and quotes. Document 5 of March lies behind the default
        // period.
        for (const int empresa : {1, 2})
            Script(QString(R"(
                insert into LCTOFISSAI (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOESTAB, DATALCTOFIS, VALORCONTABIL, DATAHORALCTOFIS, COMPLHIST)
                    values (#, 9, 1, '2024-01-31', 1234567890123456.78, '2024-01-31 10:11:12.1314', 'Ação; "já"');
                insert into LCTOFISSAI (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOESTAB, DATALCTOFIS) values (#, 5, 1, '2024-03-01');
                insert into LCTOFISSAIPRODUTO (CODIGOEMPRESA, CHAVELCTOFISSAI, SEQ, CODIGOESTAB, CODIGOPRODUTO) values (#, 9, 1, 1, 10 * #);
                insert into AUDITORLCTOFISSAIPRODUTO (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, SEQ) values (#, 1, 9, 1);)")
                       .replace('#', QString::number(empresa)));
    }
    // The period runs from 15 January to the first of month ate, but whole months are meant: a
    // document of 2 January is taken too, and ate = 2 includes all of February. The companies are
    // a text because a range such as "1..3" is possible.
    std::string Arquivar(const char *acao = "Compactar", const QString &empresas = "1", int ate = 2)
    {
        return Rodar(
            qPrintable(QString("TnZovDPArquivoMorto") + acao),
            {{"pCodigoEmpresa", empresas}, {"pPeriodoInicial", EncodeDate(2024, 1, 15)}, {"pPeriodoFinal", EncodeDate(2024, ate, 1)}},
            {"Sim"});
    }
    // Looks at company 1 alone; what happens to the others needs a query of its own.
    static std::string Saidas() { return Ler("select CHAVELCTOFISSAI from LCTOFISSAI where CODIGOEMPRESA = 1 order by 1"); }
};

}

TEST_F(Databases, ASplitOffCompanyTakesItsRowsAndNoSecrets)
{
    // Refused before any question is asked, hence no answers.
    EXPECT_EQ(Separar(0, "São José", {}), "!O nome da base não pode conter espaços ou caracteres de acentuação.");
    EXPECT_EQ(Separar(0, "outra", {"Não"}), "!Cancelado pelo usuário");
    // With a password set here, being asked for a first one in the new database proves that the
    // password wasn't taken along.
    DefinirPrimeiraSenha("segredo");
    for (const int empresa : {1, 2}) {
        CriarEscritorio(empresa, "Imobiliária");
        Executar("update ESCRITORIO set CODIGOEMPRESA = :E, CODIGOESTAB = 1 where CODIGOESCRIT = :E", {empresa});
    }
    Script(R"(update USUARIO set PELVOAUTH = 'chave', HABILITARCHATONLINE = '1';
              update OPCAOSISTEMA set TOKENMOVIDESK = 'token', LOGSENHA = 'log';)");
    // The filter is stored encrypted here. The new database must have it in plain text, since it
    // couldn't be read there without the key.
    Executar("update USUARIO set FILTROEMPRESA = ? where CODIGOUSUARIO = 0", {Cripto("CodigoEmpresa=2", 1, "0")});
    // Draws a number so that the new database has to go on with the next: if this is 300, the
    // first one drawn there must be 301.
    const int64_t bem = PegarProximaSequence("GEN_CODIGOBEM");
    // One log entry per company. Only that of company 2 may arrive, and its description may not
    // mention company 1.
    for (const int empresa : {1, 2})
        LogarProcesso({"TnProva", "Prova", 3}, {{"pInclusionEmpresa", QString::number(empresa)}}, 1);

    const std::string dito = Separar(0);
    EXPECT_THAT(dito, EndsWith(" Base criada em: " + Outro().toStdString()));
    EXPECT_THAT(dito, testing::AllOf(HasSubstr("|PESSOA|"), Not(HasSubstr("|LCTOCTB|"))));
    // A second split to the same name must not write over the first file.
    EXPECT_THAT(Separar(0), HasSubstr("já existe"));
    NaOutra([&] {
        EXPECT_EQ(Ler("select CHAVESLOCAIS from CONTATOPELVOINTEGRADO"), "2;2");
        EXPECT_EQ(Ler("select CODIGOEMPRESA, count(*) from LCTOCTB group by 1"), "2,6");
        EXPECT_EQ(Ler("select CODIGOBEM from PATCREDITODACON order by 1"), "201; 202");
        EXPECT_EQ(Ler("select D.DESCRICAO, V.VALORPARAM from LOGDESCR D, LOGPARAMVALOR V"), "pInclusionEmpresa: 2,2");
        EXPECT_EQ(Ler("select CODIGOPATRIMONIOOBJCTBORI from PATRIMONIOOBJCTB order by CODIGOPATRIMONIOOBJCTB"), "2; ");
        // Office 1 arrives without company and establishment, as company 1 isn't there; office 2
        // keeps both.
        EXPECT_EQ(Ler("select CODIGOEMPRESA, CODIGOESTAB from ESCRITORIO order by CODIGOESCRIT"), ",; 2,1");
        EXPECT_TRUE(PedePrimeiraSenha());
        EXPECT_EQ(Ler("select cast(FILTROEMPRESA as varchar(50)) from USUARIO where CODIGOUSUARIO = 0"), "CodigoEmpresa=2")
            << "the key stays behind";
        // The secrets are empty, and the chat is off because Separar asks for that with
        // pDesabilitarUsuariosChatOnline.
        EXPECT_EQ(Ler("select PELVOAUTH, HABILITARCHATONLINE, TOKENMOVIDESK, LOGSENHA from USUARIO, OPCAOSISTEMA"), ",0,,");
        EXPECT_EQ(PegarProximaSequence("GEN_CODIGOBEM"), bem + 1);
    });
}

TEST_F(Databases, WhatReachesAllCompaniesIsNotForAUserWhoIsLimitedToOne)
{
    EntrarSemDireitos({}, 5);
    // The limit is this filter on the user. The processes below change or delete across companies,
    // so each has to refuse before it starts.
    Executar("update USUARIO set FILTROEMPRESA = 'CodigoEmpresa = 1' where CODIGOUSUARIO = 5");
    const QString banco = nDMConexao.Config().Banco;
    for (const auto &[classe, valores] : {std::pair{"TnZovDPTrocarChavePrimariaTabela", Valores{{"pBase", banco}, {"pTabela", "LCTOCTB"}}},
                                          {"TnZovDPExcluirRegistrosNaoUtilizados", {{"pTabelas", "PRODUTO"}}},
                                          {"TnZovDPCorrecaoDiversa", {{"pOpcao", "18"}}}})
        EXPECT_THAT(Rodar(classe, valores), HasSubstr("só trabalha com algumas")) << classe;

    // Now the opposite case: no filter, but only the right to one form. It isn't enough to change
    // codes of users, since rights hang on those codes.
    EntrarSemDireitos({"actTnZovDMGrupoUsuario"}, 5);
    Executar("update USUARIO set FILTROEMPRESA = null where CODIGOUSUARIO = 5");
    EXPECT_THAT(Rodar("TnZovDPTrocarChavePrimariaTabela", {{"pBase", banco}, {"pTabela", "usuario"}}), HasSubstr("quem concede direitos"));
    const auto limparUsuarios = [this] {
        return Rodar("TnZovDPExcluirRegistrosNaoUtilizados", {{"pTabelas", "usuario"}}, {"Sim excluir ", "Confirmar"});
    };
    // User 6 is referred to by nothing, so it is what the clean-up would find.
    Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO) values (6, 'RUI', 'Rui', 'x')");
    EXPECT_THAT(limparUsuarios(), HasSubstr("quem concede direitos"));
    // The same call as administrator goes through and deletes just user 6, which shows that the
    // refusal before was about the user and not about the data.
    nDMConexao.CodigoUsuario = 0;
    EXPECT_THAT(limparUsuarios(), HasSubstr("USUARIO: 1"));
    EXPECT_EQ(Ler("select CODIGOUSUARIO from USUARIO where CODIGOUSUARIO in (0, 5, 6) order by 1"), "0; 5")
        << "whoever took the administrator's place would have all rights";
}

TEST_F(Databases, AHandOverLeavesStrangersBehindAndAnAnalysisTheNames)
{
    // Person 11 is used by company 1 only, so it is the stranger that type 1 has to leave out. P7
    // to P9 are used by company 2 and go along.
    Pessoa(11);
    Executar("update LCTOFISSAI set CODIGOPESSOA = 11 where CODIGOEMPRESA = 1");
    EXPECT_THAT(Separar(1), HasSubstr("Base criada"));
    NaOutra([] { EXPECT_EQ(Ler("select NOMEPESSOA from PESSOA order by 1"), "P7; P8; P9"); });
    // The split refuses a file that exists, so the first result has to go before the next type is
    // tried.
    QFile::remove(Outro());
    EXPECT_THAT(Separar(2), HasSubstr("Base criada"));
    NaOutra([] { EXPECT_EQ(Ler("select distinct NOMEPESSOA, PESSOA.EMAIL, NOMESOCIO from PESSOA, SOCIO"), "ANONIMIZADO,,ANONIMIZADO"); });
    // Searches the raw bytes, because an old version of a row can stay in the pages of the file
    // when no query shows it any more.
    EXPECT_FALSE(LerBytesDoArquivo(Outro()).contains("cio 2"));
}

TEST_F(Databases, KeysThatOthersHoldInPartOrBesideASecondCodeAreExchanged)
{
    // The asset holds its group in PATBEM, but the detail in PATBEMGRUPODETALHE, which has no
    // group column. No single table has the whole key (1, 3), so the exchange has to put it
    // together from both.
    Script(R"(insert into PATGRUPO values (1, 'Carros');
              insert into PATGRUPODETALHE (CODIGOGRUPO, CODIGODETALHE) values (1, 3);
              insert into PATGRUPODETALHE (CODIGOGRUPO, CODIGODETALHE) values (1, 4);
              update PATBEM set CODIGOGRUPO = 1 where CODIGOBEM = 101;
              insert into PATBEMGRUPODETALHE values (101, 3, 'azul');)");
    TnTransferirRemoto transferir;
    // The order is fixed: TrocarPre names the table, TrocarValores moves one key, TrocarPos ends
    // the exchange.
    const auto trocar = [&](const char *tabela, const VariantList &de, const VariantList &para) {
        transferir.TrocarPre(tabela);
        transferir.TrocarValores(de, para);
        transferir.TrocarPos();
    };
    trocar("PATGRUPO", {1}, {2});
    // The group became 2 in the step before and took its details along, so the old key is already
    // (2, 3).
    trocar("PATGRUPODETALHE", {2, 3}, {2, 12});
    // Only detail 4 is unused. Detail 12 has to be recognised as used although the asset names it
    // without its group.
    EXPECT_EQ(transferir.LimparRegNaoUtilizados("PATGRUPODETALHE"), 1);
    EXPECT_EQ(Ler("select CODIGOGRUPO, CODIGODETALHE, V.VALOR from PATBEM join PATGRUPODETALHE using (CODIGOGRUPO) "
                  "join PATBEMGRUPODETALHE V using (CODIGOBEM, CODIGODETALHE)"),
              "2,12,azul");

    // The key is state and CODIGOMUNIC. The table has a second code, CODIGOMUNICIPIO, which must
    // stay 1 while the first goes from 1 to 40 in ESTAB too.
    trocar("MUNICIPIO", {"SC", 1}, {"SC", 40});
    EXPECT_EQ(Ler("select distinct CODIGOMUNIC, CODIGOMUNICIPIO from ESTAB join MUNICIPIO using (SIGLAESTADO, CODIGOMUNIC)"), "40,1");
}

TEST_F(KeyExchange, TwoCodesAreSwappedWithAllTheirReferences)
{
    // Table and field names end up in SQL text, so they must be names that exist; anything else is
    // refused and not run.
    EXPECT_EQ(Carregar("PESSOA where 1 = 0"), "!A tabela \"PESSOA WHERE 1 = 0\" não existe.");
    EXPECT_THAT(Carregar("PESSOA", "1 from EMPRESA --"), HasSubstr("não existe na tabela PESSOA"));
    EXPECT_EQ(Carregar("pessoa", "NOMEPESSOA"), "");
    // Code 9 belongs to P9, which isn't given another one, so the save has to fail.
    Digitar(1, {9});
    EXPECT_THAT(Gravar(), testing::StartsWith("!")) << "the code is taken";
    // Neither code is free, yet together they are fine, as each row leaves the code that the other
    // takes.
    Digitar(1, {8});
    Digitar(2, {7});
    EXPECT_EQ(NaGrade("SITUACAO_TROCAR"), "Manual; Manual; ");
    EXPECT_EQ(Gravar({"Não alterar"}), "Operação Cancelada pelo usuário.");
    EXPECT_EQ(Gravar(), "");
    // Saving loads the grid anew: the codes are swapped and the destination column is empty again.
    EXPECT_EQ(NaGrade("CODIGOPESSOA NOMEPESSOA CODIGOPESSOA_D"), "7,P8,; 8,P7,; 9,P9,");
    // Read from the own database, which the exchange must not touch.
    EXPECT_EQ(Ler("select NOMEPESSOA from PESSOA where CODIGOPESSOA = 7"), "P7");
    // The process is released before NaOutra moves the connection.
    processo.reset();
    NaOutra([] {
        // The payment of 107 was that of person 7 and now stands under 8.
        EXPECT_EQ(Ler("select CODIGOPESSOA, VALORPAGO from DUPLICATAENTPGTO where CODIGOEMPRESA = 1 order by 1"), "7,108; 8,107");
        // The code of the person is also part of this text key, padded with zeros, so it has to be
        // changed inside the text.
        EXPECT_EQ(Ler("select distinct CHAVEORIGEM from LCTOCTB where CHAVELCTOCTB = 3"), "DP000000070000000001011");
    });
}

// Its code is that of its own person, whose accounts have money.
TEST_F(KeyExchange, AnOfficeGetsAnotherCodeWithItsPersonAndItsAccounts)
{
    NaOutra([] {
        CriarEscritorio(30, "Sul");
        Script(R"(insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC) values (30, 2);
                  insert into FPRACERTO (CODIGOESCRIT, CODIGOACERTO, CODIGOCONTABANC) values (30, 1, 2);
                  insert into EMPRESACFGBOLETO (CODIGOESCRIT, CODIGOEMPRESACFGBOLETO, CODIGOCONTABANC) values (30, 1, 2);
                  insert into FPRCONTA (CODIGOCONTA, CODIGOPESSOACONTA, CODIGOCONTABANC) values (1, 30, 2);)");
        TnTransferirRemoto transferir;
        // The order matters: the account has a key of two columns, and its first is already 50
        // when its turn comes.
        for (const auto &[tabela, de, para] : {std::tuple{"ESCRITORIO", VariantList{30}, VariantList{50}},
                                               {"PESSOAFINANCEIRO", {30}, {50}},
                                               {"PESSOACONTABANC", {50, 2}, {50, 3}}}) {
            transferir.TrocarPre(tabela);
            transferir.TrocarValores(de, para);
            transferir.TrocarPos();
        }
        // Four tables of one row each without a join condition give one row. A duplicate left
        // behind in any of them would show as a second one.
        EXPECT_EQ(Ler("select A.CODIGOESCRIT, A.CODIGOCONTABANC, C.CODIGOPESSOAFIN, C.CODIGOCONTABANC, B.CODIGOESCRIT, B.CODIGOCONTABANC, "
                      "F.CODIGOPESSOACONTA, F.CODIGOCONTABANC from PESSOACONTABANC C, FPRACERTO A, EMPRESACFGBOLETO B, FPRCONTA F"),
                  "50,3,50,3,50,3,50,3");
    });
}

TEST_F(KeyExchange, TheHistoryOfARowGoesOnUnderItsNewKey)
{
    NaOutra([] {
        // Logs share these values: one entry for a name and value serves every log that has it. So
        // an exchange can't simply overwrite an entry, as others may mean a different row by it.
        Script(R"(insert into LOGPARAMVALOR values (1, 'CODIGOPESSOA', '7');
                  insert into LOGPARAMVALOR values (2, 'CODIGOPESSOA', '8');
                  insert into LOGPARAMVALOR values (3, 'CODIGOEMPRESA', '1');
                  insert into LOGPARAMVALOR values (4, 'CODIGOEMPRESA', '2');
                  insert into LOGPARAMVALOR values (5, 'CODIGOPRODUTO', '1');
                  insert into LOGPARAMVALOR values (6, 'CODIGOPRODUTO', '2');
                  alter sequence GEN_CODIGOPARAM restart with 100;)");
        // The position is the number of the log: 3 is company 1 with product 1, 4 is company 1
        // with product 2, 5 is company 2 with product 1.
        const std::vector<int> entradas[] = {{1}, {2}, {3, 5}, {3, 6}, {4, 5}};
        for (int id = 0; const auto &codigos : entradas) {
            // The number is raised while the values are bound, so the inner loop already uses the
            // new one.
            Executar("insert into LOGGERAL (IDLOG, DATAHORAINICIO) values (?, current_timestamp)", {++id});
            for (const int codigo : codigos)
                Executar("insert into LOGPARAM values (?, ?, ?)", {id, codigo, codigo});
        }
    });
    for (const auto &[tabela, primeira, segunda] :
         {std::tuple{"PESSOA", VariantList{7}, VariantList{8}}, {"PRODUTO", VariantList{1, 1}, VariantList{1, 2}}}) {
        Carregar(tabela);
        // Each row gets the key of the other, as a swap is the case where a change made one after
        // the other could turn the first back.
        Digitar(1, segunda);
        Digitar(2, primeira);
        EXPECT_EQ(Gravar(), "") << tabela;
    }
    processo.reset();
    NaOutra([] {
        // Log 3 goes from product 1 to 2 and log 4 from 2 to 1. Log 5 keeps product 1, as it
        // belongs to company 2, although it shared that entry with log 3.
        EXPECT_EQ(Ler("select IDLOG, VALORPARAM from LOGPARAM join LOGPARAMVALOR using (CODIGOPARAM) order by IDLOG, NOMEPARAM"),
                  "1,8; 2,7; 3,1; 3,2; 4,1; 4,1; 5,2; 5,1");
    });
}

TEST_F(KeyExchange, AccountsThatGoToOneCodeAreMergedWithTheirBalances)
{
    Carregar("PLANOESPEC");
    // Accounts 70 and 80 of company 1 both go to 80, which is a merge, and 90 takes the 70 that
    // becomes free.
    Digitar(1, {1, 80});
    Digitar(2, {1, 80});
    Digitar(3, {1, 70});
    // "Parar" saves nothing and leaves the two old keys of the conflict in the grid.
    EXPECT_EQ(Gravar({"Parar"}), "");
    EXPECT_EQ(NaGrade("SITUACAO_TROCAR"), "Conflito: 002 -> 1;70_1;80; Conflito: 002 -> 1;70_1;80; Manual; ; ; ");
    // "Continuar" accepts the merge. The entries of company 1 go from 90 against 70 or 80 to 70
    // against 80; those of company 2 keep their accounts.
    EXPECT_EQ(Gravar({"Continuar", "Sim alterar", "Confirmar"}), "");
    processo.reset();
    NaOutra([] {
        EXPECT_EQ(Ler("select distinct CODIGOEMPRESA, CONTACTBDEB, CONTACTBCRED from LCTOCTB where CHAVELCTOCTB < 3"),
                  "1,70,80; 2,90,70; 2,90,80");
    });
}

TEST_F(KeyExchange, RowsAreRelatedByTheirTextsOrGetNewCodes)
{
    // Changes the own database only. "PAO   2" differs from "Pão 2" in case, accent and spaces, so
    // it matches only after both texts are evened out. "Pão 1" and the products of company 2 lose
    // their counterparts.
    Script(R"(update PRODUTO set DESCRPRODUTO = 'PAO   2' where DESCRPRODUTO = 'Pão 1';
              update PRODUTO set DESCRPRODUTO = 'Outro' where CODIGOEMPRESA = 2;)");
    Carregar("PRODUTO", "CODIGOEMPRESA;DESCRPRODUTO");
    EXPECT_EQ(Troca().Maximo, "10 parcial");
    // The text that loading puts into Maximo is only a hint; new codes need a limit typed in.
    EXPECT_EQ(Botao("Código novo"), "!Esta informação é obrigatória: Máximo");
    Troca().CamposRelacionamento = {"DESCRPRODUTO"};
    // The texts are cleaned before they are compared, so the buttons have to be pressed in this
    // order.
    for (const char *botao : {"Limpar espaços entre textos", "Alterar Descrições", "Relacionar Automaticamente"})
        EXPECT_EQ(Botao(botao), "");
    EXPECT_EQ(NaGrade("CODIGOEMPRESA_D CODIGOPRODUTO_D SITUACAO_TROCAR"),
              "1,1,Ok: DESCRPRODUTO; 1,2,Ok: DESCRPRODUTO; ,,; ,,; ,,; 1,10,Ok: DESCRPRODUTO");
    Troca().FiltroDestino = TnTroca::PeloRelacionamento;
    Grade().SetRecNo(2);
    EXPECT_EQ(Troca().cdsDestino.RecordCount(), 1);
    // The capitals show that the loaded texts were changed. What gets saved at the end still reads
    // "Queijo 1".
    EXPECT_EQ(Troca().cdsDestino["DESCRPRODUTO"].AsString(), "QUEIJO 1");

    // Clears the relation of the last row, so that it needs a new code as well.
    Digitar(6, {{}, {}});
    Troca().Maximo = "21";
    Troca().IntervaloVago = "3";
    EXPECT_EQ(Botao("Código novo"), "");
    // Row 3 of company 1 gets 14, behind its highest, 10. Company 2 ends at 20, so row 4 gets 21,
    // which is the limit, and the last two have to take lower numbers.
    EXPECT_EQ(NaGrade("CODIGOPRODUTO_D"), "1; 2; 14; 21; 2; 4") << "behind the highest, then the vacant ones";

    const QString arquivo = Pasta() + "/produtos.xml";
    Botao("Salvar Configurções", {arquivo});
    // Loads everything anew, so that the codes below can only come from the file.
    processo->Executar();
    Botao("Filtrar", {"CODIGOEMPRESA = 2"});
    Botao("Abrir Configurções", {arquivo});
    EXPECT_EQ(NaGrade("CODIGOPRODUTO_D SITUACAO_TROCAR"), "21,Novo; 2,Novo; 4,Novo");
    EXPECT_EQ(Gravar(), "");
    // The filter showed company 2 only, yet "Pão 1" of company 1 has its 14 too: the saved
    // settings apply to rows that aren't shown.
    EXPECT_EQ(NaGrade("CODIGOPRODUTO DESCRPRODUTO"), "1,Vinho 1; 2,Queijo 1; 14,Pão 1; 2,Queijo 2; 4,Pão 2; 21,Vinho 2");
    processo.reset();
    NaOutra([] {
        EXPECT_EQ(
            Ler("select CODIGOPRODUTO, REFERENPRODUTO from LCTOFISENTPRODUTO join PRODUTO using (CODIGOEMPRESA, CODIGOPRODUTO) where CODIGOEMPRESA = 2 order by 1"),
            "2,COMUM; 21,R2");
    });
}

TEST_F(KeyExchange, EmptyFieldsRelateNobody)
{
    // Person 9 here and person 8 there have the same registration, and the others have none. So
    // only row 2 may be related, to 9.
    Executar("update PESSOA set INSCRFEDERAL = '1' where CODIGOPESSOA = 9");
    NaOutra([] { Executar("update PESSOA set INSCRFEDERAL = '1' where CODIGOPESSOA = 8"); });
    // An empty registration matches nobody by itself. Beside an equal name it does no harm: P7 is
    // related in the last case, while P8 and P9 are not, as only one side has a registration.
    const std::pair<QStringList, const char *> casos[] = {
        {{"INSCRFEDERAL"}, "; 9; "}, {{"INSCRFEDERAL", "SIGLAESTADO"}, "; 9; "}, {{"NOMEPESSOA", "INSCRFEDERAL"}, "7; ; "}};
    for (const auto &[campos, relacionadas] : casos) {
        Carregar("PESSOA", "NOMEPESSOA;INSCRFEDERAL;SIGLAESTADO");
        Troca().CamposRelacionamento = campos;
        Botao("Relacionar Automaticamente");
        EXPECT_EQ(NaGrade("CODIGOPESSOA_D"), relacionadas) << campos.join(';').toStdString();
    }
}

TEST_F(KeyExchange, TheOnlyOneWithoutARegistrationIsNotTheOnlyOneOfTheOtherDatabase)
{
    // Here 9 is without a registration and there it is 8. Both are the only ones, so an empty
    // value taken as equal would pair them; only 7 agrees on both sides.
    Executar("update PESSOA set INSCRFEDERAL = CODIGOPESSOA where CODIGOPESSOA <> 9");
    NaOutra([] { Executar("update PESSOA set INSCRFEDERAL = CODIGOPESSOA where CODIGOPESSOA <> 8"); });
    for (const char *outro : {"SEQUENCIA", "SIGLAESTADO", "TIPOINSCR"}) {
        Carregar("PESSOA", QString("INSCRFEDERAL;%1").arg(outro));
        Troca().CamposRelacionamento = {"INSCRFEDERAL", outro};
        Botao("Relacionar Automaticamente");
        EXPECT_EQ(NaGrade("CODIGOPESSOA_D"), "7; ; ") << outro;
    }
}

TEST_F(KeyExchange, AUniqueIndexOverKeyColumnsIsAConflictWhenTheKeyChanges)
{
    // The key is company, CODIGONCM and SEQ. CODIGOEXNCM, here 3, is outside it but part of the
    // unique index.
    NaOutra([] {
        Executar(
            "insert into CFGPADRAOPRODUTO (CODIGOEMPRESA, CODIGONCM, SEQ, CODIGOEXNCM, TIPOCREDITO, TIPODEBITO) values (1, '22', 1, 3, '1', '1')");
    });
    Carregar("CFGPADRAOPRODUTO", "SEQ");
    Digitar(1, {2, "22", 1});
    Botao("Verificar Conflitos");
    // The grid has just this row, so the conflict can't come from the primary key; it names the
    // values of the index instead.
    EXPECT_EQ(NaGrade("SITUACAO_TROCAR"), "Conflito: 001 -> Índice:(1;22;3)");
    EXPECT_THAT(respostas.Perguntas.last().toStdString(), HasSubstr("Tem conflitos de código"));
}

TEST_F(KeyExchange, AWizardKeepsItsRelationInTheOriginOrSaysThatItCannot)
{
    NaOutra([] {
        // The table is listed in USRCONFIGURACAOTABELA, which gives its relation a place to be
        // kept. All entries use 'AA', so the result shows at once where that code went.
        Script(R"(insert into USRCONFIGURACAOTABELA (TABELA) values ('ORIGEMLCTOCTB');
                  delete from ORIGEMLCTOCTB;
                  insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('AA', 'AA');
                  insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('BB', 'BB');
                  update LCTOCTB set CODIGOORIGLCTOCTB = 'AA';)");
    });
    Carregar("PESSOA", {}, true);
    EXPECT_THAT(Botao("Salvar Configurções"), HasSubstr("não foram gravadas"));

    Carregar("ORIGEMLCTOCTB", {}, true);
    // New codes are counted up, which a text key doesn't allow.
    EXPECT_EQ(Botao("Código novo"), "!Campo CODIGOORIGLCTOCTB não é numérico");
    Digitar(1, {"BB"});
    // The button works on the field that the user has selected; without a visible grid the test
    // has to say which one.
    Troca().CampoSelecionado = [&] { return &Grade().Fields(0); };
    Botao("Copiar campo");
    EXPECT_EQ(NaGrade("CODIGOORIGLCTOCTB_D SITUACAO_TROCAR"), "BB,Manual; BB,Copiado: CODIGOORIGLCTOCTB_D");
    // Both rows now go to BB. In a wizard nobody is asked whether to merge, so the conflict is an
    // error.
    EXPECT_EQ(Gravar({}), "!Existem conflitos de código, os mesmos devem ser resolvidos antes de continuar.");
    processo->Executar();
    // No file name is asked for, since the relation comes from the database. It brings back BB for
    // row 1, so that AA for row 2 makes a plain swap.
    Botao("Abrir Configurções", {"Sim"});
    Digitar(2, {"AA"});
    EXPECT_EQ(Gravar({}), "");
    processo.reset();
    NaOutra([] { EXPECT_EQ(Ler("select distinct CODIGOORIGLCTOCTB, CONFERIDA from LCTOCTB, USRCONFIGURACAOTABELA"), "BB,1"); });
}

TEST_F(Archive, AMonthGoesAndComesBackAsItWas)
{
    // The amount and the time are turned into text by the database, so that every digit is
    // compared. The joins leave only documents with a product and an audit row, so document 10
    // added below doesn't disturb the comparison.
    const QString tudo =
        "select cast(VALORCONTABIL as varchar(30)), cast(DATAHORALCTOFIS as varchar(30)), S.*, P.*, A.* from LCTOFISSAI S "
        "join LCTOFISSAIPRODUTO P using (CODIGOEMPRESA, CHAVELCTOFISSAI) join AUDITORLCTOFISSAIPRODUTO A using (CODIGOEMPRESA, CHAVELCTOFISSAI) order by S.CODIGOEMPRESA";
    const std::string antes = Ler(tudo);
    EXPECT_THAT(Arquivar(), testing::ContainsRegex("Empresa: 1 - Aurora.*01/2024 Concluído.*02/2024 Concluído$"));
    EXPECT_EQ(Saidas(), "1; 2; 5") << "those with bills stay, and so does March";
    EXPECT_EQ(Ler("select CODIGOEMPRESA from AUDITORLCTOFISSAIPRODUTO"), "2");
    // The archived period ended on 1 February, but the month is closed as a whole, so the 20th is
    // refused too.
    EXPECT_THROW(ServicoArquivoMorto().VerificaPeriodo(1, EncodeDate(2024, 2, 20)), Exception);
    // The highest key left in the table is 5. The next is still 10, as the archived 9 will come
    // back and needs its key.
    EXPECT_EQ(PegarProximoCodigo("LCTOFISSAI", "CHAVELCTOFISSAI", "CODIGOEMPRESA = 1"), 10);

    // Written directly into a month that is already archived. Archiving again must neither replace
    // the archive nor delete this row.
    Executar("insert into LCTOFISSAI (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOESTAB, DATALCTOFIS) values (1, 10, 1, '2024-01-02')");
    EXPECT_THAT(Arquivar(), testing::AllOf(HasSubstr("01/2024 Já compactado anteriormente."), Not(HasSubstr("Concluído"))));
    EXPECT_EQ(Saidas(), "1; 2; 5; 10") << "the archive doesn't have that one";

    const auto exportar = [&](const QString &pasta, int mes) {
        return Rodar("TnZovDPExportarTabelaArquivoMorto",
                     {{"pCodigoEmpresa", 1},
                      {"pTabela", "LCTOFISENT;LCTOFISSAIPRODUTO"},
                      {"pPeriodo", EncodeDate(2024, mes, 1)},
                      {"pDiretorio", pasta}});
    };
    EXPECT_EQ(exportar(Pasta() + "/falta", 1), "!O diretório informado não existe!");
    EXPECT_EQ(exportar(Pasta(), 3), "!O período informado ainda não foi compactado.");
    EXPECT_THAT(exportar(Pasta(), 1), testing::ContainsRegex("LCTOFISENT Sem movimento.*LCTOFISSAIPRODUTO descompactada.Concluído"));
    EXPECT_EQ(LerArquivo(Pasta() + "/LCTOFISSAIPRODUTO_0001_202401.csv").count('\n'), 2);

    // Goes one month further than was archived. March is reported and doesn't stop the other two.
    EXPECT_THAT(Arquivar("Descompactar", "1", 3), EndsWith("03/2024 Não compactado."));
    EXPECT_EQ(Ler(tudo), antes);
    EXPECT_EQ(PegarQtdRegistro("ARQUIVOMORTO"), 0);
}

TEST_F(Archive, CodesThatItMayHoldStayAsTheyAre)
{
    Arquivar();
    const auto pede = HasSubstr("Descompacte os dados");
    // Company 1 has an archive whose documents hold old codes, and nothing would change them
    // there. So whatever renames, merges or deletes such codes has to ask for unpacking first.
    EXPECT_THAT(Rodar("TnZovDPTrocarEmpresa", {{"CodigoEmpresa", 1}, {"CodigoEmpresaDest", 5}}, {"Sim"}), pede);
    // Here the archive belongs to the destination, which counts as well.
    EXPECT_THAT(Rodar("TnZovDPAgruparEmpresa", {{"CodigoEmpresa", 2}, {"CodigoEmpresaDest", 1}}, {"Sim"}), pede);
    EXPECT_THAT(Rodar("TnZovDPAgruparPessoas", {{"pCodigoOrigem", 8}, {"pCodigoDestino", 7}}), pede);
    EXPECT_THAT(Rodar("TnZovDPLimparPessoa", {{"pTipoProcesso", 1}}, {"Sim"}), pede);
    EXPECT_THAT(Rodar("TnZovDPLimparProduto", {{"pCodigoEmpresa", 1}}), pede);
    EXPECT_THAT(Rodar("TnZovDPExcluirRegistrosNaoUtilizados", {{"pTabelas", "PRODUTO"}}, {"Sim excluir ", "Confirmar"}), pede);
    EXPECT_THAT(Rodar("TnZovDPAgruparContas", {{"pCodigoEmpresa", 1}, {"pContaOrigCtb", 80}, {"pContaDesCtb", 70}}), pede);
    // Company 2 has nothing archived and may change its code, so the check goes by company.
    EXPECT_EQ(Rodar("TnZovDPTrocarEmpresa", {{"CodigoEmpresa", 2}, {"CodigoEmpresaDest", 5}}, {"Sim"}), "Processo concluído");
}

TEST_F(Archive, WhatItsDocumentsNameCannotBeDeletedUntilTheyAreBack)
{
    AbrirPacotes({"fiscaldesk"});
    Pessoa(40);
    // Document 9 gets references that nothing else has: person 40, product 77, user 6, field 9001
    // and work 3. Work 4 stays unused for comparison.
    Script(R"(insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, DESCRPRODUTO) values (1, 77, 'Mel');
              insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO) values (6, 'RUI', 'Rui', 'x');
              update LCTOFISSAI set CODIGOPESSOA = 40, CODIGOUSUARIO = 6 where CHAVELCTOFISSAI = 9 and CODIGOEMPRESA = 1;
              update LCTOFISSAIPRODUTO set CODIGOPRODUTO = 77 where CHAVELCTOFISSAI = 9 and CODIGOEMPRESA = 1;
              insert into CAMPOISS (CODIGOCAMPO, NOME, DESCRISAO, AJUDA, TIPOCAMPO) values (9001, 'Aliquota', 'Alíquota', 'x', 2);
              insert into OBRA (CODIGOESCRIT, CODIGOOBRA) values (1, 3);
              insert into OBRA (CODIGOESCRIT, CODIGOOBRA) values (1, 4);
              insert into LCTOFISSAIVALORISS (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOCAMPO) values (1, 9, 9001);
              insert into LCTOFISSAIOBRA (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOESCRIT, CODIGOOBRA) values (1, 9, 1, 3);)");
    const std::string antes = Saidas();
    Arquivar();
    EXPECT_NE(Saidas(), antes);
    const auto pessoas = ExigirDMNovo<TnDMClientDataSet>("TnZovDMPessoa");
    ASSERT_TRUE(pessoas->BuscarRegistro({40}));
    // Deleting through the form's dataset and by plain SQL below must both fail, so the protection
    // doesn't depend on the form.
    EXPECT_THAT(Fazer([&] { pessoas->nClientDataSet.Delete(); }), HasSubstr("tabela ARQUIVOMORTO"));
    for (const char *linha : {"PESSOA where CODIGOPESSOA = 40", "PRODUTO where CODIGOPRODUTO = 77", "USUARIO where CODIGOUSUARIO = 6",
                              "CAMPOISS where CODIGOCAMPO = 9001", "OBRA where CODIGOOBRA = 3"})
        try {
            Executar(QString("delete from ") + linha);
            ADD_FAILURE() << linha;
        } catch (const EDatabaseError &erro) {
            // Showing the error turns the database's message into the one the user reads, and that
            // is the text checked.
            nShowException(erro);
            EXPECT_THAT(respostas.Perguntas.last().toStdString(), HasSubstr("Ele ainda é usado em \"Arquivo Morto\"."));
        }
    // Same office, other work: the hold is on the whole key and not on its first column.
    Executar("delete from OBRA where CODIGOOBRA = 4");
    Arquivar("Descompactar");
    EXPECT_EQ(Saidas(), antes);
    // Unpacking has to take the holds away as well, or these rows could never be deleted again.
    EXPECT_EQ(PegarQtdRegistro("ARQUIVOMORTOUSO"), 0);
}

TEST_F(Archive, EveryTableThatItsDocumentsReferToIsHeld)
{
    // Works on the foreign keys of the real schema, so a table that is added later is covered
    // without a change here.
    const TnGrafoTabelas grafo;
    QStringList arquivadas;
    for (const TTabelaArquivoMorto &tabela : TFabricaArquivoMorto::CriarListaTabelas()) {
        arquivadas << tabela.Tabela;
        for (const TTabelaArquivoMorto &filha : tabela.Filhas)
            arquivadas << filha.Tabela;
    }
    for (const QString &mestre : grafo.Tabelas()) {
        // True if any table with a foreign key to mestre meets the condition.
        const auto referida = [&](const auto &por) {
            return std::ranges::any_of(grafo.ChavesEstrangeiras(mestre), por, &TnRelacao::Tabela);
        };
        // Archived tables themselves are skipped. For others that an archived table points to,
        // some table starting with ARQUIVOMORTO must point there too, since the original reference
        // goes away with the row.
        if (!arquivadas.contains(mestre) && referida([&](const QString &tabela) { return arquivadas.contains(tabela); }))
            EXPECT_TRUE(referida([](const QString &tabela) { return tabela.startsWith("ARQUIVOMORTO"); })) << mestre.toStdString();
    }
}

TEST_F(Archive, AFailureInTheThirdCompanyUndoesTheFirstTwo)
{
    CriarEmpresa(3);
    EXPECT_THAT(Arquivar("Compactar", "3"), EndsWith("Período informado não possúi Movimento"));
    Executar("insert into LCTOFISENT (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOESTAB, DATALCTOFIS) values (3, 1, 1, '2024-01-02')");
    // Makes the archive refuse company 3 after 1 and 2 have been written, which is the only way to
    // see whether they are undone.
    Executar("alter table ARQUIVOMORTO add constraint T_FALHA check (CODIGOEMPRESA < 3)");
    EXPECT_THAT(Arquivar("Compactar", "1..3"), HasSubstr("Período: 01/2024 Erro: "));
    // Document 9 is back in company 1, so all companies of one run share a transaction.
    EXPECT_EQ(Saidas(), "1; 2; 5; 9");
    EXPECT_EQ(PegarQtdRegistro("ARQUIVOMORTO"), 0);

    // Has the key of a document but isn't known to the archive, so its rows would be left without
    // their document. The process refuses even for a period without any.
    Executar("create table T_NOVA (CODIGOEMPRESA integer, CHAVELCTOFISSAI bigint)");
    EXPECT_THAT(Rodar("TnZovDPArquivoMortoCompactar", {{"pCodigoEmpresa", "1"}, {"pPeriodoInicial", Date()}, {"pPeriodoFinal", Date()}}),
                EndsWith("Tabelas não encontradas: T_NOVA"));
}
