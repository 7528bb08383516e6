#include "../../../gemdesk/tests/nEscritorioContabil.h"
#include "nDMPowerParamGrid.h"
#include "nUtilArquivo.h"
#include "../../privacy/nZovLGPD.h"
#include "nImpressao.h"

using DadosPessoais = EscritorioContabil;

TEST_F(DadosPessoais, OnlyAnUnblockedPersonOfTheChosenCompanyIsAnonymised)
{
    CriarEmpresa(2);
    Executar(
        "insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO, INSCRFEDERAL, EMAIL) select CODIGOEMPRESA, 1, '529.982.247-25', 'a@b' from EMPRESA");
    TnRelatoriosMostrados relatorios;
    const auto consulta = ExigirDMNovo<TnDMPowerParamTab>("TnZovDPConsultaLGPD");
    consulta->CriarForm();
    consulta->Param("pCodigoEmpresa") = 1;
    consulta->Param("pCPF") = "529.982.247-25";
    consulta->Executar();
    const auto agir = [&](const char *acao, std::initializer_list<QString> ditas) {
        respostas.Fila = ditas;
        consulta->Form()->FindAction(acao)->OnExecute();
    };
    agir("nActBloquearDesbloquear", {"Sim"});
    EXPECT_THROW(agir("nActAnonimizarRegistro", {}), Exception);
    agir("nActBloquearDesbloquear", {});
    agir("nActRevogarConsentimento", {"Anonimização de Dados", "Sim"});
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

    respostas.Fila = {"Exclusão de Dados", "Sim", "Sim"};
    consulta->Form()->FindAction("nActRevogarConsentimento")->Execute();
    EXPECT_EQ(Linhas("select NOMEPESSOA, EMAIL from PESSOA"), "Ana,");
}

TEST_F(DadosPessoais, WebClientsGetAnswersAndTheReportTellsTheLastOne)
{
    Executar("insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, INSCRFEDERAL) values (1, 'Ana', '529.982.247-25')");
    Programa().Cloud = true;
    const auto consulta = ExigirDMNovo("TnZovDPConsultaLGPD");
    auto &web = dynamic_cast<IConsultaLGPD &>(*consulta);
    EXPECT_TRUE(web.BuscarSituacaoBloqueioCloud("{}").contains("Erro"));
    for (const char *situacao : {"0", "1"})
        EXPECT_EQ(web.BloquearDesbloquearCloud("{\"pCodigoEmpresa\": 1, \"pCPF\": \"529.982.247-25\"}")["Situacao"].toString(), situacao);
    const auto linhas = ExigirDMNovo<TnDMPowerParamGrid>("TnZovRRLGPD");
    for (const auto &[nome, valor] : Valores{{"pCodigoEmpresa", 1}, {"pCPF", "529.982.247-25"}, {"pTipo", 3}, {"pData", Date()}})
        linhas->Param(nome) = valor;
    linhas->Executar();
    EXPECT_EQ(linhas->nClientDataSet["Titulo"].AsString(), "Desbloqueio de dados");
}
