#pragma once
#include "nDMPowerParamGrid.h"
#include <QScopeGuard>

namespace nIncDPGrade_U {

/// A process of the chosen office that shows an engine's result. Rows are added with their values in the order of the declaration.
class TnIncDPGrade : public TnDMPowerParamGrid {
public:
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        nClientDataSet.DisableControls();
        const auto mostrar = qScopeGuard([this] {
            nClientDataSet.First();
            nClientDataSet.EnableControls();
        });
        nClientDataSet.EmptyDataSet();
        Preencher();
        if (nClientDataSet.IsEmpty())
            Msg(ntMsgAviso, "Não há dados para estes parâmetros.");
    }

protected:
    virtual void Preencher() = 0;

    int64_t Escritorio() const { return Param("pCodigoEscrit").AsInteger(); }
    void Linha(const VariantList &valores) { nClientDataSet.AppendRecord(valores); }
};

}
