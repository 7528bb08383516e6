/*
 * SQL written in a neutral dialect is converted for Firebird, Oracle and SQL Server and compared
 * with the exact text expected. Further tests cover the order of parameters, the messages for text
 * that can't be converted, and helpers that answer questions about a select from its text. The
 * last two need a database: one runs the converted forms and compares their values, the other
 * switches the conversion off on the shared connection and on again.
 */
#include "nBancoDeTeste.h"
#include "nConverteSQL.h"
#include "nExcecoes.h"
#include "nLeitorSQL.h"
#include "nUtilDB.h"

TEST(ConverteSQL, EachEngineReadsItsOwnDialect)
{
    // A limit takes a row count, or an offset and then a count: {LIMIT(5, 10)} skips 5 rows and
    // gives 10. What stands in a string literal or a comment is left alone, hence the first case
    // with its four equal texts.
    const struct {
        const char *neutro, *firebird, *oracle, *mssql;
    } casos[] = {
        {"select * from T where A = '{LIMIT(1)} :X' -- {x} :Y", "select * from T where A = '{LIMIT(1)} :X' -- {x} :Y",
         "select * from T where A = '{LIMIT(1)} :X' -- {x} :Y", "select * from T where A = '{LIMIT(1)} :X' -- {x} :Y"},
        {"select A from T order by A {LIMIT(0, 1)}", "select FIRST (1) A from T order by A ",
         "select A from T order by A FETCH FIRST 1 ROWS ONLY", "select TOP (1) A from T order by A "},
        {"select distinct A from T {limit(5, 10)}", "select FIRST (10) SKIP (5) distinct A from T ",
         "select distinct A from T OFFSET 5 ROWS FETCH NEXT 10 ROWS ONLY",
         "select distinct A from T ORDER BY (SELECT NULL) OFFSET 5 ROWS FETCH NEXT 10 ROWS ONLY"},
        {"select A from T {LIMIT(2)} union all select B from U {LIMIT(3)} order by 1",
         "select FIRST (2) A from T  union all select FIRST (3) B from U  order by 1",
         "SELECT * FROM (select A from T FETCH FIRST 2 ROWS ONLY) union all SELECT * FROM (select B from U FETCH FIRST 3 ROWS ONLY) order by 1",
         "select TOP (2) A from T  union all select TOP (3) B from U  order by 1"},
        {"select A from T union select B from U order by 1 {LIMIT(3)}",
         "select A from T union select B from U order by 1 FETCH FIRST 3 ROWS ONLY",
         "select A from T union select B from U order by 1 FETCH FIRST 3 ROWS ONLY",
         "select A from T union select B from U order by 1 OFFSET 0 ROWS FETCH NEXT 3 ROWS ONLY"},
        {"{TIMESTAMPADD(DAY, - {EXTRACT(DAY, P.D)} + 1, P.D)}", "DATEADD(DAY, - EXTRACT(DAY FROM P.D) + 1, P.D)",
         "(P.D + NUMTODSINTERVAL(- EXTRACT(DAY FROM P.D) + 1, 'DAY'))", "DATEADD(DAY, - DATEPART(DAY, P.D) + 1, P.D)"},
        {"{TimeStampAdd(month, 2, D)}", "DATEADD(month, 2, D)", "ADD_MONTHS(D, 2)", "DATEADD(month, 2, D)"},
        {"{fn CURDATE()}", "CURRENT_DATE", "TRUNC(SYSDATE)", "CAST(GETDATE() AS date)"},
        {"{concat(A, '-', {UCASE(B)})}", "(A || '-' || UPPER(B))", "(A || '-' || UPPER(B))", "(A + '-' + UPPER(B))"},
        {"{fn LOCATE(';1;', ';' || V || ';')}", "POSITION(';1;', ';' || V || ';')", "INSTR(';' || V || ';', ';1;')",
         "CHARINDEX(';1;', ';' + V + ';')"},
        {"{EMAILSPESSOAFINANCEIRO(P.CODIGO)}", "(SELECT EP.EMAILS FROM EMAILSPESSOAFINANCEIRO(P.CODIGO) EP)",
         "EMAILSPESSOAFINANCEIRO(P.CODIGO)", "dbo.EMAILSPESSOAFINANCEIRO(P.CODIGO)"},
        {"SUBSTR(cast(C as varchar(10)), 1, 1)", "SUBSTRING(cast(C as varchar(10)) FROM 1 FOR 1)", "SUBSTR(cast(C as varchar(10)), 1, 1)",
         "SUBSTRING(cast(C as varchar(10)), 1, 1)"},
        {"substring(A from 2 for 3) || T.LENGTH", "SUBSTRING(A FROM 2 FOR 3) || T.LENGTH", "SUBSTR(A, 2, 3) || T.LENGTH",
         "SUBSTRING(A, 2, 3) + T.LENGTH"},
        {"LPAD(N, 25, ' ') where STRLEN(N) < 25", "LPAD(N, 25, ' ') where CHAR_LENGTH(N) < 25", "LPAD(N, 25, ' ') where LENGTH(N) < 25",
         "RIGHT(REPLICATE(' ', 25) + LEFT(N, 25), 25) where LEN(N) < 25"},
        {"D >= DATE '2024-12-31' and H < TIMESTAMP '2024-12-31 23:59:59'", "D >= DATE '2024-12-31' and H < TIMESTAMP '2024-12-31 23:59:59'",
         "D >= DATE '2024-12-31' and H < TIMESTAMP '2024-12-31 23:59:59'",
         "D >= CAST('2024-12-31' AS date) and H < CAST('2024-12-31 23:59:59' AS datetime2)"},
        {"select next value for GEN_A from RDB$DATABASE", "select next value for GEN_A from RDB$DATABASE", "select GEN_A.NEXTVAL from DUAL",
         "select next value for GEN_A from (SELECT 1 AS UM) SISTEMA"},
    };
    for (const auto &caso : casos) {
        EXPECT_EQ(ConverterSQL(caso.neutro, FireBird).Texto, caso.firebird);
        EXPECT_EQ(ConverterSQL(caso.neutro, Oracle).Texto, caso.oracle);
        EXPECT_EQ(ConverterSQL(caso.neutro, MSSQL).Texto, caso.mssql);
        // With the last argument false the neutral text comes back untouched, escapes included.
        EXPECT_EQ(ConverterSQL(caso.neutro, MSSQL, false).Texto, caso.neutro);
    }
}

