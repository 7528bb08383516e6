/*
 * Checks the import of service invoices from a town's layout into the intermediate XML file, and
 * then the parts around it, from the serializers and the service lookup to the menu and the node
 * binding. The two layout structs assign their rules in the constructor; running a layout applies
 * these rules to each note it finds, and a serializer writes the results. Most tests run on the
 * database fixture. The menu actions and the fixed clock outlive a single call, so scope guards
 * put them back.
 */
#include "nArqRepositorios_U.h"
#include "nArqSFuncoesNfse_U.h"
#include "nBancoDeTeste.h"
#include "nDMPowerParamWizard.h"
#include "nEstadoMenu.h"
#include "nFrmDlgScrollBox.h"
#include "nImportLctoFisTabelaXMLList_U.h"
#include "nNFEMunicNatal.h"
#include "nNfseImportador_U.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include <QScopeGuard>

using namespace nArqSFuncoes_U;
using namespace nNfse_U;
using namespace nXmlConversores_U;
using namespace nXmlRegras_U;
using nXmlUtils_U::TnXmlUtils;
using std::make_shared;

namespace {

const QString Declaracao = R"(<?xml version="1.0" encoding="UTF-8"?>)";

struct TnLayoutXML : TnImportadorNfseConfiguracaoXML {
    template <class T> static TnRegraPtr<T> Em(const char *tag, const InConversor<T> &conversor)
    {
        return make_shared<TnRegraConvXPath<T>>(TnXmlUtils::X({tag}), conversor);
    }
    TnLayoutXML() : TnImportadorNfseConfiguracaoXML("Prefeitura")
    {
        const auto moeda = make_shared<TnConversorValorMoedaPadrao>(".");
        const auto texto = make_shared<TnConversorString>();
        // With XPathNota unset, the children of this list are the notes, except those that
        // EhFilhoValido refuses.
        XPathNotas = TnXmlUtils::X({"Lista"});
        RegraSerie = "U";
        RegraNumero = Em<int64_t>("Numero", make_shared<TnConversorIntegerPadrao>());
        RegraDataEmissao = Em<TDateTime>("Emissao", make_shared<TnConversorDateAbrasf>());
        RegraCancelada = make_shared<TnRegraBooleanExisteTag>("Cancelamento");
        RegraValor = Em<Currency>("Valor", moeda);
        RegraBaseCalculo = Em<Currency>("Base", moeda);
        RegraAliquota = Em<double>("Aliquota", make_shared<TnConversorPercentDecimal>('.'));
        RegraTemIssRetido = Em<bool>("Retido", make_shared<TnConversorBooleanPadrao>(QStringList{"1"}));
        RegraItemListaServico = Em<QString>("Item", texto);
        RegraTomadorCpf = Em<QString>("Cpf", texto);
        RegraTomadorRazaoSocial = Em<QString>("Nome", texto);
    }
    // Total holds a Numero as well and would otherwise be read as a third note.
    bool EhFilhoValido(const IXMLNode &no) override { return no.LocalName() != "Total"; }
    // This has to happen before parsing, as a bare ampersand is not well-formed XML. The blanks in
    // the pattern leave existing entities alone.
    void ArrumarArquivo(QString &texto) override { texto.replace(" & ", " &amp; "); }
};

struct TnLayoutTexto : TnImportadorNfseConfiguracaoTXT {
    TnLayoutTexto() : TnImportadorNfseConfiguracaoTXT("Prefeitura")
    {
        RegraSerie = RegraEspecie = "U";
        // The third argument fixes the line: the number stands in the header, 14 characters from
        // the second on, and goes into each note.
        RegraPrestadorCnpj = make_shared<TnRegraTxtPosString>(2, 14, 0);
        RegraNumero = make_shared<TnRegraTxtCsvPadrao<int64_t>>(";", 0, make_shared<TnConversorIntegerPadrao>());
        RegraValor = make_shared<TnRegraTxtCsvPadrao<Currency>>(";", 1, make_shared<TnConversorValorMoedaPadrao3>("SS"));
    }
    bool EhLinhaNota(const QStringList &linhas, int linha) override
    {
        return linha > 0 && TnImportadorNfseConfiguracaoTXT::EhLinhaNota(linhas, linha);
    }
};

using ServiceNotes = BancoDeTeste;

TEST_F(ServiceNotes, AnXmlLayoutBecomesTheIntermediateFile)
{
    const QString origem = PegarDirTemp() + "origem.xml";
    // The bytes are Windows-1252 and carry no declaration, so the reader has to settle the
    // encoding by itself; the result is UTF-8.
    GravarBytesNoArquivo(CodificarWin1252(R"(<R xmlns="urn:p"><Lista>
        <Nota><Numero>202300000000428</Numero><Emissao>2023-05-17T10:20:30</Emissao><Valor>1234.5</Valor><Base>0</Base>
              <Aliquota>0.025</Aliquota><Retido>2</Retido><Nome>João & Cia</Nome></Nota>
        <Nota><Numero>2</Numero><Cancelamento/></Nota><Total><Numero>2</Numero></Total></Lista></R>)"),
                         origem);
    TnLayoutXML layout;
    const QString arquivo = layout.ExecutarArquivoEGerarXml(origem);
    EXPECT_EQ(arquivo, PegarDirTemp() + "nfsetemp.xml");
    // Only what a rule finds is written: the first note has no Cancelada and the second no
    // amounts, but a Base of 0 is found and stays. The rate 0.025 becomes 2,5 percent, a Retido of
    // 2 is not the accepted 1 and gives 0, and the date loses its time.
    EXPECT_EQ(
        LerBytesDoArquivo(arquivo).toStdString(),
        "\xEF\xBB\xBF" + Declaracao.toStdString()
            + "<notas><nota><Numero>202300000000428</Numero><Serie>U</Serie><DataEmissao>17/05/2023</DataEmissao><Valor>1234,5</Valor>"
              "<BaseCalculo>0</BaseCalculo><Aliquota>2,5</Aliquota><TemIssRetido>0</TemIssRetido>"
              "<TomadorRazaoSocial>João &amp; Cia</TomadorRazaoSocial></nota>"
              "<nota><Numero>2</Numero><Serie>U</Serie><Cancelada>1</Cancelada></nota></notas>");

    EXPECT_EQ(LerArquivo(layout.ExecutarEGerarXml("<R/>")), Declaracao + "<notas/>");
    layout.XPathNota = "g/n";
    // Once XPathNota is set, the Nota inside Lista no longer counts, and the notes of both g
    // elements are taken: two, not three.
    EXPECT_EQ(layout.Executar("<R><Lista><Nota/></Lista><g><n/></g><g><n/></g></R>").size(), 2u);
    EXPECT_EQ(ErroDe([&] { layout.Executar("<R><g><n/></g><g><n><Numero>x</Numero></n></g></R>"); }),
              "2ª nota, campo \"Numero\": \"x\" não é um número inteiro válido.");
    EXPECT_EQ(TnSerializadorNfseList().GerarXML({{.Numero = 1, .Tem_Numero = true, .Tem_DataEmissao = true}}),
              Declaracao + "<notas><nota><Numero>1</Numero></nota></notas>")
        << "no date";
    EXPECT_THROW(layout.Executar("<R>"), EXMLDocError);
}

TEST_F(ServiceNotes, ATextLayoutGivesANoteForEachLineAndNoSeries)
{
    // No Serie or Especie is expected, although the layout sets a rule for both.
    const auto nota = [](const char *numero, const char *valor) {
        return QString("<nota><Numero>%1</Numero><PrestadorCnpj>11222333000181</PrestadorCnpj><Valor>%2</Valor></nota>").arg(numero, valor);
    };
    EXPECT_EQ(LerArquivo(TnLayoutTexto().ExecutarEGerarXml("H11222333000181\r\n7;1050\r\n  \r\n\n\"8\";\"299\"")),
              Declaracao + "<notas>" + nota("7", "10,5") + nota("8", "2,99") + "</notas>");
}

TEST_F(ServiceNotes, ALayoutSaysWhatItHasAndLacks)
{
    TnLayoutXML layout;
    layout.Validar();
    layout.RegraPrestadorNomeMunicipio = layout.RegraTomadorEmail = layout.RegraTomadorCpf;
    for (const char *nome : {" VALOR ", "serie", "tomadorcpf", "regraprestadornomemunicipio"})
        EXPECT_TRUE(layout.TemRegra(nome)) << nome;
    // A rule being set is not enough: basecalculo and tomadoremail have one, yet TemRegra answers
    // false for these names.
    for (const char *nome : {"valoriss", "especie", "basecalculo", "tomadoremail", "prestadornomemunicipio", "regravalor", ""})
        EXPECT_FALSE(layout.TemRegra(nome)) << nome;

    layout.RegraItemListaServico = nullptr;
    layout.RegraValor = nullptr;
    // XPathNota gets the old path and XPathNotas a blank, which counts as missing even though
    // XPathNota is filled.
    layout.XPathNota = std::exchange(layout.XPathNotas, " ");
    EXPECT_EQ(ErroDe([&] { layout.Validar(); }),
              "Ajuste a configuração de importação \"TnLayoutXML\": \r\n\r\n"
              "- É necessário especificar \"RegraDiscriminacao\" ou \"RegraItemListaServico\"\r\n"
              "- É necessário especificar \"RegraValor\"\r\n- É necessário especificar \"XPathNotas\"");
    EXPECT_EQ(TnImportadorNfseConfiguracaoTXT("").GetValidacao().size(), 9);
}

TEST_F(ServiceNotes, TheStandardLayoutHasItsOwnTagsAndOnlyItsOwnCallItsRoot)
{
    const TnNfseList notas{{.Numero = 5,
                            .Serie = "U",
                            .Tem_Serie = true,
                            .ValorIss = 1.23456,
                            .Tem_ValorIss = true,
                            .ValorIssRetido = 2,
                            .Tem_ValorIssRetido = true}};
    // Both ISS amounts use the tag VL_ISS, and 1.23456 is rounded to four decimals. The flagged
    // Serie gets no element in this layout.
    const QString corpo = "<xml><VL_ISS>1,2346</VL_ISS><VL_ISS>2</VL_ISS></xml>", arquivo = PegarDirTemp() + "padrao.xml";
    const TnSerializadorNfseListPadrao padrao;
    // The root depends on the static type of the call: GerarXML called directly writes Notas,
    // while saving, or calling through the interface, writes notas.
    EXPECT_EQ(padrao.GerarXML(notas), Declaracao + "<Notas>" + corpo + "</Notas>");
    padrao.GerarXmlESalvar(notas, arquivo);
    EXPECT_EQ(LerArquivo(arquivo), Declaracao + "<notas>" + corpo + "</notas>");
    EXPECT_EQ(static_cast<const InSerializadorNfse &>(padrao).GerarXML(notas), LerArquivo(arquivo));
}

TEST_F(ServiceNotes, AServiceIsFoundHoweverItsCodeIsWrittenAlsoAfterAFailedRead)
{
    Executar("delete from SERVICOMUNICIPAL");
    // The values are ID, TIPO and CODIGO. Two rows share 01.07, and the one with the lower ID, 2,
    // is expected back. The row with TIPO 1 is not found by its code.
    for (const VariantList &linha : {VariantList{3, 0, "01.07"}, {2, 0, "01.07"}, {1, 1, "01.08"}, {4, 0, "0.00"}})
        Executar("insert into SERVICOMUNICIPAL (ID, TIPO, CODIGO, DESCRICAO) values (?, ?, ?, 'Suporte')", linha);
    nArqRepositorios_U::TnServicoMunicipalRepository servicos;
    nArqRepositorios_U::TnServicoMunicipal servico;
    // A read that fails must not be remembered as done, or the same call after Reconectar would
    // find nothing.
    nDMConexao.Interromper();
    EXPECT_THROW(servicos.TryGet("1.07", servico), Exception);
    nDMConexao.Reconectar();
    EXPECT_TRUE(servicos.TryGet("1.07", servico));
    Executar("delete from SERVICOMUNICIPAL");
    // The table is empty by now, so this answer comes from what the repository kept.
    EXPECT_TRUE(servicos.TryGet("0107", servico));
    for (const char *codigo : {"1.08", "00.00", ""})
        EXPECT_FALSE(servicos.TryGet(codigo, servico)) << codigo;
    // Checked after the three misses, which shows that they leave servico as it was.
    EXPECT_EQ(std::tuple(servico.Codigo, servico.Id, servico.Descricao), std::tuple("01.07", 2, "Suporte"));
}

TEST_F(ServiceNotes, AWizardKeepsItsMessagesUntilItBeginsAgain)
{
    struct TnControle : IWizardControl {
        void RegistrarSalvar(std::function<void()>) override {}
    } um, outro;
    using Lista = TnMensagensImportacaoNfseHandler;
    Lista::Adicionar(um, {"Nota 1", ntMsgAviso, "sem \"valor\""});
    Lista::Adicionar(outro, {"Outra"});
    Lista::Adicionar(um, {"Nota 2"});
    // Messages are kept per wizard, in order of arrival; the one added to outro is not among these
    // two.
    const auto mensagens = Lista::GetMensagens(um);
    ASSERT_EQ(mensagens.size(), 2u);
    EXPECT_EQ(std::tuple(mensagens[0].Tipo, mensagens[0].Mensagem, mensagens[1].Header), std::tuple(1, "sem \"valor\"", "Nota 2"));
    Lista::Inicializar(um);
    EXPECT_TRUE(Lista::GetMensagens(um).empty());
    // This entry in Valores leads to the wizard's messages; an unreadable one throws instead of
    // giving an empty list.
    outro.Valores["idMensagensImportacaoNfse"] = "x";
    EXPECT_THROW(Lista::GetMensagens(outro), EConvertError);
}

TEST_F(ServiceNotes, TheMenuFollowsTheEstablishmentsTown)
{
    CriarEmpresa();
    const auto limpar = qScopeGuard([] { MenuActions().Clear(); });
    // Add must not move earlier actions, since the first reference is still used after the second
    // call.
    const TnAction &estadual = MenuActions().Add({.Name = "actTnArqDPImportarArqNFSSP"}),
                   &municipal = MenuActions().Add({.Name = "actTnCtbDPWizardImportarArqNFEMunic"});
    TnFrmDlgScrollBox dialogo;
    dialogo.AddParam("pEmpresa") = "1";
    dialogo.AddParam("pEstab") = "1";
    const auto menu = [&] {
        ChamarEnabledActionsNFSe(dialogo);
        return std::pair(EstadoMenu().Enabled(estadual) || EstadoMenu().Visible(estadual), EstadoMenu().Caption(municipal).toStdString());
    };
    using Menu = std::pair<bool, std::string>;
    EXPECT_EQ(menu(), Menu(false, "Importar NFSe"));
    Executar("update or insert into ESTADO (SIGLAESTADO, NOMEESTADO) values ('SP', 'São Paulo')");
    Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC, CODIGORAIS) values ('SP', 1, 'São Paulo', 3550308)");
    Executar("update ESTAB set SIGLAESTADO = 'SP'");
    EXPECT_EQ(menu(), Menu(false, "Importar NFSe/NFTS"));
    // The town keeps its name and only the code changes, so the code decides on both the caption
    // and the state's action.
    Executar("update MUNICIPIO set CODIGORAIS = 3509502 where SIGLAESTADO = 'SP'");
    EXPECT_EQ(menu(), Menu(true, "Importar NFSe"));
    dialogo.Param("pEmpresa") = "x";
    EXPECT_FALSE(menu().first);
}

