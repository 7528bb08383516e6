#include "nFinSFuncoes_U.h"
#include "nUtilDB.h"

namespace nFinSFuncoes_U {

QString DarBaixaServicosFixos(int codigoPessoaFin, TDateTime dataBaixa)
{
    if (dataBaixa == TDateTime())
        return {};
    UpDateValorCampo(QStringLiteral("SERVICOCONTRATO"), QStringLiteral("DATABAIXA"), dataBaixa,
                     QStringLiteral("CODIGOCLIENTE = :CLIENTE and DATABAIXA is null and DATAINICIO <= :DATA"), {codigoPessoaFin, dataBaixa});
    const auto restantes = ExecutarSQL(QStringLiteral("select S.DESCRSERVICOESCRIT, C.DATAINICIO from SERVICOCONTRATO C join SERVICOESCRIT S on S.CODIGOSERVICOESCRIT = C.CODIGOSERVICOESCRIT "
        "where C.CODIGOCLIENTE = :CLIENTE and C.DATABAIXA is null order by C.DATAINICIO, S.DESCRSERVICOESCRIT"), {codigoPessoaFin});
    QStringList servicos;
    restantes->ForEach([&] { servicos << QStringLiteral("%1 (%2)").arg(restantes->Fields(0).AsString(), restantes->Fields(1).Text()); });
    return servicos.join(QStringLiteral("\r\n"));
}

}
