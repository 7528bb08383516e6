/*
 * Sorts a period's revenue into four kinds and works out, for each credit CST from 50 to 56 and 60
 * to 66, which amounts and percentages of it apply. The calculation reads revenue rows into total
 * and LstReceitaModelo, may let a person correct total, then spreads it over LstCreditoCst and
 * derives the percentages last. Loading fills LstCreditoCst from stored rows instead.
 * GetValorCreditoCst answers from that map, so one of the two must have run before.
 */
#include "nFisProporcaoCredito_U.h"
#include "nDMConexao.h"
#include "nFisProporcaoCreditoRepositorio_U.h"
#include "nFrmDlgScrollBox.h"
#include "nPatVarianteCliente.h"
#include "nUtil.h"
#include <QScopeGuard>

using namespace nFisProporcaoCreditoModelo_U;
using namespace nFisProporcaoCreditoRepositorio_U;

namespace nFisProporcaoCredito_U {
namespace {

using TnReceita = TnFisPropCreditoReceitaModelo;
using TnEspecie = double TnReceita::*;
// Pointers to members let one classification pick the field both in total and in a model's entry;
// a null pointer means that the revenue is left out.
constexpr TnEspecie NaoCumulativo = &TnReceita::NaoCumulativo, Cumulativo = &TnReceita::Cumulativo,
                    NaoTributadas = &TnReceita::NaoTributadas, Exportacao = &TnReceita::Exportacao;

/// The kinds of revenue behind CST 50 to 56, and 60 to 66.
const std::vector<TnEspecie> EspeciesDoCst[] = {
    {NaoCumulativo, Cumulativo},
    {NaoTributadas},
    {Exportacao},
    {NaoCumulativo, Cumulativo, NaoTributadas},
    {NaoCumulativo, Cumulativo, Exportacao},
    {NaoTributadas, Exportacao},
    {NaoCumulativo, Cumulativo, NaoTributadas, Exportacao},
};

/// Nothing for revenue that counts nowhere.
TnEspecie Classificar(int64_t cst, const QString &debito)
{
    if (cst >= 1 && cst <= 4 && DebitosNaoCumulativos.contains(debito))
        return NaoCumulativo;
    if (cst >= 1 && cst <= 4 && DebitosCumulativos.contains(debito))
        return Cumulativo;
    // These codes must be tested before the groups: 4.3.15 is in GruposNaoTributados too, so CST 8
    // would otherwise count as NaoTributadas. With another CST they count nowhere.
    if (InStrArray(debito, {"4.3.15.401", "4.3.15.402", "4.3.15.403"}))
        return cst == 8 ? Exportacao : nullptr;
    return InIntArray(cst, {4, 6, 7, 8, 9}) && GruposNaoTributados.contains(debito.left(6)) ? NaoTributadas : nullptr;
}

void CalcularPercentuais(TnFisPropCreditoCst &cst)
{
    const double total = cst.NaoCumulativo + cst.Cumulativo + cst.NaoTributadas + cst.Exportacao;
    // Each share is taken of the CST's own kinds: 600 NaoCumulativo and 400 NaoTributadas in CST
    // 53 give 60 and 40.
    const auto parte = [=](double valor) { return RoundValor(100 * Dividir(valor, total), 13); };
    cst.PercNaoCumulativo = parte(cst.NaoCumulativo);
    cst.PercCumulativo = parte(cst.Cumulativo);
    cst.PercNaoTributadas = parte(cst.NaoTributadas);
    cst.PercExportacao = parte(cst.Exportacao);
}

}

void TnFisProporcaoCreditos::ExecutarProporcaoCreditos()
{
    GerarTotalReceitasModelo();
    if (TemManutencaoReceita())
        EfetuarManutencaoReceitas();
    GerarTotalCreditosCst();
    for (auto &[codigo, cst] : LstCreditoCst)
        CalcularPercentuais(cst);
}

void TnFisProporcaoCreditos::GerarTotalReceitasModelo()
{
    TnFisPropCreditoRepositorio::CarregarReceitaModelo(FCdsReceitaModelo, ProporcaoCreditoParans, nUtilOpcaoEFD_U::reeTodasReceitas);
    const auto &linha = FCdsReceitaModelo->PegarMapper<TnFisMapReceitaModelo>();
    // Both are emptied first, or a second calculation would add to the first.
    total = {};
    LstReceitaModelo.clear();
    for (FCdsReceitaModelo->First(); !FCdsReceitaModelo->Eof(); FCdsReceitaModelo->Next()) {
        TnReceita &modelo = LstReceitaModelo[linha.CDMODELO.AsString()];
        if (const TnEspecie especie = Classificar(linha.CDSITUATRIBUT.AsInteger(), linha.TIPODEBITO.AsString())) {
            total.*especie += linha.RECEITAPISCOFINS.AsFloat();
            modelo.*especie += linha.RECEITAPISCOFINS.AsFloat();
        }
    }
}

bool TnFisProporcaoCreditos::TemManutencaoReceita() const
{
    return ProporcaoCreditoParans.EfetuarManuRec && (nPatSfuncoes_U::EhCalvessa() || EhUsoInterno());
}

void TnFisProporcaoCreditos::EfetuarManutencaoReceitas()
{
    static constexpr struct {
        const char *Nome, *Caption, *Hint;
        TnEspecie Especie;
    } valores[] = {
        {"pRecNaoCumulativa", "Receita Não Cumulativa:", "Informe o valor da receita não cumulativa", NaoCumulativo},
        {"pRecCumulativa", "Receita Cumulativa:", "Informe o valor da receita cumulativa", Cumulativo},
        {"pRecNaoTributada", "Receitas Isentas ou Não Tributadas:", "Informe o valor das receitas isentas e/ou não tributadas",
         NaoTributadas},
        {"pRecExportacao", "Receita Exportação:", "Informe o valor da receita de exportação", Exportacao},
    };
    // No transaction stays open while the person thinks; the caller's goes on afterwards.
    const auto reabrir = qScopeGuard([antes = nDMConexao.Nivel()] {
        // Runs on every way out, an exception included, and opens levels until the count from
        // before the commit is back.
        while (nDMConexao.Nivel() < antes)
            nDMConexao.StartTransaction();
    });
    nDMConexao.CommitAll();
    TnFrmDlgScrollBox dialogo("Proporção Créditos");
    for (const auto &valor : valores)
        dialogo.AddParam(valor.Nome, {{"Dicionario", "DICVALOR"}, {"DisplayLabel", valor.Caption}, {"Hint", valor.Hint}}) =
            total.*valor.Especie;
    // Cancelling keeps the calculated totals. The entries by model are not changed here in either
    // case.
    if (dialogo.ShowModal())
        for (const auto &valor : valores)
            total.*valor.Especie = dialogo.Param(valor.Nome).AsFloat();
}

double TnFisProporcaoCreditos::CumulativoDoCst50() const
{
    // The typed figure exists only in total, so the split by model can't be used once the review
    // applies.
    if (TemManutencaoReceita())
        return total.Cumulativo;
    double soma = 0;
    // With 100 in model 55, 50 in 98 and 20 in 97, option 1 gives 150 and any other option 50.
    for (const auto &[modelo, receita] : LstReceitaModelo)
        if (ProporcaoCreditoParans.ProporcaoRecCum == 1 ? modelo != "97" : modelo == "98")
            soma += receita.Cumulativo;
    return soma;
}

void TnFisProporcaoCreditos::GerarTotalCreditosCst()
{
    for (const int64_t primeiro : {50, 60}) {
        // The index is the distance from the first CST: entry 3 serves 53 and 63.
        for (int i = 0; i < std::ssize(EspeciesDoCst); ++i)
            for (const TnEspecie especie : EspeciesDoCst[i])
                LstCreditoCst[primeiro + i].*especie = total.*especie;
        // Has to follow the loop, which has just set the full cumulative total; the other CSTs
        // with cumulative revenue keep that total.
        LstCreditoCst[primeiro].Cumulativo = CumulativoDoCst50();
    }
}

void TnFisProporcaoCreditos::CarregarProporcaoCreditos()
{
    TnFisPropCreditoRepositorio::CarregarProporcaoCredito(FCdsProporcaoCredito, ProporcaoCreditoParans);
    const auto &linha = FCdsProporcaoCredito->PegarMapper<TnFisMapProporcaoCredito>();
    LstCreditoCst.clear();
    for (FCdsProporcaoCredito->First(); !FCdsProporcaoCredito->Eof(); FCdsProporcaoCredito->Next()) {
        TnFisPropCreditoCst &cst = LstCreditoCst[linha.CDSITUATRIBUT.AsInteger()];
        cst = {{linha.NAOCUMULATIVO.AsFloat(), linha.CUMULATIVO.AsFloat(), linha.NAOTRIBUTADAS.AsFloat(), linha.EXPORTACAO.AsFloat()},
               linha.PERCNAOCUMULATIVO.AsVariant(),
               linha.PERCCUMULATIVO.AsVariant(),
               linha.PERCNAOTRIBUTADAS.AsVariant(),
               linha.PERCEXPORTACAO.AsVariant()};
        // Two rows of 60 and 40 percent add up to 200, so the shares are taken anew from the
        // summed amounts. A single row keeps its stored percentages.
        const double soma =
            cst.PercNaoCumulativo.AsFloat() + cst.PercCumulativo.AsFloat() + cst.PercNaoTributadas.AsFloat() + cst.PercExportacao.AsFloat();
        if (linha.LINHAS.AsInteger() > 1 && RoundValor(soma) > 100) // shares of several months or establishments can't be added
            CalcularPercentuais(cst);
    }
}

Variant TnFisProporcaoCreditos::GetValorCreditoCst(int64_t cst, TnFisPropCredCstCampos campo) const
{
    return LstCreditoCst.contains(cst) ? Variant(LstCreditoCst.at(cst).GetValorCampo(campo)) : Variant(0);
}

}
