/*
 * Drives forms of the plug-in with key strokes, as a user would, and checks the tables or the
 * widgets afterwards. The fixture opens the packages, creates two companies and queues answers for
 * the dialogs. Abrir ties a new data module to a visible form, and the last test calls its
 * function directly.
 */
#include "nCadastrosDeTeste.h"
#include "nCatOrdemServico.h"
#include "nDialogos.h"
#include "nPessoaNoForm.h"
#include "nPrograma.h"
#include "nProjeto.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include <QTreeWidget>

namespace {

struct ListsByKeys : PessoaNoForm {
    void SetUp() override
    {
        PessoaNoForm::SetUp();
        // Must come before AbrirPacotes, because gemdesk asks for the product while it registers
        // and adds empresarial.toml only for 0.
        Programa().Produto = 0;
        Programa().Modulo = npmnZov;
        AbrirPacotes({"realtydict", "gemtools", "gemdesk"});
        CriarEmpresa();
        CriarEmpresa(2);
        for (const int empresa : {1, 2})
            Executar("update or insert into CFGEMPRESAGEM (CODIGOEMPRESA) values (:E)", {empresa});
        Selecao().SetParam("CodigoEmpresa", 1);
        Selecao().SetParam("CodigoEstab", 1);
    }
    void TearDown() override
    {
        form.reset();
        dm.reset();
        Selecao().LimparSelecao();
        PessoaNoForm::TearDown();
    }
    void Abrir(const char *classe)
    {
        // The form shows the old module, so it must go before dm is replaced.
        form.reset();
        dm = ExigirDMNovo<TnDM>(classe);
        form = Mostrar<TnFrmVisual>(*dm);
    }

    // Qt keeps referring to the argument count and array, so they are declared before programa and
    // outlive it. The form comes last and is destroyed first.
    char nome[6] = "teste", *argumentos[2] = {nome, nullptr};
    int quantos = 1;
    TnAplicacao programa{quantos, argumentos};
    TnRespostas respostas;
    TnDMPtr<TnDM> dm;
    std::unique_ptr<TnFrmVisual> form;
};

}

TEST_F(ListsByKeys, ThePointThatClosesALevelIsNotStored)
{
    Executar("update OPCAOSISTEMA set MASCCLASSIFEMPCLI = '9.99.999'");
    Abrir("TnZovDMCategoriaEmpresaCliente");
    for (const char *classificacao : {"1", "101"}) {
        Digitar(classificacao);
        Tecla(Qt::Key_Down);
        Tecla(Qt::Key_Return);
        Digitar("Lojas");
        Tecla(Qt::Key_N, Qt::ControlModifier);
    }
    EXPECT_EQ(respostas.Perguntas, QStringList());
    EXPECT_EQ(PegarQtdRegistro("CATEGORIAEMPRESACLIENTE", "CLASSIFCATEGORIA in ('1', '1.01')"), 2);
}

TEST_F(ListsByKeys, TheCountsOfACopyAreInSight)
{
    respostas.Fila = {"Sim"};
    Abrir("TnZovDPDuplicarCFGPadraoProduto");
    Digitar("1");
    Digitar("2", Qt::Key_F9);
    const auto *arvore = form->findChild<QTreeWidget *>();
    // The rows may arrive after the key returns. ASSERT stops the test here, since the next line
    // would otherwise use a null item.
    ASSERT_TRUE(QTest::qWaitFor([&] { return arvore->topLevelItemCount() > 0; }));
    EXPECT_TRUE(arvore->topLevelItem(0)->isExpanded());
}

TEST_F(ListsByKeys, WorkIsHandedOverOnlyToAUserWhoExists)
{
    Executar("insert into VISITA (NUMEROVISITA) values (1)");
    Executar("insert into VISITAITEM (NUMEROVISITA, NUMEROVISITAITEM) values (1, 1)");
    respostas.Fila = {"pCodigoUsuario=999"};
    EXPECT_THROW(nCatSfuncoes_U::EnviarVisitaItemUsuario(1, 1), Exception);
    // The refusal must come before anything is written, so the item still has no user.
    EXPECT_TRUE(Valor("select CODIGOUSUARIODESTINO from VISITAITEM").IsNull());
}
