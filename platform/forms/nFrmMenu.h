#pragma once
#include "nDM.h"
#include <QMainWindow>
#include <QTimer>

class QLabel;
class QTabWidget;
class TnFrmVisual;

/// The main window of a program. Its menus are made of the actions of all registered classes; picked modules open as tabs.
/// A program derives from it, opens its plug-ins in FormActivate, and extends the other steps; overrides call the inherited
/// one first, FormActivate last.
class TnFrmMenuMirvane : public QMainWindow {
public:
    TnFrmMenuMirvane();
    ~TnFrmMenuMirvane() override;

    /// Once, before the window is shown.
    virtual void FormCreate();
    /// Each time the window comes to the front.
    virtual void FormActivate();
    virtual void CriarBtnToolBar();
    /// After the login and after each change of the selection.
    virtual void ConfigurarVisualMenu();
    /// Writes what is chosen into the third panel of the status bar.
    virtual void PegarNomeEmpresa() {}
    /// Whether the selection remembered from the last run still holds.
    virtual bool ValidarUltSelecao() { return true; }

    /// Raises what is wrong with a plug-in that can't be opened.
    virtual void AbrirPacote(const QString &nome);
    /// In order, up to one that fails; that is told once, and tried again with the next call.
    void AbrirPacotes(const QStringList &nomes);
    /// A button of the toolbar that opens a class; it is there while the class is. The separator goes before it.
    void CriarToolButtonMain(const QString &classe, const QString &caption, bool separador, const QString &imagem = {});
    /// The panels of the status bar: 0 user, 1 database, 2 what is chosen.
    void SetTextoPainel(int painel, const QString &texto);
    /// Makes the menus anew; the actions that they had are gone.
    void CriarMenus();
    /// A menu or entry by its caption, below another one or in the menu bar.
    QAction *ProcurarMenuItem(const QString &caption, QAction *abaixo = nullptr) const;

    /// Opens the module of a menu action, after asking for the selection that it needs.
    void actShowForm(TnAction &acao);
    /// Shows a module as a tab; one that is open already comes to the front.
    void Mostrar(TnDM &modulo);
    /// Asks to keep what is being typed; false when the person stays.
    bool FecharForm(TnFrmVisual &form);
    TnFrmVisual *FormAtivo() const;
    /// Lets the person choose these keys (joined by ";") anew.
    void Selecionar(const QString &chaves);

    /// Reminders: the event of the timer, and whether they may be shown.
    QTimer nTimer;
    std::function<void()> OnAvisar;
    bool PodeAvisarAgenda = false;
    int Sossego = 30'000; ///< milliseconds without a key or click before them
    /// Every so many milliseconds; never with 0.
    void LigarAvisos(std::function<void()> avisar, int intervalo);
    /// Lets the person choose the office or company; a program sets the keys in its VerificaSelecao.
    TnAction actTnDMSelecao;

protected:
    bool event(QEvent *evento) override;
    void keyPressEvent(QKeyEvent *evento) override;
    void closeEvent(QCloseEvent *evento) override;

private:
    void Ativar();
    void MostrarBotoes();
    void LigarLeitorAvisos();
    /// Says on its button how many notices wait for the user, and calls for attention when one has come.
    void MostrarNaoLidos();
    void Encerrar(TnFrmVisual &form);
    void Executar(const std::function<void()> &acao);

    QTabWidget *abas;
    QToolBar *barra;
    QLabel *paineis[3];
    QTimer adiado;                     ///< a reminder that waits for its moment
    std::map<int, TnAction *> atalhos; ///< by key; forms have theirs before the menu
    std::vector<std::pair<QString, QAction *>> botoes;
    QAction *botaoAvisos = nullptr;
    int naoLidos = 0;
    size_t classesNoMenu = 0;
    QString falhaMostrada;
    bool ativando = false, selecaoLembrada = false;
};

/// The running program's menu window; nothing without one.
TnFrmMenuMirvane *MainForm();
