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
        const auto banco = CriarBancoDoSistema(config);
        // Tests bring the banks and street types that they are about.
        for (const char *tabela : {"BANCO", "TIPOLOGRADORO"})
            banco->Preparar(QString("delete from ") + tabela)->Executar(ntEscrita);
        banco->Efetivar(ntEscrita);
    } catch (const std::exception &erro) {
        std::fprintf(stderr, "%s\n", erro.what());
        return 1;
    }
}
