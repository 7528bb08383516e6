/*
 * Merges partial amounts by product code and turns them into the 2110 rows of the DRCST. The load
 * walks the map of products, opens a row for each one, fills it step by step and passes the row's
 * results to the 2100 controller, then empties the map. Later steps read columns that earlier ones
 * wrote, so their order matters. Product data comes from a shared cache that lookups reposition,
 * and a product whose ICMS rate is 0 leaves a message for the caller to fetch.
 */
#include "nFisDRCSTICMSSC2110_U.h"
#include "nFisColunasDeTrabalho_U.h"
#include "nFisDRCSTICMSSC2100_U.h"
#include "nUtil.h"
#include "nUtilProduto_U.h"
#include "nUtilitarios.h"

namespace nFisDRCSTICMSSC2110_U {

TRecord2110 nARecord2110;

void InicializaNRecord2110()
{
    const TRecord2110 &antes = nARecord2110;
    // The right side is built completely before it is assigned, so antes still gives the old
    // values while they are read. Fields not named here return to their defaults: "2110" for REG
    // and 0 for the amounts.
    nARecord2110 = {
        .COD_ITEM = antes.COD_ITEM,
        .CODIGOPRODUTO = antes.CODIGOPRODUTO,
        .CHAVE = antes.CHAVE,
        .COD_REF_ITEM = antes.COD_REF_ITEM,
        .VL_BCST_INT_2120 = antes.VL_BCST_INT_2120,
        .S_QTDE_C_2120 = antes.S_QTDE_C_2120,
        .ValorVendidoConsFinalSaida_2113 = antes.ValorVendidoConsFinalSaida_2113,
        .ValorVendidoConsFinalDevolucao_2113 = antes.ValorVendidoConsFinalDevolucao_2113,
        .QTDE_CONVERTIDA_2113 = antes.QTDE_CONVERTIDA_2113,
    };
}

void TnDRCSTICMSSC2110::AdicionarRegistroNalista2110(const TRecord2110 &parcial)
{
    using R = TRecord2110;
    // The first partial of a product is stored whole. Later ones only replace CHAVE and add to the
    // amounts listed below, so S_QTDE_C_2120 of 30 and then 50 ends as 80, while COD_ITEM stays as
    // first given. A new amount must join that list, or later partials won't count for it.
    const auto [lugar, novo] = produtos.try_emplace(parcial.CODIGOPRODUTO, parcial);
    if (novo)
        return;
    lugar->second.CHAVE = parcial.CHAVE;
    for (const auto soma :
         {&R::VL_T_CREDITO_MVA_SN, &R::VLM_UNIT_BCST_2120, &R::VLM_UNIT_ICMS_2120, &R::VLM_UNIT_ICMS_ST_2120, &R::VL_BCST_INT_2120,
          &R::S_QTDE_C_2120, &R::ValorVendidoConsFinalSaida_2113, &R::QtdeVendidaConsFinalSaida_2113, &R::QtdeVendidaOutroEstadoSaida_2113,
          &R::QtdeVendidaSimplesNacionalSaida_2113, &R::ValorVendidoConsFinalDevolucao_2113, &R::QtdeVendidaConsFinalDevolucao_2113,
          &R::QtdeVendidaOutroEstadoDevolucao_2113, &R::QtdeVendidaSimplesNacionalDevolucao_2113, &R::QTDE_CONVERTIDA_2112,
          &R::QTDE_CONVERTIDA_2113, &R::VALOR_TOTAL_CONVERTIDO_2112})
        lugar->second.*soma += parcial.*soma;
}

void TnDRCSTICMSSC2110::CarregarRegistros2110DaListaParaCDS(TnClientDataSet &dados)
{
    if (produtos.empty())
        return;
    // Puts the rows in product order, so First() below lands on the lowest code.
    dados.SetIndexFieldNames("CODIGOPRODUTO");
    for (const auto &[codigo, produto] : produtos) {
        TnEdicao edicao(dados, nFisColunasDeTrabalho_U::LinhaDaChave(dados, {codigo}));
        // Cut to the column widths: a reference of 60 characters, the " - " and 80 of description
        // make 143, three more than REFERENCIA holds.
        const QString referencia = BuscarReferenciaProduto(codigo), descricao = BuscarDescricaoProduto(codigo).left(80);
        dados["SELECIONADO"] = 0;
        dados["REG"] = "2110";
        dados["COD_ITEM"] = referencia;
        dados["DESCRICAO"] = descricao;
        dados["REFERENCIA"] = QString(referencia + " - " + descricao).left(140);
        dados["CODIGOPRODUTO"] = codigo;
        dados["CHAVE"] = produto.CHAVE;
        Calcular(dados, produto);
        edicao.Post();
        AdicionarValorNoCDS2100(dados);
    }
    dados.First();
    TnEdicao primeira(dados);
    dados["SELECIONADO"] = 1;
    CodigoProdutoFiltro = dados["CODIGOPRODUTO"].AsInteger();
    primeira.Post();
    // Otherwise the next load would feed the same amounts to 2100 again. The messages about
    // missing rates stay.
    produtos.clear();
}

void TnDRCSTICMSSC2110::Calcular(TnClientDataSet &dados, const TRecord2110 &r)
{
    const auto valor = [&](const char *coluna) { return dados[coluna].AsFloat(); };
    dados["QTDE_T_V_CF"] =
        QtdeTotalConvertidaConsFinal(r.QTDE_CONVERTIDA_2112, r.QtdeVendidaConsFinalSaida_2113, r.QtdeVendidaConsFinalDevolucao_2113);
    dados["VL_T_V_CF"] =
        ValorTotalConsFinal(r.VALOR_TOTAL_CONVERTIDO_2112, r.ValorVendidoConsFinalSaida_2113, r.ValorVendidoConsFinalDevolucao_2113);
    dados["VL_T_BCST_V_CF"] = valor("QTDE_T_V_CF") * r.VLM_UNIT_BCST_2120;
    dados["ALIQ_EF"] = BuscarAliquotaProduto(r.CODIGOPRODUTO);
    dados["QTDE_T_IND_S_OE"] = QtdeTotalSaidasOutrosEstados(r.QtdeVendidaOutroEstadoSaida_2113, r.QtdeVendidaOutroEstadoDevolucao_2113);

    // Where more left than came in with ST, only the share that did gives anything back.
    const double saiu = RoundValor(valor("QTDE_T_V_CF") + valor("QTDE_T_IND_S_OE"), 5);
    // With 80 in S_QTDE_C_2120 and exits of 60 to consumers and 40 to other states, saiu is 100
    // and parte 0.8; at 2 of ICMS a unit, VL_ICMS_IND_S_OE is 40 * 2 * 0.8 = 64. The rounding
    // keeps floating-point residue from making equal quantities look like an excess.
    const bool excede = saiu > RoundValor(r.S_QTDE_C_2120, 9);
    const double parte = excede ? Dividir(r.S_QTDE_C_2120, saiu) : 1;
    dados["VL_ICMS_IND_S_OE"] = valor("QTDE_T_IND_S_OE") * r.VLM_UNIT_ICMS_2120 * parte;
    dados["VL_ICMS_ST_IND_S_OE"] = valor("QTDE_T_IND_S_OE") * r.VLM_UNIT_ICMS_ST_2120 * parte;
    dados["QTDE_T_IND_S_SN"] =
        QtdeTotalSaidasSimplesNacional(r.QtdeVendidaSimplesNacionalSaida_2113, r.QtdeVendidaSimplesNacionalDevolucao_2113);
    dados["VL_T_CREDITO_MVA_SN"] = r.VL_T_CREDITO_MVA_SN;
    if (r.VL_BCST_INT_2120 > 0)
        SetarCamposCalculados(dados);
    else
        SetarCamposCalculadosCom2120Zerado(dados);
    // Replaces the full refund stored just before: a difference of 100 at 17 % gives 17, and 13.60
    // with a parte of 0.8. The complement isn't reduced.
    if (excede)
        dados["VL_ICMS_ST_REST"] = valor("ALIQ_EF") / 100 * valor("VL_DIF_MAIOR_BCST") * parte;
}

void TnDRCSTICMSSC2110::SetarCamposCalculados(TnClientDataSet &dados)
{
    SetarCamposCalculadosCom2120Zerado(dados);
    const double base = dados["VL_T_BCST_V_CF"].AsFloat(), venda = dados["VL_T_V_CF"].AsFloat(), aliquota = dados["ALIQ_EF"].AsFloat();
    TField &maior = dados["VL_DIF_MAIOR_BCST"], &menor = dados["VL_DIF_MENOR_BCST"];
    // The first difference is taken with no opposite, and its stored value then decides whether
    // the second may be positive. A base of 1000 against sales of 900 gives 100 and 0, so 17 to
    // refund at 17 %; sales of 1200 give 0 and 200, so a complement of 34.
    maior = ValorDifMaiorBCST(0, base, venda);
    menor = ValorDifMenorBCST(maior.AsFloat(), base, venda);
    dados["VL_ICMS_ST_REST"] = ValorICMSSTRestituir(menor.AsFloat(), maior.AsFloat(), aliquota);
    dados["VL_ICMS_ST_COMPL"] = ValorICMSSTComplementar(maior.AsFloat(), menor.AsFloat(), aliquota);
}

void TnDRCSTICMSSC2110::SetarCamposCalculadosCom2120Zerado(TnClientDataSet &dados)
{
    const double quantidade = dados["QTDE_T_V_CF"].AsFloat();
    // ValorMedioUnitarioConsFinal returns the whole total for a quantity of 0, so that case is
    // caught here.
    dados["VLM_UNIT_V_CF"] = quantidade == 0 ? 0 : ValorMedioUnitarioConsFinal(dados["VL_T_V_CF"].AsFloat(), quantidade);
    for (const char *coluna : {"VL_DIF_MAIOR_BCST", "VL_DIF_MENOR_BCST", "VL_ICMS_ST_REST", "VL_ICMS_ST_COMPL"})
        dados[coluna] = 0;
}

void TnDRCSTICMSSC2110::AdicionarValorNoCDS2100(TnClientDataSet &dados)
{
    nFisDRCSTICMSSC2100_U::ControleDRCSTICMSSC2100().AdicionarRegistroNalista2100({
        .S_VL_ICMS_ST_REST = dados["VL_ICMS_ST_REST"].AsFloat(),
        .S_VL_ICMS_ST_COMPL = dados["VL_ICMS_ST_COMPL"].AsFloat(),
        .SD_ICMS_ST_RESS = dados["VL_T_CREDITO_MVA_SN"].AsFloat() + dados["VL_ICMS_ST_IND_S_OE"].AsFloat(),
        .SD_ICMS_OP = dados["VL_ICMS_IND_S_OE"].AsFloat(),
        .CODIGOPRODUTO = dados["CODIGOPRODUTO"].AsInteger(),
    });
}

/// The cache standing on the product, if there is one.
static const nUtilProduto_U::TnUtilProduto *Achar(const nFisDRCSTICMSSCParams_U::TRecordParamsDRCSTICMSSC &onde, int64_t codigo)
{
    // The lookups share this one cache, so the next may move it: take what is needed from the
    // pointer before calling again.
    auto &cadastro = nUtilProduto_U::ControleProduto();
    cadastro.SetCodigoEmpresa(onde.CodigoEmpresa);
    cadastro.CodigoEstab = onde.CodigoEstab;
    return cadastro.EncontrarProduto(codigo) ? &cadastro : nullptr;
}

double TnDRCSTICMSSC2110::BuscarAliquotaProduto(int64_t codigo)
{
    const auto *produto = Achar(parametros, codigo);
    // An unknown product also yields 0, but without a message.
    if (!produto)
        return 0;
    const double aliquota = produto->GetAliqICMS();
    if (aliquota == 0)
        semAliquota << QString::number(codigo) + "-" + produto->GetDescrProduto()
                + " , não possui Alíquota ICMS. Informe para o cálculo da DRCST.";
    return aliquota;
}

QString TnDRCSTICMSSC2110::BuscarDescricaoProduto(int64_t codigo) const
{
    const auto *produto = Achar(parametros, codigo);
    return produto ? produto->GetDescrProduto() : QString();
}

QString TnDRCSTICMSSC2110::BuscarReferenciaProduto(int64_t codigo) const
{
    const auto *produto = Achar(parametros, codigo);
    return produto ? produto->GetReferenProduto() : QString();
}

static TnUtilitario<TnDRCSTICMSSC2110> controle;
TnDRCSTICMSSC2110 &ControleDRCSTICMSSC2110() { return CriarUtilitarios(controle); }
void ControleDRCSTICMSSC2110Destroy() { DesRegistrarUtilitarios(controle); }

}
