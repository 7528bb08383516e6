/*
 * Computes commissions in both directions and opens the price fields by the kind of offer. The
 * handlers are attached once when the module is created, for rent and for sale alike. Leaving the
 * percentage or the amount recalculates the other one, while a changed price acts at once. Which
 * fields are open depends on the master's row, so the master has to call ConfigurarCampo again
 * when its NEGOCIACAO changes.
 */
#include "realtymenuDMIMOVELVALORES_U.h"
#include "nUtil.h"
#include "zIriSFuncoes_U.h"
#include "zIriUtils.h"

using namespace zIriTipos;

namespace realtymenuDMIMOVELVALORES_U {

double TnMobDMIMOVELVALORES::CalculaPorcentagem(double base, double porcentagem)
{
    // Rounds twice, the percentage to four decimals and the result to cents: 5 % of 10.10 is 0.505
    // and becomes 0.51.
    return RoundValor(base * RoundValor(porcentagem, 4) / 100, 2);
}
double TnMobDMIMOVELVALORES::CalculaValorPorcen(double valor, double base) { return RoundValor(Dividir(valor, base) * 100, 4); }

void TnMobDMIMOVELVALORES::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    LigarComissao("LOCACAO");
    LigarComissao("VENDA");
}

void TnMobDMIMOVELVALORES::LigarComissao(const QString &negocio)
{
    TField &preco = Campo("VLR" + negocio), &porcentagem = Campo("PERCOM" + negocio), &valor = Campo("VLRCOM" + negocio);
    // A price of zero or none leaves percentage and amount as they are, ready for the next price.
    const auto calcula = [this, &preco] { return nClientDataSet.Editando() && preco.AsFloat() > 0; };
    // Compares at four decimals, so 15000.01 of 300000 still agrees with 5 % and the typed cent
    // survives.
    const auto condizem = [&] { return CalculaValorPorcen(valor.AsFloat(), preco.AsFloat()) == porcentagem.AsFloat(); };
    const auto calcularValor = [&] { valor = CalculaPorcentagem(preco.AsFloat(), porcentagem.AsFloat()); };
    const auto calcularPorcentagem = [&] { porcentagem = CalculaValorPorcen(valor.AsFloat(), preco.AsFloat()); };
    // Whoever only passes through them changes nothing.
    porcentagem.Definicao.OnExit = [=](TField &) {
        if (calcula() && !condizem())
            calcularValor();
    };
    valor.Definicao.OnExit = [=](TField &) {
        if (calcula() && !condizem())
            calcularPorcentagem();
    };
    preco.OnChange = [=, &porcentagem](TField &) {
        if (!calcula())
            return;
        if (porcentagem.AsFloat() != 0) // else the amount was typed before the price
            calcularValor();
        // Also after the amount was calculated, because its rounding shifts the percentage: 0.51
        // of 10.10 is 5.0495 %.
        calcularPorcentagem();
    };
}

void TnMobDMIMOVELVALORES::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
    ConfigurarActionForm({nActFExcluir}, true);
    form.AlinharFrame("DTCOMPVALORCOND", "VLRCONDOMINIO");
}

void TnMobDMIMOVELVALORES::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    const TnDMClientDataSet *imovel = DmMaster();
    // A call for a single field changes nothing here, and a property that was written off keeps
    // what the base has set.
    if (campo || !imovel
        || zIriSFuncoes_U::EhImovelBaixado(imovel->Campo("CODIGOESCRIT").AsInteger(), imovel->Campo("CODIGOIMOVEL").AsInteger()))
        return;
    const int64_t negociacao = imovel->Campo("NEGOCIACAO").AsInteger();
    for (const char *nome : {"VLRLOCACAO", "PERCOMLOCACAO", "VLRCOMLOCACAO"})
        EdEnabledField(nome, negociacao != tnVenda);
    for (const char *nome : {"VLRAQUISICAO", "VLRVENDA", "ACEITAFGTS", "TEMPOFINAN", "VLRDIREITO", "PERCOMVENDA", "VLRCOMVENDA",
                             "VLRPRESTACAO", "VLRSALDODEVEDOR", "AGENTEFINANCEIRO"})
        EdEnabledField(nome, negociacao != tnLocacao);
}

N_CLASSE(TnMobDMIMOVELVALORES);

}
