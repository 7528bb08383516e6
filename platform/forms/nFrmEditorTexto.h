#pragma once
#include "nFrmDlg.h"
#include <QStringList>

class QPlainTextEdit;

/// Edits a plain text, which can be loaded from a file and saved to one. Ctrl+Enter confirms, since Enter begins a line.
class TnFrmEditorTexto : public TnFrmDlg {
public:
    explicit TnFrmEditorTexto(QWidget *pai = nullptr);

    QPlainTextEdit *SynEditTexto;
    QStringList AArquivo; ///< the lines that were confirmed
    void accept() override;

    void nBotaoAbrirClick();
    /// The editor is empty after its text was saved.
    void nBotaoSalvarClick();
};
