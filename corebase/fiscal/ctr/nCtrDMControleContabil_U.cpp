/*
 * Supplies the general control of posting tables with what is particular to tax payments: the
 * query, its filter, the establishment control and the check of the value rule.
 */
#include "nCtrDMControleContabil_U.h"
#include "nCtrDMControleEstab_U.h"
#include "nModuloDeControle.h"

namespace nCtrDMControleContabil_U {

static TnModuloDeControle<TnCtrDMControleContabil> controle("TnCtrDMControleContabil", "Controle das Tabelas Contabeis");

TnCtrDMControleContabil &ControleContabil() { return controle.Modulo(); }
void RegistrarControleContabil() { controle.Registrar(); }

bool TnCtrDMControleContabil::ChecarTabelaCtbVlrContabil(int64_t empresa, int64_t tabela)
{
    // Outer spaces and case don't matter; compare gives 0 for equal texts, hence the negation.
    return TodasAsLinhas(empresa, tabela, [](const TnClientDataSet &linha) {
        return !linha["RegraValorLctoCtb"].AsString().trimmed().compare("vlrCredito", Qt::CaseInsensitive);
    });
}

nDMControleEstab_U::TnDMControleEstab *TnCtrDMControleContabil::GetControleEstabProp() { return &nCtrDMControleEstab_U::ControleEstab(); }

QString TnCtrDMControleContabil::GerarSQLTabelaCtb() const
{
    return "select SEQ ,CODIGOESTAB ,NATURLCTOCTB ,CONTACTB ,CODIGOHISTCTB ,COMPLHISTCTB ,REGRAVALORLCTOCTB ,COMPLHISTCTBINFORMAR "
           "from TABELACTBCTRLCTOCTB ";
}

QString TnCtrDMControleContabil::GerarFiltroTabelaCtb(int64_t empresa, int64_t tabela, bool paraSQL) const
{
    // The key column is called CodigoTabCtbCtr in the database but CodigoTabCtb otherwise, so
    // paraSQL picks the name.
    return QString(" CodigoEmpresa = %1 and %2 = %3").arg(empresa).arg(paraSQL ? "CodigoTabCtbCtr" : "CodigoTabCtb").arg(tabela);
}

}
