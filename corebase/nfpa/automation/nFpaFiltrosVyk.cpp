/*
 * Loads the codes that belong to a company into one list and turns that list into a condition for
 * another query. A list has to be loaded before Restringir is called.
 */
#include "nFpaFiltrosVyk.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nFpaFiltrosVyk {

// Only the values of coluna are kept, so the statement may select other columns too.
void TnCodigosDaEmpresa::CarregarSQL(const QString &sql) { codigos = MontarInclusao(GetFieldRecordValues(*ExecutarSQL(sql), coluna)); }

void TnCodigosDaEmpresa::Carregar(const char *tabela, const char *condicao)
{
    CarregarSQL(QString("select E.%1 from %2 E where E.CodigoEmpresa = %3%4 order by 1")
                    .arg(coluna, tabela, ValorParaSQL(ExternalVar("gCodigoEmpresa"), ftInteger), TemDados(" and ", condicao)));
}

QString TnCodigosDaEmpresa::Restringir(const QString &filtro) const
{
    // The joining "and" is asked for only after an existing condition. The query that receives the
    // text must use the alias t_t.
    const bool primeira = Trim(filtro).isEmpty();
    return (primeira ? QString() : filtro) + FilterInterval(QString("t_t.") + coluna, codigos, !primeira);
}

void TnFuncionarioFilial::CarregarSqlFuncionarioFilial(const QString &estabs)
{
    // The newest transfer decides: someone moved from establishment 1 in January to 2 in March
    // counts for 2 only.
    CarregarSQL(
        "Select T_T.CodigoEmpresa, FL.CodigoEstab, T_T.CodigoFuncContr From FUNCCONTRATO T_T "
        "Join (Select CODIGOEMPRESA, CODIGOFUNCCONTR, Max(DataTransf) DataTransf From FUNCLOCAL Group By CODIGOEMPRESA, CODIGOFUNCCONTR) "
        "FLL ON FLL.CODIGOEMPRESA = T_T.CODIGOEMPRESA And FLL.CODIGOFUNCCONTR = T_T.CODIGOFUNCCONTR "
        "Join FUNCLOCAL FL ON FL.CODIGOEMPRESA = FLL.CODIGOEMPRESA And FL.CODIGOFUNCCONTR = FLL.CODIGOFUNCCONTR "
        "And FL.DataTransf = FLL.DataTransf "
        + FiltroInclusion("FL.CodigoEmpresa", ExternalVar("gCodigoEmpresa")) + FiltroInclusion("FL.CodigoEstab", estabs));
    if (codigos.isEmpty())
        codigos = "0"; // nobody, not everybody
}

}
