/*
 * Tries the tax registries the way a form would use them, through the helpers of NoCadastro. Most
 * checks compare the text of a refusal, where an empty string means that the row was saved. The
 * last test only reads a list and counts its rows.
 */
#include "nNoCadastro.h"

using Impostos = NoCadastro;

TEST_F(Impostos, TheRetRateIsTheSumOfItsFourTaxes)
{
    TnDMClientDataSet &ret = Abrir("TnMobDMCONFIGRET");
    ASSERT_EQ(Alterar(ret, {{"CODIGORECEITARET", "4095"}}), "");
    // The cases share one row, so their order matters: a saved case leaves its rates to the next,
    // a refused one is cancelled. 4.01 therefore meets the 4.00 of the case above it, and 401 -
    // 400 leaves 1. In the fourth case RET is checked before PIS, so the -1 isn't reached.
    const std::pair<TnValores, const char *> casos[] = {
        {{{"ALIQRET", 100}, {"ALIQCSLL", 100}}, ""},
        {{{"ALIQRET", 4}, {"ALIQPIS", 0.37}, {"ALIQCOFINS", 1.71}, {"ALIQIRPJ", 1.26}, {"ALIQCSLL", 0.66}}, ""},
        {{{"ALIQRET", 4.01}}, "ALIQRET Alíquotas impostos Pis/Cofins/IRPJ/CSLL, não corresponde com Alíq RET"},
        {{{"ALIQRET", 100.01}, {"ALIQPIS", -1}}, "ALIQRET \"Aliq. RET\" não pode ser maior que 100"},
        {{{"ALIQIRPJ", -0.01}}, "ALIQIRPJ \"Aliq. IRPJ\" não pode ser negativo"},
    };
    for (const auto &[valores, recusa] : casos)
        EXPECT_EQ(Alterar(ret, valores), recusa);
    EXPECT_NE(Incluir(ret, {{"CODIGORECEITARET", "1068"}}), "") << "there is one row only";
}

TEST_F(Impostos, AServiceHasAMunicipalCodeAndPlaceholdersThatAreNeverCut)
{
    ASSERT_EQ(Incluir(Abrir("TnMobDMSERVICOMUNICIPAL"), {{"TIPO", 0}, {"CODIGO", "10.05"}}), "");
    TnDMClientDataSet &servicos = Abrir("TnMobDMSERVICONOTAFISCAL");
    ASSERT_EQ(Incluir(servicos, {{"DESCRSERVICONOTA", "Administração"}, {"COMPLDESCRSERVICO", "Ref. "}, {"CODIGOMUNICIPAL", "10.05"}}), "");
    EXPECT_EQ(Linhas(servicos, "CALCULARIRRF;CALCULARISS"), "Não|Não");
    TField &complemento = servicos.Campo("COMPLDESCRSERVICO");
    const auto escolher = [&](const char *item) {
        // The queued item answers the choice that the button asks for.
        const TnRespostas respostas{item};
        return Recusa([&] { complemento.Definicao.OnButtonClick(complemento); });
    };
    EXPECT_EQ(escolher("Período Nota [DICPERIODONOTA]"), "");
    EXPECT_EQ(escolher("Data emissão [DICDATAEMISSAO]"), "");
    // The refused third choice must leave the text with its two whole placeholders.
    EXPECT_NE(escolher("Data emissão [DICDATAEMISSAO]"), "");
    EXPECT_EQ(complemento.AsString(), "Ref. [DICPERIODONOTA][DICDATAEMISSAO]");
}

TEST_F(Impostos, TheSituationsAreListedAfterEachOpening)
{
    AbrirPacotes({"realtycore"});
    TnDMClientDataSet &lista = Abrir("TnMobDCCodigoCST");
    // A list that added its rows again at an opening or a refresh would have more than 33.
    lista.nClientDataSet.Close();
    lista.nClientDataSetOpen();
    lista.Refresh();
    EXPECT_EQ(lista.nClientDataSet.RecordCount(), 33);
    EXPECT_EQ(lista.nClientDataSet.Lookup("CODIGOCST", 4, "DESCRICAOCST"),
              Variant("Operação Tributável Monofásica - Revenda a Alíquota Zero"));
}
