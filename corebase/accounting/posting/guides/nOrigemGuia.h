#pragma once
#include "nClientDataSet.h"

class TnDMReport;
class TnpqPowerParam;
class TnrwReport;

namespace nOrigemGuia {

/// What a printed tax guide shows: a row for each guide, in a layout that the guide's kind fixes.
class TnOrigemGuia {
public:
    TnOrigemGuia() { cdsDados->nLogChanges = false; }
    virtual ~TnOrigemGuia() = default;

    std::unique_ptr<TnClientDataSet> cdsDados = std::make_unique<TnClientDataSet>();

    // Of the running report, which keeps them.
    TnrwReport *Report = nullptr;
    TnDMReport *DMPower = nullptr;
    TnpqPowerParam *npqPowerParam = nullptr;

    /// Adds the guides, and answers whether there are any.
    virtual bool Gerar() = 0;

protected:
    /// Fields of one kind; their names are joined by ";".
    void Declarar(const QString &nomes, TnFieldType tipo, int tamanho = 0)
    {
        for (const QString &nome : nomes.split(';'))
            cdsDados->AddField(nome, tipo, tamanho);
    }
};

}
