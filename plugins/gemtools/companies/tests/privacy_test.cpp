/*
 * Tests the consultation that finds a person's data by company and CPF and then blocks,
 * anonymises, deletes or exports them. A test puts rows in with SQL or through a registry, runs
 * the consultation, queues the answers to the coming questions in respostas.Fila and fires an
 * action of the form. The outcome is read back from the tables, from the history in
 * HISTORICODADOPESSOAL, from the audit log or from the reports shown. The consultation must have
 * run before an action, since actions work on the rows it found. Titular holds the steps that the
 * later tests share.
 */
#include "../../../gemdesk/tests/nEscritorioContabil.h"
#include "nDMPowerParamGrid.h"
#include "nLogDB.h"
#include "nUtilArquivo.h"
#include "npqUtil.h"
#include "../../privacy/nZovLGPD.h"
#include "nImpressao.h"

using DadosPessoais = EscritorioContabil;

TEST_F(DadosPessoais, OnlyAnUnblockedPersonOfTheChosenCompanyIsAnonymised)
{
    CriarEmpresa(2);
    // Selecting from EMPRESA gives each company a partner with the same code, CPF and e-mail, so
    // only the company tells the rows apart.
    Executar(
        "insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO, INSCRFEDERAL, EMAIL) select CODIGOEMPRESA, 1, '529.982.247-25', 'a@b' from EMPRESA");
    TnRelatoriosMostrados relatorios;
    const auto consulta = ExigirDMNovo<TnDMPowerParamTab>("TnZovDPConsultaLGPD");
    consulta->CriarForm();
    consulta->Param("pCodigoEmpresa") = 1;
    consulta->Param("pCPF") = "529.982.247-25";
    consulta->Executar();
    // OnExecute is called directly so that a refusal reaches EXPECT_THROW. Assigning the queue
    // also drops answers left over from the action before.
    const auto agir = [&](const char *acao, std::initializer_list<QString> ditas) {
        respostas.Fila = ditas;
        consulta->Form()->FindAction(acao)->OnExecute();
    };
    // The same action blocks and unblocks, depending on the present state. Anonymising is refused
    // between the two calls and goes through after the second.
    agir("nActBloquearDesbloquear", {"Sim"});
    EXPECT_THROW(agir("nActAnonimizarRegistro", {}), Exception);
    agir("nActBloquearDesbloquear", {});
    agir("nActRevogarConsentimento", {"Anonimização de Dados", "Sim"});
    // Linhas puts commas between fields and "; " between rows. The CPF stays even in company 1,
    // where the e-mail is anonymised.
    EXPECT_EQ(Linhas("select INSCRFEDERAL, EMAIL from SOCIO order by CODIGOEMPRESA"), "529.982.247-25,ANONIMIZADO; 529.982.247-25,a@b");
    EXPECT_EQ(Linhas("select TIPOACAO from HISTORICODADOPESSOAL order by DATAHORAHISTORICO"), "1; 3; 3; 2; 1");
}

TEST_F(DadosPessoais, PortabilityWritesTheFileAndDeletionEmptiesOnlyWhatIsNotRequired)
{
    Executar("insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, INSCRFEDERAL, EMAIL) values (1, 'Ana', '529.982.247-25', 'a@b')");
    TnRelatoriosMostrados relatorios;
    const auto consulta = ExigirDMNovo<TnDMPowerParamTab>("TnZovDPConsultaLGPD");
    consulta->CriarForm();
    consulta->Param("pCodigoEmpresa") = 1;
    consulta->Param("pCPF") = "529.982.247-25";
    consulta->Executar();
    const QTemporaryDir pasta;
    respostas.Fila = {pasta.filePath("a.csv")};
    consulta->Form()->FindAction("nActPortabilidade")->Execute();
    EXPECT_TRUE(LerArquivo(pasta.filePath("a.csv")).contains("a@b"));

    // Deletion takes two confirmations after the choice of its kind, where anonymisation takes
    // one.
    respostas.Fila = {"Exclusão de Dados", "Sim", "Sim"};
    consulta->Form()->FindAction("nActRevogarConsentimento")->Execute();
    // The name stays because it is required, while the e-mail is emptied and so leaves nothing
    // after the comma.
    EXPECT_EQ(Linhas("select NOMEPESSOA, EMAIL from PESSOA"), "Ana,");
}

