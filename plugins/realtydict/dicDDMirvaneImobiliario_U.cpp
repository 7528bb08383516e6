#include "nClasses.h"

N_PACOTE(realtydict)
{
    for (const char *tema : {"gerais", "sistema", "pessoas", "enderecos", "imoveis", "locacao", "vendas", "obras", "financeiro", "empresas"})
        pacote.Dicionario(QString::fromLatin1(tema) + QStringLiteral(".toml"));
}
