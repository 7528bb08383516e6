#pragma once
#include "nDMClientDataSet.h"
#include "nFrmVisual.h"
#include <QPointer>

class QLabel;
class QTabWidget;
class TnFraControle;
class TnPainelCampos;

/// Base of the forms that edit a registry: the standard buttons, the questions before anything typed is lost, and the
/// details on tabs below. What shows the row itself is the heirs' matter.
class TnFrmCadastro : public TnFrmVisual, private TnObservadorDados {
public:
    ~TnFrmCadastro() override;

    TnDMClientDataSet &Cadastro() const { return static_cast<TnDMClientDataSet &>(Modulo()); }
    bool PodeFechar() override;
    void Iniciar() override;
    void SelecaoMudou() override;

    /// Writes the row; false when something in it was refused, which then has the focus.
    bool Gravar();
    /// Before another row, or none, comes into its place: asks what becomes of the changes here and in the details.
    bool SairDoRegistro();
    /// What it answers is called when the person is back, and begins the new rows again that SairDoRegistro has given up here and in
    /// the details: what is typed next must not overwrite the stored row that has come into their place.
    std::function<void()> LembrarNovas();
    virtual void FocarInicio() = 0;
    /// Saves all that is pending in the form and its details, wherever the keys are.
    bool GravarTudo();

protected:
    /// Opens the module's dataset before anything is made for it.
    explicit TnFrmCadastro(TnDM &modulo, QWidget *pai = nullptr);
    /// Puts the heir's part into the form and makes all that stands around it.
    void Montar(QWidget *registro);

    bool eventFilter(QObject *objeto, QEvent *evento) override;
    void showEvent(QShowEvent *evento) override;
    bool focusNextPrevChild(bool proximo) override;
    virtual void Desistir() = 0;
    virtual bool Digitando() const = 0;
    /// Whether leaving the row would lose something. A new one in which all that was typed was cleared again has nothing.
    bool Alterada() const;
    /// The same for moving within the form.
    virtual bool LargarLinha() { return SairDoRegistro(); }
    /// "Alterar" and "Excluir" are for the row that the person has chosen last, which the heir may have to bring first. False when it
    /// can't.
    virtual bool TrazerEscolhido() { return true; }
    /// The keys that move between rows are the heir's own.
    virtual bool MoveSozinho() const { return false; }
    /// Whether this is a page of one row: its key is the master's.
    bool Unica() const;
    /// False when the row before it can't be left.
    bool Inserir();
    void Cancelar();
    /// The end of the row was reached with Enter: it is written, and the first detail comes next.
    void Terminar();
    virtual void Refazer() {}
    /// Gives the form the keys without putting a stored value under them.
    virtual void FocarRegistro() { FocarInicio(); }
    /// The row is about to be written or left: no control stays open on it.
    virtual void FecharEditor() {}
    bool FocarDetalhe();
    std::function<void()> AoVoltar; ///< from a detail to its master

    TnClientDataSet &Dados() const { return Cadastro().nClientDataSet; }

private:
    void DadosMudaram(TnClientDataSet &) override { ConfigurarBotoes(); }
    void LinhasPerdidas(TnClientDataSet &) override { trazida |= !isVisible(); }
    void RegistroMudou(TnClientDataSet &) override
    {
        trazida |= !isVisible();
        ConfigurarBotoes();
    }
    void EstadoMudou(TnClientDataSet &) override;
    void CampoMudou(TnClientDataSet &, TField &campo) override;
    void ConfigurarBotoes();
    void ConfigurarTeclasDoMestre();
    bool Oferece(TnActBtnForm tipo) const;
    void CriarBotoes();
    void Mover(void (TnClientDataSet::*passo)());
    void DeixarListas();
    void Excluir();
    void Consultar();
    void MostrarHistorico();
    bool Pendente() const;
    bool GravarDetalhes();
    bool GravarAVista();
    void LargarOcultos();
    QTabWidget *CriarPaginas();
    void AvisarPendencia();
    void MostrarFoco(const QWidget *foco);
    QString PerguntaDaExclusao() const;
    /// As the person sees it: a detail is known by its tab.
    QString Titulo() const;
    void EntrarNaAba();
    void GravarProcuradas();
    void FocarLista();

    void CriarDetalhes(QWidget *registro);
    void AbrirDetalhes(int aba);
    void ConfigurarDetalhes();

    std::map<TnActBtnForm, QAction *> botoes;
    QAction *historico = nullptr; ///< where a plug-in brings the audit log's consultation
    QLabel *situacao = nullptr;
    VariantList propostos;            ///< what the new row had before anybody typed
    std::set<const TField *> mudados; ///< since then
    bool iniciarAoMostrar = false;
    bool trazida = false;                                  ///< the row, by another window while this one was hidden
    bool largouNova = false;                               ///< what SairDoRegistro has done last
    bool naoPedida = false;                                ///< the new row began by itself
    std::pair<QPointer<QWidget>, QPointer<QWidget>> volta; ///< the fields between which Tab has led round the new row
    TnFrmCadastro *formMestre = nullptr;
    QTabWidget *abas = nullptr;
    class QSplitter *divisao = nullptr;
    struct TnAba {
        QWidget *Pagina;
        std::vector<TnDMClientDataSet *> Modulos;
        std::vector<TnFrmCadastro *> Forms; ///< made when the tab is shown for the first time
    };
    std::vector<TnAba> detalhes;
};

/// The standard registry form: the fields of one row at a time.
class TnFrmCadScrollBox : public TnFrmCadastro {
public:
    explicit TnFrmCadScrollBox(TnDM &modulo, QWidget *pai = nullptr);
    /// The control of a field that is shown.
    TnFraControle *PegarFraControl(const TField &campo) const;

protected:
    bool ConfirmarDigitacao() override;
    void Desistir() override;
    bool Digitando() const override;
    void FocarInicio() override;
    void FocarRegistro() override;
    void Focar(TField &campo) override;
    void Refazer() override;

private:
    TnPainelCampos *PainelDe(const TField &campo) const;
    std::vector<TnPainelCampos *> paineis; ///< the fields that always stay in sight, when there are any, and the others
};
