#pragma once
#include "nDMControleContabil_U.h"

namespace nFisDMControleContabil_U {

/// The accounting tables of the fiscal module (TABELACTBFIS). It also knows which taxes the rules of each table name, so that
/// only their values need be read for a posting.
class TnFisDMControleContabil : public nDMControleContabil_U::TnDMControleContabil {
public:
    TnFisDMControleContabil();

    /// CodigoEmpresa, CodigoTabCtb, TipoImposto: 1 ICMS, 2 ISS, 10 IPI, 11 Funrural, 12 complementary, 13 substitution, 14 annex,
    /// 96 nothing but the document's value, 97 financial surcharge, 98 PIS and COFINS, 99 withheld.
    TnClientDataSet cdsTabelaCtbImp;

    /// It loads nothing: call FiltrarTabelaCtb first.
    bool ChecarImposto(int64_t empresa, int64_t tabela, int tipoImposto) { return cdsTabelaCtbImp.FindKey({empresa, tabela, tipoImposto}); }
    /// Every line posts exactly this variable.
    bool ChecarTabelaCtbVariavel(int64_t empresa, int64_t tabela, const QString &variavel);
    bool FiltrarTabelaCtbRange(int64_t empresa, int64_t tabela, bool carregar = true)
    {
        return FiltrarTabelaCtb(empresa, tabela, carregar);
    }
    void CancelarTabelaCtbRange() { cdsTabelaCtb.CancelRange(); }

    bool CarregarTabelaCtb(int64_t empresa, int64_t tabela) override;
    void AtualizarTabelaCtb(int64_t empresa, int64_t tabela) override;
    nDMControleEstab_U::TnDMControleEstab *GetControleEstabProp() override;
    QString GerarSQLTabelaCtb() const override;
    QString GerarFiltroTabelaCtb(int64_t empresa, int64_t tabela, bool paraSQL) const override;

private:
    void RetirarMarcas(int64_t empresa, int64_t tabela);
};

TnFisDMControleContabil &ControleContabil();
void RegistrarControleContabil();

}
