/*
 * Drives real windows as a user would: opens a form by its class name, sends keys to whatever has
 * the focus, and reads back grids and questions. SetUp selects the office and puts the answers in
 * place; Mostrar, or Rodar through it, then replaces the current form, and Tecla and Teclar type
 * into it. One form is held at a time, and it goes before the answers, the selection and the base
 * class's data.
 */
#pragma once
#include "nBancoDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nFrmVisual.h"
#include "nPalavra.h"
#include "nSelecao.h"
#include <optional>

/// A person works in the windows of office 1, which the base class sets up.
template <class Escritorio> class PessoaNoBalcao : public ComJanelas<Escritorio> {
protected:
    using TnValores = std::vector<std::pair<const char *, Variant>>;

    void SetUp() override
    {
        Escritorio::SetUp();
        Selecao().SetParam("CODIGOESCRIT", 1);
        respostas.emplace();
    }
    void TearDown() override
    {
        form.reset();
        respostas.reset();
        Selecao().LimparSelecao();
        Escritorio::TearDown();
    }

    template <class T = TnDMClientDataSet> T &Mostrar(const QString &classe)
    {
        // The old form is destroyed before the new one is made, so the two never exist together.
        form.reset();
        form = CriarFrm(ExigirDM(classe));
        form->resize(tamanho);
        form->show();
        form->activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(form.get()));
        form->Iniciar();
        QCoreApplication::processEvents();
        // A module that isn't a T ends in std::bad_cast here.
        return dynamic_cast<T &>(ExigirDM(classe));
    }
    static void Tecla(Qt::Key tecla, Qt::KeyboardModifiers com = {})
    {
        // After a second without focus the visible windows are activated, and a second wait
        // decides. A failing ASSERT leaves only this function, so the calling test goes on.
        const auto temFoco = [] { return QApplication::focusWidget() != nullptr; };
        // No desktop hands it back here, say when slow work has shown its progress.
        if (!QTest::qWaitFor(temFoco, 1000))
            for (QWidget *janela : QApplication::topLevelWidgets())
                if (janela->isVisible())
                    janela->activateWindow();
        ASSERT_TRUE(QTest::qWaitFor(temFoco));
        QTest::keyClick(QApplication::focusWidget(), tecla, com);
        QCoreApplication::processEvents();
    }
    /// "\n" is Enter.
    static void Teclar(const QString &texto)
    {
        std::optional<TnPalavra> palavra(std::in_place);
        for (const QChar letra : texto)
            if (letra == '\n') {
                // Enter ends the word. The old TnPalavra is destroyed first and restores the
                // normal keyboard interval, which the new one then remembers, all before the key
                // is sent.
                palavra.emplace();
                Tecla(Qt::Key_Return);
            } else {
                palavra->Letra(QApplication::focusWidget(), letra);
            }
    }
    static void Incluir(TnDMClientDataSet &cadastro, const TnValores &valores)
    {
        cadastro.nClientDataSet.Append();
        for (const auto &[campo, valor] : valores)
            cadastro.Campo(campo) = valor;
        cadastro.nClientDataSet.Post();
    }
    TnDMPowerParamTab &Rodar(const QString &classe, const TnValores &parametros)
    {
        auto &processo = Mostrar<TnDMPowerParamTab>(classe);
        // The parameters are all in place before F9 is pressed.
        for (const auto &[nome, valor] : parametros)
            processo.Param(nome) = valor;
        Tecla(Qt::Key_F9);
        return processo;
    }
    static std::string Grade(TnDMPowerParamTab &processo, const QString &campos)
    {
        QStringList linhas;
        processo.nClientDataSet.ForEach([&] {
            QStringList valores;
            // Names are separated by one space and values are read as numbers, so two rows look
            // like "1 10.5|2 3".
            for (const QString &campo : campos.split(u' '))
                valores << NumeroParaTexto(processo.nClientDataSet[campo].AsFloat());
            linhas << valores.join(u' ');
        });
        return linhas.join(u'|').toStdString();
    }
    // Taking the questions empties the list, so each call tells only what was asked since the last
    // one.
    std::string Dito() { return std::exchange(respostas->Perguntas, {}).join(u'|').toStdString(); }

    QSize tamanho{1280, 760}; ///< of the windows
    std::optional<TnRespostas> respostas;
    std::unique_ptr<TnFrmVisual> form;
};
