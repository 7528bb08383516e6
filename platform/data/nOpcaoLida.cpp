/*
 * Repeats the last answer while it is fresh; only one set of values is remembered, so alternating
 * sets ask each time.
 */
#include "nOpcaoLida.h"
#include "nLinhasGravadas.h"

const Variant &TnOpcaoLida::Ler(const VariantList &valores)
{
    const auto agora = std::chrono::steady_clock::now();
    if (linhas != LinhasGravadas() || valores != lidos || agora - quando > std::chrono::seconds(1)) {
        // Asked before the other fields change, so an error leaves them matching the old value.
        valor = PegarValorCampo(tabela, campos, condicao, valores);
        lidos = valores;
        linhas = LinhasGravadas();
        quando = agora;
    }
    return valor;
}
