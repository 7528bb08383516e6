#pragma once
#include "nDMPowerParam.h"
#include "nOrgAgenda_U.h"
#include <QWidget>

class QPlainTextEdit;
class TnDBGrid;
class TnPainelCampos;

namespace nOrgFraLocalizar_U {

/// The search bar of the agenda, and below it what was found among the appointments in sight.
class TnOrgFraLocalizar : public QWidget {
public:
    explicit TnOrgFraLocalizar(nOrgAgenda_U::TnOrgAgenda &agenda);
    ~TnOrgFraLocalizar() override;

    TnpqPowerParam Filtros;
    TnClientDataSet ClientDataSet;
    void Iniciar();
    void Localizar();
    void FecharConsulta();
    std::function<void()> AoEscolher; ///< the calendar stands on the appointment

private:
    void CriarColunas();
    QWidget *CriarResultado();
    bool Aceita(const TnCompromisso &compromisso) const;
    void Incluir(const TnCompromisso &compromisso);
    bool nDBGridKeyDown(const QKeyEvent &tecla);
    void nDBGridDblClick();

    nOrgAgenda_U::TnOrgAgenda &agenda;
    TnPainelCampos *painel;
    QWidget *resultado;
    TnDBGrid *nDBGrid;
};

}
