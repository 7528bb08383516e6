// Another station, for tests: it runs a statement many times on the same database.
//     estacao FILE NUMBER TIMES STATEMENT    each time in a transaction of its own; :ESTACAO and :VEZ can be used
//     estacao FILE NUMBER 0 STATEMENT        once, then it waits inside the transaction until it is killed
#include "nDMConexao.h"
#include <QFile>
#include <cstdio>
#include <cstdlib>
#include <unistd.h>

int main(int, char **argumentos)
{
    try {
        TnConfigBanco config;
        config.Banco = QFile::decodeName(argumentos[1]);
        nDMConexao.Conectar(config);
        const int estacao = std::atoi(argumentos[2]), vezes = std::atoi(argumentos[3]);
        const auto executar = [&](int vez) {
            TnSQLPreparado comando = nDMConexao.Preparar(QString::fromUtf8(argumentos[4]));
            for (const QString &nome : comando.Parametros())
                comando.Param(nome, nome == "VEZ" ? vez : estacao);
            comando.Executar();
        };
        if (vezes == 0) {
            nDMConexao.StartTransaction();
            executar(0);
            std::puts("pronto");
            std::fflush(stdout);
            pause();
        }
        for (int vez = 1; vez <= vezes; ++vez)
            executar(vez);
        nDMConexao.Desconectar();
    } catch (const std::exception &erro) {
        std::fprintf(stderr, "%s\n", erro.what());
        return 1;
    }
}
