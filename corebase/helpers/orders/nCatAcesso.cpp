/*
 * Answers who a service order or visit belongs to and who may see or handle it, by putting
 * together SQL conditions and asking whether a row meets them. An item number of 0 stands for the
 * whole order or visit in the functions that branch on it. SetRevendaUsuarioAtivo has to run after
 * login, because REVENDAUSUARIOATIVO stays 0 until then.
 */
#include "nCatSQL.h"

namespace nCatSfuncoes_U {
using namespace sql;

int64_t REVENDAUSUARIOATIVO = 0;

Variant RevendaDoUsuario(int64_t usuario)
{
    // Without the CODIGOREVENDA column the user simply has no reseller, and the null result says
    // so instead of a failing query.
    if (!TabelaCampoExiste("USUARIO", "CODIGOREVENDA"))
        return {};
    return PegarValorCampo("USUARIO", "CODIGOREVENDA", "CODIGOUSUARIO = :USUARIO", {usuario});
}

int64_t CodigoRevendaUsuarioAtivo() { return RevendaDoUsuario(nDMConexao.CodigoUsuario).AsInteger(); }
void SetRevendaUsuarioAtivo() { REVENDAUSUARIOATIVO = CodigoRevendaUsuarioAtivo(); }
bool UsuarioPertenceRevenda(int64_t usuario, int64_t revenda) { return RevendaDoUsuario(usuario) == revenda; }

bool CheckOrdemServicoItemExiste(int64_t ordem, int64_t item)
{
    return item ? PegarTemRegistro("ORDEMSERVICOITEM", DoItem, {ordem, item}) : PegarTemRegistro("ORDEMSERVICO", DaOrdem, {ordem});
}

bool CheckVisitaItemExiste(int64_t visita, int64_t item)
{
    return item ? PegarTemRegistro("VISITAITEM", DoItemVisita, {visita, item}) : PegarTemRegistro("VISITA", DaVisita, {visita});
}

bool ChecarOSItemConcluido(int64_t ordem, int64_t item)
{
    return PegarTemRegistro("ORDEMSERVICOITEM", DoItem + " and STATUS = 2", {ordem, item});
}

int64_t GetRevendaOrigemOSItem(int64_t ordem, int64_t item)
{
    return (item ? PegarValorCampo("ORDEMSERVICOITEM", "CODIGOREVENDAORIGEM", DoItem, {ordem, item})
                 : PegarValorCampo("ORDEMSERVICO", "CODIGOREVENDAORIGEM", DaOrdem, {ordem}))
        .AsInteger();
}

int64_t GetRevendaOrigemOSSubitem(int64_t ordem, int64_t item, int64_t subitem)
{
    // When the order or item doesn't exist the answer is 0, without reading the sub-item.
    if (!CheckOrdemServicoItemExiste(ordem, item))
        return 0;
    return PegarValorCampo("ORDEMSERVICOSUBITEM", "CODIGOREVENDAORIGEM", DoItem + " and NUMEROOSSUBITEM = :SUBITEM", {ordem, item, subitem})
        .AsInteger();
}

// Left joins keep an order that has no items or an item that has no sub-items, so the order's own
// columns can still meet a condition.
static const QString OrdemInteira = "ORDEMSERVICO O left join ORDEMSERVICOITEM I on I.NUMEROOS = O.NUMEROOS "
                                    "left join ORDEMSERVICOSUBITEM S on S.NUMEROOS = I.NUMEROOS and S.NUMEROOSITEM = I.NUMEROOSITEM";

bool UsuarioPodeAcessarOSItem(int64_t ordem, int64_t item)
{
    // One of the three is enough. The brackets keep the or inside the chosen order, and since the
    // test on O is about the order, it opens every item of it.
    const QString condicao = QString("O.NUMEROOS = :ORDEM and (%1 or %2 or %3)").arg(Origem("O"), Revenda("I"), Revenda("S"));
    return item ? PegarTemRegistro(OrdemInteira, condicao + " and I.NUMEROOSITEM = :ITEM", {ordem, item})
                : PegarTemRegistro(OrdemInteira, condicao, {ordem});
}

bool UsuarioPodeAcessarVisitaItem(int64_t visita, int64_t item)
{
    const QString tabelas = "VISITA V left join VISITAITEM I on I.NUMEROVISITA = V.NUMEROVISITA";
    const QString condicao = QString("V.NUMEROVISITA = :VISITA and (%1 or %2)").arg(Origem("V"), Revenda("I"));
    return item ? PegarTemRegistro(tabelas, condicao + " and I.NUMEROVISITAITEM = :ITEM", {visita, item})
                : PegarTemRegistro(tabelas, condicao, {visita});
}

bool UsuarioEhResponsavelOSItem(int64_t usuario, int64_t ordem, int64_t item)
{
    // Two terms joined by or, so both uses below put brackets around it.
    const QString doItem = Destino("I", usuario) + " or " + Destino("S", usuario);
    // For a single item the order's own user doesn't count; for the whole order, that user counts
    // beside those of its items and sub-items.
    if (item)
        return PegarTemRegistro("ORDEMSERVICOITEM I" + UltimoSubitem, "I.NUMEROOS = :ORDEM and I.NUMEROOSITEM = :ITEM and (" + doItem + ")",
                                {ordem, item});
    return PegarTemRegistro(OrdemInteira, "O.NUMEROOS = :ORDEM and (" + Destino("O", usuario) + " or " + doItem + ")", {ordem});
}

static QString ItemAbertoDe(int64_t usuario)
{
    // And binds tighter than or, so reseller and user must match on the same level, both on the
    // item or both on the sub-item. An order without items has a null I.STATUS and can't meet
    // this.
    return QString("I.STATUS <> 2 and (%1 and %2 or %3 and %4)")
        .arg(Revenda("I"), Destino("I", usuario), Revenda("S"), Destino("S", usuario));
}

bool UsuarioResponsavelOSItem(int64_t usuario, int64_t ordem, int64_t)
{
    return PegarTemRegistro(OrdemInteira, "O.NUMEROOS = :ORDEM and " + ItemAbertoDe(usuario), {ordem});
}

bool UsuarioResponsavelOrdemServico(int64_t usuario, int64_t ordem)
{
    const QString dele = QString("%1 and %2 or %3").arg(Origem("O"), Destino("O", usuario), ItemAbertoDe(usuario));
    return PegarTemRegistro(OrdemInteira, "O.NUMEROOS = :ORDEM and O.STATUSOS <> 2 and (" + dele + ")", {ordem});
}

}
