/*
 * Shows the window in which menu objects get their activity and form type. The constructor builds
 * a tree with one root per module and one column per kind of assignment. Escolher puts a choice
 * into the module's pending changes, AbrirNodes writes the texts of the tree anew from them, and
 * Gravar runs the module to store them. Until then they exist only in memory, so PodeFechar asks
 * before the window goes.
 */
#include "nArvoreMenu.h"
#include "nConfirma.h"
#include "nFrmOferecido.h"
#include "nOrgDPControlesTempoImpressao_U.h"
#include "nPrograma.h"
#include <QAction>
#include <QBoxLayout>
#include <QHeaderView>

using namespace nOrgDPControlesTempoImpressao_U;

namespace {

/// The menus of all modules, with the activity of each object and the form type of each report. A choice holds for the current
/// node and everything below it.
class TnOrgFPControlesTempoImpressao final : public TnFrmVisual {
public:
    explicit TnOrgFPControlesTempoImpressao(TnDM &modulo)
        : TnFrmVisual(modulo), processo(static_cast<TnOrgDPControlesTempoImpressao &>(modulo)), modulos(processo.CriarActions()),
          colunas{{1, "Atividade", processo.Atividades, npqDBXDataModelGetAtividade},
                  {2, "Formulário", processo.Formularios, npqDBXDataModelGetTipoRelatorio}},
          arvore(new TnArvoreMenu)
    {
        TnAcaoForm &gravar = *Formulario().FindAction("ActionExecutar");
        // The button goes through this window's Gravar and not straight to the module, so that the
        // texts are refreshed after the run.
        gravar.OnExecute = [this] { Gravar(); };
        CriarBotoesDoModulo();
        arvore->addAction(CriarAcao("Atividade", "Escolher a atividade", "F2; Enter", [this] { Escolher(colunas[0]); }));
        arvore->addAction(CriarAcao("Formulário", "Escolher o tipo de formulário dos relatórios", "F3", [this] { Escolher(colunas[1]); }));
        CriarAcao("AjudaItem", "Ajuda do Item selecionado", "Shift+Ctrl+F1", [this] { arvore->MostrarAjudaItem(); });

        arvore->setContextMenuPolicy(Qt::ActionsContextMenu);
        arvore->setHeaderLabels({"Menu", colunas[0].Caption, colunas[1].Caption});
        arvore->header()->setStretchLastSection(false);
        arvore->header()->setDefaultSectionSize(240);
        arvore->header()->setSectionResizeMode(0, QHeaderView::Stretch);
        for (const auto &doModulo : modulos) {
            // The roots have to keep the order of modulos, because Objetos finds the module by the
            // index of the root.
            QTreeWidgetItem &raiz = arvore->AddRaiz(STR_nPerModulo(doModulo.Codigo), doModulo.Acoes);
            if (doModulo.Codigo == PegarModuloAtual()) {
                raiz.setExpanded(true);
                arvore->setCurrentItem(&raiz);
            }
        }
        Corpo()->addWidget(arvore, 1);
        AbrirNodes();
    }

    void Iniciar() override { arvore->setFocus(); }

    bool PodeFechar() override
    {
        const auto pendente = [this] { return !processo.Atividades.Mudadas.empty() || !processo.Formularios.Mudadas.empty(); };
        if (!pendente())
            return true;
        const TnAoSair resposta = PerguntarAoSair(Formulario().Caption + ": deseja gravar as alterações?");
        if (resposta == TnAoSair::Gravar)
            Executar([this] { Gravar(); });
        // The pending changes are looked at again after saving: the window closes only when the
        // run has emptied both sets. An answer that neither saves nor discards leaves them as they
        // are, and the window stays open.
        return resposta == TnAoSair::Descartar || !pendente();
    }

private:
    struct TnColuna {
        int Posicao;
        const char *Caption;
        TnAtribuicoes &Atribuicoes;
        QStringList (*Opcoes)();
    };

    void Gravar()
    {
        processo.ExecutarPeloUsuario();
        AbrirNodes();
    }

    // An object is a module and a code together, so the climb to the root is needed to tell the
    // same action in two modules apart. For form types the actions that are not reports are left
    // out, and the list may be empty. The column is recognised by its address: pass an element of
    // colunas, not a copy.
    std::vector<TnAtribuicoes::TnObjeto> Objetos(QTreeWidgetItem *no, const TnColuna &coluna) const
    {
        QTreeWidgetItem *raiz = no;
        while (raiz->parent())
            raiz = raiz->parent();
        std::vector<TnAtribuicoes::TnObjeto> objetos;
        for (const TnAction *acao : TnArvoreMenu::Acoes(*no))
            if (&coluna == &colunas[0] || processo.EhRelatorio(*acao))
                objetos.emplace_back(modulos[size_t(arvore->indexOfTopLevelItem(raiz))].Codigo, acao->CodigoObjeto());
        return objetos;
    }

    void Escolher(const TnColuna &coluna)
    {
        QTreeWidgetItem *no = arvore->currentItem();
        if (!no || Objetos(no, coluna).empty())
            return;
        const QStringList opcoes = QStringList{"(sem)"} + coluna.Opcoes();
        // "(sem)" is option 0, so real options start at 1 and a negative answer means that nothing
        // was chosen. An empty text or "Vários" is not among the options; the -1 from indexOf then
        // becomes 0 and "(sem)" is preselected.
        const int escolhida = nInputQueryListBox(coluna.Caption, opcoes, std::max(0, int(opcoes.indexOf(no->text(coluna.Posicao)))));
        if (escolhida < 0)
            return;
        for (const auto &objeto : Objetos(no, coluna))
            coluna.Atribuicoes.Mudadas[objeto] = escolhida ? std::optional(Codigo(opcoes[escolhida])) : std::nullopt;
        AbrirNodes();
    }

    // Takes the number before the first separator: "12 - Visita - externa" gives 12.
    static int64_t Codigo(const QString &opcao) { return opcao.section(SeparadorChave, 0, 0).toLongLong(); }

    void AbrirNodes()
    {
        for (const TnColuna &coluna : colunas) {
            std::map<std::optional<int64_t>, QString> textos;
            for (const QString &opcao : coluna.Opcoes())
                textos[Codigo(opcao)] = opcao;
            for (QTreeWidgetItemIterator no(arvore); *no; ++no) {
                // Gathers the different values below the node, with no assignment counting as a
                // value too. Objects with 3 and 3 show the text of option 3; 3 and none show
                // "Vários". Where no object has one, the empty key finds an empty text.
                std::set<std::optional<int64_t>> codigos;
                for (const auto &objeto : Objetos(*no, coluna))
                    codigos.insert(coluna.Atribuicoes.Ler(objeto));
                (*no)->setText(coluna.Posicao, codigos.empty() ? "" : codigos.size() > 1 ? "Vários" : textos[*codigos.begin()]);
            }
        }
    }

    // Has to stay declared before modulos and colunas: members are initialised in this order, and
    // colunas keeps references into the module.
    TnOrgDPControlesTempoImpressao &processo;
    const std::vector<TnOrgDPControlesTempoImpressao::TnModulo> modulos;
    const TnColuna colunas[2];
    TnArvoreMenu *arvore;
};

const TnFrmOferecido<TnOrgFPControlesTempoImpressao> oferta("TnOrgFPControlesTempoImpressao");

}