TEST_F(DadosPessoais, WebClientsGetAnswersAndTheReportTellsTheLastOne)
{
    Executar("insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, INSCRFEDERAL) values (1, 'Ana', '529.982.247-25')");
    Programa().Cloud = true;
    const auto consulta = ExigirDMNovo("TnZovDPConsultaLGPD");
    auto &web = dynamic_cast<IConsultaLGPD &>(*consulta);
    // A request without company and CPF is answered with an "Erro" entry in the JSON, not with an
    // exception.
    EXPECT_TRUE(web.BuscarSituacaoBloqueioCloud("{}").contains("Erro"));
    // Two equal calls toggle the state: the first blocks and answers "0", the second unblocks and
    // answers "1". The report below must then tell of the unblocking.
    for (const char *situacao : {"0", "1"})
        EXPECT_EQ(web.BloquearDesbloquearCloud("{\"pCodigoEmpresa\": 1, \"pCPF\": \"529.982.247-25\"}")["Situacao"].toString(), situacao);
    const auto linhas = ExigirDMNovo<TnDMPowerParamGrid>("TnZovRRLGPD");
    for (const auto &[nome, valor] : Valores{{"pCodigoEmpresa", 1}, {"pCPF", "529.982.247-25"}, {"pTipo", 3}, {"pData", Date()}})
        linhas->Param(nome) = valor;
    linhas->Executar();
    EXPECT_EQ(linhas->nClientDataSet["Titulo"].AsString(), "Desbloqueio de dados");
}

namespace {

// Keeps one consultation for company 1 and the CPF 529.982.247-25 through a test. Call Consultar
// after the rows are in place and before Agir, which needs the form and the rows found.
class Titular : public EscritorioContabil {
protected:
    // The same company and CPF that Consultar sets, as JSON for the web calls.
    static constexpr auto Pedido = R"({"pCodigoEmpresa": 1, "pCPF": "529.982.247-25"})";
    void Consultar()
    {
        consulta = ExigirDMNovo<TnDMPowerParamTab>("TnZovDPConsultaLGPD");
        consulta->CriarForm();
        consulta->Param("pCodigoEmpresa") = 1;
        consulta->Param("pCPF") = "529.982.247-25";
        consulta->Executar();
    }
    /// Answers the refusal.
    QString Agir(const char *acao, std::initializer_list<QString> ditas, const QStringList &marcados = {})
    try {
        // Ticks the first row found for each field name before the action runs. Ticks stay in the
        // data set until the consultation runs again, so a later call without names still acts on
        // them. An empty result means that the action wasn't refused.
        TnClientDataSet &linhas = consulta->nClientDataSet;
        for (const QString &campo : marcados) {
            EXPECT_TRUE(linhas.Locate("NomeCampo", campo));
            linhas.Edit();
            linhas["Selecionado"] = 1;
            linhas.Post();
        }
        respostas.Fila = ditas;
        consulta->Form()->FindAction(acao)->OnExecute();
        return {};
    } catch (const Exception &erro) {
        return erro.Message();
    }
    static void CriarSocio()
    {
        Executar("insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO, TIPOINSCR, INSCRFEDERAL, EMAIL, NUMEROFONE) "
                 "values (1, 1, 'Ana', 1, '529.982.247-25', 'a@b', 33221100)");
    }
    // The consultation is a member and would otherwise live on until after the base class's
    // TearDown. Cloud is a program-wide switch, so a web test mustn't leave it on.
    void TearDown() override
    {
        consulta.reset();
        Programa().Cloud = false;
        EscritorioContabil::TearDown();
    }

    // Collects the reports that actions show; the tests read the latest with back().
    TnRelatoriosMostrados relatorios;
    TnDMPtr<TnDMPowerParamTab> consulta;
};

}

