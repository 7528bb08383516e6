/*
 * Rebuilds the whole tree at each change of the data, and moves the dataset to the bookmark that
 * the newly current line carries.
 */
#include "nFraArvore.h"

TnFraArvore::TnFraArvore(TnClientDataSet &dados, TnArvore campos, QWidget *pai) : QTreeWidget(pai), dados(dados), campos(std::move(campos))
{
    setObjectName("arvore");
    setHeaderHidden(true);
    connect(this, &QTreeWidget::currentItemChanged, this, [this](const QTreeWidgetItem *item) {
        if (item && !this->dados.ControlsDisabled())
            this->dados.GotoBookmark(item->data(0, Qt::UserRole).toUInt());
    });
    dados.Observar(this);
    TnFraArvore::DadosMudaram(dados);
}

TnFraArvore::~TnFraArvore() { dados.DeixarDeObservar(this); }

void TnFraArvore::DadosMudaram(TnClientDataSet &)
{
    // clear() can change the current item, and without this the dataset would be moved in the
    // middle of the rebuild.
    const QSignalBlocker calada(this);
    clear();
    QHash<QString, QTreeWidgetItem *> porCodigo;
    for (int i = 0; i < dados.RecordCount(); ++i)
        dados.NaPosicao(i, [&] {
            auto *item = new QTreeWidgetItem({dados[campos.CampoItem].Text()});
            item->setData(0, Qt::UserRole, dados.GetBookmark());
            // CampoDetalhe holds the code of the row above, CampoMestre the row's own. A code not
            // met yet leaves the row at the top level.
            porCodigo.value(dados[campos.CampoDetalhe].AsString(), invisibleRootItem())->addChild(item);
            porCodigo.insert(dados[campos.CampoMestre].AsString(), item);
        });
    expandAll();
}
