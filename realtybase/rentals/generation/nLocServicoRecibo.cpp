/*
 * Builds a month's receipt or a termination receipt from a loaded property and works out the tax
 * withheld on it. Both kinds first settle on the property which contract applies, then make the
 * receipt and let the generators add lines to that one object, so each generator finds what the
 * earlier ones left. The tax is a separate step over the lines of a receipt that already exists.
 */
#include "nLocServicoRecibo.h"
#include "nLocCalculoValorDiaImp.h"
#include "nLocServicoGerarEventosRecibo.h"
#include "nUtil.h"
#include <map>

using namespace nLocCalculoValorDiaImp;
using namespace nLocEntidadeRecibo;
using namespace nLocServicoGerarEventosRecibo;
using namespace zIriTipos;

namespace nLocServicoRecibo {

namespace {

/// Formulas see the entries but not the rent, and the contract charges the fee that the entries have noted.
void GerarEventos(TRecibo &recibo, const nLocObjValor::ICalcularValorDia &calculo, TDateTime base)
{
    TServicoGerarEventosProgramado(recibo, calculo).Gerar(base);
    TServicoGerarEventosFixo(recibo, calculo).Gerar(base);
    TServicoGerarEventosCalculado(recibo, calculo).Gerar(base);
    TServicoGerarEventosContrato(recibo, calculo).Gerar(base);
}

}

std::unique_ptr<TRecibo> TServicoGerarRecibo::Gerar(const TReferencia &referencia)
{
    referencia.Imovel->EscolherContrato(referencia.DataReferencia);
    auto recibo = std::make_unique<TRecibo>(referencia, dcNao);
    GerarEventos(*recibo, TCalcularValorDiaRecibo(), referencia.DataReferencia);
    return recibo;
}

std::unique_ptr<TRecibo> TServicoGerarRecibo::Gerar(const TParamentroRecisao &recisao)
{
    recisao.Referencia.Imovel->EscolherRescindido(recisao.DataRescisao);
    auto recibo = std::make_unique<TRecibo>(recisao.Referencia, dcSim);
    GerarEventos(*recibo, TCalcularValorDiaResicao(), recisao.DataRescisao);
    // Comes last: the generators have to see the contract as it was before this write-off.
    recibo->Contrato().BaixarContrato(recisao.DataRescisao);
    return recibo;
}

std::unique_ptr<TRecibo> TServicoGerarReciboIsolado::Gerar(const TReferencia &referencia)
{
    referencia.Imovel->EscolherContrato(referencia.DataReferencia);
    auto recibo = std::make_unique<TRecibo>(referencia, dcNao);
    TServicoGerarEventosFixoIsolado(*recibo, TCalcularValorDiaRecibo()).Gerar(referencia.DataReferencia);
    return recibo;
}

void TServicoCalcularIrrfRecibo::Calcular(TRecibo &recibo) const
{
    const auto &contrato = recibo.Contrato();
    const TEvento &irrf = contrato.ConfiguracaoEventos->EventoIrrf;
    // A tax line that is already there ends the call, so a second call neither taxes again nor
    // adds lines.
    if (!contrato.CalcularIRRF || std::ranges::any_of(recibo.Eventos, [&](const TReciboEvento &l) { return l.Evento.MesmoQue(irrf); }))
        return;

    std::ranges::stable_sort(recibo.Eventos, {}, &TReciboEvento::CODIGOPESSOAFIN);
    std::map<int64_t, double> bases;
    for (const TReciboEvento &linha : recibo.Eventos)
        if (linha.TipoPessoa == gpProprietario)
            bases[linha.CODIGOPESSOAFIN] += int(linha.Evento.Irrf) * linha.ValorLancado;

    double total = 0;
    for (const auto &[proprietario, base] : bases)
        if (const double imposto = Imposto(RoundValor(base)); imposto > 0) {
            recibo.CriarReciboEvento(proprietario, irrf, gpProprietario).ValorLancado = imposto;
            total += imposto;
        }
    // The tenant's line is the sum of the owners' rounded amounts, so 80.00 and 12.35 give 92.35
    // to the cent.
    if (total > 0)
        recibo.CriarReciboEvento(contrato.CodigoInquilino, irrf, gpInquilino).ValorLancado = RoundValor(total);
}

// Both limits of a band belong to it, and the first band that fits decides; a base outside all
// bands gives 0. With a rate of 15 and a deduction of 370, a base of 3000 gives 450 - 370 = 80. An
// amount that only equals ValorIgnorado is dropped too.
double TServicoCalcularIrrfRecibo::Imposto(double base) const
{
    for (const auto &faixa : tabela.FaixaValores)
        if (faixa.VALORINICIAL <= base && base <= faixa.VALORFINAL) {
            const double imposto = RoundValor(base * faixa.ALIQUOTA / 100 - faixa.DESCONTO);
            return imposto > tabela.ValorIgnorado ? imposto : 0;
        }
    return 0;
}

}
