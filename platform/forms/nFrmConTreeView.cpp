/*
 * Shows a consultation as a tree, built from rows that name the code of the row above them. Each
 * item carries the bookmark of its row, and a map leads from bookmark to item, so that the current
 * row can be followed both ways. A data change builds the whole tree again and then selects the
 * current row. While the code itself changes the tree, a flag keeps its signals from moving the
 * dataset.
 */
#include "nFrmConTreeView.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include <QKeyEvent>
#include <QStyle>
#include <QTreeWidget>

namespace {

/// Leaves letters to the search; Enter and arrows are the tree's own.
class TnVistaArvore : public QTreeWidget {
public:
    TnVistaArvore()
    {
        setHeaderHidden(true);
        setExpandsOnDoubleClick(false);
        QPalette cores = palette();
        cores.setColor(QPalette::Highlight, Estilo::LinhaAtual);
        cores.setColor(QPalette::HighlightedText, Estilo::Texto);
        setPalette(cores);
    }
    std::function<void(const QString &texto)> AoDigitar;

protected:
    // Printable text goes to the search unless Ctrl, Alt or the like is held. Space and "+", "-",
    // "*" stay with the tree, which opens and closes branches with them. AoDigitar must be set
    // before the first key arrives, since calling an empty std::function throws.
    void keyPressEvent(QKeyEvent *evento) override
    {
        const QString texto = evento->text();
        if (!texto.isEmpty() && texto[0].isPrint() && !texto[0].isSpace()
            && !(evento->modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier)) && !QStringView(u"+-*").contains(texto[0]))
            AoDigitar(texto);
        else
            QTreeWidget::keyPressEvent(evento);
    }
};

}

TnFrmConTreeView::TnFrmConTreeView(TnDM &modulo, QWidget *pai) : TnFrmConsulta(modulo, pai)
{
    const TnArvore &campos = Formulario().Arvore;
    for (const QString &nome : {campos.CampoMestre, campos.CampoDetalhe, campos.CampoItem})
        if (!DataSet().FindField(nome))
            throw Exception(
                QString("%1: a árvore precisa do código da linha, do código da linha acima e do texto.").arg(modulo.ClassName()));
    auto *vista = new TnVistaArvore;
    vista->AoDigitar = [this](const QString &texto) { Pesquisar(texto); };
    arvore = vista;
    connect(arvore, &QTreeWidget::currentItemChanged, this, [this](QTreeWidgetItem *item) {
        // Items made current by MostrarLinhas or RegistroMudou come from the dataset and must not
        // move it.
        if (item && !mostrando)
            Executar([&] { DataSet().GotoBookmark(item->data(0, Qt::UserRole).toUInt()); });
    });
    connect(arvore, &QTreeWidget::itemActivated, this, [this] { Executar([this] { Escolher(); }); });
    Montar(arvore);
}

void TnFrmConTreeView::MostrarLinhas()
{
    const TnArvore &campos = Formulario().Arvore;
    mostrando = true;
    const bool primeiraVez = itens.empty();
    std::set<TnClientDataSet::TBookmark> abertas;
    // Open branches are remembered by bookmark, and before the clear, which deletes the items that
    // the map points to.
    for (const auto &[marca, item] : itens)
        if (item->isExpanded())
            abertas.insert(marca);
    itens.clear();
    arvore->clear();

    // All rows, whatever the filter: one that is found may stand below others that are not.
    TnClientDataSet todas;
    todas.CloneCursor(DataSet());
    // The icon field may be missing, unlike the three that the constructor demands.
    const TField &codigo = todas[campos.CampoMestre], &acima = todas[campos.CampoDetalhe], *icone = todas.FindField(campos.CampoIcone);
    TField &texto = todas[campos.CampoItem];
    CopiarAparencia(DataSet()[campos.CampoItem], texto);
    std::map<QString, QTreeWidgetItem *> porCodigo;
    std::vector<std::pair<QTreeWidgetItem *, QString>> ligacoes;
    todas.ForEach([&] {
        auto *item = new QTreeWidgetItem({texto.Text()});
        item->setData(0, Qt::UserRole, todas.GetBookmark());
        item->setSizeHint(0, {0, fontMetrics().height() + 10});
        if (icone)
            item->setIcon(0, style()->standardIcon(icone->AsInteger() == 1 ? QStyle::SP_DirIcon : QStyle::SP_FileIcon));
        itens[todas.GetBookmark()] = porCodigo[codigo.AsString()] = item;
        // Links wait until all items exist, because a row may come before the one above it. Where
        // a code is repeated, the last row with it gets the children.
        ligacoes.emplace_back(item, acima.AsString());
    });
    for (const auto &[item, nome] : ligacoes) {
        const auto achado = porCodigo.find(nome);
        QTreeWidgetItem *pai = achado == porCodigo.end() ? nullptr : achado->second;
        // Walks up from the intended parent. If A and B name each other, A goes under B first;
        // then B finds itself above A and becomes a top item. A row that names itself ends there
        // too.
        for (QTreeWidgetItem *um = pai; um; um = um->parent())
            if (um == item) // rows that name each other would vanish
                pai = nullptr;
        if (pai)
            pai->addChild(item);
        else
            arvore->addTopLevelItem(item);
    }
    // Done after the linking, as hiding has no effect on an item outside the tree. Each found row
    // shows itself and its ancestors, stopping at the first one already visible, whose own
    // ancestors were shown before. All of them are also marked to be opened.
    if (DataSet().Filtered()) {
        for (const auto &[marca, item] : itens)
            item->setHidden(true);
        for (int i = 0; i < DataSet().RecordCount(); ++i)
            DataSet().NaPosicao(i, [&] {
                for (QTreeWidgetItem *item = itens[DataSet().GetBookmark()]; item && item->isHidden(); item = item->parent()) {
                    item->setHidden(false);
                    abertas.insert(item->data(0, Qt::UserRole).toUInt());
                }
            });
    }
    // Top items open by themselves only when there were no items before; later the person's own
    // choice is kept.
    for (int i = 0; i < arvore->topLevelItemCount() && primeiraVez; ++i)
        arvore->topLevelItem(i)->setExpanded(true);
    for (const auto marca : abertas)
        if (const auto item = itens.find(marca); item != itens.end())
            item->second->setExpanded(true);
    mostrando = false;
}

void TnFrmConTreeView::DadosMudaram(TnClientDataSet &dataSet)
{
    if (mostrando)
        return;
    TnFrmConsulta::DadosMudaram(dataSet);
    if (dataSet.Active())
        MostrarLinhas();
    // The rebuilt tree has lost its current item, so it is selected again.
    RegistroMudou(dataSet);
}

void TnFrmConTreeView::RegistroMudou(TnClientDataSet &dataSet)
{
    TnFrmConsulta::RegistroMudou(dataSet);
    const auto atual = itens.find(dataSet.GetBookmark());
    if (atual == itens.end())
        return;
    mostrando = true;
    arvore->setCurrentItem(atual->second);
    mostrando = false;
}

namespace {

[[maybe_unused]] const bool registrado = [] {
    RegistrarFrm("TnFrmConTreeView", FabricaFrm<TnFrmConTreeView>());
    return true;
}();

}