TEST(ConverteSQL, ParametersFollowTheirPlacesInTheNewText)
{
    // Names are matched without regard to case and numbered as they are first read: PARTE 0, A 1,
    // PULA 2. What looks like a parameter inside quotes of either kind stays text.
    const auto sql =
        ConverterSQL("select {fn LOCATE(:parte, NOME)} from T where A = :A and B = :PARTE and ':C' <> \":D\" {LIMIT(:pula, :A)}", Oracle);
    EXPECT_EQ(sql.Texto, "select INSTR(NOME, ?) from T where A = ? and B = ? and ':C' <> \":D\" OFFSET ? ROWS FETCH NEXT ? ROWS ONLY");
    EXPECT_EQ(sql.Parametros, QStringList({"PARTE", "A", "PULA"}));
    // One entry for each question mark, in the order of the new text, pointing into Parametros; a
    // name used twice appears twice.
    EXPECT_EQ(sql.Posicoes, (std::vector<int>{0, 1, 0, 2, 1}));
    // FIRST moves in front of the column list, so N, read second, is bound first.
    EXPECT_EQ(ConverterSQL("select A from T where A = :A {LIMIT(:N)}", FireBird).Posicoes, (std::vector<int>{1, 0}));
    // The replacement for LPAD needs the length three times and the value once, in the order
    // length, value, length, length.
    EXPECT_EQ(ConverterSQL("LPAD(:V, :N, '0')", MSSQL).Posicoes, (std::vector<int>{1, 0, 1, 1}));
    // A trigger's body has colons of its own, so this statement must pass through without question
    // marks.
    const QString corpo = "create trigger X for T before insert as begin new.A = :B; end";
    EXPECT_EQ(ConverterSQL(corpo, FireBird).Texto, corpo);
}

