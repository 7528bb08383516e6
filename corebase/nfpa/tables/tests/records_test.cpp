/*
 * Tests the payroll's table records, cached lookups and schedule texts against the test database.
 * The first test expands nFpaTabelas.inc once more, with macros that turn each row into checks, so
 * a table added there is covered without a change here. The others follow the life of a shared
 * instance, what a record or lookup shows after a hit, a miss and a failure, and the text of whole
 * schedules.
 */
#include "nDadosEscala.h"
#include "nFolhaDeTeste.h"
#include "nFpaTabelas.h"

using namespace nFpaTabelas;

namespace {

using TableRecords = FolhaDeTeste;

void Conferir(TnDataTable &&registro)
{
    registro.ExecuteQuery();
    EXPECT_FALSE(registro.PrimaryKey().isEmpty()) << registro.Name.toStdString();
    for (int i = 0; i < registro.ColumnCount(); ++i)
        EXPECT_TRUE(registro.DataSet().FindField(registro.Columns(i).Name))
            << (registro.Name + u'.' + registro.Columns(i).Name).toStdString();
}

TEST_F(TableRecords, EveryColumnIsInItsTable)
{
// A record needs only its class name here. For a lookup, LIGADA runs after Execute because the
// column members are null until then.
#define REGISTRO(classe, ...) Conferir(Tn##classe());
#define LIGADA(nome) EXPECT_TRUE(consulta.nome) << #nome;
#define CONSULTA(classe, sql, filtro, ordem, propriedades, colunas) \
    { \
        Tn##classe consulta; \
        consulta.Execute(); \
        N_PARA_CADA(LIGADA, propriedades) \
    }
#include "../nFpaTabelas.inc"
    Conferir(TnEstado1());
}

TEST_F(TableRecords, TheInstanceLivesFromItsFirstUserToItsLast)
{
    // If this took the count below zero, the two Creates and one Destroy that follow would bring
    // it to 0 and delete the instance too early.
    DestroyTIPOCONTRATO();
    CreateTIPOCONTRATO();
    const TnTIPOCONTRATO *primeiro = TIPOCONTRATO;
    CreateTIPOCONTRATO();
    DestroyTIPOCONTRATO();
    ASSERT_EQ(TIPOCONTRATO, primeiro);
    EXPECT_EQ(primeiro->ColumnCount(), 19);
    EXPECT_TRUE(primeiro->TIPOCONTR.Active);
    EXPECT_FALSE(primeiro->CATEGORIA.Active);
    DestroyTIPOCONTRATO();
    EXPECT_EQ(TIPOCONTRATO, nullptr);
    EXPECT_FALSE(TnCFGESTABFPA().CODIGOEMPRESA.Active);
    EXPECT_TRUE(TnPeriodoCalculo().Seq.Active);
}

TEST_F(TableRecords, ALookupDeliversEveryColumnAndAFailedOneNone)
{
    // SEQ 2 goes in before SEQ 1, yet 81 is expected first, so the order of insertion must not
    // show. The row of contract 3 must stay out.
    Incluir("IMPOSTOCALCULO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, SEQ, VALORFGTSNORM, ACRESFAP)",
            {"1, 5, 2, 2, 82, 3.5", "1, 5, 2, 1, 81, 1.5", "1, 5, 3, 1, 99, 9"});
    TnIMPOSTOCALCULO imposto;
    const TnTableColumn &fap = imposto.GetColByName("AcresFAP");
    EXPECT_THROW(imposto.GetColByName("NENHUMA"), Exception);
    imposto.CODIGOEMPRESA.SetValue(1);
    imposto.GetCODIGOFUNCCONTR().SetValue(2);
    for (int vez = 0; vez < 2; ++vez) { // what a row shows restricts no later lookup
        ASSERT_TRUE(imposto.ExecuteQuery());
        EXPECT_EQ(imposto.VALORFGTSNORM.AsFloat(), 81);
        imposto.Next();
        EXPECT_EQ(fap.AsFloat(), 3.5);
        imposto.Next();
        EXPECT_TRUE(imposto.Eof());
    }
    // A null value is a condition that no row meets, while Clear further down lifts the condition,
    // so that contract 3 is found.
    for (const Variant &contrato : VariantList{4, {}}) {
        imposto.CODIGOFUNCCONTR.SetValue(contrato);
        EXPECT_FALSE(imposto.ExecuteQuery());
        EXPECT_TRUE(fap.IsNull());
    }
    imposto.CODIGOFUNCCONTR.Clear();
    ASSERT_TRUE(imposto.ExecuteQuery());
    EXPECT_TRUE(imposto.DataSet().FindKey({1, 5, 3}));
    EXPECT_EQ(fap.AsFloat(), 9);

    // A whole select replaces the record's own query: SEQ isn't in it and reads as null. Plain
    // text such as "SEQ = 2" is a condition only.
    ASSERT_TRUE(imposto.ExecuteQuery("select ACRESFAP from IMPOSTOCALCULO order by 1 desc"));
    EXPECT_EQ(fap.AsFloat(), 9);
    EXPECT_TRUE(imposto.SEQ.IsNull());
    EXPECT_THROW(imposto.ExecuteQueryFilter("NENHUMA = 1"), Exception);
    EXPECT_TRUE(fap.IsNull());
    ASSERT_TRUE(imposto.ExecuteQuery("SEQ = 2"));
    EXPECT_EQ(imposto.VALORFGTSNORM.AsInteger(), 82);
}

TEST_F(TableRecords, ALookupSearchesWhatItReadOnce)
{
    Incluir("SINDCONVENCAO (CODIGOSIND, DATAINICIAL, TIPOAUXILIOCRECHE, TIPOCALCAUXILIOCRECHE)",
            {"1, '2023-01-01', 1, 2", "1, '2024-01-01', 3, 4"});
    TnSindConvencao convencao;
    EXPECT_EQ(convencao.TipoCalculoAuxilioCreche, nullptr);
    ASSERT_TRUE(convencao.Execute(VariantList{1, Dia("01/01/2024")}));
    EXPECT_EQ(convencao.TipoCalculoAuxilioCreche->AsInteger(), 4);
    // The search below still succeeds on what was read before, until Limpar makes the next one
    // read the emptied table.
    Executar("delete from SINDCONVENCAO");
    ASSERT_TRUE(convencao.Execute({"DataInicial"}, Dia("01/01/2023")));
    EXPECT_EQ(convencao.TipoAuxiliaCreche->AsInteger(), 1);
    EXPECT_FALSE(convencao.Execute(VariantList{2, Dia("01/01/2023")}));
    EXPECT_TRUE(convencao.TipoAuxiliaCreche->IsNull());
    convencao.Limpar();
    EXPECT_FALSE(convencao.Execute(VariantList{1, Dia("01/01/2023")}));
    EXPECT_TRUE(convencao.TipoAuxiliaCreche->IsNull());
}

TEST_F(TableRecords, SchedulesAreDescribedWeekByWeek)
{
    Incluir("HORARIO (CODIGOHORARIO, TIPOHORARIO)", {"1, 1", "2, 1", "3, 2"});
    // Timetable 1 is inserted out of order and must come out by SEQ; timetable 2 has two shifts
    // from 480, and only the one until 765 (12:45) may show.
    Incluir("HORARIODETALHE (CODIGOHORARIO, SEQ, HORAENTRADA, HORASAIDA)",
            {"1, 2, 780, 1020", "1, 1, 480, 720", "2, 1, 480, 765", "2, 2, 480, 900"});
    const QString inteiro = ": 08:00 às 12:00 e das 13:00 às 17:00\r\n", meio = ": 08:00 às 12:45\r\n", folga = ": Folga\r\n";
    // Each digit is the timetable of one day, and 01/01/2024 is a Monday. 9 doesn't exist and
    // leaves an empty description; the eighth 1 in a row gets its own line since it opens a new
    // week.
    const struct {
        QString Horarios; // from a Monday on
        int Formato;
        QString Texto;
    } casos[] = {
        {"1111123", 3, "segunda à sexta" + inteiro + "sábado" + meio + "domingo" + folga},
        {"1133333", 4, "segunda-feira e terça-feira" + inteiro + "quarta-feira à domingo" + folga},
        {"1113113", 2, "seg, ter, qua, sex e sáb" + inteiro + "qui, dom" + folga},
        {"3111113", 1, "01, 07" + folga + "02 à 06" + inteiro},
        {"11111332222233", 1, "01 à 05" + inteiro + "06 e 07" + folga + "08 à 12" + meio + "13 e 14" + folga},
        {"11111111", 1, "01 à 07" + inteiro + "08" + inteiro},
        {"229", 5, "01/01/2024 e 02/01/2024" + meio + "03/01/2024: \r\n"},
        {"", 4, ""},
    };
    for (int escala = 0; const auto &caso : casos) {
        ++escala;
        for (int dia = 0; dia < caso.Horarios.size(); ++dia)
            Executar("insert into ESCALADETALHE values (?, ?, ?)", {escala, Dia("01/01/2024") + dia, caso.Horarios[dia].digitValue()});
        EXPECT_EQ(nDadosEscala::TnDadosEscala::GetDescricao(escala, caso.Formato).toStdString(), caso.Texto.toStdString());
    }
}

}
