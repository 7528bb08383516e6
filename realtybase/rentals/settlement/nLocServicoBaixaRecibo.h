#pragma once
#include "nLocEntidadeRecibo.h"
#include <map>

/// The rentals' own titles: one for each receipt and person, its write-offs, and how an owner's title was paid out.
namespace nLocServicoBaixaRecibo {

using nLocEntidadeRecibo::TReciboABaixar;
using TListaTitulos = std::vector<nLocEntidadeRecibo::TTitulo>;

/// TITULOSBAIXA.PAGADORTITULO
enum TnPagadorTitulo : uint8_t { ptRemessa = 1, ptCheque, ptCarteira };

/// One that was cancelled may have been entered wrongly: its leaf can still be there.
bool ChequeEmitido(int64_t codigoEscrit, int64_t codigoContaBanc, const QString &numero);

/// It opens no transaction: the caller has one round the whole settlement, and makes a new service for the next one.
///
///     TReciboABaixar recibo{.TipoPessoa = gpInquilino, … office, number, property, person, dates and values as they are stored …};
///     TServicoCalcularRecibo::CalcularRecibo(recibo, dia, 0);
///     TServicoBaixaRecibo().BaixarRecibo(recibo, gpInquilino);
class TServicoBaixaRecibo {
public:
    /// Makes the person's title where there is none, and records the payment. Afterwards CodigoTitulo is that title.
    void BaixarRecibo(TReciboABaixar &recibo, zIriTipos::TTipoGrupoPessoa grupo);
    /// Records Baixa against CodigoTitulo. What a tenant pays in part becomes a settled title of its own (BaixaParcial), and the
    /// first one stays open with the rest.
    void BaixarRecibo(TReciboABaixar &recibo);
    /// The same without ever splitting the title.
    void BaixarCheque(const TReciboABaixar &recibo);
    /// Adds BaixaEvento to the first write-off of the receipt's title; nothing when it has none.
    void GravarTituloBaixaEvento(const TReciboABaixar &recibo);

    /// The owners' titles of receipts that were just stored, due on the day of the transfer. They get their codes.
    void GravarTitulo(const nLocEntidadeRecibo::TListaRecibos &recibos);
    /// They were paid in cash, each on its DataReferencia.
    void GravarTitulo(const TListaTitulos &titulos);
    /// They were paid by these cheques, which get their codes.
    void GravarTitulo(const TListaTitulos &titulos, std::vector<nLocEntidadeRecibo::TCheque> &cheques);
    /// They were paid by these transfers of a remittance that is stored already.
    void GravarTitulo(const TListaTitulos &titulos, const std::vector<nLocEntidadeRecibo::TPagamento> &pagamentos);
    void GravarRemessa(const nLocEntidadeRecibo::TRemessa &remessa);

    /// For the write-offs that don't say yet how they were paid.
    static void MudarSituacaoTitulosBaixa(TnPagadorTitulo pagador, int64_t codigoEscrit, int64_t codigoTitulo);

private:
    int64_t IncluirTitulo(const TReciboABaixar &recibo, double valor);
    int64_t GravaTitulo(const TReciboABaixar &recibo, double valor);

    std::map<int64_t, int64_t> proximoTitulo; ///< by office
};

struct TTiulosBaixa {
    /// For the write-offs that were paid in that way.
    static void ExtornarSituacaoTitulosBaixa(TnPagadorTitulo pagador, int64_t codigoEscrit, int64_t codigoTitulo);
    /// The title is open again: its write-offs go with their ties to payments, and its cheques are cancelled. Reverse the integration
    /// first.
    static void CancelarBaixas(int64_t codigoEscrit, int64_t codigoTitulo);
    /// After that, for a tenant's title, which only a payment brought about: a part joins the open rest of its receipt, and a receipt
    /// of which nothing is paid has no title, as before. Other titles stay as they are.
    static void DevolverAoRecibo(int64_t codigoEscrit, int64_t codigoTitulo);
};

}
