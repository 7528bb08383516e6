#pragma once
#include "nDMClientDataSet.h"

/// Puts the details of a registry grid beside its rows, for DepoisConfigurar. Tab leads from the rows to the details, and so
/// does Enter on the last row; Shift+Tab leads back.
class TnGridMasterDetail {
public:
    /// Raises unless the form is a registry grid.
    explicit TnGridMasterDetail(TnFormulario &dmMaster);

    /// Nothing when the class isn't there.
    TnDMClientDataSet *ConfigurarDetail(const QString &classe, const QString &camposLink, const QString &caption = {});
    /// The width of the rows' grid.
    void ConfigurarMaster(int largura);
    /// The grid has the whole form again.
    void RetornarMasterNormal();
    void ConfigurarMasterNormal(int largura) { ConfigurarMaster(largura); }

private:
    TnFormulario &form;
};