TEST_F(Titular, TheAuditLogForgetsTheValuesTooButNotWhoChangedThem)
{
    CriarSocio();
    Executar(
        "insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO, TIPOINSCR, INSCRFEDERAL, EMAIL) values (1, 2, 'Bia', 1, '111.444.777-35', 'b@c')");
    // Saved through the registry, not with SQL, so that the audit log gets entries. Both partners
    // receive the same new address, to show that erasing goes by person and not by value.
    for (const auto &[socio, email] : {std::pair{1, "novo@b"}, {2, "novo@b"}}) {
        Abrir("TnZovDMSocio");
        ASSERT_TRUE(dm->BuscarRegistro({1, socio}));
        ASSERT_EQ(Gravar({{"EMAIL", email}}), "");
    }
    Consultar();
    EXPECT_EQ(Agir("nActRevogarConsentimento", {"Anonimização de Dados", "Sim"}), "");
    const QString log =
        Linhas("select D.DESCRICAO from LOGGERAL L join LOGDESCR D on D.CODIGOLOGDESCR = L.CODIGOLOGDESCR "
               "join LOGOBJETO O on O.CODIGOLOGOBJETO = L.CODIGOLOGOBJETO and O.NOMEOBJETO = 'TnZovDMSocio' order by IDLOG");
    // No "@" at all means that both the old and the new address are gone, while the key still
    // tells which row was changed.
    EXPECT_THAT(log.section("; ", 0, 0).toStdString(),
                testing::AllOf(testing::HasSubstr("CODIGOSOCIO: 1"), testing::HasSubstr("EMAIL: (apagado)"),
                               testing::Not(testing::HasSubstr("@"))));
    EXPECT_THAT(log.section("; ", 1, 1).toStdString(), testing::HasSubstr("b@c » novo@b"));
    // "novo@b" was logged for both partners; the one left is Bia's.
    EXPECT_EQ(Linhas("select count(*) from LOGPARAM P join LOGPARAMVALOR V on V.CODIGOPARAM = P.CODIGOPARAM where V.VALORPARAM = 'novo@b'"),
              "1");
}

TEST_F(Titular, TheAuditLogForgetsNothingOfWhoWorksForThePerson)
{
    Executar("update ESTAB set TIPOINSCR = 1, INSCRFEDERAL = '529.982.247-25'");
    // Both entries carry the same company and establishment codes and differ in the registry they
    // name. Erasing for ESTAB must touch only the first, or it would take the address of a partner
    // in her firm.
    LogarProcesso({"TnZovDMEstab", "Estabelecimentos", 1}, {{"CODIGOEMPRESA", "1"}, {"CODIGOESTAB", "1"}, {"EMAIL", "ana@a"}}, 1);
    LogarProcesso({"TnZovDMSocio", "Sócios", 1}, {{"CODIGOEMPRESA", "1"}, {"CODIGOESTAB", "1"}, {"EMAIL", "rui@a"}}, 1);
    ApagarDoLog("ESTAB", "EMAIL", "CODIGOEMPRESA;CODIGOESTAB", {1, 1});
    EXPECT_EQ(Linhas("select VALORPARAM from LOGPARAMVALOR where NOMEPARAM = 'EMAIL' order by 1"), "(apagado); rui@a");
}

