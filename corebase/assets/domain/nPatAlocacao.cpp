/*
 * Works out what the allocations of an asset are charged month by month in one book, and splits or
 * continues them when the asset moves. EncargoPeriodo makes a single month by days. The list's
 * Encargos strings such months together, starting from an opening balance, the stored charges or
 * what the origin had accumulated, and stops at the value to depreciate. DefinirPartes has to set
 * the shares before Acumulado uses them. An origin should stand before its successors in the list,
 * since totals are handed on in that order.
 */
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
    // A configuration that runs on gets a far date, so that min() works. Where the two do not
    // meet, the end comes before the start, and EncargoPeriodo then charges 0.
    const TDateTime fim = configuracao.SegueAteOFim() ? EncodeDate(9999, 12, 31) : configuracao.DataFinal();
    return {std::max(alocacao.DataInicial, configuracao.DataInicial).Data(),
            (alocacao.DataFinal ? std::min(alocacao.DataFinal, fim) : fim).Data()};
}

/// The cent that comes back in this month, unless the allocation ends in it.
double AjusteDoMes(const TAlocacao &alocacao, const TConfiguracao &configuracao, TDateTime data)
{
    if (alocacao.DataFinal && alocacao.DataFinal <= EndOfTheMonth(data))
        return 0;
    // With an interval of 3 the adjustment falls where the months counted from the configuration's
    // start are 0, 3, 6 and so on. The interval must not be 0.
    const IAjuste ajuste = configuracao.GetAjuste(alocacao);
    return ajuste && MesesEntreDataInicialEFinal(configuracao.DataInicial, data) % ajuste->IntervaloAjuste == 0 ? ajuste->ValorAjuste : 0;
}

bool AtingiuValor(const TAlocacao &alocacao, const TConfiguracao &configuracao, double acumulado)
{
    // Both sides are rounded, so that a stray fraction does not call for one more month. A fair
    // value is compared by size: -1000 has reached -1000, -900 has not.
    const double total = RoundValor(acumulado), limite = RoundValor(configuracao.ADepreciar(alocacao));
    return configuracao.TipoConfiguracao == ntcfValorJusto ? std::abs(total) >= std::abs(limite) : total >= limite;
}

/// The last month takes what is left, and the cents that rounding would leave for one of their own. A fair value below the cost has
/// negative months.
void LimitarAoQueFalta(TEncargo &encargo, double falta)
{
    constexpr double Centavos = 0.02;
    // Take a month of 100. With 100.80 left, the odd 0.80 is under 1% and the month takes it all;
    // with 60 left it takes 60; with 101.50 left it stays 100. If too much was charged already, it
    // drops to 0 instead of changing sign. A month of 0 is left alone.
    const double sinal = encargo.Valor < 0 ? -1 : 1;
    if (encargo.Valor != 0 && RoundValor(sinal * (falta - encargo.Valor)) <= std::max(Centavos, std::abs(encargo.Valor) / 100))
        encargo.Valor = sinal * std::max(RoundValor(sinal * falta), 0.0);
}

/// By when the months that a value needs are over. What is left of it takes as many months as all of it at most.
TDateTime Prazo(const TConfiguracao &configuracao, TDateTime primeiroMes)
{
    const TDateTime fim = configuracao.DataFinal();
    if (!configuracao.CobraTudo)
        return fim;
    // If the life ended before the first month to be made, that month still lies within the limit
    // and can take the rest.
    if (!configuracao.SegueAteOFim())
        return EndOfTheMonth(std::max(fim, primeiroMes)).Data(); // a life from the 2nd on ends on a 1st
    constexpr int MesesPartidos = 2;
    // The months gone by are added to the configured end, and two more for months charged only by
    // days: with 14 gone by, the limit is 16 months after fim.
    return IncMonth(fim, std::max(MesesEntreDataInicialEFinal(configuracao.DataInicial, primeiroMes), 0) + MesesPartidos);
}

