/*
 * Drives the lookups that work through web pages of the federal revenue, without a browser. A
 * recorder takes the place of the page view, and the tests fire the navigator's events by hand: a
 * page loaded, text received, a file downloaded. Each test opens a process with its parameters,
 * checks the address it asks for and the scripts it runs, then hands it text or a file and reads
 * the outcome from parameters, dialogs and the closing of the form. The hosts come from settings
 * written during the setup.
 */
#include "nCadastrosDeTeste.h"
#include "nClasses.h"
#include "nDMPowerParamWebChrome.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFormulario.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include <gmock/gmock.h>

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

/// Keeps what a process asks of its page.
struct TnVisaoDeTeste : TnNavegador::TnVisao {
    // Nothing is loaded, so no load event follows by itself; the tests call AoCarregar when they
    // want one.
    void Abrir(const QString &endereco) override { Pedidos << endereco; }
    void Mostrar(const QString &) override {}
    void ChamaJavaScript(const QString &script) override { Scripts << script; }
    void Imprimir() override {}
    void SetFocus() override {}
    QStringList Pedidos, Scripts;
};

// Holds one process at a time, together with the view it writes to. The view outlives the process
// in each test because TearDown resets the process first.
struct Receita : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        for (const char *pacote : {"realtydict", "gemdesk"})
            AbrirPacote(pacote);
        for (const char *host : {"ReceitaCPF", "ReceitaCNPJ", "CAEPF"})
            CriarINIProduto().Gravar("Enderecos", host, "http://receita.example");
        CriarINIProduto().Gravar("Enderecos", "Recaptcha", "https://captcha.example");
        // The product decides which parameters are filled; the test of the enterprise product sets
        // 0 instead.
        Programa().Produto = 2;
    }
    void TearDown() override
    {
        // The process goes before the packages are closed, since its class comes from one of them.
        // They close in the reverse of the order in which they were opened.
        processo.reset();
        for (const char *pacote : {"gemdesk", "realtydict"})
            FecharPacote(pacote);
        Programa() = {};
        BancoDeTeste::TearDown();
    }
    // Can be called again within a test: the process is replaced and the view emptied, but a true
    // in fechado stays.
    void Abrir(const char *classe, std::initializer_list<std::pair<const char *, Variant>> params)
    {
        processo = ExigirDMNovo<TnDMPowerParamWebChrome>(classe);
        processo->CriarForm().AoFechar = [this] { fechado = true; };
        processo->Navegador.SetVisao(&visao);
        for (const auto &[param, valor] : params)
            processo->Param(param) = valor;
        // Emptied just before the run, so that the requests are those of this run even when it
        // raises. The assignment keeps the object the navigator points to.
        visao = {};
        processo->Executar();
    }
    /// What the process runs in a page.
    std::string Scripts(const char *endereco)
    {
        // Only the scripts of this load are returned; an empty string means that the page was left
        // alone.
        visao.Scripts.clear();
        processo->Navegador.AoCarregar(endereco);
        return visao.Scripts.join(u'\n').toStdString();
    }
    QString Param(const char *nome) const { return processo->Param(nome).AsString(); }

    TnRespostas dialogos;
    TnDMPtr<TnDMPowerParamWebChrome> processo;
    TnVisaoDeTeste visao;
    bool fechado = false;
};

// A label stands on one line and its value on the next. The district is missing, the trade name is
// masked by asterisks and the last label has no value after it, so the reader meets each of these
// cases.
const char *const ComprovanteCNPJ = R"(
REPÚBLICA FEDERATIVA DO BRASIL
NÚMERO DE INSCRIÇÃO
11.222.333/0001-81
NOME EMPRESARIAL
CASA & CIA LTDA
TÍTULO DO ESTABELECIMENTO (NOME DE FANTASIA)
********
CÓDIGO E DESCRIÇÃO DA ATIVIDADE ECONÔMICA PRINCIPAL
68.21-8-01 - Corretagem na compra e venda de até 2 imóveis
CÓDIGO E DESCRIÇÃO DA NATUREZA JURÍDICA
206-2 - Sociedade Empresária Limitada
LOGRADOURO
AV SETE DE SETEMBRO
NÚMERO
50
CEP
89.010-000
MUNICÍPIO
BLUMENAU
UF
SC
SITUAÇÃO CADASTRAL
ATIVA
DATA DA SITUAÇÃO CADASTRAL)";

}

