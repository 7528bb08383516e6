#pragma once
#include "nLocEntidadeRecibo.h"

/// What is to be paid for a stored receipt on a given day.
namespace nLocServicoCalcularRecibo {

using nLocEntidadeRecibo::TReciboABaixar;

/// Each of these fills the receipt's Baixa from the values and dates that the caller has copied into it.
struct TServicoCalcularRecibo {
    /// For the side that TipoPessoa names.
    static void CalcularRecibo(TReciboABaixar &recibo, TDateTime pagamento, double desconto);
    /// With the bonus up to its day, but not on the due day itself; with fine and interest from the day of the fine.
    static void CalcularAluguel(TReciboABaixar &recibo, TDateTime pagamento, double desconto);
    /// With interest when the office pays late.
    static void CalcularRepasse(TReciboABaixar &recibo, TDateTime pagamento, double desconto);
    /// What is paid beyond the balance becomes the fine.
    static void CalcularBaixa(TReciboABaixar &recibo);
};

}

// These of the real-estate utilities need the receipt, and so live beside it.
namespace zIriUtils {

/// By the office's monthly rate or an index. With a receipt, in an office that charges by event, those rates hold and the fine is
/// set as well.
double CalcularJuros(int64_t codigoEscrit, nFprTipos::TnTipoCalculoInadimplencia tipo, int64_t codigoIndice, TDateTime vencimento,
                     TDateTime pagamento, double valor, double &multa, const nLocEntidadeRecibo::TReciboABaixar *recibo = nullptr);
/// Simple interest by the day. For an index, the rate is that of the month in which it fell due.
double CalcularJurosPadraoContrato(nFprTipos::TnTipoCalculoInadimplencia tipo, int64_t codigoIndice, TDateTime vencimento,
                                   TDateTime pagamento, double taxa, double valor);
/// Over the stored lines of the receipt's side. An event without a rate of interest has no fine either.
void CalcularMultaJurosPorEvento(const nLocEntidadeRecibo::TReciboABaixar &recibo, TDateTime vencimento, TDateTime pagamento, double &juros,
                                 double &multa);

}
