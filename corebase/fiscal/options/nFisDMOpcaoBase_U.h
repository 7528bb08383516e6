#pragma once
#include "nDMClientDataSet.h"

namespace nFisDMOpcaoBase_U {

/// Base of the registries of a company's tax options. After a new one it offers to generate the due dates that its taxes lack
/// in that year.
class TnFisDMOpcaoBase : public TnDMClientDataSet {
public:
    virtual QString GetCampoDataOpcao() const = 0;
    virtual QString GetCampoApura() const = 0;
    /// The row's taxes with their variations: "1/0;4/1".
    virtual QString GetValorImposto() const = 0;
    virtual bool ApuraOpcao() const { return Campo(GetCampoApura()).AsInteger() == 1; }

    /// Raises for a formula of the accounting or the payroll that can't be computed.
    static void ValidarRegra(const TField &campo, TnPerModulo modulo);
    /// For the button of a field with a payroll formula.
    static void DoRegraMontarFormulaFpaArq(TField &campo);
    /// Whether the date lies after all that came from the old system.
    bool ValidarDataConvDOS(TDateTime data);

    void Refresh() override;
    void DoFormDestroy() override;

protected:
    void nClientDataSetBeforePost() override;
    void nClientDataSetAfterPost() override;

private:
    void OferecerVencimentos(const QString &imposto, const QString &variacao, int ano);

    bool FEhInsert = false;
    TDateTime FDataConvDOS;
};

}
