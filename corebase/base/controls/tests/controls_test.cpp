/*
 * Exercises the control modules against a test database: options per establishment, cost centres,
 * posting tables, the limits of a user and the text of a posting history. The tests on the
 * Controls fixture write their rows with plain SQL, ask the shared module and compare its answer.
 * Several then change the table behind the module's back, to tell a kept value from a fresh one.
 * User 0 stands for the administrator; EntrarSem switches to user 7, and TearDown switches back,
 * since the modules and the current user are shared by the tests. The history test at the end
 * needs no database.
 */
#include "nCadastrosDeTeste.h"
#include "nCripto.h"
#include "nDMControleContabil_U.h"
#include "nDMControleUsuario_U.h"
#include "nDMPowerParam.h"
#include "nFisDMControleEstab_U.h"
#include "nMontarHist.h"
#include "nPrepararDM.h"
#include "nPrograma.h"
#include "nUsuarioLimitado.h"
#include "nUtilDB.h"

using namespace nDMControleUsuario_U;
using nFisDMControleEstab_U::ControleEstab;

namespace {

// Gives the posting-table module its query and filter for the TABELACTBCTRLCTOCTB table, and the
// shared establishment module, so that both see the same cost centres. For company 1 and table 2
// the filter reads "CODIGOEMPRESA = 1 and CODIGOTABCTBCTR = 2".
struct TnTabelasDeTributos : nDMControleContabil_U::TnDMControleContabil {
    nDMControleEstab_U::TnDMControleEstab *GetControleEstabProp() override { return &ControleEstab(); }
    QString GerarSQLTabelaCtb() const override { return "select SEQ, CONTACTB, REGRAVALORLCTOCTB from TABELACTBCTRLCTOCTB"; }
    QString GerarFiltroTabelaCtb(int64_t empresa, int64_t tabela, bool) const override
    {
        return QString("CODIGOEMPRESA = %1 and CODIGOTABCTBCTR = %2").arg(empresa).arg(tabela);
    }
};

// Starts each test with companies 1 and 2, plus a second establishment of company 1 in PR. The
// tests count on these numbers: two companies in a list, and no establishment 2 in company 2.
class Controls : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa(1);
        CriarEmpresa(2);
        CriarEstabelecimento(1, 2, "PR");
    }
    // The user goes back to 0 before the rights are read again, or those of user 7 would reach the
    // next test. The modules are destroyed before the base class tears down its part, as they keep
    // values read from this test's database.
    void TearDown() override
    {
        nDMConexao.CodigoUsuario = 0;
        DireitoUsuario().Atualizar();
        DestruirTodosDM();
        BancoDeTeste::TearDown();
    }
    // Sets up cost centres for a company from February 2024. Account 30 (3.1) is the one marked
    // for them. Account 31 (3.1.01) lies below it, whereas 32 (3.10) merely begins with the same
    // characters, so a plain comparison of prefixes would wrongly take it in.
    static void UsarCentrosDeCusto(int empresa, int percentual)
    {
        Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, UTILCENTROCUSTO, INICIOUTILCENTROCUSTO) values (?, '1', '2024-02-01')",
                 {empresa});
        for (const VariantList &conta : {VariantList{empresa, 30, "3.1", 1}, {empresa, 31, "3.1.01", 2}, {empresa, 32, "3.10", 2}})
            Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA) values (?, ?, ?, ?)", conta);
        Executar("insert into PLESPECCENCUS (CODIGOEMPRESA, CONTACTB) values (?, 30)", {empresa});
        Executar("insert into CENTROCUSTO (CODIGOEMPRESA, CODIGOCENTROCUSTO) values (?, 5)", {empresa});
        // There is no column list here, so the four values must follow the column order of the
        // table.
        Executar("insert into RATCENTROCUSTO values (?, 31, 5, ?)", {empresa, percentual});
    }
    /// User 7 works here, without these rights.
    static void EntrarSem(const QStringList &direitos) { EntrarSemDireitos(direitos); }
    // The class made for the declaration is TnDMClientDataSet, so the TOML text alone tells one
    // registered module from another.
    static void Registrar(TnPacote &pacote, const QString &nome, const QString &toml)
    {
        pacote.Registrar({nome, TnDeclaracao::Ler(nome, toml), FabricarDM<TnDMClientDataSet>});
    }
    const TDateTime marco = EncodeDate(2024, 3, 1);
};

}

