/*
 * Runs rule texts through TnExpressaoCampo. Building the object parses the text and refuses
 * malformed ones; Avaliar then computes the value, asking a callback for the fields by name. Here
 * the callback comes from Campos and reads a map, while functions such as JUNTAR come from a
 * shared registry that the fixture fills before each test and clears afterwards. Permite is the
 * other way in: it tests a single value against a constraint.
 */
#include "nExcecoes.h"
#include "nExpressaoCampo.h"
#include <gtest/gtest.h>

namespace {

using Registro = std::map<QString, Variant>;

// The callback keeps a reference, so the map must outlive it. Names are looked up in upper case,
// which means the keys of a Registro must be upper case too. An absent field throws, unlike one
// that is present with a missing value.
auto Campos(const Registro &registro)
{
    return [&registro](const QString &nome) {
        const auto campo = registro.find(nome.toUpper());
        if (campo == registro.end())
            throw EDatabaseError("Campo " + nome);
        return campo->second;
    };
}

Variant Avaliar(const QString &texto, const Registro &registro) { return TnExpressaoCampo(texto).Avaliar(Campos(registro)); }

class FieldExpression : public testing::Test {
protected:
    void SetUp() override
    {
        FieldExpressionFunctions().RegisterFunction(
            "FORMSTATE", [](const QStringList &args) { return args.value(0) == "nZovDMUsuario" ? "dsInsert" : "dsBrowse"; });
        FieldExpressionFunctions().RegisterFunction("JUNTAR", [](const QStringList &args) { return args.join('|'); });
    }
    // The registry outlives the fixture, so functions left in it would be visible to later tests.
    void TearDown() override
    {
        FieldExpressionFunctions().UnregisterFunction("FORMSTATE");
        FieldExpressionFunctions().UnregisterFunction("JUNTAR");
    }
};

}

TEST_F(FieldExpression, RulesOfTheRegistries)
{
    const Registro nada = {{"X", {}}};
    const Registro sc = {{"TIPO", 2}, {"SIGLAESTADO", "SC"}, {"CODIGOMUNIC", 90}};
    const Registro usuario = {{"PELVOAUTH", "chave"}, {"PELVOCONSULTARDOCSRECEBIDOS", "1"}, {"PELVOINTERVCONSULTAS", 25}};
    const Registro semChave = {{"PELVOAUTH", ""}, {"PELVOCONSULTARDOCSRECEBIDOS", "0"}, {"PELVOINTERVCONSULTAS", 25}};
    const Registro debito = {{"CODIGOIMPOSTO", 1708}, {"VARIACAOIMPOSTO", 1}, {"DATALCTOCTR", EncodeDate(2024, 5, 31)},
                             {"VALORREAL", 150.75},   {"VALORINDEVIDO", {}},  {"CODIGOEMPRESA", 7},
                             {"CODIGOESTAB", 1}};
    const Registro semData = {{"CODIGOIMPOSTO", 1708}, {"VARIACAOIMPOSTO", 1}, {"DATALCTOCTR", TDateTime()}};
    // The IF ends in an empty third argument, which stands for a missing value: semData has an
    // empty date, the AND fails and the result is missing.
    const char *sugestao = "IF(AND([MAIORQUE(CODIGOIMPOSTO, 0), MAIORQUE(VARIACAOIMPOSTO, 0), NOT(VAZIO(DATALCTOCTR))]), "
                           "EXTERNO(\"JUNTAR\", [CODIGOIMPOSTO, VARIACAOIMPOSTO, DATALCTOCTR]), )";
    const char *intervalo = "IF( AND([ IN( FORMSTATE(\"nZovDMUsuario\") , [ \"dsInsert\" , \"dsEdit\" ] ) , NOT( VAZIO( PELVOAUTH ) ) , "
                            "IGUAL( PELVOCONSULTARDOCSRECEBIDOS , 1 ) ]) , 10 , IF( OR([ VAZIO( PELVOAUTH ) , "
                            "IGUAL( PELVOCONSULTARDOCSRECEBIDOS , 0 ) ]) , \"\" , PELVOINTERVCONSULTAS ) )";
    // The rows with X fix how a missing value behaves: it equals an empty text but not 0, and is
    // neither greater than -1 nor less than 1. In SUBTRAIR it counts as 0, so 150.75 stays 150.75.
    const struct {
        const char *texto;
        const Registro &registro;
        Variant valor;
    } casos[] = {
        {"IN(TIPO, [1,2])", sc, true},
        {"NOT(IN(TIPO, [1]))", sc, true},
        {"CASE( TIPO , [ 1 , 2 ], [ \"999.999.999-99\" , \"99.999.999/9999-99\" ], \"\")", sc, "99.999.999/9999-99"},
        {"CASE( CODIGOMUNIC , [ 1 , 2 ], [ \"a\" , \"b\" ], \"\")", sc, ""},
        {"IF( OR([ VAZIO( SIGLAESTADO ) , VAZIO( CODIGOMUNIC )]) , \"\" , EXTERNO(\"JUNTAR\" , [SIGLAESTADO, CODIGOMUNIC]) )", sc, "SC|90"},
        {"externo(\"juntar\", [])", nada, ""},
        {"JUNTAR(1, EXTERNO(\"JUNTAR\", [2, 3]), false)", nada, "1|2|3|0"},
        {"IGUAL ( FORMSTATE(\"nZovDMUsuario\") , \"dsInsert\" )", nada, true},
        {"FORMSTATE(\"nZovDMEstado\") = \"dsInsert\"", nada, false},
        {"DIFERENTE(X,1)", nada, true},
        {"IGUAL(X, 0)", nada, false},
        {"IGUAL(X, \"\")", nada, true},
        {"MAIORQUE(X, -1)", nada, false},
        {"MENORQUE(X, 1)", nada, false},
        {"VAZIO(0)", nada, false},
        {"SUBTRAIR(VALORREAL, VALORINDEVIDO)", debito, 150.75},
        {sugestao, debito, "1708|1|31/05/2024"},
        {sugestao, semData, {}},
        {intervalo, usuario, 10},
        {intervalo, semChave, ""},
        {"IF( VAZIO( PELVOAUTH ) , \"0\" , PELVOCONSULTARDOCSRECEBIDOS )", semChave, "0"},
        {"'Caixa d''água'", nada, "Caixa d'água"},
        {"'01'", nada, "01"},
        {"0", nada, 0},
        {"-1", nada, -1},
        {"", nada, {}},
        {"1234567890123456789", nada, 1234567890123456789},
    };
    for (const auto &caso : casos) {
        const Variant valor = Avaliar(caso.texto, caso.registro);
        EXPECT_EQ(valor, caso.valor) << caso.texto;
        // Equality alone is too lenient, since a number equals a text that holds it: '01' would
        // pass for 1. Comparing the texts tells them apart.
        EXPECT_EQ(valor.AsString(), caso.valor.AsString()) << caso.texto;
    }
}

