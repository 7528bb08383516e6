/*
 * Checks the rules about a property (let, reserved, owned, written off, its keys and its place on
 * the map), the lookups and pick lists around it, and the photo album. The database tests insert
 * rows for property 10 of office 1 and ask the functions about them, often changing one row
 * between two questions to show which column decides. The album tests need no database: they work
 * on a dataset in memory whose post hook makes the thumbnail. Selection and program settings are
 * shared by the whole process, so the tests that set them also reset them.
 */
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUmImovel.h"
#include "nUtilDB.h"
#include "nVenTipos.h"
#include "zIriSFuncoes_U.h"
#include <QBuffer>
#include <QImage>
#include <QImageWriter>

using namespace zIriSFuncoes_U;
using namespace zIriTipos;
using namespace nVenTipos;

namespace {

TDateTime Dia(int dia) { return EncodeDate(2024, 6, dia); }

struct Imovel : UmImovel {
    static void Pessoa(int codigo)
    {
        Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (:C, 'Ana', 1)", {codigo});
    }
    // Adds a sale or reservation and ties it to property 10. A default date counts as false, so
    // leaving out cancelada stores null, which stands for not cancelled.
    static void Venda(int codigo, TnTipoVenda tipo, TDateTime inicio, TDateTime fim, TDateTime cancelada = {})
    {
        Executar(
            "insert into VENDA (CODIGOESCRIT, CODIGOVENDA, TIPOVENDA, DATAVENDA, DATAVENDAFIM, DATACANCELAMENTO) values (1, :C, :T, :I, :F, :X)",
            {codigo, tipo, inicio, fim, cancelada ? Variant(cancelada) : Variant()});
        Executar("insert into VENDAIMOVEL (CODIGOESCRIT, CODIGOVENDA, CODIGOIMOVEL) values (1, :C, 10)", {codigo});
    }
};

}

TEST_F(Imovel, IsLetWhileAContractRuns)
{
    EXPECT_FALSE(EHImovelLocado(Escrit, Casa));
    EXPECT_EQ(DataFinalContratoLocacao(Escrit, Casa), TDateTime());
    // Three running contracts, ending on June 1, 2 and 3.
    for (const int contrato : {1, 2, 3}) {
        Executar("insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, BAIXADO) values (1, :C, 10, '0')", {contrato});
        Executar("insert into CONTRATOLOCACAO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOCONTRATOLOCACAO, DTCONTRATOFIM) values (1, :C, 1, :F)",
                 {contrato, Dia(contrato)});
    }
    // The extended end replaces the contract's own: contract 1 now runs to June 20 instead of June
    // 1 and so ends last of the three.
    Executar("update CONTRATOLOCACAO set DTVIGFIM = :F where CODIGOCONTRATO = 1", {Dia(20)});
    EXPECT_TRUE(EHImovelLocado(Escrit, Casa));
    EXPECT_EQ(DataFinalContratoLocacao(Escrit, Casa), Dia(20));
    // With contract 1 closed, 2 and 3 remain, and the later of their ends is June 3.
    Executar("update CONTRATO set BAIXADO = '1' where CODIGOCONTRATO = 1");
    EXPECT_EQ(DataFinalContratoLocacao(Escrit, Casa), Dia(3)); // never extended
    Executar("update CONTRATO set BAIXADO = '1'");
    EXPECT_FALSE(EHImovelLocado(Escrit, Casa));
    EXPECT_EQ(DataFinalContratoLocacao(Escrit, Casa), TDateTime());
}

