/*
 * Writes conditions on CODIGOOPERACAOFIS as text, either as a plain range or as a list of codes
 * read from OPERACAOFIS at each call.
 */
#include "nUtilOperacaoFis_U.h"
#include "nUtilDB.h"

namespace nUtilOperacaoFis_U {

QString GerarFiltroOperacaoFis(int64_t primeira, int64_t ultima)
{
    return QString("CODIGOOPERACAOFIS >= %1 and CODIGOOPERACAOFIS <= %2").arg(primeira).arg(ultima);
}

QString GerarFiltroOutraOperacaoFis(int64_t primeira, int64_t ultima)
{
    TnSQLPreparado operacoes = nDMConexao.Preparar(
        "select CODIGOOPERACAOFIS from OPERACAOFIS where LANCAOUTRAOPE = '1' and CODIGOOPERACAOFIS between :PRIMEIRA and :ULTIMA order by CODIGOOPERACAOFIS");
    operacoes.Params({primeira, ultima}).Abrir();
    QStringList codigos;
    while (operacoes.Buscar())
        codigos << operacoes.Valor().AsString();
    // SQL doesn't accept an empty "in ()", so the list holds 0 when no operation qualifies.
    return QString("CODIGOOPERACAOFIS in (%1)").arg(codigos.isEmpty() ? "0" : codigos.join(u','));
}

}
