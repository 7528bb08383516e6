/*
 * Exercises the formula parser from the outside: variables and functions are registered on it
 * under names, a formula text is executed or only checked, and the resulting number or error
 * message is compared. Fields stay tied to the registered variables, so later assignments show up
 * in later executions. Error texts are compared in full or by their ending, which makes their
 * wording and the positions in them, counted from 1, part of the contract. User functions receive
 * the parser itself and can therefore reach its Owner or execute further formulas.
 */
#include "nExcecoes.h"
#include "nMathParser.h"
#include "nVariant.h"
#include <gtest/gtest.h>

namespace {

// An empty result means that the formula ran, so callers compare with "" to ask whether there was
// an error. Other exception types pass through and fail the test.
QString Erro(TnMathParser &parser, const QString &formula)
{
    try {
        parser.Execute(formula);
    } catch (const EnParserError &erro) {
        return erro.Message();
    }
    return {};
}

}

TEST(MathParser, FormulasReadTheCurrentValues)
{
    Variant contabil = 1000.0, icms = 120.5, vazio;
    TnMathParser parser;
    parser.RegisterField("vlrContabil", contabil);
    parser.RegisterField("vlrICMS", icms);
    parser.RegisterField("vlrPedagio", vazio);
    // IF evaluates just the branch it takes: with vlrPedagio empty, and so counted as 0, the
    // division by it is not reached. Likewise the left side of the "or" is already true, so 1 / 0
    // is skipped. Comma and semicolon both separate arguments: MAX gives 130, MIN(3, 2) gives 2,
    // hence 128.
    const struct {
        const char *formula;
        double valor;
    } casos[] = {
        {"vlrContabil", 1000},
        {"VLRCONTABIL-vlricms", 879.5},
        {"2 + 3 * 4", 14},
        {"(2 + 3) * 4", 20},
        {"10 - 4 - 3", 3},
        {"100 / 5 / 2", 10},
        {"-vlrICMS + +0.5", -120},
        {"2 * -3", -6},
        {".5 + 1.25", 1.75},
        {"vlrPedagio * 2", 0},
        {"", 0},
        {"  ", 0},
        {"IF(vlrICMS > 100 and vlrPedagio = 0, vlrContabil, 0)", 1000},
        {"IF(vlrPedagio = 0, 0, vlrContabil / vlrPedagio)", 0},
        {"IF(0.1 + 0.2 = 0.3, 1, 2)", 1},
        {"IF(not 2 <> 2 or 1 / 0 > 1, 7, 8)", 7},
        {"MAX(vlrICMS; 5, 130) - MIN(3, ABS(-2))", 128},
    };
    for (const auto &caso : casos)
        EXPECT_DOUBLE_EQ(parser.Execute(caso.formula), caso.valor) << caso.formula;

    // Assigned after registration: 1000 - 200 = 800 comes out only if the parser reads the
    // variable at each execution instead of keeping a copy.
    icms = 200.0;
    EXPECT_EQ(parser.Execute("vlrContabil - vlrICMS"), 800);
    // Names are matched without regard to case, and a removed name can be registered again for
    // another variable: 1000 - 1000 = 0.
    parser.UnregisterField("VLRICMS");
    EXPECT_NE(Erro(parser, "vlrContabil - vlrICMS"), "");
    parser.RegisterField("vlrICMS", contabil);
    EXPECT_EQ(parser.Execute("vlrContabil - vlrICMS"), 0);
}

TEST(MathParser, MistakesNameTheirPlace)
{
    Variant zero = 0, texto = "A1", enorme = 1e300;
    TnMathParser parser;
    parser.RegisterField("vlrZero", zero);
    parser.RegisterField("Parcela", texto);
    parser.RegisterField("Enorme", enorme);
    // The position is where the offending part begins: in "vlrZero * 0,5" the comma is character
    // 12. A division by zero points at the divisor, an overflow at the operator.
    const struct {
        const char *formula, *fim;
    } casos[] = {
        {"vlrZero +", "no fim: falta um valor."},
        {"(1 + 2", "no fim: falta \")\"."},
        {"1 + * 2", "posição 5: falta um valor."},
        {"1 2", "posição 3: falta um operador."},
        {"vlrZero * 0,5", "posição 12: as casas decimais levam ponto, não vírgula."},
        {"1.234.567", "posição 1: \"1.234.567\" não é um número."},
        {"5 / vlrZero", "posição 5: divisão por zero."},
        {"1 + vlrIcm", "posição 5: \"vlrIcm\" não é um campo nem uma função."},
        {"fpa(1)", "posição 1: a função \"fpa\" não existe."},
        {"1 + ABS(1, 2)", "posição 5: ABS não aceita 2 argumento(s)."},
        {"MAX(1,)", "posição 7: falta um valor."},
        {"1 + Parcela", "posição 5: \"A1\" não é um número válido."},
        {"Enorme * Enorme", "posição 8: o resultado é grande demais."},
        {"'abc", "posição 1: falta fechar as aspas."},
    };
    for (const auto &caso : casos)
        EXPECT_EQ(Erro(parser, caso.formula), QString("Expressão \"%1\", %2").arg(caso.formula, caso.fim));
}

