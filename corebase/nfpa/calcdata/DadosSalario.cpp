/*
 * Checks the instruction code for the bank and groups credits by kind of operation.
 */
#include "DadosSalario.h"
#include <QStringList>

namespace DadosSalario {

QString TRegA::ObterCodigoInstrucao(TTipoInstrucao tipo) const
{
    static const QStringList gerais{"00", "05", "06", "09", "10", "11", "17", "19", "23", "25", "27", "33", "40"};
    static const QStringList doBnp{"00", "09", "11", "17", "19", "33", "99"};
    // A "27" stays for tiGeral but becomes "00" for tiBnpParibas.
    return (tipo == tiGeral ? gerais : doBnp).contains(CodigoInstrucao) ? CodigoInstrucao : "00";
}

// Keeps the credit's address, so the groups must not be used after ClearRegE.
void TOperRegEList::AddRegENoCodOper(const QString &codigoOper, TRegE &credito)
{
    const auto grupo = std::find_if(rbegin(), rend(), [&](const TOperRegE &outro) { return outro.CodigoOper == codigoOper; });
    (grupo == rend() ? emplace_back(TOperRegE{codigoOper, {}}) : *grupo).RegEList.push_back(&credito);
}

}
