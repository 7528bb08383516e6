/*
 * Checks the cutting and joining of texts, the undoing of XML escapes and the writing of log
 * files. The log test sends the user folders to a temporary directory and fixes the clock, so
 * whole files can be compared with an exact text.
 */
#include "nDateUtil.h"
#include "nKofUtils.h"
#include "nLogDebug.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

TEST(KofUtils, APieceComesWithoutItsMarkers)
{
    const struct {
        // The end marker is searched for behind the start marker, so the leading </a> is skipped.
        // Without both markers the result is empty.
        const char *texto, *inicio, *fim, *esperado;
    } casos[] = {{"</a><a>1</a><a>2</a>", "<a>", "</a>", "1"},
                 {"x|meio|y", "|", "|", "meio"},
                 {"<a>aberto", "<a>", "</a>", ""},
                 {"sem</a>", "<a>", "</a>", ""}};
    for (const auto &caso : casos)
        EXPECT_EQ(TnKofUtils::PegarTextoEntre(caso.texto, caso.inicio, caso.fim), caso.esperado) << caso.texto;
    EXPECT_EQ(TnKofUtils::Join(", ", {"a", "%s"}, "[%s]"), "[a], [%s]");
}

TEST(KofUtils, EscapedMarkupLosesOneLevelOnly)
{
    // One pass only: &amp;lt; becomes &lt; and must not go on to become a bare <, which would
    // break the markup.
    EXPECT_EQ(TnKofUtils::ConverterTextoParaXML("&lt;a b=&quot;1&quot;&gt;P &amp;amp; S &amp;lt; Jo&#227;o&#xE9; &nbsp; &#0;&lt;/a&gt;"),
              "<a b=\"1\">P &amp; S &lt; Joãoé &nbsp; &#0;</a>");
}

TEST(Logs, ANamedLogBeginsAnewAndTheDebugLogNeedsItsSwitch)
{
    // Static because the environment variables go on naming this directory after the test ends.
    static QTemporaryDir pastas;
    for (const char *pasta : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"})
        qputenv(pasta, pastas.path().toUtf8());
    FixarRelogio(EncodeDateTime(2024, 3, 5, 10, 20, 30));
    TnKofUtils::GravarLog("auto", "antiga");
    TnKofUtils::CriarArqLog("auto");
    TnKofUtils::GravarLog("auto", "primeira");
    // The folder part of the name is dropped, so this line lands in the same log.
    TnKofUtils::GravarLogFunc("../auto", [] { return "segunda"; });
    EXPECT_EQ(LerArquivo(TnKofUtils::ArquivoLog("auto")), "05/03/2024 10:20:30 primeira\n05/03/2024 10:20:30 segunda\n");

    QFile::remove(TnKofUtils::ArquivoLog("debug"));
    LogDebug("desligado");
    CriarINIProduto().Gravar("Config", "LogDebug", "1");
    LogDebugV({"EMPRESA", 7});
    CriarINIProduto().Apagar("Config", "LogDebug");
    EXPECT_EQ(LerArquivo(TnKofUtils::ArquivoLog("debug")), "05/03/2024 10:20:30 EMPRESA|7\n");
    FixarRelogio({});
}