TEST(ConverteSQL, WhatNobodyCanReadIsNamed)
{
    // The second member is a part of the expected message: the name that isn't known, the bracket
    // or quote that isn't closed, or the word that is needed.
    const struct {
        const char *sql, *mensagem;
    } casos[] = {
        {"select {METADE(A)} from T", "METADE"},
        {"select {LCASE(A, B)} from T", "LCASE"},
        {"select {LCASE(A) from T", "chave"},
        {"select {LCASE(A", "parêntese"},
        {"select {", "chave"},
        {"delete from T {LIMIT(1)}", "select"},
        {"select 'aberto from T", "'"},
        {"select A /* from T", "*/"},
    };
    for (const auto &caso : casos) {
        try {
            ConverterSQL(caso.sql, FireBird);
            ADD_FAILURE() << caso.sql;
        } catch (const EDatabaseError &erro) {
            EXPECT_TRUE(erro.Message().contains(caso.mensagem)) << erro.what();
        }
    }
}

TEST(ConverteSQL, QuestionsAboutASelect)
{
    // The inner select has its own from and order by, and a literal holds the word from, so the
    // helpers must keep to the outermost level and stay outside quotes.
    const QString sql = "select T_T.CODIGOEMPRESA, (select max(X.A) from X order by 1) M, E.NOME from ESTAB T_T "
                        "join EMPRESA E on E.CODIGOEMPRESA = T_T.CODIGOEMPRESA where E.NOME <> 'from' order by E.NOME desc, M {LIMIT(1)}";
    EXPECT_EQ(GetTableNameFromSQL(sql), "T_T");
    EXPECT_EQ(GetTableNameFromSQL("select * from ESTAB where A = 1"), "ESTAB");
    // The prefix comes from the select list when the column stands there, and otherwise from the
    // first table, as with CODIGOESTAB below.
    EXPECT_EQ(PegarSqlCampoNomeCompl("codigoempresa", sql), "T_T.codigoempresa");
    EXPECT_EQ(PegarSqlCampoNomeCompl("NOME", sql), "E.NOME");
    EXPECT_EQ(PegarSqlCampoNomeCompl("CODIGOESTAB", sql), "T_T.CODIGOESTAB");
    // The column is found by its alias, without regard to case, and one comma goes with it; the
    // blanks on both sides stay, hence two in a row.
    EXPECT_EQ(RetirarColuna("select T.A, (select B from X) M, T.C from T order by T.C", "m"), "select T.A,  T.C from T order by T.C");
    EXPECT_EQ(RetirarColuna("select T.A,T.C from T order by T.A", "C"), "select T.A from T order by T.A");
    const auto ordem = PegarOrdemSQL(sql);
    ASSERT_EQ(ordem.size(), 2u);
    EXPECT_EQ(ordem[0].Tabela, "EMPRESA");
    EXPECT_TRUE(ordem[0].Decrescente);
    EXPECT_EQ(ordem[1].Campo, "M");
    // An order by that holds more than plain columns gives an empty list instead of a partial one.
    for (const char *sem :
         {"select A from T", "select A from T order by upper(A)", "select A from T order by A + 1", "select A from T order by A collate X"})
        EXPECT_TRUE(PegarOrdemSQL(sem).empty()) << sem;
}

TEST(LeitorSQL, KnowsASelectWithoutRows)
{
    // The false term must bind the whole where: joined by and at the top, with brackets allowed
    // around it.
    for (const char *vazio :
         {"select A from T where 1 = 0", "select A, (select B from X) from T where (A = 1 or B = 2) and ((1 = 0)) order by A"})
        EXPECT_TRUE(NuncaTemLinhas(vazio)) << vazio;
    // These can still give rows. Apart from the plain select, the false term stands beside an or,
    // under a not, in a join or in a case, or another select follows, or count(*) answers with one
    // row of 0.
    for (const char *outro :
         {"select A from T", "select A from T where A = 1 or 1 = 0", "select A from T where (A = 1 or (1 = 0)) and B = 2",
          "select A from T where not (1 = 0)", "select count(*) from T where 1 = 0", "select A from T where 1 = 0 union select 1 from X",
          "select A from T left join X on 1 = 0 where B = '1 = 0'",
          "select A from T where B = case when C = 1 and 1 = 0 and D = 1 then 1 end"})
        EXPECT_FALSE(NuncaTemLinhas(outro)) << outro;
}

