#pragma once
#include "nLocEntidadeImovel.h"
#include "nLocEntidadePagamento.h"
#include <QStringList>
#include <algorithm>
#include <optional>

/// The rent receipt: the month's statement of one property, with what the tenant pays and what each owner gets.
namespace nLocEntidadeRecibo {

using nLocEntidadePagamento::TCheque;
using nLocEntidadePagamento::TPagamento;
using nLocEntidadePagamento::TRemessa;
using nLocEntidadePagamento::TTituloCheque;
using nLocObjValor::TEvento;
class TRecibo;

/// What a receipt is for.
struct TReferencia {
    int64_t CodigoEscrit = 0;
    std::shared_ptr<nLocEntidadeImovel::TImovel> Imovel;
    TDateTime DataReferencia; ///< the first day of the month

    bool MesmoQue(const TReferencia &outra) const
    {
        return CodigoEscrit == outra.CodigoEscrit && Imovel == outra.Imovel && DataReferencia == outra.DataReferencia;
    }
};

/// A request to end a contract. The two choices are carried for the caller: the fine is posted whenever the addendum has one.
struct TParamentroRecisao {
    TReferencia Referencia;
    TDateTime DataRescisao;
    bool CalcularMultaRateada = false, LancarMultaContratual = false;

    bool MesmoQue(const TParamentroRecisao &outro) const
    {
        return Referencia.MesmoQue(outro.Referencia) && CalcularMultaRateada == outro.CalcularMultaRateada
            && LancarMultaContratual == outro.LancarMultaContratual;
    }
};

/// A line of the tenant or of one owner.
struct TReciboEvento {
    TReciboEvento(int64_t pessoa, const TEvento &evento, zIriTipos::TTipoGrupoPessoa tipoPessoa, const TRecibo *recibo);

    int64_t CODIGOPESSOAFIN;
    TEvento Evento;
    zIriTipos::TTipoGrupoPessoa TipoPessoa;
    zIriTipos::TOperacao Operacao; ///< the event's sign for that party; 0 counts in no sum
    const TRecibo *Recibo;
    QString Observacao;
    double ValorLancado = 0;
    int64_t SequenciaOrigemFixo = 0; ///< the fixed entry that it takes; 0: none

    double ValorComSinal() const { return int(Operacao) * ValorLancado; }
    /// Others aren't stored.
    bool TemValor() const { return ValorLancado > 0 && int(Operacao) != 0; }
};

/// A payment.
struct TBaixa {
    TDateTime DataPagamento;
    double Nominal = 0, Bonificacao = 0, Desconto = 0, Juros = 0, Multa = 0, Tarifa = 0;
    QString Observacao;

    double Beneficios() const { return Desconto + Bonificacao; }
    double Taxas() const { return Multa + Juros; }
    double TotalPago() const { return Taxas() + Nominal - Beneficios(); }
    /// The nominal value and the text stay.
    void Clear() { *this = {.Nominal = Nominal, .Observacao = Observacao}; }
};
using TTituloBaixa = TBaixa;

struct TBaixaParcial {
    int64_t CodigoTitulo = 0; ///< made for the part that was paid
};

struct TBaixaEvento {
    int64_t CodigoEvento = 0;
    double ValorEvento = 0;
    int OperacaoEvento = 0;
};

/// TITULOS.SITUACAO, which counts otherwise than the titles of the financial module.
enum TnSituacaoTitulo : uint8_t { stAberto = 0, stQuitado = 1, stParcial = 2, stNegociado = 4 };

/// What one person pays or gets for a receipt.
struct TTitulo {
    int64_t CodigoEscrit = 0, CODIGOPESSOAFIN = 0, CodigoTitulo = 0, CodigoImovel = 0;
    TDateTime DataReferencia, DataVencimento;
    int Operacao = 1;
    int Situacao = stAberto;
    double Valor = 0, Bonificacao = 0;
    double Percentual = 0; ///< an owner's share of the rent, 0 to 1
    double Juros = 0, Multa = 0, Tarifa = 0;
    const TRecibo *Recibo = nullptr;
    std::vector<TTituloBaixa> TituloBaixas;
    QString Observacao;

