#include "nUtilProdutoAliqICMS_U.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nUtilProdutoAliqICMS_U {

TnUtilProdutoAliqICMS &ControleProdutoAliqIcms() { return TnSingleton<TnUtilProdutoAliqICMS>::GetInstance(); }
void ControleProdutoAliqIcmsDestroy() { TnSingleton<TnUtilProdutoAliqICMS>::ReleaseInstance(); }

namespace {

Variant Ler(const TnUtilProdutoAliqICMS &chave, const char *coluna)
{
    return PegarValorCampo("PRODUTOALIQICMS P join ESTAB E on E.CODIGOEMPRESA = P.CODIGOEMPRESA and E.SIGLAESTADO = P.SIGLAESTADO", coluna,
                           "P.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB and P.CODIGOPRODUTO = :PRODUTO",
                           {chave.CodigoEmpresa, chave.CodigoEstab, chave.CodigoProduto});
}

}

double TnUtilProdutoAliqICMS::AliqICMS() const
{
    const Variant doEstado = Ler(*this, "P.ALIQICMS");
    return doEstado.IsNull()
        ? PegarValorCampo("PRODUTO", "ALIQICMS", "CODIGOEMPRESA = :EMPRESA and CODIGOPRODUTO = :PRODUTO", {CodigoEmpresa, CodigoProduto})
              .AsFloat()
        : doEstado.AsFloat();
}
bool TnUtilProdutoAliqICMS::ExisteAliquotaCadastrada() const { return !Ler(*this, "P.CODIGOPRODUTO").IsNull(); }

void TnUtilProdutoAliqICMS::InserirAliquota(int64_t codigoProduto, double aliquota) const
{
    if (codigoProduto > 0 && aliquota > 0)
        ExecutarSQLDireto("insert into PRODUTOALIQICMS (CODIGOEMPRESA, CODIGOPRODUTO, SIGLAESTADO, ALIQICMS) "
                          "select CODIGOEMPRESA, cast(:PRODUTO as bigint), SIGLAESTADO, cast(:ALIQUOTA as double precision) from ESTAB "
                          "where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and SIGLAESTADO <> ''",
                          {codigoProduto, aliquota, CodigoEmpresa, CodigoEstab});
}

}
