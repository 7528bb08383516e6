/*
 * Checks the way into the program: the login window with its first password, and the opening of
 * the program's database. The Login tests fill in the window or call EntrarNoSistema directly,
 * then look at nDMConexao and the USUARIO table to see who got in and what was stored. The Inicio
 * test uses the database named in the INI instead, and its steps build on one another, so their
 * order can't be changed freely.
 */
#include "nBancoDeTeste.h"
#include "nCripto.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFrmLogin.h"
#include "nLogin.h"
#include "nPrograma.h"
#include "nProjeto.h"
#include "nSenha.h"
#include <QElapsedTimer>
#include <QFile>
#include <QFileInfo>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>

namespace {

class Login : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarINIProduto().Apagar("Login", "Usuario");
    }
    // Puts the texts into the enabled lines in turn, after clearing them, then presses Return:
    // password and confirmation at the first start, name and password later. Disabled lines are
    // skipped, and texts beyond the last line are dropped.
    static void Digitar(TnFrmLogin &janela, const QStringList &textos)
    {
        janela.show();
        qsizetype i = 0;
        for (QLineEdit *linha : janela.findChildren<QLineEdit *>())
            if (linha->isEnabled() && i < textos.size()) {
                linha->clear();
                QTest::keyClicks(linha, textos[i++]);
            }
        QTest::keyClick(&janela, Qt::Key_Return);
    }
    // Compares the whole text, so "Usuário ou senha não conferem." doesn't match the notice that
    // goes on with "Aguarde 2 segundos."
    static bool Avisou(const TnFrmLogin &janela, const QString &texto)
    {
        return std::ranges::any_of(janela.findChildren<QLabel *>(), [&](const QLabel *rotulo) { return rotulo->text() == texto; });
    }
};

}

TEST_F(Login, TheFirstStartSetsTheAdministratorsPassword)
{
    {
        TnFrmLogin janela;
        Digitar(janela, {"segredo", "segrelo"});
        EXPECT_TRUE(Avisou(janela, "A senha e a confirmação são diferentes."));
        EXPECT_TRUE(PedePrimeiraSenha());
        Digitar(janela, {"segredo", "segredo"});
        EXPECT_EQ(janela.result(), QDialog::Accepted);
    }
    EXPECT_EQ(nDMConexao.NomeUsuario, "ADMINISTRADOR");
    EXPECT_FALSE(PedePrimeiraSenha());
    EXPECT_THROW(DefinirPrimeiraSenha("outra"), Exception) << "only once";
    EXPECT_TRUE(SenhaConfere("segredo", Valor("select SENHAUSUARIO from USUARIO where CODIGOUSUARIO = 0").AsString()));
}

TEST_F(Login, WrongPasswordsAreRefusedAfterGrowingPauses)
{
    // Without a first password the window would ask for one instead of for a login.
    DefinirPrimeiraSenha("segredo");
    Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, PELVOAUTH) values (7, 'ANA', 'Ana', ?, ?)",
             {Cripto("abc"), Cripto("chave")});
    TnFrmLogin janela;
    auto *entrar = janela.findChild<QPushButton *>();
    Digitar(janela, {"ana", "abd"});
    EXPECT_TRUE(Avisou(janela, "Usuário ou senha não conferem."));
    EXPECT_FALSE(entrar->isEnabled());
    Digitar(janela, {"ana", "abc"});
    EXPECT_TRUE(janela.isVisible()) << "not before the pause is over";
    EXPECT_TRUE(QTest::qWaitFor([&] { return entrar->isEnabled(); }, 30'000));
    QElapsedTimer pausa;
    pausa.start();
    Digitar(janela, {"ninguem", "abc"});
    EXPECT_TRUE(Avisou(janela, "Usuário ou senha não conferem. Aguarde 2 segundos.")) << "nor does it say who exists";
    EXPECT_TRUE(QTest::qWaitFor([&] { return entrar->isEnabled(); }, 30'000));
    // Allows for a pause that measures a little less than the announced 2000 ms.
    EXPECT_GT(pausa.elapsed(), 1500) << "the second pause is longer";
    Digitar(janela, {"ana", "abc"});
    EXPECT_EQ(janela.result(), QDialog::Accepted);
    EXPECT_EQ(nDMConexao.CodigoUsuario, 7);
    EXPECT_EQ(nDMConexao.NomeUsuario, "ANA");
    EXPECT_EQ(nDMConexao.ChaveAcessoPortal, "chave");
}

TEST_F(Login, AnEncipheredPasswordIsStoredAnewAtTheNextLogin)
{
    for (const int usuario : {7, 8})
        Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO) values (?, ?, 'Ana', ?)",
                 {usuario, QString("U%1").arg(usuario), Cripto("abc")});
    EXPECT_THROW(EntrarNoSistema("U7", "abd"), Exception);
    // The first round compares with the enciphered password and replaces it; the second shows that
    // the replacement still accepts the same "abc".
    for (int vez = 0; vez < 2; ++vez)
        for (const char *login : {"U7", "U8"})
            EXPECT_NO_THROW(EntrarNoSistema(login, "abc"));
    EXPECT_EQ(Valor("select count(distinct SENHAUSUARIO) from USUARIO where CODIGOUSUARIO > 0"), Variant(2)) << "equal ones look different";
    EXPECT_EQ(Valor("select count(*) from USUARIO where SENHAUSUARIO = ?", {Cripto("abc")}), Variant(0));
    // What is stored isn't itself a password: typed in as one, it is refused. With the wrong "abd"
    // above that makes two refusals for user 7 in LOGGERAL.
    EXPECT_THROW(EntrarNoSistema("U7", Valor("select SENHAUSUARIO from USUARIO where CODIGOUSUARIO = 7").AsString()), Exception);
    EXPECT_EQ(Valor("select count(*) from LOGGERAL where CODIGOUSUARIO = 7 and RESULTADO = 0"), Variant(2)) << "the refusals";
}

TEST_F(Login, AUserWhoLeftAndOneWithoutAPasswordStayOutside)
{
    Executar(
        "insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, DATABAIXAUSUARIO) values (7, 'ANA', 'Ana', ?, current_date)",
        {Cripto("abc")});
    Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO) values (8, 'BIA', 'Bia', '')");
    EXPECT_THROW(EntrarNoSistema("ANA", "abc"), Exception);
    EXPECT_THROW(EntrarNoSistema("BIA", ""), Exception);
    // The quotes have to be taken as part of a name that doesn't exist, not as SQL.
    EXPECT_THROW(EntrarNoSistema("' or '1' = '1", "abc"), Exception);
}

