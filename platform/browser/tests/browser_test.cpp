/*
 * Loads pages from a test server into a real form and checks what passes between page and process.
 * The process class records addresses, messages and downloads as they arrive, and the fixture
 * builds it, its form and the server anew for each test. Everything happens asynchronously, so
 * tests start an action and then wait on those records. Page state is read by Perguntar, which has
 * a script send its answer back through external.Notificar.
 */
#include "nClasses.h"
#include "nDMPowerParamWebChrome.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFrmVisual.h"
#include "nProjeto.h"
#include "nServidorDeTeste.h"
#include <QFile>
#include <QTemporaryDir>
#include <QTest>
#include <gtest/gtest.h>

namespace {

/// Opens a page and keeps what it hears.
struct TnMobDPConferirPagina : TnDMPowerParamWebChrome {
    void Executar() override
    {
        TnDMPowerParamWebChrome::Executar();
        AbrirBowser(Pagina);
    }
    void DepoisAbrirPagina(const QString &endereco) override
    {
        Abertas << endereco;
        // An exception leaving this handler is what the refusal test needs; the address is
        // recorded before it.
        if (endereco.endsWith("/recusada"))
            throw Exception("Esta página não serve.");
    }
    // Each message replaces the one before, so a test sees just the latest.
    void Notificar(const QStringList &valores) override { Ouvido = valores; }
    // An empty name makes the browser drop the download. Pasta has to end with a slash, as the
    // name is simply appended.
    QString DoBeforeDownload(const QString &nome) override { return Pasta.isEmpty() ? QString() : Pasta + nome; }
    void doDownloadUpdated(const QString &arquivo) override { Baixado = arquivo; }

    QString Pagina, Pasta, Baixado;
    QStringList Abertas, Ouvido;
};

class Navegador : public ::testing::Test {
protected:
    Navegador()
    {
        // The class must be registered before it can be created by name.
        pacote.Registrar({"TnMobDPConferirPagina", TnDeclaracao::Ler("TnMobDPConferirPagina", "Caption = \"Conferir\""),
                          FabricarDM<TnMobDPConferirPagina>});
        processo = CriarDMNovo<TnMobDPConferirPagina>("TnMobDPConferirPagina");
        processo->Pagina = servidor.Endereco() + "/ficha.asp?cnpj=1";
        processo->CriarForm();
        form = CriarFrm(*processo);
        form->resize(800, 600);
        form->show();
    }
    ~Navegador() override { form.reset(); }

    /// What the page answers to a script. One that is being replaced may say nothing: it is asked again, ever more seldom, since a slow
    /// page has to answer all questions.
    QString Perguntar(const QString &expressao)
    {
        // The number marks the answer, so that a late reply to an earlier question isn't taken for
        // this one.
        const QString numero = QString::number(++perguntas);
        const auto respondeu = [&] { return processo->Ouvido.value(0) == numero || processo->Ouvido.value(0) == "ERRO"; };
        // The waits are 200, 400, 800 ms and so on up to 51,200: nine tries, about 102 seconds,
        // before the question is given up.
        int espera = 200;
        do
            processo->Navegador.ChamaJavaScript("external.Notificar('" + numero + "|' + (" + expressao + "));");
        while (!QTest::qWaitFor(respondeu, espera) && (espera *= 2) < 60'000);
        EXPECT_TRUE(respondeu()) << expressao.toStdString();
        return processo->Ouvido.value(0) == "ERRO" ? "ERRO" : processo->Ouvido.value(1);
    }

    int perguntas = 0;
    TnRespostas dialogos;
    TnServidorDeTeste servidor;
    TnPacote pacote{"pagina"};
    TnDMPtr<TnMobDPConferirPagina> processo;
    std::unique_ptr<TnFrmVisual> form;
};

TEST_F(Navegador, A_page_and_its_process_speak_to_each_other)
{
    // The second call passes a number, which the bridge ignores, so SIM and ATIVA remain the last
    // message heard.
    servidor.Respostas = {
        {200, "<html><body><input id='cnpj'><script>external.Notificar('SIM|ATIVA'); external.Notificar(7);</script></body></html>"}};
    form->Iniciar(); // nothing to fill in: the page opens by itself
    // The message and the end of loading may come in either order, so both are awaited.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !processo->Abertas.isEmpty() && !processo->Ouvido.isEmpty(); }, 30000));
    EXPECT_EQ(processo->Abertas, QStringList{servidor.Endereco() + "/ficha.asp?cnpj=1"});
    EXPECT_EQ(processo->Ouvido, (QStringList{"SIM", "ATIVA"}));
    EXPECT_EQ(Perguntar("(document.getElementById('cnpj').value = 'Ação \"1\"', document.getElementById('cnpj').value)"), "Ação \"1\"");
    EXPECT_EQ(Perguntar("document.getElementById('outro').value"), "ERRO");

    // What is typed reaches the page, in its order.
    form->activateWindow();
    for (QWidget *parte : form->findChildren<QWidget *>())
        if (parte->inherits("QWebEngineView"))
            parte->setFocus();
    Perguntar("(document.getElementById('cnpj').value = '', document.getElementById('cnpj').focus(), 1)");
    // Qt's key codes for letters are those of the capitals, while the text sent stays as written.
    for (const QChar letra : QString("rua 12"))
        for (const QEvent::Type tipo : {QEvent::KeyPress, QEvent::KeyRelease})
            EnfileirarTecla(*form->windowHandle(), tipo, Qt::Key(letra.toUpper().unicode()), letra);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Perguntar("document.getElementById('cnpj').value") == "rua 12"; }, 20000));
}

