#pragma once
#include "nClientDataSet.h"

/// While it exists, the controls of a dataset hear nothing of what happens to its rows; they catch up when it goes.
class TnSemControles {
public:
    explicit TnSemControles(TnClientDataSet &dados) : dados(dados) { dados.DisableControls(); }
    ~TnSemControles() { dados.EnableControls(); }
    TnSemControles(const TnSemControles &) = delete;

private:
    TnClientDataSet &dados;
};
