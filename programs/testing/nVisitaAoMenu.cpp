/*
 * Runs a built program in a process of its own, with a visitor library preloaded, and judges its
 * menu by the lines it prints. Rodar writes the settings, starts the program, waits for its end
 * and splits the output. VisitarMenu then reads the lines in the order they were printed, keeping
 * book of which entries were chosen, answered, opened a window or refused, and fails the test for
 * what is left over.
 */
#include "nVisitaAoMenu.h"
#include "nDMConexao.h"
#include "nPrograma.h"
#include <QProcess>
#include <gtest/gtest.h>

namespace {

/// No test has the services outside the office, and their entries say so.
bool FaltaServico(const QString &texto)
{
    return texto.startsWith("A central de suporte não está configurada") || texto.startsWith("Informe o endereço do portal");
}

/// What the visitor has printed: "entry", "kind" and "text", parted by tabs.
QStringList Rodar(const QString &programa, const QStringList &escolha)
{
    CriarINIProduto().Gravar("Banco", "Banco", nDMConexao.Config().Banco);
    CriarINIProduto().Gravar("Enderecos", "CambioBCB", "https://127.0.0.1:1"); // one form asks the bank as it opens
    QProcessEnvironment ambiente = QProcessEnvironment::systemEnvironment();
    ambiente.insert("LD_PRELOAD", SUITE_VISITANTE);
    if (!ambiente.value("QT_QPA_PLATFORM").startsWith("offscreen")) // it may describe a screen of another size
        ambiente.insert("QT_QPA_PLATFORM", "offscreen");
    ambiente.insert("SUITE_ESCOLHA", escolha.join(u';'));
    QProcess processo;
    processo.setProcessEnvironment(ambiente);
    processo.start(PegarDiretorioArqProg() + programa, {});
    const bool terminou = processo.waitForFinished(800'000);
    const QStringList linhas = QString::fromUtf8(processo.readAllStandardOutput()).split(u'\n', Qt::SkipEmptyParts);
    // Ending in time isn't enough: a crash fails here too, and so does an exit code other than 0,
    // such as the 2 the visitor leaves with when the main window won't close. The last line
    // printed tells which entry was in turn.
    EXPECT_TRUE(terminou && processo.exitStatus() == QProcess::NormalExit && processo.exitCode() == 0)
        << "last seen: " << linhas.value(linhas.size() - 1).toStdString() << '\n'
        << processo.readAllStandardError().replace("This plugin does not support propagateSizeHints()\n", "").right(8000).toStdString();
    CriarINIProduto().Apagar("Banco", "Banco");
    CriarINIProduto().Apagar("Enderecos", "CambioBCB");
    return linhas;
}

}

QStringList VisitarMenu(const QString &programa, const QStringList &escolha, const QMap<QString, QString> &recusas)
{
    QStringList abertas, semResposta, lidas;
    QMap<QString, QString> faltam = recusas;
    for (const QString &linha : Rodar(programa, escolha)) {
        const QString entrada = linha.section(u'\t', 0, 0), tipo = linha.section(u'\t', 1, 1), texto = linha.section(u'\t', 2);
        if (tipo == "escolhida") {
            EXPECT_FALSE(lidas.contains(entrada)) << "two entries read alike: " << entrada.toStdString();
            lidas << entrada;
            semResposta << entrada;
            continue;
        }
        // Any line after "escolhida" counts as an answer, even of a kind that no branch below
        // handles, such as "mensagem" or "fora".
        semResposta.removeAll(entrada);
        // The expected refusals are looked at before the errors, so an "erro" whose text has the
        // part named in recusas doesn't fail the test.
        if (tipo == "janela" && !abertas.contains(entrada))
            abertas << entrada;
        else if (recusas.contains(entrada) && texto.contains(recusas[entrada]))
            faltam.remove(entrada);
        else if (tipo == "erro" && !FaltaServico(texto))
            ADD_FAILURE() << entrada.toStdString() << ": " << texto.toStdString();
        else if (tipo == "escolha" && !escolha.isEmpty() && !entrada.endsWith("Selecionar Empresa"))
            ADD_FAILURE() << entrada.toStdString() << " asks for more than was chosen, and didn't open";
    }
    EXPECT_EQ(semResposta.join(u'\n').toStdString(), "") << "these entries show nothing";
    EXPECT_EQ(faltam.keys().join(u'\n').toStdString(), "") << "these entries didn't refuse";
    return abertas;
}