TEST_F(Imovel, IsReservedUntilTheReservationEndsOrIsCancelled)
{
    Venda(1, veReservaVenda, Dia(10), Dia(15));
    Venda(2, veImovel, Dia(1), Dia(30));                 // a sale hides no reservation
    Venda(3, veReservaLocacao, Dia(1), Dia(30), Dia(2)); // cancelled
    // Asked about a single day, a reservation from the 10th to the 15th still holds on the 14th
    // but no longer on its last day.
    EXPECT_TRUE(EHImovelReservado(Escrit, Casa, Dia(14)));
    EXPECT_FALSE(EHImovelReservado(Escrit, Casa, Dia(15)));
    // Asked about a period, both end days count: 1 to 9 stops short, 1 to 10 touches the first
    // day, 15 to 20 touches the last, and 16 to 20 comes too late.
    const std::tuple<int, int, bool> periodos[] = {{1, 9, false}, {1, 10, true}, {12, 13, true}, {15, 20, true}, {16, 20, false}};
    for (const auto &[de, ate, reservado] : periodos)
        EXPECT_EQ(EHImovelReservado(Escrit, Casa, Dia(de), Dia(ate)), reservado) << de;
    // A newer reservation for other days must not hide the first one when the 12th and 13th are
    // asked about.
    Venda(4, veReservaVenda, Dia(20), Dia(25));
    EXPECT_TRUE(EHImovelReservado(Escrit, Casa, Dia(12), Dia(13))) << "the earlier one still holds";
    EXPECT_FALSE(EHImovelReservado(Escrit, 11, Dia(1), Dia(30)));
}

TEST_F(Imovel, NeedsAnOwnerInCharge)
{
    // Creates the person first and then the link to the property, with the kind of link and the
    // in-charge flag as the two things that vary.
    const auto vincular = [&](int pessoa, TTipoGrupoPessoa vinculo, const char *responsavel) {
        Pessoa(pessoa);
        Executar(
            "insert into IMOVELPESSOA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, RESPONSAVEL, PORCENTAGEM) values (1, 10, :P, :V, :R, 50)",
            {pessoa, vinculo, responsavel});
    };
    EXPECT_TRUE(ImovelNaoTemProprietarioValido(Escrit, Casa));
    // Being in charge under another kind of link, or being an owner who is not in charge, does not
    // help; one person has to be both.
    vincular(1, gpAngariador, "1");
    vincular(2, gpProprietario, "0");
    EXPECT_TRUE(ImovelNaoTemProprietarioValido(Escrit, Casa));
    vincular(3, gpProprietario, "1");
    EXPECT_FALSE(ImovelNaoTemProprietarioValido(Escrit, Casa));
}

TEST_F(Imovel, OffersAndLookUps)
{
    // The fixture stores NEGOCIACAO 0, which permits a sale but not a lease. A property that does
    // not exist, such as 11, falls back to tnOutros.
    EXPECT_FALSE(EHNegociacaoLocacaoValida(Escrit, Casa));
    EXPECT_TRUE(EHNegociacaoVendaValida(Escrit, Casa));
    EXPECT_EQ(PegarNegociacaoImovel(Escrit, 11), tnOutros);
    EXPECT_FALSE(EhImovelBaixado(Escrit, Casa));
    Executar("update IMOVEL set BAIXADO = '1'");
    EXPECT_TRUE(EhImovelBaixado(Escrit, Casa));

    // The doubled quote is SQL spelling, so the stored password is x'y. The lookup has to find it
    // by that text, and a password made of SQL words matches nobody and gives null.
    Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIOCOMPL, NOMEUSUARIO, SENHAUSUARIO) values (4, 'Ana', 'ANA', 'x''y')");
    EXPECT_EQ(PegarCodigoUsuarioByLogin("ANA", "x'y"), Variant(4));
    EXPECT_TRUE(PegarCodigoUsuarioByLogin("ANA", "' or '1' = '1").IsNull());

    Pessoa(3);
    Executar(
        "insert into INTERESSADO (CODIGOINTERESSADO, CODIGOPESSOAFIN, TIPONEGOCIACAOCH, CODIGOUSUARIO, DATACADASTRO) values (12, 3, '0', 4, current_date)");
    // The argument is the person's code and the result is the code of the interested party; 0
    // means there is none.
    EXPECT_EQ(PegarInteressado(3), 12);
    EXPECT_EQ(PegarInteressado(5), 0);

    // The selection holds text, which comes back as a number. Once it is cleared the answer is 0.
    Selecao().SetParam("CodigoEscrit", "1");
    EXPECT_EQ(PegarCodigoEscritSelecao(), 1);
    Selecao().LimparSelecao();
    EXPECT_EQ(PegarCodigoEscritSelecao(), 0);
}