TEST_F(Titular, BlockedDataAreNotChangedInTheirRegistries)
{
    CriarSocio();
    Executar(
        "insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO, TIPOINSCR, INSCRFEDERAL) values (1, 2, 'Bia', 1, '111.444.777-35')");
    Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, APELIDO, TIPOINSCFEDERAL, INSCFEDERAL) "
             "values (1, 'Ana', 'Ana', 1, '529.982.247-25')");
    Consultar();
    // Opens the registry afresh for each attempt. A refusal may come as a returned message or as
    // an exception, and both end up as text here.
    const auto gravar = [&](int socio, const char *campo, const char *valor) {
        Abrir("TnZovDMSocio");
        EXPECT_TRUE(dm->BuscarRegistro({1, socio}));
        try {
            return Gravar({{campo, valor}});
        } catch (const Exception &erro) {
            return erro.Message();
        }
    };
    ASSERT_EQ(Agir("nActBloquearDesbloquear", {"Sim"}), "");
    EXPECT_THAT(gravar(1, "EMAIL", "c@d").toStdString(), testing::HasSubstr("bloqueados"));
    // dm still stands on the blocked partner from the attempt just made.
    EXPECT_THROW(dm->nClientDataSet.Delete(), Exception);
    EXPECT_EQ(gravar(2, "EMAIL", "c@d"), "");
    EXPECT_THAT(gravar(2, "INSCRFEDERAL", "529.982.247-25").toStdString(), testing::HasSubstr("bloqueados")) << "nor taken up anew";

    AbrirPacote("orgdesk");
    Executar("insert into CONTATO (CODIGOCONTATO, CODIGOEMPRESA, CODIGOSOCIO, NOMECONTATO) values (1, 1, 1, 'Ana')");
    Executar("insert into CONTATO (CODIGOCONTATO, CODIGOEMPRESA, CODIGOSOCIO, NOMECONTATO) values (2, 1, 2, 'Bia')");
    // The contacts hold no CPF of their own: the block reaches the first one through its
    // CODIGOSOCIO, while the second belongs to Bia and can be saved.
    for (const auto &[contato, bloqueado] : {std::pair{1, true}, {2, false}}) {
        Abrir("TnOrgDMContato");
        ASSERT_TRUE(dm->BuscarRegistro({contato}));
        QString recusa;
        try {
            recusa = Gravar({{"EMAIL", "c@d"}});
        } catch (const Exception &erro) {
            recusa = erro.Message();
        }
        EXPECT_EQ(recusa.contains("bloqueados"), bloqueado) << recusa.toStdString();
    }
    Executar("update ESTAB set INSCRFEDERAL = '12.345.678/0001-95'");
    Abrir("TnZovDMEstab");
    ASSERT_TRUE(dm->BuscarRegistro({1, 1}));
    EXPECT_EQ(Gravar({{"EMAIL", "c@d"}}), "") << "a company's CNPJ is longer than any blocked CPF";
    // This second call lifts the block, and the save refused at the start now succeeds.
    ASSERT_EQ(Agir("nActBloquearDesbloquear", {}), "");
    EXPECT_EQ(gravar(1, "EMAIL", "c@d"), "");
}

TEST_F(Titular, EveryListedTableCanBeSearchedAndItsRowsStandUnderItsName)
{
    // Checks the lists of sensitive fields and of CPF columns against the real schema, so a
    // misspelt or dropped column shows up here and not in a search.
    for (const auto listados = ExecutarSQL("select NOMETABELA, NOMECAMPO from CAMPODADOSENSIVEL "
                                           "union all select NOMETABELA, CAMPOCPF from TABELADADOSENSIVEL");
         !listados->Eof(); listados->Next())
        EXPECT_TRUE(TabelaCampoExiste(listados->Fields(0).AsString(), listados->Fields(1).AsString()))
            << qPrintable(listados->Fields(0).AsString());
    Executar("insert into EXPLORACAOMEDIANTECONTRATO values (1, 1, 1, 'Ana', '529.982.247-25')");
    Executar("insert into EXPLORACAOMEDIANTECONTRATO values (0, 1, 1, 'Bia', '111.444.777-35')");
    CriarSocio();
    Consultar();
    QStringList vistos;
    TnClientDataSet &linhas = consulta->nClientDataSet;
    // The table's name stands only in the first row of its group; in the others it is empty, which
    // gives ":Ana" after "Sócios:a@b".
    linhas.ForEach([&] { vistos << linhas["Tabela"].Text() + u':' + linhas["Detalhe"].AsString(); });
    EXPECT_EQ(vistos.join(u' '), "Exploração Mediante Contrato:529.982.247-25 :Ana Sócios:a@b :529.982.247-25 :Ana :33221100");
}

