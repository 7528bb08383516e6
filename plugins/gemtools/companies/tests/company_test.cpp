/*
 * Tests the company form, its general configuration and the small registries around it. The
 * fixture adds a second company, accountants and partners, and several cases work on company 2, so
 * that values taken from company 1 by mistake show up. A refused row stays open, so the next
 * Gravar can correct a single field of it.
 */
#include "../../../gemdesk/tests/nEscritorioContabil.h"
#include "nDireitoUsuario.h"
#include "nUsuarioLimitado.h"
#include "nZovSMensagens.h"

namespace {

class Empresa : public EscritorioContabil {
protected:
    void SetUp() override
    {
        EscritorioContabil::SetUp();
        CriarEmpresa(2);
        for (const int codigo : {1, 2}) {
            // Accountant 1 gets TIPOINSCR 1 and accountant 2 gets 2, which the configuration
            // refuses for the federal filing. Partner 5 belongs to company 1, partner 6 to company
            // 2.
            Executar("insert into CONTADOR (CODIGOCONT, TIPOINSCR) values (?, ?)", {codigo, codigo});
            Executar("insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO) values (?, ?)", {codigo, 4 + codigo});
        }
        Executar("insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO) values (2, 7)");
    }
};

}

TEST_F(Empresa, TheFormOpensOnTheChosenCompanyWithItsOwnRows)
{
    Abrir("TnZovDMEmpresa");
    EXPECT_EQ(Texto("CODIGOEMPRESA"), "1");
    // The selection, not the order of rows, decides which company opens.
    Selecao().SetParam("CodigoEmpresa", 2);
    Abrir("TnZovDMEmpresa");
    const TnClientDataSet &estabs = dm->Form()->Detalhes.at(0).Modulo->nClientDataSet;
    EXPECT_EQ(estabs.RecordCount(), 1);
    EXPECT_EQ(estabs["CODIGOEMPRESA"].AsInteger(), 2);
}

TEST_F(Empresa, WhoAnswersForItIsKeptWithTheConfiguration)
{
    const auto historico = [] { return Linhas("select CODIGOSOCIO, DATAHISTORICO from ESTABHISTORICOSOC order by 2"); };
    Abrir("TnZovDMCfgEmpresaZov");
    EXPECT_TRUE(Incluir({{"CODIGOEMPRESA", 2}, {"CONTADORRESPCNPJ", 2}, {"CONTADORRESPPREENCHFEDERAL", 2}, {"SOCIORESPCNPJ", 6}})
                    .startsWith("CONTADORRESPPREENCHFEDERAL: Informe um contador pessoa física"));
    // The refused row is still open, so one field is enough. The partner was empty before, which
    // counts as a change and asks for the date.
    EXPECT_EQ(Gravar({{"CONTADORRESPPREENCHFEDERAL", 1}}, {"pData=01/03/2024"}), "");
    // Giving no date saves partner 7 but writes no history, as the single row checked below shows.
    EXPECT_EQ(Gravar({{"SOCIORESPCNPJ", 7}}, {"Cancelar"}), "");
    EXPECT_EQ(Gravar({{"SOCIORESPCNPJ", 6}}, {"pData=01/03/2024"}), "") << "back to who answered since that day";
    EXPECT_EQ(historico(), "6,01/03/2024");
    // A partner who answered later would go on standing in the history.
    EXPECT_EQ(Gravar({{"SOCIORESPCNPJ", 7}}, {"pData=01/02/2024", "Informar Data", "pData=01/04/2024"}), "");
    // The first date, 01/02/2024, lies before the entry of 01/03/2024, so another one was asked
    // for and only 01/04/2024 is in the history.
    EXPECT_EQ(historico(), "6,01/03/2024; 7,01/04/2024");
    EXPECT_EQ(Gravar({{"SOCIORESPCNPJ", 6}}, {"pData=01/04/2024"}), "");
    EXPECT_EQ(historico(), "6,01/03/2024; 6,01/04/2024") << "two would sign for that day";

    EXPECT_EQ(Gravar({{"TIPOENQUAD", 4}}), "");
    // There is no CFGEMPRESAFPAOPCAO row yet, so nothing contradicts type 4; the PORTEEMP of '2'
    // inserted next does.
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    Executar("insert into CFGEMPRESAFPAOPCAO (CODIGOEMPRESA, PORTEEMP) values (2, '2')");
    EXPECT_EQ(Gravar({{"USAGRUPESSOAPADRAO", "0"}, {"USAPESSOACONTACTBAUTO", "0"}}), "");
    EXPECT_TRUE(respostas.Perguntas.value(0).contains("Micro Empreendedor"));
    EXPECT_EQ(Texto("USAPESSOACONTACTBAUTO"), "0");
    EXPECT_EQ(Gravar({{"USAGRUPESSOAPADRAO", "1"}}), "");
    EXPECT_EQ(Texto("USAPESSOACONTACTBAUTO"), "1");

    EXPECT_TRUE(dm->EdEnabledField("MASCGRUPOPRODUTO"));
    Executar("insert into GRUPOPRODUTO (CODIGOEMPRESA, CODIGOGRUPOPRODUTO) values (2, 1)");
    // The answer about groups is cached per company, so the new group shows only after a refresh.
    dm->Refresh();
    EXPECT_FALSE(dm->EdEnabledField("MASCGRUPOPRODUTO"));
}