TEST_F(Imovel, InvoicesNeedTheOfficesConsent)
{
    // An office without a settings row counts as one that does not consent: one message is shown
    // and EAbort ends the action. After the row is there the call passes and the count of messages
    // stays at one.
    TnRespostas pessoa;
    EXPECT_THROW(ValidarEscritorioPodeGerarNotaFiscal(Escrit), EAbort);
    EXPECT_EQ(pessoa.Perguntas.size(), 1);
    Executar("insert into EMPRESACONFIGURACAO (CODIGOESCRIT, EMITIRNOTALOCACAO) values (1, '1')");
    ValidarEscritorioPodeGerarNotaFiscal(Escrit);
    EXPECT_EQ(pessoa.Perguntas.size(), 1);
}

TEST_F(Imovel, MapFindsTheAddressAsItWasTyped)
{
    TnRespostas pessoa;
    MostrarImovelGoogleMaps(Escrit, Casa);
    // An office that does not exist opens no map, so just one address is recorded for the two
    // calls.
    MostrarImovelGoogleMaps(99, "1");
    ASSERT_EQ(pessoa.Perguntas.size(), 1);
    // Street, complement, number, district, town and state are joined in that order. The number
    // 120-A is cut to 120 and SC is written out as Santa Catarina. Spaces become plus signs, and
    // the ampersand, hash and comma are escaped (%26, %23, %2C) so that they stay part of the
    // search text instead of ending it.
    EXPECT_TRUE(pessoa.Perguntas[0].endsWith(
        "&q=Rua+S%C3%A3o+Jo%C3%A3o+%26+Filhos+-+Bloco+%232%2C+120+-+%C3%81gua+Verde+-+Joinville+-+Santa+Catarina"))
        << pessoa.Perguntas[0].toStdString();
}

TEST_F(Imovel, KeysThatAreInTheOffice)
{
    // The two empty answers differ: no property gives an empty string, while a property without a
    // free key gives "~".
    EXPECT_EQ(PegarChaveDisponivel(Escrit, 0, true), "");
    EXPECT_EQ(PegarChaveDisponivel(Escrit, Casa, true), "~");
    Executar("insert into LOCALCHAVE values (1, 1, 1, 1, 'Quadro')");
    for (int chave = 1; chave <= 8; ++chave)
        Executar("insert into IMOVELCHAVE (CODIGOESCRIT, CODIGOIMOVEL, CODIGOCHAVE, CODIGOLOCALCHAVE) values (1, 10, :C, 1)", {chave});
    // Notes one movement of a key; seq is its number within that key, and dia is a day in June.
    const auto mover = [&](int chave, int seq, TnTipoMovimento tipo, int dia) {
        Executar(
            "insert into IMOVELCHAVEMOVIMENTO (CODIGOESCRIT, CODIGOIMOVEL, CODIGOCHAVE, SEQ, TIPOMOVIMENTO, DATAMOVIMENTO, CODIGOUSUARIO) values (1, 10, :C, :S, :T, :D, 0)",
            {chave, seq, tipo, Dia(dia)});
    };
    // The movements below name user 0. This statement leaves the same row whether or not the
    // database already had that user.
    Executar(
        "update or insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIOCOMPL, NOMEUSUARIO, SENHAUSUARIO) values (0, 'A', 'A', '') matching (CODIGOUSUARIO)");
    mover(1, 1, mvSaida, 1);                            // still away
    mover(2, 1, mvRetorno, 9);                          // returned, but never lent
    mover(3, 1, mvSaida, 1), mover(3, 2, mvRetorno, 1); // lent and returned on one day
    // Ends as lent: the return and the second lending share June 2, and the higher SEQ decides
    // between them.
    mover(4, 1, mvSaida, 1), mover(4, 2, mvRetorno, 2), mover(4, 3, mvSaida, 2);
    mover(5, 1, mvSaida, 1), mover(5, 2, mvRetorno, 3);
    mover(8, 1, mvSaida, 10), mover(8, 2, mvRetorno, 10), mover(8, 3, mvSaida, 5); // an older lending that was noted later
    Executar("update IMOVELCHAVE set DATABAIXA = current_date where CODIGOCHAVE = 6");
    // The latest date decides and SEQ settles a tie, so key 8 is in: its return on June 10
    // outweighs the lending of June 5 that has a higher SEQ. Key 7 has no movements and counts as
    // in, while key 6 is left out because of its DATABAIXA.
    EXPECT_EQ(PegarChaveDisponivel(Escrit, Casa, true), "3; 5; 7; 8");
    // Without the flag for the whole list, just the lowest free key comes back.
    EXPECT_EQ(PegarChaveDisponivel(Escrit, Casa, false), "3");
}

