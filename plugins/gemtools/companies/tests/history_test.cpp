/*
 * Tests what may be added, changed or removed in records that run over time, such as closings,
 * partner shares, grants and segments. Cases save through the modules and then read the tables, so
 * they also see what a save writes elsewhere, such as eSocial transactions. Where a save must be
 * whole, a check constraint is added to make it fail, and two cases drop it again to show a later
 * attempt going through.
 */
#include "../../../gemdesk/tests/nEscritorioContabil.h"
#include "nDMPowerParamGrid.h"

using Historicos = EscritorioContabil;

TEST_F(Historicos, ABranchHasOneClosingHoweverOftenItsDateChanges)
{
    nDMConexao.CodigoUsuario = int(Valor("select max(CODIGOUSUARIO) from USUARIO").AsInteger());
    CriarEstabelecimento(1, 2);
    Executar("update ESTAB set CODIGOTABFERIADO = 1, TIPOREGIST = 5");
    Executar("insert into ESOCIALCFG (CODIGOEMPRESA, DATAINICIAL) values (1, '2020-01-01')");
    Executar("insert into CFGESTABFPA (CODIGOEMPRESA, CODIGOESTAB) values (1, 2)");
    Executar("insert into LOTACAO values (1, '01')");
    Executar("insert into AMBIENTETRAB values (1)");
    const auto baixa = ExigirDMNovo<TnDMPowerParamTab>("TnZovDPBaixarEstab");
    baixa->Executar();
    // Set, cleared, moved earlier, later and earlier again: after all five saves only the last
    // date may remain, in a single event and with a single S-1020.
    for (const Variant &data :
         VariantList{EncodeDate(2024, 5, 10), {}, EncodeDate(2024, 5, 8), EncodeDate(2024, 6, 5), EncodeDate(2024, 5, 5)}) {
        baixa->nClientDataSet.Last();
        baixa->nClientDataSet.Edit();
        baixa->nClientDataSet["DataEncerAtiv"] = data;
        baixa->GravarPeloUsuario();
    }
    EXPECT_EQ(Linhas("select CODIGOESTAB, DATAEVENTO, TIPOEVENTO from HISTORICOEMPRESA"), "2,05/05/2024,4");
    EXPECT_EQ(Linhas("select EVENTO from ESOCIALTRANSACAO"), "S-1020");

    Abrir("TnZovDMHistoricoEmpresa");
    EXPECT_TRUE(Incluir({{"CODIGOEMPRESA", 1}, {"CODIGOESTAB", 1}, {"DATAEVENTO", Date()}, {"TIPOEVENTO", 4}, {"MOTIVO", 4}})
                    .startsWith("TIPOEVENTO"));
    // Type 4 is refused for the head office; type 3 is accepted on the same open row and adds
    // S-1060. Deleting the event takes back that one alone.
    EXPECT_EQ(Gravar({{"TIPOEVENTO", 3}}), "");
    EXPECT_EQ(Linhas("select EVENTO from ESOCIALTRANSACAO"), "S-1020; S-1060");
    dm->nClientDataSet.Delete();
    EXPECT_EQ(Linhas("select EVENTO from ESOCIALTRANSACAO"), "S-1020") << "a transfer that never was closes nothing";
}

