#pragma once
#include "nClientDataSet.h"
#include "nFormulario.h"
#include <QFrame>

class QLabel;

/// Shows a TnControleColuna: each value below its title, and codes with their descriptions.
class TnFraColunas : public QFrame, private TnObservadorDados {
public:
    explicit TnFraColunas(const TnControleColuna &colunas, QWidget *pai = nullptr);
    ~TnFraColunas() override;

private:
    void DadosMudaram(TnClientDataSet &) override { Mostrar(); }
    void RegistroMudou(TnClientDataSet &) override { Mostrar(); }
    void EstadoMudou(TnClientDataSet &) override { Mostrar(); }
    void CampoMudou(TnClientDataSet &, TField &) override { Mostrar(); }
    void Mostrar();

    TnClientDataSet &dados;
    std::vector<std::pair<QString, QLabel *>> valores; ///< by the field's name
};
