#include "nProximoCodigo.h"

int64_t TnProximoCodigo::GetProximoCodigo()
{
    const auto [item, nova] = contagens.try_emplace(Filtro);
    TnContagem &contagem = item->second;
    if (nova || PegarCodigoDiretoDB)
        contagem = {PegarProximoCodigo(tabela, campo, Filtro, {}, 0, minimo) - 1, false};
    codigo = contagem.Ultimo + 1;
    if (maximo > 0 && codigo > maximo && !contagem.Vagos) {
        contagem.Vagos = true;
        codigo = minimo;
    }
    if (contagem.Vagos)
        codigo = PegarCodigoVago(tabela, campo, Filtro, {}, maximo, codigo);
    contagem.Ultimo = codigo;
    return codigo;
}
