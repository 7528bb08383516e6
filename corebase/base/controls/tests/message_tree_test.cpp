/*
 * Checks how messages are arranged in a tree by key, through a controller that writes into a
 * message list. A message names the key of its parent and may bring a key of its own; the tests
 * compare the nodes returned and the indented text of the list. The last test covers the bond
 * between the two objects: keys must not survive the nodes they lead to, whether the list is
 * replaced, cleared or destroyed.
 */
#include "nBancoDeTeste.h"
#include "nControleMensagem.h"
#include "nExcecoes.h"

using namespace nControleMensagem;

namespace {

// The list is declared before the controller, so it is destroyed after it.
class MessageTree : public BancoDeTeste {
protected:
    MessageTree() { controle.SetFraListaMensagemTree(&lista); }
    TnListaMensagem lista;
    TnControleMensagem controle;
};

}

TEST_F(MessageTree, MessagesHangUnderTheirKeys)
{
    controle.AddInformacao("Sincronização", "", "raiz");
    TnTreeNode *grupo = controle.AddConfirmacao("Enviadas", "raiz", "ok");
    // The key is taken, so the node already there comes back with its first text, and "De novo"
    // appears nowhere.
    EXPECT_EQ(controle.AddConfirmacao("De novo", "raiz", "ok"), grupo);
    // A key of blanks counts as none. The parent key " ok" below isn't trimmed to "ok" either, so
    // "Solta" lands at the root.
    controle.AddInconsistencia("Sem CNPJ", "ok", "  ");
    controle.AddAviso("Solta", " ok");
    EXPECT_EQ(controle.AddMesagemImageIndex("Figura", 0, "raiz", "figura"), controle.EncontrarNode("figura"));
    EXPECT_EQ(lista.Texto(), "Sincronização\n  Enviadas\n    Sem CNPJ\n  Figura\nSolta\n");
    EXPECT_EQ(controle.EncontrarNode("  "), nullptr);
    EXPECT_FALSE(lista.TemErro());
    try {
        controle.AddAviso("Repetida", "", "ok");
        FAIL();
    } catch (const Exception &erro) {
        EXPECT_TRUE(erro.Message().startsWith("nControleMensagem: Erro ao incluir mensagem de aviso: "));
    }
    EXPECT_EQ(lista.Quantidade(ntMsgAviso), 2);
}

TEST_F(MessageTree, ACaughtErrorBringsItsRemedy)
{
    EXPECT_TRUE(controle.AddErro("Falha:", Exception("sem link"))->Links.empty());
    // An EnLinkDM carries the class, filter and suggestion that become the link of the message; a
    // plain exception gives none. An EnLinkDP marks its link as a process.
    const TnTreeNode *cadastro = controle.AddErro("Falha:", EnLinkDM("falta a conta", "TnConta", "C = 1", "C=1"), "", "conta");
    EXPECT_EQ(cadastro->Texto, "Falha: falta a conta");
    const TnLink &link = cadastro->Links.at(0);
    EXPECT_EQ(QStringList({link.Classe, link.Filtrar, link.Sugerir}), QStringList({"TnConta", "C = 1", "C=1"}));
    EXPECT_FALSE(link.Processo);
    const TnTreeNode *processo = controle.AddErro("Falha:", EnLinkDP("apure antes", "TnApurar"), "conta");
    EXPECT_TRUE(processo->Links.at(0).Processo);
    EXPECT_EQ(processo->Pai, cadastro);
}

TEST_F(MessageTree, EstablishmentsStandUnderTheirCompanyOnceItIsThere)
{
    CriarEmpresa(15);
    Executar("update EMPRESA set NOMEEMPRESA = 'Aurora'");
    Executar("update ESTAB set NOMEESTAB = 'Aurora Ltda', APELIDOESTAB = 'Matriz'");
    // The company has no node yet, so this establishment goes to the root, and as it doesn't exist
    // its names stay blank. Establishment 1, asked for after the company, hangs under it.
    controle.CriarNoEstab(15, 2);
    EXPECT_EQ(controle.CriarNoEmpresa(15), controle.CriarNoEmpresa(15));
    EXPECT_EQ(controle.CriarNoEstab(15, 1), controle.CriarNoEstab(15, 1));
    EXPECT_NE(controle.EncontrarNode("15;1"), nullptr);
    EXPECT_EQ(lista.Texto(), "0002   - \n0015  Aurora\n  0001  Aurora Ltda - Matriz\n");
}

TEST_F(MessageTree, NoKeyOutlivesItsMessage)
{
    controle.AddErro("a", "", "chave");
    const auto guardadas = controle.nNodeMensagenList();
    controle.SetFraListaMensagemTree(&lista);
    EXPECT_EQ(controle.EncontrarNode("chave"), nullptr);
    // Putting the saved keys back makes the node reachable again, as it is still in the list.
    controle.nNodeMensagenList() = guardadas;
    EXPECT_NE(controle.EncontrarNode("chave"), nullptr);
    lista.Clear(); // as the next run of its process does
    // The parent key went with the cleared list, so "b" stands at the root and can take the same
    // key.
    controle.AddErro("b", "chave", "chave");
    EXPECT_EQ(lista.Texto(), "b\n");
    {
        // This list dies before the controller. From then on adding returns no node, and the calls
        // below do nothing; the fixture's list keeps its "b".
        TnListaMensagem breve;
        controle.SetFraListaMensagemTree(&breve);
        controle.AddErro("c", "", "chave");
    }
    EXPECT_EQ(controle.EncontrarNode("chave"), nullptr);
    EXPECT_EQ(controle.AddErro("d", EnLinkDM("x", "TnConta")), nullptr);
    EXPECT_EQ(controle.CriarNoEmpresa(1), nullptr);
    controle.ExpandAll();
    controle.LimparListaMensagem();
    EXPECT_FALSE(lista.IsEmpty());
}
