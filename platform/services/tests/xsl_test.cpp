/*
 * Checks what TransformarXSL does with a document and a style sheet: the page it writes, the
 * message for each kind of failure, and that neither text can reach files or the network. Leiaute
 * wraps a fragment in a complete style sheet, and Pagina returns either the page or the error
 * text, so one matcher serves both outcomes.
 */
#include "nExcecoes.h"
#include "nServidorDeTeste.h"
#include "nXSL.h"
#include <QDir>
#include <QTemporaryDir>
#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

namespace {

/// A style sheet with this content, which writes its page by one template.
QString Leiaute(const QString &conteudo, const QString &antes = {}, const QString &declaracao = {})
{
    // The order is fixed by XML and XSLT: the declaration and DOCTYPE come before the root, and an
    // xsl:import must precede the templates.
    return declaracao + R"(<xsl:stylesheet version="1.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform">)" + antes
        + R"(<xsl:template match="/"><html><body>)" + conteudo + "</body></html></xsl:template></xsl:stylesheet>";
}

/// The page, or why there is none.
std::string Pagina(const QString &xml, const QString &xsl)
{
    // With the error returned as text, a check that something is absent covers the message as well
    // as the page.
    try {
        return TransformarXSL(xml, xsl).toStdString();
    } catch (const Exception &erro) {
        return erro.what();
    }
}

}

TEST(XSL, WritesThePageInWhateverEncodingItsTextsDeclare)
{
    // The texts are already Unicode, so an encoding they declare no longer describes their bytes
    // and mustn't be used to decode them again.
    for (const char *encoding : {"ISO-8859-1", "UTF-8", "windows-1252", "UTF-16"}) {
        const QString declaracao = QString("<?xml version='1.0' encoding='%1'?>").arg(encoding);
        // Ł exists in neither ISO-8859-1 nor windows-1252, yet it must come out as itself,
        // whatever xsl:output asks for. The entity nbsp is declared inside the style sheet, and
        // such a declaration must go on working.
        const std::string pagina = Pagina(declaracao + "<r><Nome>João &amp; Ł</Nome></r>",
                                          Leiaute("<p title='é'>Situação:&nbsp;<xsl:value-of select='r/Nome'/></p>",
                                                  QString("<xsl:output method='html' encoding='%1'/>").arg(encoding),
                                                  declaracao + "<!DOCTYPE xsl:stylesheet [<!ENTITY nbsp '&#160;'>]>"));
        EXPECT_THAT(pagina, HasSubstr("Situação:")) << encoding;
        EXPECT_THAT(pagina, HasSubstr("João &amp; Ł</p>")) << encoding;
        EXPECT_THAT(pagina, HasSubstr("\"é\"")) << encoding;
    }
    // The line break at the start and the undeclared prefix are both accepted; the count shows
    // that r was read.
    EXPECT_THAT(Pagina("\n<r xsi:nil='true'/>", Leiaute("<xsl:value-of select='count(r)'/>")), HasSubstr("<body>1</body>"))
        << "the prefix was declared by the envelope";
}

TEST(XSL, SaysWhatIsWrong)
{
    // Each step has its own message: the document, the reading of the style sheet, then its use.
    // "<html/>" is well-formed and so fails only at the last, like a broken expression or a call
    // to a template that doesn't exist.
    EXPECT_THAT(Pagina("<r>", Leiaute("")), HasSubstr("O documento não pôde ser lido: linha 1"));
    EXPECT_THAT(Pagina("<r/>", ""), HasSubstr("O leiaute não pôde ser lido"));
    EXPECT_THAT(Pagina("<r/>", "<html/>"), HasSubstr("O leiaute não pôde ser aplicado"));
    EXPECT_THAT(Pagina("<r/>", Leiaute("<xsl:value-of select='r['/>")), HasSubstr("O leiaute não pôde ser aplicado"));
    EXPECT_THAT(Pagina("<r/>", Leiaute("<xsl:call-template name='falta'/>")), HasSubstr("O leiaute não pôde ser aplicado"));
    // Every call makes two more, each with n one higher.
    const QString chamada = "<xsl:call-template name='dobrar'><xsl:with-param name='n' select='$n + 1'/></xsl:call-template>";
    // The first condition stops at depth 60, but only after about 2^60 calls, so a limit on depth
    // alone wouldn't end it; the second has no bottom.
    for (const char *fim : {"$n &lt; 60", "true()"})
        EXPECT_THAT(Pagina("<r/>",
                           Leiaute("<xsl:call-template name='dobrar'/>",
                                   QString("<xsl:template name='dobrar'><xsl:param name='n' select='0'/><xsl:if test='%1'>").arg(fim)
                                       + chamada + chamada + "</xsl:if></xsl:template>")),
                    HasSubstr("O leiaute não pôde ser aplicado"))
            << "it wouldn't end";
}

