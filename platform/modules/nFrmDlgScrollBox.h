#pragma once
#include "nDMPowerParam.h"

/// A dialog that asks for a few values, put together by code:
///     TnFrmDlgScrollBox dialogo("Proporção Créditos");
///     dialogo.AddParam("pValor", {{"Dicionario", "DICVALOR"}});
///     if (dialogo.ShowModal())
///         … dialogo.Param("pValor").AsFloat() …
class TnFrmDlgScrollBox : public TnpqPowerParam {
public:
    explicit TnFrmDlgScrollBox(const QString &caption = {}) : caption(caption) {}

    QString Texto;            ///< stands above the values
    bool PodeCancelar = true; ///< off: "Ok" is the only way out
    bool Grava = false;       ///< "Ok" stores a record, and so does the key that stores one in a form
    /// After the parameters' own checks. Raising keeps the dialog open, and EnField puts the cursor on its parameter.
    std::function<void()> OnCloseQuery;

    /// True when the values were confirmed.
    bool ShowModal();

    QString Caption() const override { return caption; }
    void ValidarDado() override;

private:
    QString caption;
};

/// Shows the visible parameters of a set above a form, for reading only; they follow later changes of the values. The set
/// must outlive the form. Call it in AntesConfigurar or DepoisConfigurar.
TnControleColuna &DisplayParamsMake(TnpqPowerParam &params, TnFormulario &form, const QString &titulo = {});
