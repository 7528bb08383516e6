#include "realtymenuDMIMOVELAREA_U.h"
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
    const Variant gravadas = PegarValorCampo(
        "IMOVELAREA IA JOIN EMPREENDIMENTOESTRUTURA EE ON EE.CODIGOESCRIT = IA.CODIGOESCRIT AND EE.CODIGOIMOVEL = IA.CODIGOIMOVEL",
        "IA.CODIGOIMOVEL, IA.TOTALMQUADRADO, IA.TOTALMUTIL", "IA.CODIGOESCRIT = :ESCRIT and IA.CODIGOIMOVEL = :IMOVEL", Chave());
    if (!gravadas[0].IsNull() && !(gravadas[1] == Campo("TOTALMQUADRADO").AsVariant() && gravadas[2] == Campo("TOTALMUTIL").AsVariant()))
        throw Exception(
            "Os campos \"Total m²\" e \"Total m² Útil\" não podem ser alterados, pois este imóvel está vinculado a uma estrutura de "
            "empreendimento. Você pode fazer esta alteração diretamente cadastro do empreendimento, na aba \"Estrutura Custos\".");
}

N_CLASSE(TnMobDMIMOVELAREA);

}