TEST_F(Titular, TickedDataGoTogetherWithTheirHistoryOrNotAtAll)
{
    CriarSocio();
    Consultar();
    // One required field among the ticked ones refuses the whole action, the e-mail included.
    EXPECT_EQ(Agir("nActExcluirDados", {"Sim"}, {"EMAIL", "NOMESOCIO"}), "Selecione somente dados que não são de obrigação legal.");
    EXPECT_EQ(Agir("nActExcluirRegistro", {"Sim"}), "Este dado não pode ser excluído pois cumpre uma obrigação legal.");

    // Running the consultation again clears the ticks; with NOMESOCIO still ticked the next
    // deletion would be refused for that reason.
    consulta->Executar();
    nDMConexao.EsquecerComandos();
    // Lets the first history row in and rejects the second, which has SEQ 2. The action thus fails
    // halfway, and the next check shows that the e-mail is still there as well.
    Executar("alter table HISTORICODADOPESSOAL add constraint SOUMA check (SEQ = 1)");
    EXPECT_NE(Agir("nActExcluirDados", {"Sim"}, {"EMAIL", "NUMEROFONE"}), "");
    EXPECT_EQ(Linhas("select EMAIL, NUMEROFONE from SOCIO"), "a@b,33221100");
    nDMConexao.EsquecerComandos();
    Executar("alter table HISTORICODADOPESSOAL drop constraint SOUMA");
    // No names are given because the ticks of the failed attempt are still set.
    EXPECT_EQ(Agir("nActExcluirDados", {"Sim"}), "");
    EXPECT_EQ(Linhas("select NOMESOCIO, EMAIL, NUMEROFONE from SOCIO"), "Ana,,");
    EXPECT_EQ(Linhas("select SEQ, DETALHE from HISTORICODADOPESSOAL where TIPOACAO = 4 order by 1"),
              "1,Dado EMAIL da tabela SOCIO foi excluído; 2,Dado NUMEROFONE da tabela SOCIO foi excluído");
    // Kept data are printed with their values, deleted ones with the field's name and an empty
    // value.
    QStringList impressas;
    for (const QStringList &linha : relatorios.Relatorios.back().Tabelas.at(0).Linhas)
        impressas << linha.mid(1, 3).join(u'|');
    EXPECT_EQ(impressas.join("; "),
              "Dados Pessoais - Sócios|CPF/CNPJ|529.982.247-25; Dados Pessoais - Sócios|Nome|Ana; "
              "Dados Excluídos - Sócios|E-Mail|; Dados Excluídos - Sócios|Fone|");
}

TEST_F(Titular, WhoStandsInATableTwiceLosesOnlyTheChosenValues)
{
    CriarSocio();
    Executar("update SOCIO set EMAIL = null");
    // With Ana's first row, now without e-mail, this makes three partners with one CPF, the same
    // name and phone, and two different addresses.
    for (const auto &[socio, email] : {std::pair{2, "b@c"}, {3, "d@e"}})
        InsertRegistro("SOCIO", "CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO, TIPOINSCR, INSCRFEDERAL, EMAIL, NUMEROFONE",
                       {1, socio, "Ana", 1, "529.982.247-25", email, 33221100});
    Consultar();
    QStringList vistos;
    consulta->nClientDataSet.ForEach([&] { vistos << consulta->nClientDataSet["Detalhe"].AsString(); });
    // Equal values are listed once and a null not at all: three rows with four fields each come
    // down to five entries.
    EXPECT_EQ(vistos.join(' '), "b@c d@e 529.982.247-25 Ana 33221100");
    EXPECT_EQ(Agir("nActExcluirDados", {"Sim"}, {"EMAIL"}), "");
    // Only the ticked b@c is gone. The first row had no address from the start, so two empty
    // results precede d@e.
    EXPECT_EQ(Linhas("select EMAIL from SOCIO order by CODIGOSOCIO"), "; ; d@e");
    // Sets the tick from the field's name in each row, so that ticks on other fields are cleared
    // too.
    consulta->nClientDataSet.ForEach([&] {
        consulta->nClientDataSet.Edit();
        consulta->nClientDataSet["Selecionado"] = consulta->nClientDataSet["NomeCampo"].AsString() == "EMAIL";
        consulta->nClientDataSet.Post();
    });
    EXPECT_EQ(Agir("nActExcluirDados", {"Sim"}), "");
    EXPECT_EQ(Linhas("select count(*), count(EMAIL), count(NUMEROFONE) from SOCIO"), "3,0,3");

    const auto impressas = [&] {
        QStringList linhas;
        for (const QStringList &linha : relatorios.Relatorios.back().Tabelas.at(0).Linhas)
            linhas << linha.mid(2, 2).join(u'|');
        return linhas.join("; ");
    };
    EXPECT_EQ(impressas(), "CPF/CNPJ|529.982.247-25; Nome|Ana; E-Mail|") << "the law doesn't keep the phone";
    // With the person's rows gone, the report can draw only on the history of what was done.
    Executar("delete from SOCIO");
    consulta->Executar();
    ShowReport("nZovRRLGPD", {{"pCodigoEmpresa", 1}, {"pCPF", "529.982.247-25"}, {"pTipo", 4}, {"pData", Date()}});
    EXPECT_EQ(impressas(), "E-Mail|") << "what was done stays known";
}