TEST_F(Controls, AnOptionIsAskedByItsColumnName)
{
    // Establishment 1 of both companies gets CONTABILIZA 2, and establishment 2 of company 1 gets
    // no row. Company 1 alone receives a CFGEMPRESACTB row below, so UsaContabilidade can fail for
    // either reason: the establishment or the company.
    Executar("insert into CFGESTABFIS (CODIGOEMPRESA, CODIGOESTAB, CONTABILIZA) select CODIGOEMPRESA, 1, 2 from EMPRESA");
    Executar("insert into CFGEMPRESAFIS (CODIGOEMPRESA, QTDECASADECIMAL) values (1, 4)");
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC) values (1, ?)", {marco});
    auto &opcoes = ControleEstab();
    EXPECT_EQ(opcoes.AsString(1, 2, "SiglaEstado"), "PR");
    EXPECT_EQ(opcoes.AsInteger(1, 2, "QtdeCasaDecimal"), 4);
    EXPECT_EQ(opcoes.AsInteger(1, 1, "Contabiliza"), 2);
    EXPECT_EQ(opcoes.AsDate(1, 1, "DataInicialExerc"), marco);
    EXPECT_TRUE(opcoes.AsBoolean(1, 1, "UsaContabilidade"));
    EXPECT_FALSE(opcoes.AsBoolean(1, 2, "UsaContabilidade")) << "the branch doesn't post";
    EXPECT_FALSE(opcoes.AsBoolean(2, 1, "UsaContabilidade")) << "the company keeps no accounts";
    // Establishment 9 doesn't exist. The answer must be blank, though "PR" was read for
    // establishment 2 earlier in this test.
    EXPECT_EQ(opcoes.AsString(1, 9, "SiglaEstado"), "") << "not that of the row asked for before";
    EXPECT_THROW(opcoes.AsString(1, 1, "Inventada"), Exception);
}

TEST_F(Controls, WhatARegistryWritesIsSeenAtOnce)
{
    TnPacote pacote("teste");
    Registrar(pacote, "TnDMOpcoes",
              "TipoObjeto = 1\nChavePrimaria = 'CODIGOEMPRESA;CODIGOESTAB'\nCommandText = 'select * from CFGESTABFIS'");
    Executar("insert into CFGESTABFIS (CODIGOEMPRESA, CODIGOESTAB, CONTABILIZA) values (1, 1, 1)");
    EXPECT_EQ(ControleEstab().AsInteger(1, 1, "Contabiliza"), 1);
    // Plain SQL doesn't tell the module that the table has changed, so it goes on answering 1.
    Executar("update CFGESTABFIS set CONTABILIZA = 0");
    EXPECT_EQ(ControleEstab().AsInteger(1, 1, "Contabiliza"), 1) << "it is kept";
    // The row holds 0 by now and the module still answers 1. Writing 2, a third value, shows that
    // the answer after Post comes from the new row and from neither of the older ones.
    TnClientDataSet &opcoes = PrepararDM("TnDMOpcoes")->nClientDataSet;
    opcoes.Edit();
    opcoes["CONTABILIZA"] = 2;
    opcoes.Post();
    EXPECT_EQ(ControleEstab().AsInteger(1, 1, "Contabiliza"), 2);
}

TEST_F(Controls, AConsultationIsPreparedFreshAndOnlyForWhoMaySeeIt)
{
    TnPacote pacote("teste");
    Registrar(pacote, "TnDCEmpresas", "TipoObjeto = 2\nChavePrimaria = 'CODIGOEMPRESA'\nCommandText = 'select CODIGOEMPRESA from EMPRESA'");
    EXPECT_EQ(PrepararDM("TnDCEmpresas")->nClientDataSet.RecordCount(), 2);
    // The third company is added after the first preparation, so a count of 3 shows that the query
    // ran again.
    CriarEmpresa(3);
    EXPECT_EQ(PrepararDM("TnDCEmpresas")->nClientDataSet.RecordCount(), 3);
    EXPECT_EQ(PrepararDM("TnDCNenhuma"), nullptr);
    // The right to a consultation is the name of its class with "act" in front. The class is then
    // asked for in lower case, which must not get round the missing right.
    EntrarSem({"actTnDCEmpresas"});
    EXPECT_EQ(PrepararDM("tndcempresas"), nullptr);
}