TEST_F(Historicos, PartnersHoldNoMoreThanTheWhole)
{
    Abrir("TnZovDMSocio");
    const auto socio = [&](const char *cpf, double parte) {
        return Incluir({{"CODIGOEMPRESA", 1}, {"NOMESOCIO", "Ana"}, {"TIPOINSCR", 1}, {"INSCRFEDERAL", cpf}, {"PERCENTCOTAS", parte}});
    };
    EXPECT_EQ(socio("529.982.247-25", 60), "");
    // 60 and 50 make 110. The refusal names the 60 already held; 40 then fills up to exactly 100,
    // which is allowed.
    EXPECT_TRUE(socio("111.444.777-35", 50).contains("já têm 60 %"));
    EXPECT_EQ(Gravar({{"PERCENTCOTAS", 40}}), "");
    EXPECT_EQ(Gravar({{"PERCENTCOTAS", 35}}), "");

    Executar("update SOCIO set PERCENTCOTAS = 50.01");
    dm->Refresh();
    EXPECT_EQ(Gravar({{"NUMEROFONE", 33221100}}), "") << "shares from earlier keep nothing else from being corrected";
    // The stored shares add up to 100.02, and 50.02 would raise that to 100.03. Keeping 50.01
    // leaves it at 100.02 and lowering to 50 gives 100.01: both pass because the total doesn't
    // grow.
    EXPECT_TRUE(Gravar({{"PERCENTCOTAS", 50.02}}).contains("100 %"));
    EXPECT_EQ(Gravar({{"PERCENTCOTAS", 50.01}, {"DATAFIMSOCIO", EncodeDate(2090, 1, 31)}}), "") << "who is still to leave counts as before";
    EXPECT_EQ(Gravar({{"PERCENTCOTAS", 50}}), "") << "they are corrected one after the other";
}

TEST_F(Historicos, AMistypedDateCanBeCorrectedUntilALaterEvent)
{
    nDMConexao.CodigoUsuario = int(Valor("select max(CODIGOUSUARIO) from USUARIO").AsInteger());
    Executar("update ESTAB set DATAREGIST = '2024-01-10'");
    Abrir("TnZovDMHistoricoEmpresa");
    const Valores evento{
        {"CODIGOEMPRESA", 1}, {"CODIGOESTAB", 1}, {"DATAEVENTO", EncodeDate(2024, 6, 12)}, {"TIPOEVENTO", 1}, {"MOTIVO", 4}};
    ASSERT_EQ(Incluir(evento), "");
    // With no later event the date may move from 12/06 to 10/06, but not before the registration
    // on 10/01.
    EXPECT_EQ(Gravar({{"DATAEVENTO", EncodeDate(2024, 6, 10)}}), "");
    EXPECT_TRUE(Gravar({{"DATAEVENTO", EncodeDate(2024, 1, 9)}}).contains("Data do Registro do Estabelecimento (10/01/2024)"));
    dm->nClientDataSet.Cancel();
    ASSERT_EQ(Incluir(evento), "");
    // The first row is the event of 10/06; the one just added on 12/06 is later, so even a note is
    // refused.
    dm->nClientDataSet.First();
    EXPECT_TRUE(Gravar({{"ANOTACOES", "a"}}).contains("A data do último evento é 12/06/2024"));
}

TEST_F(Historicos, GrantsOfOneGroupMayNotShareADay)
{
    Executar("insert into CERTIFICADOOUTORGA (CODIGOCERTIFICADOOUTORGA, CERTIFDIGITAL) values (1, 'a')");
    Executar("insert into CERTIFICADOOUTORGA (CODIGOCERTIFICADOOUTORGA, CERTIFDIGITAL) values (2, 'b')");
    Executar("insert into OUTORGADO values (1, 1, '2024-06-15', '2024-12-31', '1;7')");
    Abrir("TnZovDMOutorgado");
    // The stored grant starts on 15/06 and the new one runs from 06/06 to 15/06, both for group 7,
    // so they share that day. An end on 05/06 precedes the start; one on 14/06 leaves no common
    // day and is accepted.
    EXPECT_TRUE(Incluir({{"CODIGOEMPRESA", 1},
                         {"CODIGOCERTIFICADOOUTORGA", 2},
                         {"INICIOVIGENCIA", Date() - 9},
                         {"FINALVIGENCIA", Date()},
                         {"GRUPOS", "7"}})
                    .contains("EFD-Reinf"));
    EXPECT_TRUE(Gravar({{"FINALVIGENCIA", Date() - 10}}).contains("não pode ser anterior ao início"));
    EXPECT_EQ(Gravar({{"FINALVIGENCIA", Date() - 1}}), "");
}

