#pragma once
#include "nEditores.h"
#include <QLineEdit>

/// Who clicks into a number, code or date means all of it, as after Tab; the next click sets the cursor.
class TnLinhaDeTexto final : public QLineEdit {
public:
    explicit TnLinhaDeTexto(TnFraControle &dono) : QLineEdit(&dono), dono(dono) {}

    bool PorInteiro() const; ///< it is such a one
    bool Clicada = false;    ///< since its value was shown

    /// What was typed can't be taken: digits take its place, and Backspace corrects its end.
    void Recusar();

protected:
    void focusOutEvent(QFocusEvent *evento) override;
    void keyPressEvent(QKeyEvent *evento) override;
    void focusInEvent(QFocusEvent *evento) override;
    void mousePressEvent(QMouseEvent *evento) override;
    void mouseReleaseEvent(QMouseEvent *evento) override;
    void mouseDoubleClickEvent(QMouseEvent *evento) override;
    bool event(QEvent *evento) override;
    /// Of the buttons in it.
    bool eventFilter(QObject *botao, QEvent *evento) override;

private:
    bool EscolhePorInteiro() const;
    void Pressionar(const QMouseEvent &evento);
    void TerminarClique();
    void TerminarInterrompido();

    const TnFraControle &dono;
    bool clicando = false;  ///< its release is still to come
    QString recusado;       ///< that a click has chosen as a whole
    bool porRecusa = false; ///< all of it is chosen since then
};

/// One line: texts, numbers, codes, passwords, whatever has a mask. Dates and links begin with it.
class TnEditorTexto : public TnEditor {
public:
    explicit TnEditorTexto(TnFraControle &dono);

    QWidget *Foco() const override { return edit; }
    void Mostrar() override;
    void Gravar() override;
    QString Texto() const override { return edit->text(); }
    void SetTexto(const QString &texto) override;
    void InserirTexto(const QString &texto) override;
    void Travar(bool sim) override { edit->setReadOnly(sim); }
    void SelecionarConteudo() override { edit->selectAll(); }
    void Abrir() override;
    /// Of a document: opens it, or saves it to a file.
    void AbrirCadastro() override;
    TnFraControle::TnMedida Medida() const override;

protected:
    /// A small button inside the box, for the mouse; keys have Abrir().
    void CriarBotao(const QString &icone, const QString &hint, std::function<void()> acao);
    bool TemBotaoProprio() const { return bool(campo.Definicao.OnButtonClick); }
    int Caracteres() const;

    TnLinhaDeTexto *edit;

private:
    TField *Conteudo() const;
    void CarregarConteudo(const QString &nome);
    void CarregarArquivos();
    void MostrarMenu(const QPoint &onde);
    int botoes = 0;
    TnClientDataSet::TBookmark linha = TnTabelaMem::Nenhuma; ///< whose value is shown
};

/// A code with the description of its row beside it.
std::unique_ptr<TnEditor> CriarEditorLink(TnFraControle &dono);
/// A registry's own code isn't searched for in itself.
bool EhDoProprioCadastro(const TnFraControle &dono);
