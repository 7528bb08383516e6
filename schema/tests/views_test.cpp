/*
 * Checks the views, procedures and functions of the database by reading one value per query as
 * text or number and comparing it with a result worked out by hand. Several columns are often
 * glued into one text, so a single comparison covers them. The last two tests change rows of
 * VERSAO and reopen the database through nDMConexao to see how opening it reacts.
 */
#include "nBancoDeTeste.h"
#include "nBancoNovo.h"
#include "nExcecoes.h"

namespace {

class Consultas : public BancoDeTeste {
protected:
    static QString Texto(const QString &sql) { return Valor(sql).AsString(); }

    /// A tenant who lives at Rua Água Verde, 12.
    static void CriarInquilino()
    {
        // No code is given, so the database assigns 1, which the address below relies on.
        Executar("insert into MUNICIPIO (SIGLAESTADO, NOMEMUNIC) values ('SC', 'Blumenau')");
        Executar("insert into BAIRRO values (1, 'Velha')");
        Executar("insert into LOGRADORO values (1, 'Água Verde')");
        Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
        Executar("insert into ENDERECO values (1, 1, 1, 1, 1, '89.036-200', '', '')");
        Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (7, 'Ana', 1)");
        Executar(
            "insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, NRENDERECO, COMPLEMENTO) values (7, 1, 1, '12', 'casa 2')");
        // Group 2 makes the person appear in PESSOAINQUILINO and not in PESSOAPROPRIETARIO.
        Executar("insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA) values (7, 2)");
    }
};

TEST_F(Consultas, Addresses)
{
    CriarInquilino();
    EXPECT_EQ(Texto("select ENDERECO1 || '|' || ENDERECO2 || '|' || NOMEMUNICIPIO || '|' || NOMEMUNIC from VENDERECO"),
              "Rua Água Verde|Velha - Blumenau/SC|Blumenau|Blumenau");
    EXPECT_EQ(Texto("select ENDERECO from PESSOAINQUILINO"), "Rua Água Verde, 12 casa 2 - Velha - Blumenau/SC");
    EXPECT_EQ(Texto("select count(*) from PESSOAPROPRIETARIO"), "0");

    // An address whose town isn't known keeps its row.
    Executar("insert into ENDERECO values (2, 0, 1, 1, 1, '', '', '')");
    // Town 0 has no row to join, so the part " - town/state" is left out and only the district
    // remains.
    EXPECT_EQ(Texto("select ENDERECO2 from VENDERECO where CODIGOENDERECO = 2"), "Velha");
}

TEST_F(Consultas, PersonsMailAddresses)
{
    CriarInquilino();
    const QString emails = "select EP.EMAILS from EMAILSPESSOAFINANCEIRO(7) EP";
    EXPECT_TRUE(Valor(emails).IsNull());
    // Type 0 is a phone number and must be left out; types 7 and 9 are both mail addresses and are
    // joined with "; ". Before these inserts the result is null, not an empty text.
    for (const auto &[codigo, tipo, valor] : {std::tuple(1, 0, "47 3333"), std::tuple(2, 7, "ana@x.com"), std::tuple(3, 9, "casa@x.com")})
        Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (7, ?, ?, ?)",
                 {codigo, tipo, valor});
    EXPECT_EQ(Texto(emails), "ana@x.com; casa@x.com");
}

TEST_F(Consultas, PhotosOfAPropertyComeBeforeThoseOfItsDevelopment)
{
    CriarInquilino();
    Executar("insert into ESCRITORIO (CODIGOESCRIT) values (1)");
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 1, 'Apartamento')");
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (1, 3)");
    Executar(
        "insert into IMOVEL (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, NEGOCIACAO) values (1, 5, 1, 1, '12', 1)");
    Executar("insert into IMOVELFOTO (CODIGOESCRIT, CODIGOIMOVEL, SEQ, ORDEM, FOTOGRANDE) values (1, 5, 1, 2, 'a')");
    Executar("insert into EMPREENDIMENTOFOTO (CODIGOESCRIT, CODIGOEMPREEND, SEQ, FOTOGRANDE) values (1, 3, 4, 'b')");
    // The view numbers photos of a property from 10000 and those of a development from 20000,
    // which puts the former first: ORDEM 2 gives 10002, and SEQ 4 gives 20004. The code that
    // doesn't apply is null, hence the empty places in "10002:5:" and "20004::3".
    EXPECT_EQ(
        Texto("select list(SEQ || ':' || coalesce(CODIGOIMOVEL, '') || ':' || coalesce(CODIGOEMPREEND, '')) from VFOTOIMOVELEMPREEND"),
        "10002:5:,20004::3");
}

