/*
 * Rebuilds an asset's charges from a given month on, in three passes: the months of each
 * configuration in force, the adjustment of the final months to the value left, and the charges of
 * movements. A short-lived TnRegeracao does one pass for one configuration, and the asset's charge
 * list is what carries results between passes. Each pass ends for all configurations before the
 * next begins, because a book may have several configurations and its adjustment totals the
 * charges of them together. Books left with charges but no configuration get only the movement
 * pass.
 */
#include "nDateUtil.h"
#include "nPatFactoryGerador.h"
#include "nPatServicoLimpeza.h"
#include "nUtil.h"
#include <cmath>
#include <ranges>

namespace nPatFactoryGerador {
namespace {

/// The last item that satisfies the condition; empty when none does.
template <class T> std::shared_ptr<T> Ultimo(const IList<T> &lista, auto condicao)
{
    for (const auto &item : lista | std::views::reverse)
        if (condicao(item))
            return item;
    return {};
}

// An end that is not later than the allocation's own write-off or transfer still counts as active.
// An allocation closed without such a movement, as a revaluation does, is out, because its
// successor carries the value on.
bool AlocacaoAindaAtiva(const IAlocacao &alocacao)
{
    const TDateTime fim = alocacao->DataFinal;
    return Vigente(alocacao)
        && (!fim || (alocacao->Baixa && fim <= alocacao->Baixa->Data) || (alocacao->Transferencia && fim <= alocacao->Transferencia->Data));
}

/// What a regeneration does for one configuration.
class TnRegeracao {
public:
    TnRegeracao(TBem &bem, const TConfiguracao &configuracao, TDateTime mes)
        : bem(bem), alocacoes(bem.ContasContabeis), encargos(bem.EncargosContabeis), configuracao(configuracao), mes(mes)
    {}

    // The new months are worked out from the list as it stands, and join it only afterwards.
    void GerarEncargosNormais() { encargos.Add(alocacoes.Encargos(configuracao, encargos, mes)); }
    void AjustarEncargosAlocacao();
    void ProcessarMovimentacoes();

private:
    const TConfiguracao &PegarUltimaCFGDoTipo() const;
    // Compared by address, so the configuration must be the very object in the asset's list and
    // not a copy.
    bool EhUltimaCFGDoTipo() const { return &PegarUltimaCFGDoTipo() == &configuracao; }
    TDateTime PegarDataFinalCFGNormalOriginal() const;
    std::vector<IAlocacao> PegarAlocacoesAtivas() const;
    void AjustarEncargoPelaDataAquisicao();
    void AjustarEncargoPeloValorResidual();
    bool PodeDeduzirEncargo(const TEncargo &encargo) const;
    void AjustarListaEncargosPeloValor(const TAlocacao &alocacao, double resto);

    // Movements of an allocation that ended before the month are not generated again. With 1 March
    // as the month, an end on 28 February is out and one on 1 March is in.
    bool Participa(const IAlocacao &alocacao) const { return Vigente(alocacao) && (!alocacao->DataFinal || alocacao->DataFinal >= mes); }
    bool Cobre(TDateTime data) const;
    void GerarEncargoTransf(const TAlocacao &alocacao, const TTransferencia &transferencia);
    void GerarEncargoBaixa(const TAlocacao &alocacao, const TBaixa &baixa);

