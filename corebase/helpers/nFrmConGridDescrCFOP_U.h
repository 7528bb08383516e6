#pragma once
#include "nConsultar.h"

namespace nFrmConGridDescrCFOP_U {

/// Shows something of a CFOP (company, establishment, code). The fiscal library, which knows them, installs these while it
/// is loaded.
using TonVisualizarCFOP = std::function<void(int64_t empresa, int64_t estab, int64_t cfop)>;
extern TonVisualizarCFOP FOnVisualizarDescrCFOP, FOnVisualizarConfigCFOP;

/// Chooses among the CFOPs whose description has a text. The caller puts the first rows in; the refresh button searches again.
class TnFrmConGridDescrCFOP : public TnFrmConGridRapida {
public:
    TnFrmConGridDescrCFOP() : TnFrmConGridRapida("Consulta de Naturezas") {}

    void SetText(const QString &texto) { FText = texto; }
    /// Where it is set, a refresh offers only the rows that pass it.
    std::function<bool(const TnClientDataSet &linha)> Aceitar;
    void AntesConfigurar(TnFormulario &form) override;
    void actVisualizarDescrCFOPExecute();
    void actVisualizarConfigCFOPExecute();
    void actDataSetRefreshExecute() override;

private:
    void Visualizar(const TonVisualizarCFOP &visualizar);
    QString FText;
};

}