TEST_F(Consultas, StockOfAnInputAtADate)
{
    Executar("insert into ESCRITORIO (CODIGOESCRIT) values (1)");
    Executar("insert into INSUMO (CODIGOINSUMO) values (1)");
    Executar("insert into ESTOQUE (CODIGOESCRIT, CODIGOESTOQUE) values (1, 1)");
    // Type -1 adds to the stock and type 1 takes from it. The day asked for is included: 10.5 on
    // May 2, then 10.5 - 4 = 6.5 on May 3. The movement of May 4 lies after both dates and must
    // not count.
    for (const auto &[codigo, dia, tipo, quantidade] :
         {std::tuple(1, "2024-05-01", -1, 10.5), std::tuple(2, "2024-05-03", 1, 4.0), std::tuple(3, "2024-05-04", -2, 1.0)})
        Executar(
            "insert into ESTOQUEMOVIMENTO (CODIGOESCRIT, CODIGOESTOQUE, CODIGOMVTOESTOQUE, CODIGOINSUMO, DATAMVTOESTOQUE, TIPOMVTOESTOQUE, "
            "QUANTIDADEMVTO) values (1, 1, ?, 1, ?, ?, ?)",
            {codigo, dia, tipo, quantidade});
    EXPECT_EQ(Valor("select SALDO from SALDOINSUMODATA(1, 1, 1, date '2024-05-02')").AsFloat(), 10.5);
    EXPECT_EQ(Valor("select SALDO from SALDOINSUMODATA(1, 1, 1, date '2024-05-03')").AsFloat(), 6.5);
    EXPECT_EQ(Valor("select SALDO from SALDOINSUMODATA(1, 1, 2, date '2024-05-03')").AsFloat(), 0);
}

TEST_F(Consultas, Functions)
{
    // F_COLLATEBR ignores case and accents and can be called as a function or selected from as a
    // procedure. ADD_MONTHS drops the fraction of the months, so 12.9 counts as 12, and keeps to
    // the end of the month: January 31 plus 1 gives February 29, and February 28, 2023 plus 12
    // gives February 29, 2024.
    const char *casos[][2] = {
        {"select count(*) from ESTADO where F_COLLATEBR(NOMEESTADO) = F_COLLATEBR('sao PAULO')", "1"},
        {"select count(*) from ESTADO where F_COLLATEBR(NOMEESTADO) containing F_COLLATEBR('PARA')", "3"}, // Pará, Paraná, Paraíba
        {"select SIGLAESTADO from ESTADO where (select RESULT from F_COLLATEBR(NOMEESTADO)) = (select RESULT from F_COLLATEBR('goias'))",
         "GO"},
        {"select SUBSTR('04.02.99', 1, 5) from RDB$DATABASE", "04.02"},
        {"select cast(ADD_MONTHS(date '2024-01-31', 1) as varchar(10)) from RDB$DATABASE", "2024-02-29"},
        {"select cast(ADD_MONTHS(date '2023-02-28', 12.9) as varchar(10)) from RDB$DATABASE", "2024-02-29"},
        {"select cast(ADD_MONTHS(date '2024-05-15', -3) as varchar(10)) from RDB$DATABASE", "2024-02-15"},
    };
    for (const auto &[sql, esperado] : casos)
        EXPECT_EQ(Texto(sql), esperado) << sql;
}

TEST_F(Consultas, EachProductFindsAMunicipalityItsWay)
{
    Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values ('SC', 40, 'Blumenau')");
    Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNICIPIO, NOMEMUNIC) values ('SC', 8, 'Gaspar')");
    Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNICIPIO, NOMEMUNIC) values ('PR', 9, 'Lapa')");
    // Whichever code is left out gets filled in. CODIGOMUNIC counts within a state, so Gaspar gets
    // 41 after 40 in SC and Lapa starts at 1 in PR. The inner order by fixes the order in which
    // list joins the rows.
    EXPECT_EQ(
        Texto("select list(SIGLAESTADO || CODIGOMUNIC || '=' || CODIGOMUNICIPIO) from (select * from MUNICIPIO order by CODIGOMUNICIPIO)"),
        "SC40=1,SC41=8,PR1=9");
}

TEST_F(Consultas, ADatabaseThatHasGrownCountsItsIndexesAgain)
{
    const TnConfigBanco config = nDMConexao.Config();
    const auto reabrir = [&] {
        nDMConexao.Desconectar();
        nDMConexao.Conectar(config, AbrirBancoDoSistema(config));
        return Texto("select cast(RDB$STATISTICS as numeric(9,2)) from RDB$INDICES where RDB$INDEX_NAME = 'PKBAIRRO'");
    };
    // Four different codes give the primary key a selectivity of 1 / 4 = 0.25, but the stored
    // statistic shows that only after a recount.
    for (int i = 1; i <= 4; ++i)
        Executar(QString("insert into BAIRRO (CODIGOBAIRRO, NOMEBAIRRO) values (%1, 'Centro')").arg(i));
    const QString antes = reabrir();
    // Row E holds the size that opening compares with; halving it makes the database look twice as
    // large, which is enough for a recount.
    Executar("update VERSAO set DADO = DADO / 2 where CHAVE = 'E'"); // as if it had been half as large
    EXPECT_EQ(reabrir(), "0.25");
    EXPECT_NE(antes, "0.25") << "a few rows are no reason";
}

TEST_F(Consultas, ADatabaseOfAnotherVersionIsRefusedAndTheOlderSideNamed)
{
    const TnConfigBanco config = nDMConexao.Config();
    for (const auto &[diferenca, versao, antigo] : {std::tuple{256, "1.11.1.0", "Atualize o programa"}, {-65536, "1.10.0.0", "é ele"}}) {
        Executar(QString("update VERSAO set DADO = 17498112 + %1 where CHAVE = 'B'").arg(diferenca));
        nDMConexao.Desconectar();
        EXPECT_THAT([&] { AbrirBancoDoSistema(config); },
                    testing::ThrowsMessage<EDatabaseError>(
                        testing::AllOf(testing::HasSubstr(versao), testing::HasSubstr("1.11.0.0"), testing::HasSubstr(antigo))));
        // Connects without AbrirBancoDoSistema, which would refuse the altered version, so that
        // the next round can write to VERSAO again.
        nDMConexao.Conectar(config);
    }
}

}
