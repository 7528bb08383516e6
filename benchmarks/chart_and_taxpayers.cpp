// Whether reading a chart of accounts and a state's file of taxpayers takes time in proportion to their size.
// DIVISOR=10 in the environment runs a tenth of it.
// Links: corebase_config
#include "medir.h"
#include "nBancoNovo.h"
#include "nTransacao.h"
#include "nUtilContribuinte.h"
#include "nUtilCtb_U.h"
#include "nUtilDB.h"
#include <QTemporaryDir>

namespace {

constexpr int Vezes = 20; ///< a chart is read too quickly to be measured once

/// Every twentieth account is synthetic and hands its definition down to the others.
double MedirPlano(int64_t empresa, int contas)
{
    TnTransacao transacao;
    InsertRegistro("EMPRESA", "CODIGOEMPRESA, NOMEEMPRESA", {empresa, "Aurora"});
    InsertRegistro("CFGPLANOESPEC", "CODIGOEMPRESA, NATURGRUPO1, TIPOGRUPO1", {empresa, 1, 1});
    for (int conta = 0; conta < contas; ++conta) {
        // The loop counts from 0 while CONTACTB counts from 1. Position 40 is the synthetic
        // account 41 with class 1.00002, and 45 becomes account 46 with class 1.00002.5 below it.
        const bool sintetica = conta % 20 == 0;
        const QString grupo = QString("1.%1").arg(conta / 20, 5, 10, QChar('0'));
        InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA",
                       {empresa, conta + 1, sintetica ? grupo : grupo + QString(".%1").arg(conta % 20), sintetica ? 1 : 2});
        // Only the synthetic accounts get a definition, with 1 in CODIGOHISTCTBDEB; the other
        // nineteen of each group must find it through their parent.
        if (sintetica)
            InsertRegistro("DEFPLANOESPEC", "CODIGOEMPRESA, CONTACTB, CODIGOHISTCTBDEB", {empresa, conta + 1, 1});
    }
    transacao.Commit();

    // Sums the 1 that each account should yield in each round, so an account without its inherited
    // definition leaves the total short.
    int64_t herdadas = 0;
    const double tempo = Medir(qPrintable(QString("read %1 accounts and ask for each definition, %2 times").arg(contas).arg(Vezes)), [&] {
        for (int vez = 0; vez < Vezes; ++vez) {
            // A new object in each round, so that the chart is read again and not only the
            // definitions asked for.
            nUtilCtb_U::TnUtilCtb plano(empresa);
            for (int conta = 1; conta <= contas; ++conta)
                herdadas += plano.DadosConta(conta).GetDefCodigoHistCtbDeb(conta);
        }
    });
    if (herdadas != int64_t(contas) * Vezes)
        throw Exception(QString("Resultado errado: %1").arg(herdadas));
    return tempo;
}

double MedirContribuintes(int linhas)
{
    QTemporaryDir pasta;
    QFile arquivo(pasta.filePath("RS.txt"));
    if (!arquivo.open(QFile::WriteOnly))
        throw Exception(arquivo.errorString());
    for (int i = 0; i < linhas; ++i)
        arquivo.write(
            QString("%1;%2;GERAL;01/01/2020;4711301;RS;1\r\n").arg(1'000'000'000 + i).arg((10'000'000LL + i) * 1'000'000 + 100).toLatin1());
    // Closing writes out what is still buffered, before gerente reads the file.
    arquivo.close();

    nUtilContribuinte::TGerenteContribuinte gerente;
    gerente.SetDiretorio(pasta.path());
    // Only the first request is timed; those for the count come after it.
    const double tempo = Medir(qPrintable(QString("read %1 taxpayers").arg(linhas)), [&] { gerente.GetUFContribuintes("RS"); });
    if (gerente.GetUFContribuintes("RS").Count() != linhas)
        throw Exception(QString("Resultado errado: %1").arg(gerente.GetUFContribuintes("RS").Count()));
    return tempo;
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        const int parte = std::max(qEnvironmentVariableIntValue("DIVISOR"), 1);
        const double plano = MedirPlano(1, 10'000 / parte);
        // Time in proportion to size would give 2, and quadratic growth 4; 2.2 leaves a tenth for
        // chance.
        Razao("twice the accounts", MedirPlano(2, 20'000 / parte), plano, 2.2);
        const double contribuintes = MedirContribuintes(1'000'000 / parte);
        Razao("twice the taxpayers", MedirContribuintes(2'000'000 / parte), contribuintes, 2.2);
    });
}