TEST_F(Historicos, ASegmentReachesTheClientsOfItsCompanyOnly)
{
    CriarEmpresa(2);
    // Each client gets its company's code, so the CODIGOPESSOAFIN of 1 read below means the client
    // of company 1.
    Executar(
        "insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, CODIGOEMPRESA, TIPOINSCFEDERAL) select CODIGOEMPRESA, CODIGOEMPRESA, 1 from EMPRESA");
    Executar("insert into PESSOAFINCLIENTE (CODIGOPESSOAFIN) select CODIGOEMPRESA from EMPRESA");
    Executar("insert into SEGMENTOEMPRESACLIENTE (CODIGOSEGMENTO, ORDEMSEGMENTO, DESCRSEGMENTO, CORSEGMENTO) values (9, 9, 'Ouro', 0)");
    nDMConexao.CodigoUsuario = int(Valor("select max(CODIGOUSUARIO) from USUARIO").AsInteger());
    Abrir("TnZovDMEmpresaSegmento");
    const Valores linha{{"CODIGOEMPRESA", 1}, {"DATAINICIOSEGMENTO", Date()}, {"CODIGOSEGMENTO", 9}};
    EXPECT_EQ(Incluir(linha, {"Sim"}), "");
    // Answered with yes, the change of the note reaches the client's existing row instead of
    // adding one.
    EXPECT_EQ(Gravar({{"OBSERVACAOSEGMENTO", "b"}}, {"Sim"}), "");
    EXPECT_EQ(Linhas("select CODIGOPESSOAFIN, OBSERVACAOSEGMENTO from PESSOAFINCLIENTESEGMENTO"), "1,b");
    EXPECT_TRUE(Incluir(linha).startsWith("Já existe"));
    dm->nClientDataSet.Cancel();
    CriarEstabelecimento(1, 2);
    // Segments per establishment stand beside the one saved without naming an establishment.
    // Answered with no, they write nothing for clients, so the count at the end stays 1.
    for (const int estab : {1, 2})
        ASSERT_EQ(Incluir({{"CODIGOEMPRESA", 1}, {"CODIGOESTAB", estab}, {"DATAINICIOSEGMENTO", Date()}, {"CODIGOSEGMENTO", 9}}, {"Não"}),
                  "");
    // The open row is the one of establishment 2; moved to 1 it would collide with the row saved
    // before it.
    EXPECT_TRUE(Gravar({{"CODIGOESTAB", 1}}).startsWith("Já existe"));
    EXPECT_EQ(Linhas("select count(*) from PESSOAFINCLIENTESEGMENTO"), "1");
}