TEST_F(Empresa, AnImportedConfigurationGetsTheFirstAccountantAndPartner)
{
    Abrir("TnZovDMCfgEmpresaZov", false);
    EXPECT_TRUE(Incluir({{"CODIGOEMPRESA", 2}}).startsWith("CONTADORRESPCNPJ"));
    // The same open row is saved again, now as an import: accountant 1 is the smallest of all,
    // partner 6 the smallest of company 2.
    dm->SetImportacao(true);
    EXPECT_EQ(Gravar(), "");
    EXPECT_EQ(Linhas("select CONTADORRESPCNPJ, CONTADORRESPPREENCHFEDERAL, SOCIORESPCNPJ from CFGEMPRESAGEM"), "1,1,6");
}

TEST_F(Empresa, CodesOfTheSmallRegistriesHaveTheirForm)
{
    Executar("update ESTADO set MASCATIVESTAD = '99-99' where SIGLAESTADO = 'SC'");
    Executar("update MUNICIPIO set MASCATIVMUNIC = '9.99'");
    const struct {
        const char *Classe, *Codigo, *Errado, *Certo;
        Valores Outros;
    } casos[] = {
        {"TnZovDMNaturJuridica", "CODIGONATURJURID", "213", "2135", {{"DESCRNATURJURID", "a"}}},
        {"TnZovDMAtivFederal", "CODIGOATIVFEDERAL", "0111-3/0", "0111-3/01", {{"DESCRATIVFEDERAL", "a"}}},
        {"TnZovDMAtivFederal", "CODIGOATIVFEDERAL", "0111", "0111-3", {{"DESCRATIVFEDERAL", "a"}}},
        {"TnZovDMAtivEstadual", "CODIGOATIVESTAD", "12-3", "12-34", {{"SIGLAESTADO", "SC"}, {"DESCRATIVESTAD", "a"}}},
        {"TnZovDMAtivMunic", "CODIGOATIVMUNIC", "1.070", "1.07", {{"SIGLAESTADO", "SC"}, {"CODIGOMUNIC", 1}, {"DESCRATIVMUNIC", "a"}}},
        {"TnZovDMTestemunha", "CPFTESTEMUNHA", "529.982.247-24", "529.982.247-25", {{"NOMETESTEMUNHA", "Ana"}}},
    };
    for (const auto &caso : casos) {
        Abrir(caso.Classe).Append();
        Preencher(caso.Outros);
        // Gravar gives "FIELD: message"; the part before the colon must name the code field. The
        // row stays open for the correct code.
        EXPECT_EQ(Gravar({{caso.Codigo, caso.Errado}}).section(u':', 0, 0), caso.Codigo);
        EXPECT_EQ(Gravar({{caso.Codigo, caso.Certo}}), "") << caso.Classe;
    }
}

TEST_F(Empresa, AccountsThatWillNotBeUsedAreToldOnce)
{
    Executar("insert into CFGEMPRESAGEM (CODIGOEMPRESA) values (1)");
    for (const int pessoa : {1, 2})
        Executar("insert into PESSOA (CODIGOPESSOA, NOMEPESSOA) values (?, 'Ana')", {pessoa});
    for (const int empresa : {1, 2}) {
        Selecao().SetParam("CodigoEmpresa", empresa);
        Abrir("TnZovDMPessoaContaCtb");
        for (const int pessoa : {1, 2}) {
            EXPECT_EQ(Incluir({{"CODIGOPESSOA", pessoa}}), "");
            // The comparison counts as 1 for the first person of company 1 and as 0 otherwise;
            // company 2 has no configuration row.
            EXPECT_EQ(respostas.Perguntas.size(), empresa == 1 && pessoa == 1);
        }
    }
}

TEST_F(Empresa, SegmentsAreLeftOutForWhoMayNotSeeThem)
{
    const auto comSegmentos = [&] {
        Abrir("TnZovDMEmpresa");
        return std::ranges::any_of(dm->Form()->Detalhes, [](const TnDetalhe &pagina) { return pagina.Caption.contains("Segmentação"); });
    };
    EXPECT_TRUE(comSegmentos());
    EntrarSemDireitos({"VisualizarSegmentacaoCliente"});
    EXPECT_FALSE(comSegmentos());
    EXPECT_THROW(Abrir("TnZovDCEmpresaSegmento"), Exception);
    // Both are shared beyond this test, so the user and the rights are put back.
    nDMConexao.CodigoUsuario = 0;
    DireitoUsuario().Atualizar();
}
