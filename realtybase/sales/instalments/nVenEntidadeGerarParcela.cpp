/*
 * Builds the instalments of a plan one after the other, because each may depend on what the
 * earlier ones left behind: the last due date, the balance, the sum so far and the running values
 * of the compound adjustment. Inside CriarParcela the quotation comes first, then interest,
 * amortisation, value and adjustment, each step reading fields filled by those before it. A run
 * also changes inputs, among them SaldoAnteriorParcela, so they must be set again before the next
 * plan. Trouble with a quotation becomes a notice in Mensagem and does not stop the run.
 */
#include "nVenEntidadeGerarParcela.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"
#include "nVenSFuncoes_U.h"
#include <cmath>

using namespace nVenTipos;
using nVenSFuncoes_U::PegarValorUltimaCotacaoMoeda;

namespace nVenEntidadeGerarParcela {

namespace {

QString DescricaoMoeda(int64_t codigo)
{
    return QString("%1 - %2").arg(codigo).arg(PegarValorCampo("FPRMOEDA", "NOMEMOEDA", "CODIGOMOEDA = :MOEDA", {codigo}).AsString());
}

QString Dia(TDateTime data) { return FormatDateTime("dd/mm/yyyy", data); }

QString AvisoDeOutraData(int64_t moeda, const TnCotacaoMoeda &cotacao, const char *feito)
{
    return Format("Não encontrada cotação para a moeda %s, na data de %s . %s conforme cotação da data de %s",
                  {DescricaoMoeda(moeda), Dia(cotacao.DataValida), feito, Dia(cotacao.DataCotacao)});
}

}

TnVenGerarParcela &TnVenGerarParcela::GetInstance()
{
    TnVenGerarParcela &gerador = TnSingleton<TnVenGerarParcela>::GetInstance();
    gerador.Clear();
    return gerador;
}

void TnVenGerarParcela::Clear()
{
    Parcela.clear();
    Mensagem.clear();
    totalParcGerado = 0;
}

QString TnVenGerarParcela::DescricaoMoedaVenda() const { return DescricaoMoeda(MoedaVenda); }

void TnVenGerarParcela::Gerar()
{
    ValidarDados();
    GerarParcelas();
}

void TnVenGerarParcela::ValidarDados()
{
    if (ValorTotal < 1)
        throw Exception("Verifique o valor total. Valor Inválido!");
    if (QuantidadeParcela < 1)
        throw Exception("Verifique a quantidade de parcelas. Valor Inválido!");
    // This overwrites the input. With tpSimples, interest and amortisation are 0 and the total is
    // divided evenly.
    if (TipoProcesso != ppParcela)
        TipoParcelamento = tpSimples;
}

void TnVenGerarParcela::GerarParcelas()
{
    Clear();
    // QuantidadeGerar may be smaller than QuantidadeParcela: amounts are still worked out for the
    // whole plan, and the closing remainder is left out because the last instalment is not
    // reached.
    while (std::ssize(Parcela) < QuantidadeGerar)
        Parcela.push_back(CriarParcela());
}

TnVenParcela TnVenGerarParcela::CriarParcela()
{
    const double renegociado = CalcularAcrescContratRenegociado();
    TnVenParcela p{.CodigoParcela = std::ssize(Parcela) + 1, .DataVencimento = PegarDataVencimento(), .CodigoMoeda = MoedaVenda};
    // In the national currency the quotation stays 0, which tells CalcularValorParcela not to
    // convert.
    if (MoedaVenda > 0)
        p.ValorCotacaoMoeda = ValorCotacaoMoedaVenda(p.DataVencimento);
    p.ValorJuros = CalcularJuros();
    p.ValorAmortizado = CalcularAmortizacao(p);
    // The share of the renegotiation is taken out of the value here and put into ValorReajuste
    // below, so the sum of the two is not changed by it. An adjustment on the instalment's value
    // is thus reckoned without that share.
    p.ValorParcela = RoundValor(CalcularValorParcela(p) - renegociado);
    p.ValorReajusteSeparado = CalcularValorReajuste(p);
    p.ValorReajuste = p.ValorReajusteSeparado + renegociado;

    // The last instalment closes the plan; amounts that follow a currency can't add up to it.
    const bool amortiza = TipoParcelamento == tpSac || TipoParcelamento == tpPrice;
    // Plans with amortisation are checked by the capital paid back, the others by the value with
    // the renegotiated share added again.
    totalParcGerado += amortiza ? p.ValorAmortizado : renegociado + p.ValorParcela;
    // For 100 in 3 instalments the sum reaches 99.99, so the last one gets 0.01 more and becomes
    // 33.34.
    if (p.CodigoParcela == QuantidadeParcela && MoedaVenda == 0) {
        const double resto = ValorTotal - totalParcGerado;
        const auto somar = [&](double &valor, double mais) { valor = RoundValor(valor + mais, std::max(2, CasaDecimal)); };
        if (amortiza)
            somar(p.ValorAmortizado, resto);
        if (TipoParcelamento != tpPrice || p.ValorJuros == 0) // else its instalments are equal
            somar(p.ValorParcela, resto);
    }
    // Has to come last: interest and an adjustment on the balance both use the balance before this
    // instalment is paid.
    if (TipoProcesso == ppParcela)
        SaldoAnteriorParcela -= p.ValorAmortizado;
    return p;
}

TDateTime TnVenGerarParcela::PegarDataVencimento() const
{
    if (QuantidadeParcela == 1 || Parcela.empty())
        return PrimeiroVencimento;
    // Months are counted from the first due date and not from the previous one, so 31 January is
    // followed by 28 February and then 31 March, without staying on the 28th.
    return TipoVencimento == vpDataFixa ? IncMonth(PrimeiroVencimento, int(Parcela.size()))
                                        : Parcela.back().DataVencimento + PrazoEntreParcela;
}

double TnVenGerarParcela::CalcularJuros() const
{
    if (TipoParcelamento == tpSimples || TipoAcrescParc == arNenhum)
        return 0;
    return RoundValor(SaldoAnteriorParcela * PercentJuros / 100, CasaDecimal);
}

double TnVenGerarParcela::CalcularAmortizacao(const TnVenParcela &parcela) const
{
    switch (TipoParcelamento) {
    case tpSac: return RoundValor(ValorTotal / QuantidadeParcela, CasaDecimal);
    // The empty instalment carries no quotation, so the value comes back unconverted. For 1000 in
    // 3 at 2 per cent it is 346.75; with interest of 20 on the full balance, 326.75 is amortised.
    case tpPrice: return RoundValor(CalcularValorParcela({}) - parcela.ValorJuros, CasaDecimal); // as the balance, at the sale's quotation
    default: return 0;
    }
}

double TnVenGerarParcela::CalcularValorParcela(const TnVenParcela &parcela) const
{
    const double taxa = PercentJuros / 100;
    // This even division also serves tpPrice at a rate of 0, where the formula below would divide
    // by zero.
    double valor = RoundValor(ValorTotal / QuantidadeParcela, CasaDecimal);
    if (TipoParcelamento == tpSac)
        valor = parcela.ValorAmortizado + parcela.ValorJuros;
    else if (TipoParcelamento == tpPrice && taxa != 0)
        valor = ValorTotal / ((1 - std::pow(1 + taxa, -QuantidadeParcela)) / taxa);
    // The value is turned into units of the currency at the sale's quotation and back at that of
    // the due date: 1000 at 5.00 is 200 units, which at 5.50 make 1100. If either quotation is
    // missing, the value stays as it is.
    if (parcela.ValorCotacaoMoeda > 0 && CotacaoMoedaDataVenda > 0)
        valor = RoundValor(valor / CotacaoMoedaDataVenda, CasaDecimal) * parcela.ValorCotacaoMoeda;
    return RoundValor(valor);
}

/// The plan bears the difference of a renegotiation by its weight in the sale, and its instalments in equal parts.
double TnVenGerarParcela::CalcularAcrescContratRenegociado() const
{
    if (ValorTotalVendaRecalcAcum == 0)
        return 0;
    // A sale that went from 100000 to 110000, with a plan of 55000 in 10 instalments: the plan
    // bears half of the 10000, which makes 500 for each instalment. A sale that became cheaper
    // gives a negative share.
    return RoundValor((ValorTotalVendaRecalcAcum - ValorTotalVenda) * (ValorTotal / ValorTotalVendaRecalcAcum) / QuantidadeParcela);
}

double TnVenGerarParcela::ValorCotacaoMoedaVenda(TDateTime vencimento)
{
    const TnCotacaoMoeda cotacao = PegarValorUltimaCotacaoMoeda(MoedaVenda, vencimento);
    if (!cotacao.DataCotacao)
        AdicionarMensagem(Format("Moeda %s inválida, não possui cotação cadastrada.", {DescricaoMoedaVenda()}));
    else if (cotacao.DataCotacao != cotacao.DataValida)
        AdicionarMensagem(AvisoDeOutraData(MoedaVenda, cotacao, "Conversão realizada"));
    return cotacao.ValorCotacao;
}

double TnVenGerarParcela::PercentualDoReajuste(TDateTime vencimento)
{
    // The quotation is used directly as a percentage, even where one of the notices below is
    // added.
    const TnCotacaoMoeda cotacao = PegarValorUltimaCotacaoMoeda(MoedaReajuste, vencimento);
    if (!cotacao.DataCotacao)
        AdicionarMensagem("Moeda selecionada  é inválida. Não possui cotação cadastrada em " + Dia(cotacao.DataValida) + ". "
                          + DescricaoMoeda(MoedaReajuste));
    else if (cotacao.DataCotacao != cotacao.DataValida)
        AdicionarMensagem(AvisoDeOutraData(MoedaReajuste, cotacao, "Reajuste realizado"));
    // An index that the office keeps by itself has the general type too: only a person can tell its rates from prices.
    if (cotacao.ValorCotacao != 0 && !cotacao.EhPercentual)
        AdicionarMensagem(QString("A moeda %1 não é do tipo de um índice: a sua cotação, %2, foi tomada como percentual do reajuste.")
                              .arg(DescricaoMoeda(MoedaReajuste), FormatFloat("#,##0.00##", cotacao.ValorCotacao)));
    return cotacao.ValorCotacao;
}

double TnVenGerarParcela::CalcularValorReajuste(const TnVenParcela &parcela)
{
    if (parcela.DataVencimento < DataIniReajuste || TipoReajuste == reNenhum || TipoProcesso == ppAntecipOutroRcto)
        return 0;
    const bool porIndice = TipoReajuste == reVariavel && MoedaReajuste > 0;
    const double taxa = (porIndice ? PercentualDoReajuste(parcela.DataVencimento) : PercentReajuste) / 100;
    // An index at 0 ends here and leaves the running values of the compound adjustment untouched.
    if (porIndice && taxa == 0)
        return 0;

    const bool multiplos = TipoParcelamento == tpMultiplos;
    // The balance is spread over the whole count: 1 per cent of 12000 in 12 instalments gives 10.
    if (MontanteReajuste == mrSaldoDevedor && !multiplos)
        return taxa * SaldoAnteriorParcela / QuantidadeParcela;
    if (MontanteReajuste == rmValorParcela)
        return taxa * parcela.ValorParcela;
    // Two pairs end here: the balance with tpMultiplos, and the summed value with any other kind
    // of plan. A rate of 0 gives no notice, since nothing is lost.
    if (MontanteReajuste != rmValorParcelaSomada || !multiplos) {
        if (taxa != 0)
            AdicionarMensagem(QString("O reajuste sobre \"%1\" não existe neste tipo de parcelamento: as parcelas ficaram sem reajuste.")
                                  .arg(multiplos ? "Saldo Devedor" : "Valor da Parcela Somada"));
        return 0;
    }
    // Zero marks the start of a plan. At 10 per cent on 1000 the adjustments are 100, 210 and 331:
    // each rise is reckoned on the value already raised, and added to the rises before it.
    if (ValorParcelaAnterior == 0)
        ValorParcelaAnterior = parcela.ValorParcela;
    const double aumento = RoundValor(taxa * ValorParcelaAnterior, CasaDecimal);
    ValorParcelaAnterior += aumento;
    return ValorReajusteAnterior = RoundValor(aumento + ValorReajusteAnterior, CasaDecimal);
}

void TnVenGerarParcela::AdicionarMensagem(const QString &texto)
{
    // The same notice can arise for every instalment of a plan, so a text that is already listed
    // is not added again.
    if (Mensagem.BuscarMsg(ntMsgAviso, texto) < 0)
        Mensagem.AddMsg(ntMsgAviso, texto);
}

}
