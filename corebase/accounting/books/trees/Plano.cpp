/*
 * Builds a chart tree lazily: an item is read from the database the first time a record needs it
 * and is then kept in its parent's list. A record enters at the root, which picks the top item by
 * the first part of the classification; each group then passes the search one level down until the
 * account is found or made. Only that account stores the values, and group totals are summed again
 * on every read. All items of a tree carry the same creation callback, which is what ties them to
 * one registry.
 */
#include "Plano.h"
#include "nUtilDB.h"

namespace Plano {

namespace {

// Compares only the part at this level, not the whole classification. That is enough because the
// lists passed in hold siblings, whose earlier parts are already equal. The optional filter
// separates items that share the same part, such as a group and an account.
TPlanoItemPtr NoNivel(const TPlanoItens &itens, const QString &classificacao, int nivel,
                      const std::function<bool(IPlanoItem &)> &serve = {})
{
    const QString texto = TPlanoServicos::ClassificacaoNoNivel(classificacao, nivel);
    for (const TPlanoItemPtr &item : itens)
        if (TPlanoServicos::ClassificacaoNoNivel(item->Classificacao(), nivel) == texto && (!serve || serve(*item)))
            return item;
    return nullptr;
}

struct TnCadastro {
    const char *Tabela, *Tipo, *Codigo, *Descricao, *Classif;
};

// Code 0 turns the last condition into "type = 1", so the group of that classification is read;
// any other code must match together with the classification. For "1.1" and 0 the query asks for
// the type 1 row classified "1.1".
TPlanoItemPtr CriarItem(const TnCadastro &cadastro, int64_t empresa, const QString &classif, int64_t codigo,
                        const TCriarPlanoItemFunction &criar)
{
    const Variant linha = PegarValorCampo(cadastro.Tabela, QString("%1, %2, %3").arg(cadastro.Tipo, cadastro.Codigo, cadastro.Descricao),
                                          QString("CODIGOEMPRESA = :pCodigoEmpresa and %1 = :pClassifConta and %2 = :pValor")
                                              .arg(cadastro.Classif, codigo == 0 ? cadastro.Tipo : cadastro.Codigo),
                                          {empresa, classif, codigo == 0 ? 1 : codigo});
    // A null code means that no row matched. Callers decide whether that is an error.
    if (linha[1].IsNull())
        return nullptr;
    const QString descricao = linha[2].AsString(), completa = classif + " - " + descricao;
    if (linha[0].AsInteger() == 1)
        return TPlanoRepositorio::ItemSintetico(empresa, linha[1].AsInteger(), classif, completa, descricao, criar);
    return TPlanoRepositorio::ItemAnalitico(empresa, linha[1].AsInteger(), classif, completa, descricao, criar);
}

}

TPlanoItem::TPlanoItem(int64_t empresa, int64_t codigo, QString classificacao, QString descrisao, QString descrisaoConta,
                       TCriarPlanoItemFunction criar)
    : empresa(empresa), codigo(codigo), classificacao(std::move(classificacao)), descrisao(std::move(descrisao)),
      descrisaoConta(std::move(descrisaoConta)), criar(std::move(criar))
{}

// Values are added as they come, without rounding, and only these two totals are kept.
void TPlanoItemAnalitico::AdicionarValores(const TRecInfoValorPlano &valor)
{
    movimento += valor.Movimento;
    saldoAnterior += valor.SaldoAnterior;
}

// The member pointer lets one loop serve both totals. The call stays virtual, so a child group
// sums its own children in turn; nothing is cached, and an empty group gives 0.
double TPlanoItemSintetico::Somar(double (IPlanoItem::*valor)() const) const
{
    double soma = 0;
    for (const TPlanoItemPtr &item : itens)
        soma += (*item.*valor)();
    return soma;
}

// For the parts of "1.1.01", level 1 gives "1.1" and level 2 the whole text.
QString TPlanoItemSintetico::ClassifAtehNivel(const QStringList &niveis, int nivel)
{
    return nivel < 0 ? QString() : niveis.mid(0, nivel + 1).join('.');
}

// Turns a missing row into an exception, for the levels below the top that must exist.
TPlanoItemPtr TPlanoItemSintetico::Exigir(const QString &classif, int64_t conta) const
{
    TPlanoItemPtr item = criar(empresa, classif, conta);
    if (!item)
        throw Exception("Conta " + classif + " não encontrada no Plano!");
    return item;
}

// With "1.1.01" the root calls this with level 1 on item "1": level 1 is not the last, so group
// "1.1" is found or made and asked for level 2, where the account itself is looked up.
TPlanoItemPtr TPlanoItemSintetico::Encontrar(const TRecInfoValorPlano &valor, int nivel)
{
    const QStringList niveis = valor.ClassifConta.split('.');
    if (nivel >= niveis.size() - 1)
        return EncontrarConta(valor, nivel);
    // Only groups qualify, because an analytic item answers any further search with nothing.
    TPlanoItemPtr grupo = NoNivel(itens, valor.ClassifConta, nivel, [](IPlanoItem &item) { return item.TipoItem() == 1; });
    if (!grupo)
        grupo = itens.emplace_back(Exigir(ClassifAtehNivel(niveis, nivel), 0));
    return grupo->Encontrar(valor, nivel + 1);
}

// Accounts may share their classification with the group that holds them, as customers and suppliers do.
TPlanoItemPtr TPlanoItemSintetico::EncontrarConta(const TRecInfoValorPlano &valor, int nivel)
{
    // The classification alone can't identify an account here, so the code has to match too.
    const auto ehAConta = [&](IPlanoItem &item) { return item.Codigo() == valor.Codigo; };
    if (const TPlanoItemPtr conta = NoNivel(itens, valor.ClassifConta, nivel, ehAConta))
        return conta;
    TPlanoItemPtr grupo = NoNivel(itens, valor.ClassifConta, nivel, [](IPlanoItem &item) { return item.TipoItem() == 1; });
    if (grupo)
        if (const TPlanoItemPtr conta = NoNivel(grupo->GetItens(), valor.ClassifConta, nivel, ehAConta))
            return conta;
    // The account is fetched before any group is added, so a missing account raises while the list
    // is still unchanged.
    const TPlanoItemPtr conta = Exigir(valor.ClassifConta, valor.Codigo);
    // The group is optional, hence the direct call instead of Exigir. When the chart has none with
    // this classification, the account goes straight into this item's list; an account that is
    // itself synthetic gets no extra group either.
    if (!grupo && conta->TipoItem() == 0 && (grupo = criar(empresa, valor.ClassifConta, 0)))
        itens.push_back(grupo);
    return (grupo ? grupo->GetItens() : itens).emplace_back(conta);
}

// The top item is always requested with code 0, as a group. A classification without a dot ends
// here and returns that top item.
TPlanoItemPtr TPlano::Encontrar(const TRecInfoValorPlano &valor)
{
    TPlanoItemPtr item = NoNivel(contas, valor.ClassifConta, 0);
    if (!item) {
        item = criar(empresa, TPlanoServicos::ClassificacaoNoNivel(valor.ClassifConta, 0), 0);
        if (!item)
            return nullptr;
        contas.push_back(item);
    }
    return valor.ClassifConta.contains('.') ? item->Encontrar(valor, 1) : item;
}

// A record whose top level isn't in the chart is skipped silently, while an exception from a
// deeper level passes through to the caller.
void TPlano::AdicionarValores(const TRecInfoValorPlano &valor)
{
    if (const TPlanoItemPtr item = Encontrar(valor))
        item->AdicionarValores(valor);
}

std::shared_ptr<IPlano> TPlanoServicos::NovoPlanoConta(int64_t empresa)
{
    return TPlanoRepositorio::NovoPlano(empresa, CriarPlanoContaItem);
}

std::shared_ptr<IPlano> TPlanoServicos::NovoPlanoCentroCusto(int64_t empresa)
{
    return TPlanoRepositorio::NovoPlano(empresa, CriarPlanoCentroCustoItem);
}

std::shared_ptr<IPlano> TPlanoServicos::NovoPlanoLocalFisico(int64_t empresa)
{
    return TPlanoRepositorio::NovoPlano(empresa, CriarPlanoLocalFisicoItem);
}

// Passes itself on as the callback, so that items further down come from the same table.
TPlanoItemPtr TPlanoServicos::CriarPlanoContaItem(int64_t empresa, const QString &classif, int64_t conta)
{
    return CriarItem({"PLANOESPEC", "TIPOCONTA", "CONTACTB", "DESCRCONTA", "CLASSIFCONTA"}, empresa, classif, conta, CriarPlanoContaItem);
}

TPlanoItemPtr TPlanoServicos::CriarPlanoCentroCustoItem(int64_t empresa, const QString &classif, int64_t centro)
{
    return CriarItem({"CENTROCUSTO", "TIPOCENTROCUSTO", "CODIGOCENTROCUSTO", "DESCRCENTROCUSTO", "CLASSIFCENTROCUSTO"}, empresa, classif,
                     centro, CriarPlanoCentroCustoItem);
}

TPlanoItemPtr TPlanoServicos::CriarPlanoLocalFisicoItem(int64_t empresa, const QString &classif, int64_t local)
{
    return CriarItem({"LOCALFISICO", "TIPOLOCALFISICO", "CODIGOLOCALFISICO", "DESCRLOCALFISICO", "CLASSIFLOCALFISICO"}, empresa, classif,
                     local, CriarPlanoLocalFisicoItem);
}

// The check is needed because QString::section counts negative positions from the end: -1 would
// give "01" for "1.1.01" instead of nothing.
QString TPlanoServicos::ClassificacaoNoNivel(const QString &classificacao, int nivel)
{
    return nivel < 0 ? QString() : classificacao.section('.', nivel, nivel);
}

}