TEST_F(Controls, CostCentresAreThoseOfTheCompanyAskedForLast)
{
    CriarEmpresa(3);
    UsarCentrosDeCusto(1, 60);
    UsarCentrosDeCusto(2, 100);
    auto &opcoes = ControleEstab();
    // The last step returns to company 1 after company 2. With 60, 60, 100 and 60 per cent
    // expected, apportionment rows left over from the company before would show at once.
    for (const auto &[empresa, estab, percentual] : {std::tuple{1, 1, 60}, {1, 2, 60}, {2, 1, 100}, {1, 1, 60}}) {
        EXPECT_TRUE(opcoes.UsaGerencial(empresa, estab));
        EXPECT_EQ(GetFieldRecordValues(opcoes.cdsRateio, "Percentual"), VariantList{percentual});
    }
    EXPECT_EQ(opcoes.AsDate(1, 1, "DataInicialCentroCusto"), EncodeDate(2024, 2, 1));
    EXPECT_TRUE(opcoes.LancaGerencial("3.1.01"));
    EXPECT_FALSE(opcoes.LancaGerencial("3.10"));
    // LancaGerencial takes no company: it answers for the one last asked about. Company 3 has no
    // cost centres, so account 3.1.01, accepted just above, is now refused.
    EXPECT_FALSE(opcoes.UsaGerencial(3, 1));
    EXPECT_FALSE(opcoes.LancaGerencial("3.1.01"));
}

TEST_F(Controls, OnePostingTableIsShownAtATime)
{
    UsarCentrosDeCusto(1, 100);
    // One table is made per existing company, but all of them for company 1: tables 1 and 2. Table
    // 3, asked for in the loop below, doesn't exist.
    Executar("insert into TABELACTBCTR (CODIGOEMPRESA, CODIGOTABCTBCTR, DESCRTABCTBCTR) select 1, CODIGOEMPRESA, 'x' from EMPRESA");
    // The values are table, sequence, account and rule. Table 1 is written with sequence 2 before
    // 1 and with its rules in different case, so neither the order of insertion nor the case may
    // matter. Table 2 has a blank rule and posts to account 30, whose TIPOCONTA is 1 and not 2.
    for (const VariantList &linha : {VariantList{1, 2, 32, "VLRCONTABIL"}, {1, 1, 31, "vlrContabil"}, {2, 1, 30, ""}})
        Executar(
            "insert into TABELACTBCTRLCTOCTB (CODIGOEMPRESA, CODIGOTABCTBCTR, SEQ, CONTACTB, REGRAVALORLCTOCTB) values (1, ?, ?, ?, ?)",
            linha);
    TnTabelasDeTributos tabelas;
    // Table 1 has rows, but nothing has been loaded yet, and with false as the last argument the
    // filter finds none.
    EXPECT_FALSE(tabelas.FiltrarTabelaCtb(1, 1, false));
    // Table 2 has a row, so it passes the first check, but fails the others by its blank rule and
    // its account. Table 3 fails all four.
    for (const int tabela : {1, 2, 3}) {
        EXPECT_EQ(tabelas.ChecarTabelaCtbInfo(1, tabela), tabela < 3);
        EXPECT_EQ(tabelas.ChecarTabelaCtbRegra(1, tabela), tabela == 1);
        EXPECT_EQ(tabelas.ChecarTabelaCtbAnalitica(1, tabela), tabela == 1);
        EXPECT_EQ(tabelas.ChecarTabelaCtbVlrContabil(1, tabela), tabela == 1);
    }
    ASSERT_TRUE(tabelas.CarregarTabelaCtb(1, 1));
    // Accounts 31 and 32 come in the order of SEQ. Account 31 gets "1" because it lies under 3.1,
    // which has cost centres; account 32, classified 3.10, gets "0".
    EXPECT_EQ(GetFieldRecordValues(tabelas.cdsTabelaCtb, "ContaCtb"), (VariantList{31, 32}));
    EXPECT_EQ(GetFieldRecordValues(tabelas.cdsTabelaCtb, "LancaGerencial"), (VariantList{"1", "0"}));
    // The rows are gone from the database, yet table 2 is still found among those kept.
    // AvisarTabelaGravada announces the change, and the next question finds nothing.
    Executar("delete from TABELACTBCTRLCTOCTB");
    EXPECT_TRUE(tabelas.FiltrarTabelaCtb(1, 2));
    AvisarTabelaGravada("TABELACTBCTRLCTOCTB");
    EXPECT_FALSE(tabelas.FiltrarTabelaCtb(1, 2));

    // Account 31 was created for company 1, so company 2 doesn't have it. History 900 is asked for
    // before and after its insertion: a code once missing must not be remembered as missing.
    EXPECT_FALSE(tabelas.ChecarContaCtb(2, 31));
    EXPECT_FALSE(tabelas.ChecarHistoricoCtb(900));
    Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (900, 'Pagamento')");
    EXPECT_TRUE(tabelas.ChecarHistoricoCtb(900));
}

