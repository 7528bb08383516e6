/*
 * Finds the ledger account for an item of a fiscal entry through a chain of links. Each
 * ObterContaCtb looks in its own source (the CFOP's settings, the product or the postings in
 * LCTOCTB) and hands the result to OuDoSucessor, which passes the same item on when that result is
 * empty. The order in which the links are joined therefore decides which source wins.
 */
#include "nUtilConfigEFDContaCtb_U.h"
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisSfuncoesChaves_U.h"
#include "nUtilDB.h"
#include "nUtilProduto_U.h"

namespace nUtilConfigEFDContaCtb_U {

namespace {

QString MaiorConta(const TnParansEFDObterContaCtb &item, const QString &origem, int64_t chave)
{
    // The values are summed by account before ranking: two postings of 60 to one account (120)
    // beat a single 100 to another.
    const QString sql = QString("select %1 from LCTOCTB where CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE and %1 is not null "
                                "group by %1 order by sum(VALORLCTOCTB) desc {LIMIT(0, 1)}")
                            .arg(item.TipoMovimento == tmEntrada ? "CONTACTBDEB" : "CONTACTBCRED");
    return ExecutarSQL(sql, {item.CodigoEmpresa, nFisSfuncoes_U::TnFisFuncoes::PegarChaveOrigem(origem, chave)})->Fields(0).AsString();
}

}

QString TnEFDObterContaCtb::OuDoSucessor(const QString &conta, const TnParansEFDObterContaCtb &item) const
{
    return conta.isEmpty() && sucessor ? sucessor->ObterContaCtb(item) : conta;
}

QString TnEFDObterContaCtbConfigCFOP::ObterContaCtb(const TnParansEFDObterContaCtb &item)
{
    return OuDoSucessor(
        nFisDMDigitacaoCFOP_U::ControleCFOP().AsString(item.CodigoEmpresa, item.CodigoEstab, item.CodigoCFOP, "CONTACTBEFD"), item);
}

QString TnEFDObterContaCtbConfigProduto::ObterContaCtb(const TnParansEFDObterContaCtb &item)
{
    auto &produtos = nUtilProduto_U::ControleProduto();
    produtos.SetCodigoEmpresa(item.CodigoEmpresa);
    if (!produtos.EncontrarProduto(item.CodigoProduto))
        return OuDoSucessor({}, item);
    const auto &produto = produtos.Produto();
    return OuDoSucessor((item.TipoMovimento == tmEntrada ? produto.CONTACTBEFDDES : produto.CONTACTBEFDREC).AsString(), item);
}

QString TnEFDObterContaCtbIntegracaoContabil::ObterContaCtb(const TnParansEFDObterContaCtb &item)
{
    const bool entrada = item.TipoMovimento == tmEntrada;
    const QString conta =
        OuDoSucessor(item.FormaContabilizacao ? MaiorConta(item, entrada ? "A" : "B", item.ChaveLctoFis) : QString(), item);
    // An exit ends here, since the table of withheld taxes belongs to entries.
    if (!conta.isEmpty() || !entrada)
        return conta;
    const Variant retido = PegarValorCampo("LCTOFISENTRETIDO", "CHAVELCTOFISENTRETIDO",
                                           "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISENT = :CHAVE and CODIGOESTAB = :ESTAB",
                                           {item.CodigoEmpresa, item.ChaveLctoFis, item.CodigoEstab});
    // Withheld taxes are posted under their own key and origin, and are looked up even when
    // FormaContabilizacao is 0.
    return retido.IsNull() ? QString() : MaiorConta(item, "C", retido.AsInteger());
}

}