TEST_F(Historicos, AnISSVersionTakesOverTheFieldsOfTheOneBefore)
{
    for (const char *tabela : {"CAMPOVALORESISS", "CAMPOVERSAOISS", "CAMPOISS", "VERSAOISS"})
        Executar(QString("delete from ") + tabela); // those that come with the database
    EXPECT_THROW(Abrir("TnZovDMSistemaISS").Append(), EAbort);
    CriarINIProduto().Gravar("Config", "UsoInterno", "1");
    // Runs even if an ASSERT leaves the test early, so the setting doesn't stay for later tests.
    const auto desligar = qScopeGuard([] { CriarINIProduto().Apagar("Config", "UsoInterno"); });
    Abrir("TnZovDMSistemaISS");
    ASSERT_EQ(Incluir({{"DESCRISAO", "Cidade"}}), "");
    // Appends a row in the first detail of a module and returns that detail, so calls can be
    // nested: system, version, field, value.
    const auto incluir = [](TnDMClientDataSet &mestre, const Valores &valores) -> TnDMClientDataSet & {
        TnDMClientDataSet &detalhe = *mestre.GetDetalhes(0);
        detalhe.CriarForm();
        detalhe.nClientDataSet.Append();
        for (const auto &[campo, valor] : valores)
            detalhe.Campo(campo) = valor;
        detalhe.nClientDataSet.Post();
        return detalhe;
    };
    auto &campos = incluir(incluir(*dm, {{"DESCRISAO", "v1"}}),
                           {{"NOME", "obra"}, {"DESCRISAO", "a"}, {"AJUDA", "a"}, {"TIPOCAMPO", 5}, {"TAMANHO", 2}});
    incluir(campos, {{"VALOR", "1"}, {"DESCRISAO", "Um"}, {"TIPOVALOR", "T"}});
    incluir(*dm, {{"DESCRISAO", "v2"}});
    nDMConexao.EsquecerComandos();
    // The value under version 1 satisfies the constraint, but its copy for version 2 breaks it, so
    // the duplication fails.
    Executar("alter table CAMPOVALORESISS add constraint SOAPRIMEIRA check (CODIGOVERSAO = 1)");
    EXPECT_THROW(campos.Form()->FindAction("actDuplicar")->OnExecute(), Exception);
    nDMConexao.EsquecerComandos();
    Executar("alter table CAMPOVALORESISS drop constraint SOAPRIMEIRA");
    // Works although the attempt before failed. As another one over fields already there throws
    // below, the failed attempt can't have left any behind.
    campos.Form()->FindAction("actDuplicar")->Execute();
    EXPECT_EQ(Linhas("select V.VERSAO, X.VALOR from CAMPOVALORESISS X join VERSAOISS V using (CODIGOVERSAO) order by 1"), "1,1; 2,1");
    EXPECT_THROW(campos.Form()->FindAction("actDuplicar")->OnExecute(), Exception);
    campos.nClientDataSet.Delete();
    EXPECT_EQ(Linhas("select CODIGOVERSAO from CAMPOVERSAOISS natural join CAMPOISS"), "1");
}

TEST_F(Historicos, ATransferOfTheHeadOfficeClosesEverythingAtESocialAndOfABranchItsOwn)
{
    nDMConexao.CodigoUsuario = int(Valor("select max(CODIGOUSUARIO) from USUARIO").AsInteger());
    CriarEstabelecimento(1, 2);
    // Each entry is the rest of an insert statement. Codes 1 and 2 are both in CARGOEMPRESA, but
    // only code 1, with 1 in the last column, is expected in S-1030.
    for (const char *linha :
         {"ESOCIALCFG (CODIGOEMPRESA, DATAINICIAL) values (1, '2020-01-01')",
          "CFGESTABFPA (CODIGOEMPRESA, CODIGOESTAB, CODIGOTABFERESCALA) select 1, CODIGOESTAB, 1 from ESTAB",
          "OUTRAEMPRESA (CODIGOOUTEMP) select CODIGOESTAB from ESTAB",
          "OUTRAEMPEMP (CODIGOEMPRESA, CODIGOOUTEMP, TIPOOUTEMP, TIPOOBRA) values (1, 1, 1, 1)",
          "OUTRAEMPEMP (CODIGOEMPRESA, CODIGOOUTEMP, TIPOOUTEMP) values (1, 2, 13)",
          "EVENTO (CODIGOEVENTO, CODIGOEVENTOESOCIAL) values (4999, '1000')", "EVENTOEMP values (1, 4999, 1)",
          "SERVICOTERC values (1, '1000', 'a', 1)", "SERVICOTERCEMPRESA values (1, 1, 1, '2020-01-01')", "LOTACAO values (1, '01')",
          "LOTACAO values (1, '00')", "CARGOEMPRESA values (1, 1, 1)", "CARGOEMPRESA values (1, 2, 0)", "FUNCAOEMPRESA values (1, 1, 1)",
          "HORARIO values (1, 1, 'a')", "HORARIOEMPRESA values (1, 1, 'a', 1)", "AMBIENTETRAB values (1)", "PROCESSOJUDADM values (1)"})
        Executar(QString("insert into ") + linha);
    Abrir("TnZovDMHistoricoEmpresa");
    for (const auto &[estab, eventos] :
         {std::pair{1, "S-1000; S-1005; S-1005; S-1010; S-1010; S-1020; S-1030; S-1040; S-1050; S-1060; S-1070; S-1080"},
          {2, "S-1005; S-1020"}}) {
        // Emptied for each establishment, so that the list compared holds the events of this one
        // transfer.
        Executar("delete from ESOCIALTRANSACAO");
        EXPECT_EQ(Incluir({{"CODIGOEMPRESA", 1}, {"CODIGOESTAB", estab}, {"DATAEVENTO", Date()}, {"TIPOEVENTO", 3}, {"MOTIVO", 4}}), "");
        EXPECT_EQ(Gravar({{"ANOTACOES", "Entregue"}}), "") << "a note closes nothing again";
        EXPECT_EQ(Linhas("select EVENTO from ESOCIALTRANSACAO order by CODIGOESOCIALTRANSACAO"), eventos);
        EXPECT_EQ(Linhas("select TABELA, CAMPO, VALOR from ESOCIALDADOS natural join ESOCIALTRANSACAO where EVENTO = 'S-1030' and "
                         "CAMPO = 'CODIGOCARGO'"),
                  estab == 1 ? "CARGOEMPRESA,CODIGOCARGO,1" : "");
    }
}

