// What engines do to a dataset once for each row: how much longer it takes on twice the rows.
// Links: platform_data
#include "medir.h"
#include "nClientDataSet.h"

namespace {

// Scatters the row numbers: 1,000,003 is prime, so no two rows below that number get the same key.
// Row 127 gives 1005713 - 1000003 = 5710. The product needs 64 bits, as 400,000 * 7919 exceeds an
// int.
int Espalhado(int i) { return int(i * int64_t(7919) % 1'000'003); }
void Incluir(TnClientDataSet &cds, int i) { cds.AppendRecord({i, Espalhado(i), i % 5}); }

// One operation to be repeated for each row. With Cheio the dataset holds all rows before the
// clock starts; without it the dataset begins empty and Passo appends them itself. Passo is a
// plain function pointer, so the lambdas may capture nothing.
struct TnCaso {
    const char *Nome, *Ordem;
    bool Cheio, Filtrado;
    void (*Passo)(TnClientDataSet &, int i);
};
const TnCaso Casos[] = {
    {"lookup", "", true, false, [](auto &cds, int i) { cds.Lookup("CHAVE", Espalhado(i), "ID"); }},
    {"locate on five values", "CHAVE", true, false, [](auto &cds, int i) { cds.Locate("GRUPO", i % 5); }},
    {"range under a filter", "ID", true, true, [](auto &cds, int i) { cds.SetRange({i}), cds.CancelRange(); }},
    {"two orders while appending", "ID", false, false,
     [](auto &cds, int i) { cds.SetIndexFieldNames(i % 2 ? "CHAVE" : "GRUPO"), Incluir(cds, i); }},
    {"append under order and filter", "CHAVE", false, true, Incluir},
    {"delete from the front", "ID", true, false, [](auto &cds, int) { cds.First(), cds.Delete(); }},
    {"count of changes", "", false, false, [](auto &cds, int i) { Incluir(cds, i), cds.ChangeCount(); }},
    {"revert", "", true, false, [](auto &cds, int) { cds.First(), cds.RevertRecord(); }},
    {"merge of the log", "", false, false, [](auto &cds, int i) { Incluir(cds, i), cds.MergeChangeLog(); }},
};

double MedirCaso(const TnCaso &caso, int linhas)
{
    TnClientDataSet cds, outro;
    cds.FieldDefs = {{"ID", ftInteger}, {"CHAVE", ftInteger}, {"GRUPO", ftInteger}};
    cds.CreateDataSet();
    // Cheio stands in the condition, so the loop does nothing for the cases that start empty.
    for (int i = 0; caso.Cheio && i < linhas; ++i)
        Incluir(cds, i);
    cds.SetIndexFieldNames(caso.Ordem);
    // The filter is set for every case but works only where Filtrado is true; it hides one row in
    // five.
    cds.SetFilter("GRUPO <> 2");
    cds.SetFiltered(caso.Filtrado);
    outro.CloneCursor(cds); // a second cursor in an order of its own
    outro.SetIndexFieldNames("CHAVE DESC");
    return Medir(qPrintable(QString("%1, %2 rows").arg(caso.Nome).arg(linhas)), [&] {
        for (int i = 0; i < linhas; ++i)
            caso.Passo(cds, i);
    });
}

}

int main()
{
    for (const TnCaso &caso : Casos) {
        const double base = MedirCaso(caso, 200'000);
        // Twice the rows take about twice the time if a step costs the same on any size, and four
        // times if each step goes through all rows. The 3 lies between the two.
        Razao(caso.Nome, MedirCaso(caso, 400'000), base, 3);
    }
}
