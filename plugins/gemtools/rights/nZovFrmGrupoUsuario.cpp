/*
 * Shows a group's rights as a tree of modules, menus and actions, and changes them by toolbar,
 * context menu or key. All three ways lead to Escolher, which works out the new right of each
 * action below the current node and hands it to the data module. The rights wait there until the
 * row is posted. Whenever the data module loads rights it calls back, and Mostrar writes the text
 * and colour of every node anew. A second form puts the choice of a group above the grid of its
 * users.
 */
#include "nArvoreMenu.h"
#include "nDBGrid.h"
#include "nDialogos.h"
#include "nEstilo.h"
#include "nFrmCadGrid.h"
#include "nFrmOferecido.h"
#include "nPainelCampos.h"
#include "nPrograma.h"
#include "nZovDMGrupoUsuario_U.h"
#include <QAction>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLabel>
#include <QToolBar>
#include <QVBoxLayout>

using namespace nZovDMGrupoUsuario_U;

namespace {

// The order here is that of the toolbar, the context menu and the names in a combined right.
constexpr struct TnOpcao {
    TnDireito Direito;
    const char *Nome;
    Qt::Key Tecla;
} Opcoes[] = {
    {ndTotal, "Total", Qt::Key_T},
    {ndLer, "Leitura", Qt::Key_L},
    {ndIncluir, "Inclusão", Qt::Key_I},
    {ndAlterar, "Atualização", Qt::Key_A},
    {ndExcluir, "Exclusão", Qt::Key_E},
    {ndNenhum, "Nenhum", Qt::Key_N},
    {ndNaoInformado, "Não informado", Qt::Key_Backspace},
};

/// Whoever changes users and their groups has every right, and the log tells what others have written. Who is given a whole module, which
/// may list these too, isn't meant to have them by that.
const QStringList SoPorSi{"TnZovDMGrupoUsuario", "TnZovDMUsuarioGrupoUsu", "TnZovDMUsuario", "TnZovDPConsultaLog"};

// An exact match wins wherever it stands in the table, even after parts were gathered. Otherwise
// the parts are joined: inclusion with alteration gives "Inclusão, Atualização". Total is left out
// as a part, since it overlaps the single kinds of change.
QString NomeDoDireito(int direito)
{
    QStringList partes;
    for (const TnOpcao &opcao : Opcoes)
        if (opcao.Direito == direito)
            return opcao.Nome;
        else if (opcao.Direito != ndTotal && direito & opcao.Direito)
            partes << opcao.Nome;
    return partes.join(", ");
}

/// The group, and below it the tree of its rights. A choice holds for the current node and everything below it.
class TnFrmGrupoUsuario final : public TnFrmCadScrollBox {
public:
    // The module must be a TnZovDMGrupoUsuario, because the cast doesn't check it.
    explicit TnFrmGrupoUsuario(TnDM &modulo)
        : TnFrmCadScrollBox(modulo), grupo(static_cast<TnZovDMGrupoUsuario &>(modulo)), arvore(new TnArvoreMenu)
    {
        arvore->setHeaderLabels({"Menu", "Direito"});
        arvore->header()->setStretchLastSection(false);
        arvore->header()->setSectionResizeMode(0, QHeaderView::Stretch);
        arvore->setColumnWidth(1, 260);
        for (const auto &doModulo : grupo.Direitos().Modulos())
            arvore->AddRaiz(STR_nPerModulo(doModulo.Codigo), doModulo.Acoes);
        // Counts on at least one module being there.
        arvore->topLevelItem(0)->setExpanded(true);
        arvore->setCurrentItem(arvore->topLevelItem(0));

        auto *coluna = static_cast<QVBoxLayout *>(AreaDeTeclas()->layout());
        auto *campos = AreaDeTeclas()->findChild<TnPainelCampos *>();
        campos->setFixedHeight(campos->sizeHint().height());
        campos->AoTerminar = [this] { arvore->setFocus(); };
        coluna->addWidget(arvore, 1);
        coluna->addWidget(CriarLegenda());
        auto *regra = new QLabel("O que não for informado fica proibido, a menos que outro grupo do usuário o permita. Os cadastros de "
                                 "usuários e de grupos e a consulta do log só recebem direitos quando escolhidos um a um.");
        regra->setForegroundRole(QPalette::PlaceholderText);
        regra->setWordWrap(true);
        coluna->addWidget(regra);
        CriarAcao("AjudaItem", "Ajuda do item selecionado", "Shift+Ctrl+F1", [this] { arvore->MostrarAjudaItem(); });
        if (!EnderecoServico("Hulmo").isEmpty())
            CriarAcao("Central do Cliente", "Mostrar as permissões da central do cliente", "F6", [this] { MostrarCentral(); });
        grupo.AoMudarDireitos = [this] { Mostrar(); };
        Mostrar();
    }
    // The callback holds this form, so it must not stay behind in the data module.
    ~TnFrmGrupoUsuario() override { grupo.AoMudarDireitos = nullptr; }

private:
    /// The choices with their keys.
    QToolBar *CriarLegenda()
    {
        auto *legenda = new QToolBar;
        for (const TnOpcao &opcao : Opcoes) {
            const QKeySequence tecla(opcao.Tecla);
            QAction *acao = legenda->addAction(QString("%1 (%2)").arg(opcao.Nome, tecla.toString(QKeySequence::NativeText)));
            // The captured reference stays valid because Opcoes lives as long as the program.
            connect(acao, &QAction::triggered, this, [this, &opcao] { Escolher(opcao.Direito); });
            arvore->addAction(acao);
        }
        arvore->setContextMenuPolicy(Qt::ActionsContextMenu);
        // The letters are handled by the tree and aren't shortcuts of the actions, so a T typed in
        // a field of the group remains text.
        arvore->OnKeyDown = [this](QKeyEvent &tecla) {
            const auto opcao = std::ranges::find(Opcoes, tecla.key(), &TnOpcao::Tecla);
            // Shift makes no difference, but with another modifier, such as Ctrl, the key isn't
            // taken as a choice.
            if (opcao == std::end(Opcoes) || tecla.modifiers() & ~Qt::ShiftModifier)
                return false;
            Escolher(opcao->Direito);
            return true;
        };
        return legenda;
    }

