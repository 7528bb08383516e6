#pragma once
#include "nDMClientDataSet.h"
#include <QScopeGuard>

/// A consultation whose rows code makes when it opens. Its declaration has fields with their types, and no statement.
class TnDCEmMemoria : public TnDMClientDataSet {
public:
    TnDCEmMemoria() { IgnorarPrepararSQL = true; }
    void Refresh() override {}

protected:
    virtual void Preencher() = 0;

    void nClientDataSetAfterOpen() override
    {
        nClientDataSet.DisableControls();
        const auto religar = qScopeGuard([this] { nClientDataSet.EnableControls(); });
        nClientDataSet.EmptyDataSet();
        Preencher();
        nClientDataSet.First();
    }
};
