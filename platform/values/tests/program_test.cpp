/*
 * Covers what surrounds a running program: module codes, shared single objects, settings in ini
 * files, file reading and writing, text encodings and file names that come from outside. The tests
 * that touch settings or files run in a fixture that points the configuration and cache folders to
 * a temporary directory and resets the program-wide state afterwards. Settings are mostly written
 * by one short-lived object and read by another, so that the file itself is tested and not what an
 * object remembers.
 */
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include "nUtilitarios.h"
#include <QFile>
#include <QFileInfo>
#include <QTemporaryDir>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>

TEST(Modulos, CodesOfMenuDeclarations)
{
    // Entries may differ in prefix, case and surrounding spaces. An unknown code, as in the nXyz
    // line below, makes the whole declaration fail.
    const TnPerModulos menu = TnPerModulos::Ler("realtymenu; nFpr;npmnLOC");
    EXPECT_TRUE(menu.Tem(npmnMob) && menu.Tem(npmnFpr) && menu.Tem(npmnLoc));
    EXPECT_FALSE(menu.Tem(npmnVen));
    // One module in common is enough: npmnZov is absent, but npmnLoc is there.
    EXPECT_TRUE(menu.Encontra({npmnZov, npmnLoc}));
    EXPECT_FALSE(menu.Encontra({npmnZov}));
    EXPECT_TRUE(TnPerModulos::Ler("*").Encontra({npmnCat}));
    EXPECT_THROW(TnPerModulos::Ler("realtymenu;nXyz"), Exception);
    for (const TnPerModulo modulo : {npmnZov, npmnMob, npmnCat}) {
        EXPECT_EQ(STR_nPerModuloToEnum(STR_nPerModulo(modulo)), modulo);
        EXPECT_EQ(ModuloDoCodigo(CodigoModulo(modulo)), modulo);
    }
}

namespace {

// Shared log of constructions and destructions; its order and length are what the test below
// checks.
QStringList acontecimentos;

struct TnCacheA {
    TnCacheA() { acontecimentos << "+A"; }
    ~TnCacheA() { acontecimentos << "-A"; }
};
struct TnCacheB {
    TnCacheB() { acontecimentos << "+B"; }
    ~TnCacheB() { acontecimentos << "-B"; }
};

}

TEST(Utilitarios, OneObjectEachFreedInReverseOrder)
{
    {
        TnUtilitario<TnCacheA> a;
        TnCacheA &primeiro = CriarUtilitarios(a);
        EXPECT_EQ(&CriarUtilitarios(a), &primeiro);
        // The object already exists, so registering must not build another: the log still shows a
        // single "+A".
        RegistrarUtilitarios(a);
        TnSingleton<TnCacheB>::GetInstance();
        // Frees the newest first, so an object that relies on an earlier one goes before it.
        LiberarUtilitarios();
        EXPECT_EQ(acontecimentos, QStringList({"+A", "+B", "-B", "-A"}));
        EXPECT_FALSE(a.Objeto);
        // A freed holder can be filled again. This adds the fifth entry, "+A", and the end of the
        // scope adds the sixth, "-A".
        CriarUtilitarios(a);
        TnSingleton<TnCacheB>::ReleaseInstance(); // harmless without an object
    } // the unit was unloaded
    EXPECT_EQ(acontecimentos.last(), "-A");
    // The holder is gone by now. Releasing must not reach for it again, so the log stays at six
    // entries.
    LiberarUtilitarios();
    EXPECT_EQ(acontecimentos.size(), 6);
}

namespace {

/// A user of its own, so that no test touches the settings of the person who runs it.
struct UmPrograma : testing::Test {
    UmPrograma()
    {
        // Set before the test body runs, so that folders looked up there resolve inside casa. As a
        // member, casa is already built when this body starts.
        qputenv("XDG_CONFIG_HOME", casa.filePath("config").toUtf8());
        qputenv("XDG_CACHE_HOME", casa.filePath("cache").toUtf8());
    }
    ~UmPrograma()
    {
        qunsetenv("XDG_CONFIG_HOME");
        qunsetenv("XDG_CACHE_HOME");
        // The program state outlives a test; without this reset, one test's state would carry over
        // into the next.
        Programa() = {};
    }
    QTemporaryDir casa;
};

}