    /// On request, so that the form doesn't wait for the network when it opens.
    void MostrarCentral()
    {
        // Throws if there are no permissions, before anything in the tree has changed.
        grupo.BuscarPermissoesDaCentral();
        // The root is added the first time only; later calls just show it again.
        if (!central)
            central = &arvore->AddRaiz("Central do Cliente (só vale o que for concedido)", grupo.Direitos().DaCentral());
        Mostrar();
        central->setExpanded(true);
        arvore->setCurrentItem(central);
        arvore->scrollToItem(central, QAbstractItemView::PositionAtTop);
        arvore->setFocus();
    }

    void Escolher(TnDireito escolha)
    {
        // What is still being typed in the group's fields has to be accepted before its rights
        // change.
        if (!arvore->currentItem() || !ConfirmarDigitacao())
            return;
        auto acoes = TnArvoreMenu::Acoes(*arvore->currentItem());
        const auto cadastro = [](const TnAction *acao) { return TipoDireito(*acao) == ntdCadastro; };
        const auto atual = [&](const TnAction *acao) { return grupo.Direitos().Direito(*acao); };
        // What they have can be taken away with the module's.
        if (!TnArvoreMenu::Acao(arvore->currentItem()) && escolha & ndTotal)
            std::erase_if(acoes, [&](const TnAction *acao) {
                // From a module or a menu, total isn't passed on to these. A single kind of change
                // keeps them in the list only where they have it already, so that switching it off
                // reaches them and switching it on changes nothing.
                return SoPorSi.contains(acao->Classe) && (escolha == ndTotal || !(atual(acao) & escolha));
            });
        // A single kind of change is switched on, or off where all registries have it.
        const bool parcial = escolha != ndTotal && escolha & ndTotal;
        // Decided once, before the loop changes anything, so that all the actions go the same way.
        // If one of two registries has inclusion, the first choice gives it to both and the second
        // takes it from both. What is no registry doesn't stand in the way of switching off.
        const bool retirar = std::ranges::all_of(acoes, [&](const TnAction *acao) { return !cadastro(acao) || atual(acao) & escolha; });
        Executar([&] {
            // For a single kind of change, only registries are touched, and their other kinds are
            // kept. Taking away the last kind leaves reading, not a prohibition: a registry with
            // just alteration ends as ndLer. Every other choice replaces the right as a whole,
            // with reading translated by SoParaLer for what is no registry.
            for (const TnAction *acao : acoes)
                if (const int resto = retirar ? atual(acao) & ndTotal & ~escolha : (atual(acao) & ndTotal) | escolha;
                    parcial && cadastro(acao))
                    grupo.SetDireito(*acao, resto ? resto : ndLer);
                else if (!parcial)
                    grupo.SetDireito(*acao, escolha == ndLer && !cadastro(acao) ? SoParaLer(*acao) : escolha);
        });
        Mostrar();
    }

