/*
 * Refuses to save the RET row unless its five rates each lie between 0 and 100 and the four taxes
 * add up exactly to the whole.
 */
#include "realtymenuDMCONFIGRET_U.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include "zIriUtils.h"

namespace realtymenuDMCONFIGRET_U {

void TnMobDMCONFIGRET::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
}

void TnMobDMCONFIGRET::ConfigurarAutoValor(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoValor(campo);
    // Each row being edited gets the key 1, so a second row can't have a key of its own.
    if (nClientDataSet.Editando() && Campo("CHAVE").AsString() != "1")
        Campo("CHAVE") = "1";
}

int64_t TnMobDMCONFIGRET::Aliquota(const QString &imposto) const
{
    const TField &campo = Campo("ALIQ" + imposto);
    if (campo.AsFloat() < 0)
        throw EnField(campo, QString("\"Aliq. %1\" não pode ser negativo").arg(imposto));
    if (campo.AsFloat() > 100)
        throw EnField(campo, QString("\"Aliq. %1\" não pode ser maior que 100").arg(imposto));
    // Whole hundredths keep the sum exact: 37 + 171 + 126 + 66 = 400, where adding 0.37, 1.71,
    // 1.26 and 0.66 as doubles could miss 4.
    return Round(campo.AsFloat() * 100);
}

void TnMobDMCONFIGRET::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    int64_t resto = Aliquota("RET");
    for (const char *imposto : {"PIS", "COFINS", "IRPJ", "CSLL"})
        resto -= Aliquota(imposto);
    if (resto != 0)
        throw EnField(Campo("ALIQRET"), "Alíquotas impostos Pis/Cofins/IRPJ/CSLL, não corresponde com Alíq RET");
}

N_CLASSE(TnMobDMCONFIGRET);

}
