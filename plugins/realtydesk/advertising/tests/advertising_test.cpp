/*
 * Starts each test with one stored advertisement that is valid, then alters it and reads the
 * answer. An empty answer means it was accepted; otherwise the text begins with the name of the
 * refused field, which section(' ', 0, 0) cuts out.
 */
#include "nLinkCampo.h"
#include "nNoCadastro.h"

namespace {

class Anuncios : public NoCadastro {
protected:
    void SetUp() override
    {
        NoCadastro::SetUp();
        anuncios = &Abrir("TnMobDMANUNCIO");
        ASSERT_EQ(
            Incluir(*anuncios, {{"CODIGOPESSOAFIN", 1}, {"TIPOANUNCIO", 0}, {"DATAINICIO", Date()}, {"DATAFIM", Date()}, {"VALOR", 0}}),
            "");
    }
    /// The codes that a field's search offers.
    QString Oferecidos(const QString &campo) const
    {
        // Opens the module the field links to under the restriction the link gives, so the filters
        // set in DepoisConfigurar are tested with real rows.
        const TnLinkCampo link(anuncios->Campo(campo));
        const auto lista = ExigirDMNovo<TnDMClientDataSet>(link.Consulta->Nome);
        lista->Filtrar = link.Restricao();
        lista->nClientDataSetOpen();
        return Linhas(*lista, campo);
    }
    TnDMClientDataSet *anuncios;
};

}

TEST_F(Anuncios, OnTheAirHaveATimeAndALength)
{
    for (const int midia : {1, 2}) {
        EXPECT_EQ(Alterar(*anuncios, {{"TIPOANUNCIO", midia}}).section(' ', 0, 0), "HORARIOINICIO");
        // A length of 0 counts as missing, so TEMPO is refused until it is 30.
        for (const int tempo : {0, 30})
            EXPECT_EQ(
                Alterar(*anuncios, {{"TIPOANUNCIO", midia}, {"HORARIOINICIO", EncodeTime(8, 0, 0)}, {"TEMPO", tempo}}).section(' ', 0, 0),
                tempo ? "" : "TEMPO");
        // Another medium needs neither field and must empty both.
        EXPECT_EQ(Alterar(*anuncios, {{"TIPOANUNCIO", 5}}), "");
        EXPECT_EQ(Linhas(*anuncios, "HORARIOINICIO;TEMPO"), "|");
    }
    EXPECT_EQ(Alterar(*anuncios, {{"VALOR", -0.01}}).section(' ', 0, 0), "VALOR");
}

TEST_F(Anuncios, DoNotEndBeforeTheyBegin)
{
    // Both dates are today, so one day either way is enough to break the period.
    for (const auto &[campo, dias] : {std::pair{"DATAINICIO", 1}, {"DATAFIM", -1}})
        EXPECT_EQ(Alterar(*anuncios, {{campo, Date() + dias}}),
                  campo + QString(" Data inicial do anúncio não pode ser maior que a data final. Verifique!"));
    // Puts the end before the start behind the module's back, which no edit could do.
    Executar("update ANUNCIO set DATAFIM = DATAFIM - 1");
    anuncios->Refresh();
    EXPECT_EQ(Alterar(*anuncios, {{"DATAINICIO", Date()}, {"TEXTOANUNCIO", "Vende-se"}}), "") << "no date was changed";
}

TEST_F(Anuncios, OfferMediaAndTheUnitsOfTheirDevelopment)
{
    CriarPessoa(2, "Rádio Clube");
    // Puts person 1 into group 12 and person 2 into group 13, and only the latter is offered.
    Executar(
        "insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA) select CODIGOPESSOAFIN, 11 + CODIGOPESSOAFIN from PESSOAFINANCEIRO");
    EXPECT_EQ(Oferecidos("CODIGOPESSOAFIN"), "2");
    CriarImovel(1, 1);
    CriarImovel(1, 2);
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (1, 1)");
    Executar("update IMOVEL set CODIGOEMPREEND = 1 where CODIGOIMOVEL = 2");
    EXPECT_EQ(Oferecidos("CODIGOIMOVEL"), "1; 2");
    // The development is typed but not saved, and the search must already follow it: unit 1 has
    // none and drops out.
    Digitar(*anuncios, {{"CODIGOEMPREEND", 1}});
    EXPECT_EQ(Oferecidos("CODIGOIMOVEL"), "2");
    EXPECT_EQ(Alterar(*anuncios, {{"CODIGOIMOVEL", 1}}), "CODIGOIMOVEL O imóvel não faz parte do empreendimento do anúncio.");
    EXPECT_EQ(Alterar(*anuncios, {{"CODIGOEMPREEND", 1}, {"CODIGOIMOVEL", 2}}), "");
}
