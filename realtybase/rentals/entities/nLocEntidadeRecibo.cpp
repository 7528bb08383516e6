/*
 * Works out what a receipt amounts to, when it falls due and what goes to its owners, from its
 * lines and the contract of its property. Amounts are sums over Eventos, filtered by party or
 * event; dates are days counted from the reference month and then held within the contract.
 * GerarTitulos turns both into titles for tenant and owners, so the lines and ValorcomMulta have
 * to be set before it runs. Lines and titles point back to their receipt, which must stay at its
 * address while they are in use.
 */
#include "nLocEntidadeRecibo.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "zIriUtils.h"

using namespace nLocEntidadeContrato;
using namespace nLocEntidadeImovel;
using namespace zIriTipos;

namespace nLocEntidadeRecibo {

namespace {

/// Of the lines that satisfy the condition: their amounts, or their amounts with sign.
template <class Condicao, class Valor = double TReciboEvento::*>
double Somar(const TRecibo &recibo, Condicao condicao, Valor valor = &TReciboEvento::ValorLancado)
{
    // std::invoke lets valor be a field, a method or a lambda. Nothing is rounded here; that is
    // left to the callers.
    double soma = 0;
    for (const TReciboEvento &linha : recibo.Eventos)
        if (condicao(linha))
            soma += std::invoke(valor, linha);
    return soma;
}

bool DoInquilino(const TReciboEvento &linha) { return linha.TipoPessoa == gpInquilino; }
bool DoProprietario(const TReciboEvento &linha) { return linha.TipoPessoa == gpProprietario; }
bool EhBonificacao(const TReciboEvento &linha)
{
    return linha.Evento.MesmoQue(linha.Recibo->Contrato().ConfiguracaoEventos->EventoBonificacao);
}
bool EhRepasse(const TReciboEvento &linha)
{
    return linha.Evento.CodigoEvento == linha.Recibo->Contrato().ConfiguracaoEventos->EventoRepasse.CodigoEvento;
}

/// Nobody is late before the contract begins, nor with the last receipt, and a bill that follows it, before it ends.
TDateTime NoContrato(const TRecibo &recibo, TDateTime data)
{
    // For a May receipt due on the 5th, a contract that begins on the 10th moves the date to the
    // 10th, and a write-off on the 20th moves it to the 20th. The write-off is tested first, so it
    // decides when both fall in the same month.
    const TContrato &contrato = recibo.Contrato();
    if (recibo.Recisao
        || (contrato.DadosBaixa.Data && StartOfTheMonth(contrato.DadosBaixa.Data) == StartOfTheMonth(recibo.Referencia.DataReferencia)))
        return std::max(data, contrato.DadosBaixa.Data.Data());
    const TDateTime inicio = contrato.Vigencia().first.Data();
    return StartOfTheMonth(inicio) == StartOfTheMonth(recibo.Referencia.DataReferencia) ? std::max(data, inicio) : data;
}

TDateTime Vencimento(const TRecibo &recibo, int dia, int mesesDepois = 0)
{
    const TContrato &contrato = recibo.Contrato();
    // The comparison counts as one more month when it holds. NoContrato is applied last, so that
    // the contract's limits also bind a date that came from CalculaDiaUtil.
    const TDateTime data = recibo.GerarData(dia, mesesDepois + (contrato.Vencimento == mcMesSeguinte));
    return NoContrato(recibo, contrato.Considera == tdUtil ? zIriUtils::CalculaDiaUtil(dia, StartOfTheMonth(data)) : data);
}

}

// The same event can be a credit for one party and a debit for the other, so the operation comes
// from the accumulator of the party given; any other kind of person gets acNenhum.
TReciboEvento::TReciboEvento(int64_t pessoa, const TEvento &evento, TTipoGrupoPessoa tipoPessoa, const TRecibo *recibo)
    : CODIGOPESSOAFIN(pessoa), Evento(evento), TipoPessoa(tipoPessoa),
      Operacao(TConvertEnum::TAcumuladorToOperacao(tipoPessoa == gpProprietario    ? evento.Proprietario
                                                       : tipoPessoa == gpInquilino ? evento.Inquilino
                                                                                   : acNenhum)),
      Recibo(recibo)
{}

int64_t TTitulo::CodigoRecibo() const { return Recibo ? Recibo->CodigoRecibo : 0; }

// Debits are subtracted, so the value can be negative. The reference moves on a month: a receipt
// for May gives a title for June. The title keeps the receipt's address and must not outlive it.
TTitulo TTitulo::GerarTitulo(const TImovel &imovel, const TRecibo &recibo, const TProprietario &proprietario)
{
    // An owner may be the tenant too; what is paid as rent is no part of this title.
    const double valor = Somar(
        recibo, [&](const TReciboEvento &linha) { return linha.CODIGOPESSOAFIN == proprietario.CodigoPessoaFin && !DoInquilino(linha); },
        [](const TReciboEvento &linha) { return linha.Operacao == opDebito ? -linha.ValorLancado : linha.ValorLancado; });
    return {.CodigoEscrit = recibo.Referencia.CodigoEscrit,
            .CODIGOPESSOAFIN = proprietario.CodigoPessoaFin,
            .CodigoImovel = imovel.CodigoImovel,
            .DataReferencia = IncMonth(recibo.Referencia.DataReferencia),
            .DataVencimento = recibo.DataVencimento(),
            .Valor = RoundValor(valor),
            .Recibo = &recibo};
}

TTituloBaixa &TTitulo::GerarBaixaTitulo(TDateTime data, double valor, double desconto, double juros, double multa)
{
    // The bonus survives only when the payment comes no later than the bonus date: due on 5 May, a
    // payment on 6 May records 0. A title without a receipt gets none either.
    const bool emDia = Recibo && Recibo->DataVencimentoBonificado() >= data;
    return TituloBaixas.emplace_back(TTituloBaixa{data, valor, emDia ? Bonificacao : 0, desconto, juros, multa});
}

// Both sides are rounded so that a floating-point remainder doesn't make a full payment look
// partial.
bool TReciboABaixar::EhBaixaParcial() const { return RoundValor(Baixa.Nominal) < RoundValor(ValorNominal); }

TReciboEvento &TRecibo::CriarReciboEvento(int64_t pessoa, const TEvento &evento, TTipoGrupoPessoa tipoPessoa)
{
    // The line needs this pointer: EhBonificacao and EhRepasse reach the contract's event
    // configuration through it.
    return Eventos.emplace_back(pessoa, evento, tipoPessoa, this);
}

TContrato &TRecibo::Contrato() const
{
    // Receipts without a property all share this one, and with it a single empty contract, so a
    // change made through the returned reference shows in each of them.
    static TImovel nenhum(0);
    return (Referencia.Imovel ? *Referencia.Imovel : nenhum).Contrato();
}

TAditamento TRecibo::getAditamento() const
{
    // Without an addendum for the month the result has zero values, which makes the percentage
    // fine in AluguelComMulta zero as well.
    const TAditamento *vigente = Contrato().BuscaAditivo(Referencia.DataReferencia);
    return vigente ? *vigente : Contrato().CriarAditamento();
}

double TRecibo::ValorBonificado() const { return Somar(*this, DoInquilino, &TReciboEvento::ValorComSinal); }

// Taking away the signed bonus puts it back: with lines of 1000 and -100, ValorBonificado gives
// 900 and this gives 900 - (-100) = 1000.
double TRecibo::ValorAluguel() const { return ValorBonificado() - Somar(*this, EhBonificacao, &TReciboEvento::ValorComSinal); }

double TRecibo::AluguelComMulta() const
{
    const double aluguel = ValorAluguel();
    // The first line's event decides for the whole receipt. Outside mjPorEvento one rate applies
    // to the full rent: 10% on 1000 gives 1100.
    if (Eventos.empty() || Eventos.front().Evento.CalculoJuroMulta != mjPorEvento)
        return RoundValor(aluguel + getAditamento().PercMulta / 100 * aluguel);
    double multa = 0;
    // Each tenant line carries its own rate: 1000 at 10% and 50 at 2% give a fine of 101. The
    // running total is rounded at every line, so the order of the lines can matter to the last
    // digit.
    for (const TReciboEvento &linha : Eventos)
        if (DoInquilino(linha))
            multa = RoundValor(multa + linha.Evento.TaxaMultaEvento / 100 * linha.ValorComSinal());
    return RoundValor(aluguel + multa);
}

double TRecibo::ValorRepasse() const { return RoundValor(Somar(*this, DoProprietario, &TReciboEvento::ValorComSinal)); }

TDateTime TRecibo::DataVencimento() const { return Vencimento(*this, Contrato().DataVencAluguel); }

TDateTime TRecibo::DataVencimentoBonificado() const { return Vencimento(*this, Contrato().DataVencBonificado); }

// With rent due on the 10th, a fine day of 5 adds a month, while 10 or 12 adds none.
TDateTime TRecibo::DataVencimentoMulta() const
{
    // The fine never comes before the rent is due: an earlier day is one of the month after.
    return Vencimento(*this, Contrato().DataVencMulta, Contrato().DataVencMulta < Contrato().DataVencAluguel);
}

// Unlike the due dates, this one ignores Considera and takes its month from Repasse.
TDateTime TRecibo::DataRepasse() const { return NoContrato(*this, GerarData(Contrato().DataRepasse, Contrato().Repasse == mcMesSeguinte)); }

TDateTime TRecibo::GerarData(int dia, int mesesDepois) const
{
    // The month is shifted before the day is set, so the day is limited by the target month: 31 in
    // April becomes the 30th, and 0 becomes the 1st.
    const TDateTime mes = IncMonth(StartOfTheMonth(Referencia.DataReferencia), mesesDepois);
    return mes + (std::clamp(dia, 1, DayOf(EndOfTheMonth(mes))) - 1);
}

int64_t TRecibo::PegarCodigoInquilino() const
{
    // The first tenant line decides; 0 means that there is none.
    const auto linha = std::ranges::find_if(Eventos, DoInquilino);
    return linha == Eventos.end() ? 0 : linha->CODIGOPESSOAFIN;
}

std::vector<int64_t> TRecibo::PegarCodigosProprietarios() const
{
    // Each owner appears once, in the order of the lines, and GerarTitulos relies on that to make
    // one title per owner.
    std::vector<int64_t> codigos;
    for (const TReciboEvento &linha : Eventos)
        if (DoProprietario(linha) && !InIntArray(linha.CODIGOPESSOAFIN, codigos))
            codigos.push_back(linha.CODIGOPESSOAFIN);
    return codigos;
}

bool TRecibo::TemLinhas(int64_t proprietario) const
{
    return std::ranges::any_of(Eventos, [&](const TReciboEvento &linha) {
        return DoProprietario(linha) && linha.CODIGOPESSOAFIN == proprietario && linha.TemValor();
    });
}

double TRecibo::PegarValorEventoAluguelProprietario(int64_t proprietario) const
{
    return Somar(*this, [&](const TReciboEvento &linha) { return linha.CODIGOPESSOAFIN == proprietario && EhRepasse(linha); });
}

double TRecibo::PegarPercentualProprietario(int64_t proprietario) const
{
    // The result is a fraction, not a per cent: 600 of 1000 transferred gives 0.6. Without
    // transfer amounts all owner lines count, and unsigned: a credit of 300 and a debit of 100
    // weigh 400.
    if (const double repasse = Somar(*this, EhRepasse); repasse != 0)
        return PegarValorEventoAluguelProprietario(proprietario) / repasse;
    const auto doDono = [&](const TReciboEvento &linha) { return DoProprietario(linha) && linha.CODIGOPESSOAFIN == proprietario; };
    return Dividir(Somar(*this, doDono), Somar(*this, DoProprietario));
}

double TRecibo::PegarValorEventoBonificacao() const { return Somar(*this, EhBonificacao); }

const TReciboEvento *TRecibo::PegarEventoMultaRescisao() const
{
    // The first matching line is returned from Eventos itself, not a copy; null when the receipt
    // has no such line.
    const TEvento &multa = Contrato().ConfiguracaoEventos->EventoMultaRescisao;
    const auto linha = std::ranges::find_if(Eventos, [&](const TReciboEvento &l) { return l.Evento.MesmoQue(multa); });
    return linha == Eventos.end() ? nullptr : &*linha;
}

double TRecibo::PegarValorEventoMultaRescisao() const
{
    const TReciboEvento *linha = PegarEventoMultaRescisao();
    return linha ? linha->ValorLancado : 0;
}

TTitulo *TRecibo::PegarTituloProprietario(int64_t proprietario)
{
    const auto titulo = std::ranges::find(Titulos, proprietario, &TTitulo::CODIGOPESSOAFIN);
    return titulo == Titulos.end() ? nullptr : &*titulo;
}

// TituloInquilino is replaced but Titulos is appended to, so run this while Titulos is still
// empty, or the owners get their titles twice.
void TRecibo::GerarTitulos()
{
    // Owners' titles carry the tenant's due date, not DataRepasse, and the competence month
    // unshifted, unlike GerarTitulo.
    const auto tituloDe = [this](int64_t pessoa, double valor) {
        return TTitulo{.CodigoEscrit = CodigoEscrit,
                       .CODIGOPESSOAFIN = pessoa,
                       .CodigoTitulo = CodigoTitulo,
                       .CodigoImovel = CodigoImovel,
                       .DataReferencia = DataCompetencia,
                       .DataVencimento = DataVencimento(),
                       .Valor = valor,
                       .Recibo = this};
    };
    TituloInquilino = tituloDe(PegarCodigoInquilino(), ValorAluguel());
    TituloInquilino->Bonificacao = PegarValorEventoBonificacao();
    // The fine is the difference from the stored ValorcomMulta: 1100 against a rent of 1000 leaves
    // 100.
    TituloInquilino->Multa = ValorcomMulta - ValorAluguel();

    const std::vector<int64_t> proprietarios = PegarCodigosProprietarios();
    // The total has to be complete before the first title, since each Percentual is a share of it:
    // 600 and 400 give 0.6 and 0.4. An owner without a transfer line still gets a title, with
    // value 0.
    double total = 0;
    for (const int64_t proprietario : proprietarios)
        total += PegarValorEventoAluguelProprietario(proprietario);
    for (const int64_t proprietario : proprietarios) {
        TTitulo &titulo = Titulos.emplace_back(tituloDe(proprietario, PegarValorEventoAluguelProprietario(proprietario)));
        titulo.Percentual = Dividir(titulo.Valor, total);
    }
}

}
