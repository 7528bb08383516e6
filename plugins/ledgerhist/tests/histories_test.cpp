/*
 * Runs the checks on history texts against a database, and reads each refusal back as text. The
 * fixture opens the two packages and starts from product 0, and Gravar posts one text through
 * TnCtbDMHistoricoCtb, either as a new row or over the current one. Later steps find the inserted
 * history by its highest code.
 */
#include "nLivrosDeTeste.h"
#include "nPrepararDM.h"
#include "nPrograma.h"
#include "nTransacao.h"

namespace {

struct Histories : Livros {
    void SetUp() override
    {
        Livros::SetUp();
        AbrirPacotes({"realtydict", "ledgerhist"});
        Programa().Produto = 0;
    }
    // Post runs inside Recusa, so a refusal comes back as its message; the tests read an empty
    // string as accepted.
    static QString Gravar(const char *texto, TnEdicao::TnLinha linha = TnEdicao::Atual)
    {
        return Recusa([&] {
            TnClientDataSet &dados = PrepararDM("TnCtbDMHistoricoCtb")->nClientDataSet;
            TnEdicao edicao(dados, linha);
            dados["DESCRHISTCTB"] = texto;
            edicao.Post();
        });
    }
};

}

TEST_F(Histories, PlaceholdersNameEntriesOfTheDictionary)
{
    // Four ways to fail: a name without the DIC prefix, a prefixed name with no entry, a bracket
    // left open and an empty pair.
    for (const auto &[texto, recusa] :
         {std::pair("[NUMERO]", "não é válido"), {"[dicxyz]", "não foi encontrado"}, {"a [DICDATA", "Sintaxe"}, {"a []", "Sintaxe"}})
        EXPECT_TRUE(Gravar(texto, TnEdicao::Nova).contains(recusa)) << texto;
    // Lower case is accepted here, although the list below holds the name in capitals.
    EXPECT_EQ(Gravar("De [dicdata]", TnEdicao::Nova), "");

    TnClientDataSet &lista = PrepararDM("TnCtbDCDicHistoricoCtb")->nClientDataSet;
    EXPECT_EQ(lista.Lookup("DICIONARIO", "[DICDATA]", "DESCRICAODIC"), "Data");
    EXPECT_FALSE(lista.Locate("DICIONARIO", "[CODIGOBANCO]"));
}

TEST_F(Histories, OneInUseKeepsItsPlaceholders)
{
    ASSERT_EQ(Gravar("[DICDATA] [DICVALOR] [DICDATA]", TnEdicao::Nova), "");
    // Not in use yet, so the repeated [DICDATA] may go.
    ASSERT_EQ(Gravar("[DICDATA] [DICVALOR]"), "");
    Linha("LCTOCTB", "CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, VALORLCTOCTB, CODIGOHISTCTB",
          {1, 1, Dia, Dia, 5, Valor("select max(CODIGOHISTCTB) from HISTORICOCTB")});
    // The second text still has two placeholders but lacks [DICDATA], so counting them would not
    // do.
    for (const char *texto : {"[DICDATA]", "[DICVALOR] [DICVALOR]"})
        EXPECT_TRUE(Gravar(texto).contains("já foi utilizado")) << texto;
    // Order may change and placeholders may be added, as long as [DICDATACAD] and the like do not
    // replace a required name with nothing refused.
    EXPECT_EQ(Gravar("Em [DICDATACAD], [DICVALOR] e [DICSIMNAO]"), "");
}

TEST_F(Histories, InTheLettingProductFinancialHistoriesStandForOne)
{
    CriarEscritorio();
    ASSERT_EQ(Gravar("Em [DICDATA]", TnEdicao::Nova), "");
    Programa().Produto = 2;
    const Variant historico = Valor("select max(CODIGOHISTCTB) from HISTORICOCTB");
    // The cash row below uses 77, not the accounting code; only this row links the two, so the use
    // must be found through it.
    Executar("insert into FPRHISTORICO values (77, 'Recebido', ?)", {historico});
    Executar("insert into FPRCAIXA (CODIGOESCRIT, CODIGOCAIXA, CODIGOHISTCTB) values (1, 1, 77)");
    EXPECT_TRUE(Gravar("Pago").contains("já foi utilizado"));
}
