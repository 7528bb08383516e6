#include "nArqConvHtmlToXmlConversor_U.h"
#include "nArqConvHtmlToXmlTabs_U.h"
#include "nArqUtilImportacaoNFe_U.h"
#include "nBancoDeTeste.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"

using Tabs = nArqConvHtmlToXmlTabs_U::TnArqConvHtmlToXmlTabs;
using NFe = nArqUtilImportacaoNFe_U::TnArqUtilImportacaoNFe;

namespace {

struct TnConversorDeTeste : Tabs {
    void AdicionarCondicoes() override
    {
        AdicionarCondicao("span", "<span", "</span>");
        AdicionarCondicao("label");
    }
    void Inicializar() override { Lidos << "início"; }
    void AoEncontrarChave(const QString &chave, const QString &texto, const QString &) override
    {
        if (chave == "label")
            LabelAtual = PrepararLabel(texto);
        else if (LabelAtual == "DATAEMISSAO")
            Lidos << PegarInfoTags('<' + texto);
        else
            RegistrarLblNaoImplementado("nota", LabelAtual);
    }
    QStringList Lidos;
};

using PageConverters = BancoDeTeste;
TEST_F(PageConverters, LabelsThatNobodyHandlesAreListedForTheMaker)
{
    const QString lista = PegarDirTemp() + "TnConversorDeTeste_LstLabelNaoImplementado.txt";
    for (const bool interno : {false, true}) {
        CriarINIProduto().Gravar("Config", "UsoInterno", interno ? "1" : "0");
        auto conversor = Tabs::Create<TnConversorDeTeste>();
        conversor->JvHTMLParser.AnalyseString("<label>Série</label><span>1</span><span>2</span>\n<LABEL>Data DE Emissão</LABEL>"
                                              "<span class='d'> 17/05/2023</span><label>Modelo</label><span>55</span><span>");
        EXPECT_EQ(conversor->Lidos.join('|'), "início|17/05/2023");
        EXPECT_THROW(conversor->AdicionarCondicao(""), Exception);
        conversor.reset();
        EXPECT_EQ(QFile::exists(lista), interno);
    }
    EXPECT_EQ(LerArquivo(lista), "nota : MODELO\r\nnota : SERIE\r\n");
    CriarINIProduto().Apagar("Config", "UsoInterno");
}

TEST(PageTexts, TownsLabelsAndAmounts)
{
    for (const auto &[texto, nome] : {std::pair("3515103 - Embu-Guaçu - SP", "Embu-Guaçu"),
                                      {"Embu - Guaçu - SP", "Embu-Guaçu"},
                                      {"4202404 - Blumenau - SC", "Blumenau"},
                                      {"Blumenau - SC", "Blumenau"},
                                      {"Não-Me-Toque - RS", "Não-Me-Toque"},
                                      {"1100122 - Ji-Paraná - RO", "Ji-Paraná"},
                                      {"4202404", ""},
                                      {" ", ""}})
        EXPECT_EQ(Tabs::GetNomeMunicipio(texto), nome) << texto;
    EXPECT_EQ(Tabs::LimparPreposicaoLabel("De Valor DA Nota para"), "De Valor Nota para");
    EXPECT_EQ(Tabs::PegarInfoTags(" <b> CFOP</b> ") + Tabs::PegarInfoTags(" a > <b> "), "CFOP</b>a > <b>");
    EXPECT_EQ(Tabs::ValorToCurrency("1.234,56"), 1234.56);
    EXPECT_EQ(Tabs::ValorToFloat("5,00 %"), 5);
    EXPECT_EQ(Tabs::ValorToFloat(""), 0);
    EXPECT_EQ(nArqConvHtmlToXmlConversor_U::TJvStrToHtml::HtmlToText("<b>S&atilde;o&nbsp;Jos&#233; &amp;lt; & &nada;").toStdString(),
              "<b>São\u00A0José &lt; & &nada;");
}

TEST(NFeHelpers, TheFirstStatusDecidesAndARejectionIsNoVoidedNumber)
{
    for (const auto &[status, situacao] :
         {std::pair(100, 0), {101, 2}, {102, 5}, {110, 4}, {151, 2}, {155, 2}, {302, 4}, {229, 0}, {230, 0}, {238, 0}}) {
        const QString xml = QString("<a><cStat>x</cStat><CSTAT>%1</CSTAT><cStat>101</cStat></a>").arg(status);
        EXPECT_EQ(NFe::CarregarCodigoNFEStatus(xml), status);
        EXPECT_EQ(NFe::PegarCodigoSituacao(xml), situacao) << status;
    }
    EXPECT_EQ(NFe::CarregarCodigoNFEStatus("<cStat/>"), 0);
}

TEST(NFeHelpers, KeysAndValues)
{
    EXPECT_EQ(NFe::GetEstadoDaChave(" 4221 0311"), 42);
    EXPECT_EQ(NFe::CarregarDataCancelamento("42210311222333"), EncodeDate(2021, 3, 1));
    EXPECT_FALSE(NFe::CarregarDataCancelamento("42211311222333") || NFe::CarregarDataCancelamento(""));
    EXPECT_EQ(NFe::MontarValor("1234.565"), 1234.57);
    EXPECT_EQ(NFe::ToValue("1.234,56"), 0);
    EXPECT_EQ(NFe::CalcularIsentaOutra(100.004, 50), 50);
    EXPECT_EQ(NFe::CalcularIsentaOutra(100, 150), 0);
    EXPECT_EQ(NFe::TirarZerosEsq("001000") + NFe::TirarZerosEsq("0"), "1000");
}

}
