/*
 * Runs the portal's scripts and the HTML helpers in a browser, against pages that a local server
 * hands out. A test loads its markup with Abrir, runs a script, and checks either the first
 * notification that comes back (Resposta) or what the page's own handlers noted (Ditos). The
 * fixture's callbacks fill aberta and ouvido while qWaitFor turns the event loop, so main has to
 * create the application before the tests run.
 */
#include "nFpaConstJSImpPortaleSocialEventos_U.h"
#include "nFpaUtilWeb_U.h"
#include "nPrograma.h"
#include "nProjeto.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include "nVisaoNavegador.h"
#include <QTemporaryDir>
#include <QTest>
#include <QWidget>
#include <gtest/gtest.h>

using namespace nFpaUtilWeb_U;
using JS = nFpaConstJSImpPortaleSocialEventos_U::TnFpaConstJSImpPortaleSocialEventos;

namespace {

class Pages : public ::testing::Test {
protected:
    Pages()
    {
        // With the portal's address pointing at the local server, scripts that open a portal page
        // themselves, as the autocomplete lookup does, stay on this machine.
        CriarINIProduto().Gravar("Enderecos", "PortalESocial", servidor.Endereco());
        pagina.AoCarregar = [this](const QString &endereco) { aberta = endereco; };
        pagina.AoNotificar = [this](const QString &texto) { ouvido << texto; };
    }
    /// Its handlers note what happens with dizer(…).
    void Abrir(const QString &corpo)
    {
        servidor.Respostas = {
            {200, "<html><meta charset='utf-8'><script>ditos = []; dizer = t => void ditos.push(t)</script><body>" + corpo.toUtf8()}};
        // Cleared before loading, or the wait below would end at once on the address of the
        // previous page.
        aberta.clear();
        pagina.Abrir(servidor.Endereco() + "/");
        ASSERT_TRUE(QTest::qWaitFor([&] { return !aberta.isEmpty(); }, 60000));
    }
    // Just the first notification counts. Older ones are dropped beforehand, so that they can't
    // pass for this script's answer. After 20 seconds without one the result is "silence", which
    // then shows in the failed comparison.
    std::string Resposta(const QString &script)
    {
        ouvido.clear();
        pagina.ChamaJavaScript(script);
        return QTest::qWaitFor([&] { return !ouvido.isEmpty(); }, 20000) ? ouvido.first().toStdString() : "silence";
    }
    // splice(0) empties the list while reading it, so a call gives what was noted since the one
    // before.
    std::string Ditos() { return pagina.Avaliar("ditos.splice(0).join(' ')").AsString().toStdString(); }
    /// Fields whose values are their positions, from 1.
    static QString Campos(const QString &ids, int posicao = 1)
    {
        QString campos;
        for (const QString &id : ids.split(u' '))
            campos += QString("<input id='%1' value='%2'>").arg(id).arg(posicao++);
        return campos;
    }

