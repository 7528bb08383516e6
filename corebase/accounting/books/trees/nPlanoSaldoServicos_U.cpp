// The items of a balance tree, made from the company's chart and cost centres.
#include "nPlanoSaldo_U.h"
#include "nUtilCentroCusto_U.h"
#include "nUtilCtb_U.h"

using namespace nUtilCentroCusto_U;
using namespace nUtilCtb_U;

namespace nPlanoSaldo_U {

namespace {

using Servicos = TnPlanoSaldoServicos;

// The lookup has to come first: it moves the shared account cache to the requested account, and
// everything below is read from that cache. Code, classification and nature therefore come from
// the chart, not from the arguments.
std::unique_ptr<TnPlanoSaldoItem> CriarConta(int empresa, const QString &classificacao, int64_t codigo, bool comCentros)
{
    if (!Servicos::EncontrarContaCtb(empresa, classificacao, codigo))
        return nullptr;
    TnUtilCtb &plano = ControleCTB();
    const TnDadosConta conta = plano;
    // Cost centres hang only below analytic accounts. Such an account gets the cost centre
    // callback for its children and no registration callback; the null pointer becomes an empty
    // std::function, which CriarFilho tests before it registers a child.
    const bool sintetica = conta.TipoConta == tpcSintetica, centros = comCentros && !sintetica;
    const auto criar = [&](auto fabrica) {
        return fabrica(empresa, plano.Conta(), conta.ClassifConta, conta.ClassifConta + " - " + conta.DescrConta, conta.DescrConta,
                       plano.Natureza(), centros ? Servicos::CriarCentroCustoItem : Servicos::CriarPlanoSaldoItem,
                       centros ? nullptr : Servicos::AddListaPesquisaPorCodigo);
    };
    // The factories are templates and can't be passed as arguments themselves, so generic lambdas
    // wrap them.
    auto item = sintetica ? criar([](auto... dados) { return TnPlanoSaldoRepositorio::ItemSintetico(dados...); })
                          : criar([](auto... dados) { return TnPlanoSaldoRepositorio::ItemAnalitico(dados...); });
    item->EmitirBalanco = conta.FEmitirBalanco;
    return item;
}

}

// Code 0 searches by classification. With any other code the classification is ignored and the
// code alone decides.
bool Servicos::EncontrarContaCtb(int empresa, const QString &classificacao, int64_t conta)
{
    TnUtilCtb &plano = ControleCTB();
    plano.SetCodigoEmpresa(empresa);
    if (conta == 0) {
        plano.ClassifConta = classificacao;
        return plano.ClassifValida();
    }
    plano.SetConta(conta);
    return plano.ContaValida();
}

// For code 0 the type is set to synthetic along with the classification, so that the group is what
// gets checked.
bool Servicos::EncontrarCentroCusto(int empresa, const QString &classificacao, int64_t centro)
{
    TnUtilCentroCusto &centros = ControleCentroCusto();
    centros.CodigoEmpresa = empresa;
    if (centro == 0) {
        centros.TipoCentroCusto = tpCentroSintetica;
        centros.ClassifCentroCusto = classificacao;
        return centros.ClassificacaoValilda();
    }
    centros.CentroCusto = centro;
    return centros.CentroCustoValido();
}

// The nature argument is unused, since an account takes its nature from the chart.
std::unique_ptr<TnPlanoSaldoItem> Servicos::CriarPlanoSaldoItem(int empresa, const QString &classificacao, int64_t conta, int)
{
    return CriarConta(empresa, classificacao, conta, false);
}

std::unique_ptr<TnPlanoSaldoItem> Servicos::CriarPlanoSaldoItemComCentroCusto(int empresa, const QString &classificacao, int64_t conta, int)
{
    return CriarConta(empresa, classificacao, conta, true);
}

// A cost centre takes the nature its caller passes, normally that of the account's record. With 0
// its debits and credits still add up, but its signed balances read 0. The item is made as
// analytic in every case, even when code 0 found a group.
std::unique_ptr<TnPlanoSaldoItem> Servicos::CriarCentroCustoItem(int empresa, const QString &classificacao, int64_t codigo, int natureza)
{
    if (!EncontrarCentroCusto(empresa, classificacao, codigo))
        return nullptr;
    const TnUtilCentroCusto &centro = ControleCentroCusto();
    return TnPlanoSaldoRepositorio::ItemAnalitico(empresa, centro.CentroCusto, centro.ClassifCentroCusto,
                                                  centro.ClassifCentroCusto + " - " + centro.DescrCentroCusto, centro.DescrCentroCusto,
                                                  natureza, CriarCentroCustoItem, AddListaPesquisaPorCodigo);
}

}
