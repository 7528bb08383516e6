/*
 * Checks that texts which come through links are fetched for many rows at a time, and that they
 * are the right ones. A list of house codes gets its street names over two links, from the list to
 * CASA by company and code, and from there to RUA. The tests count the trips to the database while
 * the list is read or sorted, and compare each text with one worked out from the code. Closing the
 * list drops the texts it has gathered, so each measurement begins by filling it again.
 */
#include "nBancoDeTeste.h"
#include "nClasses.h"
#include "nDMClientDataSet.h"
#include "nIdasAoBanco.h"
#include "nLinkCampo.h"

/// Companies 1 and 2 have houses of the same codes in different streets. Every tenth house is missing, and house 7 has no street.
class TextosDeLinks : public BancoDeTeste {
protected:
    static constexpr int Casas = 400;
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        Executar("create table RUA (ID integer not null primary key, NOME varchar(20))");
        Executar("create table CASA (EMPRESA integer not null, ID integer not null, RUA integer, primary key (EMPRESA, ID))");
        // House 12 of company 1 stands in street 60, which is named Rua 12. The houses of company
        // 2 are all in street 5, Rua 1, so a text taken from the wrong company is seen at once.
        // The nullif leaves house 7 of company 1 without a street.
        Executar("execute block as declare i integer = 0; begin while (i < 400) do begin i = i + 1; "
                 "insert into RUA values (:i * 5, 'Rua ' || :i); "
                 "if (mod(:i, 10) <> 0) then begin insert into CASA values (1, :i, nullif(:i, 7) * 5); "
                 "insert into CASA values (2, :i, 5); end end end");
        nRegisterClass({"TnDCRua", TnDeclaracao::Ler("TnDCRua", "CommandText = 'select t_t.ID, t_t.NOME from RUA t_t order by t_t.ID'"),
                        FabricarDM<TnDMClientDataSet>});
        nRegisterClass({"TnDCCasa", TnDeclaracao::Ler("TnDCCasa", R"(
            CommandText = "select t_t.EMPRESA, t_t.ID, t_t.RUA from CASA t_t order by t_t.ID"
            [Fields.RUA]
            LinkLookupDataSetNome = "TnDCRua"
            LinkLookupKeyFields   = "ID"
            LinkLookupResultField = "NOME")"),
                        FabricarDM<TnDMClientDataSet>});
        lista.FieldDefs = {{"EMPRESA", ftInteger}, {"CASA", ftInteger}};
        lista.CreateDataSet();
        TnFieldDefinicao &casa = lista["CASA"].Definicao;
        // NOME is no column of CASA: it is itself the text of that module's link to TnDCRua, so
        // one value here needs both links. The key has two parts because a house code alone fits
        // both companies.
        casa.LinkLookupDataSetNome = "TnDCCasa";
        casa.LinkKeyFields = "EMPRESA;CASA";
        casa.LinkLookupKeyFields = "EMPRESA;ID";
        casa.LinkLookupResultField = "NOME";
        AddFieldLookup(lista);
    }
    void TearDown() override
    {
        nUnRegisterClass("TnDCCasa");
        nUnRegisterClass("TnDCRua");
        BancoDeTeste::TearDown();
    }
    /// The codes one after the other, or far apart.
    void Encher(int passo)
    {
        lista.Close(); // and forgets the texts
        lista.Open();
        // Step 149 has no common factor with 400, so each code still comes once, but neighbours
        // lie far apart: 1, 150, 299, 48.
        for (int i = 0; i < Casas; ++i)
            lista.AppendRecord({1, 1 + i * passo % Casas});
    }
    static QString Esperado(int64_t casa) { return casa % 10 == 0 || casa == 7 ? QString() : QString("Rua %1").arg(casa); }

    TnClientDataSet lista;
};

TEST_F(TextosDeLinks, ALongListReadsThemTogetherHoweverItIsGoneThrough)
{
    for (const int passo : {1, 149}) {
        Encher(passo);
        const int64_t antes = IdasAoBanco();
        for (int i = 0; i < Casas; ++i)
            lista.NaPosicao(i,
                            [&] { EXPECT_EQ(lista["NOME"].AsString().toStdString(), Esperado(lista["CASA"].AsInteger()).toStdString()); });
        // One trip for each row would make hundreds for these 400 rows.
        EXPECT_LT(IdasAoBanco() - antes, 30) << "each row shown, step " << passo;

        Encher(passo);
        const int64_t semTextos = IdasAoBanco();
        lista.SetIndexFieldNames("NOME");
        // Sorting by the text needs it for all rows. That there was some trip proves the texts
        // were really forgotten; otherwise the limit below would hold for nothing.
        EXPECT_GT(IdasAoBanco(), semTextos);
        EXPECT_LT(IdasAoBanco() - semTextos, 30) << "sorted, step " << passo;
        lista.Last();
        EXPECT_EQ(lista["NOME"].AsString(), "Rua 99");
        lista.SetIndexFieldNames("");
    }
}

TEST_F(TextosDeLinks, OneOfAnotherCompanyIsNotMistakenForIt)
{
    for (int casa = 1; casa <= 30; ++casa)
        for (const int empresa : {1, 2})
            lista.AppendRecord({empresa, casa});
    for (int i = 0; i < lista.RecordCount(); ++i)
        lista.NaPosicao(i, [&] {
            const int64_t casa = lista["CASA"].AsInteger();
            // House 7 is without a street in company 1 only; in company 2 it has Rua 1 like the
            // others.
            const QString esperado = lista["EMPRESA"].AsInteger() == 1 ? Esperado(casa) : casa % 10 == 0 ? "" : "Rua 1";
            EXPECT_EQ(lista["NOME"].AsString().toStdString(), esperado.toStdString());
        });
}

TEST_F(TextosDeLinks, ACodeThatIsRegisteredOnTheWayGetsItsText)
{
    Encher(1);
    for (int i = 100; i < 160; ++i)
        lista.NaPosicao(i, [&] { lista["NOME"].AsString(); });
    lista.Append();
    lista["EMPRESA"] = 1;
    for (const char *nome : {"", "Rua 3"}) {
        // The same code is entered twice. The first time the house is missing and the text is
        // empty; then it is written with street 15, and the second entry has to look again instead
        // of keeping the empty answer.
        lista["CASA"] = 900;
        EXPECT_EQ(lista["NOME"].AsString().toStdString(), nome);
        if (!*nome)
            Executar("insert into CASA values (1, 900, 15)");
    }
    lista.Cancel();
}
