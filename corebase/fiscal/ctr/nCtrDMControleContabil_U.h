#pragma once
#include "nDMControleContabil_U.h"

namespace nCtrDMControleContabil_U {

/// The posting tables of the tax-payment control (TABELACTBCTR).
class TnCtrDMControleContabil : public nDMControleContabil_U::TnDMControleContabil {
public:
    /// Every line posts the settlement's value, "vlrCredito".
    bool ChecarTabelaCtbVlrContabil(int64_t empresa, int64_t tabela) override;

    nDMControleEstab_U::TnDMControleEstab *GetControleEstabProp() override;
    QString GerarSQLTabelaCtb() const override;
    QString GerarFiltroTabelaCtb(int64_t empresa, int64_t tabela, bool paraSQL) const override;
};

TnCtrDMControleContabil &ControleContabil();
void RegistrarControleContabil();

}
