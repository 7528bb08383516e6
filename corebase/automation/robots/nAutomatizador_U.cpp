/*
 * Runs a script that operates another program. Rodar sorts the lines into routines by label, runs
 * ":inicio" and, if other routines remain, polls the desktop and runs those bound to the windows
 * it finds. Each line goes through ProcessarComando, which picks the command from one table and
 * expands variables in its parameter; commands act on the engine's own state or on the desktop
 * helpers. Once terminar is set, the remaining lines are skipped, and a new run doesn't clear it.
 */
#include "nAutomatizador_U.h"
#include "nAreaDeTrabalho.h"
#include "nDateUtil.h"
#include "nKofUtils.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <QFile>
#include <QScopedValueRollback>

namespace nAutomatizador_U {

static const TnAutoUtils &utils = AutoUtilsPadrao();
constexpr int UmaHora = 3600, MaisRotinas = 100;

/// What follows a command, and the same parted at its first blank.
struct TnAutomatizadorGenerico::TnParametro {
    QString Texto;
    QString Palavra() const { return Texto.left(Branco()); }
    QString Resto() const { return Texto.mid(Branco()); } ///< with that blank
    QString RestoLimpo() const { return Trim(Resto()); }
    // Without a blank this is 0, so the word is empty and the whole text is the rest: ":r Aviso"
    // parts into ":r" and " Aviso", but "Aviso" into "" and "Aviso".
    qsizetype Branco() const { return std::max<qsizetype>(Texto.indexOf(u' '), 0); }
};

// Raising makes a mistyped number end the script instead of passing for zero.
static int Numero(const QString &texto)
{
    bool lido;
    const int numero = texto.toInt(&lido);
    if (!lido)
        throw EConvertError(QString("\"%1\" não é um número inteiro.").arg(texto));
    return numero;
}

// Being written inside a member, the lambdas may reach the engine's private state; as they capture
// nothing, they convert to plain function pointers and one table serves all engines.
const std::map<QString, TnAutomatizadorGenerico::TnComando> &TnAutomatizadorGenerico::Comandos()
{
    using R = TnAutomatizadorGenerico &;
    using P = const TnParametro &;
    static const std::map<QString, TnComando> comandos = {
        // The script itself.
        {"intervalo_entre_comandos", [](R r, P p) { r.intervalo = Numero(p.Texto); }},
        {"sleep", [](R, P p) { AreaDeTrabalho().Dormir(Numero(p.Texto)); }},
        {"set", [](R r, P p) { r.AddVariavel(p.Palavra(), p.Resto()); }},
        {"exec_rotina", [](R r, P p) { r.ExecutarRotina(p.Texto); }},
        {"notificar", [](R r, P p) { r.Notificar(p); }},
        {"show", [](R, P p) { utils.ShowEEsperar(p.Texto + "\r\ndê OK e acione a tela do programa em 10 segundos", 10); }},
        {"printar", [](R r, P) { r.AddVariavel("print", utils.PrintTela()); }},
        {"monitorar", [](R r, P) { r.Monitorar(); }},
        {"nao_monitorar_eventos", [](R r, P) { r.naoMonitorarEventos = true; }},
        {"retornarAoMirvane", [](R r, P) { r.terminar = true; }},
        {"exit", [](R r, P) { r.Terminar(); }},
        {"setevento",
         [](R r, P p) {
             // The label comes first because a title may hold blanks: "setevento :erro Falha ao
             // abrir" binds the window "Falha ao abrir" to ":erro". A second binding of the same
             // title replaces the first.
             LogAuto("add/set evento de: " + p.RestoLimpo() + "   para:  " + p.Palavra());
             r.eventos[p.RestoLimpo()] = p.Palavra();
         }},
        // Conditions.
        {"if_tela", [](R r, P p) { r.ExecutarRotina(utils.EhJanelaVisivel(p.RestoLimpo()), p.Palavra()); }},
        {"if_bool",
         [](R r, P p) {
             LogAuto(Format("if_bool: %s  => %s     c: %d", {p.Palavra(), p.Resto(), p.Resto().count(u'|') + 1}));
             // Here the condition comes before the labels, as in "if_bool ok :sim|:nao". The trim
             // is needed because "set ok true" stores " true", with its blank. An unset variable
             // is empty and so counts as false.
             r.ExecutarRotina(Trim(r.GetValorVariavel(p.Palavra())) == "true", p.RestoLimpo());
         }},
        {"if_contem_texto_clipboard",
         [](R r, P p) {
             // The check copies the current selection first, so it replaces what the clipboard
             // held.
             LogAuto("IfContemTextoClipboard: " + p.Palavra() + " --> " + p.RestoLimpo());
             r.ExecutarRotina(utils.ContemTextoClipboard(p.RestoLimpo()), p.Palavra());
         }},
        // The driven program.
        {"exec", [](R, P p) { utils.Exec(p.Texto); }},
        {"setar_exe", [](R r, P p) { r.nomeExe = Trim(p.Texto); }},
        {"setar_tela_principal",
         [](R r, P p) {
             // From here on, lines are skipped while this window doesn't exist, so a script should
             // name it only once it is open.
             r.telaPrincipal = Trim(p.Texto);
             r.validarProgramaAberto = true;
         }},
        {"maximizar", [](R r, P) { AreaDeTrabalho().AppActivate(utils.GetHandlerJanelaNome(r.telaPrincipal)); }},
        {"fechar_tela", [](R r, P p) { utils.Fechar(p.Texto, r.telaPrincipal); }},
        {"fechar_processo",
         [](R r, P) {
             if (r.nomeExe.isEmpty())
                 return;
             LogAuto("encerrando " + r.nomeExe);
             utils.KillTask(r.nomeExe);
         }},
        // Waits.
        {"esperar",
         [](R r, P p) {
             // First the window has to appear and then to go, each within an hour.
             for (const bool fechar : {false, true})
                 utils.EsperarTela(p.Texto, fechar, r.telaPrincipal, UmaHora);
         }},
        {"esperar_abrir", [](R r, P p) { utils.EsperarTela(p.Texto, false, r.telaPrincipal, UmaHora); }},
        {"esperar_fechar", [](R r, P p) { utils.EsperarTela(p.Texto, true, r.telaPrincipal, UmaHora); }},
        {"esperar_abrir_tempo_max",
         [](R r, P p) { utils.EsperarTelaSemExcept(p.RestoLimpo(), false, r.telaPrincipal, Numero(p.Palavra())); }},
        {"esperar_fechar_tempo_max",
         [](R r, P p) { utils.EsperarTelaSemExcept(p.RestoLimpo(), true, r.telaPrincipal, Numero(p.Palavra())); }},
        {"esperar_arquivo", [](R, P p) { utils.EsperarArquivo(p.Texto); }},
        // Keys.
        {"sendkey", [](R, P p) { AreaDeTrabalho().SendKey(Trim(p.Texto), 10); }},
        {"inserir_texto", [](R, P p) { utils.InserirTexto(p.Texto); }},
        {"PosicionarProxControleComTexto", [](R, P p) { utils.PosicionarProxControleComTexto(p.Texto, false, 1000); }},
        {"PosicionarProxControleComTexto_inv", [](R, P p) { utils.PosicionarProxControleComTexto(p.Texto, true, 1000); }},
        {"PressionarTabAteAbrirTela", [](R, P p) { utils.PressionarTeclaAteAbrirTela("{TAB}", p.Texto); }},
    };
    return comandos;
}

void TnAutomatizadorGenerico::ExecutarComArquivo(const QString &arquivo) { Executar(LerArquivo(arquivo)); }

void TnAutomatizadorGenerico::Executar(const QString &script)
{
    // A script file beside the program takes the place of the one given. Scripts read by
    // ExecutarComArquivo pass through here too; a list of lines doesn't.
    const QString deTeste = PegarDiretorioArqProg() + "testeauto_script.txt";
    const bool teste = QFile::exists(deTeste);
    TnKofUtils::CriarArqLog("auto");
    if (teste)
        LogAuto(deTeste + " substitui o script");
    // Labels are compared as whole lines, so a carriage return left at the end would keep
    // ":inicio" from being found.
    Rodar(QString(teste ? LerArquivo(deTeste) : script).remove(u'\r').split(u'\n'));
}

void TnAutomatizadorGenerico::Executar(const QStringList &linhas)
{
    TnKofUtils::CriarArqLog("auto");
    Rodar(linhas);
}

void TnAutomatizadorGenerico::Rodar(const QStringList &linhas)
{
    try {
        // Variables and notification handlers survive this, so the caller can set them before the
        // run.
        Limpar();
        AddVariavel("pasta_temp", PegarDirTemp());
        CarregarEventos(linhas);
        ExecutarRotina(":inicio");
        // What is left decides whether to monitor: a script with ":inicio" alone ends here.
        rotinas.erase(":inicio");
        if (!rotinas.empty())
            Monitorar();
    } catch (...) {
        Terminar();
        throw;
    }
}

void TnAutomatizadorGenerico::Limpar()
{
    rotinas.clear();
    eventos.clear();
    // Were validarProgramaAberto kept, the main window of an earlier run would have the new
    // script's lines skipped while it is closed.
    naoMonitorarEventos = validarProgramaAberto = false;
}

void TnAutomatizadorGenerico::CarregarEventos(const QStringList &linhas)
{
    // The pointer stays good while routines are added, since a std::map doesn't move its elements.
    QStringList *rotina = nullptr;
    for (const QString &linha : linhas) {
        if (Trim(linha).isEmpty())
            continue;
        // The whole line is the label, trailing blanks included, so ":fim" and ":fim " are two
        // routines.
        if (linha.startsWith(u':')) {
            if (rotinas.contains(linha))
                throw Exception(QString("O script tem duas rotinas \"%1\".").arg(linha));
            rotina = &rotinas[linha];
        } else if (rotina) {
            *rotina << linha;
        } else {
            throw Exception(QString("A linha \"%1\" do script está fora de uma rotina.").arg(linha));
        }
    }
}

void TnAutomatizadorGenerico::ExecutarRotina(const QString &rotulo)
{
    const auto rotina = rotinas.find(rotulo);
    if (rotina == rotinas.end())
        return;
    // Restores the depth on an exception as well, so that a failed routine doesn't count against
    // later ones.
    const QScopedValueRollback nivel(profundidade, profundidade + 1);
    // Stops routines that call each other without end before they use up the stack; the hundredth
    // level still runs.
    if (profundidade > MaisRotinas)
        throw Exception(QString("O script passou de %1 rotinas, uma dentro da outra, em \"%2\".").arg(MaisRotinas).arg(rotulo));
    // Runs over a copy, because a notification handler may start the engine again, and Limpar
    // would then empty the routines under this loop.
    for (const QString &linha : QStringList(rotina->second))
        ProcessarComando(linha);
}

void TnAutomatizadorGenerico::ExecutarRotina(bool condicao, const QString &rotulos)
{
    // With ":sim|:nao" a false condition runs ":nao"; with ":sim" alone it yields an empty label,
    // which no routine has.
    ExecutarRotina(rotulos.split(u'|').value(condicao ? 0 : 1));
}

void TnAutomatizadorGenerico::ProcessarComando(const QString &linha)
{
    if (terminar)
        return;
    AreaDeTrabalho().Dormir(intervalo * 1000);
    // The line is dropped without an error, and that goes for "exit" too.
    if (validarProgramaAberto && !utils.GetHandlerJanelaNome(telaPrincipal))
        return TnKofUtils::GravarLogFunc("auto", [&] { return "SAIU (" + telaPrincipal + ") | " + utils.GetJanelasStr(); });
    TnKofUtils::GravarLogFunc("auto", [&] { return "COMANDO: " + linha + "  |   " + utils.GetJanelasStr(); });
    QString parametro;
    // The command is picked before variables are expanded, so a variable can't stand for the
    // command itself. A line that fits none falls through as a remark.
    for (const auto &[palavra, comando] : Comandos())
        if (utils.Get(palavra, linha, parametro))
            return comando(*this, {ResolverVariaveis(parametro)});
}

QString TnAutomatizadorGenerico::GetValorVariavel(const QString &nome) const
{
    const auto variavel = variaveis.find(nome);
    return variavel == variaveis.end() ? QString() : variavel->second;
}

QString TnAutomatizadorGenerico::ResolverVariaveis(QString texto) const
{
    for (const auto &[nome, valor] : variaveis)
        texto.replace(u'%' + nome + u'%', valor);
    // AddVariavel expands this as well, so "set hora ${datahoraatual}" freezes the time at that
    // moment, while the reference in another command gives the time when that line runs. Unknown
    // names between "%" stay as written.
    return texto.replace("${datahoraatual}", FormatDateTime("ddmmyyyyhhnnss", Now()));
}

void TnAutomatizadorGenerico::Notificar(const TnParametro &parametro)
{
    // Calls a copy, so a handler may register another under its own name while it runs.
    if (const auto notificacao = notificacoes.find(parametro.Palavra()); notificacao != notificacoes.end())
        TnNotificacao(notificacao->second)(ResolverVariaveis(parametro.RestoLimpo()));
    if (OnNotificar)
        OnNotificar(parametro.Texto);
}

void TnAutomatizadorGenerico::Monitorar()
{
    while (!terminar && !naoMonitorarEventos) {
        // The titles are taken once a round and must equal the bound ones exactly. With the
        // default flags, owned, hidden and fixed-size windows raise no event. A routine runs again
        // each round while its window is still listed.
        for (const QString &titulo : utils.GetJanelasArray())
            if (const auto evento = eventos.find(titulo); evento != eventos.end() && rotinas.contains(evento->second)) {
                // Copied because the routine may itself use "setevento" and change the entry.
                const QString rotulo = evento->second;
                LogAuto("proc " + titulo + " (" + rotulo + ")\r\n***" + rotinas[rotulo].join("\r\n") + "***\r\n");
                ExecutarRotina(rotulo);
            }
        AreaDeTrabalho().Dormir(1000);
        // Without a main window set, this is false and monitoring ends after one round.
        if (!utils.EhJanelaVisivel(telaPrincipal))
            return;
    }
}

void TnAutomatizadorGenerico::Terminar()
{
    // Set first, so that no further line runs even if the closing below fails.
    terminar = true;
    utils.Fechar(telaPrincipal, telaPrincipal);
    // A whole title finds a window that was merely hidden, so a program that hides instead of
    // closing is ended as well. With no main window set, nothing is closed or ended here.
    if (!nomeExe.isEmpty() && utils.GetHandlerJanelaNome(telaPrincipal)) {
        LogAuto("tentando encerrar exe...");
        utils.EncerrarExeSeAberto(telaPrincipal, nomeExe);
    }
}

}