TEST_F(ServiceNotes, TheLatestIssOptionOfThisMonthDecidesOnDetail)
{
    CriarEmpresa();
    // The clock is fixed because the current month decides which options count.
    FixarRelogio(EncodeDate(2024, 2, 10));
    const auto soltar = qScopeGuard([] { FixarRelogio({}); });
    // Rows pile up from call to call, so each expectation also rests on the rows inserted before
    // it.
    const auto opcao = [](const char *data, const char *apura, int detalha) {
        Executar("insert into OPCAOISSQN (CODIGOEMPRESA, CODIGOESTAB, DATAISSQN, APURAISSQN, DETALHARNF) values (1, 1, ?, ?, ?)",
                 {Variant(data).AsDateTime(), apura, detalha});
        return DeveDetalharNF(1, 1);
    };
    EXPECT_FALSE(DeveDetalharNF(1, 1));
    EXPECT_FALSE(opcao("01/01/2023", "1", 0));
    // The 20th lies after the fixed today, the 10th, but an option counts up to the end of the
    // month.
    EXPECT_TRUE(opcao("20/02/2024", "1", 1));
    // Passed over in spite of its later date, as its APURAISSQN is 0; the next row is passed over
    // because it belongs to March.
    EXPECT_TRUE(opcao("29/02/2024", "0", 0));
    EXPECT_TRUE(opcao("01/03/2024", "1", 0));
}