TEST(MathParser, AFormulaIsCheckedBeforeThereAreValues)
{
    Variant vazio;
    TnMathParser parser;
    parser.RegisterField("vlrVenda", vazio);
    // Throws whenever it is called, so the formulas below pass only if checking does not run user
    // functions. The last two numbers are the fewest and the most arguments accepted.
    parser.RegisterUserFunction("fpa", [](auto &, auto &) -> double { throw EConvertError("sem linha"); }, 1, 2);
    for (const char *certa : {"", "100 / vlrVenda", "fpa(1) / fpa(2, 'S')", "IF(vlrVenda > 0, 1, )"})
        EXPECT_NO_THROW(parser.Conferir(certa)) << certa;
    // Checking also looks where execution would not go: fpb is unknown although IF(0, ...) would
    // skip it.
    for (const char *errada : {"vlrVenda +", "IF(1, 2, vlrVnda)", "0 * (1 + fpa(1, 2, 3))", "IF(0, fpb(1), 2)"})
        EXPECT_THROW(parser.Conferir(errada), EnParserError) << errada;
}

TEST(MathParser, FunctionsKnowTheirOwnerAndMayExecuteFormulas)
{
    struct Listagem {
        double regras[3] = {0, 10, 4};
    } listagem;
    struct Outro {
    } outro;
    const auto fpa = [](TnMathParser &parser, const TnExtendedArray &args) -> double {
        // The pointer form of any_cast gives null when Owner is empty or holds another type. The
        // match is exact, so Owner must be set to a Listagem pointer and not to a base or const
        // variant of it.
        auto *const *dono = std::any_cast<Listagem *>(&parser.Owner);
        if (!dono)
            return 0;
        // Executes another formula while the outer one is still running. Rules 1 and 2 give 10 - 4
        // = 6, so fpa(150, 3, 2) is 6 * 3 + 2 = 20; with the arguments absent, value() yields 0
        // and fpa(150) is 0.
        if (args[0] == 150) // the sum of a rule over the contracts of a type
            return parser.Execute("fpa(1) - fpa(2)") * args.value(1) + args.value(2);
        return (*dono)->regras[int(args[0])];
    };
    TnMathParser parser;
    parser.RegisterUserFunction("fpa", fpa, 1);
    EXPECT_EQ(parser.Execute("fpa(1)"), 0);
    parser.Owner = &outro;
    EXPECT_EQ(parser.Execute("fpa(1)"), 0);
    parser.Owner = &listagem;
    EXPECT_EQ(parser.Execute("fpa(1)-FPA(2)"), 6);
    EXPECT_EQ(parser.Execute("fpa(150, 3, 2) + fpa(150)"), 20);
    EXPECT_NE(Erro(parser, "fpa()"), "");

    // Without required arguments a function may be written with or without parentheses: 3 * 2 + 3
    // = 9.
    parser.RegisterUserFunction("MESES_PERIODO", [](auto &, auto &) { return 3; });
    parser.RegisterUserFunction("BALRED", [](auto &, auto &args) { return args[0] == 'S'; }, 1, 1);
    // An exception raised inside a user function has to reach the caller as an EConvertError.
    parser.RegisterUserFunction("LENDO", [](auto &, auto &) -> double { throw EConvertError("linha"); });
    EXPECT_EQ(parser.Execute("MESES_PERIODO * 2 + MESES_PERIODO()"), 9);
    EXPECT_EQ(parser.Execute("BALRED('S') + BALRED(\"N\")"), 1);
    EXPECT_THROW(parser.Execute("LENDO()"), EConvertError);
    parser.UnregisterUserFunction("fpa");
    EXPECT_NE(Erro(parser, "fpa(1)"), "");
}

TEST(MathParser, NoTextCanUseUpTheStack)
{
    TnMathParser parser;
    const auto vezes = [](int n, const char *texto) { return QString(texto).repeated(n); };
    EXPECT_EQ(parser.Execute(vezes(100, "(") + "1" + vezes(100, ")")), 1);
    // A long formula is not a deep one: the 100,000 additions stay on one level and must not count
    // against the nesting limit.
    EXPECT_EQ(parser.Execute("0" + vezes(100'000, "+1")), 100'000);
    // Each of these openings adds a level when repeated, so the parser has to stop with an error
    // before recursion exhausts the stack.
    for (const char *abre : {"(", "-", "not ", "ABS(", "IF(1,", "["})
        EXPECT_TRUE(Erro(parser, vezes(100'000, abre)).endsWith("há níveis demais.")) << abre;

    // The function executes the very formula that calls it, which would recurse without end.
    // Nested execution as such is allowed, as fpa shows; the refusal is for a formula already
    // running.
    parser.RegisterUserFunction("linha", [](TnMathParser &p, const TnExtendedArray &) { return p.Execute("linha(1) + 1"); });
    EXPECT_EQ(Erro(parser, "linha(1) + 1"), "A fórmula \"linha(1) + 1\" depende do próprio resultado.");
    // The refusal must leave the parser usable for the next formula.
    EXPECT_EQ(parser.Execute("1"), 1);
}
