/*
 * Turns fetched cells into Variants and chooses the engine that opens a database.
 */
#include "nBanco.h"
#include "nExcecoes.h"
#include "nTabelaMem.h"
#include <QFile>
#include <unistd.h>

Variant TnComando::Valor(size_t coluna)
{
    const TnCelulaBanco &lida = Linha()[coluna];
    const TnColunaBanco &descricao = Colunas()[coluna];
    // Without a text pointer, Numero is only the blob's identifier, and the bytes are fetched now.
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
    return config.Tipo == FireBird ? AbrirFirebird(config, naAbrir) : AbrirODBC(config);
}

std::shared_ptr<TnBanco> CriarBanco(const TnConfigBanco &config) { return AbrirFirebird(config, naCriar); }

void ConcluirBanco(const TnConfigBanco &config)
{
    // The connection returned is dropped at once; opening in this mode is what changes the
    // setting.
    AbrirFirebird(config, naConcluir);
    if (!config.Servidor.isEmpty())
        return;
    // What was written before the setting changed still has to be pushed to the disk.
    QFile arquivo(config.Banco);
    if (!arquivo.open(QIODevice::ReadWrite) || fsync(arquivo.handle()) != 0)
        throw EDatabaseError(QString("Não foi possível gravar o banco de dados \"%1\".").arg(config.Banco));
}