TEST(XSL, NeitherTextReachesAFileOrTheNetwork)
{
    TnServidorDeTeste servidor;
    // The server gives the word to whoever asks, and as the only answer it is repeated for every
    // request.
    servidor.Respostas = {{200, "<segredo>aberto</segredo>"}};
    const QTemporaryDir pasta;
    QFile segredo(pasta.filePath("segredo.xml"));
    ASSERT_TRUE(segredo.open(QIODevice::WriteOnly));
    // Useful in both roles: read as data its text contains "aberto", and imported as a style sheet
    // its template writes the word for r.
    segredo.write(
        R"(<xsl:stylesheet version="1.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform"><xsl:template match="r">aberto</xsl:template></xsl:stylesheet>)");
    // Written out before the loop, so that a successful read would really find the word.
    segredo.close();

    // A plain path, a file address and an HTTP address may take different ways through the
    // libraries.
    for (const QString &alvo : {segredo.fileName(), "file://" + segredo.fileName(), servidor.Endereco() + "/segredo.xml"}) {
        const QString entidade = "<!DOCTYPE r [<!ENTITY e SYSTEM '" + alvo + "'>]>",
                      parametro = "<!DOCTYPE r [<!ENTITY % e SYSTEM '" + alvo + "'> %e;]>", externa = "<!DOCTYPE r SYSTEM '" + alvo + "'>";
        const QString copiar = Leiaute("<xsl:value-of select='r'/>"), aplicar = "<xsl:apply-templates/>";
        // The first four cases try through the document: an entity, a parameter entity, an
        // external DTD and XInclude. The others try through the style sheet, by entity,
        // document(), import and include.
        const std::pair<QString, QString> casos[] = {
            {entidade + "<r>&e;</r>", copiar},
            {parametro + "<r/>", copiar},
            {externa + "<r>&e;</r>", copiar},
            {"<r><i:include xmlns:i='http://www.w3.org/2001/XInclude' href='" + alvo + "' parse='text'/></r>", copiar},
            {"<r/>", Leiaute("&e;", {}, entidade)},
            {"<r/>", Leiaute("<xsl:value-of select=\"document('" + alvo + "')\"/>")},
            {"<r/>", Leiaute(aplicar, "<xsl:import href='" + alvo + "'/>")},
            {"<r/>", Leiaute(aplicar, "<xsl:include href='" + alvo + "'/>")},
        };
        for (const auto &[xml, xsl] : casos)
            EXPECT_THAT(Pagina(xml, xsl), Not(HasSubstr("aberto"))) << xml.toStdString() << '\n' << xsl.toStdString();
    }
    // This one would write instead of read. Its page doesn't matter; the folder must still hold
    // only the one file.
    Pagina("<r/>", Leiaute("<xsl:document href='" + pasta.filePath("escrito") + "'>x</xsl:document>"));
    EXPECT_EQ(QDir(pasta.path()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot), QStringList("segredo.xml"));
    // Catches a request whose answer never showed in a page.
    EXPECT_TRUE(servidor.Pedidos.empty());
}
