/*
 * Shows the sequence editor as a form: a tree of the sequences on the left, and the name parts,
 * reports and parameters of the open one on the right. The user's actions go to the
 * TnDPGeradorSeqRelatorio module, which answers through two callbacks: AoMudar enables the grids,
 * and AoMudarArquivos builds the tree again. Choosing a node opens its file, after any text still
 * being typed and any changes have been dealt with. The form refers to the module without owning
 * it.
 */
#include "nDBGrid.h"
#include "nDPGeradorSeqRelatorio_U.h"
#include "nFrmOferecido.h"
#include "nPainelCampos.h"
#include "nPrograma.h"
#include <QAction>
#include <QPointer>
#include <QSplitter>
#include <QTreeWidget>
#include <QVBoxLayout>

using namespace nDPGeradorSeqRelatorio_U;

namespace {

/// The sequences in a tree, and beside it the one that is being edited.
class TnFrmGeradorSeqRelatorio final : public TnFrmVisual {
public:
    explicit TnFrmGeradorSeqRelatorio(TnDM &modulo)
        : TnFrmVisual(modulo), gerador(static_cast<TnDPGeradorSeqRelatorio &>(modulo)), arvore(new QTreeWidget),
          nomes(new TnPainelCampos(gerador)), relatorios(new TnDBGrid), parametros(new TnDBGrid)
    {
        CriarBotoesDoModulo();
        CriarArvore();
        CriarGrids();
        nomes->AoTerminar = [this] { relatorios->setFocus(); };
        auto *edicao = new QSplitter(Qt::Vertical), *tudo = new QSplitter;
        for (QWidget *parte : std::initializer_list<QWidget *>{nomes, relatorios, parametros})
            edicao->addWidget(parte);
        edicao->setSizes({nomes->sizeHint().height(), 250, 250});
        tudo->addWidget(arvore);
        tudo->addWidget(edicao);
        tudo->setSizes({250, 750});
        Corpo()->addWidget(tudo, 1);

        gerador.AoMudarArquivos = [this] { MontarArvore(); };
        gerador.AoMudar = [this] {
            const bool aberta = gerador.Estado() != tpsNenhum;
            if (!aberta)
                arvore->setFocus();
            relatorios->setEnabled(aberta);
            parametros->setEnabled(aberta);
        };
        // The module may have set its state before this callback existed, so it is called once by
        // hand to bring the grids into line.
        gerador.AoMudar();
        MontarArvore();
        // The save button has to work for a name that is still being typed.
        for (int i = 0; i < gerador.GetCount(); ++i)
            gerador.GetParams(i).Campo.Definicao.OnDigitar = [this](TField &campo, const QString &) {
                // The first keystroke sets the change mark; later ones find it set and do nothing
                // more.
                if (!gerador.Alterada())
                    gerador.npqPowerParamParamChange(TnpqParamItem(campo));
            };
    }

    ~TnFrmGeradorSeqRelatorio() override
    {
        // These callbacks hold a pointer to the form, and the module can outlive it, so they are
        // taken back here.
        gerador.AoMudar = gerador.AoMudarArquivos = nullptr;
        for (int i = 0; i < gerador.GetCount(); ++i)
            gerador.GetParams(i).Campo.Definicao.OnDigitar = nullptr;
        delete parametros; // an open cell still speaks to this form while it closes
    }

    void Iniciar() override { arvore->setFocus(); }

    bool ConfirmarDigitacao() override
    {
        // A cell whose value is refused stays open and nothing else is confirmed. An accepted one
        // is closed, and celula is cleared before that, so nothing reaches the control through it
        // while it goes.
        if (celula && !celula->Confirmar())
            return false;
        if (celula)
            parametros->FecharEditor(*std::exchange(celula, nullptr));
        return nomes->Confirmar();
    }

    bool PodeFechar() override
    {
        bool pode = false;
        if (ConfirmarDigitacao())
            Executar([&] {
                Formulario().OnCloseQuery();
                // Reached only if OnCloseQuery returns. If the user chooses to stay or the save
                // fails, it throws, pode remains false and the form stays open.
                pode = true;
            });
        return pode;
    }

protected:
    void Focar(TField &campo) override { nomes->Focar(campo); }

private:
    // The root, the folders and the node of a new sequence carry no file, so choosing one of them
    // gives an empty name and leaves the editor idle.
    static QString Arquivo(const QTreeWidgetItem *no) { return no ? no->data(0, Qt::UserRole).toString() : QString(); }

