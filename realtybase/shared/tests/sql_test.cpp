/*
 * Runs the SQL texts of realtymenuSSql_U on a test database and compares the rows they return, for
 * picture lists and for the count of rooms. The fixture creates one office with properties 10 and
 * 11, each test adds its own pictures or rooms, and Comentarios flattens a result to "SEQ
 * COMENTARIO" pairs so that choice, numbering and order are checked together. The last test needs
 * no database and checks the form of a list of constants.
 */
#include "nCadastrosDeTeste.h"
#include "nUtilDB.h"
#include "realtymenuSConsts.h"
#include "realtymenuSSql_U.h"

using namespace realtymenuSSql_U;

namespace {

struct Galeria : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEscritorio(1);
        Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
        Executar("insert into LOGRADORO values (1, 'XV')");
        Executar("insert into BAIRRO values (1, 'Centro')");
        Executar("insert into ENDERECO values (7, 0, 1, 1, 1, null, null, null)");
        Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (1, 'Casa', 0)");
        for (const int imovel : {10, 11})
            Executar(
                "insert into IMOVEL (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, NEGOCIACAO, OPCAO) values (1, :I, 1, 7, '1', 0, '0')",
                {imovel});
    }
    // Joins the rows in the order the query gives them and does not sort, so a wrong order by
    // shows up as a different text. No rows give an empty text.
    static QString Comentarios(const QString &sql)
    {
        QStringList textos;
        const auto fotos = ExecutarSQL(sql);
        fotos->ForEach([&] { textos << (*fotos)["SEQ"].AsString() + ' ' + (*fotos)["COMENTARIO"].AsString(); });
        return textos.join(';');
    }
};

}

TEST_F(Galeria, ListsThePropertysPhotosBeforeThoseOfItsDevelopment)
{
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, CODIGOENDERECO) values (1, 3, 7)");
    Executar("insert into EMPREENDIMENTOFOTO (CODIGOESCRIT, CODIGOEMPREEND, SEQ, FOTOGRANDE, COMENTARIO) values (1, 3, 1, 'x', 'Prédio')");
    // Sala has the lowest SEQ but ORDEM 2, so it must come after Frente and Jardim. Those two
    // share ORDEM 1 and follow their SEQ, 2 before 3.
    Executar("insert into IMOVELFOTO (CODIGOESCRIT, CODIGOIMOVEL, SEQ, ORDEM, FOTOGRANDE, COMENTARIO) values (1, 10, 1, 2, 'x', 'Sala')");
    Executar("insert into IMOVELFOTO (CODIGOESCRIT, CODIGOIMOVEL, SEQ, ORDEM, FOTOGRANDE, COMENTARIO) values (1, 10, 2, 1, 'x', 'Frente')");
    Executar("insert into IMOVELFOTO (CODIGOESCRIT, CODIGOIMOVEL, SEQ, ORDEM, FOTOGRANDE, COMENTARIO) values (1, 10, 3, 1, 'x', 'Jardim')");
    Executar("insert into IMOVELFOTO (CODIGOESCRIT, CODIGOIMOVEL, SEQ, ORDEM, FOTOGRANDE, COMENTARIO) values (1, 11, 1, 1, 'x', 'Outro')");
    for (const auto select : {SelectFotoPequenaImovelEmpreend, SelectFotoGrandeImovelEmpreend}) {
        // The numbers are positions and not the stored SEQ: 10001 onwards for the property, 20001
        // onwards for the development. Frente is stored with SEQ 2 and comes out as 10001.
        EXPECT_EQ(Comentarios(select(1, 10, 3)), "10001 Frente;10002 Jardim;10003 Sala;20001 Prédio");
        // With 0 as the development only the property's own photos are listed.
        EXPECT_EQ(Comentarios(select(1, 10, 0)), "10001 Frente;10002 Jardim;10003 Sala");
        EXPECT_EQ(Comentarios(select(2, 10, 3)), "");
    }
    // Listed by itself, the development keeps its stored SEQ of 1, without the 20000 added.
    EXPECT_EQ(Comentarios(SelectFotoPequenaEmpreen(1, 3)), "1 Prédio");
    EXPECT_EQ(Comentarios(SelectFotoGrandeEmpreen(1, 3)), "1 Prédio");
}

