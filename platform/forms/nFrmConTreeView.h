#pragma once
#include "nFrmConsulta.h"
#include <map>

class QTreeWidget;
class QTreeWidgetItem;

/// A consultation as a tree (Formulario().Arvore). Rows that a search finds are shown under those above them.
class TnFrmConTreeView : public TnFrmConsulta {
public:
    explicit TnFrmConTreeView(TnDM &modulo, QWidget *pai = nullptr);

protected:
    void DadosMudaram(TnClientDataSet &dataSet) override;
    void RegistroMudou(TnClientDataSet &dataSet) override;

private:
    void MostrarLinhas();

    QTreeWidget *arvore;
    std::map<TnClientDataSet::TBookmark, QTreeWidgetItem *> itens;
    bool mostrando = false;
};
