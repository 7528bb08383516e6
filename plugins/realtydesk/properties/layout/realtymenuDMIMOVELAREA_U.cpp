/*
 * Shows a property's areas with the coefficient of its unit in a development, and on validation
 * compares them with what is stored for both.
 */
#include "realtymenuDMIMOVELAREA_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

namespace realtymenuDMIMOVELAREA_U {

void TnMobDMIMOVELAREA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
    ConfigurarActionForm({nActFExcluir}, true);
    form.AlinharFrame("TOTALMQUADRADO", "TOTALMCONSTRUIDO");
    form.AlinharFrame("TOTALMUTIL", "TOTALMQUADRADO");
}

void TnMobDMIMOVELAREA::nClientDataSetCalcFields()
{
    TnDMClientDataSet::nClientDataSetCalcFields();
    Campo("COEFICIENTEMQUADRADO") =
        PegarValorCampo("EMPREENDIMENTOESTRUTURA", "COEFICIENTEMQUADRADO", "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL", Chave());
}

void TnMobDMIMOVELAREA::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    // Column 0 is null if the property isn't part of a structure. Columns 1 and 2 are its stored
    // areas, 3 and 4 those of the structure; the left join keeps the unit when it has no areas
    // yet.
    const Variant gravadas = PegarValorCampo(
        "EMPREENDIMENTOESTRUTURA EE left join IMOVELAREA IA on IA.CODIGOESCRIT = EE.CODIGOESCRIT and IA.CODIGOIMOVEL = EE.CODIGOIMOVEL",
        "EE.CODIGOIMOVEL, IA.TOTALMQUADRADO, IA.TOTALMUTIL, EE.TOTALMQUADRADO, EE.TOTALMQUADRADOUTIL",
        "EE.CODIGOESCRIT = :ESCRIT and EE.CODIGOIMOVEL = :IMOVEL", Chave());
    // Compares total and useful area with two neighbouring columns, to 6 decimals.
    const auto iguais = [&](int primeira) {
        return RoundValor(gravadas[primeira].AsFloat() - Campo("TOTALMQUADRADO").AsFloat(), 6) == 0
            && RoundValor(gravadas[primeira + 1].AsFloat() - Campo("TOTALMUTIL").AsFloat(), 6) == 0;
    };
    // With 50/40 stored and 60/45 in the structure, 50/40 and 60/45 pass and 55/40 throws. If the
    // structure's total is 0, only the stored pair passes.
    if (!gravadas[0].IsNull() && !iguais(1) && (gravadas[3].AsFloat() == 0 || !iguais(3)))
        throw Exception(
            "Os campos \"Total m²\" e \"Total m² Útil\" não podem ser alterados, pois este imóvel está vinculado a uma estrutura de "
            "empreendimento. Você pode fazer esta alteração diretamente cadastro do empreendimento, na aba \"Estrutura Custos\".");
}

N_CLASSE(TnMobDMIMOVELAREA);

}