TEST_F(FieldExpression, ARuleSaysWhichFieldsItDependsOn)
{
    const TnExpressaoCampo regra("IF(VAZIO(CertifDigital), Nome, EXTERNO(\"X\", [CERTIFDIGITAL, \"TEXTO\"]))");
    // A name counts once whatever its case, in the spelling met first. Quoted texts and function
    // names are left out.
    EXPECT_EQ(regra.Nomes(), QStringList({"CertifDigital", "Nome"}));
    EXPECT_TRUE(TnExpressaoCampo().Vazia());
    EXPECT_FALSE(TnExpressaoCampo("''").Vazia());
}

TEST_F(FieldExpression, OnlyTheBranchTakenIsComputed)
{
    const Registro registro = {{"A", 1}};
    // FALTA is not in the record and throws when read, so a result proves that its branch was not
    // computed. In the last AND, A is true and FALTA has to be read.
    EXPECT_EQ(Avaliar("IF(A = 1, 'x', FALTA)", registro), "x");
    EXPECT_EQ(Avaliar("CASE(A, [1, FALTA], ['x', FALTA], FALTA)", registro), "x");
    EXPECT_EQ(Avaliar("OR([A, FALTA])", registro), true);
    EXPECT_EQ(Avaliar("AND([NOT(A), FALTA])", registro), false);
    EXPECT_THROW(Avaliar("AND([A, FALTA])", registro), EDatabaseError);
}

TEST_F(FieldExpression, ConstraintsSpeakOfTheFieldUnderAnyName)
{
    // Campo, x and value all stand for the value under test. A missing value passes the first
    // constraint although an empty text does not, and the number 0 matches the text '0'.
    const struct {
        const char *restricao;
        Variant valor;
        bool permite;
    } casos[] = {
        {"Campo = '1' or Campo = '0'", "1", true},
        {"Campo = '1' or Campo = '0'", 0, true},
        {"Campo = '1' or Campo = '0'", "2", false},
        {"Campo = '1' or Campo = '0'", "", false},
        {"Campo = '1' or Campo = '0'", {}, true},
        {"x >= 0 and x <= 9999", 9999, true},
        {"x >= 0 and x <= 9999", 10000, false},
        {"x > 0", 0.01, true},
        {"value in (1,2)", 2, true},
        {"value in (1,2)", 3, false},
        {"not value in (1,2)", 3, true},
        {"x > 1 or x = 0 and x < 0", 0, false},
        {"", 5, true},
    };
    for (const auto &caso : casos)
        EXPECT_EQ(TnExpressaoCampo(caso.restricao).Permite(caso.valor), caso.permite)
            << caso.restricao << " " << caso.valor.AsString().toStdString();
}

TEST_F(FieldExpression, MistakesAreRefused)
{
    const Registro registro = {{"NOME", "Ana"}};
    // These fail while being built, before any field is asked for; CASE, for one, needs two lists
    // of equal length.
    for (const char *texto :
         {"IF(1)", "IGUAL(1)", "CASE(1, [1,2], [1])", "CASE(1, 1, 1)", "IN(1, [1)", "[1, , 2]", "VAZIO()", "x = 1 = 2", "§"})
        EXPECT_THROW(TnExpressaoCampo{texto}, EnParserError) << texto;
    // These go through Avaliar as well: an unknown function, or Ana where a number or a condition
    // is needed, must surface as EnParserError.
    for (const char *texto : {"EXTERNO(\"NADA\", [])", "EXTERNO()", "SUBTRAIR(NOME, 1)", "IF(NOME, 1, 2)"})
        EXPECT_THROW(Avaliar(texto, registro), EnParserError) << texto;
}
