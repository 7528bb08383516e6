#include "nBanco.h"
#include "nTabelaMem.h"

Variant TnComando::Valor(size_t coluna)
{
    const TnCelulaBanco &lida = Linha()[coluna];
    const TnColunaBanco &descricao = Colunas()[coluna];
    if (!lida.Nula && descricao.Tipo == ftBlob && !lida.Texto.data())
        return LerBlob(lida.Numero);
    TnCelula celula;
    celula.Nula = lida.Nula;
    celula.Numero = lida.Numero;
    if (!lida.Nula && descricao.Tipo >= ftString)
        celula.Texto = TnTextoCurto(lida.Texto);
    return TnColunaMem(descricao.Tipo, descricao.Decimais).ParaVariant(celula);
}

std::shared_ptr<TnBanco> AbrirBanco(const TnConfigBanco &config)
{
    return config.Tipo == FireBird ? AbrirFirebird(config, false) : AbrirODBC(config);
}

std::shared_ptr<TnBanco> CriarBanco(const TnConfigBanco &config)
{
    return AbrirFirebird(config, true);
}
