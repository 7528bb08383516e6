#pragma once
#include "nUtilDB.h"
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include <QScopeGuard>

namespace nIncDPGrade_U {

/// A process of the chosen office that shows an engine's result. Rows are added with their values in the order of the declaration.
class TnIncDPGrade : public TnDMPowerParamGrid {
public:
    /// Dates that have to be there start with the current month up to today.
    void DataModuleCreate() override
    {
        TnDMPowerParamGrid::DataModuleCreate();
        const TDateTime hoje = PegarDataServidor(true);
        for (const auto &[nome, data] : {std::pair{"pData", hoje}, {"pDataInicial", StartOfTheMonth(hoje)}, {"pDataFinal", hoje}})
            if (ParamExists(nome) && Campo(nome).Required)
                Param(nome) = data;
    }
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