TEST_F(Controls, ALimitedUserStaysWithinTheCompanysPeriod)
{
    const auto &usuario = ControleUsuario();
    // Pairs the table that holds a module's period with the check that reads it, so that the three
    // modules go through the same cases. A blank answer means that the dates are allowed.
    const std::pair<QString, std::function<QString(TDateTime, TDateTime)>> modulos[] = {
        {"CFGEMPRESACTB", [&](TDateTime de, TDateTime ate) { return usuario.VerificarLimiteUsuarioCtb(1, 1, de, ate); }},
        {"CFGEMPRESAFIS", [&](TDateTime de, TDateTime ate) { return usuario.VerificarLimiteUsuarioLctoFis(1, 1, de, ate); }},
        {"CFGEMPRESACTR", [&](TDateTime de, TDateTime ate) { return usuario.VerificarLimiteUsuarioLctoCtr(1, 1, de, ate); }}};
    EXPECT_EQ(modulos[0].second(marco, marco), "") << "the administrator";
    EntrarSem({"DireitoLctoCtb", "DireitoLctoFis", "DireitoLctoCtr"});
    for (const auto &[tabela, verificar] : modulos) {
        EXPECT_TRUE(verificar(marco, marco).contains("não foi informado"));
        // The period runs from 1 to 31 March. Noon on the 31st (marco + 30.5) still belongs to it,
        // as the time of day doesn't count, while marco + 31 is 1 April and falls outside.
        Executar("insert into " + tabela + " (CODIGOEMPRESA, DATAINICIALLCTOUSU, DATAFINALLCTOUSU) values (1, ?, ?)", {marco, marco + 30});
        EXPECT_EQ(verificar(marco, marco + 30.5), "");
        EXPECT_TRUE(verificar(marco - 1, marco).contains("01/03/2024 a 31/03/2024"));
        EXPECT_NE(verificar(marco, marco + 31), "");
    }
    EXPECT_THROW(usuario.ChecarLimiteUsuarioLctoFis(1, 1, marco - 1, marco), Exception);
    EXPECT_NO_THROW(usuario.ChecarLimiteUsuarioLctoFis(1, 1, marco - 1, marco, true)) << "duplicates have a right of their own";

    // RDB$DATABASE has a single row, which makes it a handy source for a record with a chosen
    // date. The record starts on 29 February, before the period, and is edited to 1 March, within
    // it. The old date is checked as well as the new one, hence the exception; after Post no date
    // outside the period is left.
    const auto nota = ExecutarSQL("select 1 CODIGOEMPRESA, date '2024-02-29' DATA from RDB$DATABASE");
    nota->Edit();
    (*nota)["DATA"] = marco;
    EXPECT_THROW(usuario.ValidarAcaoUsuarioFis(*nota, false, "Data"), EnField) << "nothing is moved out of a closed month";
    nota->Post();
    EXPECT_EQ(usuario.ValidarAcaoUsuarioContabil(*nota, "Data"), "");
}

TEST_F(Controls, AUsersFilterDecidesWhichEstablishmentsAreHers)
{
    // The filter is stored as Cripto returns it with "7", the number of the user signed in by
    // EntrarSem.
    const auto filtrar = [](const QString &filtro) { Executar("update USUARIO set FILTROEMPRESA = ?", {Cripto(filtro, 1, "7")}); };
    const auto &usuario = ControleUsuario();
    EntrarSem({});
    // Without a filter the user has what exists: establishment 1 of company 2, but not
    // establishment 2, which was never created.
    EXPECT_TRUE(usuario.PossuiFilial(2, 1));
    EXPECT_FALSE(usuario.PossuiFilial(2, 2));
    filtrar("CodigoEmpresa=1 and CodigoEstab = 2");
    // One permitted establishment is enough to have the company, though establishment 1 of it
    // stays refused.
    EXPECT_TRUE(usuario.PossuiEmpresa(1));
    EXPECT_FALSE(usuario.PossuiEmpresa(2));
    EXPECT_TRUE(usuario.PossuiFilial(1, 2));
    EXPECT_FALSE(usuario.PossuiFilial(1, 1));
    // Put between brackets, this text would read as (1 = 0) or (), two conditions with the second
    // one empty. The question must then raise, not answer yes or no.
    filtrar("1 = 0) or (");
    EXPECT_THROW(usuario.PossuiEmpresa(1), Exception);
}

