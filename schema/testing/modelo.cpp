#include "nBancoNovo.h"
#include <QFile>
#include <cstdio>

/// Creates the database in the file that is named.
int main(int quantos, char **argumentos)
{
    if (quantos != 2)
        return 2;
    try {
        TnConfigBanco config;
        config.Banco = QFile::decodeName(argumentos[1]);
        CriarBancoDoSistema(config);
    } catch (const std::exception &erro) {
        std::fprintf(stderr, "%s\n", erro.what());
        return 1;
    }
}
