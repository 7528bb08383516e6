// A desk's dataset work, step by step; prints each step and its milliseconds.
// Links: platform_data
#include "medir.h"
#include "nClientDataSet.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include <QFile>
#include <chrono>
#include <cstdio>

namespace {

// The expected results in MedirDataset and the printed labels are written for this number;
// changing it means working them out again.
constexpr int Linhas = 100'000;
std::chrono::steady_clock::time_point inicio;

void Comecar() { inicio = std::chrono::steady_clock::now(); }

// Prints the time since the last Comecar and starts the clock again after the output, so that
// steps in a row need no Comecar between them and printing is not counted.
void Parcial(const char *passo)
{
    std::printf("%s\t%.1f\n", passo, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - inicio).count());
    std::fflush(stdout);
    Comecar();
}

// Writes the keys from de up to but without ate, in one transaction and with one prepared
// statement. VALOR is 1.01 times the key, so row 100 holds 101.00.
void Inserir(int de, int ate)
{
    nDMConexao.StartTransaction();
    TnSQLPreparado insercao = nDMConexao.Preparar("insert into T(ID, NOME, VALOR, DT) values(:ID, :NOME, :VALOR, :DT)");
    for (int i = de; i < ate; ++i)
        insercao.Params({i, QString("Nome %1").arg(i), i * 101 / 100.0, EncodeDate(2020, 1, 1) + i % 1000}).Executar();
    nDMConexao.Commit();
}

/// Resident memory in MB.
double Memoria()
{
    QFile arquivo("/proc/self/statm");
    // The second number of statm is the resident size in pages, counted here as 4096 bytes each.
    // Where the file cannot be opened the result is 0.
    return arquivo.open(QIODevice::ReadOnly) ? arquivo.readAll().split(' ')[1].toDouble() * 4096 / 1e6 : 0;
}

void MedirDataset()
{
    Comecar();
    Inserir(0, Linhas);
    Parcial("insert 100000 rows");

    TnClientDataSet cds;
    cds.CommandText = "select ID, NOME, VALOR, DT from T";
    Comecar();
    cds.Open();
    Parcial("open 100000 rows");
    // The reference is taken once and reads whatever row the cursor stands on, so the loops below
    // do not look the field up by name again.
    TField &valor = cds["VALOR"];
    double soma = 0;
    for (cds.First(); !cds.Eof(); cds.Next())
        soma += valor.AsFloat();
    Parcial("walk and sum");
    // This walk adds the same values to the same sum, which is then halved; the check at the end
    // thus fails if either walk misses rows.
    cds.ForEach([&] { soma += valor.AsFloat(); });
    soma /= 2;
    Parcial("the same with ForEach");
    cds.SetIndexFieldNames("ID");
    Parcial("order by ID");
    int achados = 0;
    // The keys run from 49 to 98000 in steps of 49, all of them different and present, so each
    // search must add 1.
    for (int i = 1; i <= 2000; ++i)
        achados += cds.Locate("ID", i * 49 % Linhas);
    Parcial("locate 2000 keys");
    // 1.01 times the key exceeds 50000 from key 49505 on, which leaves 99999 - 49505 + 1 = 50495
    // rows.
    cds.SetFilter("VALOR > 50000");
    cds.SetFiltered(true);
    int filtrados = 0;
    for (cds.First(); !cds.Eof(); cds.Next())
        ++filtrados;
    Parcial("filter and walk");
    cds.SetFiltered(false);
    // Going back to the first row happens before the clock starts. The order is by ID, so changing
    // VALOR does not move a row and Next reaches each of the first 10000 once.
    cds.First();
    Comecar();
    for (int i = 1; i <= 10000; ++i) {
        cds.Edit();
        valor = valor.AsFloat() + 1;
        cds.Post();
        cds.Next();
    }
    Parcial("edit 10000 rows");
    const int recusados = cds.ApplyUpdates(0);
    Parcial("apply 10000 updates");
    // The sum of 0 to 99999 is 4999950000, times 1.01 gives 5049949500; the tolerance allows for
    // rounding in the additions.
    if (achados != 2000 || filtrados != 50495 || recusados != 0 || std::abs(soma - 5049949500.0) > 0.01)
        throw Exception(QString("Resultado errado: %1 achados, %2 filtrados, %3 recusados, soma %4 %5")
                            .arg(achados)
                            .arg(filtrados)
                            .arg(recusados)
                            .arg(soma, 0, 'f', 2)
                            .arg(cds.UltimoErro));
}

void MedirMilhao()
{
    // Adds 900,000 rows to the 100,000 already there. This has to come after MedirDataset, whose
    // expected counts hold only for the smaller table.
    Inserir(Linhas, 10 * Linhas);
    // Taken after the inserts and before the dataset exists, so that the difference shows what
    // opening it adds.
    const double antes = Memoria();
    TnClientDataSet cds;
    cds.CommandText = "select ID, NOME, VALOR, DT from T";
    Comecar();
    cds.Open();
    Parcial("open 1000000 rows");
    std::printf("memory of 1000000 rows, MB\t%.0f\n", Memoria() - antes);
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBanco(config));
        nDMConexao.ExecutarSQLDireto("create table T(ID integer not null primary key, NOME varchar(100), VALOR numeric(15,2), DT date)");
        MedirDataset();
        MedirMilhao();
    });
}
