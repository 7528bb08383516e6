/*
 * Runs a small schema conversion against a real test database, then checks the SQL wording for two
 * other engines without one. Converter is one conversion step written so that it can be repeated;
 * the first test runs it twice and then probes the key, the trigger and the constraints it leaves
 * behind. The last test swaps in a subclass that collects the statements as text.
 */
#include "nBancoDeTeste.h"
#include "nDMConvBase.h"
#include "nUtilDB.h"

namespace {

using Conversion = BancoDeTeste;

void Converter(TnDMConvBase &conv)
{
    conv.Reconectar(10, false);
    if (conv.CTIniciar("T_SALDO")) {
        conv.CTCampo("CODIGOEMPRESA", ftInteger, 0, 0, true);
        conv.CTCampo("VALOR", ftFMTBcd, 14, 2);
        conv.CTFinalizar("CODIGOEMPRESA");
    }
    conv.CriarCONSTRAINTS("T_SALDO", "FKT_SALDO", "CODIGOEMPRESA", "EMPRESA");
    // On the second run the trigger from the first fills TIPO with 'LN', so this row collides with
    // (1, 'LN') and the tolerated key violation lets the step go on.
    conv.ExecutarSQL("insert into T_SALDO (CODIGOEMPRESA, VALOR) values (1, 10.5)", {neKeyViolation});
    if (!conv.TabelaCampoExiste("T_SALDO", "TIPO")) {
        // The old key goes first and the new one comes last, because TIPO can join the key only
        // once the update has filled it in the existing row.
        conv.DeletarPRIMARYKEY("T_SALDO", "PKT_SALDO");
        conv.CriarCampo("T_SALDO", "TIPO", ftString, 2, 0, 2, true, "update T_SALDO set TIPO = 'LN'");
        conv.CriarPRIMARYKEY("T_SALDO", "PKT_SALDO", "CODIGOEMPRESA, TIPO");
    }
    conv.CriarCampo("T_SALDO", "DOBRO", ftFMTBcd, 14, 2, 40);
    conv.CriarCONSTRAINTSUnico("T_SALDO", "UNQT_SALDO", "DOBRO");
    // The trigger selects from T_DOBRAR, so it has to go before the procedure on a second run.
    conv.DeletarTRIGGER("T_SALDOBI");
    conv.DeletarProcedure("T_DOBRAR");
    conv.CPIniciar("T_DOBRAR");
    conv.CPParamIn("VALOR", ftFMTBcd, 14, 2);
    conv.CPParamOut("DOBRO", ftFMTBcd, 14, 2);
    conv.CPFinalizar("begin DOBRO = :VALOR * 2; suspend; end");
    conv.CriarTRIGGER("T_SALDOBI", "T_SALDO", "before insert or update",
                      "begin new.TIPO = coalesce(new.TIPO, 'LN'); select DOBRO from T_DOBRAR(new.VALOR) into new.DOBRO; end");
}

struct TnSoTextos : TnDMConvBase {
    TTipoCon PegarTipoCon() const override { return Engine; }
    bool Existe(TnObjeto, const QString &) override { return false; }
    // Keeps the statement instead of running it; the result is the number of texts so far, not of
    // rows.
    int64_t ExecutarSQL(const QString &sql, const TnDBErros &) override { return (Textos << sql).size(); }
    TTipoCon Engine;
    QStringList Textos;
};

}

TEST_F(Conversion, AStepCanBeRunTwice)
{
    CriarEmpresa();
    TnDMConvBase conv;
    Converter(conv);
    Converter(conv);
    Executar("insert into T_SALDO (CODIGOEMPRESA, TIPO, VALOR) values (1, 'LS', 1.25)");
    const auto linhas = ExecutarSQL("select * from T_SALDO order by TIPO");
    EXPECT_EQ(linhas->Fields(1).FieldName, "TIPO");
    EXPECT_EQ(GetFieldRecordValues(*linhas, "TIPO"), (VariantList{"LN", "LS"}));
    // The trigger passes 1.25 through T_DOBRAR, which gives 2.5.
    EXPECT_EQ(Valor("select DOBRO from T_SALDO where TIPO = 'LS'"), Variant(2.5));
    // Company 2 does not exist, and tolerating a key violation does not cover a broken foreign
    // key.
    EXPECT_THROW(conv.ExecutarSQL("insert into T_SALDO (CODIGOEMPRESA, VALOR) values (2, 7)", {neKeyViolation}), EDatabaseError);
    // The key (1, 'LF') is new, but its DOBRO of 2.5 repeats that of 'LS' and breaks the unique
    // constraint.
    EXPECT_THROW(conv.ExecutarSQL("insert into T_SALDO (CODIGOEMPRESA, TIPO, VALOR) values (1, 'LF', 1.25)"), EDatabaseError);
}

TEST_F(Conversion, AColumnThatCannotBeFilledIsNotLeftHalfMade)
{
    CriarEmpresa();
    TnDMConvBase conv;
    // EMPRESA already has a row and no update is given to fill NOVO, so the column cannot be made
    // required.
    EXPECT_THROW(conv.CriarCampo("EMPRESA", "NOVO", ftInteger, 0, 0, 0, true), EDatabaseError);
    EXPECT_FALSE(conv.TabelaCampoExiste("EMPRESA", "NOVO"));
}

TEST(ConversionTexts, EachEngineGetsItsOwnWords)
{
    const std::pair<TTipoCon, QStringList> casos[] = {
        {Oracle,
         {"alter table T add C varchar2(2)", "alter table T modify C not null",
          "create or replace procedure P (A in number, B out number) as\nx",
          "create or replace trigger G after insert or update on T for each row\nx"}},
        {MSSQL,
         {"alter table T add C varchar(2)", "alter table T alter column C varchar(2) not null",
          "create or alter procedure P (@A numeric(14,2), @B int output) as\nx",
          "create or alter trigger G on T after insert, update as\nx"}}};
    for (const auto &[engine, textos] : casos) {
        TnSoTextos conv;
        conv.Engine = engine;
        // A required column takes two statements, first the column and then its "not null";
        // position 5 leaves no trace in either text.
        conv.CriarCampo("T", "C", ftString, 2, 0, 5, true);
        conv.CPIniciar("P");
        conv.CPParamIn("A", ftFMTBcd, 14, 2);
        conv.CPParamOut("B", ftInteger);
        conv.CPFinalizar("x");
        conv.CriarTRIGGER("G", "T", "after insert or update", "x");
        EXPECT_EQ(conv.Textos.join('|'), textos.join('|'));
    }
}
