/*
 * Gathers the fiscal options of an establishment into one row from several selects. The
 * constructor declares the columns of these selects, and CarregarEstab later fills a row from the
 * same ones, so a new column in a table becomes an option by itself. ESTAB decides whether there
 * is a row; the other selects only complete it.
 */
#include "nFisDMControleEstab_U.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nFisDMControleEstab_U {
namespace {

constexpr const char *SQLEstab = "select * from ESTAB where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB";
// The start date is null unless the switch is '1', so a date left over from earlier use isn't
// seen.
constexpr const char *SQLContabil =
    "select C.*, C.UTILCENTROCUSTO USACENTROCUSTO, case C.UTILCENTROCUSTO when '1' then C.INICIOUTILCENTROCUSTO end DATAINICIALCENTROCUSTO "
    "from CFGEMPRESACTB C where C.CODIGOEMPRESA = :EMPRESA";
// A company whose general settings nobody has opened has those that they begin with.
constexpr const char *SQLPessoas =
    "select coalesce(G.USAPESSOACONTACTBAUTO, '1') USAPESSOACONTACTBAUTO, "
    "case G.USAGRUPESSOAPADRAO when '1' then P.CODIGOGRUPESSOA end CODIGOGRUPESSOA from EMPRESA E "
    "left join CFGEMPRESAGEM G on G.CODIGOEMPRESA = E.CODIGOEMPRESA left join CFGPLANOESPEC P on P.CODIGOEMPRESA = E.CODIGOEMPRESA "
    "where E.CODIGOEMPRESA = :EMPRESA";
// The order counts: the establishment's own settings are written after the company's.
constexpr const char *SQLFiscal[] = {
    "select * from CFGEMPRESAFIS where CODIGOEMPRESA = :EMPRESA",
    "select * from CFGESTABFIS where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
    SQLPessoas,
};

// Takes only column definitions. Names such as CODIGOEMPRESA come up repeatedly; DeclararConfig
// keeps the first.
void AcrescentarColunas(const char *sql, std::vector<TFieldDef> &opcoes)
{
    const auto colunas = GerarDBModelClientDataSet(sql);
    colunas->PrepararCampos();
    for (int i = 0; i < colunas->FieldCount(); ++i) {
        const TField &coluna = colunas->Fields(i);
        opcoes.push_back({coluna.FieldName, coluna.DataType, coluna.Size, coluna.DecimalCount});
    }
}

}

TnFisDMControleEstab &ControleEstab() { return TnSingleton<TnFisDMControleEstab>::GetInstance(); }

TnFisDMControleEstab::TnFisDMControleEstab()
{
    std::vector<TFieldDef> opcoes;
    AcrescentarColunas(SQLEstab, opcoes);
    AcrescentarColunas(SQLContabil, opcoes);
    for (const char *sql : SQLFiscal)
        AcrescentarColunas(sql, opcoes);
    DeclararConfig(opcoes);
}

bool TnFisDMControleEstab::CarregarEstab(int64_t empresa, int64_t estab)
{
    // Must run first, as it removes an earlier row.
    TnDMControleEstab::CarregarEstab(empresa, estab);
    if (!IncluirConfig(empresa, estab, SQLEstab))
        return false;
    const bool temContabilidade = CompletarConfig(SQLContabil);
    for (const char *sql : SQLFiscal)
        CompletarConfig(sql);
    // Only a null is filled, so this has to follow the selects that may bring a value.
    if (cdsConfig["UsaContabilidade"].IsNull())
        SetConfig("UsaContabilidade", int(temContabilidade && cdsConfig["Contabiliza"].AsInteger() != 0));
    return true;
}

}
