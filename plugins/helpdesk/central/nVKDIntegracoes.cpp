/*
 * Hands work over to an outside chat program and to the pages of the RedMine tracker. Addresses
 * and program names come from the settings, and the two enabling methods tell callers whether
 * there is anything to open.
 */
#include "nVKDIntegracoes.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nVKDSFuncoes_U.h"
#include <QDir>
#include <QProcess>

namespace nVKDIntegracoes {

std::function<void(const QString &, const QStringList &)> WinExec32 = [](const QString &programa, const QStringList &argumentos) {
    // The result tells only whether the start succeeded; how the program ends is not followed.
    if (!QProcess::startDetached(programa, argumentos))
        throw Exception(QString("Não foi possível iniciar o programa \"%1\".").arg(programa));
};

QString PegarPrograma(const QString &chave)
{
    const QString nome = nVKDSFuncoes_U::PegarConfigSuporte(chave);
    const QFileInfo arquivo(QDir(PegarDiretorioArqProg()), nome);
    // An empty name would otherwise point to the folder itself.
    return !nome.isEmpty() && arquivo.isFile() ? arquivo.absoluteFilePath() : QString();
}

bool TnIntegracaoLumo::HabilitarLumo() { return !EnderecoServico("Lumo").isEmpty() && !PegarPrograma("Lumo").isEmpty(); }
// Meant to follow a positive HabilitarLumo, as without a configured program the path is empty.
void TnIntegracaoLumo::AbrirChatApp() const { WinExec32(PegarPrograma("Lumo"), {}); }

bool TnVKDRedMine::Habilitado() { return !EnderecoServico("RedMine").isEmpty(); }

void TnVKDRedMine::Enviar(int64_t atendimento)
{
    AbrirPagina(EnderecoServico("RedMine") + QString("/issues/new?atendimento=%1").arg(atendimento));
}

void TnVKDRedMine::AtualizarPerfilCliente(int64_t atendimento, int64_t idRedMine)
{
    // Zero means that no issue is known for the attendance. Otherwise issue 345 of attendance 12
    // opens /issues/345?atendimento=12.
    if (!idRedMine)
        throw Exception(QString("O atendimento %1 ainda não está no RedMine.").arg(atendimento));
    AbrirPagina(EnderecoServico("RedMine") + QString("/issues/%1?atendimento=%2").arg(idRedMine).arg(atendimento));
}

}