bool TemMesesAntes(const TConfiguracao &configuracao, const TEncargoList &encargos, TDateTime dia)
{
    // An opening balance stands for earlier months but is not one, so it does not count here.
    return std::ranges::any_of(encargos, [&](const IEncargo &encargo) {
        return Vigente(encargo) && encargo->TipoEncargo != nteSaldoInicial && encargo->DataInicial < dia
            && configuracao.MesmoLivro(*encargo);
    });
}

}

IEncargo TAlocacao::NovoEncargo(const TConfiguracao &configuracao, int64_t tipoEncargo, double valor, TDateTime de, TDateTime ate) const
{
    // The values go in by position and must follow the order of TEncargo's fields. The ID of 0 and
    // ntsNovo mark a charge that is not stored yet.
    return std::make_shared<TEncargo>(TEncargo{0, Codigobem, CodigoEmpresa, CodigoEstab, configuracao.TipoDepreciacao,
                                               configuracao.TipoConfiguracao, CodigoAlocacao, CodigoCentroCusto, CodigoLocalFisico, valor,
                                               de, ate, tipoEncargo, ntsNovo});
}

// Gives a charge in every case, so that callers can read Valor without a test for null.
IEncargo TAlocacao::EncargoPeriodo(const TConfiguracao &configuracao, TDateTime data) const
{
    const TDateTime primeiro = StartOfTheMonth(data), ultimo = EndOfTheMonth(data).Data();
    const auto [inicio, fim] = Vigencia(*this, configuracao);
    if (Status == ntsBaixado || inicio > ultimo || fim < primeiro)
        return NovoEncargo(configuracao, ntePeriodo, 0, primeiro, ultimo);

    // One customer counts the day of a movement for the new allocation.
    TDateTime de = primeiro, ate = ultimo;
    // If one allocation ends on the 9th and its successor starts on the 10th, that customer
    // charges the old one up to the 8th and the new one from the 9th, so no day counts twice.
    if (inicio > primeiro)
        de = CodigoOrigem != 0 && nPatSfuncoes_U::EhCalvessa() ? inicio - 1 : inicio;
    if (fim <= ultimo)
        ate = nPatSfuncoes_U::EhCalvessa() ? fim - 1 : fim;
    // Both can touch the month without meeting: an allocation that ends on the 5th, a
    // configuration that starts on the 10th.
    if (ate < de)
        return NovoEncargo(configuracao, ntePeriodo, 0, primeiro, ultimo);

    // Of 310 for March, the 10th to the 31st make 22 days of 10, so 220. The adjustment is added
    // in full, not by days.
    const double dosDias = RoundValor((ate - de + 1) * (ValorEncargoMensal(configuracao, data) / (ultimo - primeiro + 1)));
    return NovoEncargo(configuracao, ntePeriodo, RoundValor(dosDias + AjusteDoMes(*this, configuracao, data)), de, ate);
}

