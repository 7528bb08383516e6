#include "nAreaDeTrabalho.h"
#include "nExcecoes.h"
#include <QDir>
#include <signal.h>
#include <unistd.h>

std::vector<TnTecla> LerTeclas(const QString &teclas)
{
    std::vector<TnTecla> lidas;
    TnTecla tecla;
    for (qsizetype i = 0; i < teclas.size(); ++i) {
        const QChar c = teclas[i];
        if (bool *segurada = c == u'+' ? &tecla.Shift : c == u'^' ? &tecla.Ctrl : c == u'%' ? &tecla.Alt : nullptr) {
            *segurada = true;
            continue;
        }
        tecla.Nome = c;
        if (c == u'{') {
            const qsizetype fim = teclas.indexOf(u'}', i + 2);
            if (fim < 0)
                throw EConvertError("Falta \"}\" nas teclas a enviar.");
            tecla.Nome = teclas.mid(i + 1, fim - i - 1);
            i = fim;
        }
        lidas.push_back(std::exchange(tecla, {}));
    }
    return lidas;
}

bool EncerrarProcessos(const QString &executavel)
{
    const bool caminho = executavel.contains(u'/');
    const QString procurado = caminho ? QFileInfo(executavel).canonicalFilePath() : executavel;
    bool encerrou = false;
    for (const QFileInfo &processo : QDir("/proc").entryInfoList({"[0-9]*"}, QDir::Dirs)) {
        const pid_t pid = processo.fileName().toInt();
        if (pid <= 0 || pid == getpid() || processo.ownerId() != getuid())
            continue;
        const QString arquivo = QFile::symLinkTarget(processo.filePath() + "/exe");
        if (!arquivo.isEmpty() && !procurado.compare(caminho ? arquivo : QFileInfo(arquivo).fileName(), Qt::CaseInsensitive))
            encerrou |= kill(pid, SIGKILL) == 0;
    }
    return encerrou;
}
