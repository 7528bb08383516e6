/*
 * Loads the lines of an accounting table with SQL of its own and derives from their rule texts a
 * small in-memory list of marks, one row per company, table and tax. CarregarTabelaCtb rebuilds
 * the marks of the table it loads, and AtualizarTabelaCtb drops them once the base class has done
 * its part. ChecarImposto merely searches this list, so its answers hold only for tables loaded
 * before.
 */
#include "nFisDMControleContabil_U.h"
#include "nFisDMControleEstab_U.h"
#include "nModuloDeControle.h"

namespace nFisDMControleContabil_U {
namespace {

TnModuloDeControle<TnFisDMControleContabil> controle("TnFisDMControleContabil", "Controle das Tabelas Contabeis");

constexpr int SoValorContabil = 96;
/// A tax counts as named when a rule has its text anywhere.
constexpr std::pair<int, const char *> Marcas[] = {{2, "ISS"},        {1, "ICMS"},          {10, "IPI"},    {12, "Compl"},
                                                   {13, "SubTribut"}, {11, "FunRural"},     {98, "Outros"}, {98, "PISCOFINS"},
                                                   {99, "ret"},       {97, "AcrescimoFin"}, {14, "Anexo"}};

}

TnFisDMControleContabil &ControleContabil() { return controle.Modulo(); }
void RegistrarControleContabil() { controle.Registrar(); }

TnFisDMControleContabil::TnFisDMControleContabil()
{
    cdsTabelaCtbImp.FieldDefs = {{"CodigoEmpresa", ftInteger}, {"CodigoTabCtb", ftInteger}, {"TipoImposto", ftSmallint}};
    cdsTabelaCtbImp.nLogChanges = false;
    cdsTabelaCtbImp.CreateDataSet();
    cdsTabelaCtbImp.SetIndexFieldNames("CodigoEmpresa;CodigoTabCtb;TipoImposto");
}

bool TnFisDMControleContabil::CarregarTabelaCtb(int64_t empresa, int64_t tabela)
{
    const bool temLinhas = TnDMControleContabil::CarregarTabelaCtb(empresa, tabela);
    QStringList regras;
    cdsTabelaCtb.ForEach([&] { regras << cdsTabelaCtb["RegraValorLctoCtb"].AsString(); });
    // Marks from an earlier load go first, or a tax that no rule names any more would stay marked.
    RetirarMarcas(empresa, tabela);
    // One rule may set several marks: a text with both "ICMS" and "ret" gives 1 and 99. Mark 98
    // has two texts, so ChecarImposto keeps it from being added twice.
    for (const auto &[marca, texto] : Marcas)
        if (!regras.filter(QString(texto), Qt::CaseInsensitive).isEmpty() && !ChecarImposto(empresa, tabela, marca))
            cdsTabelaCtbImp.AppendRecord({empresa, tabela, marca});
    // For a table without lines all_of is true, so it gets mark 96 too.
    if (std::ranges::all_of(regras, [](const QString &regra) { return !regra.compare("vlrContabil", Qt::CaseInsensitive); }))
        cdsTabelaCtbImp.AppendRecord({empresa, tabela, SoValorContabil});
    return temLinhas;
}

void TnFisDMControleContabil::AtualizarTabelaCtb(int64_t empresa, int64_t tabela)
{
    TnDMControleContabil::AtualizarTabelaCtb(empresa, tabela);
    RetirarMarcas(empresa, tabela);
}

void TnFisDMControleContabil::RetirarMarcas(int64_t empresa, int64_t tabela)
{
    // The key has only two of the three index fields, so it finds a mark of whatever tax, and the
    // loop ends when none is left.
    while (cdsTabelaCtbImp.FindKey({empresa, tabela}))
        cdsTabelaCtbImp.Delete();
}

bool TnFisDMControleContabil::ChecarTabelaCtbVariavel(int64_t empresa, int64_t tabela, const QString &variavel)
{
    return TodasAsLinhas(empresa, tabela, [&](const TnClientDataSet &linha) {
        // compare gives 0 for equal texts, hence the negation.
        return !linha["RegraValorLctoCtb"].AsString().compare(variavel, Qt::CaseInsensitive);
    });
}

nDMControleEstab_U::TnDMControleEstab *TnFisDMControleContabil::GetControleEstabProp() { return &nFisDMControleEstab_U::ControleEstab(); }

QString TnFisDMControleContabil::GerarSQLTabelaCtb() const
{
    return "select TL.SEQ , TL.ORIGEMCONTACTB , TL.NATURLCTOCTB , TL.CONTACTB , TL.CODIGOHISTCTB , TL.COMPLHISTCTB , "
           "TL.COMPLHISTCTBINFORMAR , TL.REGRAVALORLCTOCTB , TC.FORMATABCTBFIS , TL.CODIGOESTAB from TABELACTBFISLCTOCTB TL "
           "join TABELACTBFIS TC on TL.CODIGOEMPRESA = TC.CODIGOEMPRESA and TL.CODIGOTABCTBFIS = TC.CODIGOTABCTBFIS ";
}

QString TnFisDMControleContabil::GerarFiltroTabelaCtb(int64_t empresa, int64_t tabela, bool paraSQL) const
{
    // The SQL form needs the TL prefix because both joined tables have these columns.
    return paraSQL ? QString(" TL.CodigoEmpresa = %1 and TL.CodigoTabCtbFis = %2").arg(empresa).arg(tabela)
                   : TnDMControleContabil::GerarFiltroTabelaCtb(empresa, tabela, false);
}

}
