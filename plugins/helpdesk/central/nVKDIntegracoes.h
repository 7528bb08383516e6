#pragma once
#include <QStringList>
#include <functional>

// Programs and pages of others that the support hands over to. Each is off unless the settings name it.
namespace nVKDIntegracoes {

/// Starts a program, without a shell, and leaves it to itself. Tests put their own in its place.
extern std::function<void(const QString &programa, const QStringList &argumentos)> WinExec32;
/// The program that a key of section "Suporte" names, from the folder of this one unless its path is whole; empty where it
/// isn't there.
QString PegarPrograma(const QString &chave);

/// The maker's chat channel.
struct TnIntegracaoLumo {
    static bool HabilitarLumo();
    void AbrirChatApp() const;
};
inline TnIntegracaoLumo IntegracaoLumo() { return {}; }

/// The project tracker.
struct TnVKDRedMine {
    static bool Habilitado();
    static void Enviar(int64_t atendimento);
    static void AtualizarPerfilCliente(int64_t atendimento, int64_t idRedMine);
};

}
