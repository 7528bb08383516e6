#pragma once
#include "nDM.h"
#include <QWidget>

class QToolBar;
class QVBoxLayout;
class QAction;

/// Base of the forms that show a module: its toolbar with the module's buttons, and room below it. The main window shows a
/// form as a tab, or in a dialog of its own when somebody waits for its answer.
/// Forms have no signals of their own: they follow the module's TnFormulario and its dataset.
class TnFrmVisual : public QWidget {
public:
    explicit TnFrmVisual(TnDM &modulo, QWidget *pai = nullptr);
    ~TnFrmVisual() override;

    TnDM &Modulo() const { return modulo; }
    TnFormulario &Formulario() const { return *modulo.Form(); }

    /// Asks to keep or drop what is being typed; false when the person wants to stay.
    virtual bool PodeFechar() { return true; }
    /// Puts the cursor where work begins.
    virtual void Iniciar() {}
    /// The main window or dialog closes the form when it calls this.
    std::function<void()> AoFechar;
    /// What is being typed goes into its field; false when it was refused. It comes before whatever a button of the module does.
    virtual bool ConfirmarDigitacao() { return true; }
    /// Another company, office or period was chosen for the whole program.
    virtual void SelecaoMudou() {}

protected:
    QToolBar *Barra() const { return barra; }
    QAction *depoisDosBotoes = nullptr; ///< what stands at the far end of the toolbar
    QVBoxLayout *Corpo() const { return corpo; }
    /// A standard button of the toolbar; its shortcuts ("F9; Ctrl+Enter") work while the focus is in the form.
    QAction *CriarAcao(const QString &caption, const QString &hint, const QString &shortCut, std::function<void()> executar);
    /// The module's own buttons come after the standard ones: call it when these are there. Their shortcuts win.
    void CriarBotoesDoModulo();
    /// For forms that show rows: prints the grid in sight.
    void CriarBotaoImprimir();
    /// Where shortcuts work; the whole form, unless a part of it holds forms with shortcuts of their own.
    QWidget *AreaDeTeclas() const { return teclas; }
    void SetAreaDeTeclas(QWidget *area) { teclas = area; }
    /// Runs something that may fail, and shows what went wrong: a refused field gets the focus.
    void Executar(const std::function<void()> &acao);
    virtual void Focar(TField &) {}
    void keyPressEvent(QKeyEvent *evento) override;
    bool eventFilter(QObject *objeto, QEvent *evento) override;

private:
    /// The buttons and their keys as a menu, for those who have no mouse to point at them.
    void MostrarTeclas();
    void MostrarTotais();
    void EscolherRelatorio();

    TnDM &modulo;
    QToolBar *barra;
    QVBoxLayout *corpo;
    class TnLinhaTotais *totais = nullptr;
    QWidget *teclas = this;
    QList<QAction *> doModulo;
};

/// Makes the form that the module declares: one of its own class if it names one, else the standard form of its kind.
std::unique_ptr<TnFrmVisual> CriarFrm(TnDM &modulo);
using TnFabricaFrm = std::function<std::unique_ptr<TnFrmVisual>(TnDM &)>;
/// Enters a form under its class name ("TnFrmConGridInativo"), or as the standard one of a kind.
void RegistrarFrm(const QString &classe, TnFabricaFrm fabrica);
void RegistrarFrm(TnTipoForm tipo, TnFabricaFrm fabrica);
template <class T> TnFabricaFrm FabricaFrm()
{
    return [](TnDM &modulo) { return std::make_unique<T>(modulo); };
}

/// Shows a module's form in a dialog and answers whether it was confirmed.
bool MostrarModal(TnDM &modulo, QWidget *pai = nullptr);