    void CriarArvore()
    {
        arvore->setHeaderHidden(true);
        arvore->setContextMenuPolicy(Qt::ActionsContextMenu);
        auto *nova = new QAction("Nova Sequência", arvore);
        connect(nova, &QAction::triggered, this, [this] { Executar([this] { gerador.Nova(); }); });
        arvore->addAction(nova);
        // Saving on the way makes the nodes anew: not while the tree still speaks of one.
        connect(arvore, &QTreeWidget::currentItemChanged, this, [this](QTreeWidgetItem *no) {
            // The file name is taken now, because the node may no longer exist when the queued
            // call runs.
            if (!montando)
                QMetaObject::invokeMethod(this, [this, arquivo = Arquivo(no)] { Selecionar(arquivo); }, Qt::QueuedConnection);
        });
        connect(arvore, &QTreeWidget::itemActivated, this, [this] { nomes->FocarPrimeiro(); });
    }

    void Selecionar(const QString &arquivo)
    {
        // Read beforehand, since selecting clears the mark. The tree is built again if there were
        // changes, which may have renamed a file or dropped the node of a new sequence, and also
        // if the selection failed, so that the current node is again the one being edited.
        const bool alterada = gerador.Alterada();
        bool aberta = false;
        Executar([&] {
            gerador.Selecionar(arquivo);
            aberta = true;
        });
        if (alterada || !aberta)
            MontarArvore();
    }

    void CriarGrids()
    {
        relatorios->PodeOrdenar = parametros->PodeOrdenar = false;
        // The caption column is disabled in its definition, so only the grouping can be changed,
        // and only where there is a row.
        parametros->Editores.PodeAlterar = [](const TField &campo) { return campo.Definicao.Enabled && !campo.DataSet().IsEmpty(); };
        parametros->Editores.Criar = [this](TField &campo, QWidget *lugar) {
            // The open editor is remembered so that ConfirmarDigitacao can finish it before a save
            // or a close.
            return celula = new TnFraControle(gerador, campo, lugar, true);
        };
        parametros->Editores.Gravar = [](TField &, QWidget &controle) {
            if (!static_cast<TnFraControle &>(controle).Confirmar())
                Abort(); // the control has said why
        };
        relatorios->SetDataSet(&gerador.nClientDataSet, gerador.ClassName());
        parametros->SetDataSet(&gerador.nClientDataSetParametro, gerador.ClassName() + "Parametros");
    }

    void MontarArvore()
    {
        // Clearing the tree and setting the current node both raise currentItemChanged; the flag
        // keeps them from being taken for a choice by the user.
        montando = true;
        arvore->clear();
        auto *raiz = new QTreeWidgetItem(arvore, {PastaDoModulo(PegarModuloAtual())});
        QTreeWidgetItem *atual = raiz;
        std::map<QStringList, QTreeWidgetItem *> pastas;
        for (const TnArquivoRelatorio &sequencia : gerador.Sequencias()) {
            QTreeWidgetItem *pai = raiz;
            for (qsizetype i = 0; i < sequencia.Pastas.size(); ++i) {
                // The key is the whole path so far: for folders A and B it is {A}, then {A, B}.
                // Folders of the same name under different parents stay apart, and the reference
                // stores a new node in the map for the next sequence.
                QTreeWidgetItem *&pasta = pastas[sequencia.Pastas.first(i + 1)];
                pai = pasta ? pasta : pasta = new QTreeWidgetItem(pai, {sequencia.Pastas[i]});
            }
            auto *no = new QTreeWidgetItem(pai, {QString("%1 %2").arg(sequencia.Posicao).arg(sequencia.Action().Caption)});
            no->setData(0, Qt::UserRole, sequencia.Arquivo);
            if (sequencia.Arquivo == gerador.Arquivo())
                atual = no;
        }
        // The new sequence gets a blank node, which becomes the current one. In other cases it is
        // the node of the open file or, without one, the root.
        if (gerador.Estado() == tpsCriando)
            atual = new QTreeWidgetItem(raiz);
        arvore->expandAll();
        arvore->setCurrentItem(atual);
        montando = false;
    }

    TnDPGeradorSeqRelatorio &gerador;
    QTreeWidget *arvore;
    TnPainelCampos *nomes;
    TnDBGrid *relatorios, *parametros;
    QPointer<TnFraControle> celula; ///< the one that is open
    bool montando = false;
};

// Offers the form under this name as soon as the plugin's static objects are constructed.
const TnFrmOferecido<TnFrmGeradorSeqRelatorio> oferta("TnFrmGeradorSeqRelatorio");

}