TEST_F(UmPrograma, VersionsAndFolders)
{
    // Parts are compared as numbers, for as text "4.10" would sort before "4.9". Missing parts
    // count as zero, and a higher first part outweighs anything in those after it.
    EXPECT_GT(VerStrToLongWord("4.10.2"), VerStrToLongWord("4.9"));
    EXPECT_GT(VerStrToLongWord("5"), VerStrToLongWord("4.65535.1.1"));
    EXPECT_EQ(VerStrToLongWord("4.1"), VerStrToLongWord("4.1.0.0"));
    for (const QString &pasta : {PegarDirTemp(), PegarDirInis()}) {
        // Callers append a file name directly, which needs the final slash. The folders must also
        // be closed to group and others.
        EXPECT_TRUE(pasta.endsWith('/'));
        EXPECT_FALSE(QFile::permissions(pasta) & (QFile::ReadGroup | QFile::ExeGroup | QFile::ReadOther | QFile::ExeOther));
    }
    EXPECT_TRUE(QFileInfo::exists(PegarDiretorioArqProg() + "platform_values_tests"));
}

TEST_F(UmPrograma, SettingsReadAsTheyWereTyped)
{
    const QString nome = casa.filePath("a.ini");
    {
        QFile arquivo(nome);
        ASSERT_TRUE(arquivo.open(QIODevice::WriteOnly));
        // Written as raw bytes, the way a person would type it: backslashes and quotes here are
        // plain characters, not escapes.
        arquivo.write("; comentário\n[Caminhos]\nPathAuto = C:\\temp\\novo, \"x\"=1\nVazio=\n");
    }
    // Holds outer spaces, a backslash before an n, a line break and quotes, each of which a naive
    // writer or reader would lose or change.
    const QString dificil = " a\\n\r\n\"b\" ";
    {
        TnINI ini(nome);
        EXPECT_EQ(ini.Ler("caminhos", "pathauto"), "C:\\temp\\novo, \"x\"=1");
        // A key that is present but empty gives "", not the default; the default is for absent
        // keys such as Logs.
        EXPECT_EQ(ini.Ler("Caminhos", "Vazio", "padrão"), "");
        EXPECT_EQ(ini.Ler("Caminhos", "Logs", "x"), "x");
        ini.Gravar("Usuário 1", "Texto", dificil);
        ini.Gravar("Usuário 1", "Caminho", "\\\\servidor\\pasta");
    }
    TnINI ini(nome);
    EXPECT_EQ(ini.Ler("Usuário 1", "Texto"), dificil);
    EXPECT_EQ(ini.Ler("Usuário 1", "Caminho"), "\\\\servidor\\pasta");
    EXPECT_EQ(ini.Ler("Caminhos", "PathAuto"), "C:\\temp\\novo, \"x\"=1");
    ini.Apagar("Caminhos", "PATHAUTO");
    EXPECT_FALSE(ini.Existe("Caminhos", "PathAuto"));
    TnINI(nome).Gravar("caminhos", "Logs", "/var/log"); // another program
    EXPECT_EQ(TnINI(nome).Ler("Caminhos", "Logs"), "/var/log");
}

