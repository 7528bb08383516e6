/*
 * Opens the menus of two programs, one after the other, and checks that a class declaring a
 * visible menu entry is shown by at least one of them. Abrir collects two sets over both calls:
 * the classes that the menu shows, and those that the open packages offer. The test compares them
 * only at the end, so a class that one program offers and the other shows is accepted.
 */
#include "ledgermenuSMenu_U.h"
#include "nAplicacaoDeTeste.h"
#include "nBancoDeTeste.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "realtymenuSMenu_U.h"
#include <QApplication>
#include <QScopeGuard>
#include <set>

namespace {

class Doors : public ComJanelas<BancoDeTeste, QApplication> {
protected:
    void TearDown() override
    {
        Programa() = {};
        BancoDeTeste::TearDown();
    }
    /// Opens the program's menu, notes what it shows, and closes its plug-ins again. What a setting brings along is set.
    template <class T> void Abrir()
    {
        const std::tuple<const char *, const char *, const char *> ajustes[] = {{"Config", "consulta.lgpd", "1"},
                                                                                {"Config", "BaseEstatistica.txt", "1"},
                                                                                {"Caminhos", "Logs", "/"},
                                                                                {"Suporte", "Banco", "central"}};
        for (const auto &[secao, chave, valor] : ajustes)
            CriarINIProduto().Gravar(secao, chave, valor);
        // Removes the settings again even if opening the menu throws, so that they don't reach
        // later tests.
        const auto repor = qScopeGuard([&] {
            for (const auto &[secao, chave, valor] : ajustes)
                CriarINIProduto().Apagar(secao, chave);
        });
        TnRespostas respostas;
        T menu;
        AbrirPacotes({}); // they are closed, whatever happens
        menu.FormCreate();
        menu.FormActivate();
        EXPECT_EQ(respostas.Perguntas.join(u'\n').toStdString(), "");
        std::map<QStringList, QString> entradas;
        for (const auto &acao : MenuActions().Itens())
            if (acao->CriarMenu) {
                mostradas.insert(acao->Classe);
                // try_emplace keeps the class that took the path first. The same class twice on
                // one path passes, while two classes that read alike to the user fail as twins.
                EXPECT_EQ(entradas.try_emplace(acao->Caminho(), acao->Classe).first->second, acao->Classe) << "twins";
            }
        // Has to be read while the packages are still open, before they are closed below.
        for (const auto &classe : nClassList())
            if (std::ranges::any_of(classe->Declaracao.Menus, &TnMenuItem::CriarMenu))
                oferecidas.insert(classe->Nome);
        DestruirTodosDM();
        while (!PacotesAbertos().isEmpty())
            FecharPacote(PacotesAbertos().last());
    }
    std::set<QString> mostradas, oferecidas;
};

}

TEST_F(Doors, WhatHasAVisibleEntryStandsInTheMenuOfOneOfThePrograms)
{
    Programa().Produto = 2;
    Programa().Modulo = npmnMob;
    Abrir<realtymenuSMenu_U::TnMobSMenu>();
    ledgermenuSMenu_U::ConfigurarPrograma();
    Abrir<ledgermenuSMenu_U::TnZovSMenu>();
    for (const QString &classe : oferecidas)
        EXPECT_TRUE(mostradas.contains(classe)) << qPrintable(classe);
}