    TnServidorDeTeste servidor;
    TnNavegador pagina;
    QString aberta;
    QStringList ouvido;
    // Declared after pagina, so it is destroyed before the browser that it was made for.
    std::unique_ptr<QWidget> janela{CriarVisaoNavegador(pagina)};
};

TEST_F(Pages, FormsAreReadInTheOrderOfTheAnswer)
{
    // These four end each answer. The receipt's "a|b" must come back as "a b", because | separates
    // the fields, and " 1 - Aplicativo" is cut down to its code, 1.
    const QString comuns = "<input id='IdEventoXml' value='ID'><input id='NrReciboEventoOriginal' value='a|b'>"
                           "<span id='DescricaoProcEmi'> 1 - Aplicativo</span><input id='VerProc' value='v'>";
    // Most values equal their own place in the answer, so a shifted field shows at once:
    // Campos(..., 15) puts 15 to 19 at places 15 to 19. Fields that the page lacks keep their
    // place, empty or as 0. Ticked boxes and True give 1, False gives 0, and texts that begin with
    // a code, such as "411010 - Assistente" or "1-x", are cut down to it.
    const std::tuple<QString, QString, const char *> casos[] = {
        {JS::GetJSDadosS1000(),
         Campos("InicioValidade FimValidade")
             + "<input class='form-control cnpj' value='3'><input type='checkbox' id='IndicativoMicroempresa_S' checked>"
             + Campos("CpfContato NomeContato TelefoneFixo TelefoneCelular Email", 15) + Campos("IndicativoSituacaoPJ", 25),
         "1|2|3|||1||||||0|0||15|16|17|18|19||||||25|"},
        {JS::GetJSDadosS1005(),
         Campos("TipoInscricaoEstabelecimento NumeroInscricaoEstabelecimento NomeEstabelecimento InicioValidade FimValidade")
             + "<input id='CnaePreponderanteCodigoDescricaoAutoComplete' value='6821801 Corretagem'>"
               "<input type='radio' name='r' id='DesejaIncluirProcessoAdminJudRat' value='False'>"
               "<input type='radio' name='r' id='DesejaIncluirProcessoAdminJudRat' value='True' checked>"
               "<select id='DesejaIncluirProcessoAdminJudFap'><option value='False'>Não<option value='True'>Sim</select>"
             + Campos("TipoRegistroPonto", 18) + Campos("NumeroProcessoJudicialDeficiencia", 25),
         "1|2|3|4|5|6821801||||1||||0||||18|0|||0|0||25"},
        {JS::GetJSDadosS1020(), Campos("CodigoLotacao InicioValidade") + Campos("Fpas", 7) + Campos("NumeroInscricaoProprietario", 13),
         "1|2|||||7||||||13"},
        {JS::GetJSDadosS1030(),
         Campos("CodigoCargo InicioValidade FimValidade DadosCargo_DescricaoCargo")
             + "<input id='DadosCargo_CodigoCBO' value='411010 - Assistente'>",
         "1|2|3|4|411010"},
        {JS::GetJSDadosS1040(),
         Campos("CodigoFuncao InicioValidade FimValidade DadosFuncao_DescricaoFuncao") + "<input id='CodigoCBOFuncao' value='1-x'>",
         "1|2|3|4|1"},
    };
    for (const auto &[script, campos, valores] : casos) {
        Abrir(campos + comuns);
        EXPECT_EQ(Resposta(script), std::string("DADOS|") + valores + "|ID|a b|1|v");
    }
}

TEST_F(Pages, ScriptsWaitForTheirPageButNotForEver)
{
    Abrir("<div class='alert alert-info'>É do <b>Grupo 2</b></div>");
    EXPECT_EQ(Resposta(JS::GetJSGrupoS1000()), "GRUPO|2");
    // This page has no list of codes, so the script waits. Moving the page's clock 10 seconds
    // ahead makes that wait run out without the test sitting through it. The braces keep agora out
    // of the page's global scope.
    EXPECT_EQ(Resposta(JS::GetJSGetCodigosS1020() + "{ const agora = Date.now(); Date.now = () => agora + 10000; }"), "TEMPOESTOURADO");
    // A fresh page also brings back the real clock.
    Abrir("");
    // The list is put in after the script has started on an empty page, so the script has to look
    // again later. The entity is decoded, and a semicolon follows each name, the last included.
    EXPECT_EQ(Resposta(JS::GetJSGetCodigosS1030()
                       + R"(document.body.innerHTML = '<pre>[{"Group":{"Name":"A&amp;B"}},{"Group":{"Name":"C"}}]</pre>';)"),
              "CODIGOS|A&B;C;");
    // A list that is there but empty has its own answer, distinct from a timeout.
    Abrir("<pre>[]</pre>");
    EXPECT_EQ(Resposta(JS::GetJSGetCodigosS1040()), "SEM_CODIGOS");
}

TEST_F(Pages, ListsAreSearchedCountedAndOpened)
{
    Abrir(
        "<input id='Filtro' onchange='dizer(value)'><button class='autocomplete-botao-pesquisa' onclick='dizer(`busca`)'></button>"
        "<select id='perfilAcesso' onchange='dizer(selectedIndex)'><option>a<option>b<option>Procurador de Pessoa Jurídica - CNPJ</select>"
        "<input id='procuradorCnpj' onblur='dizer(value)'><button id='btnProcuracao' onclick='dizer(`entra`)'></button>"
        "<table class='table mobile-table sem-paginacao'><tr><th>Código<tr><td><a onclick='dizer(`um`)'>1</a>"
        "<tr><td><a onclick='dizer(`dois`)'>2</a></table>");
    // The heading row is counted too: one heading and two records make 3. Record positions
    // therefore start at 1, and 3 is already past the end.
    EXPECT_EQ(Resposta(JS::GetJSQuantidadeRegistrosS1005()), "QTDE_REGISTROS|3");
    EXPECT_EQ(Resposta(JS::GetJSProximoRegistroS1020("3")), "POSICAO_REGISTRO_INVALIDA");
    EXPECT_EQ(Resposta(JS::GetJSProximoRegistroS1000("3")).substr(0, 5), "ERRO|");
    // Position 2 clicks "dois", and the call without a position clicks the first record. The
    // filter text holds both quotes, a backslash and %1, which must reach the field unchanged
    // instead of ending the string literal or being taken for a place marker. The profile is
    // chosen by its text, at index 2, before the number is entered and the button pressed.
    for (const QString &script : {JS::GetJSProximoRegistroS1040("2"), JS::GetJSProximoRegistroS1030(),
                                  JS::GetJSFiltrarRegistroS1030("a'\"%1\\"), JS::GetJSTrocarPerfilIniciar("11.222")})
        UtilHtml::ExecuteScript(pagina, script);
    EXPECT_EQ(Ditos(), "dois um a'\"%1\\ busca 2 11.222 entra");

    // This script leaves the page, so the test watches the address. An unencoded & would end the
    // filter and start another query parameter.
    pagina.ChamaJavaScript(JS::GetJSFiltrarCodigosS1020("a&b'c"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return aberta.endsWith("/RecuperarListaLotacoesAutoComplete?filtro=a%26b%27c"); }, 20000));
}

