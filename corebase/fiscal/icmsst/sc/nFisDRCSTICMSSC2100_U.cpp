/*
 * Adds the amounts of the products into one running total, then writes it as the single 2100 row
 * and starts anew. Balances are worked out only at that point, from the sums, so one product's
 * restitution can offset another's complement.
 */
#include "nFisDRCSTICMSSC2100_U.h"
#include "nFisColunasDeTrabalho_U.h"
#include "nUtilitarios.h"

namespace nFisDRCSTICMSSC2100_U {

void TnDRCSTICMSSC2100::AdicionarRegistroNalista2100(TRecord2100 produto)
{
    // Before 2019 the complement is dropped here, so it enters neither the sums nor the balances.
    if (!TemValordoICMSSTComplementar())
        produto.S_VL_ICMS_ST_COMPL = 0;
    // The first product is taken whole and supplies REG; later ones add only the four amounts
    // below.
    if (!totais) {
        totais = produto;
        return;
    }
    for (const auto soma :
         {&TRecord2100::S_VL_ICMS_ST_REST, &TRecord2100::S_VL_ICMS_ST_COMPL, &TRecord2100::SD_ICMS_ST_RESS, &TRecord2100::SD_ICMS_OP})
        (*totais).*soma += produto.*soma;
}

void TnDRCSTICMSSC2100::CarregarRegistros2100DaListaParaCDS(TnClientDataSet &dados)
{
    if (!totais)
        return;
    dados.SetIndexFieldNames("REG");
    TnEdicao edicao(dados, nFisColunasDeTrabalho_U::LinhaDaChave(dados, {"2100"}));
    dados["REG"] = totais->REG;
    dados["S_VL_ICMS_ST_REST"] = totais->S_VL_ICMS_ST_REST;
    dados["S_VL_ICMS_ST_COMPL"] = totais->S_VL_ICMS_ST_COMPL;
    dados["SD_ICMS_ST_RESS"] = totais->SD_ICMS_ST_RESS;
    dados["SD_ICMS_ST_COMPL"] = CalculaSaldoSTComplementar(dados["S_VL_ICMS_ST_COMPL"].AsFloat(), dados["S_VL_ICMS_ST_REST"].AsFloat());
    dados["SD_ICMS_OP"] = totais->SD_ICMS_OP;
    SetarCamposCalculados(dados);
    edicao.Post();
    // Comes after Post, so an exception while writing leaves the totals in place.
    totais.reset();
}

void TnDRCSTICMSSC2100::SetarCamposCalculados(TnClientDataSet &dados)
{
    // Needs the sums and SD_ICMS_ST_COMPL already in the row. With restitution 30, complement 100
    // and SD_ICMS_ST_RESS 20, the balances are 0 and 70, the credit is 0 and the amount due 50.
    dados["SD_ICMS_ST_REST"] = CalculaSaldoSTRestituir(dados["S_VL_ICMS_ST_REST"].AsFloat(), dados["S_VL_ICMS_ST_COMPL"].AsFloat());
    const double restituir = dados["SD_ICMS_ST_REST"].AsFloat(), ressarcir = dados["SD_ICMS_ST_RESS"].AsFloat(),
                 complementar = dados["SD_ICMS_ST_COMPL"].AsFloat();
    dados["V_APUR_CRED_ICMS"] = ValorApuradoICMSSTCredito(restituir, ressarcir, complementar);
    dados["V_APUR_ICMS_COMP"] = ValorApuradoICMSSTComplementar(complementar, restituir, ressarcir);
}

static TnUtilitario<TnDRCSTICMSSC2100> controle;
TnDRCSTICMSSC2100 &ControleDRCSTICMSSC2100() { return CriarUtilitarios(controle); }
void ControleDRCSTICMSSC2100Destroy() { DesRegistrarUtilitarios(controle); }

}
