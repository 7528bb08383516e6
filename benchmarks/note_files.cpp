// Splits a file of 10,000 service notes and one of 100,000, and compares the time and the most memory that the program has held.
// Then finds a value of each item in invoices of 500 and 5,000 items.
// Links: corebase_fiscal
#include "medir.h"
#include "nXmlUtilsArquivos_U.h"
#include "nXmlUtils_U.h"
#include <QTemporaryDir>
#include <sys/resource.h>

using namespace nXmlUtils_U;

namespace {

// Checks how splitting a file of notes and searching an invoice scale when the input is ten times
// as large. Each input is built before the clock starts, so only the splitting or the search is
// timed. A split returns its time with the peak memory of the process, which is why the small file
// must be split before the large one.
struct TnCusto {
    double Tempo, Memoria;
};

TnCusto Quebrar(const char *passo, int notas)
{
    const QTemporaryDir pasta;
    QFile arquivo(pasta.filePath("notas.xml"));
    arquivo.open(QFile::WriteOnly);
    const QByteArray servicos = QByteArray("Administração de imóveis. ").repeated(60);
    for (int i = 0; i < notas; ++i)
        arquivo.write("<Nfse><Numero>" + QByteArray::number(i) + "</Numero><Discriminacao>" + servicos + "</Discriminacao></Nfse>\n");
    arquivo.close();

    TnQuebradorArquivos quebrador({1, std::make_unique<TnLeitorNotasBuffer>("<Lista>{{notas}}</Lista>", "<Nfse>", "</Nfse>", 500, 65'536)},
                                  {arquivo.fileName()}, pasta.path());
    const double tempo = Medir(passo, [&] { quebrador.Quebrar(); });
    // ru_maxrss never falls during the life of the process, so an earlier, larger run would hide
    // what a smaller one needs.
    rusage uso{};
    getrusage(RUSAGE_SELF, &uso);
    return {tempo, double(uso.ru_maxrss)};
}

double ProcurarItens(const char *passo, int itens)
{
    const QByteArray outras = QByteArray("<c>1</c>").repeated(50);
    QByteArray nota = "<NFe>";
    for (int i = 0; i < itens; ++i)
        nota += "<det><prod>" + outras + "<vProd>1</vProd></prod></det>";
    const IXMLDocument documento(QString::fromLatin1(nota + "</NFe>"));
    return Medir(passo, [&] { documento.DocumentElement().SelectNodes(TnXmlUtils::X({"det", "vProd"})); });
}

}

int main()
{
    const TnCusto pequeno = Quebrar("split 10000 notes", 10'000), grande = Quebrar("split 100000 notes", 100'000);
    Razao("ten times the file, time", grande.Tempo, pequeno.Tempo, 11);
    Razao("ten times the file, memory", grande.Memoria, pequeno.Memoria, 1.1);
    const double poucos = ProcurarItens("values of 500 items", 500);
    // Linear work would give about 10 and quadratic work about 100, so 30 leaves room for noise
    // and still tells them apart.
    Razao("ten times the items", ProcurarItens("values of 5000 items", 5000), poucos, 30);
}
