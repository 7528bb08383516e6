/*
 * Exercises TnClientDataSet on rows held in memory, from typed values and filters to the change
 * log and cursors that share rows. Most tests start from the three rows of TAlugueis, change them
 * through Edit or Append, assignments and Post, and then compare what the cursor shows. The codes
 * are stored as 3, 1, 2, so a result in that order comes from no index and "1 2 3" comes from one.
 * The last test checks four cursors at once against a plain list, over thousands of random
 * changes.
 */
#include "nClientDataSet.h"
#include "nExcecoes.h"
#include <random>

namespace {

/// Rents of some tenants, in memory.
struct TAlugueis : TnClientDataSet {
    TAlugueis()
    {
        FieldDefs = {{"CODIGO", ftInteger}, {"NOME", ftString, 10}, {"VALOR", ftFMTBcd, 15, 2}, {"VENCIMENTO", ftDate}};
        CreateDataSet();
        AppendRecord({3, "Carla", 900.5, EncodeDate(2024, 3, 5)});
        AppendRecord({1, "Ana", 1200, EncodeDate(2024, 1, 5)});
        // The only row without a VALOR, which the cases about null depend on.
        AppendRecord({2, "Érico", Variant(), EncodeDate(2024, 2, 5)});
        // Empties the log, so that a test counts only its own changes and OldValue starts from
        // these values.
        MergeChangeLog();
        First();
    }
    // ForEach returns to the row it started from, so a test may call this in the middle without
    // losing its place.
    QString Codigos()
    {
        QStringList lista;
        ForEach([&] { lista << (*this)["CODIGO"].AsString(); });
        return lista.join(u' ');
    }
};

// MULTA has no column in TAlugueis, to show what a map does with a field that isn't there.
struct TMapAluguel : TnMapa {
    N_CAMPO(NOME);
    N_CAMPO(VALOR);
    N_CAMPO(MULTA);
};

}

