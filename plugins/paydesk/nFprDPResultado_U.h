/*
 * Base for report processes: running one checks the dates, empties the dataset, lets the derived
 * Listar fill it while the grid's controls are disabled, and goes back to the first row.
 * LerPeriodo hands the two dates to whatever object does the reading.
 */
#pragma once
#include "nDMPowerParamGrid.h"
#include "nUtilDB.h"
#include <QScopeGuard>

namespace nFprDPResultado_U {

/// A process whose rows are only to be read, in the order in which they come.
class TnFprDPResultado : public TnDMPowerParamGrid {
public:
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        if (ParamExists("pDataFinal") && Param("pDataFinal").AsDate() < Param("pDataInicial").AsDate())
            throw EnParam("pDataFinal", "A data final não pode ser anterior à inicial.");
        nClientDataSet.DisableControls();
        // Runs when Listar throws as well, so the controls are enabled again either way.
        const auto mostrar = qScopeGuard([this] {
            nClientDataSet.First();
            nClientDataSet.EnableControls();
        });
        EmptyDataSetCDS(nClientDataSet);
        Listar();
        if (nClientDataSet.IsEmpty() && ParamExists("pDataFinal"))
            Msg(ntMsgAviso, "Não há movimento para estes parâmetros.");
    }

protected:
    TnFprDPResultado() { nDBGrid.Ordenar = false; }
    virtual void Listar() = 0;

    template <class Motor> void LerPeriodo(Motor &motor) const
    {
        motor.DataInicial = Param("pDataInicial").AsDate();
        motor.DataFinal = Param("pDataFinal").AsDate();
    }
};

}
