#pragma once
#include "nClientDataSet.h"

namespace nArqControleTabelaImpCtbCtr_U {

/// The accounting table under which the control of payments posts a tax. All rows are read once, when it is made.
class TnArqControleTabelaImpCtbCtr {
public:
    TnArqControleTabelaImpCtbCtr();

    static QString GetSQL();
    bool EncontrouCodigoTabela(int64_t empresa, int64_t imposto, int64_t variacao);
    /// The last one that was found.
    int64_t GetTabelaContabil() const { return codigoTabela; }

private:
    int64_t codigoTabela = 0;
    std::unique_ptr<TnClientDataSet> dados;
};

}
