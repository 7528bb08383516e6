/*
 * Drives the payroll totals through their form: which module offers the action, a run typed in by
 * keys that must build the tree of breaks, and the message shown when a run finds no payroll.
 */
#include "nPessoaNoBalcao.h"
#include "nTotaisDeTeste.h"
#include <QTreeWidget>

using FormDosTotais = PessoaNoBalcao<TotaisDeTeste>;

TEST_F(FormDosTotais, OnlyThePayrollHasItsActionAndARunShowsTheBreaks)
{
    for (const TnPerModulo modulo : {npmnFis, npmnFpa}) {
        TnActionList acoes;
        CriarActions(acoes, {}, {modulo});
        EXPECT_EQ(acoes.Procurar("actTnFpaDPListarFpaTotal") != nullptr, modulo == npmnFpa);
    }
    Empregado(1, 10);
    Empregado(2, 10, 2);
    Mostrar<TnDMPowerParam>("TnFpaDPListarFpaTotal");
    Teclar("1\n1\n");
    p->EdFocusedField("pCompet");
    Teclar("01032024\n1\n\nF\n");
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Dito(), "");
    auto *arvore = form->findChild<QTreeWidget *>("arvore");
    ASSERT_EQ(arvore->topLevelItemCount(), 1);
    EXPECT_EQ(arvore->topLevelItem(0)->text(0), "0001 - Aurora");
    ASSERT_EQ(arvore->topLevelItem(0)->childCount(), 2);
    // Selecting a node must carry cdsQuebra to the same break, since the rules read the totals of
    // the row it stands on.
    arvore->setCurrentItem(arvore->topLevelItem(0)->child(1));
    EXPECT_EQ(p->cdsQuebra["Codigo"].AsString(), "2");
}

TEST_F(FormDosTotais, AnEmptyListingSaysSo)
{
    Mostrar<TnDMPowerParam>("TnFpaDPListarFpaTotal");
    Teclar("1\n1\n");
    Tecla(Qt::Key_F9);
    EXPECT_NE(Dito().find("Não há folha calculada"), std::string::npos);
}
