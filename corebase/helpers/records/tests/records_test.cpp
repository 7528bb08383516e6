#include "nCadastrosDeTeste.h"
#include "nRegistrosComuns.h"

using Records = BancoDeTeste;

TEST_F(Records, OnlyWhatWasReadIsWrittenBack)
{
    for (const int codigo : {1, 2})
        InsertRegistro("PESSOA", "CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, INSCRPROD, EMAIL", {codigo, "Ana", codigo, "77", "ana@example.org"});
    const auto pessoas = LerRegistros<TSQLPESSOA>("TipoInscr, INSCRPROD, PRODUTRURAL, NUMEROFONE", "TIPOINSCR = :TIPO", {ptiCNPJ});
    ASSERT_EQ(pessoas.size(), 1u);
    TSQLPESSOA &pessoa = *pessoas[0];
    EXPECT_EQ(pessoa.TIPOINSCR, ptiCNPJ);
    pessoa.INSCRPROD.clear();
    pessoa.PRODUTRURAL = true;
    pessoa.NOMEPESSOA = "Outra";
    EXPECT_TRUE(pessoa.Update());
    EXPECT_EQ(PegarValorCampo("PESSOA", "NOMEPESSOA, EMAIL, INSCRPROD, PRODUTRURAL, NUMEROFONE", "CODIGOPESSOA = 2"),
              (VariantList{"Ana", "ana@example.org", {}, "1", {}}));
    EXPECT_EQ(PegarValorCampo("PESSOA", "INSCRPROD", "CODIGOPESSOA = 1"), "77");
    pessoa.INSCRPROD = QString(40, u'9');
    EXPECT_FALSE(pessoa.Update());
}

TEST_F(Records, EveryColumnIsTheTables)
{
    CriarMunicipio();
    EXPECT_EQ(LerRegistros<TSQLESTADO>({}, "SIGLAESTADO = :UF", {"SC"}).at(0)->SIGLAESTADO, "SC");
    EXPECT_EQ(LerRegistros<TSQLUSUARIO>().at(0)->NIVELUSUARIO,
              Valor("select first 1 NIVELUSUARIO from USUARIO order by CODIGOUSUARIO").AsInteger());
    EXPECT_TRUE(LerRegistros<TSQLPESSOA>({}, "CODIGOPESSOA < 0").empty());
}
