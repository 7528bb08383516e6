#include "nFprRateioAutomatico.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nSQLTexto.h"

namespace nFprRateioAutomatico {

TnRateioAutomatico::TnRateioAutomatico()
{
    const auto linhas = ExecutarSQL(
        "select U.CODIGOCONTA, U.CODIGOCENTROCUSTO, U.PERCENTUALCC from FPRCONTACUSTO U join FPRCONTA C on C.CODIGOCONTA = U.CODIGOCONTA "
        "where exists (select 1 from FPRCONTARATEIOAUTOR A join FPRCONTA G on G.CODIGOCONTA = A.CODIGOCONTA "
        "where "
        + SqlNoGrupo("C.CLASSIFCONTA", "G.CLASSIFCONTA") + ") order by U.CODIGOCONTA, U.CODIGOCENTROCUSTO");
    linhas->ForEach(
        [&] { centros[linhas->Fields(0).AsInteger()].emplace_back(linhas->Fields(1).AsInteger(), linhas->Fields(2).AsFloat()); });
}

void TnRateioAutomatico::Ratear(nFprEntidadeTransacao::TConta &conta) const
{
    const auto daConta = centros.find(conta.CodigoConta);
    if (daConta == centros.end())
        return;
    for (const auto &[centro, percentual] : daConta->second)
        conta.CentroCusto.push_back({.CodigoEscrit = conta.CodigoEscrit,
                                     .CodigoCentroCusto = centro,
                                     .PercentualCentroCusto = percentual,
                                     .Valor = RoundValor(conta.ValorConta * percentual / 100)});
}

}