TEST(Property, TextsAndPickLists)
{
    EXPECT_EQ(DescricaoEstadoDoImovel(tiSemiNovo), "Semi Novo");
    // The blank at the end belongs to the returned text, and the comparison is exact.
    EXPECT_EQ(zIriSFuncoes_U::DescricaoTipoEmpreendimento(teEdificio), "Edifício ");
    // A number outside the list of kinds is described as "Outros" too.
    EXPECT_EQ(DescricaoTipoNegociacaoImovel(TTipoNegociacao(9)), "Outros");
    EXPECT_EQ(PegarListaTipoNegociacao(), "Venda=0\r\nLocação=1\r\nVenda e Locação=2\r\nOutros=3");
    // The codes jump from 4 to 6, so the position of an entry in the list can't be used as its
    // code.
    EXPECT_TRUE(NomesValoresTipoImposto().endsWith("\r\nISS=4\r\nISS Retido=6"));
    EXPECT_EQ(NomeCampoImposto(ipIssRetido), "ISSRETIDO");
    EXPECT_EQ(NomeCampoImposto(ipInss), "");
    // Cuts the last level off: 1.01.002 becomes 1.01. A top level, an empty text and a code that
    // ends in a dot all give an empty string.
    const std::pair<const char *, const char *> niveis[] = {{"1.01.002", "1.01"}, {"1", ""}, {"", ""}, {"1.01.", ""}};
    for (const auto &[classificacao, acima] : niveis)
        EXPECT_EQ(TiraNivel(classificacao), acima) << classificacao;
    const std::pair<TnPerModulo, const char *> modulos[] = {{npmnVen, "2;3;0"}, {npmnLoc, "2;3;1"}, {npmnMob, ""}};
    for (const auto &[modulo, negociacoes] : modulos) {
        Programa().Modulo = modulo;
        EXPECT_EQ(TipoNegociacaoCHByModulo(), negociacoes);
    }
    // Puts the shared program settings back to their defaults, as the loop left the last module
    // set.
    Programa() = {};
}

namespace {

// Makes a plain red JPEG in memory. A transformation is stored as orientation data beside the
// pixels, so the stored width and height stay as given and the reader has to turn the picture.
QByteArray Jpeg(int largura, int altura, QImageIOHandler::Transformation posicao = QImageIOHandler::TransformationNone)
{
    QImage imagem(largura, altura, QImage::Format_RGB32);
    imagem.fill(Qt::red);
    QBuffer saida;
    QImageWriter escritor(&saida, "jpg");
    escritor.setTransformation(posicao);
    EXPECT_TRUE(escritor.write(imagem));
    return saida.data();
}

/// An album as the registries keep it: the thumbnail is made when a photo is posted.
struct UmAlbum : testing::Test {
    UmAlbum()
    {
        album.FieldDefs = {{"FOTOGRANDE", ftBlob}, {"FOTOPEQUENA", ftBlob}};
        album.CreateDataSet();
        // Runs before the record is stored, so an exception from the thumbnail stops the post as
        // well.
        album.BeforePost = [](TnClientDataSet &fotos) { CriarFotoPequena(fotos); };
    }
    // Writes the bytes under the given name and returns the full path. The local QFile closes on
    // return, so the content is on disk when the caller opens it.
    QString Gravar(const char *nome, const QByteArray &dados)
    {
        QFile arquivo(pasta.filePath(nome));
        EXPECT_TRUE(arquivo.open(QIODevice::WriteOnly));
        arquivo.write(dados);
        return arquivo.fileName();
    }
    TnClientDataSet album;
    QTemporaryDir pasta;
};

}

