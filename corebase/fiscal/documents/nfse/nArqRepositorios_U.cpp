/*
 * Looks up service codes, products and CFOPs in the database. Service codes are read once, by the
 * first TryGet, into a map keyed by the normalised code, and each search normalises its argument
 * in the same way. The other two queries run anew on every call.
 */
#include "nArqRepositorios_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nArqRepositorios_U {

QString TnServicoMunicipalUtils::PadronizarCodigoServico(const QString &codigo)
{
    QString digitos = LimparStrToInteger(codigo);
    // A code made of zeros alone ends up empty.
    while (digitos.startsWith(u'0'))
        digitos.remove(0, 1);
    return digitos;
}

static std::map<QString, TnServicoMunicipal> LerServicos()
{
    std::map<QString, TnServicoMunicipal> servicos;
    for (const auto lidos = ExecutarSQL("select CODIGO, ID, DESCRICAO from SERVICOMUNICIPAL where TIPO = 0 order by ID"); !lidos->Eof();
         lidos->Next()) {
        const QString codigo = lidos->Fields(0).AsString();
        // The first row of a key stays: if "01.07" and "1.07" are both stored, the one with the
        // lower ID wins, because the query orders by ID.
        servicos.try_emplace(TnServicoMunicipalUtils::PadronizarCodigoServico(codigo),
                             TnServicoMunicipal{codigo, lidos->Fields(1).AsInteger(), 0, lidos->Fields(2).AsString()});
    }
    // Codes with no digit but zero share the empty key; without it, TryGet answers false for them.
    servicos.erase(QString());
    return servicos;
}

bool TnServicoMunicipalRepository::TryGet(const QString &codigo, TnServicoMunicipal &servico)
{
    // If the reading throws, the list stays unset and the next call tries again.
    if (!servicos)
        servicos = LerServicos();
    const auto achado = servicos->find(TnServicoMunicipalUtils::PadronizarCodigoServico(codigo));
    if (achado == servicos->end())
        return false;
    servico = achado->second;
    return true;
}

std::unique_ptr<TnClientDataSet> TnProdutoRepository::GetProdutosParaSugestoesNfse(int64_t empresa)
{
    return ExecutarSQL("select CODIGOPRODUTO, REFERENPRODUTO, DESCRPRODUTO, CODBARRA, 0 SCORE from PRODUTO "
                       "where CODIGOEMPRESA = :CODIGOEMPRESA and INDICADORTIPO = 9",
                       {empresa});
}

std::vector<int64_t> TnCFOPRepository::GetCfopsRetencao(int64_t empresa, int64_t estab)
{
    std::vector<int64_t> cfops;
    // One flag at '1' among the six is enough.
    const auto lidos = ExecutarSQL("select CODIGOCFOP from CFOP where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and '1' in "
                                   "(APURAISS, APURAIRRFRET, APURAIRPJRET, APURAINSSRET, APURAISSQNRET, APURAPISCOFINSCSLLRET) "
                                   "order by CODIGOCFOP",
                                   {empresa, estab});
    for (; !lidos->Eof(); lidos->Next())
        cfops.push_back(lidos->Fields(0).AsInteger());
    return cfops;
}

}