TEST_F(Galeria, EveryOtherListHasOnlyThePicturesOfItsOwner)
{
    // The same owner numbers exist in both offices, and one number serves as property, contract
    // and development. A query that forgot the office would also return "1/20", and one that
    // forgot the owner "2/21".
    for (const int escrit : {1, 2})
        for (const int dono : {20, 21}) {
            CriarImovel(escrit, dono, 1, 7);
            const QString nome = QString("%1/%2").arg(escrit).arg(dono);
            Executar("insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO) values (?, ?)", {escrit, dono});
            Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, CODIGOENDERECO) values (?, ?, 7)", {escrit, dono});
            Executar("insert into CONTRATOIMAGEM (CODIGOESCRIT, CODIGOCONTRATO, SEQ, COMENTARIO) values (?, ?, 1, ?)",
                     {escrit, dono, nome});
            Executar("insert into EMPREENDIMENTOFOTO (CODIGOESCRIT, CODIGOEMPREEND, SEQ, FOTOGRANDE, COMENTARIO) values (?, ?, 1, 'x', ?)",
                     {escrit, dono, nome});
            Executar("insert into IMOVELIMAGEM (CODIGOESCRIT, CODIGOIMOVEL, SEQ, NOMEARQUIVOBLOB, FOTOGRANDE, COMENTARIO) "
                     "values (?, ?, 1, 'a.png', 'x', ?)",
                     {escrit, dono, nome});
            for (const int vistoria : {3, 4}) {
                Executar("insert into IMOVELVISTORIA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOVISTORIA, TIPOVISTORIA, DATASOLICITACAO) "
                         "values (?, ?, ?, 0, current_date)",
                         {escrit, dono, vistoria});
                // The photo takes the inspection's number as its SEQ, so that "4 2/20" below
                // proves the inspection was matched as well as the office and the property.
                Executar(
                    "insert into IMOVELVISTORIAFOTO (CODIGOESCRIT, CODIGOIMOVEL, CODIGOVISTORIA, SEQ, COMENTARIO) values (?, ?, ?, ?, ?)",
                    {escrit, dono, vistoria, vistoria, nome});
            }
        }
    // The queries share one signature, office and owner, so they can be run in one loop; the SQL
    // is printed when a check fails.
    for (const auto select : {SelectFotoPequenaContrato, SelectFotoGrandeContrato, SelectDocumentoPequenoImovel,
                              SelectDocumentoGrandeImovel, SelectFotoPequenaEmpreen, SelectFotoGrandeEmpreen})
        EXPECT_EQ(Comentarios(select(2, 20)), "1 2/20") << select(2, 20).toStdString();
    for (const auto select : {SelectFotoPequenaImovelVistoria, SelectFotoGrandeImovelVistoria})
        EXPECT_EQ(Comentarios(select(2, 20, 4)), "4 2/20") << select(2, 20, 4).toStdString();
}

TEST_F(Galeria, CountsTheRoomsOfEachKind)
{
    // Rooms 5 and 6 are different rooms of the same kind, 3, and must be counted together.
    const struct {
        int codigo, tipo;
        const char *nome;
    } comodos[] = {{4, 5, "Suíte"}, {5, 3, "Quarto"}, {6, 3, "Quarto de hóspedes"}};
    for (const auto &comodo : comodos)
        Executar("insert into COMODOS (CODIGOCOMODOS, TIPOSCOMODOS, DSCOMODOS) values (:C, :T, :N)",
                 {comodo.codigo, comodo.tipo, comodo.nome});
    int seq = 0;
    // Room 5 is there twice under different SEQ values and counts twice: 5, 6 and 5 make three of
    // kind 3, and 4 makes one of kind 5.
    for (const int comodo : {5, 6, 5, 4})
        Executar("insert into IMOVELCOMODOS (CODIGOESCRIT, CODIGOIMOVEL, CODIGOCOMODOS, SEQ) values (1, 10, :C, :S)", {comodo, ++seq});
    const auto resumo = ExecutarSQL(SelectTipoComodosImovel(), {1, 10});
    QStringList quantias;
    resumo->ForEach([&] { quantias << (*resumo)["QUANTIA"].AsString() + ' ' + (*resumo)["TIPOSCOMODOS_"].AsString(); });
    EXPECT_EQ(quantias.join(", "), "1 Suíte(s), 3 Quarto(s)");
    // A property without rooms gives no rows at all, rather than kinds with a count of 0.
    EXPECT_TRUE(ExecutarSQL(SelectTipoComodosImovel(), {1, 11})->IsEmpty());
    // The fragment is followed directly by "from", so it has to end in a way that keeps the two
    // words apart. The first row is room 4, the suite.
    EXPECT_EQ(ExecutarSQL("select " + CaseTiposComodos("") + "from COMODOS order by CODIGOCOMODOS")->Fields(0).AsString(), "Suíte(s)");
}

// Guards the layout of the list: a code two characters wide, then " - ", then the description.
// Codes must rise strictly, which rules out duplicates, and start above 0, so a code that isn't a
// number, read as 0, fails too.
TEST(TaxSituations, SplitIntoCodeAndDescription)
{
    int anterior = 0;
    for (const QStringView situacao : realtymenuSConsts::LstCSTCxPIS) {
        const int codigo = situacao.left(situacao.indexOf(u'-')).trimmed().toInt();
        EXPECT_GT(codigo, anterior);
        EXPECT_EQ(situacao.mid(2, 3), u" - ");
        anterior = codigo;
    }
}