TEST_F(UmPrograma, AFullDiskLeavesFilesAsTheyWere)
{
    const QString nome = casa.filePath("suite.ini"), texto = casa.filePath("a.txt");
    TnINI(nome).Gravar("Banco", "Servidor", "matriz");
    GravarArquivo("velho", texto);
    // Exceeding the file size limit raises SIGXFSZ, which ends the process by default. Ignored, it
    // lets the write fail with an error, much as on a full disk.
    const auto antes = std::signal(SIGXFSZ, SIG_IGN);
    rlimit livre;
    getrlimit(RLIMIT_FSIZE, &livre);
    // Lowers only the soft limit, to 4 bytes, because an ordinary process could not raise the hard
    // one again.
    const rlimit cheio{4, livre.rlim_max};
    setrlimit(RLIMIT_FSIZE, &cheio);
    // Saving a setting must not throw here, whereas GravarArquivo must. In both cases the old
    // contents have to survive.
    TnINI(nome).Gravar("Login", "Usuario", "ANA");
    EXPECT_THROW(GravarArquivo("novo e maior", texto), Exception);
    setrlimit(RLIMIT_FSIZE, &livre);
    std::signal(SIGXFSZ, antes);
    EXPECT_EQ(TnINI(nome).Ler("Banco", "Servidor"), "matriz");
    EXPECT_EQ(LerArquivo(texto), "velho");
}

TEST_F(UmPrograma, SwitchesAreOffUntilSet)
{
    EXPECT_FALSE(EhUsoInterno());
    EXPECT_TRUE(nConfig.Ligado("nKofaLigado", true));
    CriarINIProduto().Gravar("Config", "nKofaLigado", "0");
    // A stored "0" wins over the default of true, and the change is seen at once, without a
    // restart.
    EXPECT_FALSE(nConfig.Ligado("nKofaLigado", true));
    CriarINIProduto().Gravar("Config", "UsoInterno", "1");
    EXPECT_TRUE(EhUsoInterno());
}

TEST_F(UmPrograma, TextsOfOlderProgramsAreRead)
{
    // These bytes are not valid UTF-8, so they are read as Windows-1252, where 0x80 is the euro
    // sign. Valid UTF-8 is kept as such, and a leading byte order mark is dropped.
    EXPECT_EQ(DecodificarTexto("A\xE7\xE3o \x80 5"), QString("Ação € 5"));
    EXPECT_EQ(DecodificarTexto("Jos\xE9"), QString("José"));
    EXPECT_EQ(DecodificarTexto(QString("Ação €").toUtf8()), QString("Ação €"));
    // The literal is split because "a" is a hexadecimal digit and would otherwise be taken into
    // the \xBF escape.
    EXPECT_EQ(DecodificarTexto("\xEF\xBB\xBF"
                               "a"),
              "a");
    EXPECT_EQ(CodificarWin1252(QString("Ação € 中")), "A\xE7\xE3o \x80 ?");

    // The folder "novo" does not exist yet, so writing has to create it.
    const QString nome = casa.filePath("novo/b.txt");
    GravarArquivo(QString("Ação"), nome);
    GravarArquivo("x", casa.filePath("novo/a.TMP"));
    EXPECT_EQ(LerArquivo(nome), QString("Ação"));
    // The MD5 of the single byte "x": nothing, such as a line end, may be added on writing.
    EXPECT_EQ(GetMD5Arquivo(casa.filePath("novo/a.TMP")), "9dd4e461268c8034f5c8564e155c67a6");
    EXPECT_EQ(FindFileInDir(casa.path(), "*.txt;*.nrw", true), QStringList{nome});
    DelFileInDir(casa.filePath("novo"), "*.txt");
    EXPECT_THROW(LerArquivo(nome), Exception);
}

TEST_F(UmPrograma, NamesFromOutsideStayInTheirFolder)
{
    // Only the part after the last slash or backslash is kept. When that leaves nothing or "..",
    // the name becomes "arquivo"; characters such as ":" and "?" turn into underscores.
    const struct {
        const char *nome, *seguro;
    } casos[] = {
        {"../../etc/passwd", "passwd"}, {"C:\\temp\\nota.xml", "nota.xml"}, {"..", "arquivo"}, {"a/", "arquivo"}, {"a:b?.txt", "a_b_.txt"}};
    for (const auto &caso : casos)
        EXPECT_EQ(NomeArquivoSeguro(caso.nome), caso.seguro);
}
