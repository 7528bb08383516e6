#pragma once
#include "nBancoDeTeste.h"
#include "nClasses.h"
#include "nExcecoes.h"
#include "nFrmVisual.h"
#include "nPalavra.h"
#include <QApplication>
#include <QLabel>
#include <QPointer>

/// A person at a form: types on whatever has the focus, and looks.
class PessoaNoForm : public BancoDeTeste {
protected:
    template <class T> static void Registrar(const QString &nome, const char *toml)
    {
        nRegisterClass({nome, TnDeclaracao::Ler(nome, toml), FabricarDM<T>});
    }
    static void EsquecerClasses()
    {
        while (!nClassList().empty())
            nUnRegisterClass(nClassList().back()->Nome);
    }
    template <class T> static std::unique_ptr<T> Mostrar(TnDM &modulo)
    {
        std::unique_ptr<TnFrmVisual> form = CriarFrm(modulo);
        T &mostrado = dynamic_cast<T &>(*form);
        form.release();
        ultimoMostrado = &mostrado;
        mostrado.resize(1100, 700);
        mostrado.show();
        mostrado.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&mostrado));
        mostrado.Iniciar();
        QCoreApplication::processEvents();
        return std::unique_ptr<T>(&mostrado);
    }
    /// What has the focus. A dialog gets it a moment after it opens, and gives it back a moment after it closes.
    static QWidget *ComFoco()
    {
        const auto chegou = [] {
            const QWidget *foco = QApplication::focusWidget(), *modal = QApplication::activeModalWidget();
            return foco && (!modal || QApplication::activePopupWidget() || foco->window() == modal);
        };
        // No desktop hands it back here, say when slow work has shown its progress.
        const auto ativar = [] {
            if (QWidget *janela = QApplication::activeModalWidget() ? QApplication::activeModalWidget() : ultimoMostrado.data())
                janela->activateWindow();
            return false;
        };
        if (!QTest::qWaitFor(chegou, 1000))
            ativar();
        if (!QTest::qWaitFor([&] { return QApplication::focusWidget() || ativar(); }, 30'000))
            throw Exception("Nada tem o foco.");
        return QApplication::focusWidget();
    }
    static void Tecla(Qt::Key tecla, Qt::KeyboardModifiers com = Qt::NoModifier)
    {
        QTest::keyClick(ComFoco(), tecla, com);
        QCoreApplication::processEvents();
    }
    static void Letras(const char *texto)
    {
        const QString letras = QString::fromUtf8(texto);
        TnPalavra palavra;
        for (const QChar letra : letras)
            palavra.Letra(ComFoco(), letra);
    }
    static void Digitar(const char *texto, Qt::Key depois = Qt::Key_Return)
    {
        Letras(texto);
        Tecla(depois);
    }
    /// The reason of a refusal, as it stands under the control.
    static QString Aviso(const QWidget &form)
    {
        for (const QLabel *aviso : form.findChildren<QLabel *>("aviso"))
            if (aviso->isVisible())
                return aviso->text();
        return {};
    }

private:
    static inline QPointer<QWidget> ultimoMostrado;
};
