/*
 * Sends mail through the real queue to a test server on the local machine, then checks what it
 * received and which failures are told. Both tests go through Failure, which sends the fixture's
 * message, waits for the queue and returns the recorded dialog texts. The second test changes
 * message, server and settings step by step, so each check builds on the assignments before it.
 */
#include "nDialogos.h"
#include "nEmail.h"
#include "nPrograma.h"
#include "nServidorEmailDeTeste.h"
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

struct Mail : testing::Test {
    static void SetUpTestSuite()
    {
        // Static, so the temporary folder outlives every test that reads or writes settings in it.
        static const QTemporaryDir configuracao;
        qputenv("XDG_CONFIG_HOME", configuracao.path().toUtf8());
    }
    std::string Failure()
    {
        // Must exist before the sending: no handler is passed, so a failure ends in a dialog,
        // which is delivered while AguardarEmails runs.
        TnRespostas respostas;
        EnviarEmailDiretoEmSegundoPlano(email);
        AguardarEmails();
        return respostas.Perguntas.join('\n').toStdString();
    }

    TnServidorEmailDeTeste servidor;
    // The values are picked to be awkward: commas inside names, a trailing ";", a subject that
    // tries to add a Bcc header, and a line with a lone dot, which ends a message in SMTP.
    // Servidor has no port, so the settings decide it.
    TnEmail email{.Servidor = "127.0.0.1",
                  .Usuario = "ana",
                  .Senha = "segredo",
                  .De = "Aurora, Imóveis <ana@aurora.test>",
                  .Para = "Silva, José <jose@a.test>, eva@a.test",
                  .CopiaOculta = "chefe@a.test;",
                  .ResponderPara = "resposta@a.test",
                  .Assunto = "Notificação de visita e/ou retornos pendentes\r\nBcc: intruso@a.test",
                  .Texto = "Olá\n.\nfim"};
};

}

TEST_F(Mail, AMessageArrivesOverTls)
{
    EXPECT_EQ(Failure(), "");
    ASSERT_EQ(servidor.Mensagens.size(), 1);
    const auto &mensagem = servidor.Mensagens[0];
    EXPECT_EQ(mensagem.Usuario + ' ' + mensagem.De, "ana ana@aurora.test");
    // The envelope names all three recipients, the blind one too, while the data checked below
    // must not mention it.
    EXPECT_EQ(mensagem.Para.join(' '), "jose@a.test eva@a.test chefe@a.test");
    EXPECT_EQ(mensagem.Cabecalho("From"), email.De);
    EXPECT_EQ(mensagem.Cabecalho("Reply-To"), "<resposta@a.test>");
    EXPECT_EQ(mensagem.Cabecalho("Subject"), email.Assunto.simplified());
    EXPECT_EQ(mensagem.Texto(), "Olá\r\n.\r\nfim");
    EXPECT_FALSE(mensagem.Dados.contains("chefe") || mensagem.Dados.contains("Bcc"));
    EXPECT_FALSE(servidor.SemTLS.contains("AUTH"));
}

TEST_F(Mail, AFailureIsToldAndNothingGoesInTheClear)
{
    email.Senha = "errada";
    EXPECT_THAT(Failure(), HasSubstr("não foi enviado: o servidor recusou o usuário ou a senha"));
    email.Senha = "segredo";
    servidor.OfereceTLS = false;
    EXPECT_THAT(Failure(), HasSubstr("não oferece uma conexão segura"));
    servidor.OfereceTLS = true;
    CriarINIProduto().Apagar("Email", "Autoridades");
    // The port in Servidor has to win over this one; otherwise the connection would go to port 9
    // and fail with another message.
    CriarINIProduto().Gravar("Email", "Porta", "9");
    email.Servidor = QString("127.0.0.1:%1").arg(servidor.Porta());
    EXPECT_THAT(Failure(), HasSubstr("não provou quem é"));
    EXPECT_TRUE(servidor.Mensagens.empty());
    EXPECT_FALSE(servidor.SemTLS.contains("AUTH"));

    // Tries to close the address and add a recipient with a command of its own; LerEndereco
    // refuses it before anything is queued.
    email.Para = "jose@a.test>\r\nRCPT TO:<intruso@a.test";
    EXPECT_THAT(ErroDe([&] { Failure(); }), HasSubstr("não é um endereço de e-mail"));
    // Para is still malformed, but Preparar looks at the server first, so that message is the one
    // expected.
    email.Servidor.clear();
    EXPECT_THAT(ErroDe([&] { Failure(); }), HasSubstr("não está configurado"));
}
