/*
 * Builds trees of accounts or cost centres on demand: adding a value finds its item from the top
 * down, and items that are still lacking are made from the row of the loaded chart. Both charts
 * share this code and differ only in the dataset and the ending of the column names.
 */
#include "nPlanoContas.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"
#include "nPlanoSaldo.h"

using namespace Plano;
using namespace nPlanoSaldo;

namespace nPlanoContas {

// Shared by all trees and replaced by each run of the trial balance.
std::unique_ptr<TnClientDataSet> FCdsPlanoContas, FCdsPlanoContasFilt, FCdsPlanoCentroCusto;

namespace {

constexpr int Sintetico = 1;

/// The columns of both charts end in the name of the chart.
TPlanoItemPtr CriarItem(TnClientDataSet *plano, const QString &nome, int64_t empresa, const QString &classif, int64_t codigo,
                        const TCriarPlanoItemFunction &criar)
{
    // No chart, an empty one or a row that isn't found gives null.
    if (!plano || plano->IsEmpty())
        return nullptr;
    // A code above 0 finds its row directly. Without one a group is sought, and the type keeps a
    // posting account of the same classification from being taken for it. Locate moves the cursor
    // of the shared chart, and the fields below are read from there.
    if (!(codigo > 0 ? plano->Locate("CODIGO" + nome, codigo)
                     : plano->Locate("CLASSIF" + nome + ";TIPO" + nome, VariantList{classif, Sintetico})))
        return nullptr;
    const TnClientDataSet &p = *plano;
    const QString classificacao = p["CLASSIF" + nome].AsString(), descricao = p["DESCR" + nome].AsString();
    const QString completa = classificacao + u' ' + descricao;
    if (p["TIPO" + nome].AsInteger() == Sintetico)
        return std::make_shared<TnPlanoItemSinteticoSaldo>(empresa, p["CODIGO" + nome].AsInteger(), classificacao, completa, descricao,
                                                           criar);
    return std::make_shared<TnPlanoItemAnaliticoSaldo>(empresa, p["CODIGO" + nome].AsInteger(), classificacao, completa, descricao, criar);
}

/// Loses no amount: its top is a group like any other, which may hold posting items, and where a missing level raises.
class TnPlanoSaldo : public IPlano {
public:
    TnPlanoSaldo(int64_t empresa, TCriarPlanoItemFunction criar) : topo(empresa, 0, {}, {}, {}, std::move(criar)) {}

    TPlanoItens &GetItens() override { return topo.GetItens(); }
    TPlanoItemPtr Encontrar(const TRecInfoValorPlano &valor) override { return topo.Encontrar(valor, 0); }
    void AdicionarValores(const TRecInfoValorPlano &valor) override { Encontrar(valor)->AdicionarValores(valor); }

private:
    TPlanoItemSintetico topo;
};

}

std::shared_ptr<IPlano> TnPlanoContas::NovoPlanoConta(int64_t empresa) { return std::make_shared<TnPlanoSaldo>(empresa, CriarConta); }

TPlanoItemPtr TnPlanoContas::CriarConta(int64_t empresa, const QString &classif, int64_t codigo)
{
    // Passes itself on, so that the new item can make its own children from the same chart.
    return CriarItem(FCdsPlanoContas.get(), "CONTA", empresa, classif, codigo, CriarConta);
}

std::shared_ptr<IPlano> TnCentroCustos::NovoPlanoCusto(int64_t empresa)
{
    return std::make_shared<TnPlanoSaldo>(empresa, CriarCentroCusto);
}

TPlanoItemPtr TnCentroCustos::CriarCentroCusto(int64_t empresa, const QString &classif, int64_t codigo)
{
    return CriarItem(FCdsPlanoCentroCusto.get(), "CENTROCUSTO", empresa, classif, codigo, CriarCentroCusto);
}

}
