#pragma once
#include "nDMPowerParam.h"
#include "nVKDThSuporteOnLine.h"
#include <QTimer>

namespace nVKDDPSuporteOnLine_U {

/// The chat with the support central. Its state belongs to the main thread: the poll only brings rows.
class TnVKDDPSuporteOnLine : public TnDMPowerParam, public nVKDMensagens::TnLeitorAtendimento {
public:
    static void GerarPrincAction(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos);

    void DataModuleCreate() override;
    void DataModuleDestroy() override;
    void DepoisConfigurar(TnFormulario &form) override;
    /// Sends what is typed; without an open attendance it opens one first.
    void Executar() override;

    /// Writes a text as rows, all or none. Raises when it wasn't sent.
    void EnviarMensagem(const QString &texto);
    void ConsultarAtendimentos();
    /// Asks what becomes of an open attendance; false when the window is to stay.
    bool DoCloseQuery();
    /// A chat that nobody looks at polls less often.
    void SetAtivo(bool sim);

    // Files and remote support.
    void EnviarArquivo();
    /// Follows a link of the history.
    void ReceberArquivo(const QString &link);
    struct TnAtendenteVNC {
        QString Nome, Endereco;
    };
    std::vector<TnAtendenteVNC> MenuVNC;
    /// Says why not.
    bool PodeUsarVNC() const;
    void ConectarVNC(const TnAtendenteVNC &atendente) const;

    // For the form.
    std::function<void(const QString &linha, int estilo)> AoAdicionar;
    std::function<void()> AoLimpar, AoMudarSituacao;
    QString Etapa; ///< that waits for the person; a progress window would stand in the way of its question

    std::shared_ptr<TnVKDThSuporteOnLine> FThread;
    QTimer nTimerCon;     ///< closes the shared connection when it is idle
    QTimer nTimerMonitor; ///< stops the chat when the poll stands still
    void nTimerMonitorTimer();
    bool FEmAtendimento = false; ///< the support has answered

private:
    class TnTarefa;

    bool Aberto() const { return FNUMEROATENDIMENTO && !FFECHADO; }
    TnVKDThSuporteOnLine::TnPosicao Posicao() const;
    void Publicar();
    void SetEtapa(const QString &etapa);
    void Mostrar(const QString &passo) { Progresso().MostrarTexto(passo); }
    void AdicionarHistorico(const QString &linha, int estilo = nVKDMensagens::Sistema);
    nVKDMensagens::TnSaida NoHistorico();
    void LimparHistorico();
    void CarregarHistorico(TnDMConexao &central, bool soNovos);
    void Receber(TnVKDThSuporteOnLine::TnPosicao de, const std::vector<nVKDMensagens::TnItemAtendimento> &itens);
    void PararPorFalha(const QString &motivo);

    void EnviarDigitado();
    void Gravar(TnDMConexao &central, const QString &texto);
    void GravarLinhas(TnDMConexao &central, const QString &texto);

    void ValidarServico();
    void GravarEmail();
    void NovoAtendimento();
    void CriarAtendimentoNovo();
    void AbrirAtendimento(int64_t numero);
    bool Concluir();
    void CarregarMenuVNC();

    int64_t FCodigoUsuario = 0; ///< at the central
    int FInterval = 0;
    int64_t CountAtualizacao = -1; ///< as the watchdog saw it last
    bool FPodeDoPegarMensagem = false;
    int tarefas = 0;
    QString FHint;        ///< the viewer's program
    QStringList arquivos; ///< that this chat has sent or fetched
};

}