TEST(ClientDataSet, ValuesAreKeptAsTheColumnHoldsThem)
{
    TAlugueis cds;
    cds.Edit();
    // The name is found in spite of its case and the space at its end, and the text is cut to the
    // ten characters of the column.
    cds["nome "] = "Constantino Alves";
    // As a double this is slightly below 1.005, so rounding its binary value would give 1.00. The
    // column must round the decimal that was written, to 1.01.
    cds["VALOR"] = 1.005;
    // A date column drops the time of day; it doesn't round 23:59 up to the next day.
    cds["VENCIMENTO"] = EncodeDateTime(2024, 5, 6, 23, 59, 0);
    cds.Post();
    EXPECT_EQ(cds["NOME"].AsString(), "Constantin");
    EXPECT_EQ(cds["VALOR"].AsFloat(), 1.01);
    EXPECT_EQ(cds["VENCIMENTO"].AsDateTime(), EncodeDate(2024, 5, 6));
    cds.Edit();
    // Above 2,147,483,647, the largest value of a 32-bit integer. It must be refused, not wrapped
    // round to another number.
    EXPECT_THROW(cds["CODIGO"] = 3'000'000'000, EnField);
    EXPECT_THROW(cds["CODIGO"] = "3a", EnField);
    // Empty text in a date column means no value, where the "3a" above is an error for a number.
    cds["VENCIMENTO"] = "";
    EXPECT_TRUE(cds["VENCIMENTO"].IsNull());
    EXPECT_EQ(cds["CODIGO"].AsInteger(), 3);
    EXPECT_THROW(cds["TAXA"], Exception);
}

TEST(ClientDataSet, AValueThatAHandlerRefusesGivesWayToTheOldOne)
{
    TAlugueis cds;
    // The handler runs when the new value is already in the field, so a refusal has to put the
    // former one back.
    cds["VALOR"].OnChange = [](TField &valor) {
        if (valor.AsFloat() < 0)
            throw EnField(valor, "Valor Inválido");
    };
    cds.Edit();
    EXPECT_THROW(cds["VALOR"] = -1, EnField);
    EXPECT_EQ(cds["VALOR"].AsFloat(), 900.5);
    // The refused value was the only assignment, so the row counts as untouched.
    EXPECT_FALSE(cds.Modified());
    cds["VALOR"] = 5;
    // The way back leads to the last accepted value, 5, and not to the 900.5 that the row had
    // before the edit.
    EXPECT_THROW(cds["VALOR"] = -1, EnField);
    cds.Post();
    EXPECT_EQ(cds["VALOR"].AsFloat(), 5);
}

TEST(ClientDataSet, APostedRowMovesInItsOrderAndLeavesItsRange)
{
    TAlugueis cds;
    cds.SetIndexFieldNames("CODIGO");
    EXPECT_EQ(cds.Codigos(), "1 2 3");
    ASSERT_TRUE(cds.FindKey({2}));
    cds.Edit();
    // The row goes from the second place to the last and the cursor goes with it, hence RecNo 3.
    cds["CODIGO"] = 9;
    cds.Post();
    EXPECT_EQ(cds.Codigos(), "1 3 9");
    EXPECT_EQ(cds.RecNo(), 3);

    // Both ends belong to the range: of the codes 1, 3 and 9 it keeps 1 and 3.
    cds.SetRange({1}, {3});
    EXPECT_EQ(cds.Codigos(), "1 3");
    cds.First();
    cds.Edit();
    // 20 is outside the range, so the posted row disappears from view and the cursor can't stay on
    // it.
    cds["CODIGO"] = 20;
    cds.Post();
    EXPECT_EQ(cds["CODIGO"].AsInteger(), 3) << "the next row comes under the cursor";
    cds.CancelRange();
    EXPECT_EQ(cds.Codigos(), "3 9 20");
    // No row has 10, so the search stops at the first key above it: of 3, 9 and 20 that is 20.
    cds.FindNearest({10});
    EXPECT_EQ(cds["CODIGO"].AsInteger(), 20);
}

TEST(ClientDataSet, FiltersReadWhatCallersWrite)
{
    TAlugueis cds;
    // The codes come in stored order. Row 2 has no VALOR, so a comparison with a number is unknown
    // for it, and "not" leaves it unknown: not (VALOR = 1200) gives 3 alone. "= null" works as "is
    // null". A literal keeps its fraction, since 1.5 made whole would match code 1 or 2.
    // '01/03/2024' is read with the day first, as 1 March; read as 3 January it would leave no
    // row.
    const struct {
        const char *filtro, *codigos;
    } casos[] = {
        {"VALOR <> 0", "3 1"}, // a missing value is neither equal nor different
        {"VALOR = 0", ""},
        {"not (VALOR = 1200)", "3"},
        {"valor is null", "2"},
        {"VALOR = null", "2"},
        {"CODIGO = '1'", "1"},
        {"CODIGO in (1, '3') and VALOR > 900.504", "1"},
        {"CODIGO = 1.5 or CODIGO > 2.5", "3"},
        {"NOME like 'C%' or NOME like '_na'", "3 1"},
        {"[NOME] = 'Érico'", "2"},
        {"VENCIMENTO >= DATE '2024-02-01' and VENCIMENTO < '01/03/2024'", "2"},
        {"CODIGO - 1 = 0 and not NOME is null", "1"},
        {"Upper(NOME) = 'ANA' or month(VENCIMENTO) = 3", "3 1"},
    };
    for (const auto &caso : casos) {
        cds.SetFilter(caso.filtro);
        cds.SetFiltered(true);
        EXPECT_EQ(cds.Codigos(), caso.codigos) << caso.filtro;
    }
    // A character may have two halves.
    cds.SetFiltered(false);
    cds.First();
    cds.Edit();
    // The emoji takes two UTF-16 units, and "_" has to match both as one character. The brackets
    // must count as plain text, not as part of a pattern.
    cds["NOME"] = "a😀 (b)";
    cds.Post();
    cds.SetFiltered(true);
    for (const char *modelo : {"a😀%", "a_ (b)", "%😀%"}) {
        cds.SetFilter(QString("NOME like '%1'").arg(modelo));
        EXPECT_EQ(cds.RecordCount(), 1) << modelo;
    }
    // The text is parsed when it is set, so the error comes here and not at the first row read. A
    // column that doesn't exist is refused as well.
    for (const char *errado : {"VALOR >", "VALOR = 1)", "TAXA = 1", "NOME = 'x", "drop(1)", "((((((", "VALOR ; 1"})
        EXPECT_THROW(cds.SetFilter(errado), Exception) << errado;
    // A parser that went one call deeper for each bracket, without a limit, would run out of stack
    // here instead of raising an Exception.
    EXPECT_THROW(cds.SetFilter(QString(100'000, u'(')), Exception);
}

TEST(ClientDataSet, ARowThatNoLongerFitsLeavesTheFilter)
{
    TAlugueis cds;
    cds.SetFilter("VALOR > 0");
    cds.SetFiltered(true);
    cds.Edit();
    // Row 3 no longer fits and leaves at Post. The cursor comes to row 1, the only one left, as
    // row 2 has no VALOR.
    cds["VALOR"] = 0;
    cds.Post();
    EXPECT_EQ(cds["CODIGO"].AsInteger(), 1);
    cds.Edit();
    cds["VALOR"].Clear();
    cds.Post();
    // With nothing in view, a field reads as null and doesn't raise.
    EXPECT_TRUE(cds.IsEmpty() && cds.Eof() && cds["CODIGO"].IsNull());
    cds.SetFiltered(false);
    EXPECT_EQ(cds.RecordCount(), 3);
}

TEST(ClientDataSet, SearchesFindTheFirstVisibleRow)
{
    TAlugueis cds;
    EXPECT_TRUE(cds.Locate("NOME", "Ana"));
    EXPECT_FALSE(cds.Locate("NOME", "ana"));
    EXPECT_EQ(cds["CODIGO"].AsInteger(), 1) << "a failed search doesn't move";
    // Ignoring case ignores accents too, so "erico" finds "Érico".
    EXPECT_TRUE(cds.Locate("NOME", "erico", loCaseInsensitive));
    EXPECT_TRUE(cds.Locate("NOME", "car", loCaseInsensitive | loPartialKey));
    EXPECT_TRUE(cds.Locate("CODIGO;NOME", VariantList{1, "Ana"}));
    // Text that can't be a number is simply not found in a number column, where assigning it would
    // raise.
    EXPECT_FALSE(cds.Locate("CODIGO", "x"));
    EXPECT_EQ(cds.Lookup("CODIGO", 3, "NOME"), Variant("Carla"));
    EXPECT_TRUE(cds.Lookup("CODIGO", 7, "NOME").IsNull());

    // Each code from 10 to 19 comes twenty times, without a date. Rows without a date sort first
    // and equal ones keep their order of arrival, so the first row with code 12 is the third of
    // all.
    for (int i = 0; i < 200; ++i)
        cds.AppendRecord({i % 10 + 10, "Bia"});
    cds.SetIndexFieldNames("VENCIMENTO");
    for (int i = 0; i < 3; ++i) { // repeated searches go through an order of their own
        ASSERT_TRUE(cds.Locate("CODIGO", 12));
        EXPECT_EQ(cds.RecNo(), 3);
        ASSERT_TRUE(cds.Locate("CODIGO", 2));
        EXPECT_EQ(cds["NOME"].AsString(), "Érico");
        ASSERT_TRUE(cds.Locate("NOME", "Ana"));
        EXPECT_EQ(cds["CODIGO"].AsInteger(), 1);
    }
}

TEST(ClientDataSet, LoopsThatDeleteSeeEveryRow)
{
    TAlugueis cds;
    // Delete already brings the next row under the cursor, so Next is called only for a row that
    // stays. Calling it after a deletion would skip a row: with 3 gone, row 1 would be passed
    // over.
    for (cds.First(); !cds.Eof();)
        if (cds["CODIGO"].AsInteger() != 1)
            cds.Delete();
        else
            cds.Next();
    EXPECT_EQ(cds.Codigos(), "1");
    cds.Delete();
    // With no rows left, both ends hold at once, and a further deletion raises.
    EXPECT_TRUE(cds.Eof() && cds.Bof());
    EXPECT_THROW(cds.Delete(), Exception);
}

TEST(ClientDataSet, ForEachVisitsEveryRowOnceWhateverItWrites)
{
    struct TCaso {
        const char *Nome, *Ordem, *Filtro;
        std::function<void(TnClientDataSet &)> Acao;
        QString Ficam;
    };
    // Leaves the row in edition on purpose, so that moving on has to post it and thereby reorder
    // or hide it in the middle of the loop.
    const auto gravar = [](const char *campo, int valor) {
        return [=](TnClientDataSet &cds) {
            cds.Edit();
            cds[campo] = valor; // the last one is posted by who goes on
        };
    };
    const auto excluir = [](TnClientDataSet &cds) { cds.Delete(); };
    // By VALOR the rows come as 4 (300), 2 (700), 3 (900.5), 1 (1200). When row 4 gets 5000 it
    // goes to the end, where a plain Next would finish the loop after one row. New rows sort
    // behind the others in view, yet they aren't visited.
    const TCaso casos[] = {
        {"the column of the order", "VALOR", "", gravar("VALOR", 5000), "1 2 3 4"},
        {"the same, falling", "VALOR DESC", "", gravar("VALOR", 5000), "1 2 3 4"},
        {"the column of the filter", "", "VALOR > 0", gravar("VALOR", 0), ""},
        {"both", "VALOR", "VALOR > 0", gravar("VALOR", -1), ""},
        {"deletions", "CODIGO", "", excluir, ""},
        {"deletions of some", "", "",
         [](TnClientDataSet &cds) {
             if (cds["CODIGO"].AsInteger() % 2 == 1)
                 cds.Delete();
         },
         "2 4"},
        {"new rows", "CODIGO", "", [](TnClientDataSet &cds) { cds.AppendRecord({cds["CODIGO"].AsInteger() + 10, "Nova", 1}); },
         "1 2 3 4 11 12 13 14"},
    };
    for (const TCaso &caso : casos) {
        SCOPED_TRACE(caso.Nome);
        TAlugueis cds;
        cds.Locate("CODIGO", 2);
        cds.Edit();
        // Gives row 2 a value, without which the filter VALOR > 0 would hide it from the start.
        cds["VALOR"] = 700;
        cds.Post();
        cds.AppendRecord({4, "Davi", 300});
        cds.SetIndexFieldNames(caso.Ordem);
        cds.SetFilter(caso.Filtro);
        // The first character decides: an empty text begins with the zero character, which turns
        // the filter off.
        cds.SetFiltered(*caso.Filtro);
        QStringList vistas;
        cds.ForEach([&] {
            vistas << cds["CODIGO"].AsString();
            caso.Acao(cds);
        });
        vistas.sort();
        EXPECT_EQ(vistas.join(u' '), "1 2 3 4");
        // The edit of the last row has no next row to post it, so ForEach must do it at its end.
        EXPECT_EQ(cds.State(), dsBrowse);
        cds.SetIndexFieldNames("CODIGO");
        // The filter is still on here, so rows that were written out of it are missing from the
        // result.
        EXPECT_EQ(cds.Codigos(), caso.Ficam);
    }
}

TEST(ClientDataSet, ForEachKnowsWhereItIs)
{
    TAlugueis cds;
    cds.SetIndexFieldNames("CODIGO");
    cds.Locate("CODIGO", 2);
    QStringList posicoes;
    cds.ForEach([&] {
        // The position counts the rows that remain: once code 1 is deleted, code 2 is number 1 of
        // 2.
        posicoes << QString("%1/%2").arg(cds.RecNo()).arg(cds.RecordCount());
        if (cds["CODIGO"].AsInteger() == 1)
            cds.Delete();
    });
    EXPECT_EQ(posicoes.join(u' '), "1/3 1/2 2/2");
    EXPECT_EQ(cds["CODIGO"].AsInteger(), 2) << "back on the row from before";
    // Closing takes away the rows that are being walked through, and that is raised as an error.
    EXPECT_THROW(cds.ForEach([&] { cds.Close(); }), Exception);
}

TEST(ClientDataSet, ARefusedPostStaysInEdition)
{
    TAlugueis cds;
    const auto anterior = cds.BeforePost;
    cds.BeforePost = [](TnClientDataSet &ds) {
        if (ds["VALOR"].AsFloat() < 0)
            throw EnField(ds["VALOR"], "Valor negativo!");
    };
    cds.Edit();
    cds["VALOR"] = -1;
    // Leaving a row posts it first. As the rule refuses, the cursor stays and the typed value is
    // kept for correction.
    EXPECT_THROW(cds.Next(), EnField);
    EXPECT_EQ(cds.State(), dsEdit);
    EXPECT_EQ(cds["VALOR"].AsFloat(), -1);
    EXPECT_EQ(cds["VALOR"].OldValue(), Variant(900.5));
    cds.Cancel();
    EXPECT_EQ(cds["VALOR"].AsFloat(), 900.5);

    cds["NOME"].Required = true;
    cds.Append();
    cds["CODIGO"] = 8;
    // NOME was left empty, and a required field is checked at Post, not at Append.
    EXPECT_THROW(cds.Post(), EnField);
    cds.Cancel();
    EXPECT_EQ(cds["CODIGO"].AsInteger(), 3) << "back on the row from before";
}

TEST(ClientDataSet, AnUntouchedNewRowVanishes)
{
    TAlugueis cds;
    // A value given by this handler doesn't count as typed, so First drops the new row instead of
    // posting it.
    cds.OnNewRecord = [](TnClientDataSet &ds) { ds["VALOR"] = 100; };
    cds.Append();
    EXPECT_EQ(cds["VALOR"].AsFloat(), 100);
    cds.First();
    EXPECT_EQ(cds.RecordCount(), 3);
}

TEST(ClientDataSet, SeveralCursorsShareTheRows)
{
    TAlugueis cds;
    TnClientDataSet outro;
    // The clone has the same rows but its own order and place: outro stands on Ana, who has the
    // highest VALOR, while cds stays on Carla.
    outro.CloneCursor(cds);
    outro.SetIndexFieldNames("VALOR DESC");
    outro.First();
    EXPECT_EQ(outro["NOME"].AsString(), "Ana");
    EXPECT_EQ(cds["NOME"].AsString(), "Carla");
    cds.AppendRecord({4, "Davi", 5000});
    outro.First();
    EXPECT_EQ(outro["NOME"].AsString(), "Davi");
    outro.Delete();
    EXPECT_EQ(cds.Codigos(), "3 1 2");
    cds.Close();
    EXPECT_EQ(outro.RecordCount(), 3) << "the rows outlive the cursor that made them";
}

TEST(ClientDataSet, TheLogGivesEveryChangeBack)
{
    TAlugueis cds;
    cds.Edit();
    cds["VALOR"] = 1;
    cds.Post();
    // Marks the log after the first change, so what is undone later must stop at VALOR = 1.
    const size_t ponto = cds.SavePoint();
    cds.Edit();
    cds["VALOR"] = 2;
    cds["NOME"] = "X";
    cds.Post();
    cds.AppendRecord({7});
    cds.Locate("CODIGO", 1);
    cds.Delete();
    // One for the edited row, one for the new row and one for the deletion.
    EXPECT_EQ(cds.ChangeCount(), 3);
    cds.SetSavePoint(ponto);
    cds.Locate("CODIGO", 3);
    EXPECT_EQ(cds["VALOR"].AsFloat(), 1);
    // The save point brings back the row but not its history: the old value is still the one from
    // before the first change.
    EXPECT_EQ(cds["VALOR"].OldValue(), Variant(900.5));
    EXPECT_EQ(cds.Codigos(), "3 1 2");
    cds.RevertRecord();
    EXPECT_EQ(cds["VALOR"].AsFloat(), 900.5);
    EXPECT_EQ(cds.ChangeCount(), 0);
}

TEST(ClientDataSet, WhileARuleAsksTheRowIsNeitherWrittenAgainNorGivenUp)
{
    TAlugueis cds;
    // A Post from within BeforePost would call the handler again without end, so it has to raise.
    std::function<void()> enquanto = [&] { cds.Post(); };
    cds.BeforePost = [&](TnClientDataSet &) { enquanto(); };
    for (const char *nome : {"Bia", "Bruno"}) {
        cds.Edit();
        cds["NOME"] = nome;
        EXPECT_THROW(cds.Post(), Exception) << nome;
        // In the second round the handler cancels the row that is being posted. The old name is
        // back, and the outer Post raises rather than pass for a success.
        enquanto = [&] { cds.Cancel(); };
    }
    EXPECT_EQ(cds["NOME"].AsString(), "Carla");
    enquanto = [] {};
    cds.Edit();
    cds["NOME"] = "Bia";
    cds.Post();
    EXPECT_EQ(cds["NOME"].AsString(), "Bia");
}

TEST(ClientDataSet, TotalsOfDecimalsAreExact)
{
    TAlugueis cds;
    cds.EmptyDataSet();
    // Doubles can't hold these amounts exactly and adding them may leave a tiny remainder, so the
    // sum has to be made in decimals to be exactly 0.
    for (const double valor : {1000.10, -600.06, -400.04})
        cds.AppendRecord({1, "x", valor});
    EXPECT_EQ(cds.Agregar("SUM(VALOR)").AsFloat(), 0.0);
    EXPECT_EQ(cds.Agregar("max(VALOR)"), Variant(1000.1));
    cds.SetFilter("VALOR < 0");
    cds.SetFiltered(true);
    // Totals take the visible rows only, here the two negative ones.
    EXPECT_EQ(cds.Agregar("COUNT(*)"), Variant(2));
    cds.EmptyDataSet();
    // The sum of no rows is null, not 0.
    EXPECT_TRUE(cds.Agregar("SUM(VALOR)").IsNull());
}

TEST(ClientDataSet, CalculatedFieldsFollowTheRowAndTheEdit)
{
    TnClientDataSet cds;
    cds.AddField("VALOR", ftFMTBcd, 0, 2);
    cds.AddField("DOBRO", ftFMTBcd, 0, 2).Calculado = true;
    // Runs again while the row is being edited: with VALOR at 4, DOBRO is 8 before Post.
    cds.OnCalcFields = [](TnClientDataSet &ds) { ds["DOBRO"] = ds["VALOR"].AsFloat() * 2; };
    cds.CreateDataSet();
    for (const int valor : {5, 1, 3})
        cds.AppendRecord({valor});
    cds.Edit();
    cds["VALOR"] = 4;
    EXPECT_EQ(cds["DOBRO"].AsFloat(), 8);
    cds.Post();
    // A filter may use a calculated column: of 10, 2 and 8, two are above 7.
    cds.SetFilter("DOBRO > 7");
    cds.SetFiltered(true);
    EXPECT_EQ(cds.RecordCount(), 2);
    cds.First();
    EXPECT_EQ(cds["DOBRO"].AsFloat(), 10);
    // Three insertions. The later edit is part of its row's insertion, and calculated values
    // aren't logged.
    EXPECT_EQ(cds.ChangeCount(), 3);
}

TEST(ClientDataSet, ADetailShowsTheRowsOfItsMaster)
{
    TAlugueis mestre;
    TnClientDataSet recibos;
    recibos.FieldDefs = {{"CODIGOALUGUEL", ftInteger}, {"MES", ftInteger}};
    recibos.CreateDataSet();
    // Two receipts belong to code 1 and one each to 3 and 2. The master starts on 3 and Next
    // brings it to 1, so one and then two rows show.
    for (const int codigo : {1, 3, 1, 2})
        recibos.AppendRecord({codigo, codigo * 10});
    recibos.SetMaster(&mestre, "CODIGO", "CODIGOALUGUEL");
    EXPECT_EQ(recibos.RecordCount(), 1);
    mestre.Next();
    EXPECT_EQ(recibos.RecordCount(), 2);
    recibos.Append();
    recibos["MES"] = 12;
    recibos.Post();
    EXPECT_EQ(recibos["CODIGOALUGUEL"].AsInteger(), 1) << "a new detail belongs to the master's row";
    recibos.SetMaster(nullptr);
    EXPECT_EQ(recibos.RecordCount(), 5);
}

TEST(ClientDataSet, MapObjectsFollowTheCurrentRow)
{
    TAlugueis cds;
    TMapAluguel &mapa = cds.PegarMapper<TMapAluguel>();
    // Asking again gives the same object, so a reference that is kept goes on following the
    // cursor.
    EXPECT_EQ(&mapa, &cds.PegarMapper<TMapAluguel>());
    EXPECT_EQ(mapa.NOME.AsString(), "Carla");
    cds.Next();
    EXPECT_EQ(mapa.VALOR.AsFloat(), 1200);
    // A missing column can be asked about and reads as 0, but writing to it raises, so that no
    // value is lost in silence.
    EXPECT_FALSE(mapa.MULTA.Existe());
    EXPECT_EQ(mapa.MULTA.AsFloat(), 0);
    EXPECT_THROW(mapa.MULTA = 5, Exception);
}

// Cursors with different orders, ranges and filters look at the same rows while these change at random. Each must always
// show exactly what sorting and filtering all rows anew would give.
TEST(ClientDataSet, CursorsAgreeWithAPlainListAfterAnyChange)
{
    // The fixed seed makes every run draw the same steps, so a failing step number can be reached
    // again.
    std::mt19937 sorteio(7);
    const auto ate = [&](int n) { return int(sorteio() % unsigned(n)); };
    TnClientDataSet base;
    base.FieldDefs = {{"ID", ftInteger}, {"A", ftInteger}, {"B", ftString, 5}};
    base.CreateDataSet();
    // A cursor beside a plain description of what it should show: aceita stands for its range and
    // filter, antes for its order.
    struct TVisao {
        TnClientDataSet cds;
        std::function<bool(int a, const QString &b)> aceita;
        std::function<bool(const VariantList &, const VariantList &)> antes;
    };
    std::array<TVisao, 4> visoes;
    const auto porId = [](const VariantList &x, const VariantList &y) { return x[0].AsInteger() < y[0].AsInteger(); };
    const auto porA = [=](const VariantList &x, const VariantList &y) {
        const int o = CompareVariant(x[1], y[1]);
        // Equal values fall back on ID. As that is the number of the step that added the row, it
        // is also the order of arrival.
        return o ? o < 0 : porId(x, y);
    };
    const auto porB = [=](const VariantList &x, const VariantList &y) {
        // Only the compared values change sides for the falling order; rows with equal B still go
        // by rising ID.
        const int o = CompareVariant(y[2], x[2]);
        return o ? o < 0 : porId(x, y);
    };
    const auto todos = [](int, const QString &) { return true; };
    for (auto &visao : visoes)
        visao.cds.CloneCursor(base);
    visoes[0].aceita = todos;
    visoes[0].antes = porId;
    visoes[1].aceita = [](int a, const QString &) { return a >= 2 && a <= 5; };
    visoes[1].antes = porA;
    visoes[1].cds.SetIndexFieldNames("A");
    visoes[1].cds.SetRange({2}, {5});
    visoes[2].aceita = [](int, const QString &b) { return b > "m"; };
    visoes[2].antes = porB;
    visoes[2].cds.SetIndexFieldNames("B DESC");
    visoes[2].cds.SetFilter("B > 'm'");
    visoes[2].cds.SetFiltered(true);
    visoes[3].aceita = [](int a, const QString &b) { return a > 3 && a <= 8 && b < "p"; };
    visoes[3].antes = porA;
    visoes[3].cds.SetIndexFieldNames("A");
    // The bounds 4 and 8 are the same as a > 3 and a <= 8 above, since A holds whole numbers.
    visoes[3].cds.SetRange({4}, {8});
    visoes[3].cds.OnFilterRecord = [](TnClientDataSet &ds) { return ds["B"].AsString() < "p"; };
    visoes[3].cds.SetFiltered(true);

    std::vector<VariantList> lista;
    for (int passo = 0; passo < 3000; ++passo) {
        TnClientDataSet &cds = visoes[size_t(ate(4))].cds;
        const int a = ate(10);
        // One to three copies of one letter, so equal values are frequent and the order among them
        // is tested too.
        const QString b(1 + ate(3), QChar('a' + ate(26)));
        // Deletions are drawn only above 60 rows, so the list grows first and is then kept from
        // growing on through all the steps.
        switch (ate(lista.size() > 60 ? 4 : 3)) {
        case 0:
            cds.AppendRecord({passo, a, b});
            lista.push_back({passo, a, b});
            break;
        case 1:
        case 2:
            if (cds.IsEmpty())
                break;
            cds.SetRecNo(1 + ate(cds.RecordCount()));
            // The list is changed before the row is. After Post the row may have left this view,
            // and ID would then be read from another one.
            for (auto &item : lista)
                if (item[0] == cds["ID"].AsVariant())
                    item = {item[0], a, passo % 3 ? b : item[2].AsString()};
            cds.Edit();
            cds["A"] = a;
            // Every third step leaves B alone, so that an edit of A by itself is tried as well.
            // The list above follows the same rule.
            if (passo % 3)
                cds["B"] = b;
            cds.Post();
            break;
        default:
            if (cds.IsEmpty())
                break;
            cds.SetRecNo(1 + ate(cds.RecordCount()));
            // Must come before Delete, which puts another row under the cursor.
            std::erase_if(lista, [&](const VariantList &item) { return item[0] == cds["ID"].AsVariant(); });
            cds.Delete();
        }
        for (auto &visao : visoes) {
            std::vector<VariantList> esperada;
            std::ranges::copy_if(lista, std::back_inserter(esperada),
                                 [&](const VariantList &i) { return visao.aceita(int(i[1].AsInteger()), i[2].AsString()); });
            std::ranges::sort(esperada, visao.antes);
            QStringList quero, vejo;
            for (const auto &item : esperada)
                quero << item[0].AsString();
            // NaPosicao counts from 0, where SetRecNo above counts from 1.
            for (int i = 0; i < visao.cds.RecordCount(); ++i)
                visao.cds.NaPosicao(i, [&] { vejo << visao.cds["ID"].AsString(); });
            ASSERT_EQ(vejo.join(u' '), quero.join(u' ')) << "step " << passo << ", view " << &visao - visoes.data();
            ASSERT_EQ(visao.cds.IsEmpty(), visao.cds.RecNo() == 0);
        }
    }
}