TEST_F(Pages, ElementsAreFoundAndFilledIn)
{
    Abrir("<form><input id='nome' value='Ana'><input id='idade' type='number'><textarea id='obs' name='obs'>x</textarea>"
          "<input type='checkbox' name='c'><input type='checkbox' name='c' id='segunda' onchange='dizer(checked)' onclick='dizer(`click`)' "
          "onblur='dizer(`blur`)' onkeyup='dizer(`keyup`)'></form>"
          "<div id='menu'><a onclick='dizer(1)'>sair</a><a onclick='dizer(2)'>Sair</a></div>"
          "<p class='Item'>a</p><p class='item' onclick='dizer(`b`)'>B</p><p class='item'>c</p>");
    EXPECT_EQ(UtilHtml::GetValueInputField("nome", pagina), "Ana");
    // Two empty results in one check: the textarea's "x" is not returned, and there is no tenth
    // input.
    EXPECT_EQ(UtilHtml::getValueElementById("obs", pagina) + UtilHtml::getValueInput(9, pagina), "");
    // The order of the list decides, not that of the page: obs wins although nome stands before it
    // in the form. The unknown id with a quote must not break the search.
    EXPECT_EQ((*UtilHtml::FindElementByIdList({"x'", "obs", "nome"}, pagina))["tagName"].AsString(), "TEXTAREA");
    EXPECT_TRUE(UtilHtml::setValueInput(0, pagina, "D'Ávila \"Jr\"", 0));
    // A number field drops text that is no number, so the value doesn't stick and the call gives
    // false.
    EXPECT_FALSE(UtilHtml::SetValueInputField("idade", pagina, "dez", 1));
    EXPECT_FALSE(UtilHtml::SetValueInputField("nenhum", pagina, "", 0));
    EXPECT_EQ(UtilHtml::NumberOfForms(pagina), 1);
    EXPECT_FALSE(UtilHtml::GetFormByNumber(pagina, 1));

    // The 1 picks the second of the two boxes named c. Just the exact word "checked" ticks it;
    // "Checked" clears it. The handlers run in the order change, click, blur, keyup.
    for (const char *valor : {"checked", "Checked"})
        UtilHtml::SetFieldValue(*UtilHtml::GetFormByNumber(pagina, 0), "c", valor, 1);
    EXPECT_EQ(Ditos(), "true click blur keyup false click blur keyup");
    UtilHtml::ClickLink("menu", "Sair", pagina);
    // Class and text match whatever their case. The count stops at the match, which is clicked;
    // without a match it reaches 3 and nothing is clicked.
    EXPECT_EQ(UtilHtml::GetInnersByClass(pagina, "ITEM", "b"), 2);
    EXPECT_EQ(UtilHtml::GetInnersByClass(pagina, "item", "z"), 3);
    EXPECT_EQ(Ditos(), "2 b");

    // Without its view the browser has no document: a lookup finds nothing, while the search by
    // class throws.
    janela.reset();
    EXPECT_FALSE(UtilHtml::getElementById("nome", pagina));
    EXPECT_EQ(ErroDe([&] { UtilHtml::GetInnersByClass(pagina, "", ""); }), "Invalid HTML document");
}

