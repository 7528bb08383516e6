#pragma once
#include "nControleDireitoUsuario.h"
#include "nDMConexao.h"
#include "nDialogos.h"
#include "nFrmMenu.h"
#include "nPrograma.h"
#include "nUsuarioLimitado.h"
#include <QMenuBar>

/// A user whose groups deny everything, and one who is in no group, find an empty menu, and no key or button opens an entry.
template <class Menu> void ConferirMenuSemDireitos()
{
    for (const int usuario : {7, 8}) {
        EntrarSemDireitos({}, usuario);
        if (usuario == 8)
            ExecutarSQLDireto("delete from USUARIOGRUPOUSU where CODIGOUSUARIO = 8");
        TnRespostas respostas;
        Menu menu;
        menu.FormCreate();
        menu.FormActivate();
        if (usuario == 7) {
            TnActionList acoes;
            for (const TnPerModulo modulo : ModulosAtivos())
                CriarActionsDireitos(acoes, modulo);
            for (const char *pedido : {"DireitoPodeAgendarCompromisso", "DireitoInteressado", "dirSatisfAtend"})
                EXPECT_TRUE(acoes.Procurar(pedido)) << pedido << " is asked for, and nobody could give it";
            TnDMDireitoUsuario::TnDireitos nenhum;
            for (const auto &acao : acoes.Itens())
                if (acao->ControlaDireito)
                    nenhum[acao->CodigoObjeto()] = ndNenhum;
            for (const TnPerModulo modulo : ModulosAtivos())
                TnDMDireitoUsuario::Gravar(7, modulo, nenhum);
        }
        DireitoUsuario().Atualizar();
        menu.CriarMenus();
        QStringList entradas;
        for (const QAction *acao : menu.menuBar()->actions())
            entradas << acao->text();
        EXPECT_EQ(entradas.join(u'\n').toStdString(), "") << usuario;
        for (const auto &acao : MenuActions().Itens())
            if (acao->CriarMenu && !acao->Classe.isEmpty()) {
                respostas.Perguntas.clear();
                acao->Execute();
                EXPECT_TRUE(!menu.FormAtivo() && !respostas.Perguntas.isEmpty()) << acao->Name.toStdString();
            }
        nDMConexao.CodigoUsuario = 0;
        DireitoUsuario().Atualizar();
    }
}