    int64_t CodigoRecibo() const;
    /// What a new receipt leaves an owner: below 0 when the owner owes.
    static TTitulo GerarTitulo(const nLocEntidadeImovel::TImovel &imovel, const TRecibo &recibo,
                               const nLocEntidadeImovel::TProprietario &proprietario);
    /// Adds a payment, in memory; with the bonus while the receipt's day for it hasn't passed.
    TTituloBaixa &GerarBaixaTitulo(TDateTime data, double valor, double desconto, double juros, double multa);
};

/// One side of a stored receipt that is to be settled. Whoever settles it copies here what is stored.
struct TReciboABaixar {
    zIriTipos::TTipoGrupoPessoa TipoPessoa = {}; ///< whose side it is
    int64_t CodigoEscrit = 0;
    int64_t CodigoRecibo = 0; ///< 0 until it is stored
    int64_t CodigoImovel = 0, CODIGOPESSOAFIN = 0, CodigoTitulo = 0;
    QString DescricaoImovel, NomePessoa;
    int Situacao = stAberto;
    TDateTime DataCompetencia, DataVencNominal, DataVencBonificado, DataVencMulta;
    double ValorNominal = 0;     ///< of the title as it stands; below 0 for an owner who owes
    double ValorBonificacao = 0; ///< taken off for paying on time
    double ValorcomMulta = 0, ValorPago = 0;
    bool Garantido = false, Recebido = false;
    TBaixa Baixa;
    TBaixaParcial BaixaParcial;
    TBaixaEvento BaixaEvento;

    double SaldoDevedor() const { return ValorNominal - ValorPago; }
    bool EhBaixaParcial() const;
    /// The title that has the payment, once it is settled.
    int64_t TituloBaixado() const { return BaixaParcial.CodigoTitulo != 0 ? BaixaParcial.CodigoTitulo : CodigoTitulo; }
};

/// A receipt as it is generated: its values and dates come from its reference and lines. Of what a settlement needs it has only its
/// number, until somebody copies the rest.
class TRecibo : public nLocShare::TIObject, public TReciboABaixar {
public:
    TRecibo() = default;
    explicit TRecibo(zIriTipos::TTipoGrupoPessoa tipoPessoa) : TReciboABaixar{.TipoPessoa = tipoPessoa} {}
    TRecibo(TReferencia referencia, zIriTipos::TDicSimNao recisao, zIriTipos::TTipoGrupoPessoa tipoPessoa = {})
        : TReciboABaixar{.TipoPessoa = tipoPessoa}, Referencia(std::move(referencia)), Recisao(recisao)
    {}
    TRecibo(const TRecibo &) = delete;

    TReferencia Referencia;
    zIriTipos::TDicSimNao Recisao = zIriTipos::dcNao;
    std::vector<TReciboEvento> Eventos;
    std::vector<TTitulo> Titulos; ///< of the owners
    std::optional<TTitulo> TituloInquilino;
    QStringList Avisos; ///< what could not be posted

    // ---- lines
    /// The reference holds until the next line is added.
    TReciboEvento &CriarReciboEvento(int64_t pessoa, const TEvento &evento, zIriTipos::TTipoGrupoPessoa tipoPessoa);
    /// That of the property; a vacant one when there is no property.
    nLocEntidadeContrato::TContrato &Contrato() const;
    /// The addendum of the month, or an empty one.
    nLocEntidadeContrato::TAditamento getAditamento() const;

    double ValorBonificado() const; ///< what the tenant pays on time
    double ValorAluguel() const;    ///< … without the bonus
    double AluguelComMulta() const; ///< … late
    double ValorRepasse() const;    ///< what the owners get
    /// The rent with its fine, as in the column VLRMULTA.
    double ValorMulta() const { return AluguelComMulta(); }

    TDateTime DataVencimento() const;
    TDateTime DataVencimentoBonificado() const;
    TDateTime DataVencimentoMulta() const;
    TDateTime DataRepasse() const;
    /// That day of the reference month or of one after it, or the nearest one that this month has.
    TDateTime GerarData(int dia, int mesesDepois = 0) const;

    int64_t PegarCodigoInquilino() const;
    std::vector<int64_t> PegarCodigosProprietarios() const;
    /// Whether that owner has anything in it; what comes in and what goes out may come to 0.
    bool TemLinhas(int64_t proprietario) const;
    /// Whether any of its lines will be stored.
    bool TemValores() const { return std::ranges::any_of(Eventos, &TReciboEvento::TemValor); }
    /// The rent that is passed on to an owner, and the owner's share of all that is passed on (0 to 1) or, where no rent is, of what the
    /// owners have in the receipt.
    double PegarValorEventoAluguelProprietario(int64_t proprietario) const;
    double PegarPercentualProprietario(int64_t proprietario) const;
    double PegarValorEventoBonificacao() const;
    const TReciboEvento *PegarEventoMultaRescisao() const;
    double PegarValorEventoMultaRescisao() const;

    // ---- titles
    TTitulo *PegarTituloProprietario(int64_t proprietario);
    /// That of the tenant, and one for the rent of each owner.
    void GerarTitulos();
};
using TListaRecibos = std::vector<std::shared_ptr<TRecibo>>;

}
