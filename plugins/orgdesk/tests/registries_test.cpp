/*
 * Drives the plug-in's windows and modules as a user would and compares what reaches the database
 * or the grid. Each test runs in the organiser set up by the fixture; rows a test needs beforehand
 * are inserted by SQL, and the rest goes through the module under test.
 */
#include "nNoOrganizador.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"

using Organiser = NoOrganizador;

TEST_F(Organiser, ANewFormTypeIsNumberedAndCostsNothing)
{
    {
        const auto form = Mostrar<TnFrmVisual>(ExigirDM("TnOrgDMTipoFormulario"));
        auto &tipos = *CriarDM<TnDMClientDataSet>("TnOrgDMTipoFormulario");
        tipos.nClientDataSet.Append();
        tipos.Campo("DESCRTIPOFORM") = "Timbrado";
        tipos.nClientDataSet.Post();
    }
    auto &consulta = *CriarDM<TnDMClientDataSet>("TnOrgDCTipoFormulario");
    // Only the description was typed: code 3 and the cost of 0,0000 have to come from the module
    // or the database.
    ASSERT_TRUE(consulta.BuscarRegistro({3}));
    EXPECT_EQ(consulta.Campo("VALORCUSTO").Text(), "0,0000");
}

TEST_F(Organiser, TheRealEstateProductHasNoDepartmentsAndNoFormTypes)
{
    for (const int produto : {0, 2}) {
        // The package is closed and opened again around the change of product. Contacts must be
        // there both times; the department field, the form types and the general query only with
        // product 0.
        FecharPacote("orgdesk");
        Programa().Produto = produto;
        AbrirPacote("orgdesk");
        EXPECT_EQ(CriarDM<TnDMClientDataSet>("TnOrgDCAtividade")->nClientDataSet.FindField("CODIGODPTOESCRIT") != nullptr, produto == 0);
        TnActionList acoes;
        CriarActions(acoes, {}, {produto == 0 ? npmnOrg : npmnMob});
        EXPECT_TRUE(acoes.Procurar("actTnOrgDCContato"));
        for (const char *acao : {"actTnOrgDCTipoFormulario", "actTnOrgDPConsultaGeral"})
            EXPECT_EQ(acoes.Procurar(acao) != nullptr, produto == 0) << acao;
    }
}

TEST_F(Organiser, WhatIsCountedIsSetUpInAWindow)
{
    const auto form = Mostrar<TnFrmVisual>(ExigirDM("TnOrgDMCfgApontModulo"));
    auto &contagens = *CriarDM<TnDMClientDataSet>("TnOrgDMCfgApontModulo");
    contagens.nClientDataSet.Append();
    contagens.Campo("MODULOSUBDIVISAO") = "1;120";
    contagens.nClientDataSet.Post();
    auto &datas = *contagens.GetDetalhes(0);
    datas.nClientDataSet.Append();
    datas.Campo("CODIGOMODULO") = 14;
    datas.Campo("AVALIARDATA") = 2;
    datas.nClientDataSet.Post();
    // The test gives the detail row no key. The natural join pairs the rows by their shared
    // columns, so the expected line also depends on the detail carrying its master's key.
    EXPECT_EQ(
        Linhas("select CODIGOCFGAPONT, MODULOSUBDIVISAO, CODIGOMODULO, AVALIARDATA from CFGAPONTMODULO natural join CFGAPONTMODULODATA"),
        "1|1;120|14|2");
}

TEST_F(Organiser, AContactKeepsWhatWasTalkedAbout)
{
    Executar("insert into CONTATOTIPO (CODIGOTIPOCONTATO, DESCRTIPOCONTATO) values (1, 'Cobrança')");
    const auto form = Mostrar<TnFrmVisual>(ExigirDM("TnOrgDMContato"));
    auto &contatos = *CriarDM<TnDMClientDataSet>("TnOrgDMContato");
    contatos.nClientDataSet.Append();
    contatos.Campo("NOMECONTATO") = "Rui";
    contatos.nClientDataSet.Post();
    // Detail 0 is the history, because DepoisConfigurar creates it before the phones when the
    // organiser is active.
    auto &historico = *contatos.GetDetalhes(0);
    historico.nClientDataSet.Append();
    historico.Campo("CODIGOTIPOCONTATO") = 1;
    historico.Campo("DETALHCONTATO") = "Paga na sexta";
    historico.nClientDataSet.Post();
    // User and time were not typed; they come from the history's new-record handler. Subtracting
    // current_date gives 0 on whatever day the test runs.
    EXPECT_EQ(Linhas("select NOMECONTATO, CODIGOUSUARIO, DETALHCONTATO, cast(DATAHORACONTATO as date) - current_date from CONTATO "
                     "natural join CONTATOHISTORICO"),
              "Rui|0|Paga na sexta|0");
}

TEST_F(Organiser, TheCountsChangeTheirColumnsInTheOpenWindow)
{
    Executar("insert into CFGAPONTMODULO (CODIGOCFGAPONT, MODULOSUBDIVISAO) values (1, '120')");
    Executar(
        "insert into PROTOCOLO (CODIGOPROTOCOLO, CODIGOEMPRESA, CODIGOESTAB, CODIGOUSUARIO, ORIGEMDADO, DATALCTOPRO) values (1, 1, 1, 0, 2, '2024-01-05')");
    auto &contagem = *CriarDM<TnDMPowerParamGrid>("TnOrgDPCalculoApontamentoModulo");
    contagem.NaoGravarIniParams = true;
    const auto form = Mostrar<TnFrmVisual>(contagem);
    // The period typed here has to include 05/01/2024, the date of the protocol inserted above.
    for (const char *texto : {"01/01/2024", "31/01/2024", "1"})
        Digitar(texto);
    // The order 2, 0, 1 changes the columns twice under the same open window: nine fields first,
    // eleven at the end. With 0 both sides compared are empty, so that round only exercises the
    // run and the repaint.
    for (const auto &[quebra, linha] : {std::pair{2, "0|ADMINISTRADOR|120|Protocolo - Protocolo|1|0|0|0|"},
                                        {0, ""},
                                        {1, "1|0|ADMINISTRADOR|120|Protocolo - Protocolo|1|0|0|1|0|"}}) {
        contagem.Param("pQuebra") = quebra;
        Tecla(Qt::Key_F9);
        form->repaint();
        EXPECT_EQ(quebra ? Linhas(contagem.nClientDataSet) : "", linha);
    }
}
