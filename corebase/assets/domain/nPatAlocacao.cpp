#include "nPatAlocacao.h"
#include "nDateUtil.h"
#include "nPatVarianteCliente.h"
#include "nUtil.h"
#include <cmath>

namespace nPatInterfaces {
namespace {

/// The days on which an allocation and a configuration both hold.
TnPeriodo Vigencia(const TAlocacao &alocacao, const TConfiguracao &configuracao)
{
    const TDateTime fim = configuracao.DataFinal();
    return {std::max(alocacao.DataInicial, configuracao.DataInicial).Data(),
            (alocacao.DataFinal ? std::min(alocacao.DataFinal, fim) : fim).Data()};
}

/// The cent that comes back in this month, unless the allocation ends in it.
double AjusteDoMes(const TAlocacao &alocacao, const TConfiguracao &configuracao, TDateTime data)
{
    if (alocacao.DataFinal && alocacao.DataFinal <= EndOfTheMonth(data))
        return 0;
    const IAjuste ajuste = configuracao.GetAjuste(alocacao);
    return ajuste && MesesEntreDataInicialEFinal(configuracao.DataInicial, data) % ajuste->IntervaloAjuste == 0 ? ajuste->ValorAjuste : 0;
}

bool AtingiuValor(const TAlocacao &alocacao, const TConfiguracao &configuracao, double acumulado)
{
    const double total = RoundValor(acumulado), limite = RoundValor(configuracao.ValorDe(alocacao));
    return configuracao.TipoConfiguracao == ntcfValorJusto ? std::abs(total) >= std::abs(limite) : total >= limite;
}

/// The last month takes what is left, and the cents that rounding would leave for one of their own. A fair value below the cost has
/// negative months.
void LimitarAoQueFalta(TEncargo &encargo, double falta)
{
    constexpr double Centavos = 0.02;
    const double sinal = encargo.Valor < 0 ? -1 : 1;
    if (encargo.Valor != 0 && RoundValor(sinal * (falta - encargo.Valor)) <= std::max(Centavos, std::abs(encargo.Valor) / 100))
        encargo.Valor = sinal * std::max(RoundValor(sinal * falta), 0.0);
}

/// The balance of an asset that was depreciated in full is dated before every month that a regeneration clears.
bool JaExiste(const TEncargo &saldo, const TConfiguracao &configuracao, const TEncargoList &existentes)
{
    return std::ranges::any_of(existentes, [&](const IEncargo &encargo) {
        return Vigente(encargo) && encargo->Status != ntsNovo && encargo->TipoEncargo == nteSaldoInicial
            && configuracao.MesmoLivro(*encargo) && encargo->DataFinal == saldo.DataFinal;
    });
}

}

IEncargo TAlocacao::NovoEncargo(const TConfiguracao &configuracao, int64_t tipoEncargo, double valor, TDateTime de, TDateTime ate) const
{
    return std::make_shared<TEncargo>(TEncargo{0, Codigobem, CodigoEmpresa, CodigoEstab, configuracao.TipoDepreciacao,
                                               configuracao.TipoConfiguracao, CodigoAlocacao, CodigoCentroCusto, CodigoLocalFisico, valor,
                                               de, ate, tipoEncargo, ntsNovo});
}

IEncargo TAlocacao::EncargoPeriodo(const TConfiguracao &configuracao, TDateTime data) const
{
    const TDateTime primeiro = StartOfTheMonth(data), ultimo = EndOfTheMonth(data).Data();
    const auto [inicio, fim] = Vigencia(*this, configuracao);
    if (Status == ntsBaixado || inicio > ultimo || fim < primeiro)
        return NovoEncargo(configuracao, ntePeriodo, 0, primeiro, ultimo);

    // One customer counts the day of a movement for the new allocation.
    TDateTime de = primeiro, ate = ultimo;
    if (inicio > primeiro)
        de = CodigoOrigem != 0 && nPatSfuncoes_U::EhCalvessa() ? inicio - 1 : inicio;
    if (fim <= ultimo)
        ate = nPatSfuncoes_U::EhCalvessa() ? fim - 1 : fim;
    if (ate < de)
        return NovoEncargo(configuracao, ntePeriodo, 0, primeiro, ultimo);

    const double dosDias = RoundValor((ate - de + 1) * (ValorEncargoMensal(configuracao, data) / (ultimo - primeiro + 1)));
    return NovoEncargo(configuracao, ntePeriodo, RoundValor(dosDias + AjusteDoMes(*this, configuracao, data)), de, ate);
}

TEncargoList TAlocacao::Encargos(const TConfiguracao &configuracao) const
{
    TEncargoList encargos;
    const auto [inicio, fim] = Vigencia(*this, configuracao);
    const TDateTime ultimoMes = StartOfTheMonth(configuracao.DataFinal());
    for (TDateTime mes = StartOfTheMonth(inicio); mes <= fim; mes = IncMonth(mes)) {
        const IEncargo encargo = EncargoPeriodo(configuracao, mes);
        if (mes == ultimoMes)
            encargo->Valor = RoundValor(Valor - encargos.ValorTotal(configuracao));
        if (encargo->Valor > 0)
            encargos.Add(encargo);
    }
    return encargos;
}

IAlocacao TAlocacao::AlterarDataFinal(TDateTime data) const
{
    const auto copia = std::make_shared<TAlocacao>(*this);
    copia->DataFinal = data;
    copia->Status = ntsNaoModificado;
    return copia;
}

IAlocacao TAlocacao::Sucessora(TDateTime inicio) const
{
    const auto nova = std::make_shared<TAlocacao>(*this);
    nova->IDAlocacao = 0;
    nova->CodigoOrigem = IDAlocacao;
    nova->DataInicial = inicio;
    nova->DataFinal = {};
    nova->Baixa.reset();
    nova->Transferencia.reset();
    nova->Status = ntsNovo;
    return nova;
}

IAlocacao TAlocacao::DuplicarParaValor(double valor, TDateTime inicio) const
{
    if (Quantidade == 0 || Valor == 0)
        throw Exception(
            QString("A alocação do bem %1 não pode ser dividida: %2 é 0.").arg(Codigobem).arg(Valor == 0 ? "o valor" : "a quantidade"));
    const IAlocacao nova = Sucessora(inicio);
    nova->Valor = valor;
    nova->Parte = Parte * valor / Valor;
    // Whole units; the last one is kept, however little of it is left.
    const double unidades = valor * double(Quantidade) / Valor;
    nova->Quantidade = unidades <= 1 ? 1 : Round(unidades);
    nova->ValorSocietario = RoundValor((unidades <= 1 ? unidades : double(nova->Quantidade)) * ValorSocietario / double(Quantidade));
    return nova;
}

IAlocacao TAlocacao::DuplicarParaValor(double valor) const
{
    const IAlocacao nova = DuplicarParaValor(valor, DataInicial);
    nova->DataFinal = DataFinal;
    return nova;
}

std::vector<IAlocacao> TAlocaoList::Primeiras() const
{
    std::vector<IAlocacao> primeiras;
    for (const IAlocacao &alocacao : itens) {
        if (!primeiras.empty() && alocacao->DataInicial < primeiras.front()->DataInicial)
            primeiras.clear();
        if (primeiras.empty() || alocacao->DataInicial == primeiras.front()->DataInicial)
            primeiras.push_back(alocacao);
    }
    return primeiras;
}

void TAlocaoList::DefinirPartes()
{
    double comprado = 0;
    for (const IAlocacao &alocacao : Primeiras())
        comprado += alocacao->Valor;
    for (const IAlocacao &alocacao : itens)
        alocacao->Parte = comprado > 0 ? alocacao->Valor / comprado : 1;
}

double TAlocaoList::Acumulado(const TEncargoList &encargos, const TConfiguracao &configuracao, const TAlocacao &alocacao) const
{
    double total =
        Primeiras().size() > 1 ? encargos.ValorTotal(configuracao, alocacao.CodigoAlocacao, {}) : encargos.ValorTotal(configuracao);
    // The charge of a write-off is made last. Until then the total holds what went with it.
    const auto origem = std::ranges::find_if(
        itens, [&](const IAlocacao &outra) { return alocacao.CodigoOrigem != 0 && outra->IDAlocacao == alocacao.CodigoOrigem; });
    if (origem == itens.end() || !Vigente((*origem)->Baixa))
        return total;
    const TBaixa &baixa = *(*origem)->Baixa;
    const bool baixado = std::ranges::any_of(encargos, [&](const IEncargo &encargo) {
        return Vigente(encargo) && encargo->TipoEncargo == baixa.Tipo && encargo->DataFinal == baixa.Data
            && configuracao.MesmoLivro(*encargo);
    });
    return baixado ? total : Dividir(total * alocacao.Valor, (*origem)->Valor);
}

double TAlocaoList::ValorTotal() const
{
    double total = 0;
    for (const IAlocacao &alocacao : itens)
        total += alocacao->Valor;
    return total;
}

TDateTime TAlocaoList::DataFinal() const
{
    TDateTime fim;
    for (const IAlocacao &alocacao : itens) {
        if (alocacao->DataFinal > fim)
            fim = alocacao->DataFinal;
        else if (alocacao->DataInicial >= fim)
            fim = {};
    }
    return fim;
}

TDateTime TAlocaoList::DataInicial() const
{
    TDateTime inicio = DataFinal();
    for (const IAlocacao &alocacao : itens)
        inicio = std::min(inicio, alocacao->DataInicial);
    return inicio;
}

TEncargoList TAlocaoList::EncargosPeriodo(const TConfiguracao &configuracao, TDateTime data) const
{
    TEncargoList encargos;
    for (const IAlocacao &alocacao : itens)
        if (const IEncargo encargo = alocacao->EncargoPeriodo(configuracao, data); encargo->Valor > 0)
            encargos.Add(encargo);
    return encargos;
}

IEncargo TAlocaoList::EncargoSaldoInicial(const TAlocacao &alocacao, const TConfiguracao &configuracao) const
{
    const TDateTime inicio = configuracao.DataInicial, vespera = inicio - 1;
    const double anterior = RoundValor(configuracao.EncargoAcumulado * alocacao.Parte);
    TDateTime corte = inicio > DataInicialUtilizacao ? vespera : DataInicialUtilizacao;
    if (RoundValor(alocacao.Valor) == anterior) {
        const TDateTime fim = configuracao.DataFinal();
        corte = alocacao.DataInicial == inicio ? fim : IncMonth(alocacao.DataInicial, MesesEntreDataInicialEFinal(inicio, fim)) - 1;
        if (inicio < corte || !corte)
            corte = vespera;
    }
    const IEncargo saldo = alocacao.NovoEncargo(configuracao, nteSaldoInicial, anterior, corte, corte);
    const double limite = RoundValor(configuracao.ValorDe(alocacao));
    for (TDateTime mes = inicio; mes < corte && !AtingiuValor(alocacao, configuracao, saldo->Valor); mes = IncMonth(mes)) {
        const double doMes = alocacao.EncargoPeriodo(configuracao, mes)->Valor;
        saldo->AjustarEncargo(std::abs(saldo->Valor + doMes) > std::abs(limite) ? limite - saldo->Valor : doMes);
    }
    return saldo;
}

bool TAlocaoList::GeraSaldoInicial(const TAlocacao &alocacao, const TConfiguracao &configuracao, TDateTime inicio) const
{
    return alocacao.CodigoOrigem == 0 && (inicio <= DataInicialUtilizacao || configuracao.DataInicial >= inicio);
}

/// What has accumulated when an allocation begins: what the one it came from has at its end, if those months are being made again too.
std::optional<double> TAlocaoList::Herdado(const TAlocacao &alocacao, const std::map<int64_t, double> &aoFim) const
{
    const auto origem = std::ranges::find(itens, alocacao.CodigoOrigem, [](const IAlocacao &outra) { return outra->IDAlocacao; });
    if (alocacao.CodigoOrigem == 0 || origem == itens.end() || !aoFim.contains(alocacao.CodigoOrigem))
        return {};
    const double total = aoFim.at(alocacao.CodigoOrigem);
    return Vigente((*origem)->Baixa) ? Dividir(total * alocacao.Valor, (*origem)->Valor) : total;
}

TEncargoList TAlocaoList::Encargos(const TConfiguracao &configuracao, const TEncargoList &existentes, TDateTime data) const
{
    const TDateTime inicio = std::max({DataInicial(), data, DataInicialUtilizacao});
    const TDateTime fim = DataFinal() ? DataFinal() : configuracao.DataFinal();
    TEncargoList novos;
    std::map<int64_t, double> aoFim;
    for (const IAlocacao &alocacao : itens) {
        if (!Vigente(alocacao))
            continue;
        const IEncargo saldo = EncargoSaldoInicial(*alocacao, configuracao);
        if (GeraSaldoInicial(*alocacao, configuracao, inicio) && !JaExiste(*saldo, configuracao, existentes)) {
            // An earlier configuration, or an earlier start of use, has left months that it holds too.
            const double gravado = existentes.ValorTotal(configuracao, saldo->DataFinal);
            if (std::abs(gravado) < std::abs(saldo->Valor))
                novos.Add(saldo->DuplicarParaValor(RoundValor(saldo->Valor - gravado), nteSaldoInicial));
        }

        const std::optional<double> herdado = Herdado(*alocacao, aoFim);
        double acumulado = herdado ? *herdado : Acumulado(existentes, configuracao, *alocacao);
        if (alocacao->CodigoOrigem == 0)
            acumulado = std::max(saldo->Valor, acumulado);
        TDateTime mes = StartOfTheMonth(std::max(inicio, Vigencia(*alocacao, configuracao).DataInicial));
        for (; mes < fim && !AtingiuValor(*alocacao, configuracao, acumulado); mes = IncMonth(mes)) {
            IEncargo encargo = alocacao->EncargoPeriodo(configuracao, mes);
            LimitarAoQueFalta(*encargo, configuracao.ADepreciar(*alocacao) - acumulado);
            acumulado += encargo->Valor;
            novos.Add(std::move(encargo));
        }
        if (alocacao->DataFinal >= StartOfTheMonth(inicio))
            aoFim[alocacao->IDAlocacao] = acumulado;
    }
    return novos;
}

}