TEST_F(Navegador, Shows_texts_of_any_size)
{
    // Each ã takes six characters once percent-encoded, so this text would make an address of some
    // three million.
    processo->Navegador.Mostrar("<p id='a'>" + QString(500'000, u'ã') + "</p><p id='b'>fim</p>");
    // 500,000 letters, two line breaks between the paragraphs and the three of "fim" make 500,005.
    ASSERT_TRUE(QTest::qWaitFor(
        [&] { return Perguntar("document.body.innerText.slice(-3) + document.body.innerText.length") == "fim500005"; }, 60'000));
    // An empty text leaves just the blank page, with nothing written into it.
    processo->Navegador.Mostrar({});
    ASSERT_TRUE(QTest::qWaitFor([&] { return Perguntar("document.body.innerText.length") == "0"; }, 60'000));
}

TEST_F(Navegador, A_download_goes_where_the_process_says)
{
    const QTemporaryDir pasta;
    processo->Pasta = pasta.path() + "/";
    servidor.Respostas = {{200, "<html><body><a id='a' href='/comprovante' download='comprovante.pdf'>baixar</a></body></html>"},
                          {200, "%PDF-1.4 comprovante"}};
    processo->Executar();
    ASSERT_TRUE(QTest::qWaitFor([&] { return !processo->Abertas.isEmpty(); }, 30000));
    processo->Navegador.ChamaJavaScript("document.getElementById('a').click();");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !processo->Baixado.isEmpty(); }, 20000));
    // The name is reported once the download is complete, so the file can be read at once.
    EXPECT_EQ(processo->Baixado, pasta.path() + "/comprovante.pdf");
    QFile arquivo(processo->Baixado);
    ASSERT_TRUE(arquivo.open(QIODevice::ReadOnly));
    EXPECT_EQ(arquivo.readAll(), "%PDF-1.4 comprovante");
}

TEST_F(Navegador, A_page_that_its_process_refuses_is_told)
{
    // The process throws after the page has loaded, and its message must reach the user as a
    // dialog.
    servidor.Respostas = {{200, "<html></html>"}};
    processo->Navegador.Abrir(servidor.Endereco() + "/recusada");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !dialogos.Perguntas.isEmpty(); }, 30000));
    EXPECT_EQ(dialogos.Perguntas, QStringList{"Esta página não serve."});
}

TEST_F(Navegador, Follows_addresses_of_the_web_only)
{
    for (const char *endereco : {"file:///etc/passwd", "javascript:alert(1)", ""})
        EXPECT_THROW(processo->Navegador.Abrir(endereco), Exception) << endereco;
}

}

int main(int argc, char **argv)
{
    ::testing::InitGoogleTest(&argc, argv);
    // Set before the application starts, so that settings and caches land in a folder that goes
    // away after it.
    const QTemporaryDir pastas;
    for (const char *pasta : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"})
        qputenv(pasta, pastas.path().toUtf8());
    const TnAplicacao programa(argc, argv);
    return RUN_ALL_TESTS();
}

TEST_F(Navegador, Only_the_site_that_was_opened_is_heard)
{
    TnServidorDeTeste outro;
    outro.Respostas = {{200, "<script>external.Notificar('SIM|FALSA');</script>"}};
    servidor.Respostas = {{200, "<script>location = '" + outro.Endereco().toUtf8() + "/alheia';</script>"}};
    form->Iniciar();
    ASSERT_TRUE(QTest::qWaitFor([&] { return processo->Abertas.contains(outro.Endereco() + "/alheia"); }, 30000));
    // A message that must not come can't be waited for; this leaves it time to arrive if it were
    // let through.
    QTest::qWait(300);
    EXPECT_EQ(processo->Ouvido, QStringList());
}