TEST_F(Titular, TheClientRecordOfAnEstablishmentIsHersToo)
{
    CriarEmpresa(2);
    // Client 1 matches in both company and CPF, client 2 only in CPF, client 3 only in company.
    // The last check expects changes in the first alone.
    for (const auto &[cliente, empresa, cpf] :
         {std::tuple{1, Variant(1), "529.982.247-25"}, {2, Variant(2), "529.982.247-25"}, {3, Variant(1), "111.444.777-35"}}) {
        InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, CODIGOEMPRESA, NOME, APELIDO, TIPOINSCFEDERAL, INSCFEDERAL",
                       {cliente, empresa, "Ana", "Aninha", 1, cpf});
        InsertRegistro("PESSOACONTATO", "CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR", {cliente, 1, 9, "a@b"});
    }
    Consultar();
    EXPECT_EQ(Agir("nActRevogarConsentimento", {"Exclusão de Dados", "Sim", "Sim"}), "");
    // Although deletion was chosen, the contact's value is replaced by ANONIMIZADO and not emptied
    // as the nickname is.
    EXPECT_EQ(
        Linhas("select CODIGOPESSOAFIN, NOME, APELIDO, VALOR from PESSOAFINANCEIRO join PESSOACONTATO using (CODIGOPESSOAFIN) order by 1"),
        "1,Ana,,ANONIMIZADO; 2,Ana,Aninha,a@b; 3,Ana,Aninha,a@b");
}

TEST_F(Titular, OneOfHerContactsGoesAndAllOfHerTablesAreFound)
{
    InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, NOME, APELIDO, TIPOINSCFEDERAL, INSCFEDERAL",
                   {1, "Ana", "Ana", 1, "529.982.247-25"});
    for (const auto &[contato, valor] : {std::pair{1, "a@b"}, {2, "(47) 3322-1100"}, {3, "(47) 99988-7766"}})
        InsertRegistro("PESSOACONTATO", "CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR",
                       {1, contato, contato == 1 ? 9 : 0, valor});
    CriarSocio();
    // Contact 1 is hers through the partner's code, as it has no CPF; contact 2 names no partner
    // and must come through untouched.
    Executar("insert into CONTATO (CODIGOCONTATO, CODIGOEMPRESA, CODIGOSOCIO, NOMECONTATO, EMAIL) values (1, 1, 1, 'Ana', 'ana@socia')");
    Executar("insert into CONTATO (CODIGOCONTATO, CODIGOEMPRESA, NOMECONTATO, EMAIL) values (2, 1, 'Rui', 'rui@b')");
    Executar("insert into CONTATOFONE (CODIGOCONTATO, FONE) values (1, '33221100')");
    Executar("insert into CONTATOFONE (CODIGOCONTATO, FONE) values (2, '33224455')");
    Executar("update PESSOACONTATO set OBS = 'da irmã' where CODIGOPESSOACONTATO = 3");
    Executar("insert into PESSOAFISICA (CODIGOPESSOAFIN, NOMEMAE, DTNASCIMENTO, RGNUMERO) values (1, 'Eva', '1980-05-01', '123')");
    CriarEndereco();
    Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, NRENDERECO) values (1, 1, 1, '10')");
    Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO) values (1, 2, 1)");
    Executar("insert into PESSOACONSULTA values (1, 1, 1, 0, '2024-01-01', '<dividas/>')");
    Consultar();
    EXPECT_TRUE(consulta->nClientDataSet.Locate("Detalhe", "Rua XV de Novembro, 10 - Centro - Blumenau/SC"));
    EXPECT_TRUE(consulta->nClientDataSet.Locate("Detalhe", "Rua XV de Novembro - Centro - Blumenau/SC")) << "an address may have no number";
    // The action that follows deletes the row the data set stands on, so this Locate chooses the
    // phone to go.
    ASSERT_TRUE(consulta->nClientDataSet.Locate("Detalhe", "(47) 3322-1100"));
    EXPECT_EQ(Agir("nActExcluirRegistro", {"Sim"}), "");
    EXPECT_EQ(Linhas("select VALOR from PESSOACONTATO order by CODIGOPESSOACONTATO"), "a@b; ANONIMIZADO; (47) 99988-7766");
    EXPECT_EQ(Agir("nActRevogarConsentimento", {"Exclusão de Dados", "Sim", "Sim"}), "");
    EXPECT_EQ(Linhas("select NOMEMAE, DTNASCIMENTO, RGNUMERO from PESSOAFISICA"), ",,");
    EXPECT_EQ(Linhas("select count(*) from PESSOACONTATO where OBS is not null"), "0");
    // A length of 0 means an emptied file; a null would print nothing after the comma.
    EXPECT_EQ(Linhas("select NRENDERECO, octet_length(ARQUIVOXML) from PESSOAENDERECO E, PESSOACONSULTA where E.SEQ = 1"), "10,0")
        << "what the bureau said of her goes, where to find her stays";
    EXPECT_EQ(Linhas("select NOMECONTATO, EMAIL, FONE from CONTATO join CONTATOFONE using (CODIGOCONTATO) order by CODIGOCONTATO"),
              "ANONIMIZADO,,; Rui,rui@b,33224455");
}