TEncargoList TAlocacao::Encargos(const TConfiguracao &configuracao) const
{
    TEncargoList encargos;
    const auto [inicio, fim] = Vigencia(*this, configuracao);
    const TDateTime ultimoMes = StartOfTheMonth(configuracao.DataFinal());
    // The configured end is needed as well, because Vigencia gives the year 9999 for an open
    // allocation whose configuration runs on.
    for (TDateTime mes = StartOfTheMonth(inicio); mes <= std::min(fim, configuracao.DataFinal().Data()); mes = IncMonth(mes)) {
        const IEncargo encargo = EncargoPeriodo(configuracao, mes);
        // A value of 1000 with two months of 333.33 leaves 333.34 for the last. An allocation that
        // ends before this month does not get here and takes no remainder.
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

// The link is this one's ID, so it has to be stored first: with an origin of 0 the new one would
// count as an original. Write-off and transfer belong to the end of the old one and do not go
// along.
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
    // Both are divisors below.
    if (Quantidade == 0 || Valor == 0)
        throw Exception(
            QString("A alocação do bem %1 não pode ser dividida: %2 é 0.").arg(Codigobem).arg(Valor == 0 ? "o valor" : "a quantidade"));
    const IAlocacao nova = Sucessora(inicio);
    nova->Valor = valor;
    nova->Parte = Parte * valor / Valor;
    // Whole units; the last one is kept, however little of it is left.
    const double unidades = valor * double(Quantidade) / Valor;
    nova->Quantidade = unidades <= 1 ? 1 : Round(unidades);
    // Take 10 units worth 1000, with a ValorSocietario of 2000. A value of 260 makes 2.6 units, so
    // 3 are kept, at 600. A value of 40 makes 0.4, so 1 is kept, but at 80, the worth of the
    // fraction.
    nova->ValorSocietario = RoundValor((unidades <= 1 ? unidades : double(nova->Quantidade)) * ValorSocietario / double(Quantidade));
    return nova;
}

IAlocacao TAlocacao::DuplicarParaValor(double valor) const
{
    // The new one runs beside this one over the same dates, not after it.
    const IAlocacao nova = DuplicarParaValor(valor, DataInicial);
    nova->DataFinal = DataFinal;
    return nova;
}

std::vector<IAlocacao> TAlocaoList::Primeiras() const
{
    std::vector<IAlocacao> primeiras;
    // An earlier date throws away what was gathered so far, an equal one joins it.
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
    // For an asset bought as 600 and 400, a later allocation of 300 has a share of 0.3. Closed
    // ones have shares too, so only those of a single day, as in ParteEm, can be added up.
    for (const IAlocacao &alocacao : itens)
        alocacao->Parte = comprado > 0 ? alocacao->Valor / comprado : 1;
}

double TAlocaoList::ParteEm(TDateTime dia, int64_t conta) const
{
    double parte = 0;
    for (const IAlocacao &alocacao : itens)
        if (Vigente(alocacao) && alocacao->DataInicial <= dia && (!alocacao->DataFinal || alocacao->DataFinal >= dia)
            && (conta == 0 || alocacao->CodigoAlocacao == conta))
            parte += alocacao->Parte;
    // Acumulado divides by this, so it must not be 0.
    return parte == 0 ? 1 : parte;
}

double TAlocaoList::TotalEncargos(const TEncargoList &encargos, const TConfiguracao &configuracao, const TAlocacao &alocacao,
                                  TDateTime ate) const
{
    // An account of 0 stands for all of them, so what was charged before a transfer to another
    // account still counts.
    const int64_t conta = ContaPropria(alocacao);
    return conta != 0 ? encargos.ValorTotal(configuracao, conta, ate) : encargos.ValorTotal(configuracao, ate);
}

double TAlocaoList::Acumulado(const TEncargoList &encargos, const TConfiguracao &configuracao, const TAlocacao &alocacao) const
{
    // What was charged before a new value goes with the parts that are written off, like all other charges.
    double antes = 0;
    if (configuracao.Avaliada) {
        antes = TotalEncargos(encargos, configuracao, alocacao, configuracao.Avaliada - 1);
        // What the configuration takes over as EncargoAcumulado goes on counting against its
        // value.
        if (configuracao.EncargoAcumulado != 0)
            antes = std::max(antes - configuracao.EncargoAcumulado, 0.0);
        // Scaled up to the whole asset here and down to the allocation's share below: 500 charged
        // with half of the asset there makes 1000, of which a share of 0.25 takes off 250.
        antes /= ParteEm(configuracao.Avaliada, ContaPropria(alocacao));
    }
    const double total = TotalEncargos(encargos, configuracao, alocacao, alocacao.DataFinal) - antes * alocacao.Parte;
    // The charge of a write-off is made last. Until then the total holds what goes with it.
    const auto origem = std::ranges::find_if(
        itens, [&](const IAlocacao &outra) { return alocacao.CodigoOrigem != 0 && outra->IDAlocacao == alocacao.CodigoOrigem; });
    if (origem == itens.end() || !Vigente((*origem)->Baixa))
        return total;
    const TBaixa &baixa = *(*origem)->Baixa;
    // Once the write-off has its own charge in this book, the total is already reduced and nothing
    // more comes off.
    const bool baixado = std::ranges::any_of(encargos, [&](const IEncargo &encargo) {
        return Vigente(encargo) && encargo->TipoEncargo == baixa.Tipo && encargo->DataFinal == baixa.Data
            && configuracao.MesmoLivro(*encargo);
    });
    const double ate = baixado ? 0 : TotalEncargos(encargos, configuracao, alocacao, baixa.Data);
    // From 1000 down to 600, with 400 charged up to the write-off and 450 in all: 450 - 400 * 0.4
    // = 290.
    return total - ate * (1 - Dividir(alocacao.Valor, (*origem)->Valor));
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
    // Relies on the list being in order of date. With one allocation up to the end of March and an
    // open one from April, the first sets the end and the second clears it.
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

/// A new fiscal year moves the company's date. Where a book has older months, they stay the first ones.
TDateTime TAlocaoList::InicioDeUso(const TConfiguracao &configuracao, const TEncargoList &encargos) const
{
    TDateTime inicio = DataInicialUtilizacao;
    // Charges with ID 0 are not stored and do not count. The status is not looked at, so a removed
    // month still holds the date.
    for (const IEncargo &encargo : encargos)
        if (encargo->TipoEncargo != nteSaldoInicial && encargo->IDEncargo != 0 && configuracao.MesmoLivro(*encargo))
            inicio = std::min(inicio, StartOfTheMonth(encargo->DataInicial));
    return inicio;
}

bool TAlocaoList::RefazSaldoInicial(const TConfiguracao &configuracao, const TEncargoList &encargos, TDateTime mes) const
{
    return !TemMesesAntes(configuracao, encargos, mes);
}

IEncargo TAlocaoList::EncargoSaldoInicial(const TAlocacao &alocacao, const TConfiguracao &configuracao,
                                          const TEncargoList &existentes) const
{
    const TDateTime inicio = configuracao.DataInicial, vespera = inicio - 1, uso = InicioDeUso(configuracao, existentes);
    const double anterior = RoundValor(configuracao.EncargoAcumulado * configuracao.Parte(alocacao));
    // A configuration that begins after the first day of use has its balance on the eve, and the
    // loop below has no months to add. Otherwise the loop adds up those from its start to that
    // day.
    TDateTime corte = inicio > uso ? vespera : uso;
    // All of the value was charged before. The balance goes to the end of that life, or to the eve
    // if this would lie past the configuration's start, and no months are added.
    if (RoundValor(alocacao.Valor) == anterior) {
        const TDateTime fim = configuracao.DataFinal();
        corte = alocacao.DataInicial == inicio ? fim : IncMonth(alocacao.DataInicial, MesesEntreDataInicialEFinal(inicio, fim)) - 1;
        if (inicio < corte || !corte)
            corte = vespera;
    }
    const IEncargo saldo = alocacao.NovoEncargo(configuracao, nteSaldoInicial, anterior, corte, corte);
    const double limite = RoundValor(configuracao.ADepreciar(alocacao));
    for (TDateTime mes = inicio; mes < corte && !AtingiuValor(alocacao, configuracao, saldo->Valor); mes = IncMonth(mes)) {
        const double doMes = alocacao.EncargoPeriodo(configuracao, mes)->Valor;
        // With 950 of 1000 reached, a month of 100 adds only 50.
        saldo->AjustarEncargo(std::abs(saldo->Valor + doMes) > std::abs(limite) ? limite - saldo->Valor : doMes);
    }
    // One that comes out as it was keeps its day, whatever year the company is in by now.
    for (const IEncargo &antigo : existentes)
        if (antigo->Status == ntsBaixado && antigo->IDEncargo != 0 && antigo->TipoEncargo == nteSaldoInicial
            && antigo->DataFinal < saldo->DataFinal && configuracao.MesmoLivro(*antigo)
            && RoundValor(antigo->Valor) == RoundValor(saldo->Valor))
            saldo->DataInicial = saldo->DataFinal = antigo->DataFinal;
    return saldo;
}

/// What has accumulated when an allocation begins: what the one it came from has at its end, if those months are being made again too.
std::optional<double> TAlocaoList::Herdado(const TAlocacao &alocacao, const std::map<int64_t, double> &aoFim) const
{
    const auto origem = std::ranges::find(itens, alocacao.CodigoOrigem, [](const IAlocacao &outra) { return outra->IDAlocacao; });
    // New allocations have ID 0 too, so an origin of 0 could find a false match. Without a total
    // in aoFim the caller falls back on Acumulado.
    if (alocacao.CodigoOrigem == 0 || origem == itens.end() || !aoFim.contains(alocacao.CodigoOrigem))
        return {};
    const double total = aoFim.at(alocacao.CodigoOrigem);
    // After a write-off the total is handed on in proportion: 400 at the end, going from 1000 to
    // 600, gives 240.
    return Vigente((*origem)->Baixa) ? Dividir(total * alocacao.Valor, (*origem)->Valor) : total;
}

TEncargoList TAlocaoList::Encargos(const TConfiguracao &configuracao, const TEncargoList &existentes, TDateTime data) const
{
    const TDateTime inicio = std::max({DataInicial(), data, InicioDeUso(configuracao, existentes)});
    const bool comSaldo = std::ranges::any_of(existentes, [&](const IEncargo &encargo) {
        return Vigente(encargo) && encargo->Status != ntsNovo && encargo->TipoEncargo == nteSaldoInicial
            && configuracao.MesmoLivro(*encargo);
    });
    // With a stored balance or earlier months in the book, a new balance would count the same time
    // twice.
    const bool abre = !comSaldo && !TemMesesAntes(configuracao, existentes, std::max(configuracao.DataInicial, data));
    TEncargoList novos;
    std::map<int64_t, double> aoFim;
    for (const IAlocacao &alocacao : itens) {
        if (!Vigente(alocacao))
            continue;
        double anterior = 0;
        // A successor takes its start from its origin, so it gets no opening balance.
        if (abre && alocacao->CodigoOrigem == 0) {
            const IEncargo saldo = EncargoSaldoInicial(*alocacao, configuracao, existentes);
            // An earlier configuration may have left a balance that this one holds too.
            const double gravado = existentes.ValorTotal(configuracao, saldo->DataFinal);
            // With 300 stored of a balance of 500, only 200 is added. The call also sets anterior,
            // which acumulado needs because the existing charges do not hold the new balance.
            if (std::abs(gravado) < std::abs(saldo->Valor))
                novos.Add(saldo->DuplicarParaValor(anterior = RoundValor(saldo->Valor - gravado), nteSaldoInicial));
        }

        const TDateTime primeiro = StartOfTheMonth(std::max(inicio, Vigencia(*alocacao, configuracao).DataInicial));
        if (alocacao->DataFinal && alocacao->DataFinal < primeiro)
            continue;
        const std::optional<double> herdado = Herdado(*alocacao, aoFim);
        double acumulado = herdado ? *herdado : Acumulado(existentes, configuracao, *alocacao) + anterior;
        // This is the end of the list, not of the allocation. After the allocation's own end
        // EncargoPeriodo gives 0, and LimitarAoQueFalta leaves it so.
        const TDateTime prazo = Prazo(configuracao, primeiro), fim = DataFinal() ? DataFinal() : prazo;
        for (TDateTime mes = primeiro; mes < fim && !AtingiuValor(*alocacao, configuracao, acumulado); mes = IncMonth(mes)) {
            IEncargo encargo = alocacao->EncargoPeriodo(configuracao, mes);
            const double falta = configuracao.ADepreciar(*alocacao) - acumulado;
            const bool ultimo = configuracao.CobraTudo && !configuracao.SegueAteOFim() && EndOfTheMonth(mes) >= prazo;
            // An allocation that closes by the end of this month is charged by its days and does
            // not take the whole rest.
            if (ultimo && (!alocacao->DataFinal || alocacao->DataFinal > EndOfTheMonth(mes)))
                encargo->Valor = RoundValor(falta);
            else
                LimitarAoQueFalta(*encargo, falta);
            acumulado += encargo->Valor;
            novos.Add(std::move(encargo));
        }
        // Kept for successors further on in the list, which find it through Herdado.
        if (alocacao->DataFinal >= StartOfTheMonth(inicio))
            aoFim[alocacao->IDAlocacao] = acumulado;
    }
    return novos;
}

}
