#pragma once
#include "nFprEntidadeListaMensagem.h"
#include "nLocShare.h"
#include "nVenTipos.h"

namespace nVenEntidadeGerarParcela {

struct TnVenParcela {
    int64_t CodigoParcela = 0; ///< its place in the plan, from 1
    TDateTime DataVencimento;
    double ValorParcela = 0, ValorJuros = 0, ValorAmortizado = 0;
    double ValorReajusteSeparado = 0; ///< the adjustment
    double ValorReajuste = 0;         ///< … with the instalment's share of a renegotiation
    int64_t CodigoMoeda = 0;
    double ValorCotacaoMoeda = 0;
};

/// Divides one payment plan of a sale into instalments; it writes nothing. Set every input, call Gerar, read Parcela and Mensagem.
class TnVenGerarParcela : public nLocShare::TIObject {
public:
    /// The shared one, without results but with the inputs of its last use.
    static TnVenGerarParcela &GetInstance();

    nVenTipos::TnTipoProcessoParcela TipoProcesso = nVenTipos::ppEntrada;
    nVenTipos::TnTipoParcelamento TipoParcelamento = nVenTipos::tpSimples; ///< counts for ppParcela only
    double ValorTotal = 0;                                                 ///< of the plan
    double ValorTotalVenda = 0;
    double ValorTotalVendaRecalcAcum = 0; ///< after a renegotiation; 0 without one
    int QuantidadeParcela = 0;
    int QuantidadeGerar = 0; ///< the first so many of them

    nVenTipos::TnTipoVctoParc TipoVencimento = nVenTipos::vpDataFixa;
    TDateTime PrimeiroVencimento;
    int PrazoEntreParcela = 0; ///< days

    nVenTipos::TnTipoAcrescimoParc TipoAcrescParc = nVenTipos::arNenhum; ///< none: no interest
    double PercentJuros = 0;
    double SaldoAnteriorParcela = 0; ///< falls by each amortisation

    nVenTipos::TnTipoReajuste TipoReajuste = nVenTipos::reNenhum;
    nVenTipos::TnMontanteReajuste MontanteReajuste = nVenTipos::mrSaldoDevedor;
    double PercentReajuste = 0;
    int64_t MoedaReajuste = 0;
    TDateTime DataIniReajuste;
    /// The compound adjustment runs on in these two from one generation to the next: a new plan starts with 0.
    double ValorParcelaAnterior = 0, ValorReajusteAnterior = 0;

    int64_t MoedaVenda = 0; ///< 0: the national one
    double CotacaoMoedaDataVenda = 0;
    int CasaDecimal = 2;

    std::vector<TnVenParcela> Parcela;
    nFprEntidadeListaMensagem::TnListaMensagens Mensagem; ///< about missing quotations, each once

    /// The inputs stay.
    void Clear();
    /// Raises for a total or a count below 1.
    void Gerar();
    /// "3 - Dólar"
    QString DescricaoMoedaVenda() const;

private:
    void ValidarDados();
    void GerarParcelas();
    TnVenParcela CriarParcela();
    TDateTime PegarDataVencimento() const;
    double CalcularJuros() const;
    double CalcularAmortizacao(const TnVenParcela &parcela) const;
    double CalcularValorParcela(const TnVenParcela &parcela) const;
    double CalcularAcrescContratRenegociado() const;
    double ValorCotacaoMoedaVenda(TDateTime vencimento);
    double PercentualDoReajuste(TDateTime vencimento);
    double CalcularValorReajuste(const TnVenParcela &parcela);
    void AdicionarMensagem(const QString &texto);

    double totalParcGerado = 0;
};

}