TEST_F(Pages, ScriptsAreCalledAndClicksHeard)
{
    Abrir("<a id='a'>a</a>");
    // The closing // comment would swallow anything appended on the same line. The function must
    // also stay global, as it is called through window below.
    UtilHtml::ExecuteScript(pagina, "function somar(a, b) { if (!b) throw new RangeError('sem b'); return a + b; } // fim");
    // One fails while running and the other can't be parsed. ExecuteScript throws for both;
    // ChamaJavaScript lets neither out.
    for (const char *errado : {"nenhuma()", "if ("}) {
        EXPECT_THROW(UtilHtml::ExecuteScript(pagina, errado), EScript);
        EXPECT_NO_THROW(UtilHtml::ChamaJavaScript(errado, pagina));
    }
    const TnElemento window{&pagina, "window"};
    EXPECT_EQ(UtilHtml::WBExecScript(window, "somar", {2, 0.5}).AsFloat(), 2.5);
    EXPECT_EQ(ErroDe([&] { UtilHtml::WBExecScript(window, "somar", {2}); }), "Method call unsuccessful. sem b (RangeError).");
    EXPECT_EQ(ErroDe([&] { UtilHtml::WBExecScript(window, "outra", {}); }), "This object does not support this method");
    // Parameters are numbered from 1 in the message: the byte array is the first.
    EXPECT_EQ(ErroDe([&] { UtilHtml::WBExecScript(window, "somar", {QByteArray("x"), 1}); }),
              "Unsupported type for Parameter with Index 1");

    int cliques = 0;
    const auto ouvinte = std::make_shared<TEventSink>();
    ouvinte->SetOnClick([&](TEventSink &) { ++cliques; });
    const TnElemento link = *UtilHtml::getElementById("a", pagina);
    const int conexao = ConnectEvSink(link, ouvinte);
    link.click();
    EXPECT_TRUE(QTest::qWaitFor([&] { return cliques == 1; }));
    DisconnectEvSink(link, conexao);
    link.click();
    // The reply to a later script gives a click that was still being reported time to arrive
    // before the count is checked.
    EXPECT_EQ(Resposta("external.Notificar('fim');"), "fim");
    EXPECT_EQ(cliques, 1);
}

TEST_F(Pages, ADownloadStaysInItsFolder)
{
    const QTemporaryDir pasta;
    // The answers are used in turn: the first download succeeds with its "../" dropped, and the
    // second gets a 404, which must leave the file already saved as it was.
    servidor.Respostas = {{200, "%PDF"}, {404, ""}};
    EXPECT_TRUE(UtilHtml::DownloadArq(servidor.Endereco() + "/g", "../guia.pdf", pasta.path() + "\\"));
    EXPECT_THROW(UtilHtml::DownloadArq(servidor.Endereco() + "/g", "guia.pdf", pasta.path()), Exception);
    EXPECT_EQ(LerArquivo(pasta.filePath("guia.pdf")), "%PDF");
}

}

int main(int argc, char **argv)
{
    ::testing::InitGoogleTest(&argc, argv);
    const QTemporaryDir pastas;
    // Set before the application exists, so that settings, data and cache go to the temporary
    // folder and not to the user's own. The folder is declared first and so outlives the
    // application.
    for (const char *pasta : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"})
        qputenv(pasta, pastas.path().toUtf8());
    const TnAplicacao programa(argc, argv);
    return RUN_ALL_TESTS();
}
