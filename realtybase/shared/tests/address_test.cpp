#include "nCadastrosDeTeste.h"
#include "nDialogos.h"
#include "nUtilDB.h"
#include "realtymenuEntidadePessoaEndereco.h"

using namespace realtymenuEntidadeEndereco;
using namespace realtymenuEntidadePessoaEndereco;
using namespace zIriTipos;

namespace {

constexpr int Ana = 1, Bruno = 2;

struct Enderecos : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarMunicipio(40, "Joinville", "SC", 1);
        Executar("insert into BAIRRO values (8, 'ÁGUA verde')");
        for (const int pessoa : {Ana, Bruno})
            Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (:C, 'X', 1)", {pessoa});
    }
    static void Preencher(TnEndereco &endereco, const QString &rua = "Pai d'Água", const QString &cep = "89.200-000")
    {
        endereco.SetDescrTipoLograd("av.");
        endereco.DescrLograd = rua;
        endereco.NomeBairro = "Agua Verde";
        endereco.SiglaEstado = "SC";
        endereco.CodigoMunic = 1;
        endereco.Cep = cep;
        endereco.Numero = 120;
        endereco.Complemento = QString(40, u'x');
    }
    /// Stores an address of the person and answers its key.
    static int Morar(int pessoa, const QString &rua = "Pai d'Água", int seq = 0, bool padrao = false)
    {
        TnPessoaEndereco mora(pessoa, seq, teResidencial);
        Preencher(mora.Endereco, rua);
        mora.AtualizarEnderecoPadrao = padrao;
        mora.AtualizarOuInserirEndereco();
        return mora.Endereco.CodigoEndereco;
    }
    static QString Texto(const QString &sql)
    {
        QStringList linhas;
        const auto dados = ExecutarSQL(sql);
        dados->ForEach([&] {
            QStringList valores;
            for (int i = 0; i < dados->FieldCount(); ++i)
                valores << dados->Fields(i).AsString();
            linhas << valores.join('|');
        });
        return linhas.join('\n');
    }
};

}

TEST(StreetTypes, AreWrittenInFull)
{
    const struct {
        const char *texto, *tipo;
    } casos[] = {{"av", "AVENIDA"},   {"Avinida", "AVENIDA"}, {"r ", "RUA"}, {"R", "R"},
                 {"Est.", "ESTAÇÃO"}, {"Praça", "PRAÇA"},     {" av", " AV"}};
    for (const auto &caso : casos)
        EXPECT_EQ(TnTipoLogradouro::MapearDescrLogradouro(caso.texto), caso.tipo) << caso.texto;
}

TEST_F(Enderecos, TheFirstOneOfAPersonIsItsDefault)
{
    const int casa = Morar(Ana), praia = Morar(Ana, "Beira-Mar");
    EXPECT_NE(casa, praia);
    EXPECT_EQ(Texto("select CODIGOMUNICIPIO, CODIGOBAIRRO, CEP, COMPLEMENTO from ENDERECO"), "40|8|89.200-000|\n40|8|89.200-000|")
        << "the district was there";
    EXPECT_EQ(Texto("select DSTIPOLOGRADORO from TIPOLOGRADORO"), "AVENIDA");
    EXPECT_EQ(Texto("select NOMELOGRADORO from LOGRADORO order by 1"), "Beira-Mar\nPai d'Água") << "as typed";
    EXPECT_EQ(
        Texto(
            "select SEQ, PADRAO, CORRESPODENCIA, NRENDERECO, char_length(COMPLEMENTO), iif(DTCADASTRO = current_date, 1, 0) from PESSOAENDERECO order by SEQ"),
        "1|1|1|120|30|1\n2|0|0|120|30|1");
}

