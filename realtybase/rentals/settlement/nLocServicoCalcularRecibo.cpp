/*
 * Works out what a receipt comes to on a given day and leaves the result in its Baixa, without
 * storing anything. CalcularRecibo sends tenants to the rent rules and others to the transfer
 * rules; both start from a fresh Baixa and ask zIriUtils for the interest. There the office's
 * setting decides between rates by event line and one rate on the whole value. CalcularBaixa comes
 * afterwards, when the nominal may have been changed.
 */
#include "nLocServicoCalcularRecibo.h"
#include "nDateUtil.h"
#include "nOpcaoLida.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

using namespace nFprTipos;
using namespace nLocEntidadeRecibo;

namespace zIriUtils {

namespace {

double Indice(int64_t codigoIndice, TDateTime data)
{
    // Values are kept under the first day of their month, so the date is moved there.
    return PegarValorCampo("INDICEVALOR", "MENSAL", "CODIGOINDICEREAJUST = :INDICE and MES = :MES", {codigoIndice, StartOfTheMonth(data)})
        .AsFloat();
}

/// The rest of the first month, the whole months between, and the days of the last one.
double IndiceAcumulado(int64_t codigoIndice, TDateTime vencimento, TDateTime pagamento, double primeiro)
{
    if (StartOfTheMonth(pagamento) <= StartOfTheMonth(vencimento)) // the next month has no part in it
        return RoundValor(primeiro / 30 * DiasDeAtraso(vencimento, pagamento));
    // Due on 10 March and paid on 15 May, with 0.9, 0.6 and 0.3 percent: 21 days of March give
    // 0.63, April adds 0.6, and 15 days of May add 0.15, in all 1.38.
    double indice = RoundValor(primeiro / 30 * DaysBetween(vencimento, EndOfTheMonth(vencimento).Data()));
    TDateTime mes = IncMonth(StartOfTheMonth(vencimento));
    for (; mes < StartOfTheMonth(pagamento); mes = IncMonth(mes))
        indice += Indice(codigoIndice, mes);
    // The first day counts too, hence the 1; the limit of 30 keeps a 31st day from exceeding the
    // month's index.
    return RoundValor(Indice(codigoIndice, mes) / 30 * std::min(DaysBetween(mes, pagamento) + 1, 30) + indice);
}

}

double CalcularJuros(int64_t codigoEscrit, TnTipoCalculoInadimplencia tipo, int64_t codigoIndice, TDateTime vencimento, TDateTime pagamento,
                     double valor, double &multa, const TReciboABaixar *recibo)
{
    static TnOpcaoLida opcoes("EMPRESACONFIGURACAO", "CALCULOJUROMULTALOC, TAXAJUROPADRAO", "CODIGOESCRIT = :ESCRIT");
    const Variant configuracao = opcoes.Ler({codigoEscrit});
    // Only this branch sets multa. On the standard way it keeps what the caller put in.
    if (recibo && configuracao[0].AsInteger() != zIriTipos::mjPadrao) {
        double juros;
        CalcularMultaJurosPorEvento(*recibo, vencimento, pagamento, juros, multa);
        return juros;
    }
    // For an index this is the rate of the due month alone; IndiceAcumulado reads the later months
    // itself.
    const double taxa = tipo == tcMoeda ? Indice(codigoIndice, vencimento) : configuracao[1].AsFloat();
    return CalcularJurosPadraoContrato(tipo, codigoIndice, vencimento, pagamento, taxa, valor);
}

double CalcularJurosPadraoContrato(TnTipoCalculoInadimplencia tipo, int64_t codigoIndice, TDateTime vencimento, TDateTime pagamento,
                                   double taxa, double valor)
{
    if (tipo == tcMoeda)
        return RoundValor(valor * IndiceAcumulado(codigoIndice, vencimento.Data(), pagamento.Data(), taxa) / 100);
    return RoundValor(JurosPorDia(taxa, valor, DiasDeAtraso(vencimento, pagamento)));
}

void CalcularMultaJurosPorEvento(const TReciboABaixar &recibo, TDateTime vencimento, TDateTime pagamento, double &juros, double &multa)
{
    // Each owner is paid alone, and so has interest on the own lines only.
    const int64_t pessoa = recibo.TipoPessoa == zIriTipos::gpProprietario ? recibo.CODIGOPESSOAFIN : 0;
    // A person of 0 matches each line. Events without an interest rate are left out, for the fine
    // as well.
    const auto linhas = ExecutarSQL("select L.VLRLANC * L.OPERACAO, E.TAXAJUROEVENTO, E.TAXAMULTAEVENTO from RECIBOEVENTO L "
                                    "left join EVENTO E on E.CODIGOEVENTO = L.CODIGOEVENTO "
                                    "where L.CODIGOESCRIT = :ESCRIT and L.CODIGORECIBO = :RECIBO and L.TIPOPESSOA = :GRUPO "
                                    "and cast(:PESSOA as integer) in (0, L.CODIGOPESSOAFIN) and E.TAXAJUROEVENTO <> 0 order by L.SEQ",
                                    {recibo.CodigoEscrit, recibo.CodigoRecibo, recibo.TipoPessoa, pessoa});
    const int dias = DiasDeAtraso(vencimento, pagamento);
    juros = multa = 0;
    // Values carry their sign, so deductions lower both sums: at a fine of 10 percent, lines of
    // 1000 and -100 give 100 and then 90. Rounding happens after each line.
    linhas->ForEach([&] {
        const double valor = linhas->Fields(0).AsFloat();
        juros = RoundValor(JurosPorDia(linhas->Fields(1).AsFloat(), valor, dias) + juros);
        multa = RoundValor(linhas->Fields(2).AsFloat() / 100 * valor + multa);
    });
}

}

