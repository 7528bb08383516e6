/*
 * Shows the actions in a tree with their categories, and edits the current one in a field below
 * it. The form keeps no categories itself: each edit goes to SetCategoria and the texts are read
 * back through Categoria. Keys pressed in the tree pass through Digitar, which hands them to the
 * field. When the module reloads, AoMudar redraws both the tree and the field.
 */
#include "nArvoreMenu.h"
#include "nConfirma.h"
#include "nFrmOferecido.h"
#include "nPrograma.h"
#include "nZovDPPelvoCategoria_U.h"
#include <QFormLayout>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QUrl>

using namespace nZovDPPelvoCategoria_U;

namespace {

/// The tree of the menus, and below it the category of the current item. Typing on an item goes there, and Enter comes back.
class TnZovFrmPelvoCategoria final : public TnFrmVisual {
public:
    // The cast isn't checked, so this form may only be opened for a TnZovDPPelvoCategoria.
    explicit TnZovFrmPelvoCategoria(TnDM &modulo) : TnFrmVisual(modulo), processo(static_cast<TnZovDPPelvoCategoria &>(modulo))
    {
        CriarBotoesDoModulo();
        CriarAcao("Ajuda do Item selecionado", "Ajuda do Item selecionado", "Shift+Ctrl+F1", [this] { MostrarAjuda(); });
        arvore->setHeaderLabels({"Menu", "Categoria"});
        arvore->header()->setStretchLastSection(false);
        arvore->header()->setSectionResizeMode(0, QHeaderView::Stretch);
        arvore->setColumnWidth(1, 260);
        for (const auto &[codigo, acoes] : processo.Acoes)
            arvore->AddRaiz(STR_nPerModulo(codigo), acoes);
        arvore->setCurrentItem(arvore->topLevelItem(0));
        arvore->OnKeyDown = [this](QKeyEvent &tecla) { return Digitar(tecla); };
        categoria->setMaxLength(30);
        auto *linha = new QFormLayout;
        linha->addRow("Categoria Pelvo", categoria);
        Corpo()->addWidget(arvore, 1);
        Corpo()->addLayout(linha);

        connect(arvore, &QTreeWidget::currentItemChanged, this, [this] { MostrarAtual(); });
        // textEdited comes from editing and not from setText, so MostrarAtual can fill the field
        // without recording a change. Atual() isn't null here, because the field is disabled on an
        // item without an action.
        connect(categoria, &QLineEdit::textEdited, this, [this](const QString &texto) {
            processo.SetCategoria(*Atual(), texto);
            // The whole tree is redrawn because the same action may stand under other modules too.
            MostrarTodas();
        });
        connect(categoria, &QLineEdit::returnPressed, this, [this] { arvore->setFocus(); });
        Formulario().AoMudar = [this] {
            MostrarTodas();
            MostrarAtual();
        };
        // Fills the tree for the first time, so AoMudar has to be set before it.
        Formulario().Atualizar();
    }
    // The base class deletes the tree after this class's members are gone. A change of current
    // item during that deletion would otherwise still call MostrarAtual.
    ~TnZovFrmPelvoCategoria() override { disconnect(arvore, nullptr, this, nullptr); }

    void Iniciar() override { arvore->setFocus(); }

    bool PodeFechar() override
    {
        if (!processo.TemAlteracao())
            return true;
        const TnAoSair resposta = PerguntarAoSair(processo.Caption() + ": deseja gravar as alterações?");
        if (resposta == TnAoSair::Gravar)
            Executar([this] { processo.ExecutarPeloUsuario(); });
        // After saving, the form closes only if mudadas was emptied, which happens at the end of
        // the module's Executar. If that wasn't reached, or the user cancelled, the form stays
        // open.
        return resposta == TnAoSair::Descartar || !processo.TemAlteracao();
    }

private:
    const TnAction *Atual() const { return TnArvoreMenu::Acao(arvore->currentItem()); }

    // Returns true when the key was used here, and false to leave it to the tree. Items without an
    // action leave every key to the tree.
    bool Digitar(QKeyEvent &tecla)
    {
        const bool letra = !tecla.text().isEmpty() && tecla.text()[0].isPrint(), apaga = tecla.key() == Qt::Key_Delete;
        if (!Atual() || !(letra || apaga || tecla.key() == Qt::Key_F2 || tecla.key() == Qt::Key_Return))
            return false;
        // With everything selected, the insert replaces the old text: on "Fiscal", typing R leaves
        // "R" with the cursor behind it. F2 and Enter insert nothing and leave the text selected.
        // The insert counts as an edit, so it reaches SetCategoria by the signal.
        categoria->selectAll();
        if (letra || apaga)
            categoria->insert(letra ? tecla.text() : QString());
        // After Delete the focus stays in the tree, so that several items can be cleared one after
        // another.
        if (!apaga)
            categoria->setFocus();
        return true;
    }

    void MostrarAtual()
    {
        categoria->setEnabled(Atual());
        categoria->setText(Atual() ? processo.Categoria(*Atual()) : QString());
    }

    void MostrarTodas()
    {
        for (QTreeWidgetItemIterator no(arvore); *no; ++no)
            if (const TnAction *acao = TnArvoreMenu::Acao(*no))
                (*no)->setText(1, processo.Categoria(*acao));
    }

    void MostrarAjuda() const
    {
        if (!Atual())
            return;
        const QString ajuda = EnderecoServico("Ajuda");
        if (ajuda.isEmpty())
            throw Exception("O endereço da ajuda não está configurado.");
        // The page is named after the action without its first four characters: nActAbrir gives
        // Abrir.htm.
        AbrirPagina(ajuda + u'/' + QUrl::toPercentEncoding(Atual()->Name.mid(4)) + ".htm");
    }

    // The module isn't owned by the form. The two widgets below get their Qt parent when the
    // constructor puts them in the layout.
    TnZovDPPelvoCategoria &processo;
    TnArvoreMenu *arvore = new TnArvoreMenu;
    QLineEdit *categoria = new QLineEdit;
};

const TnFrmOferecido<TnZovFrmPelvoCategoria> oferta("TnZovFrmPelvoCategoria");

}
