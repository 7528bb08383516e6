/*
 * Extends the statement of the property list with correlated sub-selects, one per further column.
 * The first opening builds them from a table that depends on the active modules, keeps their text
 * in one member and creates a field for each. That same text goes into the statement for the whole
 * list and into the one that fetches single rows again, so both results have the same columns and
 * can be merged. While lookups are ignored the text stays empty and the statements remain as they
 * were.
 */
#include "realtymenuDCIMOVEL_U.h"
#include "nDicionario.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nLeitorSQL.h"

namespace realtymenuDCIMOVEL_U {

namespace {

/// Each is a select of one value, so that a property with two contracts or sellers is still one row.
struct TnColuna {
    const char *Nome, *Caption, *Dicionario;
    TnFieldType Tipo;
    QString Select;
    // False leaves the column out altogether, from the statement as well as from the fields.
    bool Oferecida = true;
};

// The condition is appended as it stands, so it has to begin with " and ". The alias t_t is the
// property's row in the outer statement.
QString DoImovel(const QString &valor, const QString &tabela, const QString &condicao = {})
{
    return QString("select %1 from %2 X where X.CODIGOESCRIT = t_t.CODIGOESCRIT and X.CODIGOIMOVEL = t_t.CODIGOIMOVEL%3")
        .arg(valor, tabela, condicao);
}

// Without "+ 0" the engine would look for the lowest person by walking through all of them, for each property.
constexpr char PrimeiraPessoa[] = "min(X.CODIGOPESSOAFIN + 0)";

// Looks at the sale with the highest code that is not cancelled and has TIPOVENDA 0, then takes
// its lowest person. With sales 3 and 7, of which 7 is cancelled, the persons come from 3; without
// such a sale the column is null.
QString DaUltimaVenda(const QString &tabela, const QString &condicao = {})
{
    const QString venda =
        DoImovel("max(X.CODIGOVENDA)", "VENDAIMOVEL",
                 " and exists (select 1 from VENDA VE where VE.CODIGOESCRIT = X.CODIGOESCRIT and VE.CODIGOVENDA = X.CODIGOVENDA "
                 "and VE.DATACANCELAMENTO is null and VE.TIPOVENDA = 0)");
    return QString("select min(P.CODIGOPESSOAFIN + 0) from %1 P where P.CODIGOESCRIT = t_t.CODIGOESCRIT and P.CODIGOVENDA = (%2)%3")
        .arg(tabela, venda, condicao);
}

std::vector<TnColuna> Colunas()
{
    // Buyer and seller show with either of two modules, the sale price with npmnVen alone.
    const bool locacao = ModuloAtivo(npmnLoc), vendas = ModuloAtivo(npmnVen), vendasEObras = vendas || ModuloAtivo(npmnInc);
    const char *pessoa = "CODIGOPESSOAFIN";
    return {
        {"IPTULOTE", "Lote", "DICSTR30", ftString, DoImovel("X.IPTULOTE", "IMOVELDOC")},
        {"IPTUQUADRA", "Quadra", "DICSTR30", ftString, DoImovel("X.IPTUQUADRA", "IMOVELDOC")},
        {"REGMATRICULA", "Matrícula", "DICSTR30", ftString, DoImovel("X.REGMATRICULA", "IMOVELDOC")},
        {"CODIGOPESSOAFIN", "Proprietário", pessoa, ftInteger,
         DoImovel(PrimeiraPessoa, "IMOVELPESSOA", " and X.BAIXA = '0' and X.TIPOVINCULO = 1 and X.RESPONSAVEL = '1'")},
        {"CODIGOCOMPRADOR", "Comprador", pessoa, ftInteger, DaUltimaVenda("VENDACOMPRADOR"), vendasEObras},
        {"CODIGOVENDEDOR", "Vendedor", pessoa, ftInteger, DaUltimaVenda("VENDAVENDEDOR", " and P.RESPONSAVEL = '1'"), vendasEObras},
        {"VLRVENDA", "Valor Venda", "DICVALOR", ftFMTBcd, DoImovel("X.VLRVENDA", "IMOVELVALORES"), vendas},
        {"CODIGOINQUILINO", "Inquilino", pessoa, ftInteger, DoImovel(PrimeiraPessoa, "CONTRATO", " and X.BAIXADO = '0'"), locacao},
        {"VLRLOCACAO", "Valor Locação", "DICVALOR", ftFMTBcd, DoImovel("X.VLRLOCACAO", "IMOVELVALORES"), locacao},
    };
}

}

void TnMobDCIMOVEL::DataModuleCreate()
{
    PerfCadNaoTrazNadaManual = nmfNormal;
    TnDMClientDataSet::DataModuleCreate();
}

void TnMobDCIMOVEL::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    for (const char *campo : {"TIPOCONSTRUCAO", "ESTADODOIMOVEL", "OPCAO", "DTANGARIACAO", "DTOPCAODIAS", "DTOPCAOINICIO", "DTOPCAOFIM"})
        EdVisibleField(campo, false);
    form.Inativo = {2, "BAIXADO", "1"};
}

void TnMobDCIMOVEL::nClientDataSetOpen()
{
    // The fields have to be there before the base opens the dataset, and are made only once, since
    // the filled text stops a second round.
    if (colunas.isEmpty() && !IgnorarLookup() && !nClientDataSet.Active())
        CriarColunas();
    TnDMClientDataSet::nClientDataSetOpen();
}

void TnMobDCIMOVEL::CriarColunas()
{
    for (const TnColuna &coluna : Colunas()) {
        if (!coluna.Oferecida)
            continue;
        // With its leading comma the text fits right behind the last column of the select list.
        colunas += QString(",(%1) %2").arg(coluna.Select, coluna.Nome);
        TField &campo =
            nClientDataSet.AddField(coluna.Nome, coluna.Tipo, coluna.Tipo == ftString ? 30 : 0, coluna.Tipo == ftFMTBcd ? 2 : 0);
        Dicionario().Configurar(campo, Declaracao(), {{"Dicionario", coluna.Dicionario}, {"DisplayLabel", coluna.Caption}});
    }
    AddFieldLookup(nClientDataSet);
}

// Turns "select A from IMOVEL t_t" into "select A,(select ...) IPTULOTE from IMOVEL t_t". The
// statement must contain the searched text literally, alias included.
QString TnMobDCIMOVEL::ComColunas(QString sql) const { return sql.insert(sql.indexOf(" from IMOVEL t_t"), colunas); }

void TnMobDCIMOVEL::PrepararSQL()
{
    TnDMClientDataSet::PrepararSQL();
    nClientDataSet.CommandText = ComColunas(nClientDataSet.CommandText);
}

void TnMobDCIMOVEL::FetchRegistros(const QString &condicao, const VariantList &valores)
{
    // Only an open list has rows to merge into; the primary key decides which of them are
    // replaced.
    if (nClientDataSet.Active())
        MesclarCDS(*ExecutarSQL(ComColunas(AcrescentarCondicao(Declaracao().CommandText, condicao)), valores), nClientDataSet,
                   ChavePrimaria());
}

N_CLASSE(TnMobDCIMOVEL);

}
