/*
 * Checks that what is saved or deleted in the ECF options form reaches the shared option control
 * without a restart. Keys go to whichever widget has the focus, so the window must be active
 * before the first one is sent.
 */
#include "nBancoDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nFrmVisual.h"
#include "nSelecao.h"
#include "nUtilOpcaoECF_U.h"
#include <QApplication>
#include <QTest>

namespace {

class ECFOptions : public ComJanelas<BancoDeTeste, QApplication> {
protected:
    // The selection is shared by the whole program, so company 7 would otherwise remain selected
    // for the tests that follow.
    ~ECFOptions() override { Selecao().LimparSelecao(); }

    static void Tecla(Qt::Key tecla, Qt::KeyboardModifiers com = Qt::NoModifier)
    {
        QTest::keyClick(QApplication::focusWidget(), tecla, com);
        QCoreApplication::processEvents();
    }
    static void Digitar(const QStringList &textos)
    {
        for (const QString &texto : textos) {
            QTest::keyClicks(QApplication::focusWidget(), texto);
            Tecla(Qt::Key_Return);
        }
    }
};

}

TEST_F(ECFOptions, WhatAPersonKeysCountsAtOnce)
{
    AbrirPacotes({"realtydict", "fiscaldesk"});
    CriarEmpresa(7);
    Selecao().SetParam("CodigoEmpresa", 7);
    auto &ecf = nUtilOpcaoECF_U::ControleOpcaoECF();
    ecf.CodigoEmpresa = 7;
    ecf.CodigoEstab = 1;
    ecf.DataOpcao = EncodeDate(2024, 6, 15);
    // Asked before anything is keyed, so that an answer remembered from here would make the later
    // checks fail.
    ASSERT_FALSE(ecf.EhOptanteECF());

    const auto opcoes = ExigirDMNovo<TnDMClientDataSet>("TnFisDMOpcaoECF");
    const auto form = CriarFrm(*opcoes);
    form->resize(1100, 750);
    form->show();
    form->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(form.get()));
    form->Iniciar();
    // The empty text types nothing, and its Return leaves the third field as it is. "Lucro P" is
    // enough to pick the form of taxation that the control reads back as 5.
    Digitar({"1", "01012024", "", "Lucro P"});
    Tecla(Qt::Key_S, Qt::ControlModifier);
    ASSERT_EQ(ecf.GetFormaTribLucro(), 5);

    Tecla(Qt::Key_U, Qt::AltModifier);
    QCoreApplication::processEvents();
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Digitar({"Mensal"});
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(ecf.GetRegimeApuracao(), 1);

    opcoes->nClientDataSet.Delete();
    EXPECT_FALSE(ecf.EhOptanteECF());
}