    /// Of what is no registry, reading leaves the consultations and the reports: a process may write. One's own password is one's own.
    static TnDireito SoParaLer(const TnAction &acao)
    {
        if (acao.Classe == "TnZovDPAlterarSenhaUsuario")
            return ndTotal;
        // Where the class can't be found, the type of the action decides instead.
        const TnClasse *classe = ProcurarClasse(acao.Classe);
        return (classe ? classe->Declaracao.TipoObjeto == 2 : TipoDireito(acao) == ntdAcesso) ? ndTotal : ndNenhum;
    }

    void Mostrar()
    {
        // The whole tree is gone through, because one action also counts in the text of every menu
        // above it.
        for (QTreeWidgetItemIterator no(arvore); *no; ++no) {
            std::set<int> direitos;
            for (const TnAction *acao : TnArvoreMenu::Acoes(**no))
                direitos.insert(grupo.Direitos().Direito(*acao));
            // A node with differing rights, or with no actions at all, takes 0 here. The first is
            // labelled "Vários", and the colour of both is that of 0.
            const int direito = direitos.size() == 1 ? *direitos.begin() : 0;
            (*no)->setText(1, direitos.size() > 1 ? "Vários" : NomeDoDireito(direito));
            (*no)->setForeground(1, direito == ndNenhum ? Estilo::Erro : direito > ndNenhum ? Estilo::Destaque : Estilo::TextoFraco);
        }
    }

    TnZovDMGrupoUsuario &grupo;
    TnArvoreMenu *arvore;
    // Null until the permissions are first asked for; the tree owns the item.
    QTreeWidgetItem *central = nullptr;
};

class TnFrmUsuarioGrupoUsu final : public TnFrmCadGrid {
public:
    explicit TnFrmUsuarioGrupoUsu(TnDM &modulo) : TnFrmCadGrid(modulo)
    {
        TnpqPowerParam &grupo = static_cast<TnZovDMUsuarioGrupoUsu &>(modulo).Seletor;
        grupo.CriarForm();
        seletor = new TnPainelCampos(grupo, this);
        seletor->setFixedHeight(seletor->sizeHint().height());
        seletor->AoTerminar = [this] { FocarInicio(); };
        seletor->addActions(AreaDeTeclas()->actions()); // the list's keys work above it too
        Corpo()->insertWidget(0, seletor);
    }
    void Iniciar() override { seletor->FocarPrimeiro(); }

protected:
    /// A group that is still being typed is the one that is meant.
    bool LargarLinha() override { return seletor->Confirmar() && TnFrmCadGrid::LargarLinha(); }
    // The group's code is hidden in the grid, yet the data module names it in the error for a
    // missing group. The focus then goes to the selector, where the group can be entered.
    void Focar(TField &campo) override { campo.Visible ? TnFrmCadGrid::Focar(campo) : Iniciar(); }

private:
    TnPainelCampos *seletor;
};

const TnFrmOferecido<TnFrmGrupoUsuario> grupos("TnFrmGrupoUsuario");
const TnFrmOferecido<TnFrmUsuarioGrupoUsu> usuarios("TnFrmUsuarioGrupoUsu");

}