namespace nLocServicoCalcularRecibo {

namespace {

TBaixa &NovaBaixa(TReciboABaixar &recibo, TDateTime pagamento, double desconto)
{
    TBaixa &baixa = recibo.Baixa;
    // Clears fine, interest and bonus of an earlier calculation, which the callers set only under
    // conditions.
    baixa.Clear();
    baixa.DataPagamento = pagamento;
    baixa.Nominal = recibo.SaldoDevedor();
    baixa.Desconto = desconto;
    return baixa;
}

double Juros(const TReciboABaixar &recibo, double valor, double &multa)
{
    // Takes the payment date from Baixa, so NovaBaixa must have run.
    return zIriUtils::CalcularJuros(recibo.CodigoEscrit, tcJuroPadrao, 0, recibo.DataVencNominal, recibo.Baixa.DataPagamento, valor, multa,
                                    &recibo);
}

}

void TServicoCalcularRecibo::CalcularRecibo(TReciboABaixar &recibo, TDateTime pagamento, double desconto)
{
    (recibo.TipoPessoa == zIriTipos::gpInquilino ? CalcularAluguel : CalcularRepasse)(recibo, pagamento, desconto);
}

void TServicoCalcularRecibo::CalcularAluguel(TReciboABaixar &recibo, TDateTime pagamento, double desconto)
{
    TBaixa &baixa = NovaBaixa(recibo, pagamento, desconto);
    const TDateTime dia = pagamento.Data();
    // The due date itself earns no bonus, even if the bonus runs until then or longer.
    if (dia <= recibo.DataVencBonificado && dia != recibo.DataVencNominal)
        baixa.Bonificacao = recibo.ValorBonificacao;
    // Between the due date and DataVencMulta nothing is added: due on the 10th with a fine from
    // the 15th, the 12th still costs the plain value.
    if (dia >= recibo.DataVencMulta && dia > recibo.DataVencNominal) {
        baixa.Multa = RoundValor(recibo.ValorcomMulta - recibo.ValorNominal);
        double porEvento = 0; // the receipt's value with fine has it already
        baixa.Juros = Juros(recibo, recibo.ValorNominal, porEvento);
    }
}

void TServicoCalcularRecibo::CalcularRepasse(TReciboABaixar &recibo, TDateTime pagamento, double desconto)
{
    TBaixa &baixa = NovaBaixa(recibo, pagamento, desconto);
    // The fine is filled in only when interest goes by event.
    if (pagamento.Data() > recibo.DataVencNominal)
        baixa.Juros = Juros(recibo, baixa.Nominal, baixa.Multa);
}

void TServicoCalcularRecibo::CalcularBaixa(TReciboABaixar &recibo)
{
    // With 1000 owed and 1050 entered, 50 becomes the fine, replacing any calculated before, and
    // the nominal returns to 1000. A smaller amount stays as a part payment.
    if (const double excesso = RoundValor(recibo.Baixa.Nominal - recibo.SaldoDevedor()); excesso > 0) {
        recibo.Baixa.Multa = excesso;
        recibo.Baixa.Nominal = recibo.SaldoDevedor();
    }
}

}
