#include "nListaEstabAtiva.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

std::unique_ptr<TnClientDataSet> CriarListaEstabAtiva(const QString &empresas, const QString &estabs, TDateTime dataInicial,
                                                      TDateTime dataFinal)
{
    return ExecutarSQL("select * from ESTAB where DATAENCERATIV >= :DATAINICIAL and DATAINICIOATIV <= :DATAFINAL"
                           + FiltroInclusion("CODIGOEMPRESA", empresas) + FiltroInclusion("CODIGOESTAB", estabs)
                           + " order by CODIGOEMPRESA, CODIGOESTAB",
                       {dataInicial.Data(), dataFinal.Data()});
}
