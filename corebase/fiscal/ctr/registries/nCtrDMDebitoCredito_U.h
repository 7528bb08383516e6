#pragma once
#include "nCtrDMJanelaBase_U.h"

namespace nCtrDMDebitoCredito_U {

/// A debit with its settlements and what they leave open. A descendant declares the debit's fields, ValorDebito among them.
class TnCtrDMDebitoCredito : public nCtrDMJanelaBase_U::TnCtrDMJanelaBase {
public:
    TnClientDataSet cdsCredito;
    TnClientDataSet cdsTotal; ///< one row: ValorDebito, ValorCredito, Saldo

    /// The settlements of the debit in the main dataset, with columns named as the fields of cdsCredito.
    virtual QString GetSQLCredito() const = 0;
    void CarregarCredito();
    void LimparDados();

    TnClientDataSet &Lista() override { return cdsCredito; }
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;

protected:
    QString TituloDoRegistro() const override { return "Lançamento de Débito"; }
    void nClientDataSetAfterPost() override;

private:
    void MostrarTotais();
};

}
