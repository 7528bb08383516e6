#pragma once
#include "nDMPowerParam.h"

namespace nFisDPApurarImp_U {

/// A process that reports under a message of its caller, and on the progress that the caller already shows.
class IEmpItemComProgresso {
public:
    virtual ~IEmpItemComProgresso() = default;

    TnTreeNode *EmpItem = nullptr;
    void SetEmpItem(TnTreeNode *item) { EmpItem = item; }
    TnTreeNode *GetEmpItem() const { return EmpItem; }
    void SetProgresso(TnFraProgresso *progresso) { FProgresso = progresso; }
    TnFraProgresso *GetProgresso() const { return FProgresso; }

protected:
    TnFraProgresso *FProgresso = nullptr;
};

/// Such a process without work of its own.
class TnFisDPApurarImp : public TnDMPowerParam, public IEmpItemComProgresso {};

}
