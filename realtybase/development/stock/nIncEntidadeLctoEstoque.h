#pragma once
#include "nDateTime.h"
#include "nIncTipos.h"
#include "nLocShare.h"
#include <array>
#include <deque>
#include <map>

/// From the items of an incoming invoice to stock, and to the cost of units and work phases.
///
///     TnIncListaLctoEstoque &lista = TnIncListaLctoEstoque::GetInstance();
///     lista.Clear();
///     … every value and switch of the list: they stay from the last invoice …
///     TnIncLancamentoEstoque &lancamento = lista.ListaEstoque.emplace_back(); …
///     lista.GerarLancamentos();
///     lista.GravarLancamentos();
namespace nIncEntidadeLctoEstoque {

/// Of a place in the cost structure, and of a phase of a work.
enum TnTipoNivel { nvGrupo = 1, nvLancamento = 2 };
constexpr int64_t FaseRaiz = 1;

struct TnEstrutura {
    int64_t Codigo = 0; ///< below 1: none
    QString Classif;
    int Tipo = 0;
};

/// The share of one unit.
struct TnIncLancamentoRateio {
    int64_t CodigoEstrutura = 0;
    double Quantidade = 0, Valor = 0;
};

struct TnIncObraFase {
    int64_t CodigoObra = 0, CodigoFase = 0;
    int TipoFase = 0;
    QString Classificacao;
    double Percentual = 0;
};

struct TnIncLancamentoRateioObraFase {
    int64_t CodigoFase = 0;
    double Quantidade = 0, Valor = 0;
};

/// A quantity that goes to a phase, or to the phases below it.
struct TnIncCfgRateioObraFase {
    TnIncObraFase FaseLcto;
    double QuantidadeLcto = 0;
    std::vector<TnIncLancamentoRateioObraFase> Proporcao; ///< of a reversal: what it takes back; else the phases have percentages
    std::vector<TnIncLancamentoRateioObraFase> ListaRateioObraFase;
};

/// What an invoice adds to its items, or the part of it that falls on one of them.
struct TnValoresNota {
    double ValorFreteNota = 0, ValorFretePagarNota = 0, ValorSeguroNota = 0, ValorOutraDespesaNota = 0, ValorDescontoNota = 0;

    double Liquido() const { return ValorFreteNota + ValorFretePagarNota + ValorSeguroNota + ValorOutraDespesaNota - ValorDescontoNota; }
};

/// An item, or a part of it, for one stock and place. The invoice that it asks is the shared list.
struct TnIncLancamentoEstoque : TnValoresNota {
    int64_t CodigoEscrit = 0, CodigoNotaEntItem = 0, CodigoEstoque = 0, CodigoEmpreend = 0, CodigoInsumo = 0;
    nIncTipos::TnTipoInsumo TipoInsumo = nIncTipos::suFerramentaria;
    nIncTipos::TnClassifInsumo ClassifInsumo = nIncTipos::ciCustos;
    nIncTipos::TnTipoMvtoEstoque TipoMvtoEstoque = nIncTipos::meEntrada;
    double Quantidade = 0;
    double QuantidadeTotalItem = 0, ValorTotalItem = 0, ValorTotalAcresItem = 0, ValorTotalDescItem = 0; ///< of the whole item
    TnEstrutura EstruturaLcto;
    std::map<int64_t, double> Proporcao; ///< of a reversal: what each unit gives back; else the units have coefficients
    std::vector<TnIncLancamentoRateio> ListaRateio;
    std::vector<TnIncCfgRateioObraFase> CfgRateioObraFase;
    int64_t CodigoMvtoEstoque = 0;          ///< given when it is recorded
    int64_t CodigoMvtoEstoqueBaixaAuto = 0; ///< the caller's own

    bool TemRateioEstrutura() const { return CodigoEmpreend >= 1 && EstruturaLcto.Codigo >= 1; }
    double ValorCustoOperacional() const { return ValorTotalItem + Liquido() + ValorTotalAcresItem - ValorTotalDescItem; }
    /// Raises for an item without quantity.
    double ValorCustoOpeUnit() const;
    /// Of its input in its stock, with this item counted in; 0 for what leaves the stock.
    double ValorCustoMedio() const;

    /// Raises for an invoice whose items are worth nothing.
    void RatearValoresNota();
    void GerarRateioObraFase();
};
using TnLancamentos = std::deque<TnIncLancamentoEstoque>;

/// The entries of one invoice; those of one item stand together.
class TnIncListaLctoEstoque : public nLocShare::TIObject, public TnValoresNota {
public:
    static TnIncListaLctoEstoque &GetInstance();

    int64_t CodigoEscrit = 0, CodigoNotaEnt = 0;
    TDateTime DataLcto;
    TnLancamentos ListaEstoque;
    double ValorTotalItens = 0;
    bool CancelarParcela = true; ///< cancelling deletes the instalments too; recording an edit switches it off
    nIncTipos::TnTipoEditarRateioNota TipoEditarRateio = nIncTipos::atNenhuma;
    bool EhEntradaNota = true; ///< false: later movements of the invoice's goods, which leave the invoice and its accounting alone

    double ValorTotalNota() const { return ValorTotalItens + Liquido(); }
    /// Drops the entries and their averages.
    void Clear();

    // Once for each filling of the list: they add to the shares.
    void GerarLancamentos();
    void GerarLancamentoRateioObraFase();

    // Each is one transaction. Average costs and accounting follow it: when they raise, what was written stands.
    void GravarLancamentos();
    /// Removes every movement and share that is linked to the invoice, later write-offs and transfers too.
    void CancelarLancamentos();
    /// The entries carry the codes of their stored movements.
    void GravarLancamentosRateioObraFase();

    // ---- the averages of the items that were costed so far. A search makes the row that it finds the current one.
    bool TemInsumoEstoqueItem(int64_t item, int64_t estoque, int64_t insumo);
    /// Finds that of the highest item.
    bool TemInsumoEstoque(int64_t estoque, int64_t insumo);
    double ValorCustoMedioAnterior() const { return medias.at(atual).CustoMedio; }
    double ValorCustoOperacionalAnteriorAcum() const { return medias.at(atual).Acumulado; }
    double SaldoAnterior() const { return medias.at(atual).Saldo; }
    void AtualizarInsumoEstoque(double valorOperacional, double quantidade);
    void InserirInsumoEstoque(int64_t item, int64_t estoque, double custoMedio, double saldo, double acumulado, int64_t insumo);
    void AtualizarCustoMedioLctoPosterior() { AtualizarMedias(ListaEstoque, DataLcto); }

private:
    void AtualizarMedias(const TnLancamentos &lancamentos, TDateTime desde) const;
    void Cancelar();

    struct TnMedia {
        double Acumulado, Saldo, CustoMedio;
    };
    using TnChave = std::array<int64_t, 3>; ///< stock, input, item
    std::map<TnChave, TnMedia> medias;
    TnChave atual{};
};

/// Works the stored averages out again from a day on, in the order in which the movements were recorded.
class TnIncAtualizarCustoMedio : public nLocShare::TIObject {
public:
    static TnIncAtualizarCustoMedio &GetInstance();

    int64_t CodigoEscrit = 0;
    TDateTime DataLctoRetroativo;
    const TnLancamentos *ListaEstoque = nullptr; ///< names the stocks and materials

    /// Each pair of them in a transaction of its own.
    void AtualizarCustoMedio() const;

private:
    void Recalcular(int64_t estoque, int64_t insumo) const;
};

}
