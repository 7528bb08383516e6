#pragma once
#include <QDialog>
#include <functional>

class QHBoxLayout;
class QPushButton;
class QVBoxLayout;

/// Base of the dialogs that ask for something: room for the questions, and below it "Ok" (Enter, Ctrl+Enter) and
/// "Cancelar" (Esc). A refusal of Confirmar is shown and the dialog stays.
class TnFrmDlg : public QDialog {
public:
    explicit TnFrmDlg(const QString &titulo, QWidget *pai = nullptr);

    /// Runs before the dialog closes with "Ok"; raise to stay.
    std::function<void()> Confirmar;
    void accept() override;

protected:
    void keyPressEvent(QKeyEvent *evento) override;

    QVBoxLayout *corpo;
    QHBoxLayout *pButtons; ///< further buttons go in at the left
    QPushButton *nBtnOk, *nBtnCancel;
};

/// Underlines the first letter of a caption that none of its neighbours has; "letras" collects them, one for each caption.
QString ComLetra(QString caption, QString &letras);
/// The same for a page, which gets a digit where all its letters are taken: "Fotos (1)".
QString ComTecla(const QString &caption, QString &letras);

/// The letters that the menus of the windows have taken.
QString LetrasDosMenus();

/// The window that a new dialog belongs to.
QWidget *JanelaAtiva();
