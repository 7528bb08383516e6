#pragma once
#include "nDMPowerParam.h"
#include "nFrmVisual.h"
#include <QPointer>

class QSplitter;
class QTabWidget;
class TnDBGrid;
class TnDMPowerParamTab;
class TnFraControle;
class TnFraListaMensagem;
class TnPainelCampos;
struct TnAba;
struct TnGrade;

/// The form of a process: its parameters, which are edited like any fields, the button that runs it, its messages, and the
/// grids and pages with what a run brings.
class TnFrmPowerParam : public TnFrmVisual {
public:
    explicit TnFrmPowerParam(TnDM &modulo, QWidget *pai = nullptr);

    ~TnFrmPowerParam() override;

    TnDMPowerParam &Processo() const { return static_cast<TnDMPowerParam &>(Modulo()); }
    TnPainelCampos &Parametros() const { return *parametros; }
    /// The grid that shows these rows; nothing when none does.
    TnDBGrid *Grid(const TnGrade &grade) const;
    bool PodeFechar() override;
    void Iniciar() override;
    /// What was found for the last choice would be taken for what belongs to the new one.
    void SelecaoMudou() override;

protected:
    bool ConfirmarDigitacao() override;
    void Focar(TField &campo) override;
    void keyPressEvent(QKeyEvent *evento) override;
    void showEvent(QShowEvent *evento) override;
    bool eventFilter(QObject *objeto, QEvent *evento) override;

    // For forms that show more than the process's own grid.
    /// The caller gives it a place.
    TnDBGrid *CriarGrid(TnGrade &grade);
    /// Puts a result between the parameters and the messages.
    void InserirResultado(QWidget *resultado);
    /// Nothing unless the process has pages.
    QTabWidget *Abas() const { return abas; }

private:
    void CriarBotoesDePaginas();
    void Atualizar();
    void CriarPaginas();
    void DarLetras();
    void EntrarNaPagina();
    void Gravar();
    QString PerguntaAoSair() const;
    void DizerNovas(const std::function<void()> &acao);
    bool SemLinhas() const;
    void MostrarResultado();
    void FecharCelula();
    void Incluir(TnGrade &grade, TnDBGrid &grid);
    void IrParaPrimeiraEditavel(TnDBGrid &grid) const;
    void Rodar(const std::function<void()> &acao);
    void RodarPorSi();
    bool Tecla(TnGrade &grade, TnDBGrid &grid, QKeyEvent &tecla);
    bool Comandar(TnDBGrid &grid, const QKeyEvent &tecla);
    bool EspacoDaLinha(TnDBGrid &grid, QKeyEvent &tecla);
    void Pesquisar(TnDBGrid &grid, bool outra);
    void Excluir(TnGrade &grade);
    TnDMPowerParamTab *Paginas() const;

    TnPainelCampos *parametros;
    std::vector<TnPainelCampos *> fixos; ///< parameters that stay in sight above the pages
    QSplitter *divisao;
    TnFraListaMensagem *mensagens = nullptr;
    QTabWidget *abas = nullptr;
    std::vector<std::pair<const TnAba *, QWidget *>> paginas;
    std::vector<std::pair<const TnGrade *, TnDBGrid *>> grids;
    QPointer<TnFraControle> celula; ///< the one that is open in a grid
    QAction *gravar = nullptr, *cancelar = nullptr;
    QString procurado;
    bool rodarAoMostrar = false; ///< the choice has changed while it was hidden
};

/// Leads through the processes of a wizard, one page each.
class TnFrmPowerParamWizard : public TnFrmVisual {
public:
    explicit TnFrmPowerParamWizard(TnDM &modulo, QWidget *pai = nullptr);
    void Iniciar() override;
    bool ConfirmarDigitacao() override;
    bool PodeFechar() override { return !passo || passo->PodeFechar(); }

private:
    void Mostrar();
    class QLabel *roteiro;
    QWidget *lugar;
    std::unique_ptr<TnFrmVisual> passo;
    QAction *voltar, *avancar;
};
