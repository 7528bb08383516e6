/*
 * Keeps running debit and credit totals on every item, so a change has to reach the groups as well
 * as the account. The root marks the record as an addition or a subtraction and then searches;
 * each group passed on the way down applies the record to itself, and the root applies it to the
 * item finally returned. Standard histories travel the other way, from the account up through
 * ContaTitulo. Lists own their items, while parent links and the code index are plain pointers
 * into the same tree.
 */
#include "nPlanoSaldo_U.h"
#include "Plano.h"
#include "nExcecoes.h"
#include "nUtil.h"

namespace nPlanoSaldo_U {

namespace {

/// Sums stay exact to four decimals, however many there are.
void Acumular(double &soma, double valor) { soma = RoundValor(soma + valor, 4); }

bool MesmoNivel(const TnPlanoSaldoItem &item, const QString &texto, int nivel)
{
    return TnPlanoSaldoServicos::ClassificacaoNoNivel(item.Classificacao(), nivel) == texto;
}

}

// Sets the parent link, which stays null at the top level. The returned reference remains valid as
// the list grows, because the vector moves only the owning pointers and not the items.
TnPlanoSaldoItem &TnPlanoSaldoLista::Add(std::unique_ptr<TnPlanoSaldoItem> item)
{
    item->ContaTitulo = contaTitulo;
    return *itens.emplace_back(std::move(item));
}

TnPlanoSaldoItem *TnPlanoSaldoLista::Primeiro(const std::function<bool(const TnPlanoSaldoItem &)> &serve) const
{
    const auto achado = std::ranges::find_if(itens, [&](const auto &item) { return serve(*item); });
    return achado == itens.end() ? nullptr : achado->get();
}

// Uses find rather than the subscript, so that asking for an unknown history doesn't create an
// entry.
TnRecSaldoHistorico TnPlanoSaldoHistoricos::EncontrarHistorico(int64_t historico) const
{
    const auto achado = itens.find(historico);
    return achado == itens.end() ? TnRecSaldoHistorico{historico} : achado->second;
}

// Only the debits and credits of the argument are used; the three signed balances are worked out
// again from the new totals. The parent receives the original values, not the result, because each
// group signs them by its own nature.
void TnPlanoSaldoHistoricos::Somar(const TnRecSaldoHistorico &valores, int sinal)
{
    TnRecSaldoHistorico &saldo = itens[valores.CodigoHist];
    saldo.CodigoHist = valores.CodigoHist;
    for (const auto valor : {&TnRecSaldoHistorico::SaldoAntDebito, &TnRecSaldoHistorico::SaldoAntCredito, &TnRecSaldoHistorico::ValorDebito,
                             &TnRecSaldoHistorico::ValorCredito})
        Acumular(saldo.*valor, sinal * valores.*valor);
    saldo.SaldoAnterior = conta.Saldo(saldo.SaldoAntDebito, saldo.SaldoAntCredito);
    saldo.Movimento = conta.Saldo(saldo.ValorDebito, saldo.ValorCredito);
    saldo.SaldoAtual = RoundValor(saldo.SaldoAnterior + saldo.Movimento, 4);
    if (conta.ContaTitulo)
        conta.ContaTitulo->Historicos.Somar(valores, sinal);
}

// ---- items

TnPlanoSaldoItem::TnPlanoSaldoItem(int empresa, int64_t codigo, QString classificacao, QString descrisao, QString descrisaoConta,
                                   int natureza, TnCriarPlanoItemFunction criar, TnAddListaPesquisaPorCodigo registrar)
    : empresa(empresa), codigo(codigo), classificacao(std::move(classificacao)), descrisao(std::move(descrisao)),
      descrisaoConta(std::move(descrisaoConta)), natureza(natureza), criar(std::move(criar)), registrar(std::move(registrar))
{}

// With debit 30 and credit 100, nature 1 gives -70 and nature -1 gives 70.
double TnPlanoSaldoItem::Saldo(double debito, double credito) const
{
    return std::abs(natureza) == 1 ? RoundValor(natureza * (debito - credito), 4) : 0;
}

double TnPlanoSaldoItem::SaldoAtual() const { return RoundValor(SaldoAnterior() + Movimento(), 4); }

// Changes this item alone. Unlike the histories it doesn't climb, since the groups are served
// during the search.
void TnPlanoSaldoItem::Somar(const TnRecPlanoSaldoItem &valores, int sinal)
{
    Acumular(saldoAntDebito, sinal * valores.SaldoAntDebito);
    Acumular(saldoAntCredito, sinal * valores.SaldoAntCredito);
    Acumular(movimentoDebito, sinal * valores.ValorDebito);
    Acumular(movimentoCredito, sinal * valores.ValorCredito);
}

// Whoever calls Encontrar directly must set TipoSaldo first, or the first group on the way raises
// here.
void TnPlanoSaldoItem::Aplicar(const TnRecPlanoSaldoItem &valores)
{
    if (valores.TipoSaldo == tsNenhum)
        throw Exception("Tipo de saldo não foi definido para efeito de cálculo!");
    Somar(valores, valores.TipoSaldo == tsSomar ? 1 : -1);
}

TnPlanoSaldoItem *TnPlanoSaldoItem::CriarFilho(const QString &classif, int64_t conta, int naturezaFilho)
{
    std::unique_ptr<TnPlanoSaldoItem> novo = criar(empresa, classif, conta, naturezaFilho);
    if (!novo)
        return nullptr;
    TnPlanoSaldoItem &filho = Itens.Add(std::move(novo));
    // ItensCodigo is set only on items that are in the index themselves, so children of an
    // unindexed item stay out of it as well.
    if (registrar && ItensCodigo)
        registrar(*ItensCodigo, filho);
    return &filho;
}

// Before the last level the classification part is enough. At the last level an account must also
// match by code, while a group with that part is accepted as a step towards it.
TnPlanoSaldoItem *TnPlanoSaldoItemSintetico::Encontrar(TnRecPlanoSaldoItem &valores, int nivel, bool criarNaoEncontrar)
{
    const QStringList niveis = valores.ClassifConta.split('.');
    const bool ultimo = nivel == niveis.size() - 1;
    TnPlanoSaldoItem *filho = Itens.Primeiro([&](const TnPlanoSaldoItem &item) {
        return (!ultimo || item.TipoItem() == 1 || item.Codigo() == valores.Codigo) && MesmoNivel(item, niveis.value(nivel), nivel);
    });
    // A group with the account's own classification stands between this one and the account.
    if (!filho && criarNaoEncontrar && ultimo && Classificacao() != valores.ClassifConta)
        filho = CriarFilho(valores.ClassifConta, 0, 0);
    // Reached for a missing group on the way, or for the account when no group shares its
    // classification. Here a missing chart entry is an error.
    if (!filho && criarNaoEncontrar) {
        const QString classif = TnPlanoSaldoServicos::ClassificacaoAteNivel(niveis, nivel);
        filho = CriarFilho(classif, ultimo ? valores.Codigo : 0, 0);
        if (!filho)
            throw Exception("Conta " + classif + " não encontrada no Plano!");
    }
    // The final item is returned without the values, because the root adds them afterwards;
    // applying them here would count them twice.
    if (!filho || (ultimo && (filho->TipoItem() != 1 || filho->Codigo() == valores.Codigo)))
        return filho;
    filho->Aplicar(valores);
    // The level stays the same below a group that has the account's full classification, since its
    // accounts differ only by code. For "1.1.01" both the group and the account sit at level 2.
    return filho->Encontrar(valores, ultimo ? nivel : nivel + 1, criarNaoEncontrar);
}

// Cost centres are matched by code only and inherit the nature in the record. One that can't be
// made gives null, not an exception.
TnPlanoSaldoItem *TnPlanoSaldoItemAnalitico::Encontrar(TnRecPlanoSaldoItem &valores, int, bool criarNaoEncontrar)
{
    TnPlanoSaldoItem *filho = Itens.Primeiro([&](const TnPlanoSaldoItem &item) { return item.Codigo() == valores.Codigo; });
    return filho || !criarNaoEncontrar ? filho : CriarFilho(valores.ClassifConta, valores.Codigo, valores.Natureza);
}

// ---- the root

TnPlanoSaldo::TnPlanoSaldo(int empresa, TnCriarPlanoItemFunction criar, TnAddListaPesquisaPorCodigo registrar, bool incluirSintetica)
    : empresa(empresa), criar(std::move(criar)), registrar(std::move(registrar)), incluirSintetica(incluirSintetica)
{}

// The direction is written into the caller's record before the search, because the groups already
// use it on the way down.
void TnPlanoSaldo::AdicionarValores(TnRecPlanoSaldoItem &valores)
{
    valores.TipoSaldo = tsSomar;
    if (TnPlanoSaldoItem *item = Encontrar(valores, true))
        item->AdicionarValores(valores);
}

// When the top item doesn't exist, nothing is subtracted anywhere.
void TnPlanoSaldo::ReduzirValores(TnRecPlanoSaldoItem &valores)
{
    valores.TipoSaldo = tsSubtrair;
    if (TnPlanoSaldoItem *item = Encontrar(valores, false))
        item->ReduzirValores(valores);
}

TnPlanoSaldoItem *TnPlanoSaldo::Criar(const QString &classificacao, int64_t codigo)
{
    std::unique_ptr<TnPlanoSaldoItem> novo = criar(empresa, classificacao, codigo, 0);
    if (!novo)
        return nullptr;
    TnPlanoSaldoItem &item = itens.Add(std::move(novo));
    if (registrar)
        registrar(itensCodigo, item);
    return &item;
}

// With groups included this is more than a lookup: it applies the record to the groups it passes.
// To read an item without changing totals, use EncontrarPorCodigo.
TnPlanoSaldoItem *TnPlanoSaldo::Encontrar(TnRecPlanoSaldoItem &valores, bool criarNaoEncontrar)
{
    if (!incluirSintetica) {
        TnPlanoSaldoItem *conta = itens.Primeiro([&](const TnPlanoSaldoItem &item) { return item.Codigo() == valores.Codigo; });
        return conta || !criarNaoEncontrar ? conta : Criar(valores.ClassifConta, valores.Codigo);
    }
    const QString topo = TnPlanoSaldoServicos::ClassificacaoNoNivel(valores.ClassifConta, 0);
    TnPlanoSaldoItem *grupo = itens.Primeiro([&](const TnPlanoSaldoItem &item) { return MesmoNivel(item, topo, 0); });
    if (!grupo && criarNaoEncontrar)
        grupo = Criar(topo, 0);
    // A top-level classification returns before Aplicar, as the caller adds the values to the
    // returned item itself.
    if (!grupo || topo == valores.ClassifConta)
        return grupo;
    // From here the top group holds the values, so the search below may create what is missing
    // even during a reduction; otherwise the group would change without its account.
    grupo->Aplicar(valores);
    return grupo->Encontrar(valores, 1, true);
}

TnPlanoSaldoItem *TnPlanoSaldo::EncontrarPorCodigo(int64_t codigo) const
{
    const auto achado = itensCodigo.find(codigo);
    return achado == itensCodigo.end() ? nullptr : achado->second;
}

// The first item with a code keeps its place. A later one with the same code isn't indexed and
// gets no index pointer, so its children aren't registered either.
void TnPlanoSaldoServicos::AddListaPesquisaPorCodigo(TnItensCodigo &itensCodigo, TnPlanoSaldoItem &item)
{
    if (itensCodigo.try_emplace(item.Codigo(), &item).second)
        item.ItensCodigo = &itensCodigo;
}

// Shared with the other tree, so that both split classifications alike.
QString TnPlanoSaldoServicos::ClassificacaoNoNivel(const QString &classificacao, int nivel)
{
    return Plano::TPlanoServicos::ClassificacaoNoNivel(classificacao, nivel);
}

QString TnPlanoSaldoServicos::ClassificacaoAteNivel(const QStringList &niveis, int nivel)
{
    return Plano::TPlanoItemSintetico::ClassifAtehNivel(niveis, nivel);
}

}
