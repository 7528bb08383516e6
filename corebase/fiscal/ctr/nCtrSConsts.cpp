/*
 * Gives the display names of debit and settlement kinds, and finds the TiposDebito entry that
 * belongs to a number or an origin text. The lookups return entries of that constant table, so
 * nobody has to free them and they stay valid.
 */
#include "nCtrSConsts.h"
#include "nExcecoes.h"
#include <QStringList>

namespace nCtrSConsts {

QString TTipoCreditoInternoHelper::Descricao(TTipoCreditoInterno tipo)
{
    // The list follows the order of the enum; a value beyond it gives an empty text.
    return QStringList{"", "Federal", "Estadual", "Municipal", "Sindical", "GPS", "FGTS", "Folha de Pagamento"}.value(tipo);
}

QString TTipoCreditoInternoHelper::DescricaoPlural(TTipoCreditoInterno tipo)
{
    // Works because each of these names has a single small "l", at its end: "Federal" becomes
    // "Federais".
    return tipo <= tciSindical ? Descricao(tipo).replace("l", "is") : Descricao(tipo);
}

QString TTipoCreditoHelper::Descricao(TTipoCredito tipo)
{
    static const QStringList descricoes = {"",
                                           "Pagamento de DARF",
                                           "Compensação Pagamento Indevido",
                                           "Outras Compensações",
                                           "Parcelamento de Débitos",
                                           "Suspensão de Débitos",
                                           "Dedução com DARF (CIDE)",
                                           "Pagamento Normal"};
    return descricoes.value(tipo);
}

const TnTipoDebito &TipoDebito(int64_t tipo)
{
    if (tipo < tciFederal || tipo > tciFolhaPagamento)
        throw Exception("Tipo de débito inválido.");
    // The table has no entry for tciNenhum, hence the minus one: tciGPS, 5, is at index 4.
    return TiposDebito[size_t(tipo - tciFederal)];
}

const TnTipoDebito *TipoDaOrigem(const QString &origem)
{
    for (const TnTipoDebito &tipo : TiposDebito)
        if (origem == tipo.OrigemDebito || origem == tipo.OrigemCredito)
            return &tipo;
    return nullptr;
}

bool EhOrigemDebito(const QString &origem)
{
    const TnTipoDebito *tipo = TipoDaOrigem(origem);
    return tipo && origem == tipo->OrigemDebito;
}

}
