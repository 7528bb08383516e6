#pragma once
#include "nFprTipos.h"
#include "nLocShare.h"
#include "nVenTipos.h"
#include <set>
#include <vector>

namespace nVenEntidadeGerarRepasse {

/// What one owner gets of one instalment.
struct TnVenRepasse {
    int64_t CodigoVenda = 0, CodigoParcela = 0, CodigoProprietario = 0;
    QString NomeProprietario;
    QString CodigoImovel; ///< all properties of the sale
    TDateTime DataVencimento;
    nFprTipos::TSituacaoDoc SituacaoParcela = nFprTipos::sdAberto;
    double ValorParcela = 0;
    double Participacao = 0; ///< per cent
    double ValorRepasse = 0, TaxaAdmin = 0;
    double ValorTotal = 0; ///< less the fee
};

/// Proposes the transfers that owners don't have yet; it writes nothing.
class TnVenGerarRepasse : public nLocShare::TIObject {
public:
    /// The shared one, as its last user left it.
    static TnVenGerarRepasse &GetInstance();

    int64_t CodigoEscrit = 0;
    int64_t CodigoVenda = 0;                  ///< 0: all
    TDateTime Competencia;                    ///< a day of the month in which the instalments are due; none: any
    QString CodigoImovel, CodigoProprietario; ///< inclusion lists
    nVenTipos::TnTaxaAdminParcela TipoTaxaAdmin = nVenTipos::txNenhuma;
    double ValorTaxaAdmin = 0; ///< for each transfer: an amount, or per cent of the whole sale

    std::vector<TnVenRepasse> Repasse;
    /// Sales with instalments of which somebody has a part by other sellers or shares than today's. For these no more is proposed than
    /// the last of today's sellers may still get.
    std::set<int64_t> VendasComOutrasPartes;

    void Clear() { Repasse.clear(), VendasComOutrasPartes.clear(); }
    void Gerar();

private:
    double CalcularTaxa(int64_t venda) const;
};

}