TEST_F(Titular, TheCPFItselfGoesLast)
{
    CriarSocio();
    // Gives the partner's fields TIPO 0 so that the name and the CPF can be anonymised too.
    Executar("update CAMPODADOSENSIVEL set TIPO = 0 where NOMETABELA = 'SOCIO'");
    Consultar();
    // The CPF is ticked first on purpose. Rows are found by it, so overwriting it before the name
    // would leave the name's update without a row.
    EXPECT_EQ(Agir("nActAnonimizacaoDados", {"Sim"}, {"INSCRFEDERAL", "NOMESOCIO"}), "");
    EXPECT_EQ(Linhas("select INSCRFEDERAL, NOMESOCIO from SOCIO"), "ANONIMIZADO,ANONIMIZADO");
}

TEST_F(Titular, OnTheWebARevocationNeverUnblocksAndEndsWithItsRequest)
{
    CriarSocio();
    // Set before Consultar, because the form is created there.
    Programa().Cloud = true;
    Consultar();
    EXPECT_EQ(consulta->Form()->FindAction("nActRelatorioLogCloud")->Hint, "Relatório Log");
    auto &web = dynamic_cast<IConsultaLGPD &>(*consulta);
    // Pedido has a single "{", so the replacement adds one entry at the front of the object. The
    // answer "0" means blocked.
    EXPECT_EQ(web.BloquearDesbloquearCloud(QString(Pedido).replace("{", R"({"pRevogacaoConsentimento": "1", )"))["Situacao"].toString(),
              "0");
    EXPECT_TRUE(web.ExecutarRevogacaoCloud("3").contains("Erro"));
    // Unblocks her, so that the deletion after it isn't refused. It asks nothing, as no answer is
    // queued.
    EXPECT_EQ(Agir("nActBloquearDesbloquearCloud", {}), "");
    EXPECT_EQ(Agir("nActExcluirDados", {}, {"EMAIL"}), "");
    EXPECT_EQ(Linhas("select EMAIL, NUMEROFONE from SOCIO"), ",33221100");
    // The request "3" was refused above; "4" is carried out and deletes the phone that the ticked
    // deletion had left.
    EXPECT_TRUE(web.ExecutarRevogacaoCloud("4")["Sucesso"].toBool());
    EXPECT_EQ(Linhas("select EMAIL, NUMEROFONE from SOCIO"), ",");
}