TEST_F(Historicos, OnlyTheLatestDataOfAnEstablishmentMayGoAndNeverTheFirst)
{
    CriarEstabelecimento(1, 2);
    // Writes rows of 01/01 and 01/06/2023 for establishment 1 and of 01/09/2023 for establishment
    // 2. The arg call replaces both %1, so the inserted and selected columns match.
    for (const auto &[estab, mes] : {std::pair(1, 1), {1, 6}, {2, 9}})
        Executar(
            QString("insert into ESTABHISTORICO (DATAHISTORICO, %1) select cast(? as date), %1 from ESTAB where CODIGOESTAB = ?")
                .arg(
                    "CODIGOEMPRESA, CODIGOESTAB, NOMEESTABCOMPLETO, TIPOINSCR, INSCRFEDERAL, CODIGOTIPOLOGRAD, ENDERECOESTAB, NUMENDERESTAB, "
                    "SIGLAESTADO, CODIGOMUNIC, CODIGOATIVFEDERAL"),
            {EncodeDate(2023, mes, 1), estab});
    TnClientDataSet &linhas = Abrir("TnZovDMEstabHistorico");
    // January can't go while June exists. Once June, the latest of its establishment, is deleted,
    // January still can't go, as it is the first. The row of September belongs to establishment 2
    // and doesn't count.
    EXPECT_THROW(linhas.Delete(), EnField);
    linhas.Next();
    linhas.Delete();
    linhas.First();
    EXPECT_THROW(linhas.Delete(), EnField);
    for (const QString uf : {"RS", "SC"}) {
        Preencher({{"SIGLAESTADO", uf}});
        EXPECT_EQ(dm->EdEnabledField("INSCRESTAD"), uf == "RS");
    }
}

