/*
 * Keeps the average cost of materials, in memory while an invoice is being posted and in the
 * stored movements afterwards. ValorCustoMedio starts from the stored position or from the
 * averages that the shared list already holds, and adds its own item. The searches of the list set
 * a current row, which the getters and AtualizarInsumoEstoque then use, so a search has to succeed
 * before them. Recalcular replays the stored movements of a stock and input from a day on and
 * rewrites their averages.
 */
#include "nIncEntidadeLctoEstoque.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"
#include <QScopeGuard>
#include <set>

using namespace nIncTipos;

namespace nIncEntidadeLctoEstoque {

namespace {

const QString DoInsumo = "CODIGOESCRIT = :ESCRIT and CODIGOESTOQUE = :ESTOQUE and CODIGOINSUMO = :INSUMO";
// Kinds above 0 take goods out and count as negative.
const QString ComSinal = "cast(case when TIPOMVTOESTOQUE > 0 then -QUANTIDADEMVTO else QUANTIDADEMVTO end as double precision)";

/// An input in a stock at the end of a day.
struct TnPosicao {
    double Valor = 0, Saldo = 0, Media = 0;
};

// The day itself is included. The average is value by balance, 150 by 12 giving 12.5; with a
// balance of zero it is the last stored average that isn't zero, which avoids the division and
// keeps a price for goods that have run out.
TnPosicao PosicaoEm(int64_t escritorio, int64_t estoque, int64_t insumo, TDateTime dia)
{
    const VariantList chave{escritorio, estoque, insumo, dia};
    const QString ateODia = DoInsumo + " and DATAMVTOESTOQUE <= :DIA";
    TnPosicao posicao{PegarValorCampo("ESTOQUEMOVIMENTO", "sum(" + ComSinal + " * VALORCUSTOOPERACIONALUNIT)", ateODia, chave).AsFloat(),
                      RoundValor(ExecutarSQL("select SALDO from SALDOINSUMODATA(?, ?, ?, ?)", chave)->Fields(0).AsFloat(), 4)};
    posicao.Media = posicao.Saldo != 0
        ? RoundValor(posicao.Valor / posicao.Saldo)
        : ExecutarSQL("select VALORCUSTOMEDIOUNIT from ESTOQUEMOVIMENTO where " + ateODia
                          + " and VALORCUSTOMEDIOUNIT <> 0 order by DATAMVTOESTOQUE desc, CODIGOMVTOESTOQUE desc {LIMIT(1)}",
                      chave)
              ->Fields(0)
              .AsFloat();
    return posicao;
}

}

double TnIncLancamentoEstoque::ValorCustoMedio() const
{
    if (TipoMvtoEstoque > meEntrada)
        return 0;
    TnIncListaLctoEstoque &nota = TnIncListaLctoEstoque::GetInstance();
    // An item that was costed before gets the same answer again, without being added a second
    // time.
    if (nota.TemInsumoEstoqueItem(CodigoNotaEntItem, CodigoEstoque, CodigoInsumo))
        return nota.ValorCustoMedioAnterior();

    TnPosicao antes;
    if (nota.TemInsumoEstoque(CodigoEstoque, CodigoInsumo)) {
        // Copied before the row is raised, or this item would enter the sum below twice. Raising
        // the row matters when items arrive out of order: after items 5 and 3, a search still
        // finds row 5 as the highest, and it must include item 3 for whatever comes next.
        antes = {nota.ValorCustoOperacionalAnteriorAcum(), nota.SaldoAnterior(), nota.ValorCustoMedioAnterior()};
        nota.AtualizarInsumoEstoque(ValorCustoOperacional(), Quantidade);
    } else {
        antes = PosicaoEm(nota.CodigoEscrit, CodigoEstoque, CodigoInsumo, nota.DataLcto);
    }
    // Rounding clears the remainders of floating point, so that an empty stock really compares
    // equal to 0 and keeps the former average. With 10 units worth 100 before and 5 more for 65,
    // the average becomes 165 / 15 = 11.
    const double valor = antes.Valor + ValorCustoOperacional(), saldo = RoundValor(antes.Saldo + Quantidade, 8);
    const double media = saldo != 0 ? valor / saldo : antes.Media;
    nota.InserirInsumoEstoque(CodigoNotaEntItem, CodigoEstoque, media, saldo, valor, CodigoInsumo);
    return media;
}

bool TnIncListaLctoEstoque::TemInsumoEstoqueItem(int64_t item, int64_t estoque, int64_t insumo)
{
    // Set even when there is no such row; the getters then throw until InserirInsumoEstoque has
    // added it.
    atual = {estoque, insumo, item};
    return medias.contains(atual);
}

bool TnIncListaLctoEstoque::TemInsumoEstoque(int64_t estoque, int64_t insumo)
{
    // Keys sort by stock, input and item, so the row before this bound is the pair's highest item,
    // if it has one. With {1,7,3}, {1,7,9} and {2,7,1}, a search for stock 1 and input 7 steps
    // back from the last to {1,7,9}. Otherwise the current row may belong to another pair, hence
    // the comparison.
    const auto depois = medias.upper_bound({estoque, insumo, INT64_MAX});
    if (depois == medias.begin())
        return false;
    atual = std::prev(depois)->first;
    return atual[0] == estoque && atual[1] == insumo;
}

void TnIncListaLctoEstoque::AtualizarInsumoEstoque(double valorOperacional, double quantidade)
{
    // The row's average stays as it is: it was the answer for its own item.
    medias.at(atual).Acumulado += valorOperacional;
    medias.at(atual).Saldo += quantidade;
}

void TnIncListaLctoEstoque::InserirInsumoEstoque(int64_t item, int64_t estoque, double custoMedio, double saldo, double acumulado,
                                                 int64_t insumo)
{
    atual = {estoque, insumo, item};
    medias[atual] = {acumulado, saldo, custoMedio};
}

void TnIncListaLctoEstoque::AtualizarMedias(const TnLancamentos &lancamentos, TDateTime desde) const
{
    if (!EhEntradaNota)
        return;
    TnIncAtualizarCustoMedio &atualizar = TnIncAtualizarCustoMedio::GetInstance();
    atualizar.CodigoEscrit = CodigoEscrit;
    atualizar.DataLctoRetroativo = desde;
    atualizar.ListaEstoque = &lancamentos;
    // The shared object outlives the list, so the pointer is cleared even when the recalculation
    // raises.
    const auto soltar = qScopeGuard([&] { atualizar.ListaEstoque = nullptr; });
    atualizar.AtualizarCustoMedio();
}

TnIncAtualizarCustoMedio &TnIncAtualizarCustoMedio::GetInstance() { return TnSingleton<TnIncAtualizarCustoMedio>::GetInstance(); }

void TnIncAtualizarCustoMedio::AtualizarCustoMedio() const
{
    if (!ListaEstoque)
        return;
    // Several items may bring the same input into the same stock; one replay covers them all.
    std::set<std::pair<int64_t, int64_t>> feitos;
    for (const TnIncLancamentoEstoque &lancamento : *ListaEstoque)
        if (lancamento.TipoInsumo == suMaterial && feitos.emplace(lancamento.CodigoEstoque, lancamento.CodigoInsumo).second)
            Recalcular(lancamento.CodigoEstoque, lancamento.CodigoInsumo);
}

void TnIncAtualizarCustoMedio::Recalcular(int64_t estoque, int64_t insumo) const
{
    const auto movimentos =
        ExecutarSQL("select CODIGOMVTOESTOQUE, VALORCUSTOOPERACIONALUNIT, " + ComSinal + " QUANTIDADE from ESTOQUEMOVIMENTO where "
                        + DoInsumo + " and DATAMVTOESTOQUE >= :DIA order by DATAMVTOESTOQUE, CODIGOMVTOESTOQUE",
                    {CodigoEscrit, estoque, insumo, DataLctoRetroativo});
    if (movimentos->IsEmpty())
        return;
    // The position at the end of the day before, so that none of the movements read above is
    // counted in it already.
    TnPosicao posicao = PosicaoEm(CodigoEscrit, estoque, insumo, DataLctoRetroativo - 1);
    TnTransacao transacao;
    TnSQLPreparado gravar = nDMConexao.Preparar(
        "update ESTOQUEMOVIMENTO set VALORCUSTOMEDIOUNIT = ? where CODIGOESCRIT = ? and CODIGOESTOQUE = ? and CODIGOMVTOESTOQUE = ?");
    for (TnClientDataSet &m = *movimentos; !m.Eof(); m.Next()) {
        const double quantidade = m["QUANTIDADE"].AsFloat();
        posicao.Saldo = RoundValor(posicao.Saldo + quantidade, 4);
        posicao.Valor = RoundValor(posicao.Valor + quantidade * m["VALORCUSTOOPERACIONALUNIT"].AsFloat());
        // At a balance of zero the previous average is carried on and written to that movement as
        // well.
        if (posicao.Saldo != 0)
            posicao.Media = RoundValor(posicao.Valor / posicao.Saldo);
        gravar.Params({posicao.Media, CodigoEscrit, estoque, m["CODIGOMVTOESTOQUE"].AsVariant()}).Executar();
    }
    transacao.Commit();
}

}
