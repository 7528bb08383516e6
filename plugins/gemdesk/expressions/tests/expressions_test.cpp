/*
 * Calls the functions that field rules use by their names and compares what they return as text.
 * Rows are first written with Executar, then Chamar passes text arguments and reads the answer.
 * The proposals also depend on the company and establishment held in Selecao, so that test sets
 * them step by step.
 */
#include "nCertificadosDeTeste.h"
#include "nEscritorioContabil.h"

namespace {

class Expressoes : public EscritorioContabil {
protected:
    // The name must be registered, because what Procurar finds is dereferenced at once. AsString
    // lets numbers be compared with literals, so 4 decimals read "4".
    static QString Chamar(const char *nome, const QStringList &argumentos = {})
    {
        return (*FieldExpressionFunctions().Procurar(nome))(argumentos).AsString();
    }
};

}

TEST_F(Expressoes, MasksAndCurrenciesAreReadByTheirCodes)
{
    Executar("update MUNICIPIO set MASCINSCRMUNIC = '99.9'");
    Executar("insert into CFGEMPRESAGEM (CODIGOEMPRESA, MASCGRUPOPRODUTO) values (1, '9.9')");
    Executar("insert into MOEDA (CODIGOMOEDA, NOMEMOEDA, TIPOCOTACAO, NUMERODECIMAL) values (1, 'UFIR', 2, 4)");
    // An unmatched code gives an empty text or a fallback, not an error: currency 9 has no row
    // here and answers 1 and 0. The third argument "a mais" is surplus and changes nothing.
    const std::tuple<const char *, QStringList, const char *> casos[] = {
        {"MASCARAINSCRMUNIC", {"SC", "1", "a mais"}, "99.9"},
        {"MASCARAINSCRMUNIC", {"PR", "1"}, ""},
        {"MASCARAINSCRESTAD", {"XX"}, ""},
        {"PEGARMASCARANCM", {"1"}, "9999.99.99"},
        {"PEGARMASCARACLASSIFGRUPOPROD", {"1"}, "9.9"},
        {"PEGARMASCARANCM", {"2"}, ""},
        {"PEGARTIPODATACOTACAOMOEDA", {"1"}, "3"},
        {"PEGARTIPODATACOTACAOMOEDA", {"x"}, "2"},
        {"PEGARTIPODATACOTACAOMOEDA", {"9"}, "1"},
        {"PEGARCASASDECIMAISMOEDA", {"1"}, "4"},
        {"PEGARCASASDECIMAISMOEDA", {"9"}, "0"},
        {"PEGARANOATUAL", {}, "2024"},
    };
    for (const auto &[nome, argumentos, resultado] : casos)
        EXPECT_EQ(Chamar(nome, argumentos), resultado) << nome;
    EXPECT_THROW(Chamar("MASCARAINSCRMUNIC", {"SC"}), EnParserError);
}

TEST_F(Expressoes, ACertificateSaysWhoseItIs)
{
    const TnCertificadosDeTeste certificados;
    const auto ler = [&](const char *subject) {
        // The certificate ends at noon, yet only the date may come back. The serial goes in lower
        // case, so the search can't depend on case.
        const QString serial =
            certificados.Adicionar(CriarCertificadoDeTeste(subject, Date(), EncodeDate(2025, 3, 4) + 0.5)).SerialNumber.toLower();
        QStringList valores;
        for (const char *campo : {"outro", "INSCRICAO", "TipoInscricao", "datavencimento"})
            valores << Chamar("VALORCAMPOCERTIFDIGITAL", {serial, campo});
        return valores.join(u'|');
    };
    // Fourteen digits after the colon give type 1 and eleven give type 2. Without a number the
    // registration is empty and the type is still 2.
    EXPECT_EQ(ler("CN=AURORA LTDA:11222333000181, OU=Teste, C=BR"), "AURORA LTDA|11.222.333/0001-81|1|04/03/2025");
    EXPECT_EQ(ler("CN=ANA:52998224725, OU=Teste, C=BR"), "ANA|529.982.247-25|2|04/03/2025");
    EXPECT_EQ(ler("CN=RUI, E=rui@example.org, OU=Teste"), "RUI||2|04/03/2025");
    EXPECT_EQ(Chamar("VALORCAMPOCERTIFDIGITAL", {"FF", "INSCRICAO"}), "");
}

TEST_F(Expressoes, ProposalsFollowTheRegimeOfTheChosenEstablishment)
{
    const auto propostas = [] {
        QStringList valores;
        for (const char *nome :
             {"CSTENT", "TIPOCREDITO", "TIPODEBITO", "TIPORECEITA", "ALIQPISENT", "ALIQPISSAI", "ALIQCOFINSENT", "ALIQCOFINSSAI"})
            valores << Chamar(QByteArray("GET") + nome + "INDINCTRIB");
        return valores.join(u'|');
    };
    EXPECT_EQ(ErroDe(propostas), "CODIGOEMPRESA não informado no F7");
    Selecao().SetParam("CodigoEmpresa", 1);
    EXPECT_EQ(ErroDe(propostas), "CODIGOESTAB não informado no F7");
    Selecao().SetParam("CodigoEstab", 1);
    Executar("insert into OPCAOEFD (CODIGOEMPRESA, CODIGOESTAB, DATAEFD, INDINCTRIB, APURAEFD) values (1, 1, '2020-01-01', 1, '1')");
    EXPECT_EQ(propostas(), "50|4.3.07.01|4.3.05.01|47|1.65|1.65|7.6|7.6");
    Executar("update OPCAOEFD set INDINCTRIB = 2");
    EXPECT_EQ(propostas(), "70|4.3.07.00|4.3.05.51|59|0|0.65|0|3");
    // Establishment 0 counts as chosen but has no OPCAOEFD row, so the fallback codes and zero
    // rates appear instead of an error.
    Selecao().SetParam("CodigoEstab", 0);
    EXPECT_EQ(propostas(), "70|4.3.07.00|4.3.05.00||0|0|0|0");
}
