#pragma once
#include "nDM.h"
#include "nMathParser.h"

namespace nDMVariaveisRegra_U {

/// The values that the rules of posting tables name, one row for each record that is posted. A module derives its own, which
/// says what the key is and loads the rows. A formula reads the current row.
class TnDMVariaveisRegra : public TnDM {
public:
    /// The key's columns, then one for each variable.
    TnClientDataSet cdsLcto;

    double ExecutarFormula(const QString &formula) { return parser.Execute(formula); }
    /// Copies the first row of a select into the current one: its columns are named as the variables. No row changes nothing.
    void CarregarValores(const QString &sql, const VariantList &valores = {});
    void LimparLcto() { cdsLcto.EmptyDataSet(); }
    void Refresh() override { LimparLcto(); }

protected:
    /// The variables are the fields of a family of TnDMRegraBaseCalculo.
    TnDMVariaveisRegra(const std::vector<TFieldDef> &chave, const TnClientDataSet &variaveis);

    // A key may leave out its last columns.
    bool Procurar(const VariantList &chave) { return cdsLcto.FindKey(chave); }
    void Retirar(const VariantList &chave);
    /// A row of zeros, in the place of one that has this key.
    void Adicionar(const VariantList &chave);
    /// The same, filled by the action. A row whose loading fails doesn't stay.
    void Carregar(const VariantList &chave, const std::function<void()> &preencher);
    /// Into the current row.
    void Gravar(const std::map<QString, double> &valores);

private:
    TnMathParser parser;
    const int primeiraVariavel;
};

}
