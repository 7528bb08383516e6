/*
 * Chooses the table for an annex and year, builds its brackets and finds the one for a revenue.
 * GerarFaixas drives the build and leaves limits and rates to the virtual Limite and GerarFaixa of
 * the chosen class. Before 2018 the build stores finished rates. From 2018 on it stores nominal
 * rates, deductions and shares, and EnquadrarFaixa computes the rates inside the table's own
 * bracket, so a look-up changes the table.
 */
#include "nFisSSimplesFederalFaixasAliqAnexo_U.h"
#include "nFisSSimplesFederalTabelas.h"
#include "nUtil.h"

using namespace nFisSSimplesFederalFaixa_U;
using namespace nFisSSimplesFederalTabelas;

namespace nFisSSimplesFederalFaixasAliqAnexo_U {
namespace {

/// In the order of the tables' columns.
constexpr TnAliqImposto Impostos[] = {TnAliqIRPJ, TnAliqCSLL, TnAliqCOFINS, TnAliqPIS, TnAliqINSS, TnAliqICMS, TnAliqIPI, TnAliqISS};

/// A sum of months may miss a limit by binary noise.
bool Contem(const TnFaixa &faixa, double receita)
{
    receita = RoundValor(receita, 4);
    return faixa.ReceitaInicial <= receita && receita <= faixa.ReceitaFinal;
}

using TnTabela = TnFaixasAliquotaAnexoFabrica::TnTabela;
template <class Base, template <int> class Anexo> TnTabela DaVersao(int anexo)
{
    // Base and Anexo must belong to the same year. Annex 6 has one class for every version.
    switch (anexo) {
    case 1: return std::make_unique<Anexo<1>>();
    case 2: return std::make_unique<Anexo<2>>();
    case 3: return std::make_unique<Anexo<3>>();
    case 4: return std::make_unique<Anexo<4>>();
    case 5: return std::make_unique<Anexo<5>>();
    case 6: return std::make_unique<TnFaixasAliquotaAnexoVI2015>();
    default: return std::make_unique<Base>();
    }
}

}

TnTabela TnFaixasAliquotaAnexoFabrica::CriarAnexo(int anexo, TDateTime data)
{
    const int ano = YearOf(data);
    if (ano >= 2018)
        return DaVersao<TnFaixasAliquotaAnexoBase2018, TnAnexo2018>(anexo);
    if (ano >= 2012)
        return DaVersao<TnFaixasAliquotaAnexoBase2012, TnAnexo2012>(anexo);
    // TnAnexo2010 sets Ate2008 and so serves the years before 2009; TnAnexo2011 serves 2009 to
    // 2011. Both have steps of 120,000.
    return ano >= 2009 ? DaVersao<TnFaixasAliquotaAnexoBase2010_2011, TnAnexo2011>(anexo)
                       : DaVersao<TnFaixasAliquotaAnexoBase2010_2011, TnAnexo2010>(anexo);
}

TnFaixa &TnFaixasAliquotaAnexo::AddFaixa()
{
    // The virtual CriarFaixa decides the bracket's type. The list holds pointers, so the returned
    // reference survives later additions.
    TnFaixa &faixa = *LstFaixas.emplace_back(CriarFaixa());
    faixa.NumeroFaixa = int(LstFaixas.size());
    return faixa;
}

std::shared_ptr<TnFaixa> TnFaixasAliquotaAnexo::EnquadrarFaixa(double receita)
{
    // The caller shares the bracket with the table. The one returned when nothing fits is new and
    // not in the list.
    for (const auto &faixa : LstFaixas)
        if (Contem(*faixa, receita))
            return faixa;
    return CriarFaixaAliquotaZero();
}

std::shared_ptr<TnFaixa> TnFaixasAliquotaAnexo::EnquadrarFaixa(double receita, TnAliqImposto imposto, double teto)
{
    // With a cap of 3,600,000, a revenue of 4,000,000 finds the ICMS bracket of 3,600,000.
    return EnquadrarFaixa(imposto == TnAliqICMS || imposto == TnAliqISS ? std::min(receita, teto) : receita);
}

double TnFaixasAliquotaAnexo::EnquadrarFaixa(double receita, TnAliqImposto imposto) const
{
    double aliquota = 0;
    // Does not stop at a match: where several brackets contain the revenue the last one counts,
    // while the look-up by revenue alone takes the first.
    for (const auto &faixa : LstFaixas)
        if (Contem(*faixa, receita))
            aliquota = faixa->GetValorAliquota(imposto);
    return aliquota;
}

void TnFaixasAliquotaAnexo::ZerarAliquotas(const std::vector<TnAliqImposto> &impostos)
{
    for (const auto &faixa : LstFaixas)
        faixa->ZerarAliquotas(impostos);
}

void TnFaixasAliquotaAnexoBase::GerarFaixas()
{
    // A last limit of 0 marks a table without limits, which gets no bracket above the last either.
    const bool comLimites = GetReceitaBrutaFinal() > 0;
    for (int numero = 1; numero <= Faixas(); ++numero) {
        TnFaixa &faixa = AddFaixa();
        faixa.ReceitaFinal = Limite(numero);
        if (comLimites && numero == 1)
            faixa.TipoDescricao = tdAte;
        else if (comLimites)
            faixa.ReceitaInicial = RoundValor(Limite(numero - 1) + 0.01);
        // The bracket must already be in the list, because PreencherFaixa reaches it as the last
        // one there.
        GerarFaixa(numero, faixa);
    }
    if (comLimites)
        GerarFaixaAdicional();
}

void TnFaixasAliquotaAnexoBase::GerarFaixaAdicional()
{
    const TnFaixa &ultima = *LstFaixas.back();
    TnFaixa &faixa = AddFaixa();
    faixa.TipoDescricao = tdAcima;
    faixa.ReceitaInicial = RoundValor(ultima.ReceitaFinal + 0.01);
    faixa.ReceitaFinal = 999'999'999.99;
    // Each rate is raised and rounded by itself, 3.50 becoming 4.20, and the total is then taken
    // from the results.
    for (int imposto = TnAliqIRPJ; imposto <= TnAliqISS; ++imposto)
        faixa.SetValorAliquota(TnAliqImposto(imposto), RoundValor(1.2 * ultima.GetValorAliquota(TnAliqImposto(imposto))));
    faixa.CalcularAliqTotal();
}

// ---- before 2018

double EscolherPeloFatorR(double fatorR, bool ate2008, std::span<const double> aliquotas)
{
    // Whole hundredths make the comparisons exact.
    const int64_t centesimos = Round(RoundValor(fatorR) * 100);
    // The bracket's own rate counts from 0.40 up; below that the rate is the same in all brackets.
    if (ate2008)
        return centesimos >= 40 ? aliquotas[0] : centesimos >= 35 ? 14.00 : centesimos >= 30 ? 14.50 : 15.00;
    // One rate for each five hundredths: 0.27 gives 27 / 5 - 1 = 4, the fifth rate. Below 0.10 the
    // first applies, and high factors stop at the last.
    return aliquotas[size_t(std::clamp<int64_t>(centesimos / 5 - 1, 0, std::ssize(aliquotas) - 1))];
}

void PreencherFaixaAntiga(const TnFaixasAliquotaAnexoBase &tabela, int anexo, bool ate2008, int numero, TnFaixa &faixa)
{
    if (anexo == 5) {
        const auto &antiga = AnexoVAte2008[numero - 1];
        const auto &nova = AnexoVDe2009[numero - 1];
        faixa.AliqOUTROS = ate2008 ? tabela.GetAliquotaOutros({&antiga.Outros, 1}) : tabela.GetAliquotaOutros(nova.Outros);
        faixa.AliqICMS = ate2008 ? antiga.ICMS : 0;
        faixa.AliqISS = ate2008 ? antiga.ISS : nova.ISS;
        faixa.CalcularAliqTotal();
        return;
    }
    // The rows since 2009 are the default, and Ate2008 lists just the brackets that differ. Column
    // 0 is the total, so the taxes start at column 1.
    TnLinha linha = De2009[anexo - 1][numero - 1];
    for (const auto &outra : Ate2008)
        if (ate2008 && outra.Anexo == anexo && outra.Faixa == numero)
            linha = outra.Aliquotas;
    faixa.AliqTotal = linha[0];
    for (size_t i = 0; i < std::size(Impostos); ++i)
        faixa.SetValorAliquota(Impostos[i], linha[i + 1]);
}

double TnFaixasAliquotaAnexoVI2015::GetPartilhaCPP(double multiplicador) const
{
    // A factor of 0.2 gives 50, and from 0.4 on it is 100; a multiplier of 0.9 turns 50 into 45.
    return std::clamp(ValorFatorR / 0.004, 0.0, 100.0) * multiplicador;
}

/// That of IRPJ and CSLL together.
double TnFaixasAliquotaAnexoVI2015::PartilhaDoLucro() const
{
    // Up to a factor of 0.1 they take all that the CPP leaves. With a factor of 0.2 and a CPP of
    // 45 they take half of 55, and the other 27.5 goes to COFINS and PIS.
    return (ValorFatorR > 0.1 ? 0.1 / ValorFatorR : 1) * (100 - FAliqPartilhaCPP);
}

void TnFaixasAliquotaAnexoVI2015::GerarFaixa(int numero, TnFaixa &faixa)
{
    const double federal = AnexoVI[numero - 1];
    // Must come first, because all the shares below are computed from this field. The multiplier
    // falls from 0.9 by 0.025 a bracket.
    FAliqPartilhaCPP = GetPartilhaCPP(0.900 - 0.025 * (numero - 1));
    faixa.AliqISS = AnexoVDe2009[numero - 1].ISS;
    faixa.AliqIRPJ = GetAliquotaIRPJ(federal);
    faixa.AliqCSLL = GetAliquotaCSLL(federal);
    faixa.AliqCOFINS = GetAliquotaCOFINS(federal);
    faixa.AliqPIS = GetAliquotaPIS(federal);
    faixa.AliqOUTROS = CalcularAliquotaOutros(federal);
    faixa.CalcularAliqTotal();
}

// ---- from 2018

double TnFaixasAliquotaAnexoBase2018::Limite(int numero) const
{
    static constexpr double limites[] = {180'000, 360'000, 720'000, 1'800'000, 3'600'000, 4'800'000};
    return limites[numero - 1];
}

void TnFaixasAliquotaAnexoBase2018::PreencherFaixa(int anexo, int numero) const
{
    const auto &linha = De2018[anexo - 1][numero - 1];
    TnFaixa2018 &faixa = GetFaixa2018();
    faixa.AliquotaNominal = linha.Nominal;
    faixa.ValorADeduzir = linha.Deduzir;
    for (size_t i = 0; i < std::size(Impostos); ++i) {
        if (linha.Reparticao[i] > 0)
            faixa.AddPercentualReparticao(Impostos[i], linha.Reparticao[i]);
        if (numero == 5 && ExcedenteISS[anexo - 1][i] > 0)
            faixa.AddRedistribuicaoIssExcedente(Impostos[i], ExcedenteISS[anexo - 1][i]);
    }
}

void TnFaixasAliquotaAnexoBase2018::GerarFaixaAdicional()
{
    // Creates the bracket and its limits; GerarFaixa then fills it, as the last in the list, with
    // the row of the sixth bracket.
    TnFaixasAliquotaAnexoBase::GerarFaixaAdicional();
    GerarFaixa(Faixas(), *LstFaixas.back());
}

std::shared_ptr<TnFaixa> TnFaixasAliquotaAnexoBase2018::EnquadrarFaixa(double receita)
{
    const std::shared_ptr<TnFaixa> faixa = TnFaixasAliquotaAnexoBase::EnquadrarFaixa(receita);
    // A revenue of 5,000,000 is thus computed with 4,800,000, which holds the rates at those of
    // the last limit.
    const double teto = faixa->TipoDescricao == tdAcima ? GetReceitaBrutaFinal() : TotalReceitaAcumulada;
    dynamic_cast<TnFaixa2018 &>(*faixa).CalcularAliquotaEfetiva(std::min(TotalReceitaAcumulada, teto));
    return faixa;
}

}
