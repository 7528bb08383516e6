/*
 * Puts detail rows below taxes and below posting tables, tied by the primary key of the master.
 * The posting lines inherit their handling from TnDMLctoComRegra and supply only how a formula is
 * built and checked.
 */
#include "nDMLctoComRegra_U.h"

using nDMLctoComRegra_U::TnDMLctoComRegra;

namespace nCtrDMTabelas_U {

/// A tax with its due dates below it.
class TnZovDMImposto : public TnDMClientDataSet {
public:
    // The base configures itself first; the detail is then added with the key that the declaration
    // gives.
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnZovDMImpostoVencimento", ChavePrimaria());
    }
};

/// A posting table with its lines below it.
class TnCtrDMTabelaCtbCtr : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnCtrDMTabelaCtbCtrLctoCtb", ChavePrimaria());
    }
};

class TnCtrDMTabelaCtbCtrLctoCtb final : public TnDMLctoComRegra {
    // Building and checking must use the same CTR variant, or a formula built here could be
    // refused by the check.
    QString Montar(TnRegra &regra, const QString &formula, int tamanho) const override { return regra.MontarFormulaCTR(formula, tamanho); }
    void Conferir(TnRegra &regra, const QString &formula) const override { regra.ConferirFormulaCTR(formula); }
};

N_CLASSE(TnZovDMImposto);
N_CLASSE(TnCtrDMTabelaCtbCtr);
N_CLASSE(TnCtrDMTabelaCtbCtrLctoCtb);

}
