#pragma once
#include "nDMPowerParamGrid.h"

namespace nZovDPConsultaLog_U {

/// Searches the audit log. Its grid has the executions that were found.
class TnZovDPConsultaLog : public TnDMPowerParamTab {
public:
    // Details of the current execution, which are read when it is first looked at: its report in "Texto", and its parameters.
    TnClientDataSet nClientDataSetLog, nClientDataSetParam;
    TnClientDataSet Totais; ///< by object and operation

    void DataModuleCreate() override;
    void DataModuleDestroy() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;
    /// Of all executions that were found.
    std::unique_ptr<TnClientDataSet> LerParametros() const;

    /// From an execution that met a limit, opens a second search for what ran at that time and place.
    void Detalhar();

private:
    QString Filtro(VariantList &valores) const;
    void Incluir(const TnClientDataSet &linha);
    void Totalizar(const TnClientDataSet &linha, double duracao);
    void CarregarDetalhes();
    void LigarDetalhes(bool sim);

    bool preenchendo = false;
};

/// Of a duration in days: "02:00:00", and above one day "d1 12:00:00".
QString TextoDuracao(double dias);

}
