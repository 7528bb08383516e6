/*
 * Pairs sales vocabulary with the Portuguese text shown for it, and looks the pairs up in either
 * direction. The Descricao functions go from value to text through NomeDoValor, while
 * ValorTipoProcessoParcela goes from text back to value through ValorDoNome. A stage label is
 * therefore a key as well as a caption: once it is reworded, text that holds the old wording is no
 * longer found.
 */
#include "nVenTipos.h"
#include "nNomesValores.h"

namespace nVenTipos {

namespace {

constexpr TnNomeValor TiposVenda[] = {
    {u"Imóvel", veImovel},
    {u"Avaliação", veAvaliacao},
    {u"Locação", veLocacao},
    {u"Reserva Locação", veReservaLocacao},
    {u"Reserva Venda", veReservaVenda},
};
constexpr TnNomeValor TiposProcessoParcela[] = {
    {u"Entrada", ppEntrada},
    {u"Reforço", ppReforco},
    {u"Parcela", ppParcela},
    {u"Chave", ppChave},
    {u"FGTS", ppFGTS},
    {u"Permuta", ppPermuta},
    {u"Financiamento", ppFinanciamento},
    {u"Antecip/Outros Rcto", ppAntecipOutroRcto},
};
constexpr TnNomeValor Confrontacoes[] = {
    {u"Norte (N)", coNorte},
    {u"Sul (S)", coSul},
    {u"Oeste (O)", coOeste},
    {u"Leste (E)", coLeste},
    {u"Sudeste(SE)", coSudeste},
    {u"Nordeste (NE)", coNordeste},
    {u"Noroeste (NO)", coNoroeste},
    {u"Sudoeste (SO)", coSudoeste},
    {u"Norte-Nordeste (NNE)", coNorteNordeste},
    {u"Norte-Noroeste (NNO)", coNorteNoroeste},
    {u"Este-Nordeste (ENE)", coEsteNordeste},
    {u"Este-Sudeste (ESE)", coEsteSudeste},
    {u"Sul-Sudeste (SSE)", coSulSudeste},
    {u"Sul-Sudoeste(SSO)", coSulSudoeste},
    {u"Oeste-Sudoeste (OSO)", coOesteSudoeste},
    {u"Oeste-Noroeste (ONO)", coOesteNoroeste},
};

}

QString DescricaoTipoVenda(TnTipoVenda tipo) { return NomeDoValor(TiposVenda, tipo); }
QString DescricaoTipoProcessoParcela(TnTipoProcessoParcela tipo) { return NomeDoValor(TiposProcessoParcela, tipo); }
TnTipoProcessoParcela ValorTipoProcessoParcela(const QString &descricao)
{
    // ppParcela is the fallback: "Chave" gives ppChave, but a label missing from the table gives
    // ppParcela, so a caller can't tell it from a real "Parcela".
    return TnTipoProcessoParcela(ValorDoNome(TiposProcessoParcela, descricao, ppParcela));
}
QString DescricaoConfrontacao(TnConfrontacao lado) { return NomeDoValor(Confrontacoes, lado); }

}
