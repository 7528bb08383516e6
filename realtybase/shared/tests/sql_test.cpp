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
    Executar("insert into IMOVELFOTO (CODIGOESCRIT, CODIGOIMOVEL, SEQ, ORDEM, FOTOGRANDE, COMENTARIO) values (1, 10, 1, 2, 'x', 'Sala')");
    Executar("insert into IMOVELFOTO (CODIGOESCRIT, CODIGOIMOVEL, SEQ, ORDEM, FOTOGRANDE, COMENTARIO) values (1, 10, 2, 1, 'x', 'Frente')");
    Executar("insert into IMOVELFOTO (CODIGOESCRIT, CODIGOIMOVEL, SEQ, ORDEM, FOTOGRANDE, COMENTARIO) values (1, 11, 1, 1, 'x', 'Outro')");
    for (const auto select : {SelectFotoPequenaImovelEmpreend, SelectFotoGrandeImovelEmpreend}) {
        EXPECT_EQ(Comentarios(select(1, 10, 3)), "10001 Frente;10002 Sala;20001 Prédio");
        EXPECT_EQ(Comentarios(select(1, 10, 0)), "10001 Frente;10002 Sala");
        EXPECT_EQ(Comentarios(select(2, 10, 3)), "");
    }
    EXPECT_EQ(Comentarios(SelectFotoPequenaEmpreen(1, 3)), "1 Prédio");
    EXPECT_EQ(Comentarios(SelectFotoGrandeEmpreen(1, 3)), "1 Prédio");
}

TEST_F(Galeria, EveryOtherListOpens)
{
    for (const QString &sql :
         {SelectFotoPequenaImovelVistoria(1, 10, 1), SelectFotoGrandeImovelVistoria(1, 10, 1), SelectFotoPequenaContrato(1, 5),
          SelectFotoGrandeContrato(1, 5), SelectDocumentoPequenoImovel(1, 10), SelectDocumentoGrandeImovel(1, 10)})
        EXPECT_EQ(Comentarios(sql), "") << sql.toStdString();
}

TEST_F(Galeria, CountsTheRoomsOfEachKind)
{
    const struct {
        int codigo, tipo;
        const char *nome;
    } comodos[] = {{4, 5, "Suíte"}, {5, 3, "Quarto"}, {6, 3, "Quarto de hóspedes"}};
    for (const auto &comodo : comodos)
        Executar("insert into COMODOS (CODIGOCOMODOS, TIPOSCOMODOS, DSCOMODOS) values (:C, :T, :N)",
                 {comodo.codigo, comodo.tipo, comodo.nome});
    int seq = 0;
    for (const int comodo : {5, 6, 5, 4})
        Executar("insert into IMOVELCOMODOS (CODIGOESCRIT, CODIGOIMOVEL, CODIGOCOMODOS, SEQ) values (1, 10, :C, :S)", {comodo, ++seq});
    const auto resumo = ExecutarSQL(SelectTipoComodosImovel(), {1, 10});
    QStringList quantias;
    resumo->ForEach([&] { quantias << (*resumo)["QUANTIA"].AsString() + ' ' + (*resumo)["TIPOSCOMODOS_"].AsString(); });
    EXPECT_EQ(quantias.join(", "), "1 Suíte(s), 3 Quarto(s)");
    EXPECT_TRUE(ExecutarSQL(SelectTipoComodosImovel(), {1, 11})->IsEmpty());
    EXPECT_EQ(ExecutarSQL("select " + CaseTiposComodos("") + "from COMODOS order by CODIGOCOMODOS")->Fields(0).AsString(), "Suíte(s)");
}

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
