/*
 * Hangs a detail of formula lines below an accounting table, linked by the table's primary key,
 * and has those lines edited and checked as fiscal formulas.
 */
#include "nDMLctoComRegra_U.h"

using nDMLctoComRegra_U::TnDMLctoComRegra;

namespace nFisDMTabelaCtbFis_U {

/// An accounting table with its lines below it.
class TnFisDMTabelaCtbFis : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnFisDMTabelaCtbFisLctoCtb", ChavePrimaria());
    }
};

class TnFisDMTabelaCtbFisLctoCtb final : public TnDMLctoComRegra {
    /// Without what the posting of a document doesn't have.
    QString Montar(TnRegra &regra, const QString &formula, int tamanho) const override
    {
        // The fields must be hidden before the next call, because MontarFormulaFIS works on this
        // same regra and offers what is still visible.
        for (const char *variavel : {"vlrICMSCred", "vlrICMSNCred", "vlrPedagio", "vlrAjustePis", "vlrAjusteCofins"})
            regra.DeixarFieldOculto(regra.cdsVarFis[variavel]);
        return regra.MontarFormulaFIS(formula, tamanho);
    }
    void Conferir(TnRegra &regra, const QString &formula) const override { regra.ConferirFormulaFIS(formula); }
};

N_CLASSE(TnFisDMTabelaCtbFis);
N_CLASSE(TnFisDMTabelaCtbFisLctoCtb);

}