TEST_F(Historicos, PartnersLeaveAllOrNoneAndStayMarkedUntilThen)
{
    for (const int socio : {1, 2})
        InsertRegistro("SOCIO", "CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO, TIPOINSCR, INSCRFEDERAL", {1, socio, "Ana", 1, "529.982.247-25"});
    nDMConexao.EsquecerComandos();
    // Partner 1 may leave, but partner 2 has to keep 31/12/2100. The save fails because of partner
    // 2, and partner 1 must not have left either.
    Executar("alter table SOCIO add constraint FICA check (CODIGOSOCIO = 1 or DATAFIMSOCIO = '2100-12-31')");
    const auto baixa = ExigirDMNovo<TnDMPowerParamTab>("TnZovDPBaixarSocio");
    baixa->Executar();
    TnClientDataSet &linhas = baixa->nClientDataSet;
    linhas.ForEach([&] {
        linhas.Edit();
        linhas["DataFimSocio"] = Date();
        linhas.Post();
    });
    EXPECT_THROW(baixa->GravarPeloUsuario(), Exception);
    EXPECT_EQ(Linhas("select distinct DATAFIMSOCIO from SOCIO"), "31/12/2100");
    // The entries are still pending, so once the constraint is gone they can be saved without
    // typing them again.
    EXPECT_TRUE(baixa->TemAlteracao());
    nDMConexao.EsquecerComandos();
    Executar("alter table SOCIO drop constraint FICA");
    baixa->GravarPeloUsuario();
    EXPECT_EQ(Linhas("select DATAFIMSOCIO from SOCIO"), "15/06/2024; 15/06/2024");

    // A second connection changes partner 1 after the rows were loaded. The save here still starts
    // from 15/06/2024, so it is refused and the other's 31/05/2024 stays.
    TnDMConexao colega;
    colega.Conectar(nDMConexao.Config());
    colega.ExecutarSQLDireto("update SOCIO set DATAFIMSOCIO = '2024-05-31' where CODIGOSOCIO = 1");
    linhas.First();
    linhas.Edit();
    linhas["DataFimSocio"] = Date() - 1;
    linhas.Post();
    EXPECT_THROW(baixa->GravarPeloUsuario(), Exception);
    EXPECT_EQ(Linhas("select DATAFIMSOCIO from SOCIO order by CODIGOSOCIO"), "31/05/2024; 15/06/2024");
}

TEST_F(Historicos, ASegmentThatOneClientRefusesIsKeptNowhere)
{
    for (const int cliente : {1, 2}) {
        InsertRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN, CODIGOEMPRESA, TIPOINSCFEDERAL", {cliente, 1, 1});
        InsertRegistro("PESSOAFINCLIENTE", "CODIGOPESSOAFIN", {cliente});
    }
    Executar("insert into SEGMENTOEMPRESACLIENTE (CODIGOSEGMENTO, ORDEMSEGMENTO, DESCRSEGMENTO, CORSEGMENTO) values (9, 9, 'Ouro', 0)");
    nDMConexao.EsquecerComandos();
    // Client 1 satisfies this and client 2 doesn't, so the segment can't be written for both.
    Executar("alter table PESSOAFINCLIENTESEGMENTO add constraint SOUM check (CODIGOPESSOAFIN = 1)");
    nDMConexao.CodigoUsuario = int(Valor("select max(CODIGOUSUARIO) from USUARIO").AsInteger());
    Abrir("TnZovDMEmpresaSegmento");
    EXPECT_NE(Incluir({{"CODIGOEMPRESA", 1}, {"DATAINICIOSEGMENTO", Date()}, {"CODIGOSEGMENTO", 9}}, {"Sim"}), "");
    // Counts can't be negative, so a sum of 0 means both tables are empty: neither the company's
    // row nor one for client 1 remains.
    EXPECT_EQ(PegarQtdRegistro("EMPRESASEGMENTO") + PegarQtdRegistro("PESSOAFINCLIENTESEGMENTO"), 0);
}

TEST_F(Historicos, AProductBelongsToAGroupOfItsCompany)
{
    Selecao().SetParam("CodigoEmpresa", 1);
    Abrir("TnZovDMGrupoProduto");
    // The group gets its code without being given one; further down 1 is accepted, while 7, which
    // doesn't exist, is refused.
    ASSERT_EQ(Incluir({{"DESCRGRUPOPRODUTO", "Tintas"}}), "");
    Abrir("TnZovDMProduto");
    EXPECT_NE(Incluir({{"DESCRPRODUTO", "Verniz"}, {"CODIGOGRUPOPRODUTO", 7}}), "");
    EXPECT_EQ(Gravar({{"CODIGOGRUPOPRODUTO", 1}}), "");
}