TEST_F(Controls, CompaniesOutsideTheFilterAreRefusedInListsAndLeftOutOfRegistries)
{
    CriarEmpresa(3);
    TnPacote pacote("teste");
    pacote.Registrar({"TnDPEmpresas",
                      TnDeclaracao::Ler("TnDPEmpresas",
                                        "TipoObjeto = 3\n[Fields.pCodigoEmpresa]\nTipo = 'TnStringField'\n"
                                        "[Fields.pCodigoEstab]\nTipo = 'TnIntegerField'")});
    Registrar(pacote, "TnDMEmpresas", "TipoObjeto = 1\nChavePrimaria = 'CODIGOEMPRESA'\nCommandText = 'select CODIGOEMPRESA from EMPRESA'");
    EntrarSem({});
    const auto filtrar = [](const QString &filtro) { Executar("update USUARIO set FILTROEMPRESA = ?", {Cripto(filtro, 1, "7")}); };
    // Runs the process with these parameters and returns either the message of the refusal or the
    // parameters as the run left them, as "companies/establishment".
    const auto rodar = [](const QString &lista, const Variant &estab = {}) {
        const auto processo = ExigirDMNovo<TnDMPowerParam>("TnDPEmpresas");
        processo->Param("pCodigoEmpresa") = lista;
        processo->Param("pCodigoEstab") = estab;
        try {
            processo->Executar();
        } catch (const EnField &erro) {
            return erro.Message();
        }
        return processo->Param("pCodigoEmpresa").AsString() + u'/' + processo->Param("pCodigoEstab").AsString();
    };
    filtrar("CodigoEmpresa <> 2");
    const QString negada = "pCodigoEmpresa 2 não está liberada para este usuário.";
    // Companies 1, 2 and 3 exist and 2 is filtered out. One refused company refuses the whole
    // list, also when a range such as 1..9 merely covers it. A blank list becomes the permitted
    // companies, "1;3".
    for (const auto &[lista, resultado] :
         {std::pair<QString, QString>{"1", "1/"}, {"3;1", "3;1/"}, {"2", negada}, {"1;2", negada}, {"1..9", negada}, {"", "1;3/"}})
        EXPECT_EQ(rodar(lista), resultado) << lista.toStdString();
    filtrar("CodigoEmpresa = 1 and CodigoEstab = 2");
    EXPECT_EQ(rodar("1"), "1/2") << "nothing said would mean both";
    EXPECT_EQ(rodar("1", 1), "pCodigoEstab 1 não está liberada para este usuário.");

    // A registry leaves the other companies out silently, both when it opens and when a record is
    // sought by key. User 0 finds company 2 through the same object.
    auto &empresas = *CriarDM<TnDMClientDataSet>("TnDMEmpresas");
    empresas.nClientDataSetOpen();
    EXPECT_EQ(GetFieldRecordValues(empresas.nClientDataSet, "CODIGOEMPRESA"), VariantList{1});
    EXPECT_FALSE(empresas.BuscarRegistro({2})) << "by its code neither";
    nDMConexao.CodigoUsuario = 0;
    EXPECT_TRUE(empresas.BuscarRegistro({2}));
}

TEST(History, TheComplementFillsThePlaceholdersInOrder)
{
    // A case holds the history, the complement and the text expected. Values between bars fill the
    // placeholders from left to right. A value such as "[x]" isn't taken for a placeholder itself,
    // one without a value vanishes together with the space it leaves at the end, and text left
    // over is appended after a space. A bracket never closed stays as it is.
    const char *casos[][3] = {{"NF [Número] de [Nome]", "12|Aurora|", "NF 12 de Aurora"},
                              {"NF [Número] de [Nome]", "[x]|", "NF [x] de"},
                              {"NF [Número]", "12|parcela 2", "NF 12 parcela 2"},
                              {"Aluguel", "de março", "Aluguel de março"},
                              {"", "Só o complemento", "Só o complemento"},
                              {"Saldo [a", "", "Saldo [a"}};
    for (const auto &[historico, complemento, texto] : casos)
        EXPECT_EQ(MontarHist(historico, complemento), texto);
}
