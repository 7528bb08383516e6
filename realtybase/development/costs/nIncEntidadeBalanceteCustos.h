#pragma once
#include "nClientDataSet.h"

namespace nIncEntidadeBalanceteCustos {

/// The costs of each place in the structures of developments, before a period and in it. Groups (TipoEstrutura "S") sum all that
/// begins with their classification.
class TnBalanceteCustos {
public:
    TnBalanceteCustos();

    int64_t CodigoEscrit = 0;
    TDateTime DataInicial, DataFinal;
    QString CodigoEmpreend, CodigoImovel, ClassifInsumo, TipoMvtoEstoque; ///< inclusion lists
    QString Modelo;                                                       ///< "1": a detail line for each input, else one for all

    void CarregarBalancete() { Carregar(CdsBalancete, false); }
    TnClientDataSet CdsBalancete;
    /// With detail lines below each unit.
    void CarregarBalanceteDetInsumos() { Carregar(CdsBalanceteDetInsumos, true); }
    TnClientDataSet CdsBalanceteDetInsumos;

private:
    struct TnLugar;
    QString FiltroDosRateios() const;
    std::vector<TnLugar> Ler() const;
    void Carregar(TnClientDataSet &destino, bool comDetalhes) const;
    std::unique_ptr<TnClientDataSet> LerDetalhes() const;
    void Incluir(TnClientDataSet &destino, const TnLugar &lugar, const QString &insumo, double anterior, double movimento) const;
};

}
