/*
 * Drives the inspection form as a user would and checks refusals, cleared fields, the printed
 * report and photos. The fixture gives two properties a contract each; Nova adds an inspection of
 * property 1 and answers the question about printing, with Não unless told otherwise. Inspection
 * codes count up from 1 in each test, which the addendum and report tests rely on.
 */
#include "nImpressao.h"
#include "nLinkCampo.h"
#include "nNoCadastro.h"
#include <QBuffer>
#include <QImage>

namespace {

/// Properties 1 and 2, each let by the contract of its number.
class Vistorias : public NoCadastro {
protected:
    void SetUp() override
    {
        NoCadastro::SetUp();
        AbrirPacotes({"rentaldesk"});
        CriarPessoa(2, "Bia");
        for (const int imovel : {1, 2}) {
            CriarImovel(1, imovel);
            Executar("insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN) values (1, :N, :N, 2)", {imovel});
        }
        vistorias = &Abrir("TnMobDMIMOVELVISTORIA");
    }
    QString Nova(int tipo, TnValores valores = {}, const char *imprimir = "Não") const
    {
        const TnRespostas respostas{imprimir};
        // The defaults go in front, so a caller's value for the same field is set after them and
        // wins.
        valores.insert(valores.begin(), {{"CODIGOIMOVEL", 1}, {"TIPOVISTORIA", tipo}, {"DATASOLICITACAO", Dia}});
        return Incluir(*vistorias, valores);
    }
    const TDateTime Dia = EncodeDate(2025, 3, 10);
    TnDMClientDataSet *vistorias;
};

}

TEST_F(Vistorias, OfATenantNameAContractOfTheProperty)
{
    const QString deOutro = "CODIGOCONTRATO Contrato selecionado não pertence ao imóvel da vistoria. Verifique!";
    for (const int tipo : {0, 1})
        EXPECT_EQ(Nova(tipo).section(' ', 0, 0), "CODIGOCONTRATO");
    EXPECT_EQ(Nova(0, {{"CODIGOCONTRATO", 2}}), deOutro);
    // Contract 1 is right when it is set; the property changes afterwards, so only the check on
    // validation can catch it.
    EXPECT_EQ(Nova(0, {{"CODIGOCONTRATO", 1}, {"CODIGOIMOVEL", 2}}), deOutro);
    ASSERT_EQ(Nova(0, {{"CODIGOCONTRATO", 1}}), "");
    const TnLinkCampo contrato(vistorias->Campo("CODIGOCONTRATO"));
    EXPECT_EQ(contrato.Texto(), "Bia");
    EXPECT_TRUE(contrato.Restricao().endsWith("CODIGOIMOVEL = 1"));
    // No answer is prepared, since an edit must not bring up the question about printing.
    const TnRespostas ninguem;
    ASSERT_EQ(Alterar(*vistorias, {{"TIPOVISTORIA", 2}}), "");
    EXPECT_TRUE(vistorias->Campo("CODIGOCONTRATO").IsNull());
}

TEST_F(Vistorias, AnAddendumComplementsOneThatIsNone)
{
    ASSERT_EQ(Nova(2), "");
    EXPECT_EQ(Alterar(*vistorias, {{"TIPOVISTORIA", 3}, {"CODIGOVISTORIAADENDO", 1}}),
              "CODIGOVISTORIAADENDO Uma vistoria não pode ser adendo de si mesma.");
    EXPECT_EQ(Nova(3).section(' ', 0, 0), "CODIGOVISTORIAADENDO");
    // This becomes inspection 2, itself an addendum, so the next one may not refer to it.
    EXPECT_EQ(Nova(3, {{"CODIGOVISTORIAADENDO", 1}}), "");
    EXPECT_EQ(Nova(3, {{"CODIGOVISTORIAADENDO", 2}}).section(' ', 0, 0), "CODIGOVISTORIAADENDO");
}

TEST_F(Vistorias, AreDoneBySomebodyAndNotBeforeTheyWereAskedFor)
{
    const QString cedo = " Data da realização da vistoria não pode ser menor que a data da solicitação. Verifique!";
    EXPECT_EQ(Nova(2, {{"DATAVISTORIA", Dia - 1}}), "DATAVISTORIA" + cedo);
    // Here the request date is moved past a valid inspection, so the message names that field
    // instead.
    EXPECT_EQ(Nova(2, {{"DATAVISTORIA", Dia}, {"DATASOLICITACAO", Dia + 1}}), "DATASOLICITACAO" + cedo);
    // The same day is allowed, which leaves the missing user as the objection.
    EXPECT_EQ(Nova(2, {{"DATAVISTORIA", Dia}}).section(' ', 0, 0), "CODIGOUSUARIO");
    EXPECT_EQ(Nova(2, {{"DATAVISTORIA", Dia}, {"CODIGOUSUARIO", Valor("select min(CODIGOUSUARIO) from USUARIO")}}), "");
}

TEST_F(Vistorias, ANewOneIsPrintedOnRequest)
{
    const TnRelatoriosMostrados relatorios;
    ASSERT_EQ(Nova(2), "");
    EXPECT_TRUE(relatorios.Relatorios.empty());
    ASSERT_EQ(Nova(2, {{"DESCRICAO", "Pintura nova"}}, "Sim"), "");
    EXPECT_EQ(relatorios.Linhas(), QStringList{"2|Imobiliária|Rua XV de Novembro, 10||10/03/2025|||Pintura nova"});
}

TEST_F(Vistorias, APhotoThatIsTakenAwayTakesItsSmallCopyAlong)
{
    ASSERT_EQ(Nova(2), "");
    QImage imagem(200, 200, QImage::Format_RGB32);
    imagem.fill(Qt::red);
    QBuffer jpg;
    imagem.save(&jpg, "jpg");
    TnDMClientDataSet &fotos = Aba(*vistorias, "TnMobDMIMOVELVISTORIAFOTO");
    // First a photo, then none: the small copy must appear and vanish with the large one.
    for (const Variant &foto : {Variant(jpg.data()), Variant()}) {
        ASSERT_EQ(Alterar(fotos, {{"FOTOGRANDE", foto}}), "");
        EXPECT_EQ(Valor("select FOTOPEQUENA from IMOVELVISTORIAFOTO").IsNull(), foto.IsNull());
    }
}
