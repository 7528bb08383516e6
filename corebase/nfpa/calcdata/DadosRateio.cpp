/*
 * Builds the part of an event that belongs to one key and defines the order in which such parts
 * are compared.
 */
#include "DadosRateio.h"
#include "nFpaOrdem.h"
#include <tuple>

namespace DadosRateio {

TDadosRateio::TDadosRateio(int64_t evento, int64_t centroCusto, int64_t outEmp, int64_t profTipoAula)
    : TDadosEvento(evento), CodigoCentroCusto(centroCusto), CodigoOutEmp(outEmp), CodigoProfTipoAula(profTipoAula)
{
    // Drops what the base constructor may have set, so there is no flag before Assign.
    gravar.reset();
    gravarEvento.reset();
}

void TDadosRateio::Assign(const TDadosEvento &origem)
{
    CodigoEvento = origem.CodigoEvento;
    CodigoProced = origem.CodigoProced;
    ReferEvento = origem.ReferEvento;
    TipoEvento = origem.TipoEvento;
    CodigoEstrut = origem.CodigoEstrut;
    CodigoEventoeSocial = origem.CodigoEventoeSocial;
    IncESocialCP = origem.IncESocialCP;
    IncESocialIRRF = origem.IncESocialIRRF;
    // Takes the pointers and not their values, so that the part follows the flags of its event.
    gravar = origem.GetPointerGravar();
    gravarEvento = origem.GetPointerGravarEvento();
    // A plain event has no such key, so the part then keeps its own. CodigoEvento has changed in
    // either case, and with it the place in a sorted list.
    if (const auto *rateio = dynamic_cast<const TDadosRateio *>(&origem)) {
        CodigoCentroCusto = rateio->CodigoCentroCusto;
        CodigoOutEmp = rateio->CodigoOutEmp;
        CodigoProfTipoAula = rateio->CodigoProfTipoAula;
    }
}

// Serves both record types, which name these fields alike.
static auto Chave(const auto &r) { return std::tuple(r.CodigoEvento, r.CodigoCentroCusto, r.CodigoOutEmp, r.CodigoProfTipoAula); }

int TestaIgual(double a, double b) { return Ordem(a, b); }
int LocalizarRateio(const TDadosRateio &a, const TDadosRateio &b) { return Ordem(Chave(a), Chave(b)); }
int LocalizarRateioBase(const TDadosRateioBase &a, const TDadosRateioBase &b) { return Ordem(Chave(a), Chave(b)); }

}
