#pragma once
#include "nExcecoes.h"
#include <QStringList>

class TnDMPowerParam;

namespace nAutomatizador_U {

/// A wait that ran out of time. It takes a picture of the screen as it is then.
class EnLimiteTempo : public Exception {
public:
    EnLimiteTempo();
    QString Screenshot;
};
class EnItemNaoExistente : public Exception {
public:
    using Exception::Exception;
};

/// What robots do on the desktop. A title is a window's whole title, or "contains:" and a part of it; waits take several, joined
/// by "<|>". Keys go to whichever window is in front.
class TnAutoUtils {
public:
    // Which windows the lists have, and a part of a title finds.
    bool InclInvisible = false, InclOwned = false, InclNonAppWindow = false;

    QStringList GetJanelasArray(bool incluirTipo = false) const;
    QString GetJanelas(bool incluirTipo = false) const { return GetJanelasArray(incluirTipo).join("\r\n"); }
    QString GetJanelasStr(bool incluirTipo = false) const { return GetJanelasArray(incluirTipo).join("|"); }
    /// 0 when there is none.
    uint64_t GetHandlerJanelaNome(const QString &titulo) const;
    bool EhJanelaVisivel(const QString &titulo) const;
    bool TemTelaVisivel(const QString &titulos) const;

    /// Raises EnLimiteTempo, or "Aplicativo encerrado" when the main window, if one is named, is gone.
    void EsperarTela(const QString &titulos, bool fechar, const QString &principal, int64_t segundos) const;
    bool EsperarTelaSemExcept(const QString &titulos, bool fechar, const QString &principal, int64_t segundos) const;
    void EsperarAbrirTela(const QString &titulos, const QString &principal, int64_t segundos) const
    {
        EsperarTela(titulos, false, principal, segundos);
    }
    bool EsperarAbrirTelaSemExcept(const QString &titulos, const QString &principal, int64_t segundos) const
    {
        return EsperarTelaSemExcept(titulos, false, principal, segundos);
    }
    static void EsperarArquivo(const QString &arquivo);
    static bool EsperarExistirArquivo(const QString &arquivo, int segundos);

    static void Tecla(const QString &teclas);
    static void TeclaMulti(const QString &teclas, int vezes);
    /// Gives up after 30 tries.
    void PressionarTeclaAteAbrirTela(const QString &teclas, const QString &titulo) const;
    /// Tabs on until a control holds the text; an empty text stands for any.
    static bool PosicionarProxControleComTexto(const QString &texto, bool paraTras, int tentativas);

    static void Copiar();
    static void LimparClipboardECopiar();
    static QString GetClipboard();
    static QString CopiarERetornarTexto();
    /// Whether what is selected has the text, in any letter case.
    static bool ContemTextoClipboard(const QString &texto);
    /// Pastes it at the start of the focused field.
    static void InserirTexto(const QString &texto);

    static void Exec(const QString &executavel);
    static bool KillTask(const QString &executavel);
    void EncerrarExeSeAberto(const QString &titulo, const QString &executavel) const;
    /// Tries six times, while the watched window is visible.
    void Fechar(uint64_t janela, const QString &vigiada) const;
    void Fechar(const QString &titulo, const QString &vigiada) const { Fechar(GetHandlerJanelaNome(titulo), vigiada); }
    static void ShowEEsperar(const QString &mensagem, int segundos);
    // Both answer the new file.
    static QString PrintTela();
    static QString CopiarArquivo(const QString &arquivo);

    static QString GetCertificadoFilial(int64_t empresa, int64_t estab);
    static QString GetInscricaoFederalFilial(int64_t empresa, int64_t estab);
    static int64_t GetContadorResponsavelEmpresa(int64_t empresa);
    /// The holder's name in a certificate's subject.
    static QString MontarCriterioCertificado(const QString &subject);

    /// Whether a script's line holds the command, and what follows it.
    static bool Get(const QString &comando, const QString &linha, QString &parametro);

    // Automation libraries. No process names one yet.
    static void ConfigurarProcessoAuto(TnDMPowerParam &processo);
    static QString GetNomeDll(const TnDMPowerParam &) { return {}; }
    static QString GetPathDllsAuto();
    static QString GetPathDll(const QString &nome);
};

/// With the windows that a person would call programs.
const TnAutoUtils &AutoUtilsPadrao();

/// A line of the log "auto".
void LogAuto(const QString &texto);

}
