#pragma once
#include "nFprEntidadeTransacao.h"

/// Renegotiation: open titles of a customer are closed, and a new document of several instalments takes their place.
namespace nFprEntidadeNegociacao {

using nFprEntidadeTransacao::TMensagem;

/// Where a title is kept.
enum TnOrigemTitulo : uint8_t { otRecibo = 1, otReceber = 2, otComissao = 3 };

/// A title that is consumed, or a new instalment.
struct TnNegociacaoTitulos : nLocShare::TIObject {
    int64_t HashCode = 0;
    TnOrigemTitulo OrigemLcto = otReceber;
    int64_t CodigoEscrit = 0;
    int64_t CodigoCabecalho = 0; ///< the document, or the sale of a commission
    int64_t CodigoTitulo = 0;
    int64_t CodigoRecibo = 0; ///< a rent receipt that is to be settled first, which gives it its title
    QString CodigoImovel;
    int64_t CODIGOPESSOAFIN = 0, CodigoConta = 0, Boleto = 0;
    QString Documento, Historico;
    nFprTipos::TSituacaoDoc SituacaoDoc = nFprTipos::sdAberto;
    TDateTime DataLcto, DataVencto;
    double ValorNominal = 0, ValorJuros = 0, Multa = 0, Desconto = 0;
    double ValorTotal = 0; ///< of those four
    double TaxaJuros = 0, Tarifa = 0;
    int Parcela = 0;
};
using TListaTitulos = std::deque<TnNegociacaoTitulos>;

/// Set the members, add the consumed titles, GerarParcelamento, Salvar. To undo one: CodigoEscrit, CODIGOACERTO, Carregar, Excluir.
class TnNegociacao : public nLocShare::TIObject {
public:
    static TnNegociacao &GetInstance();

    int64_t CodigoEscrit = 0, CODIGOPESSOAFIN = 0, CodigoConta = 0, CodigoHistorico = 0;
    int64_t CODIGOACERTO = 0, CodigoCabecalho = 0; ///< the settlement and the new document; given by Salvar
    TDateTime DataAcerto, PrimeiroVencimento;
    QString COMPLEMENTO;
    int Parcelas = 0;
    double TaxaJuros = 0;   ///< per cent a month
    double Tarifa = 0;      ///< of each instalment; no part of its total
    int TipoVencimento = 0; ///< 0 monthly, else every Prazo days
    int Prazo = 0;
    int64_t ConfigBoleto = 0; ///< 0: no boletos
    TListaTitulos ListaTitulosEntrada, ListaTitulosSaida;
    TnNegociacaoTitulos TituloAtual; ///< for the caller's editing

    /// CodigoCabecalho, history, complement and ConfigBoleto stay.
    void Clear();

    // "Entrada" are the consumed titles, "Saida" the new ones. They are found by their HashCode.
    TnNegociacaoTitulos &AddEntrada(TnNegociacaoTitulos titulo) { return ListaTitulosEntrada.emplace_back(std::move(titulo)); }
    TnNegociacaoTitulos &AddSaida(TnNegociacaoTitulos titulo) { return ListaTitulosSaida.emplace_back(std::move(titulo)); }
    TnNegociacaoTitulos *GetEntrada(int64_t hashCode);
    TnNegociacaoTitulos *GetSaida(int64_t hashCode);
    bool DelEntrada(int64_t hashCode);
    bool DelSaida(int64_t hashCode);

    double TotalEntrada() const;
    double TotalEntradaNominal() const;
    double TotalEntradaJuro() const;
    double TotalEntradaMulta() const;
    double TotalEntradaDesconto() const;
    double TotalSaida() const;

    /// Simple interest on months of 30 days; a term of 30 days counts 32.
    static double CalcularJuro(double taxa, double valorDevido, TDateTime dataVencto, TDateTime dataBase);
    /// Each instalment gets its share of the consumed values, the last one what rounding left, and the interest of its own term.
    /// Raises for less than one instalment.
    void GerarParcelamento();
    /// Reads the keys of the stored renegotiation CODIGOACERTO into CodigoCabecalho and both lists.
    void Carregar();

    // These two never raise, and do all of their work or nothing.
    void Salvar();
    void Excluir();
    bool CommitTransacao = true; ///< the last of them went well
    std::vector<TMensagem> ListaMensagens;

private:
    void Tentar(const std::function<TMensagem()> &trabalho);
    bool ValidarNegociacao();
    void GravarAcerto();
    void Consumir(TnNegociacaoTitulos &titulo) const;
    void GravarCabecalho();
    void GravarParcela(TnNegociacaoTitulos &titulo) const;
    void GravarBoletos();
    void GravarNegociacao() const;
    void Ligar(const TnNegociacaoTitulos &titulo, int operacao) const;
};

}