TEST_F(UmAlbum, ThumbnailsKeepTheirProportions)
{
    // The longer side becomes 160 and the other follows: 600 x 900 gives 600 * 160 / 900 = 106.7,
    // rounded to 107. For 2000 x 3 the height would be 0.24, and it is raised to 1 so that a
    // picture remains.
    const std::pair<QSize, QSize> fotos[] = {
        {{3200, 2400}, {160, 120}}, {{600, 900}, {107, 160}}, {{500, 500}, {160, 160}}, {{2000, 3}, {160, 1}}};
    for (const auto &[foto, pequena] : fotos) {
        album.Append();
        album["FotoGrande"] = Jpeg(foto.width(), foto.height());
        album.Post();
        const QImage feita = QImage::fromData(album["FotoPequena"].AsBytes(), "jpg");
        EXPECT_EQ(feita.size(), pequena);
        // JPEG is lossy, so the red is compared with a margin and not with exactly 255.
        EXPECT_GT(feita.pixelColor(0, 0).red(), 240);
    }
    album.Edit();
    // Stored as 1600 x 1200 but marked as turned by 90 degrees, so the upright picture is 1200 x
    // 1600 and its thumbnail 120 x 160.
    album["FotoGrande"] = Jpeg(1600, 1200, QImageIOHandler::TransformationRotate90);
    album.Post();
    EXPECT_EQ(QImage::fromData(album["FotoPequena"].AsBytes()).size(), QSize(120, 160)) << "taken upright";
    album.Edit();
    album["FotoGrande"] = QByteArray("isto não é uma foto");
    // Bytes that are no picture make the post throw. The dataset must not stay in edit mode
    // afterwards, and the four records are still there.
    EXPECT_THROW(album.Post(), Exception);
    EXPECT_EQ(album.State(), dsBrowse);
    EXPECT_EQ(album.RecordCount(), 4);
}

TEST_F(UmAlbum, OnlyGoodPhotosAreAdded)
{
    const QByteArray foto = Jpeg(40, 30);
    // Five candidates: a good photo, JPEG bytes under a .png name, text under a .jpg name, a good
    // photo with an upper-case extension, and a path where no file exists. Only the first and
    // fourth may pass.
    const QStringList arquivos = {Gravar("a.jpg", foto), Gravar("b.png", foto), Gravar("falsa.jpg", "texto"), Gravar("c.JPG", foto),
                                  pasta.filePath("sumiu.jpg")};
    TnRespostas pessoa{arquivos.join('\n')};
    // The field tells the function which dataset and column to fill; each accepted file becomes a
    // record of its own.
    SelecionarMultiplasFotosClick(album["FotoGrande"]);
    EXPECT_EQ(album.RecordCount(), 2);
    EXPECT_EQ(album["FotoGrande"].AsBytes(), foto);
    // One prompt for choosing the files and one message that names the refused files together.
    ASSERT_EQ(pessoa.Perguntas.size(), 2);
    for (const char *nome : {"b.png", "falsa.jpg", "sumiu.jpg"})
        EXPECT_TRUE(pessoa.Perguntas[1].contains(nome)) << nome;
    EXPECT_FALSE(pessoa.Perguntas[1].contains("c.JPG"));
}