namespace {
class ConverteSQLNoBanco : public BancoDeTeste {};
}

TEST_F(ConverteSQLNoBanco, TheEngineRunsEveryForm)
{
    // 2024-02-29 is the last day of its month, so one month later means the last day of March, the
    // 31st. The accented words check that case and length go by characters, not bytes.
    const struct {
        const char *expressao;
        Variant valor;
    } casos[] = {
        {"{EXTRACT(MONTH, DATE '2024-12-31')}", 12},
        {"LPAD({EXTRACT(MONTH, DATE '2024-02-29')},2,'0')|| LPAD({EXTRACT(YEAR, DATE '2024-02-29')},4,'0')", "022024"},
        {"{TIMESTAMPADD(DAY, - {EXTRACT(DAY, DATE '2024-02-29')} + 1, DATE '2024-02-29')}", EncodeDate(2024, 2, 1)},
        {"{concat('a', '-', 'b')}", "a-b"},
        {"{LCASE('Competência')}", "competência"},
        {"{UCASE('ação')}", "AÇÃO"},
        {"{fn LOCATE(';2;', ';1;2;')}", 3},
        {"{fn SUBSTRING('abcdef', 2, 3)}", "bcd"},
        {"SUBSTR('abcdef', 2, 3)", "bcd"},
        {"STRLEN('ação')", 4},
        {"ADD_MONTHS(DATE '2024-02-29', 1)", EncodeDate(2024, 3, 31)},
        {"DATEDIFF(DAY, DATE '2024-02-28', DATE '2024-03-01')", 2},
        {"case when {fn CURDATE()} = cast(CURRENT_TIMESTAMP as date) then 1 else 0 end", 1},
    };
    for (const auto &caso : casos)
        EXPECT_EQ(Valor(QString("select %1 %2").arg(caso.expressao, GetFromTabelaSistema())), caso.valor) << caso.expressao;

    // Each half has a limit of its own: 2 rows below 'C' and 3 for :N make 5.
    EXPECT_EQ(
        ExecutarSQL(
            "select SIGLAESTADO from ESTADO where SIGLAESTADO < 'C' {LIMIT(2)} union all select SIGLAESTADO from ESTADO {LIMIT(:N)} order by 1",
            {3})
            ->RecordCount(),
        5);
    // A limit behind the union's order by counts for the joined result, not for the second select.
    EXPECT_EQ(ExecutarSQL("select SIGLAESTADO from ESTADO union select 'ZZ' from RDB$DATABASE order by 1 desc {LIMIT(0, 1)}")
                  ->Fields(0)
                  .AsString(),
              "ZZ");
    EXPECT_EQ(ExecutarSQL("select SIGLAESTADO from ESTADO order by 1 {LIMIT(1, 1)}")->Fields(0).AsString(), "AL");
}

TEST_F(ConverteSQLNoBanco, TheConversionCanBeSwitchedOff)
{
    const QString sql = "select {fn CURDATE()} from RDB$DATABASE";
    EXPECT_NO_THROW(nDMConexao.Preparar(sql));
    // This connection object is a global one, so the flag is set back before the test ends.
    nDMConexao.PodeOnSQLConverte = false;
    EXPECT_THROW(nDMConexao.Preparar(sql), EDatabaseError);
    EXPECT_EQ(Valor("select cast(:A as integer) from RDB$DATABASE", {7}), Variant(7));
    nDMConexao.PodeOnSQLConverte = true;
    EXPECT_NO_THROW(nDMConexao.Preparar(sql));
}
