/*
 * Works the maintenance windows by keyboard, as a user at the counter would, and checks both the
 * grid and the database. Mostrar opens a process by class name, keys go to the widget that has the
 * focus, and respostas->Fila holds the answers for the coming questions, so it must be filled
 * before the key that asks them.
 */
#include "nDuasEmpresas.h"
#include "nPessoaNoBalcao.h"
#include "nSecaoUsuario.h"

using Windows = PessoaNoBalcao<DuasEmpresas>;

TEST_F(Windows, KeysAreRelatedAndExchangedAtTheKeyboard)
{
    const TnConfigBanco config = nDMConexao.Config();
    // The database file is copied while nobody is connected to it.
    nDMConexao.Desconectar();
    QFile::copy(Arquivo(), Arquivo() + "2");
    nDMConexao.Conectar(config);
    // Names change only in the open database, not in the copy. Matching by name thus relates 7 to
    // 8 and 8 to 7, while 9 finds no partner and gets 15 by hand.
    Executar("update PESSOA set NOMEPESSOA = decode(CODIGOPESSOA, 7, 'P8', 8, 'P7', 'Outra')");

    auto &troca = Mostrar<TnDMPowerParamTab>("TnZovDPTrocarChavePrimariaTabela");
    for (const QString &texto : QStringList{Arquivo() + "2", "", "segredo", "pessoa"}) {
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_A, Qt::ControlModifier);
        Teclar(texto + '\n');
    }
    Teclar("NOMEP");
    Tecla(Qt::Key_Select);
    EXPECT_EQ(troca.Param("pCamposMostrar").AsString(), "NOMEPESSOA");
    Tecla(Qt::Key_F9);
    // The password must not be remembered among the user's settings, though the table is.
    EXPECT_FALSE(CriarINIModuloCfg().Existe(PegarSectionUsuario(troca.ClassName()), "pSenha"));
    EXPECT_TRUE(CriarINIModuloCfg().Existe(PegarSectionUsuario(troca.ClassName()), "pTabela"));

    QWidget *origem = QApplication::focusWidget();
    QTest::keyClick(origem, Qt::Key_R, Qt::AltModifier);
    Tecla(Qt::Key_Space);
    Tecla(Qt::Key_F6);
    origem->setFocus();
    for (int i = 0; i < 2; ++i)
        Tecla(Qt::Key_Down);
    Teclar("15\n");
    EXPECT_EQ(Grade(troca, "CODIGOPESSOA CODIGOPESSOA_D"), "7 8|8 7|9 15") << "the open cell moves no row on";
    Teclar("15\n");
    respostas->Fila = {"Cancelar"};
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Grade(troca, "CODIGOPESSOA_D"), "8|7|15") << "listing again would lose the relation";
    respostas->Fila = {"Sim alterar", "Confirmar"};
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Grade(troca, "CODIGOPESSOA"), "7|8|15") << Dito();
    EXPECT_EQ(troca.nClientDataSet["NOMEPESSOA"].AsString(), "P8");
}

TEST_F(Windows, UnusedProductsAreCountedBeforeTheyGo)
{
    // Leaves company 1 with three products without movement.
    Executar("delete from LCTOFISENTPRODUTO where CODIGOEMPRESA = 1");
    const int64_t antes = PegarQtdRegistro("PRODUTO");
    for (const char *resposta : {"Não", "Sim"}) {
        auto &limpar = Mostrar<TnDMPowerParam>("TnZovDPLimparProduto");
        limpar.Param("pCodigoEmpresa") = 1;
        respostas->Fila = {resposta};
        Tecla(Qt::Key_F9);
        EXPECT_TRUE(respostas->Perguntas.join(u' ').contains("sem movimento: 3.")) << Dito();
        EXPECT_EQ(PegarQtdRegistro("PRODUTO"), antes - (resposta == QString("Sim") ? 3 : 0));
    }
}
