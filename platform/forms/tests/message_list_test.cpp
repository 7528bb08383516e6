/*
 * Checks that a tree view follows its message list when all is opened or closed, and that the list
 * can outlive the view.
 */
#include "nFraListaMensagem.h"
#include <QTreeWidget>

TEST(MessageList, OpensAndClosesAlsoWhatWasNotDrawnYet)
{
    TnListaMensagem lista;
    {
        TnFraListaMensagem quadro(lista);
        const auto *arvore = quadro.findChild<QTreeWidget *>();
        // The inner Add runs first and returns the parent, so the tree has one top item.
        lista.Add(ntMsgAviso, "Filial", &lista.Add(ntMsgInformacao, "Empresa"));
        for (const bool aberta : {true, false}) {
            lista.Expandir(aberta);
            ASSERT_EQ(arvore->topLevelItemCount(), 1);
            EXPECT_EQ(arvore->topLevelItem(0)->isExpanded(), aberta);
        }
    }
    lista.Expandir(true); // nothing shows it any more
}
