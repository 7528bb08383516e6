/*
 * Tests the registries that the core plug-in offers by class name: which actions they create for
 * each program, whether their required fields can be seen, and what their inserts leave in the
 * database. The last two tests write through one dataset and check the result through another
 * dataset or plain SQL, so they also cover what gets filled in beyond the fields they set.
 */
#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"

class CadastrosDoNucleo : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacote("realtydict");
        AbrirPacote("realtycore");
    }
    void TearDown() override
    {
        // The plug-ins close in the reverse order of opening, before the base class takes down the
        // database.
        FecharPacote("realtycore");
        FecharPacote("realtydict");
        BancoDeTeste::TearDown();
    }
};

TEST_F(CadastrosDoNucleo, AreOpenedByNameAndFromNoMenu)
{
    TnActionList acoes, deOutroPrograma;
    // The same registries are asked for under two programs: npmnMob gets all 22, npmnLoc only the
    // list of tax situations.
    CriarActions(acoes, {}, {npmnMob});
    CriarActions(deOutroPrograma, {}, {npmnLoc});
    EXPECT_EQ(acoes.Itens().size(), 22);
    for (const auto &acao : acoes.Itens())
        EXPECT_FALSE(acao->CriarMenu || acao->ControlaDireito) << acao->Name.toStdString();
    ASSERT_EQ(deOutroPrograma.Itens().size(), 1);
    EXPECT_EQ(deOutroPrograma.Itens().front()->Classe, "TnMobDCCodigoCST");
}

TEST_F(CadastrosDoNucleo, ShowWhatHasToBeFilled)
{
    // Goes through every class registered at this point, so a new registry is checked without
    // being named here. A required field that is hidden would leave the user unable to fill it.
    for (const auto &classe : nClassList()) {
        const auto modulo = CriarDMNovo<TnDMClientDataSet>(classe->Nome);
        for (int i = 0; i < modulo->nClientDataSet.FieldCount(); ++i) {
            const TField &campo = modulo->nClientDataSet.Fields(i);
            EXPECT_TRUE(campo.Visible || !campo.Required) << classe->Nome.toStdString() << ' ' << campo.FieldName.toStdString();
        }
    }
}

TEST_F(CadastrosDoNucleo, TheAuditLogTellsWhatWasDoneAndLeavesBlankWhatItDoesntKnow)
{
    // Posting a photo is expected to leave a log row by itself; nothing here writes that one.
    const auto fotos = CriarDMNovo<TnDMClientDataSet>("TnMobDMFOTO");
    fotos->nClientDataSetOpen();
    fotos->nClientDataSet.Append();
    fotos->Campo("FOTO") = QByteArray("jpeg");
    fotos->nClientDataSet.Post();
    // This row has only its key and start time, so there is no operation or record to describe.
    // Its high key, 99, is meant to bring it last in the list.
    Executar("insert into LOGGERAL (IDLOG, DATAHORAINICIO) values (99, current_timestamp)");

    const auto log = CriarDMNovo<TnDMClientDataSet>("realtymenuDCLOGGERAL");
    log->nClientDataSetOpen();
    EXPECT_EQ(log->Campo("DESCRLOGOPERACAO").AsString(), "Inclusão");
    EXPECT_EQ(log->Campo("LEGENDA").AsString(), "Foto Miniatura");
    EXPECT_EQ(log->Campo("DESCRICAO").AsString(), "CODIGOFOTO: 1");
    log->nClientDataSet.Last();
    // Joining the two texts checks at once that both are blank.
    EXPECT_EQ(log->Campo("DESCRLOGOPERACAO").AsString() + log->Campo("DESCRICAO").AsString(), "");
}

TEST_F(CadastrosDoNucleo, AnInterestAndItsDistrictsAreWrittenWithWhatTheDatabaseAdds)
{
    // The person, municipality and district must exist first, since the rows below refer to them.
    CriarPessoa(7, "Ana", 1);
    CriarMunicipio(10, "Blumenau", "SC", 1);
    Executar("insert into BAIRRO values (1, 'Centro')");
    const auto interessados = CriarDMNovo<TnDMClientDataSet>("TnMobDMInteressado"),
               bairros = CriarDMNovo<TnDMClientDataSet>("TnMobDMInteressadoBairro");
    interessados->nClientDataSetOpen();
    interessados->nClientDataSet.Append();
    interessados->Campo("CODIGOPESSOAFIN") = 7;
    interessados->Campo("TIPONEGOCIACAOCH") = "0;2";
    interessados->Campo("CODIGOUSUARIO") = 0;
    // The interest is posted before its district, which takes its CODIGOINTERESSADO from the
    // posted record; the test never sets that key itself.
    interessados->nClientDataSet.Post();
    bairros->nClientDataSetOpen();
    bairros->nClientDataSet.Append();
    bairros->Campo("CODIGOINTERESSADO") = interessados->Campo("CODIGOINTERESSADO").AsVariant();
    bairros->Campo("CODIGOMUNICIPIO") = 10;
    bairros->Campo("CODIGOBAIRRO") = 1;
    bairros->nClientDataSet.Post();
    // One row proves that both records were written and linked, and that DATACADASTRO, which the
    // test doesn't set, got today's date.
    EXPECT_EQ(
        Valor(
            "select count(*) from INTERESSADO I join INTERESSADOBAIRRO B on B.CODIGOINTERESSADO = I.CODIGOINTERESSADO where I.DATACADASTRO = current_date"),
        Variant(1));
}