TEST_F(Titular, TheLogOfARowIsThatOfItsRegistry)
{
    nDMConexao.CodigoUsuario = int(Valor("select max(CODIGOUSUARIO) from USUARIO").AsInteger());
    Abrir("TnZovDMContador");
    // Ana and Bia are each included and then changed, so a log not narrowed to the person would
    // show more than one change.
    ASSERT_EQ(Incluir({{"NOMECONT", "Ana"}, {"INSCRFEDERAL", "52998224725"}}), "");
    ASSERT_EQ(Gravar({{"NOMECONT", "Ana Maria"}}), "");
    ASSERT_EQ(Incluir({{"NOMECONT", "Bia"}, {"INSCRFEDERAL", "11144477735"}}), "");
    ASSERT_EQ(Gravar({{"NOMECONT", "Beatriz"}}), "");
    Consultar();
    auto &web = dynamic_cast<IConsultaLGPD &>(*consulta);
    // The request is nested in a larger object whose closing brace is added by hand; %1 is left
    // for the table's name.
    const QString pedido = QString(R"({"tabela": "%1", "parametros": )") + Pedido + u'}';
    EXPECT_EQ(web.BuscarParametrosRelatorioLog(pedido.arg("CONTADOR"))["Objeto"].toString(), "TnZovDMContador");
    EXPECT_FALSE(web.BuscarParametrosRelatorioLog(pedido.arg("TESTEMUNHA"))["EncontrouDados"].toBool());
    TnDM *log = nullptr;
    // Catches the module that the action would show. It is taken off again below because the
    // lambda refers to a local variable.
    SetMostrador([&](TnDM &modulo) { log = &modulo; });
    EXPECT_EQ(Agir("nActAbrirConsultaLog", {}), "");
    SetMostrador(nullptr);
    ASSERT_TRUE(log);
    EXPECT_EQ(dynamic_cast<TnDMPowerParamGrid &>(*log).nClientDataSet.RecordCount(), 1) << "her one change";
}

TEST_F(Titular, ActiveReceivingPartiesAreToldWithAPortability)
{
    Abrir("TnZovDMTerceirosLGPD");
    // The last check digit is wrong, 80 for 81, and the message starts with the field's name. The
    // next save corrects the same pending record.
    EXPECT_TRUE(Incluir({{"INSCRFEDERAL", "11.222.333/0001-80"}, {"RAZAOSOCIAL", "Banco"}}).startsWith("INSCRFEDERAL"));
    EXPECT_EQ(Gravar({{"INSCRFEDERAL", "11.222.333/0001-81"}}), "");
    EXPECT_EQ(Incluir({{"INSCRFEDERAL", "11.222.333/0002-62"}, {"RAZAOSOCIAL", "Antigo"}, {"ATIVO", "0"}}), "");
    // Set with SQL for both parties; from here on the registry refuses to delete or change them.
    Executar("update TERCEIROSLGPD set TIPO = '1'");
    EXPECT_THROW(Abrir("TnZovDMTerceirosLGPD").Delete(), EnField);
    EXPECT_TRUE(Gravar({{"RAZAOSOCIAL", "Outro"}}).contains("integração automática"));

    CriarSocio();
    Consultar();
    const QTemporaryDir pasta;
    EXPECT_EQ(Agir("nActPortabilidade", {pasta.filePath("a.csv")}), "");
    EXPECT_TRUE(LerArquivo(pasta.filePath("a.csv")).contains("Sócios;Nome;Ana"));
    const auto &linhas = relatorios.Relatorios.back().Tabelas.at(0).Linhas;
    // Of the two parties only the active one is in the report; "Antigo" was saved with ATIVO 0.
    ASSERT_EQ(linhas.size(), 1u);
    EXPECT_TRUE(linhas[0].contains("Banco"));
}

TEST_F(Titular, TheMenuHasTheConsultationOnlyWhereItIsSwitchedOn)
{
    // Builds a new action list on each call, so the count shows the setting as it is at that
    // moment.
    const auto entradas = [] {
        const TnClasse &classe = *ProcurarClasse("TnZovDPConsultaLGPD");
        TnActionList acoes;
        classe.GerarPrincAction(classe, acoes, {}, {npmnZov});
        return acoes.Itens().size();
    };
    EXPECT_EQ(entradas(), 0u);
    CriarINIProduto().Gravar("Config", "consulta.lgpd", "1");
    EXPECT_EQ(entradas(), 1u);
    // Removed so that the setting doesn't outlast the test.
    CriarINIProduto().Apagar("Config", "consulta.lgpd");
}