TEST_F(ServiceNotes, ConvertedFilesGoBesideTheirSources)
{
    TnProcesso<TnDMPowerParam> processo;
    // Both sources are filled, so pTipo alone decides: 1 takes the folder of the file, 2 the given
    // folder itself.
    processo.AddParam("pNomeArquivo") = "/notas/maio/a.xml";
    processo.AddParam("pNomePasta") = "/notas/junho";
    processo.AddParam("pTipo") = "1";
    EXPECT_EQ(GetNomePastaNfseConvertidos(processo), "/notas/maio/Convertidos");
    processo.Param("pTipo") = "2";
    EXPECT_EQ(GetNomePastaNfseConvertidos(processo), "/notas/junho/Convertidos");
}

TEST(NoteBinding, ANodeWithEmptyElementsOnlyIsNull)
{
    using namespace nNFEMunicNatal;
    const auto raiz = [](const char *xml) { return TXMLDocument(xml).DocumentElement(); };
    for (const char *xml : {"<a/>", "<a> <b/> <c></c> </a>"})
        EXPECT_TRUE(TnXMLNode(raiz(xml)).IsNull()) << xml;
    // Only one level is looked at: in the last case b counts as content because it has a child,
    // although c is empty.
    for (const char *xml : {"<a>1</a>", "<a><b/><c>1</c></a>", "<a><b><c/></b></a>"})
        EXPECT_FALSE(TnXMLNode(raiz(xml)).IsNull()) << xml;

    const auto nota = TXMLCompNfseType(raiz("<CompNfse><Nfse><InfNfse><Numero>7</Numero></InfNfse></Nfse></CompNfse>")).Nfse().InfNfse();
    EXPECT_EQ(nota.Numero(), "7");
    EXPECT_TRUE(nota.TomadorServico().IsNull());
    // The absent element read as null above; writing to it creates it in the document, so a fresh
    // call finds it.
    nota.TomadorServico().SetRazaoSocial("Ana");
    EXPECT_EQ(nota.TomadorServico().XML(), "<TomadorServico><RazaoSocial>Ana</RazaoSocial></TomadorServico>");
}

TEST(ImportTables, TheListKeepsItsOrderAndRepeats)
{
    using Tabela = nImportLctoFisInterfaces_U::InImportacaoLctoFisTabelaXML;
    const auto a = make_shared<Tabela>(), b = make_shared<Tabela>(), c = make_shared<Tabela>();
    nImportLctoFisTabelaXMLList_U::TnImportLctoFisTabelaXMLList lista;
    for (const auto &tabela : {a, b, a})
        lista.Add(tabela);
    // Removing an absent table does nothing. Removing a drops just its first place, so a, b, a
    // becomes b, a, and SetItem then makes it c, a.
    lista.Remove(c);
    lista.Remove(a);
    lista.SetItem(0, c);
    EXPECT_EQ(lista.GetEnumerator(), std::vector({c, a}));
    EXPECT_THROW(lista.GetItem(lista.Count()), Exception);
}

}
