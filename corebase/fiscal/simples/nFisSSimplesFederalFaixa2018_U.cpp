/*
 * Works out the rates of one bracket from a revenue: an effective total is split among the taxes
 * by stored shares, and ISS above 5 % is then handed to other taxes. ListaValoresDistribuidosISS
 * remembers those extra points between calls, so that the next calculation can take them back.
 * FAliquotasAntesRedistribuicaoISS keeps the rates from before the hand-over, which makes
 * CalcularAliquotaEfetiva a precondition for SetarAliquotasEspecificasERedistribuirISS.
 */
#include "nFisSSimplesFederalFaixa2018_U.h"
#include "nFisSfuncoesCodigos_U.h"
#include "nUtil.h"

using namespace nFisSSimplesFederalFaixa_U;

namespace nFisSSimplesFederalFaixa2018_U {

static constexpr double TetoISS = 5;

double TnFaixa2018::PegarPercentualReparticao(TnAliqImposto imposto) const
{
    return FPercentualReparticao.contains(imposto) ? FPercentualReparticao.at(imposto) : 0;
}

void TnFaixa2018::ZerarAliquotas(const std::vector<TnAliqImposto> &impostos)
{
    for (const TnAliqImposto imposto : impostos)
        FPercentualReparticao.erase(imposto);
}

void TnFaixa2018::CalcularAliquotaEfetiva(double receita)
{
    // A tax without a share of its own would keep what it got of an earlier excess.
    for (const auto &[imposto, pontos] : ListaValoresDistribuidosISS)
        SetValorAliquota(imposto, GetValorAliquota(imposto) - pontos);
    CalcularReparticaoEntreImpostos(CalcularAliquotaEfetivaTotal(receita));
    CalcularAliqTotal();
    // Taken before the redistribution, because SetarAliquotasEspecificasERedistribuirISS starts
    // over from these rates.
    FAliquotasAntesRedistribuicaoISS = GetDicAliquotasAtuais();
    CalcularRedistribuicaoIssExcedente();
}

double TnFaixa2018::CalcularAliquotaEfetivaTotal(double receita) const
{
    // A nominal 10 % with 6,000 to deduct and a revenue of 200,000 gives (20,000 - 6,000) /
    // 200,000 = 7 %.
    return ValorADeduzir <= 0 ? AliquotaNominal : Dividir(AliquotaNominal / 100 * receita - ValorADeduzir, receita) * 100;
}

void TnFaixa2018::CalcularReparticaoEntreImpostos(double efetiva)
{
    for (const auto &[imposto, percentual] : FPercentualReparticao)
        SetValorAliquota(imposto, efetiva * percentual / 100);
}

void TnFaixa2018::CalcularRedistribuicaoIssExcedente()
{
    // Emptied even when ISS stays within the cap, or the next calculation would subtract points
    // that were not granted this time.
    ListaValoresDistribuidosISS.clear();
    if (AliqISS > TetoISS && !IncidenciaSimultaneaIpiIssIcms) {
        // ISS of 6 is set to 5 and leaves an excess of 1; a share of 25 then adds 0.25 points to
        // its tax.
        const double excedente = std::exchange(AliqISS, TetoISS) - TetoISS;
        for (const auto &[imposto, percentual] : RedistribuicaoIssExcedente) {
            const double pontos = ListaValoresDistribuidosISS[imposto] = excedente * percentual / 100;
            SetValorAliquota(imposto, GetValorAliquota(imposto) + pontos);
        }
    }
    CalcularAliqTotal();
}

void TnFaixa2018::SetarAliquotas(const TnAliquotas &aliquotas)
{
    for (const auto &[imposto, aliquota] : aliquotas)
        SetValorAliquota(imposto, aliquota);
}

void TnFaixa2018::SetarAliquotasEspecificasERedistribuirISS(const TnAliquotas &aliquotas)
{
    // Restoring first keeps the excess from being added twice. The snapshot itself is not updated,
    // so a second call also drops the specific rates of the first.
    SetarAliquotas(FAliquotasAntesRedistribuicaoISS);
    SetarAliquotas(aliquotas);
    CalcularRedistribuicaoIssExcedente();
}

TnFaixa2018::TnAliquotas TnFaixa2018::GetDicAliquotasAtuais() const
{
    TnAliquotas aliquotas;
    for (int imposto = TnAliqTotal; imposto <= TnAliqISS; ++imposto)
        aliquotas[TnAliqImposto(imposto)] = GetValorAliquota(TnAliqImposto(imposto));
    return aliquotas;
}

QString TnFaixa2018::GetDescricaoOutros() const
{
    QStringList linhas;
    const auto listar = [&](const char *titulo, const TnAliquotas &valores) {
        linhas << "----" << titulo;
        for (const auto &[imposto, valor] : valores)
            linhas << nFisSfuncoes_U::GetDescricaoAliqImposto(imposto) + ": " + FormatFloat({}, valor);
    };
    listar("FListaValoresDistribuidosISS", ListaValoresDistribuidosISS);
    listar("FRedistribuicaoIssExcedente", RedistribuicaoIssExcedente);
    return linhas.join("\r\n");
}

}
