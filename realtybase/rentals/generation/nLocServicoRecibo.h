#pragma once
#include "nLocEntidadeRecibo.h"

/// Makes one receipt from a loaded property. Nothing is stored here.
namespace nLocServicoRecibo {

using nLocEntidadeRecibo::TRecibo;

struct TServicoGerarRecibo {
    /// The receipt of the month. It has no lines when nothing is due.
    static std::unique_ptr<TRecibo> Gerar(const nLocEntidadeRecibo::TReferencia &referencia);
    /// The last receipt of the contract, which is written off in memory; IContratoRep::save stores that.
    static std::unique_ptr<TRecibo> Gerar(const nLocEntidadeRecibo::TParamentroRecisao &recisao);
};

struct TServicoGerarReciboIsolado {
    /// Of the fixed entries that ask for a receipt of their own.
    static std::unique_ptr<TRecibo> Gerar(const nLocEntidadeRecibo::TReferencia &referencia);
};

using TBuildRecibo = TServicoGerarRecibo;
using TBuildReciboIsolado = TServicoGerarReciboIsolado;

/// The income tax that the tenant withholds: a line for each owner, from that owner's own base, and their total for the tenant.
class TServicoCalcularIrrfRecibo {
public:
    explicit TServicoCalcularIrrfRecibo(nLocObjValor::TIrrf tabela) : tabela(std::move(tabela)) {}

    /// Only where the contract asks for it, and only once. It leaves the lines in the order of their persons.
    void Calcular(TRecibo &recibo) const;

private:
    double Imposto(double base) const;
    nLocObjValor::TIrrf tabela;
};

}