TEST_F(Receita, ACompanysProofIsSpreadOverTheParameters)
{
    CriarMunicipio(10, "Blumenau", "SC", 1);
    Executar("insert into ATIVFEDERAL (CODIGOATIVFEDERAL) values ('6821-8/01')");
    Executar("insert into NATJURIDICA values (2062, 'Limitada')");
    Abrir("TnZovDPPegarDadosRFB", {{"pTIPOINSCRICAO", 2}, {"pINSCRICAOFEDERAL", "11.222.333/0001-81"}});
    // The signs of the number are dropped for the address: 11.222.333/0001-81 is sent as
    // 11222333000181.
    EXPECT_THAT(visao.Pedidos, ElementsAre("http://receita.example/Servicos/cnpjreva/Cnpjreva_Solicitacao.asp?cnpj=11222333000181"));

    // Its form has the number already, unless the person comes back to it.
    EXPECT_THAT(Scripts("http://receita.example/servicos/cnpjreva/cnpjreva_solicitacao.asp?cnpj=11222333000181"), "");
    // Without the number in its address the form is filled by script. These addresses also differ
    // in scheme and in upper and lower case, which must not matter.
    EXPECT_THAT(Scripts("https://receita.example/Servicos/cnpjreva/Cnpjreva_Solicitacao.asp"), HasSubstr("\"11222333000181\""));
    EXPECT_THAT(Scripts("http://receita.example/Servicos/cnpjreva/Cnpjreva_Comprovante.asp"), HasSubstr("innerText"));
    // The pages so far were all recognised, so the message below comes from the unknown one.
    EXPECT_TRUE(dialogos.Perguntas.isEmpty());
    Scripts("http://outro.example/");
    EXPECT_EQ(dialogos.Perguntas, QStringList{"Página desconhecida, reporte ao suporte:\r\n\r\nhttp://outro.example/"});

    processo->FecharAoReceber = true;
    // An error reported by a script is not the awaited text: even with FecharAoReceber the form
    // stays open.
    processo->Navegador.AoNotificar("ERRO|is null");
    EXPECT_FALSE(fechado);
    processo->Navegador.AoNotificar(ComprovanteCNPJ);
    EXPECT_TRUE(fechado);
    // The codes change their form on the way: 68.21-8-01 becomes 6821-8/01 and 206-2 becomes 2062.
    // The street is split into "AV" and the rest, and the missing district gives an empty value.
    for (const auto &[param, valor] : std::map<const char *, const char *>{{"pRAZAOSOCIALCLIENTE", "CASA & CIA LTDA"},
                                                                           {"pNOMEFANTASIA", "********"},
                                                                           {"pATIVIDADEECONOMICA", "6821-8/01"},
                                                                           {"pCODIGONATURJURID", "2062"},
                                                                           {"pLOGRAD", "AV"},
                                                                           {"pENDERECO", "SETE DE SETEMBRO"},
                                                                           {"pNUMENDER", "50"},
                                                                           {"pCODIGOMUNIC", "10"},
                                                                           {"pSITUACAO", "ATIVA"},
                                                                           {"pBAIRRO", ""}})
        EXPECT_EQ(Param(param), valor) << param;
}

TEST_F(Receita, TheEnterpriseProductTellsACompanyThatIsNotActive)
{
    Programa().Produto = 0;
    CriarMunicipio(10, "Blumenau", "SC", 1);
    Abrir("TnZovDPPegarDadosRFB", {{"pTIPOINSCRICAO", 2}, {"pINSCRICAOFEDERAL", "11222333000181"}});
    // The swap also touches the "ATIVA" inside "FEDERATIVA", in a heading that none of the checks
    // below looks at.
    processo->Navegador.AoNotificar(QString(ComprovanteCNPJ).replace("ATIVA", "BAIXADA"));
    // Product 0 gets the activity in another parameter than product 2, and for the same
    // municipality it gets 1 where the other got 10.
    EXPECT_EQ(Param("pCODIGOATIVFEDERAL"), "6821-8/01");
    EXPECT_EQ(Param("pCODIGOMUNIC"), "1");
    EXPECT_EQ(Param("pSITUACAOINCONSISTENTE"), "1");
    EXPECT_THAT(dialogos.Perguntas, ElementsAre("Situação = BAIXADA"));
}

