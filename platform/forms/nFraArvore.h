#pragma once
#include "nClientDataSet.h"
#include "nFormulario.h"
#include <QTreeWidget>

/// The rows of a dataset as an open tree; a row comes after the one above it. The dataset follows the chosen line, and outlives it.
class TnFraArvore : public QTreeWidget, private TnObservadorDados {
public:
    TnFraArvore(TnClientDataSet &dados, TnArvore campos, QWidget *pai = nullptr);
    ~TnFraArvore() override;

private:
    void DadosMudaram(TnClientDataSet &) override;

    TnClientDataSet &dados;
    const TnArvore campos;
};
