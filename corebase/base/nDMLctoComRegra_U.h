#pragma once
#include "nDMClientDataSet.h"
#include "nDMRegraBaseCalculo_U.h"

namespace nDMLctoComRegra_U {

/// The lines of a posting table: the button of a line's rule opens the editor of formulas, and a rule that couldn't be
/// computed when documents are posted is refused while it is written.
class TnDMLctoComRegra : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void ValidarDado() override;

protected:
    using TnRegra = nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo;

    virtual QString Montar(TnRegra &regra, const QString &formula, int tamanho) const = 0;
    virtual void Conferir(TnRegra &regra, const QString &formula) const = 0;
};

}