TEST_F(Receita, APersonsNameIsReadAfterTheCaptcha)
{
    // The number is given as bare digits and must appear in the form with its signs.
    Abrir("TnZovDPPegarDadosRFB", {{"pTIPOINSCRICAO", 1}, {"pINSCRICAOFEDERAL", "52998224725"}, {"pDATANASC", "01/02/1980"}});
    EXPECT_THAT(visao.Pedidos, ElementsAre("http://receita.example/Servicos/CPF/ConsultaSituacao/ConsultaPublica.asp"));
    // The form is filled after either load, its own page or the captcha's.
    for (const char *pagina :
         {"http://receita.example/Servicos/CPF/ConsultaSituacao/ConsultaPublica.asp", "https://captcha.example/recaptcha/api2"})
        EXPECT_THAT(Scripts(pagina),
                    AllOf(HasSubstr("\"txtCPF\").value = \"529.982.247-25\""), HasSubstr("\"txtDataNascimento\").value = \"01/02/1980\"")));
    EXPECT_THAT(Scripts("http://receita.example/servicos/cpf/consultasituacao/consultapublicaexibir.asp?x=1"), HasSubstr("innerText"));
    // Here label and value share a line, parted by a colon, unlike in the proof of a company. The
    // spaces around the name must go.
    processo->Navegador.AoNotificar(
        "No do CPF: 529.982.247-25\r\n  Nome: ANA DA SILVA \r\nData de Nascimento: 01/02/1980\r\nSituação Cadastral: REGULAR");
    EXPECT_EQ(Param("pRAZAOSOCIALCLIENTE"), "ANA DA SILVA");
    EXPECT_EQ(Param("pSITUACAO"), "REGULAR");
}

TEST_F(Receita, NothingIsAskedAboutAWrongNumber)
{
    Abrir("TnZovDPPegarDadosRFB", {{"pTIPOINSCRICAO", 2}, {"pINSCRICAOFEDERAL", "12.ABC.345/01DE-35"}});
    EXPECT_TRUE(visao.Pedidos.value(0).endsWith("?cnpj=12ABC34501DE35")) << "newer ones have letters";
    // In turn: a type that is neither of the two known ones, a CPF whose last check digit is 4
    // instead of 5, and a CPF of eleven digits passed as a CNPJ.
    for (const auto &[tipo, numero] :
         std::vector<std::pair<int, const char *>>{{3, "52998224725"}, {1, "52998224724"}, {2, "52998224725"}}) {
        EXPECT_THROW(Abrir("TnZovDPPegarDadosRFB", {{"pTIPOINSCRICAO", tipo}, {"pINSCRICAOFEDERAL", numero}}), EnParam);
        // The number is refused before any page is asked for.
        EXPECT_TRUE(visao.Pedidos.isEmpty());
    }
}

TEST_F(Receita, AProofOfRegistrationIsOpenedWhenItIsADocument)
{
    Abrir("TnZovDPConferirCAEPF", {{"pCAEPF", "12345678901234"}, {"pDATANASC", "01/02/1980"}});
    const char *pagina = "http://receita.example/caepf-main/#/rfb/situacaoCadastral";
    EXPECT_THAT(visao.Pedidos, ElementsAre(pagina));
    // The first two loads of the same address fill the form; from the third on it is left as it
    // is.
    for (int vez = 0; vez < 2; ++vez)
        EXPECT_THAT(Scripts(pagina), AllOf(HasSubstr("123.456.789/012-34"), HasSubstr("placeholder = \"01/02/1980\"")));
    EXPECT_THAT(Scripts(pagina), Not(HasSubstr("txtCAEPF"))) << "what the person typed stays";

    // Only the last part of the suggested name is used, so "../" doesn't lead out of the temporary
    // directory.
    const QString arquivo = processo->Navegador.AntesBaixar("../comprovante.pdf");
    EXPECT_EQ(arquivo, PegarDirTemp() + "comprovante.pdf");
    // The content decides, not the ending: this file is named .pdf but doesn't begin like one, so
    // it is refused without a dialog.
    GravarArquivo("#!/bin/sh", arquivo);
    EXPECT_THROW(processo->Navegador.AoBaixar(arquivo), Exception);
    EXPECT_TRUE(dialogos.Perguntas.isEmpty());
    GravarArquivo("%PDF-1.4", arquivo);
    processo->Navegador.AoBaixar(arquivo);
    // The file written again with a PDF's beginning is passed on by its full name, and then the
    // form closes.
    EXPECT_THAT(dialogos.Perguntas, ElementsAre(arquivo));
    EXPECT_TRUE(fechado);
}
