#pragma once
#include "nDMPowerParam.h"
#include "nVKDThProjetoSetarSituacao.h"
#include <QTimer>

namespace nVKDDPProjeto_U {

/// They don't come with the system: an installation may have them from its support.
inline constexpr const char *RelatorioProjeto = "nVKDRRProjetos", *RelatorioOS = "nCatRRAtendimentoCliente";

struct TnItemProjeto {
    int64_t CODIGOITEMPROJETO = 0;
    bool Analitico = true;
    QString CLASSIFPROJETO, Descricao, Observacao;
    char RESPONSAVELPROJETO = 'N'; ///< "C" the customer, "N" the reseller
    char SITUACAOPROJETO = 'P';    ///< "P" pending, "I" in execution, "C" concluded, "O" taken by another user
    int64_t USUINIITEM = 0;
    int64_t NUMEROOSSUBITEM = 0; ///< that holds the observation written in this workspace
    int SetandoSituacao = 0;     ///< changes that aren't written yet
    char SituacaoGravada = 'P';
};

/// The workspace of an implantation or training that the support central keeps for this customer.
class TnVKDDPProjeto : public TnDMPowerParam {
public:
    static void GerarPrincAction(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos);

    void DataModuleCreate() override;
    void DataModuleDestroy() override;
    void DepoisConfigurar(TnFormulario &form) override;
    /// Asks which project, and who works on it.
    void Executar() override;

    /// What the login has settled.
    struct TnSessao {
        int64_t CodigoProjeto = 0; ///< 0: none is open
        char TipoUsuario = 'C';
        int64_t CodigoUsuario = 0; ///< at the central
        int64_t NumeroOS = 0, NumeroOSItem = 0;
        TDateTime ConclusaoProjeto;
        Variant Satisfacao;
        QString Comentario, Responsavel;
    } Sessao;
    std::list<TnItemProjeto> Itens;       ///< in the order shown
    TnItemProjeto *FraIniciado = nullptr; ///< the one that this user has in execution
    std::vector<int64_t> FUsuariosSelecionados;

    // ---- items
    bool DoMeuLado(const TnItemProjeto &item) const { return item.RESPONSAVELPROJETO == Sessao.TipoUsuario; }
    /// Starts or concludes it; another one in execution is concluded first, if the person agrees.
    void BitBtnSituacaoClick(TnItemProjeto &item, char situacao);
    void SetarSituacao(TnItemProjeto &item, char situacao);
    void Obs(TnItemProjeto &item);
    /// Whether a sub-item was made.
    bool Novo(TnItemProjeto &pai);
    /// Writes what is queued and asks about the item in execution; false when the workspace is to stay.
    bool DoCloseQuery();

    // ---- the project as a whole
    int64_t GetUsuarioResponsavel() const;
    void SelecionarResponsavel();
    void SelecionarUsuarios();
    void Avaliar();
    void ConcluirProjeto();
    void AbrirItemOS();
    void ImprimirProjeto();
    void ImprimirOS();

    // ---- times
    QString TextoItem, TextoTotal; ///< for the main window's status bar
    void SetInfoStatusBar(bool doTimer);
    QTimer nTimer;

    // For the form.
    std::function<void()> AoListar;                        ///< other items, or one more
    std::function<void()> AoMudar;                         ///< anything else that it shows
    std::function<void(const QString &)> AoContarUsuarios; ///< "2/3" while trainees are looked up, then "3"

private:
    bool PedirLogin();
    TnSessao Entrar(const TnpqPowerParam &login) const;
    void LerItens();
    void LerTotais();
    TnVKDObProjetoSetarSituacaoInfo Mudanca(const TnItemProjeto &item, char situacao) const;
    void SituacaoAplicada(const TnVKDObProjetoSetarSituacaoInfo &mudanca, TnVKDThProjetoSetarSituacao::TnResultado resultado,
                          const QString &texto);
    bool Autorizado() const;
    void Mudou() const;

    std::shared_ptr<TnVKDThProjetoSetarSituacao> FThread;
    double TotalParcial = 0, TotalParcialItem = 0; ///< minutes, as the estimates
    int64_t TotalEstimado = 0, EstimadoItem = 0;
};

/// Shows it in a window of its own beside the main one, so that the person works in the program with the project in sight.
void MostrarProjeto(TnVKDDPProjeto &projeto);

}
