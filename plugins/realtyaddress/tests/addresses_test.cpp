/*
 * Tests the lists of addresses and districts against a small database filled by SQL. Each test
 * starts from two municipalities, two districts, one street and three addresses, then opens a
 * registry by its class name and reads the joined names from its dataset. The long-list test adds
 * hundreds of rows and checks that a refresh picks up renamed streets.
 */
#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"

class Enderecos : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacote("realtydict");
        AbrirPacote("realtyaddress");
        CriarMunicipio(10, "Blumenau", "SC", 1);
        CriarMunicipio(20, "Joinville", "SC", 2);
        Executar("insert into BAIRRO values (1, 'Centro')");
        Executar("insert into BAIRRO values (2, 'Velha')");
        Executar("insert into LOGRADORO values (1, 'Sete de Setembro')");
        Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
        // The code is the highest one so far plus one, or 1 in an empty table, so the addresses
        // get 1, 2 and 3. Municipality 10 comes twice on purpose: its district must still be
        // listed once.
        for (const int municipio : {10, 20, 10})
            Executar("insert into ENDERECO select coalesce(max(CODIGOENDERECO), 0) + 1, ?, 1, 1, 1, '89.010-000', null, null from ENDERECO",
                     {municipio});
    }
    void TearDown() override
    {
        FecharPacote("realtyaddress");
        FecharPacote("realtydict");
        BancoDeTeste::TearDown();
    }
};

TEST_F(Enderecos, ADistrictIsListedOnceForEachMunicipalityThatHasAddressesInIt)
{
    const auto bairros = CriarDMNovo<TnDMClientDataSet>("realtymenuDCBairro");
    bairros->nClientDataSetOpen();
    QStringList linhas;
    bairros->nClientDataSet.ForEach(
        [&] { linhas << bairros->Campo("NOMEBAIRRO").AsString() + bairros->Campo("CODIGOMUNICIPIO").AsString(); });
    // Velha has no address, so its row has a blank municipality; Centro has one row for 10,
    // despite two addresses, and one for 20.
    EXPECT_EQ(linhas.join(u' '), "Velha Centro10 Centro20");
    // The key takes the municipality first, then the district.
    EXPECT_TRUE(bairros->BuscarRegistro({20, 1}));
}

TEST_F(Enderecos, AnAddressIsReadByItsNames)
{
    const auto enderecos = CriarDMNovo<TnDMClientDataSet>("realtymenuDCENDERECO");
    enderecos->nClientDataSetOpen();
    EXPECT_EQ(enderecos->Campo("NOMELOGRADORO").AsString(), "Sete de Setembro");
    EXPECT_EQ(enderecos->Campo("NOMEBAIRRO").AsString(), "Centro");
}

TEST_F(Enderecos, ALongListKnowsEveryName)
{
    nDMConexao.StartTransaction();
    // Streets 2 to 600 are 599 rows; their addresses take codes 4 to 602, after the three from
    // SetUp.
    for (int i = 2; i <= 600; ++i) {
        Executar("insert into LOGRADORO values (?, ?)", {i, QString("Rua %1").arg(i)});
        Executar("insert into ENDERECO values (?, 10, 1, 1, ?, null, null, null)", {i + 2, i});
    }
    nDMConexao.Commit();
    const auto enderecos = CriarDMNovo<TnDMClientDataSet>("realtymenuDCENDERECO");
    enderecos->nClientDataSetOpen();
    // Counts the rows whose street name agrees with their own street code, so a name put on the
    // wrong row is missed in the total.
    const auto comNome = [&](const char *nome) {
        int linhas = 0;
        enderecos->nClientDataSet.ForEach([&] {
            linhas += enderecos->Campo("NOMELOGRADORO").AsString() == QString(nome).arg(enderecos->Campo("CODIGOLOGRADORO").AsInteger());
        });
        return linhas;
    };
    // The three addresses of SetUp are on street 1, "Sete de Setembro", and don't match.
    EXPECT_EQ(comNome("Rua %1"), 599);
    Executar("update LOGRADORO set NOMELOGRADORO = 'Avenida ' || CODIGOLOGRADORO");
    enderecos->Refresh();
    // The update renames street 1 too, so all 599 + 3 rows match, provided Refresh reads the names
    // again.
    EXPECT_EQ(comNome("Avenida %1"), 602);
}
