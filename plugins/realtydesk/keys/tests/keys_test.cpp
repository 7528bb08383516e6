/*
 * Checks what the key screens accept and when a key counts as out of use.
 */
#include "nNoCadastro.h"

using Chaves = NoCadastro;

TEST_F(Chaves, HangAtAPlaceAndAreOutOfUseFromTheirWriteOff)
{
    CriarImovel(1, 1);
    CriarImovel(1, 2);
    TnDMClientDataSet &locais = Abrir("TnMobDMLocalChave"), &chaves = Aba(Abrir("TnMobDMIMOVEL"), "TnMobDMImovelChave");
    ASSERT_EQ(Incluir(locais, {{"QUADRO", 1}, {"COLUNA", 2}, {"LINHA", 3}, {"DESCRICAO", "Recepção"}}), "");
    EXPECT_EQ(Incluir(locais, {{"CODIGOLOCALCHAVE", 0}}), "CODIGOLOCALCHAVE Código de Local de Chave Inválido!");
    // Both codes lie outside the limits, one on either side.
    for (const int codigo : {0, 10000})
        EXPECT_EQ(Incluir(chaves, {{"CODIGOCHAVE", codigo}, {"CODIGOLOCALCHAVE", 1}}), "CODIGOCHAVE Código de Chave Inválido!");
    // A key may be entered without a code of its own.
    ASSERT_EQ(Incluir(chaves, {{"CODIGOLOCALCHAVE", 1}}), "");
    TnDMClientDataSet &lista = Abrir("TnMobDCImovelChave");
    const auto inativa = [&] { return lista.Form()->Inativo(lista.Campo(lista.Form()->Inativo.Campo)); };
    EXPECT_FALSE(inativa());
    ASSERT_EQ(Alterar(chaves, {{"DATABAIXA", Date()}}), "");
    EXPECT_TRUE(inativa());
    // One property got a key and stays listed although that key is now written off.
    EXPECT_EQ(Linhas(Abrir("TnMobDCImovelComChave"), "CODIGOIMOVEL"), "1");
}
