#pragma once
#include "nAutoUtils_U.h"
#include <functional>
#include <map>

namespace nAutomatizador_U {

/// Drives an outside program by a script. A line that begins with ":" names a routine, and ":inicio" runs first; other routines
/// are called, or are bound to windows and run whenever these show. "%name%" is a variable. Lines without a command are remarks.
///     :inicio
///     exec /opt/programa/transmitir
///     esperar_abrir Transmissão
///     setar_tela_principal Transmissão
///     inserir_texto %pArquivo%
///     sendkey {ENTER}
/// After "exit", "retornarAoMirvane" or an error, an engine runs nothing more.
class TnAutomatizadorGenerico {
public:
    using TnNotificacao = std::function<void(const QString &)>;

    // An error closes the driven program, and then reaches the caller.
    void Executar(const QString &script);
    void Executar(const QStringList &linhas);
    void ExecutarComArquivo(const QString &arquivo);
    /// An unknown label does nothing.
    void ExecutarRotina(const QString &rotulo);
    /// Runs the first of "label|label" when the condition holds, else the second, if there is one.
    void ExecutarRotina(bool condicao, const QString &rotulos);

    /// References in the value are expanded now.
    void AddVariavel(const QString &nome, const QString &valor) { variaveis[nome] = ResolverVariaveis(valor); }
    void AddVariavel(const QString &nome, std::same_as<bool> auto valor) { AddVariavel(nome, valor ? "true" : "false"); }
    QString GetValorVariavel(const QString &nome) const;
    QString ResolverVariaveis(QString texto) const;

    /// "notificar name payload" gives the payload to the handler of that name, then both to OnNotificar.
    void RegistrarNotificar(const QString &nome, TnNotificacao handler) { notificacoes[nome] = std::move(handler); }
    TnNotificacao OnNotificar;

private:
    struct TnParametro;
    using TnComando = void (*)(TnAutomatizadorGenerico &, const TnParametro &);
    static const std::map<QString, TnComando> &Comandos();
    void Rodar(const QStringList &linhas);
    void Limpar();
    void CarregarEventos(const QStringList &linhas);
    void ProcessarComando(const QString &linha);
    void Notificar(const TnParametro &parametro);
    void Monitorar();
    void Terminar();

    bool naoMonitorarEventos = false, validarProgramaAberto = false, terminar = false;
    QString nomeExe, telaPrincipal;
    int intervalo = 0, profundidade = 0;
    std::map<QString, QString> variaveis, eventos; ///< events: a window's title, and its routine's label
    std::map<QString, QStringList> rotinas;
    std::map<QString, TnNotificacao> notificacoes;
};

}
