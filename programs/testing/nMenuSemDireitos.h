#pragma once
#include "nControleDireitoUsuario.h"
#include "nDMConexao.h"
#include "nDireitoModulo.h"
#include "nDialogos.h"
#include "nFrmMenu.h"
#include "nFrmVisual.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUsuarioLimitado.h"
#include <QMenuBar>

/// Those of some classes in which the user may do this. The first two open from fields only, the others from one program's menu.
inline QString Abertas(TnDireito direito)
{
    QStringList abertas;
    for (const char *nome : {"TnMobDMInteressado", "TnZovDMUsuarioRobo", "TnZovDMEmpresa", "TnZovDPExcluirEmpresa", "TnZovDMOpcaoSistema"})
        if (const TnClasse *classe = ProcurarClasse(nome); classe && UsuarioPode(*classe, direito))
            abertas << classe->Nome;
    return abertas.join(u' ');
}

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
        EXPECT_EQ(Abertas(ndLer), "") << usuario;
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

/// A user whose group has everything that the editor of rights lists finds all that the administrator finds, and every window opens,
/// also those to which only fields lead.
template <class Menu> void ConferirMenuComTodosOsDireitos(const std::map<QString, Variant> &escolha, const QString &soPorCampos)
{
    EntrarSemDireitos({}, 9, 9);
    TnRespostas respostas;
    Menu menu;
    menu.FormCreate();
    menu.FormActivate();
    TnDMDireitoUsuario::Gravar(9, PegarModuloAtual(), {});
    TnDireitosDoGrupo direitos;
    direitos.Carregar(9);
    for (const auto &modulo : direitos.Modulos())
        for (const TnAction &acao : modulo.Acoes)
            direitos.SetDireito(acao, ndTotal);
    direitos.Gravar(9);
    DireitoUsuario().Atualizar();
    for (const auto &[nome, valor] : escolha)
        Selecao().SetParam(nome, valor);
    menu.CriarMenus();
    EXPECT_EQ(Abertas(ndAlterar), soPorCampos);
    int abertas = 0;
    for (size_t i = 0; i < MenuActions().Itens().size(); ++i) {
        TnAction &acao = *MenuActions().Itens()[i];
        if (!acao.CriarMenu || acao.Classe.isEmpty())
            continue;
        respostas.Perguntas.clear();
        acao.Execute();
        EXPECT_FALSE(respostas.Perguntas.join(u' ').contains("direito de"))
            << acao.Name.toStdString() << ": " << respostas.Perguntas.join(u' ').toStdString();
        abertas += menu.FormAtivo() != nullptr;
        while (menu.FormAtivo())
            DestruirDM(&menu.FormAtivo()->Modulo());
    }
    EXPECT_GT(abertas, 100);
    nDMConexao.CodigoUsuario = 0;
    DireitoUsuario().Atualizar();
}