TEST_F(Enderecos, AnEqualOneIsSharedByTwoAndThenCopied)
{
    const int casa = Morar(Ana);
    EXPECT_EQ(Morar(Ana, "PAI D'AGUA"), casa) << "whatever the case and accents";
    EXPECT_EQ(Valor("select count(*) from PESSOAENDERECO"), 1) << "the same address again";
    Executar("update ENDERECO set COMPLEMENTO = 'Bloco A'");
    EXPECT_EQ(Morar(Bruno), casa);
    EXPECT_EQ(Texto("select COMPLEMENTO from ENDERECO"), "Bloco A");
    EXPECT_NE(Morar(Ana), casa) << "the two don't change together";
}

TEST_F(Enderecos, TheDefaultOneCanBeReplaced)
{
    Morar(Ana);
    const int nova = Morar(Ana, "Nova", 0, true);
    EXPECT_EQ(Texto("select CODIGOENDERECO, SEQ from PESSOAENDERECO"), QString("%1|1").arg(nova));
}

TEST_F(Enderecos, ANumberThatThePersonLacksLosesNoAddress)
{
    Morar(Ana, "Primeira", 1, true);
    Morar(Ana, "Segunda", 1);
    Morar(Ana, "Segunda", 1);
    EXPECT_EQ(Texto("select P.SEQ, L.NOMELOGRADORO, P.PADRAO from PESSOAENDERECO P join ENDERECO E on E.CODIGOENDERECO = P.CODIGOENDERECO "
                    "join LOGRADORO L on L.CODIGOLOGRADORO = E.CODIGOLOGRADORO order by 1"),
              "1|Primeira|1\n2|Segunda|0");
}

TEST_F(Enderecos, WithoutItsPartsNothingIsStored)
{
    TnPessoaEndereco mora(Ana, 0, teComercial);
    Preencher(mora.Endereco);
    mora.Endereco.NomeBairro = "  ";
    mora.AtualizarOuInserirEndereco();
    EXPECT_EQ(mora.Endereco.CodigoEndereco, 0);
    EXPECT_EQ(Texto("select 1 from ENDERECO union all select 1 from PESSOAENDERECO"), "");

    mora.Endereco.NomeBairro = "Centro";
    mora.Endereco.CodigoMunic = 99;
    mora.AtualizarOuInserirEndereco();
    EXPECT_EQ(Texto("select CODIGOMUNICIPIO from ENDERECO"), "0") << "an unknown municipality";
}

TEST_F(Enderecos, AFailureLeavesEverythingAsItWas)
{
    const auto cache = ExecutarSQL("select CODIGOBAIRRO, cast('AGUA VERDE' as varchar(100)) NOME from BAIRRO order by 2");
    const int casa = Morar(Ana);
    TnPessoaEndereco mora(Ana, 0, teResidencial);
    Preencher(mora.Endereco, QString(200, u'x'));
    mora.Endereco.CodigoEndereco = casa;
    mora.Endereco.NomeBairro = "Novo";
    mora.Endereco.Numero = 7;
    mora.CdsBairroCache = cache.get();
    TnRespostas respostas;
    mora.AtualizarOuInserirEndereco();
    EXPECT_THAT(respostas.Perguntas.join("|").toStdString(),
                testing::MatchesRegex("Erro ao tentar inserir ou alterar o endereço![^|]*200 caracteres[^|]*"));
    EXPECT_EQ(mora.Endereco.CodigoEndereco, casa);
    EXPECT_EQ(Texto("select NRENDERECO from PESSOAENDERECO"), "120");
    EXPECT_EQ(Texto("select NOMEBAIRRO from BAIRRO"), "ÁGUA verde");
    EXPECT_EQ(cache->RecordCount(), 1) << "nor may a later address use the district's code";

    mora.Endereco.DescrLograd = "Curta";
    mora.AtualizarOuInserirEndereco();
    EXPECT_EQ(Texto("select B.NOMEBAIRRO from ENDERECO E join BAIRRO B on B.CODIGOBAIRRO = E.CODIGOBAIRRO"), "Novo");
    EXPECT_TRUE(cache->FindKey({"NOVO"}));
}
