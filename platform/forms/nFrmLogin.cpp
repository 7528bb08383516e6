/*
 * Asks for user and password and logs in, or first sets the administrator's password when none
 * exists yet. Ok runs Entrar through Confirmar, and the dialog closes only when Entrar returns
 * normally. A refusal is written into the dialog itself and, except at the first access, is
 * followed by a growing pause in which Ok is disabled.
 */
#include "nFrmLogin.h"
#include "nDMConexao.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nLogin.h"
#include "nPrograma.h"
#include <QApplication>
#include <QFormLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QTimer>
#include <QVBoxLayout>

namespace {
const QString Secao = "Login", UltimoUsuario = "Usuario";
}

TnFrmLogin::TnFrmLogin() : TnFrmDlg(QApplication::applicationDisplayName()), primeiraSenha(PedePrimeiraSenha())
{
    setFixedWidth(380);
    auto *titulo = new QLabel(primeiraSenha ? "Bem-vindo! Este é o primeiro acesso. Escolha a senha do administrador."
                                            : "Informe seu usuário e sua senha.");
    titulo->setWordWrap(true);
    corpo->addWidget(titulo);
    corpo->addSpacing(Estilo::Espaco);
    auto *campos = new QFormLayout;
    campos->setHorizontalSpacing(Estilo::Margem);
    campos->setVerticalSpacing(Estilo::Espaco);
    login = new QLineEdit(primeiraSenha ? "ADMINISTRADOR" : CriarINIProduto().Ler(Secao, UltimoUsuario));
    login->setMaxLength(20);
    login->setEnabled(!primeiraSenha);
    // setText puts the cursor at the end, so its place is restored for typing in the middle. It
    // doesn't emit textEdited, so this doesn't call itself.
    connect(login, &QLineEdit::textEdited, this, [this](const QString &texto) {
        const int cursor = login->cursorPosition();
        login->setText(texto.toUpper());
        login->setCursorPosition(cursor);
    });
    campos->addRow("Usuário", login);
    const auto campoDeSenha = [&](const QString &caption) {
        auto *campo = new QLineEdit;
        campo->setEchoMode(QLineEdit::Password);
        campo->setMaxLength(20);
        campos->addRow(caption, campo);
        return campo;
    };
    senha = campoDeSenha("Senha");
    // Null outside the first access; Entrar tests for that before using it.
    confirmacao = primeiraSenha ? campoDeSenha("Confirmar senha") : nullptr;
    corpo->addLayout(campos);
    aviso = new QLabel;
    aviso->setWordWrap(true);
    QPalette vermelho = aviso->palette();
    vermelho.setColor(QPalette::WindowText, Estilo::Erro);
    aviso->setPalette(vermelho);
    // Room for two lines from the start keeps the fields from moving when a message appears.
    aviso->setMinimumHeight(aviso->fontMetrics().height() * 2);
    corpo->addWidget(aviso);
    nBtnOk->setText("Entrar");
    (login->text().isEmpty() ? login : senha)->setFocus();
    Confirmar = [this] { Entrar(); };
}

void TnFrmLogin::Entrar()
{
    for (QLineEdit *campo : {login, senha, confirmacao})
        if (campo && campo->text().isEmpty()) {
            campo->setFocus(); // Enter goes on until all is filled in
            Abort();
        }
    try {
        if (primeiraSenha) {
            if (senha->text() != confirmacao->text())
                throw Exception("A senha e a confirmação são diferentes.");
            // The password has to be stored first, since the login below already uses it.
            DefinirPrimeiraSenha(senha->text());
        }
        EntrarNoSistema(login->text(), senha->text());
        // Reached only after a successful login, so a refused name is never offered at the next
        // start.
        CriarINIProduto().Gravar(Secao, UltimoUsuario, nDMConexao.NomeUsuario);
    } catch (const EDatabaseError &) {
        // A database failure says nothing about the password: it goes on to accept, which shows
        // it, and costs no pause.
        throw;
    } catch (const Exception &erro) {
        aviso->setText(erro.Message());
        if (confirmacao)
            confirmacao->clear();
        senha->setFocus();
        senha->selectAll();
        if (!primeiraSenha)
            Esperar(1 << qMin(recusas++, 6));
        Abort();
    }
}

void TnFrmLogin::Esperar(int segundos)
{
    // Each refusal doubles the pause, so that passwords can't be tried one after the other.
    nBtnOk->setEnabled(false);
    // Kept without the waiting time, so that the plain refusal can be put back when the pause
    // ends.
    const QString recusa = aviso->text();
    if (segundos > 1)
        aviso->setText(QString("%1 Aguarde %2 segundos.").arg(recusa).arg(segundos));
    // With this dialog as context, the timer's call is dropped if the dialog is destroyed during
    // the pause.
    QTimer::singleShot(segundos * 1000, this, [this, recusa] {
        nBtnOk->setEnabled(true);
        aviso->setText(recusa);
    });
}