TEST(Inicio, TheFirstStartCreatesTheDatabaseAndLaterOnesOpenIt)
{
    const auto banco = [] { return CriarINIProduto().Ler("Banco", "Banco"); };
    CriarINIProduto().Apagar("Banco", "Banco");
    ConectarBancoDoPrograma();
    // A mark: finding this row again later proves that the same file was opened and not a new one.
    nDMConexao.ExecutarSQLDireto("insert into BAIRRO (CODIGOBAIRRO, NOMEBAIRRO) values (1, 'Centro')");
    nDMConexao.Desconectar();
    const QString arquivo = banco();
    EXPECT_TRUE(QFile::exists(arquivo));
    const QString pasta = QFileInfo(arquivo).path();
    const auto deOutros = QFile::ReadGroup | QFile::ExeGroup | QFile::ReadOther | QFile::ExeOther;
    EXPECT_FALSE(QFile::permissions(pasta) & deOutros) << "other logins of the machine could copy the database";
    QFile::setPermissions(pasta, QFile::permissions(pasta) | deOutros);

    // The settings were lost, the file is there.
    CriarINIProduto().Apagar("Banco", "Banco");
    ConectarBancoDoPrograma();
    EXPECT_EQ(nDMConexao.ExecuteQuery("select * from BAIRRO")->RecordCount(), 1);
    EXPECT_FALSE(QFile::permissions(pasta) & deOutros) << "an older version had left it open";
    // Connects afresh and returns the text of the refusal, or "aberto" if there was none, which
    // matches none of the texts expected below.
    const auto recusa = [&] {
        nDMConexao.Desconectar();
        try {
            ConectarBancoDoPrograma();
        } catch (const Exception &erro) {
            return erro.Message();
        }
        return QString("aberto");
    };

    // Raises the stored version by one, so the database no longer fits the program.
    nDMConexao.ExecutarSQLDireto("update VERSAO set DADO = DADO + 1 where CHAVE = 'B'");
    EXPECT_TRUE(recusa().contains("é da versão"));

    QFile(arquivo).rename(arquivo + ".guardado");
    EXPECT_TRUE(recusa().contains("não foi encontrado"));
    EXPECT_FALSE(QFile::exists(arquivo)) << "a missing database isn't replaced by an empty one";

    // 20000 bytes that are no database: the refusal must leave them as they are, so the size is
    // checked too.
    QFile estragado(arquivo);
    ASSERT_TRUE(estragado.open(QIODevice::WriteOnly));
    estragado.write(QByteArray(20000, 'x'));
    estragado.close();
    EXPECT_TRUE(recusa().contains("danificado"));
    EXPECT_EQ(QFile(arquivo).size(), 20000);
    QFile::remove(arquivo);
    CriarINIProduto().Apagar("Banco", "Banco");
}
