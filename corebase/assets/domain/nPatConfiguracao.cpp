/*
 * Works out what an allocation is charged for a month and when a configuration ends. The base
 * class scales the configuration's amounts to the allocation's share, while the fiscal method
 * starts from the allocation's own value. Each method then applies its rate, equal part, weight or
 * units and rounds the result. The scaling reads ParteAvaliada, so TBem::LerConfiguracoes has to
 * run first.
 */
#include "nPatConfiguracao.h"
#include "nDateUtil.h"
#include "nPatAlocacao.h"
#include "nUtil.h"
#include <cmath>

namespace nPatInterfaces {
namespace {

// A month of 33.3333 is charged as 33.33, which gives 0.01 every 3 months; one of 66.6667 is
// charged as 66.67 and gives -0.01 with an interval of -3. Rounding loses at most half a cent, so
// the interval can't come out as 0.
TAjuste AjusteDoArredondamento(double mensal)
{
    constexpr double Centavo = 0.01, Ruido = 0.0000001;
    const double perdido = mensal - RoundValor(mensal);
    if (std::abs(perdido) < Ruido)
        return {};
    // The subtraction leaves binary noise, which must not decide where a half goes.
    return {std::copysign(Centavo, perdido), int(Round(RoundValor(Centavo / perdido, 4)))};
}

}

IUnidadeProduzida TUnidadeProduzidaList::UnidadesNaData(TDateTime data) const
{
    const auto achada = std::ranges::find(*this, StartOfTheMonth(data), &TUnidadeProduzida::DataCfg);
    return achada == end() ? nullptr : &*achada;
}

TDateTime TConfiguracao::CalcularDataFinal() const { return IncMonth(DataInicial, int(Round(VidaUtil))) - 1; }

// An allocation with a Parte of 0.25 has half of a value that was set when 0.5 was left: 0.25 /
// 0.5.
double TConfiguracao::Parte(const TAlocacao &alocacao) const { return Dividir(alocacao.Parte, ParteAvaliada); }
double TConfiguracao::ValorDe(const TAlocacao &alocacao) const { return Valor * Parte(alocacao); }
double TConfiguracao::ADepreciar(const TAlocacao &alocacao) const { return ValorDe(alocacao) - ValorResidual * Parte(alocacao); }
double TConfiguracao::Base(const TAlocacao &alocacao) const { return ADepreciar(alocacao) - EncargoAcumulado * Parte(alocacao); }

TConfiguracaoFiscal::TConfiguracaoFiscal(TDadosConfiguracao dados) : TConfiguracao(ntdFiscal, std::move(dados))
{
    TipoConfiguracao = ntcfContabil;
    Valor = ValorResidual = 0;
}

// 1200 is 12 months times 100 per cent: 12000 at 10% a year gives 100 a month.
double TConfiguracaoFiscal::Mensal(const TAlocacao &alocacao) const { return alocacao.Valor * PercentualEncargo / 1200; }
double TConfiguracaoFiscal::ValorDe(const TAlocacao &alocacao) const { return alocacao.Valor; }
double TConfiguracaoFiscal::CalcularValorEncargo(const TAlocacao &alocacao, TDateTime) const { return RoundValor(Mensal(alocacao)); }
IAjuste TConfiguracaoFiscal::GetAjuste(const TAlocacao &alocacao) const { return AjusteDoArredondamento(Mensal(alocacao)); }

int TConfiguracaoFiscal::Meses() const
{
    if (PercentualEncargo == 0)
        throw Exception(QString("O fim da depreciação fiscal do bem %1 não pode ser calculado com a taxa de 0%.").arg(CodigoBem));
    return int(Round(1200 / PercentualEncargo));
}

TDateTime TConfiguracaoFiscal::CalcularDataFinal() const
{
    // Tested after rounding, so a rate of 0.004% has no end instead of one 300,000 months away,
    // and Meses isn't asked about a rate of 0.
    return RoundValor(PercentualEncargo) == 0 ? TDateTime() : IncMonth(DataInicial, Meses()) - 1;
}

double TConfiguracaoLinhaReta::Mensal(const TAlocacao &alocacao) const { return Dividir(ADepreciar(alocacao), VidaUtil); }
double TConfiguracaoLinhaReta::CalcularValorEncargo(const TAlocacao &alocacao, TDateTime) const { return RoundValor(Mensal(alocacao)); }
IAjuste TConfiguracaoLinhaReta::GetAjuste(const TAlocacao &alocacao) const { return AjusteDoArredondamento(Mensal(alocacao)); }

int64_t TConfiguracaoPorDigitos::Meses() const
{
    const int64_t meses = Round(VidaUtil);
    if (meses <= 0)
        throw Exception(QString("A vida útil do bem %1 deve ser de pelo menos um mês.").arg(CodigoBem));
    return meses;
}

int TConfiguracaoPorDigitos::MesesAnteriores() const
{
    const int anteriores = EncargoAcumulado > 0 && DataAquisicao ? MesesEntreDataInicialEFinal(DataAquisicao, DataInicial) : 0;
    return anteriores > 0 && anteriores < VidaUtil ? anteriores : 0; // a life that is over already can only be the one that is left
}

TDateTime TConfiguracaoPorDigitos::CalcularDataFinal() const
{
    // Counted from the purchase, so months that are over aren't granted again: 60 months from 1
    // January 2020 end on 31 December 2024, even if the configuration starts in 2021.
    return MesesAnteriores() == 0 ? TConfiguracao::CalcularDataFinal() : IncMonth(DataAquisicao, int(Round(VidaUtil))) - 1;
}

double TConfiguracaoPorDigitos::PeloPeso(const TAlocacao &alocacao, int64_t peso, int64_t soma) const
{
    return RoundValor(Base(alocacao) * double(peso) / double(soma));
}

double TConfiguracaoSaldoDecrescente::CalcularValorEncargo(const TAlocacao &alocacao, TDateTime data) const
{
    if (VidaUtil == 0)
        return 0;
    // Another configuration may follow before the useful life ends, and doesn't change the weights.
    const int64_t restantes = Meses() - MesesAnteriores();
    // With 5 months left from 1 January the weights run 5, 4, 3, 2, 1 over a sum of 15, so a base
    // of 1500 gives 500 first and 100 last.
    return PeloPeso(alocacao, MesesEntreDataInicialEFinal(data, CalcularDataFinal()) + 1, restantes * (restantes + 1) / 2);
}

double TConfiguracaoSaldoCrescente::CalcularValorEncargo(const TAlocacao &alocacao, TDateTime data) const
{
    if (VidaUtil == 0)
        return 0;
    const int64_t meses = Meses(), anteriores = MesesAnteriores();
    // A life of 5 months with 2 of them over leaves the weights 3, 4 and 5, and the sum 15 - 3 =
    // 12.
    return PeloPeso(alocacao, anteriores + MesesEntreDataInicialEFinal(DataInicial, data) + 1,
                    (meses * (meses + 1) - anteriores * (anteriores + 1)) / 2);
}

double TConfiguracaoUnidadeProduzida::CalcularValorEncargo(const TAlocacao &alocacao, TDateTime data) const
{
    const IUnidadeProduzida doMes = UnidadesProduzidas.UnidadesNaData(data);
    // A month's own entry wins even with 0 units; ProducaoMensal only stands in where there is no
    // entry.
    const double unidades = doMes ? doMes->UnidadesProduzidas : ProducaoMensal;
    if (unidades == 0)
        return 0;
    if (ProducaoTotal == 0)
        throw Exception(QString("O bem %1 tem unidades produzidas, mas a sua produção total é 0.").arg(CodigoBem));
    return RoundValor(Base(alocacao) * unidades / ProducaoTotal);
}

}
