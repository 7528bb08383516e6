/*
 * Two consultations on the grid. The first keeps the rows in one order and lets the picker change
 * just the searched fields; the second adds to a chart's filter the groups above each found row.
 * For that it keeps a filtered clone of the dataset, holding just the rows that match by
 * themselves, and the filter event of the main dataset asks it about each refused row. A refresh
 * marks the clone as stale, and it is built again before the next filtering.
 */
#include "nFrmConGridPlanos.h"
#include "nDBGrid.h"
#include <QComboBox>
#include <QLabel>

TnFrmConGridOrderFixo::TnFrmConGridOrderFixo(TnDM &modulo, QWidget *pai) : TnFrmConGrid(modulo, pai)
{
    Grid().PodeOrdenar = false;
    RotuloIndice->setText("Procurar &por");
}

void TnFrmConGridOrderFixo::nFraCtrlNDComboBoxIndicenComboBoxClick()
{
    // The order is taken from entry 1 whatever was chosen. Entry 0, or no choice at all, searches
    // the default fields.
    const auto ordens = IndexDefs();
    const int escolhida = nFraCtrlNDComboBoxIndice->currentIndex();
    DataSet().SetIndexFieldNames(ordens.size() > 1 ? ordens[1].Fields : OrdemDasLinhas);
    FFieldAtivo = escolhida > 0 ? ordens[size_t(escolhida)].Fields.split(u';', Qt::SkipEmptyParts) : CamposPesquisaPadrao();
    CriarCampos();
}

void TnFrmConGridOrderFixo::CriarCampos() { CriarCampos(FFieldAtivo); }

// ---- charts

void TnFrmConGridPlanos::CriarCDSFilter()
{
    AtualizarCDSFilter = false;
    const TnPlano &plano = Formulario().Plano;
    CDSFilter = std::make_unique<TnClientDataSet>();
    CDSFilter->CloneCursor(DataSet());
    for (int i = 0; i < DataSet().FieldCount(); ++i)
        CopiarAparencia(DataSet().Fields(i), CDSFilter->Fields(i));
    // TemAchadaAbaixo passes its search values in this same order, key fields first and
    // classification last.
    CDSFilter->SetIndexFieldNames(plano.CampoChave.isEmpty() ? plano.CampoClassif : plano.CampoChave + u';' + plano.CampoClassif);
    CDSFilter->OnFilterRecord = [this](TnClientDataSet &copia) { return Procurado(copia) && !Oculto(copia); };
    // The pairs point into the clone's fields, so they are made anew with each clone.
    FChave.clear();
    for (const QString &nome : plano.CampoChave.split(u';', Qt::SkipEmptyParts))
        FChave.push_back({&DataSet().FieldByName(nome), &CDSFilter->FieldByName(nome)});
}

void TnFrmConGridPlanos::AtualizarFiltro(bool filtrar)
{
    if (!CDSFilter || AtualizarCDSFilter)
        CriarCDSFilter();
    // The clone is filtered first, because filtering the main dataset reads it for the groups.
    CDSFilter->SetFiltered(filtrar);
    TnFrmConGridOrderFixo::AtualizarFiltro(filtrar);
    // Enter takes what was found, not the group above it.
    if (filtrar && !CDSFilter->IsEmpty() && !CDSFilter->BookmarkValid(DataSet().GetBookmark())) {
        CDSFilter->First();
        DataSet().GotoBookmark(CDSFilter->GetBookmark());
    }
}

void TnFrmConGridPlanos::DoClientDataSetFilterRecord(TnClientDataSet &dataSet, bool &accept)
{
    TnFrmConGridOrderFixo::DoClientDataSetFilterRecord(dataSet, accept);
    if (!accept && CDSFilter && !AtualizarCDSFilter && !Localizando)
        accept = TemAchadaAbaixo();
}

/// Whether the current row is a group with a found row somewhere below it.
bool TnFrmConGridPlanos::TemAchadaAbaixo()
{
    const TnPlano &plano = Formulario().Plano;
    if (DataSet().FieldByName(plano.CampoTipo).AsInteger() != 1)
        return false;
    VariantList chave;
    for (const TChave &parte : FChave) {
        if (BuscaAtual && &BuscaAtual->Campo == parte.cds)
            return false; // another chart, not another branch
        chave.push_back(parte.cds->AsVariant());
    }
    const QString classif = DataSet().FieldByName(plano.CampoClassif).AsString();
    chave.push_back(classif);
    // Lands on the first found row at or after the group. For group "1.2", a found "1.2.05"
    // counts, but "1.20" doesn't, as it lacks the dot.
    CDSFilter->FindNearest(chave);
    for (const TChave &parte : FChave)
        if (!(parte.fil->AsVariant() == parte.cds->AsVariant()))
            return false;
    const QString achada = CDSFilter->FieldByName(plano.CampoClassif).AsString();
    return !achada.isEmpty() && (achada == classif || achada.startsWith(classif + u'.'));
}

void TnFrmConGridPlanos::DoBeforeRefresh(TnClientDataSet &dataSet)
{
    TnFrmConGridOrderFixo::DoBeforeRefresh(dataSet);
    AtualizarCDSFilter = true;
}

void TnFrmConGridPlanos::DadosMudaram(TnClientDataSet &dataSet)
{
    TnFrmConGridOrderFixo::DadosMudaram(dataSet);
    // CriarCDSFilter clears the flag, so the change that this filtering causes doesn't start it
    // again.
    if (AtualizarCDSFilter && dataSet.Active() && dataSet.Filtered())
        Executar([this] { AtualizarFiltro(true); }); // rows were read again: their groups are not found yet
}

namespace {

[[maybe_unused]] const bool registrado = [] {
    RegistrarFrm("TnFrmConGridOrderFixo", FabricaFrm<TnFrmConGridOrderFixo>());
    RegistrarFrm("TnFrmConGridPlanos", FabricaFrm<TnFrmConGridPlanos>());
    return true;
}();

}