    const TBem &bem;
    const TAlocaoList &alocacoes;
    TEncargoList &encargos;
    const TConfiguracao &configuracao;
    const TDateTime mes;
};

const TConfiguracao &TnRegeracao::PegarUltimaCFGDoTipo() const
{
    // The result is used without a test: the adjustment runs for configurations in force from the
    // asset's own list, so the search at least meets this one.
    return *Ultimo(bem.Configuracoes, [&](const IConfiguracao &outra) { return Vigente(outra) && configuracao.MesmoLivro(*outra); });
}

void TnRegeracao::AjustarEncargosAlocacao()
{
    // Both adjustments fall back on the last allocation in force and use it untested, so there has
    // to be one from here on.
    if (std::ranges::none_of(alocacoes, Vigente<TAlocacao>) || configuracao.EhConfiguracaoSemEncargos())
        return;
    // The remainder belongs to the whole book. If each of its configurations adjusted, the same
    // difference would be applied more than once.
    if (!EhUltimaCFGDoTipo())
        return;
    if (bem.FormaControleEncargo == 1)
        AjustarEncargoPelaDataAquisicao();
    else
        AjustarEncargoPeloValorResidual();
}

/// One row of each book takes part in a movement: the one in force, or the first.
bool TnRegeracao::Cobre(TDateTime data) const
{
    const TConfiguracao *emVigor = nullptr;
    // Relies on the list being in order of start. With rows from 2020 and 2022, a date in 2021
    // gives the first and one in 2023 the second; a date in 2019 falls back to the first.
    for (const IConfiguracao &outra : bem.Configuracoes)
        if (Vigente(outra) && configuracao.MesmoLivro(*outra) && (!emVigor || outra->DataInicial <= data))
            emVigor = outra.get();
    // A book without a configuration in force has nothing to compare with, so the one built for a
    // closed book passes.
    return !emVigor || emVigor == &configuracao;
}

/// When the asset's first fiscal rate would have taken all of it.
TDateTime TnRegeracao::PegarDataFinalCFGNormalOriginal() const
{
    // Until it has a rate, nothing ends.
    const auto fiscal = [](const IConfiguracao &outra) {
        return Vigente(outra) && outra->TipoDepreciacao == ntdFiscal && !outra->EhConfiguracaoSemEncargos();
    };
    // The search cannot come back empty: the caller asks only for a fiscal configuration in force
    // that has charges, and that one matches.
    const auto &primeira = static_cast<const TConfiguracaoFiscal &>(**std::ranges::find_if(bem.Configuracoes, fiscal));
    const bool daAquisicao = primeira.EncargoAcumulado != 0 || primeira.DataFinal() == primeira.DataInicial;
    // The day before the next period would begin: 60 months from 10 January 2020 end on 9 January
    // 2025.
    return IncMonth(daAquisicao ? bem.DATAAQUISICAO : primeira.DataInicial, primeira.Meses()) - 1;
}

std::vector<IAlocacao> TnRegeracao::PegarAlocacoesAtivas() const
{
    std::vector<IAlocacao> ativas;
    std::ranges::copy_if(alocacoes, std::back_inserter(ativas), AlocacaoAindaAtiva);
    if (ativas.empty())
        ativas.push_back(Ultimo(alocacoes, Vigente<TAlocacao>));
    return ativas;
}

void TnRegeracao::AjustarEncargoPelaDataAquisicao()
{
    const bool fiscal = configuracao.TipoDepreciacao == ntdFiscal;
    const TDateTime termino = fiscal ? PegarDataFinalCFGNormalOriginal() : configuracao.DataFinal();
    // The term is stretched to the end of its month, so one of 9 January keeps January's charge
    // and drops February's. This comes before the remainders below, which must not count the
    // dropped months.
    if (configuracao.TipoConfiguracao != ntcfValorJusto)
        encargos.RemoverSe([&, fim = EndOfTheMonth(termino)](const TEncargo &e) { return PodeDeduzirEncargo(e) && e.DataFinal > fim; });

    for (const IAlocacao &alocacao : PegarAlocacoesAtivas()) {
        if (alocacao->DataFinal && alocacao->DataFinal < termino) // the months went on in another, or ended with the asset
            continue;
        // Positive when something is still missing, negative when too much was charged: 1000 to
        // depreciate with 1003 accumulated gives -3.
        const double resto = RoundValor(configuracao.ADepreciar(*alocacao) - alocacoes.Acumulado(encargos, configuracao, *alocacao));
        if (configuracao.EncargoAcumulado != 0 && std::abs(resto) > RoundValor(configuracao.EncargoAcumulado))
            continue;
        // A gap wider than the charge worked out for the final date is left open. Against a charge
        // of 50, a missing 40 is adjusted and a missing 400 is not.
        if (resto <= RoundValor(configuracao.CalcularValorEncargo(*alocacao, termino)))
            AjustarListaEncargosPeloValor(*alocacao, resto);
    }
}

void TnRegeracao::AjustarEncargoPeloValorResidual()
{
    IAlocacao ultima = Ultimo(alocacoes, [](const IAlocacao &alocacao) { return Vigente(alocacao) && !alocacao->DataFinal; });
    if (!ultima)
        ultima = Ultimo(alocacoes, Vigente<TAlocacao>);
    if (Vigente(ultima->Baixa))
        return;

    const double total = encargos.ValorTotal(configuracao);
    const double resto = RoundValor(configuracao.ADepreciar(*ultima) - alocacoes.Acumulado(encargos, configuracao, *ultima));
    const bool AjusteDiferenteDoTotalADepreciado = -configuracao.ValorResidual - total - configuracao.EncargoAcumulado != resto;
    // The period charges must be large enough to absorb the remainder. With 500 of them, -20 goes
    // through, while 800 or -800 changes nothing.
    if (AjusteDiferenteDoTotalADepreciado && encargos.ValorTotalEncargos(configuracao, ntePeriodo) >= std::abs(resto))
        AjustarListaEncargosPeloValor(*ultima, resto);
}

/// What is stored before the month may be in the books.
bool TnRegeracao::PodeDeduzirEncargo(const TEncargo &encargo) const
{
    // Balances, transfers and write-offs are not touched, only monthly charges. The test is on the
    // book, so months made by its earlier configurations can be reduced too.
    return encargo.Status != ntsBaixado && encargo.TipoEncargo == ntePeriodo && encargo.DataInicial >= mes
        && configuracao.MesmoLivro(encargo);
}

/// An excess is taken off the last months. What is missing goes to the last one, unless it is more than a month's worth and than
/// what rounding may lose over the years: then the configuration ends before the value does.
void TnRegeracao::AjustarListaEncargosPeloValor(const TAlocacao &alocacao, double resto)
{
    constexpr double Arredondamento = 0.1;
    // The total still holds what a write-off is about to take out. The months up to it are no excess of what remains.
    TDateTime fechadoAte;
    for (const IAlocacao &outra : alocacoes)
        if (Vigente(outra->Baixa) && outra.get() != &alocacao && Participa(outra))
            fechadoAte = std::max(fechadoAte, EndOfTheMonth(outra->Baixa->Data));

    for (const IEncargo &encargo : encargos | std::views::reverse) {
        // What is missing may go only to a month inside the allocation's own dates. An excess
        // skips the months up to the latest write-off elsewhere: after one on 15 May, it starts
        // with June.
        if (!PodeDeduzirEncargo(*encargo)
            || (resto > 0 ? encargo->DataInicial < alocacao.DataInicial || (alocacao.DataFinal && encargo->DataFinal > alocacao.DataFinal)
                          : encargo->DataFinal <= fechadoAte))
            continue;
        if (encargo->Valor < 0) // of a fair value below the cost: removing it would add to the excess
            return;
        // An excess of 120 over months of 50 cancels the last two and reaches the third as -20.
        // Cancelled months stay in the list with their status changed, so the walk is not
        // disturbed.
        if (-resto > encargo->Valor) {
            encargo->Status = ntsBaixado;
            resto = RoundValor(resto + encargo->Valor);
            continue;
        }
        if (resto <= std::max(encargo->Valor, Arredondamento) || resto <= alocacao.ValorEncargoMensal(configuracao, encargo->DataFinal)) {
            encargo->AjustarEncargo(resto);
            if (RoundValor(encargo->Valor) == 0)
                encargo->Status = ntsBaixado;
        }
        return;
    }
}

void TnRegeracao::ProcessarMovimentacoes()
{
    // In the order of the allocations, which is that of time: each movement carries what the earlier ones have left.
    for (const IAlocacao &alocacao : alocacoes) {
        if (!Participa(alocacao))
            continue;
        if (Vigente(alocacao->Transferencia) && Cobre(alocacao->Transferencia->Data))
            GerarEncargoTransf(*alocacao, *alocacao->Transferencia);
        if (Vigente(alocacao->Baixa) && Cobre(alocacao->Baixa->Data))
            GerarEncargoBaixa(*alocacao, *alocacao->Baixa);
    }
}

void TnRegeracao::GerarEncargoTransf(const TAlocacao &alocacao, const TTransferencia &transferencia)
{
    const TDateTime data = transferencia.Data;
    // Read before the exit charge joins the list, so that charge cannot enter its own total. The
    // same amount then leaves here and enters the destination.
    const double acumulado = alocacoes.TotalEncargos(encargos, configuracao, alocacao, data);
    encargos.Add(alocacao.NovoEncargo(configuracao, nteTransfSaida, acumulado, data, data));

    const IAlocacao destino = Ultimo(alocacoes, [&](const IAlocacao &outra) { return outra->CodigoOrigem == alocacao.IDAlocacao; });
    if (!destino)
        throw Exception("Inconsistência na Tranferência, a alocação anterior não foi localizada!");
    const IEncargo entrada = destino->NovoEncargo(configuracao, nteTransfEntrada, acumulado, data, data);
    entrada->CodigoAlocacao = transferencia.CodigoAlocacaoTransf;
    encargos.Add(entrada);
}

void TnRegeracao::GerarEncargoBaixa(const TAlocacao &alocacao, const TBaixa &baixa)
{
    const double acumulado = alocacoes.TotalEncargos(encargos, configuracao, alocacao, baixa.Data);
    // The share of the charges that follows the value written off: 250 out of 1000, with 400
    // accumulated, takes 100.
    const double valor = RoundValor(Dividir(baixa.Valor * acumulado, alocacao.Valor));
    encargos.Add(alocacao.NovoEncargo(configuracao, baixa.Tipo, valor, baixa.Data, baixa.Data));
}

}

void TGeradorEncargo::RegerarEncargos(const IBem &bem, TDateTime dataInicial)
{
    bem->LerConfiguracoes();
    for (const auto passo :
         {&TnRegeracao::GerarEncargosNormais, &TnRegeracao::AjustarEncargosAlocacao, &TnRegeracao::ProcessarMovimentacoes})
        for (const IConfiguracao &configuracao : bem->Configuracoes)
            if (Vigente(configuracao))
                (TnRegeracao(*bem, *configuracao, StartOfTheMonth(dataInicial)).*passo)();
    // These stand-alone configurations hold no rate or dates, so they get no months and no
    // adjustment.
    for (const IConfiguracao &antiga : nPatServicoLimpeza::TnPatServicoLimpeza::LivrosEncerrados(*bem))
        TnRegeracao(*bem, *antiga, StartOfTheMonth(dataInicial)).ProcessarMovimentacoes();
}

}
