#pragma once
#include "nFrmConsulta.h"

/// A consultation whose order stays: the picker only chooses the fields to search.
class TnFrmConGridOrderFixo : public TnFrmConGrid {
public:
    explicit TnFrmConGridOrderFixo(TnDM &modulo, QWidget *pai = nullptr);

protected:
    using TnFrmConGrid::CriarCampos;
    void CriarCampos() override;
    void nFraCtrlNDComboBoxIndicenComboBoxClick() override;

private:
    QStringList FFieldAtivo;
};

/// The consultation of a chart (Formulario().Plano): rows that a search finds are shown under the groups that they belong to.
class TnFrmConGridPlanos : public TnFrmConGridOrderFixo {
public:
    using TnFrmConGridOrderFixo::TnFrmConGridOrderFixo;

protected:
    void AtualizarFiltro(bool filtrar) override;
    void DoClientDataSetFilterRecord(TnClientDataSet &dataSet, bool &accept) override;
    void DoBeforeRefresh(TnClientDataSet &dataSet) override;
    void DadosMudaram(TnClientDataSet &dataSet) override;

private:
    void CriarCDSFilter();
    bool TemAchadaAbaixo();

    /// The rows that the search finds by themselves, ordered by their classification.
    std::unique_ptr<TnClientDataSet> CDSFilter;
    bool AtualizarCDSFilter = true;
    struct TChave {
        TField *cds, *fil;
    };
    std::vector<TChave> FChave;
};
